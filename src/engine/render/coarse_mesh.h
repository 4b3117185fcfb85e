#pragma once

#include "engine/render/mesh.h"

namespace engine {

// A flat mesh whose border has lost the vertices that matter less than `tolerance`, with fewer triangles for
// it; null where there are none to lose. Only positions count: what is drawn from others has to stay whole.
std::shared_ptr<const Mesh> Simplified(const Mesh& mesh, float tolerance);

// Puts forms with fewer triangles in the place of meshes that are far away. A form is made when it is first
// asked for, some each frame, and stays with its mesh.
class CoarseMeshes {
 public:
  void BeginFrame() { left_ = kTrianglesPerFrame; }
  // Afterwards the border of the mesh is nowhere further off than `tolerance`.
  void Replace(std::shared_ptr<const Mesh>& mesh, float tolerance);

 private:
  static constexpr int kTrianglesPerFrame = 30'000;
  int left_ = kTrianglesPerFrame;
};

}  // namespace engine
