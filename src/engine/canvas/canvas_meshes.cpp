// The part of CanvasTree that makes shapes and meshes.
#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_tree.h"
#include "engine/log/exceptions.h"

namespace engine {

namespace {

// Multiplies packed colours by a factor and recolours them. It remembers the last result, because
// neighbouring vertices mostly have the same colour.
class Tinter {
 public:
  Tinter(Graphic::Role role, const Colour& factor, const Recolouring& others)
      : role_(role), factor_(factor), others_(others), plain_(factor == Colour(1) && others.share == 0) {}
  std::uint32_t operator()(std::uint32_t colour) {
    if (plain_ || colour == from_) return plain_ ? colour : to_;
    from_ = colour;
    Colour seen =
        Colour(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF, colour >> 24) / 255.f * factor_;
    if (others_.share > 0) seen = others_.of(role_, seen, others_.share);
    to_ = PackColour(seen);
    return to_;
  }

 private:
  Graphic::Role role_;
  Colour factor_;
  Recolouring others_;
  bool plain_;
  std::uint32_t from_ = 0, to_ = 0;
};

}  // namespace

void CanvasTree::MarkAllDirty() {
  Update();  // graphics may have been destroyed while the canvas was hidden
  for (std::size_t i = 0; i < count_; ++i) {
    if (nodes_[i].graphic != nullptr) nodes_[i].graphic->SetAllDirty();
    nodes_[i].changed = true;
  }
  changed_ = true;
}

void CanvasTree::Fill(Graphic& graphic) {
  graphic.dirty_ = false;
  graphic.geometry_.Clear();
  Try(graphic.Name(), [&] {
    graphic.OnPopulateMesh(graphic.geometry_);
    for (const auto& component : graphic.object().components()) {
      auto* modifier = dynamic_cast<GeometryModifier*>(component.get());
      if (modifier != nullptr && component->isActiveAndEnabled()) modifier->Modify(graphic.geometry_);
    }
  });
}

void CanvasTree::FillGraphics() {
  shown_.clear();
  for (std::size_t i = 0; i < count_; ++i) {
    Node& node = nodes_[i];
    if (node.graphic == nullptr || !node.isSeen()) continue;
    if (node.graphic->dirty_) {
      Fill(*node.graphic);
      node.changed = true;
    }
    TextureOf(*node.graphic);
    shown_.push_back(i);
  }
}

// Returns the texture that a graphic is drawn from: the atlas if its picture is there, otherwise its own.
std::shared_ptr<Texture> CanvasTree::TextureOf(const Graphic& graphic) const {
  Atlas& atlas = Atlas::Current();
  auto texture = graphic.texture();
  const bool shared = texture == nullptr || (graphic.sharesAtlas() && atlas.PlaceOf(texture) != nullptr);
  return shared ? atlas.texture() : texture;
}

void CanvasTree::Build() {
  Atlas& atlas = Atlas::Current();
  if (!changed_ && !restructured_ && atlasGeneration_ == atlas.generation()) return;
  // Filling the graphics may grow the atlas, which moves the pictures in it. Then all graphics are filled
  // again.
  for (int attempt = 0; attempt < 3; ++attempt) {
    if (std::exchange(atlasGeneration_, atlas.generation()) != atlas.generation()) {
      for (std::size_t i = 0; i < count_; ++i) {
        if (nodes_[i].graphic != nullptr) nodes_[i].graphic->SetDirty();
      }
    }
    FillGraphics();
    if (atlasGeneration_ == atlas.generation()) break;
  }
  Group();
  for (std::size_t i = 0; i < count_; ++i) nodes_[i].changed = false;
  changed_ = restructured_ = false;
}

void CanvasTree::Group() {
  batches_.clear();
  for (std::size_t i = 0; i < shown_.size(); ++i) {
    const Graphic& graphic = *nodes_[shown_[i]].graphic;
    if (graphic.geometry_.vertices.empty()) continue;
    const Batch next{i, 1, graphic.geometry_.vertices.size(), TextureOf(graphic)};
    if (batches_.empty() || !batches_.back().Continues(next)) {
      batches_.push_back(next);
    } else {
      batches_.back().count = i + 1 - batches_.back().first;
      batches_.back().vertices += next.vertices;
    }
  }

  drawn_.resize(batches_.size());
  items_.clear();
  for (std::size_t b = 0; b < batches_.size(); ++b) {
    Drawn& drawn = drawn_[b];
    const Batch& batch = batches_[b];
    const bool other = restructured_ || drawn.batch != batch;
    if (drawn.material == nullptr || drawn.batch.texture != batch.texture) {
      const Atlas& atlas = Atlas::Current();
      drawn.material = batch.texture == atlas.texture() ? atlas.material() : CanvasMaterial(batch.texture);
    }
    drawn.batch = batch;
    const auto begin = shown_.begin() + batch.first;
    if (other || std::any_of(begin, begin + batch.count, [&](std::size_t n) { return nodes_[n].changed; })) {
      Write(drawn);
    }
    if (drawn.mesh->indices.empty()) continue;
    DrawItem item;
    item.mesh = drawn.mesh;
    item.material = drawn.material;
    items_.push_back(std::move(item));
  }
}

void CanvasTree::Write(Drawn& drawn) {
  Mesh& mesh = *drawn.mesh;
  mesh.positions.clear();
  mesh.uvs.clear();
  mesh.colours.clear();
  mesh.indices.clear();
  for (std::size_t i = 0; i < drawn.batch.count; ++i) Add(mesh, nodes_[shown_[drawn.batch.first + i]]);
  mesh.RecomputeBounds();
  mesh.Changed();
}

void CanvasTree::Add(Mesh& mesh, const Node& node) {
  const Graphic& graphic = *node.graphic;
  const Geometry& geometry = graphic.geometry_;
  Atlas& atlas = Atlas::Current();

  const auto texture = graphic.texture();
  Area uv{{0, 0}, {1, 1}};
  if (texture == nullptr) {
    uv = {atlas.white(), atlas.white()};
  } else if (const Area* place = graphic.sharesAtlas() ? atlas.PlaceOf(texture) : nullptr) {
    uv = *place;
  }
  const glm::vec3 x = node.place[0], y = node.place[1];
  const glm::vec3 origin =
      glm::vec3(node.place[3]) + (graphic.standsOnPixels() ? ToWholePixels(node) : glm::vec3(0));
  Tinter tinted(graphic.role, node.tint * Colour(1, 1, 1, node.within.alpha), node.within.recolouring);

  scratch_.clear();
  Area bounds{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
  for (const Vertex& v : geometry.vertices) {
    const glm::vec3 position = origin + x * v.position.x + y * v.position.y;
    scratch_.push_back({position, uv.PointAt(v.uv), tinted(v.colour)});
    bounds = {glm::min(bounds.min, glm::vec2(position)), glm::max(bounds.max, glm::vec2(position))};
  }

  const Area& clip = node.within.clip;
  if (node.within.clipped && clip.Cut(bounds) != bounds) {
    if (bounds.max.x <= clip.min.x || bounds.max.y <= clip.min.y || bounds.min.x >= clip.max.x ||
        bounds.min.y >= clip.max.y) {
      return;
    }
    for (std::size_t i = 0; i + 2 < geometry.indices.size(); i += 3) {
      const std::uint32_t* corner = &geometry.indices[i];
      AddClipped(mesh, {scratch_[corner[0]], scratch_[corner[1]], scratch_[corner[2]]}, clip);
    }
    return;
  }
  const std::uint32_t first = mesh.positions.size();
  for (const ClipVertex& v : scratch_) Append(mesh, v);
  for (std::uint32_t i : geometry.indices) mesh.indices.push_back(first + i);
}

// Returns the offset that moves a graphic's upper left corner to a whole pixel of the screen. Without it,
// glyphs would be blurred.
glm::vec3 CanvasTree::ToWholePixels(const Node& node) const {
  const glm::mat4 place = canvas_.object().localToWorld() * node.place;
  const float scale = canvas_.scaleFactor();
  if (glm::vec3(place[0]) != glm::vec3(scale, 0, 0) || glm::vec3(place[1]) != glm::vec3(0, scale, 0)) {
    return {0, 0, 0};
  }
  const Area area = node.graphic->rect().area();
  const glm::vec2 corner = place * glm::vec4(area.min.x, area.max.y, 0, 1);
  return glm::vec3((glm::round(corner) - corner) / scale, 0);
}

}  // namespace engine
