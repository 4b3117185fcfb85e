#pragma once

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

struct Mesh;
struct Texture;

// Returns a small number for the name of a shader value, as in ValueId("_Color"). It is the same for the
// whole process.
int ValueId(std::string_view name);

// Shader values by name: numbers, vectors (colours as 0..1), textures.
class Values {
 public:
  using Value = std::variant<float, glm::vec4, std::shared_ptr<Texture>>;
  void Set(int id, Value value);
  void Remove(int id);
  const Value* Find(int id) const;
  void Clear() { values_.clear(); }

 private:
  std::vector<std::pair<int, Value>> values_;  // so few that a linear search is fastest
};

// A shader and its values. The built-in shaders are:
//   "Unlit"      _MainTex × vertex colour × _Color, blended
//   "Glow"       the same, added to what is there
//   "UI"         as "Unlit" in canvas order, without depth, clipped to _ClipRect (min x, min y, max x, max y)
//   "Lit"        _MainTex × _Color under the scene's lights, solid
// Other shaders are added with Renderer::AddShader.
struct Material {
  std::string shader = "Unlit";
  Values values;
  int queue = 2000;  // drawn in ascending order; from 2500 on blended, without writing depth
  // Items whose centre is farther from the camera are left out; 0: no limit. They rise from the ground as the
  // camera comes nearer, because they would be noticed if they appeared at once.
  float reach = 0;
};

// One thing to draw: plain data, so that nothing needs to be a scene object to be seen.
struct DrawItem {
  std::shared_ptr<const Mesh> mesh;
  std::shared_ptr<const Material> material;
  const Values* own = nullptr;  // values for this item only, which replace the material's
  glm::mat4 place{1};
  int layer = 0;
  int order = 0;                                 // drawing order within one queue
  std::uint32_t firstIndex = 0, indexCount = 0;  // indexCount 0: the rest of the mesh
  // Receives the number of the frame in which a camera last saw the item, see WasSeen.
  std::uint64_t* seen = nullptr;
};

}  // namespace engine
