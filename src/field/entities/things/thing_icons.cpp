#include "field/entities/things/thing_icons.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/constants.hpp>
#include <tuple>
#include <utility>

#include "engine/render/camera.h"
#include "engine/render/draw_source.h"
#include "engine/render/screen.h"
#include "engine/scene/now.h"
#include "field/camera/place_of_map.h"
#include "field/labels/taken_places.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

namespace field {

using engine::ValueId;

namespace {

constexpr int kIconQueue = 2610;  // drawn over the player's circle and all shadows
constexpr int kTick = 409000201;  // model of the mark on things that are done
constexpr int kCastOrder = 0;     // gets taps before blocks, like solid things
constexpr float kPixels = 52;     // size of an icon on a screen of 960 rows, at distances up to kNear
constexpr float kRows = 960;
constexpr float kNear = 300, kSmaller = .3f;  // beyond kNear, icons shrink, but less than the map
constexpr float kFoot = .8f;                  // height of an icon's middle above its place; 1 is half an icon
constexpr float kMovingSize = 1.3f;           // makes characters easy to find
constexpr float kGrowTime = .35f;             // seconds
constexpr float kRoom = 1.8f;                 // least distance between icons; 1 is half an icon
constexpr float kRoomStep = 1.25f;            // change of zoom after which icons are thinned out again
constexpr float kLivelyPeriod = 1.6f, kLively = .14f;  // seconds per pulse; how much the icon grows
constexpr float kTapReach = 30;                        // pixels from an icon's middle, on a screen 960 high
constexpr float kNameRoom = 15;                        // height above an icon's foot that names may cover
constexpr float kLift = 2.2f;                   // how far icons are lifted over a character, in half icons
constexpr float kUnder = 1.2f, kBeside = 1.5f;  // distance to a character: lifts the icon; keeps it up

// The colour of a vertex contains its corner in red and green, and the icon's state in blue. Alpha is 0 for a
// lifted icon.
constexpr char kIconVertex[] = R"(
in vec4 _Right;
in vec4 _Up;
out vec2 at;
out float pale;
void main() {
  vec2 corner = colour.rg * 2.0 - 1.0;
  float lively = step(0.9, colour.b);
  pale = step(0.4, colour.b) - lively;
  float size = 1.0 + lively * _Up.w;
  at = uv;
  float foot = 0.8 + 2.2 * (1.0 - colour.a);
  Project(position + (corner.x * _Right.xyz + (corner.y + foot) * _Up.xyz) * size);
}
)";
constexpr char kIconFragment[] = R"(
uniform sampler2D _MainTex;
in vec2 at;
in float pale;
void main() {
  pixel = texture(_MainTex, at);
  pixel.rgb = mix(pixel.rgb, vec3(0.82, 0.84, 0.86), pale * 0.62);
}
)";

// Return half the size of an icon at a camera distance: in pixels on a screen with kRows rows, and in units
// of the world.
float HalfPixels(float distance) { return kPixels / 2 * std::pow(std::min(1.f, kNear / distance), kSmaller); }
float HalfSize(const engine::Camera& camera, float distance) {
  return HalfPixels(distance) * 2 * distance * std::tan(glm::radians(camera.fieldOfView / 2)) / kRows;
}

float DistanceTo(const engine::Camera& camera) { return std::max(1.f, camera.object().position().y); }

}  // namespace

void AddIconShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kIconVertex;
  shader.fragment = kIconFragment;
  shader.depth = false;
  shader.bothSides = true;
  renderer.AddShader("Icon", shader);
}

void ThingIcons::Set(const engine::Object& owner, const Icon& icon) {
  Layer& layer = icon.moves ? moving_ : still_;
  if (layer.icons.empty()) layer.since = engine::GameTime();
  Entry& entry = layer.icons[&owner];
  if (!entry.owner) entry.owner = const_cast<engine::Object&>(owner);
  entry.icon = icon;
  layer.changed = true;
}

void ThingIcons::Remove(const engine::Object& owner) {
  for (Layer* layer : {&still_, &moving_}) layer->changed |= layer->icons.erase(&owner) > 0;
}

void ThingIcons::OnStart() {
  map_.centre->AddListenerOfReset(*this, [this](const glm::vec3& worldShift) {
    for (auto& [object, entry] : still_.icons) entry.icon.position += worldShift;
    still_.changed = true;
  });
}

void ThingIcons::OnEnable() {
  material_->shader = "Icon";
  material_->queue = kIconQueue;
  drawing_ = engine::AddDrawSource(
      [this](const engine::Camera& camera, std::vector<engine::DrawItem>& items) { Draw(camera, items); });
  if (auto* events = engine::EventSystem::Find())
    cast_ = events->AddFieldCast(kCastOrder, [this](glm::vec2 screen) { return HitAt(screen); });
}

void ThingIcons::OnDisable() {
  drawing_.reset();
  cast_.reset();
}

// Leaves out icons that are too close to more important ones. The thing that the player is looking for comes
// first, then lively, plain and pale things, and last those that can't be tapped.
void ThingIcons::Thin(float room) {
  using enum ThingState;
  const auto rank = [](const Entry* e) {
    const int rank = e->icon.isSought          ? -1
                     : e->icon.state == Lively ? 0
                     : !e->icon.takesTaps      ? 3
                     : e->icon.state == Plain  ? 1
                                               : 2;
    return std::tuple(rank, e->icon.position.z, e->icon.position.x);
  };
  std::ranges::sort(sorted_, {}, rank);
  const Entry* sought = !sorted_.empty() && sorted_[0]->icon.isSought ? sorted_[0] : nullptr;
  // Icons make room for the name of the thing that the player is looking for, which is directly below its
  // icon.
  const auto isUnderItsName = [&](const Entry& e) {
    constexpr float kWidth = 7, kHeight = 2;  // size of a long name with its icon; 1 is the size of an icon
    if (sought == nullptr || &e == sought) return false;
    const glm::vec3 way = (e.icon.position - sought->icon.position) / room;
    return std::abs(way.x) < kWidth / 2 && way.z < 0 && -way.z < kHeight * (sought->isLifted ? 2 : 1);
  };
  // The icons that are seen, by the squares of the map in which they are. The squares have the side `room`.
  std::unordered_multimap<std::uint64_t, glm::vec2> taken;
  const auto key = [](int x, int y) { return std::uint64_t(std::uint32_t(x)) << 32 | std::uint32_t(y); };
  const auto hasRoom = [&](const glm::vec2& at, const glm::ivec2& square) {
    for (int x = -1; x <= 1; ++x) {
      for (int y = -1; y <= 1; ++y) {
        const auto [first, last] = taken.equal_range(key(square.x + x, square.y + y));
        if (std::any_of(first, last,
                        [&](const auto& other) { return glm::distance(other.second, at) < room; }))
          return false;
      }
    }
    return true;
  };
  std::erase_if(sorted_, [&](Entry* e) {
    const glm::vec2 at(e->icon.position.x, e->icon.position.z);
    const glm::ivec2 square(glm::floor(at / room));
    const bool mayCover = e->icon.mayCover && sought == nullptr;
    e->isSeen = !isUnderItsName(*e) && (mayCover || hasRoom(at, square));
    if (e->isSeen) taken.emplace(key(square.x, square.y), at);
    return !e->isSeen;
  });
}

void ThingIcons::Lift(float half) {
  hasLifted_ = false;
  for (auto& [object, entry] : still_.icons) {
    const float reach = half * (entry.isLifted ? kBeside : kUnder);
    const bool isUnder =
        std::ranges::any_of(moving_.icons, [&, at = entry.icon.position](const auto& walker) {
          return glm::distance(walker.second.icon.position, at) < reach;
        });
    still_.changed |= std::exchange(entry.isLifted, isUnder) != isUnder;
    hasLifted_ |= isUnder;
  }
}

void ThingIcons::Build(Layer& layer) {
  using enum ThingState;
  sorted_.clear();
  for (auto& [object, entry] : layer.icons) sorted_.push_back(&entry);
  if (layer.room > 0) Thin(layer.room);
  // Icons farther south are in front.
  std::ranges::sort(sorted_, std::greater(), [](const Entry* e) { return e->icon.position.z; });
  layer.mesh->Clear();
  // Adds a picture whose lower left corner and size are relative to the icon.
  const auto add = [&](const Entry& e, int modelId, std::uint32_t state, glm::vec2 low, float size) {
    const StickerSheet::Sticker& sticker = StickerSheet::Icons().Find(modelId);
    const auto first = static_cast<std::uint32_t>(layer.mesh->positions.size());
    const glm::vec2 from = sticker.from, to = sticker.to;
    for (const glm::vec2 corner : {from, {to.x, from.y}, {from.x, to.y}, to}) {
      const glm::uvec2 bytes((low + corner * size) * 255.f + .5f);
      layer.mesh->positions.push_back(e.icon.position);
      layer.mesh->uvs.push_back(sticker.At(corner));
      layer.mesh->colours.push_back((e.isLifted ? 0 : 0xff000000) | state << 16 | bytes.y << 8 | bytes.x);
    }
    for (const std::uint32_t corner : {0, 2, 1, 1, 2, 3}) layer.mesh->indices.push_back(first + corner);
  };
  for (const Entry* e : sorted_) {
    const ThingState state = e->icon.state;
    add(*e, e->icon.modelId, state == Lively ? 255 : state == Plain ? 0 : 128, {0, 0}, 1);
    if (state == Done) add(*e, kTick, 0, {.6f, .6f}, .4f);
  }
  layer.mesh->Changed();
  layer.changed = false;
}

void ThingIcons::Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  if (size() == 0 || !camera.isMain) return;
  material_->values.Set(ValueId("_MainTex"), StickerSheet::Icons().texture());
  const float phase = static_cast<float>(std::fmod(engine::GameTime(), kLivelyPeriod)) / kLivelyPeriod;
  const float lively = kLively * std::abs(std::sin(phase * glm::two_pi<float>()));
  const engine::Object& eye = camera.object();
  const float half = HalfSize(camera, DistanceTo(camera)), room = kRoom * half / PlaceOfMap(map_)[0][0];
  if (std::max(room / still_.room, still_.room / room) > kRoomStep || still_.room == 0) {
    still_.room = room;
    still_.changed = true;
  }
  Lift(half / PlaceOfMap(map_)[0][0]);
  for (Layer* layer : {&still_, &moving_}) {
    if (layer->changed) Build(*layer);
    if (layer->icons.empty()) continue;
    const float age = std::min(1.f, static_cast<float>(engine::GameTime() - layer->since) / kGrowTime);
    const float size = half * std::sin(age * glm::half_pi<float>()) * (layer == &moving_ ? kMovingSize : 1);
    layer->values.Set(ValueId("_Right"), glm::vec4(eye.right() * size, 0));
    layer->values.Set(ValueId("_Up"), glm::vec4(eye.up() * size, lively));
    engine::DrawItem& item = items.emplace_back();
    item.mesh = layer->mesh;
    item.material = material_;
    item.own = &layer->values;
    item.place = PlaceOfMap(map_);
    item.order = layer == &moving_ ? 1 : 0;
  }
}

float ThingIcons::HalfWidth() {
  const engine::Camera* camera = engine::Camera::Main();
  return camera != nullptr ? HalfSize(*camera, DistanceTo(*camera)) : 1;
}

bool ThingIcons::IsSeen(const engine::Object& owner) const {
  const auto known = still_.icons.find(&owner);
  return known != still_.icons.end() && known->second.isSeen;
}

// Reserves the places of the icons, so that no names cover them.
void ThingIcons::OnLateUpdate() { map_.takenPlaces->Set(TakenPlaces::Icons, Boxes()); }

// Returns the areas that icons cover on the screen, without their lowest part, which names may cover.
std::vector<LabelBox> ThingIcons::Boxes() const {
  std::vector<LabelBox> boxes;
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr || size() == 0) return boxes;
  const glm::mat4 seen = camera->projection() * camera->viewMatrix() * PlaceOfMap(map_);
  const glm::vec2 screen = engine::Screen::size();
  const float half = HalfPixels(DistanceTo(*camera)) * screen.y / kRows;
  const float nameRoom = kNameRoom * screen.y / kRows;
  const auto add = [&](const Entry& entry, float size, float bottom) {
    const glm::vec4 at = seen * glm::vec4(entry.icon.position, 1);
    if (at.w <= 0 || std::abs(at.x) > at.w || std::abs(at.y) > at.w) return;
    const glm::vec2 foot = (glm::vec2(at) / at.w * .5f + .5f) * screen;
    const float lift = entry.isLifted ? kLift * half : 0, top = (kFoot + 1) * size;
    boxes.push_back({foot + glm::vec2(0, lift + (top + bottom) / 2), {2 * size, top - bottom}});
  };
  for (const auto& [object, entry] : still_.icons) {
    if (entry.isSeen) add(entry, half, nameRoom);
  }
  const float walker = half * kMovingSize;
  // Names may cover a character's feet while an icon is lifted, because the icon's name is shown there.
  for (const auto& [object, entry] : moving_.icons)
    add(entry, walker, hasLifted_ ? nameRoom : (kFoot - 1) * walker);
  return boxes;
}

std::optional<engine::Hit> ThingIcons::HitAt(glm::vec2 screen) const {
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr) return std::nullopt;
  const glm::vec3 up = camera->object().up() * HalfSize(*camera, DistanceTo(*camera));
  const glm::mat4 place = PlaceOfMap(map_);
  const Entry* nearest = nullptr;
  float best = kTapReach * static_cast<float>(engine::Screen::size().y) / kRows;  // distance in pixels
  const auto look = [&](const Entry& entry) {
    const bool isSeen = entry.isSeen || entry.icon.moves;
    if (!entry.icon.takesTaps || !isSeen || !entry.owner) return;
    const glm::vec3 foot(place * glm::vec4(entry.icon.position, 1));
    const auto distanceTo = [&](float height) {
      return glm::distance(glm::vec2(camera->WorldToScreen(foot + up * height)), screen);
    };
    // A lifted icon also gets the taps on the character below it.
    const float distance = std::min(distanceTo(kFoot), distanceTo(kFoot + (entry.isLifted ? kLift : 0)));
    if (distance >= best) return;
    best = distance;
    nearest = &entry;
  };
  for (const Layer* layer : {&still_, &moving_}) {
    for (const auto& [object, entry] : layer->icons) look(entry);
  }
  if (nearest == nullptr) return std::nullopt;
  return engine::Hit{.object = nearest->owner, .worldPosition = nearest->icon.position};
}

}  // namespace field
