#include "engine/render/scene_drawer.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>

#include "engine/render/draw_source.h"
#include "engine/render/frustum.h"
#include "engine/render/light.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "engine/scene/now.h"

namespace engine {

namespace {

template <class Source>
class Sources {
 public:
  static Sources& Current() {
    static auto& sources = *new Sources;
    return sources;
  }

  std::shared_ptr<void> Add(Source source) {
    auto kept = std::make_shared<Source>(std::move(source));
    sources_.push_back(kept);
    return kept;
  }

  template <class... Args>
  void Ask(Args&&... args) {
    std::erase_if(sources_, [](const auto& source) { return source.expired(); });
    // Loops by index, because a source may add or remove others.
    for (std::size_t i = 0; i < sources_.size(); ++i) {
      const auto source = sources_[i].lock();
      const auto call = [&] { (*source)(args...); };
      if (source != nullptr) Try("draw source", std::ref(call));
    }
  }

 private:
  std::vector<std::weak_ptr<Source>> sources_;
};

// Pictures that TakePicture has promised and that aren't drawn yet. The number is a drawing order: the
// picture shows only the items below it.
using Pictures = std::vector<std::pair<std::shared_ptr<Texture>, int>>;
Pictures& Asked() {
  static auto& asked = *new Pictures;
  return asked;
}

bool HasBounds(const Mesh& mesh) { return mesh.bounds.min != mesh.bounds.max; }

// Whether an item is within its material's reach. At the end of it, the item is lowered towards the ground.
bool IsInReach(const glm::vec3& eye, DrawItem& item) {
  constexpr float kRise = 4;  // length of the way on which the item gets its full height
  const float reach = item.material->reach;
  if (reach == 0) return true;
  const glm::vec3 way = glm::vec3(item.place * glm::vec4(item.mesh->bounds.centre(), 1)) - eye;
  const float left = reach - glm::length(way);
  if (left <= 0) return false;
  if (left < kRise) item.place = glm::scale(item.place, glm::vec3(1, left / kRise, 1));
  return true;
}

void MarkSeen(const DrawItem& item) {
  if (item.seen != nullptr) *item.seen = Engine::Current().clock().frame;
}

}  // namespace

std::shared_ptr<void> AddDrawSource(DrawSource source) {
  return Sources<DrawSource>::Current().Add(std::move(source));
}

std::shared_ptr<void> AddScreenSource(ScreenSource source) {
  return Sources<ScreenSource>::Current().Add(std::move(source));
}

std::shared_ptr<Texture> TakePicture(int belowCanvas) {
  const glm::ivec2 size = Screen::size();
  auto picture = Texture::Drawn(size.x, size.y, PixelFormat::Rgba8, Filter::Point);
  return Asked().emplace_back(std::move(picture), belowCanvas * kOrdersOfCanvas).first;
}

bool WasSeen(std::uint64_t seen) { return seen != 0 && seen + 1 >= Engine::Current().clock().frame; }

SceneDrawer::SceneDrawer(Renderer& renderer)
    : renderer_(renderer), drawing_(Engine::Current().At(Moment::Draw, [this] { Draw(); })) {}

void SceneDrawer::Draw() {
  if (!Screen::isSeen()) return;
  cameras_.clear();
  for (Camera* camera : Camera::All()) cameras_.emplace_back(*camera);
  for (const auto& camera : cameras_) {
    if (camera && camera->isActiveAndEnabled()) Draw(*camera);
  }

  items_.clear();
  Sources<ScreenSource>::Current().Ask(items_);
  if (!items_.empty() || !Asked().empty()) {
    std::ranges::for_each(items_, MarkSeen);
    const glm::vec2 size = Screen::size();
    View screen;
    screen.projection = glm::orthoLH_NO(0.f, size.x, 0.f, size.y, -10000.f, 10000.f);
    auto rest = items_.begin();
    for (const auto& [picture, order] : std::exchange(Asked(), {})) {
      const auto above = std::stable_partition(
          rest, items_.end(), [order = order](const DrawItem& item) { return item.order < order; });
      renderer_.Draw(screen, {rest, above});
      renderer_.Run({{.from = nullptr, .to = {picture, nullptr}, .through = nullptr}});
      rest = above;
    }
    renderer_.Draw(screen, {rest, items_.end()});
  }
  renderer_.EndFrame();
}

const Target& SceneDrawer::Smaller(const Target& target, float resolution) {
  const glm::ivec2 size = glm::max(glm::ivec2(glm::ceil(glm::vec2(target.size()) * resolution)), 1);
  if (smaller_.colour == nullptr || smaller_.size() != size)
    smaller_ = {Texture::Drawn(size.x, size.y, PixelFormat::Rgba8),
                Texture::Drawn(size.x, size.y, PixelFormat::Depth24)};
  return smaller_;
}

void SceneDrawer::Draw(Camera& camera) {
  camera.beforeDrawing.Raise(camera);

  View view;
  view.view = camera.viewMatrix();
  view.projection = camera.projection();
  view.viewport = camera.viewport;
  const bool isSmaller = camera.resolution < 1 && camera.clear == Clear::Colour;
  view.target = isSmaller ? Smaller(camera.target, camera.resolution) : camera.target;
  view.clear = camera.clear;
  view.background = camera.background;
  view.lighting = CurrentLighting();
  view.time = static_cast<float>(GameTime());

  items_.clear();
  Sources<DrawSource>::Current().Ask(camera, items_);
  Cull(camera, view);
  renderer_.Draw(view, items_);
  if (isSmaller) renderer_.Run({{.from = view.target.colour, .to = camera.target, .through = nullptr}});
  if (!camera.commands.empty()) renderer_.Run(camera.commands);
  camera.afterDrawing.Raise(camera);
}

// Removes the items that the camera doesn't see, and marks the others as seen.
void SceneDrawer::Cull(const Camera& camera, const View& view) {
  constexpr std::ptrdiff_t kAhead = 8;
  const Frustum frustum(view.projection * view.view);
  const glm::vec3 eye = camera.object().position();
  auto kept = items_.begin();
  for (auto item = items_.begin(); item != items_.end(); ++item) {
    // Meshes are scattered in memory, so they are fetched before they are needed.
    if (items_.end() - item > kAhead) __builtin_prefetch(item[kAhead].mesh.get());
    if (item->mesh == nullptr || item->material == nullptr) continue;
    if ((camera.cullingMask >> item->layer & 1) == 0 || !IsInReach(eye, *item)) continue;
    if (HasBounds(*item->mesh) && !frustum.Sees(item->mesh->bounds, item->place)) continue;
    MarkSeen(*item);
    if (kept != item) *kept = std::move(*item);
    ++kept;
  }
  items_.erase(kept, items_.end());
}

}  // namespace engine
