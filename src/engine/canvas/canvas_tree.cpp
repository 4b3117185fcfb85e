#include "engine/canvas/canvas_tree.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/scene/event.h"

namespace engine {

namespace {

glm::mat4 LocalPlace(const Object& o) {
  const glm::mat3 turned = glm::mat3_cast(o.localRotation());
  const glm::vec3& scale = o.localScale();
  return {glm::vec4(turned[0] * scale.x, 0), glm::vec4(turned[1] * scale.y, 0),
          glm::vec4(turned[2] * scale.z, 0), glm::vec4(o.localPosition(), 1)};
}

Area BoundsOf(const Area& area, const glm::mat4& place) {
  Area bounds{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
  for (const glm::vec2 ratio : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 0), glm::vec2(1, 1)}) {
    const glm::vec2 corner = place * glm::vec4(area.PointAt(ratio), 0, 1);
    bounds = {glm::min(bounds.min, corner), glm::max(bounds.max, corner)};
  }
  return bounds;
}

// Multiplies packed colours by a factor; neighbours mostly have the same one.
class Tinter {
 public:
  explicit Tinter(const Colour& factor) : factor_(factor), plain_(factor == Colour(1)) {}
  std::uint32_t operator()(std::uint32_t colour) {
    if (plain_ || colour == from_) return plain_ ? colour : to_;
    from_ = colour;
    to_ = PackColour(Colour(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF, colour >> 24) / 255.f *
                     factor_);
    return to_;
  }

 private:
  Colour factor_;
  bool plain_;
  std::uint32_t from_ = 0, to_ = 0;
};

}  // namespace

// ---- What there is

void CanvasTree::Update() {
  const std::size_t before = count_;
  count_ = 0;
  Surroundings within;
  for (const Object* o = canvas_.object().parent(); o != nullptr; o = o->parent()) {
    const Rect* rect = FindRect(*o);
    if (rect == nullptr || rect->group_ == nullptr || !rect->group_->isActiveAndEnabled()) continue;
    within.alpha *= rect->group_->alpha();
    within.takesHits = within.takesHits && rect->group_->takesHits();
    if (rect->group_->ignoresParents()) break;
  }
  Visit(canvas_.object(), within);
  if (count_ != before) restructured_ = true;
}

void CanvasTree::Visit(Object& object, Surroundings within) {
  if (!object.activeInHierarchy()) return;
  Rect* rect = FindRect(object);
  if (rect != nullptr && rect->canvas_ != nullptr && rect->canvas_ != &canvas_ && rect->canvas_->isApart())
    return;
  if (rect != nullptr && rect->hangsOn_ != object.parent()) rect->Refresh();

  const std::size_t index = count_++;
  if (index == nodes_.size()) nodes_.emplace_back();
  Node& node = nodes_[index];
  Graphic* graphic = rect != nullptr ? rect->graphic_ : nullptr;
  if (graphic != nullptr && !graphic->isActiveAndEnabled()) graphic = nullptr;
  const std::uint32_t rectId = rect != nullptr ? rect->id_ : 0;
  const bool other = node.object != &object || node.rectId != rectId || node.graphic != graphic;
  if (other) {
    node.object = &object;
    node.rectId = rectId;
    node.graphic = graphic;
    restructured_ = true;
  }

  bool changed = other;
  if (other || rectId == 0 || node.placeVersion != object.placeVersion()) {
    object.localToWorld();  // only what was read counts its next move
    node.placeVersion = object.placeVersion();
    const glm::mat4 place =
        within.parent < 0 ? glm::mat4(1) : nodes_[within.parent].place * LocalPlace(object);
    changed |= place != node.place;
    node.place = place;
  }
  if (const CanvasGroup* group = rect != nullptr ? rect->group_ : nullptr;
      group != nullptr && group->isActiveAndEnabled()) {
    const bool alone = group->ignoresParents();
    within.alpha = group->alpha() * (alone ? 1 : within.alpha);
    within.takesHits = group->takesHits() && (alone || within.takesHits);
  }
  if (node.within != within) {
    node.within = within;
    changed = true;
  }
  if (graphic != nullptr) {
    changed |= graphic->tint_ != node.tint || (graphic->dirty_ && node.isSeen());
    node.tint = graphic->tint_;
  }
  node.changed |= changed;
  changed_ |= changed;

  if (const Mask* mask = rect != nullptr ? rect->mask_ : nullptr;
      mask != nullptr && mask->isActiveAndEnabled()) {
    const Area seen = BoundsOf(rect->area(), node.place);
    within.clip = within.clipped ? within.clip.Cut(seen) : seen;
    within.clipped = true;
  }
  within.parent = static_cast<int>(index);
  for (const auto& child : object.children()) Visit(*child, within);
}

Graphic* CanvasTree::HitAt(glm::vec2 screen, const Camera* camera) const {
  const auto accepts = [&](const Object& object) {
    for (const Object* o = &object; o != nullptr; o = o->parent()) {
      for (const auto& component : o->components()) {
        const auto* filter = dynamic_cast<const HitFilter*>(component.get());
        if (filter != nullptr && component->isActiveAndEnabled() &&
            !filter->IsRaycastLocationValid(screen, camera)) {
          return false;
        }
      }
    }
    return true;
  };
  for (std::size_t i = count_; i-- > 0;) {
    Graphic* graphic = nodes_[i].graphic;
    if (graphic == nullptr || !graphic->takesHits() || !nodes_[i].within.takesHits) continue;
    if (graphic->rect().ContainsScreenPoint(screen, camera) && accepts(graphic->object())) return graphic;
  }
  return nullptr;
}

// ---- What is drawn

void CanvasTree::MarkAllDirty() {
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

// The atlas, for what stands in it.
std::shared_ptr<Texture> CanvasTree::TextureOf(const Graphic& graphic) const {
  Atlas& atlas = Atlas::Current();
  auto texture = graphic.texture();
  const bool shared = texture == nullptr || (graphic.sharesAtlas() && atlas.PlaceOf(texture) != nullptr);
  return shared ? atlas.texture() : texture;
}

void CanvasTree::Build() {
  Atlas& atlas = Atlas::Current();
  if (!changed_ && !restructured_ && atlasGeneration_ == atlas.generation()) return;
  // The atlas may grow on the way, which moves what was already placed in it.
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
    const Batch next{i, 1, graphic.geometry_.vertices.size(), TextureOf(graphic), graphic.material()};
    if (batches_.empty() || !batches_.back().Continues(next)) {
      batches_.push_back(next);
    } else {
      batches_.back().count = i + 1 - batches_.back().first;
      batches_.back().vertices += next.vertices;
    }
  }

  static const int kTexture = ValueId("_MainTex");
  drawn_.resize(batches_.size());
  items_.clear();
  for (std::size_t b = 0; b < batches_.size(); ++b) {
    Drawn& drawn = drawn_[b];
    const Batch& batch = batches_[b];
    const bool other = restructured_ || drawn.batch != batch;
    if (drawn.material == nullptr || drawn.batch.texture != batch.texture ||
        drawn.batch.custom != batch.custom) {
      const Atlas& atlas = Atlas::Current();
      drawn.own.Clear();
      drawn.material = batch.custom != nullptr            ? batch.custom
                       : batch.texture == atlas.texture() ? atlas.material()
                                                          : CanvasMaterial(batch.texture);
      if (batch.custom != nullptr) drawn.own.Set(kTexture, batch.texture);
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
    if (batch.custom != nullptr) item.own = &drawn.own;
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
  Tinter tinted(node.tint * Colour(1, 1, 1, node.within.alpha));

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

// Glyphs are drawn pixel by pixel, so their upper left corner has to stand on the screen's grid.
glm::vec3 CanvasTree::ToWholePixels(const Node& node) const {
  if (canvas_.space() != Canvas::Space::Screen) return {0, 0, 0};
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
