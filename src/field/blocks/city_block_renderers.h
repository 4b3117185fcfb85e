#pragma once

#include <optional>

#include "field/blocks/block_renderer.h"

namespace field {

// Values of the current frame for all renderers of the city blocks. The CityBlockManager fills them in each
// frame.
struct CityBlockUpdateParameters {
  float deltaTime = 0;
  float spread = 1;  // how much faster paint spreads than on the street
  float blink = 0;
  bool remoteMode = false;
  glm::vec4 remoteOutlineColor{0}, visitedOutlineColor{0}, paintedOutlineColor{0}, harvestedOutlineColor{0};
  std::optional<glm::vec4> kerbColor;  // kerb around unpainted blocks; none when the camera is high up
  glm::vec3 eye{0};
};

// The painted ground: one of sixteen patterns, over which a ring grows when the block has just been tapped.
class CityBlockGroundRenderer : public BlockRenderer {
 public:
  explicit CityBlockGroundRenderer(const engine::Object& at);

  // Kind 0 shows no ground.
  void SetGround(int kind, const glm::vec3& center, bool tap);
  void SetRemoteMode(bool value);
  void UpdateRenderer(const CityBlockUpdateParameters& frame);
  static glm::vec4 GetTextureUV(int kind);

 private:
  void UpdateMaterial();

  glm::vec3 center_{0};
  float sinceTap_ = 3;  // seconds
  bool remoteMode_ = false;
};

class CityBlockOutlineRenderer : public BlockRenderer {
 public:
  explicit CityBlockOutlineRenderer(const engine::Object& at);
  // Sets the strip of the outline, as pairs of a vertex on the border and one inside. The strip is widened,
  // because the line has soft edges.
  void Initialize(MeshData outline);
  void SetRendererEnabled(const glm::vec4& color);
  void SetRendererDisabled() { SetEnabled(false); }
  // Returns the colour of the outline for a kind of ground, or red for an unknown kind.
  static glm::vec4 GetOutlineColor(int kind);
};

// The overlay that blinks on a block that can be acted on.
class CityBlockSelectedRenderer : public BlockRenderer {
 public:
  explicit CityBlockSelectedRenderer(const engine::Object& at);
  void SetParameters(bool on, const glm::vec4& color);
  void UpdateRenderer(const CityBlockUpdateParameters& frame);
};

class CityBlockPropRenderer : public BlockRenderer {
 public:
  explicit CityBlockPropRenderer(const engine::Object& at);
};

}  // namespace field
