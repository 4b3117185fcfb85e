#include "field/entities/things/thing_forms.h"

#include <algorithm>
#include <glm/gtc/constants.hpp>
#include <numeric>

#include "field/look/sticker_sheet.h"
#include "field/look/thing_models.h"

namespace field {

namespace {

std::size_t SizeOf(const PropMesh& mesh) {
  return mesh.vertices.size() * (sizeof(glm::vec3) * 2 + sizeof(std::uint32_t)) +
         mesh.triangles.size() * sizeof(std::uint32_t);
}

constexpr int kShadowQueue = 2601;  // over the player's circle

// Stands on the model's foot, across the view.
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

std::shared_ptr<const engine::Mesh> ShadowMesh(float radius) {
  constexpr std::uint32_t kSides = 9, kDense = 0x60302820, kNone = 0x00302820;  // 0xAABBGGRR
  constexpr float kClearance = .06f;
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->positions = {{0, kClearance, 0}};
  mesh->colours = {kDense};
  for (const auto& [reach, colour] : {std::pair(.72f, kDense), {1.12f, kNone}}) {
    for (std::uint32_t side = 0; side < kSides; ++side) {
      const float a = static_cast<float>(side) * glm::two_pi<float>() / kSides;
      mesh->positions.emplace_back(std::sin(a) * radius * reach, kClearance, std::cos(a) * radius * reach);
      mesh->colours.push_back(colour);
    }
  }
  for (std::uint32_t side = 0; side < kSides; ++side) {
    const std::uint32_t a = side + 1, b = (side + 1) % kSides + 1;
    for (const std::uint32_t corner : {0u, a, b, a, a + kSides, b + kSides, a, b + kSides, b})
      mesh->indices.push_back(corner);
  }
  mesh->RecomputeBounds();
  return mesh;
}

const std::shared_ptr<const engine::Material>& ShadowMaterial() {
  static const auto material = [] {
    auto flat = std::make_shared<engine::Material>();
    flat->queue = kShadowQueue;
    return std::shared_ptr<const engine::Material>(std::move(flat));
  }();
  return material;
}

ThingForms::ThingForms(int modelId) {
  const auto solids = ThingModel(modelId);
  const PropMesh model = BuildModel(solids), simple = BuildModel(solids, Detail::Plain);
  size = SizeOf(model) + SizeOf(simple);
  float foot = 0;  // what hovers has none
  for (const glm::vec3& p : model.vertices) {
    const float across = std::max(std::abs(p.x), std::abs(p.z));
    height = std::max(height, p.y);
    radius = std::max(radius, across);
    if (p.y < 1) foot = std::max(foot, across);
  }
  fine = ToMesh(model);
  plain = ToMesh(simple);
  distant = Picture(modelId, model);
  shadow = ShadowMesh(foot);
}

ThingFormsCache& ThingFormsCache::Current() {
  static auto& cache = *new ThingFormsCache;
  return cache;
}

std::shared_ptr<const ThingForms> ThingFormsCache::Get(int modelId) {
  const auto known = std::ranges::find(m_Entries, modelId, &Entry::modelId);
  if (known != m_Entries.end()) {
    m_Entries.splice(m_Entries.begin(), m_Entries, known);
  } else {
    m_Entries.push_front({modelId, std::make_shared<const ThingForms>(modelId)});
    for (std::size_t kept = size(); kept > m_Budget && m_Entries.size() > 1; m_Entries.pop_back())
      kept -= m_Entries.back().forms->size;
  }
  return m_Entries.front().forms;
}

std::size_t ThingFormsCache::size() const {
  return std::accumulate(m_Entries.begin(), m_Entries.end(), std::size_t{0},
                         [](std::size_t sum, const Entry& entry) { return sum + entry.forms->size; });
}

}  // namespace field
