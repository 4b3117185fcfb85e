#include "field/entities/things/thing_forms.h"

#include <algorithm>
#include <numeric>

#include "engine/render/mesh.h"
#include "field/look/shadows.h"
#include "field/look/sticker_sheet.h"
#include "field/look/thing_models.h"

namespace field {

namespace {

std::size_t SizeOf(const PropMesh& mesh) {
  return mesh.vertices.size() * (sizeof(glm::vec3) * 2 + sizeof(std::uint32_t)) +
         mesh.triangles.size() * sizeof(std::uint32_t);
}

// Returns a rectangle for the flat picture of a model, with the model's foot as its origin.
std::shared_ptr<const engine::Mesh> Picture(int modelId, const PropMesh& model) {
  StickerSheet& sheet = StickerSheet::Distant();
  const StickerSheet::Sticker& sticker = sheet.Find(modelId);
  const PictureFrame frame = FrameOf(model, StickerSheet::kPixels, sheet.view());
  auto mesh = std::make_shared<engine::Mesh>();
  const glm::vec2 from = sticker.from, to = sticker.to;
  for (const glm::vec2 corner : {from, {from.x, to.y}, to, {to.x, from.y}}) {
    mesh->positions.emplace_back(frame.middle + (corner - .5f) * frame.width, 0);
    mesh->uvs.push_back(sticker.At(corner));
  }
  mesh->indices = {0, 1, 2, 0, 2, 3};
  mesh->RecomputeBounds();
  return mesh;
}

}  // namespace

ThingForms::ThingForms(int modelId) {
  const auto solids = ThingModel(modelId);
  const PropMesh model = BuildModel(solids), simple = BuildModel(solids, Detail::Plain);
  size = SizeOf(model) + SizeOf(simple);
  std::vector<Solid> body(solids.begin(), solids.end());
  std::erase_if(body, &Solid::isAside);
  const PropMesh standing = BuildModel(body);
  for (const glm::vec3& p : standing.vertices) {
    const float across = std::max(std::abs(p.x), std::abs(p.z));
    height = std::max(height, p.y);
    radius = std::max(radius, across);
  }
  fine = ToMesh(model);
  plain = ToMesh(simple);
  distant = Picture(modelId, model);
  shadow = ShadowMesh(ShadowRadius(standing));
}

ThingFormsCache& ThingFormsCache::Current() {
  static auto& cache = *new ThingFormsCache;
  return cache;
}

std::shared_ptr<const ThingForms> ThingFormsCache::Get(int modelId) {
  const auto known = std::ranges::find(entries_, modelId, &Entry::modelId);
  if (known != entries_.end()) {
    entries_.splice(entries_.begin(), entries_, known);
  } else {
    entries_.push_front({modelId, std::make_shared<const ThingForms>(modelId)});
    for (std::size_t kept = size(); kept > budget_ && entries_.size() > 1; entries_.pop_back())
      kept -= entries_.back().forms->size;
  }
  return entries_.front().forms;
}

std::size_t ThingFormsCache::size() const {
  return std::accumulate(entries_.begin(), entries_.end(), std::size_t{0},
                         [](std::size_t sum, const Entry& entry) { return sum + entry.forms->size; });
}

}  // namespace field
