#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/atlas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/clip.h"

namespace engine {

class Canvas;

// What one canvas shows: its objects in drawing order, and few meshes made of their graphics. An object costs
// a glance a frame as long as nothing about it changes; a changed graphic costs its own shape and its mesh.
class CanvasTree {
 public:
  explicit CanvasTree(Canvas& canvas) : canvas_(canvas) {}

  // Takes in what was moved, shown, hidden or reordered.
  void Update();
  // Makes the shapes and meshes that are due. After Update.
  void Build();
  void MarkAllDirty();

  // One for each mesh, placed in the canvas's own space.
  const std::vector<DrawItem>& items() const { return items_; }

  // The last drawn graphic below a point that takes hits. After Update.
  Graphic* HitAt(glm::vec2 screen) const;

 private:
  // What comes down from the objects above.
  struct Surroundings {
    int parent = -1;  // node
    float alpha = 1;
    Recolouring recolouring;
    bool takesHits = true;
    bool clipped = false;
    Area clip;
    bool operator==(const Surroundings&) const = default;
  };
  struct Node {
    const Object* object = nullptr;  // only compared: it may be gone by the next frame
    std::uint32_t rectId = 0;
    std::uint32_t placeVersion = 0;
    Graphic* graphic = nullptr;
    glm::mat4 place{1};  // in the canvas's space
    Surroundings within;
    Colour tint{1};
    bool changed = true;
    bool isSeen() const { return within.alpha * tint.a > 0; }
  };
  struct Batch {
    std::size_t first = 0, count = 0;  // of the shown graphics
    std::size_t vertices = 0;
    std::shared_ptr<Texture> texture;
    bool Continues(const Batch& next) const {
      return texture == next.texture && vertices + next.vertices <= kMostVertices;
    }
    bool operator==(const Batch& other) const {
      return first == other.first && count == other.count && texture == other.texture;
    }
    static constexpr std::size_t kMostVertices =
        16384;  // a change in one graphic makes no more than this anew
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
  std::size_t count_ = 0;  // of the nodes in use
  std::vector<std::size_t> shown_;
  std::vector<Batch> batches_;
  std::vector<Drawn> drawn_;
  std::vector<DrawItem> items_;
  std::vector<ClipVertex> scratch_;
  bool restructured_ = true, changed_ = true;
  int atlasGeneration_ = 0;
};

}  // namespace engine
