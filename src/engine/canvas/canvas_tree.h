#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/atlas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/clip.h"

namespace engine {

class Canvas;

// CanvasTree holds what one canvas shows: its objects in drawing order, and the few meshes that their
// graphics are joined into. An unchanged object costs only a comparison per frame; a changed graphic costs
// its own shape and the mesh that contains it.
class CanvasTree {
 public:
  explicit CanvasTree(Canvas& canvas) : canvas_(canvas) {}

  // Finds out what was moved, shown, hidden or reordered.
  void Update();
  // Rebuilds the shapes and meshes of changed graphics. Call it after Update.
  void Build();
  void MarkAllDirty();

  // One item for each mesh, in the canvas's own coordinates.
  const std::vector<DrawItem>& items() const { return items_; }

  // Returns the topmost graphic that takes hits at a point of the screen, or null. With `forText`, it is the
  // topmost one that covers text. Call it after Update.
  Graphic* HitAt(glm::vec2 screen, bool forText) const;

 private:
  // Properties that an object inherits from the objects above it.
  struct Surroundings {
    int parent = -1;  // index of the node; -1 for the canvas itself
    float alpha = 1;
    Recolouring recolouring;
    bool takesHits = true;
    bool coversText = true;
    bool clipped = false;
    Area clip;
    bool operator==(const Surroundings&) const = default;
  };
  struct Node {
    const Object* object = nullptr;  // only for comparisons, as the object may be destroyed
    std::uint32_t rectId = 0;
    std::uint32_t placeVersion = 0;
    Graphic* graphic = nullptr;
    glm::mat4 place{1};  // place in the canvas's space
    Surroundings within;
    Colour tint{1};
    bool changed = true;
    bool isSeen() const { return within.alpha * tint.a > 0; }
  };
  struct Batch {
    std::size_t first = 0, count = 0;  // a range of shown_
    std::size_t vertices = 0;
    std::shared_ptr<Texture> texture;
    bool Continues(const Batch& next) const {
      return texture == next.texture && vertices + next.vertices <= kMostVertices;
    }
    bool operator==(const Batch& other) const {
      return first == other.first && count == other.count && texture == other.texture;
    }
    static constexpr std::size_t kMostVertices =
        16384;  // limits how much is rebuilt when one graphic changes
  };
  struct Drawn {
    Batch batch;
    std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();
    std::shared_ptr<const Material> material;
  };

  void Visit(Object& object, Surroundings within);
  void FillGraphics();
  void Fill(Graphic& graphic);
  std::shared_ptr<Texture> TextureOf(const Graphic& graphic) const;
  void Group();
  void Write(Drawn& drawn);
  void Add(Mesh& mesh, const Node& node);
  glm::vec3 ToWholePixels(const Node& node) const;

  Canvas& canvas_;
  std::vector<Node> nodes_;
  std::size_t count_ = 0;  // nodes in use; nodes_ may be longer
  std::vector<std::size_t> shown_;
  std::vector<Batch> batches_;
  std::vector<Drawn> drawn_;
  std::vector<DrawItem> items_;
  std::vector<ClipVertex> scratch_;
  bool restructured_ = true, changed_ = true;
  int atlasGeneration_ = 0;
};

}  // namespace engine
