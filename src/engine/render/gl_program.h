#pragma once

#include <epoxy/gl.h>

#include <string>
#include <vector>

#include "engine/render/renderer.h"

namespace engine {

// Places of the vertex attributes and texture units that all programs share.
enum GlAttribute : GLuint { kPosition, kNormal, kUv, kColour, kSlot };
inline constexpr int kItemsUnit = 0, kFirstFreeUnit = 1;

// An item's own data as the shaders read them: four vectors of place and layer, then its values.
inline constexpr int kItemVectors = 8, kItemValues = 4, kItemsInRow = 128;

// One form of a shader, linked. Knows which values it reads: those of single items come from the item data,
// the others are set between draws.
class GlProgram {
 public:
  struct Value {
    int id;
    int size;  // numbers of it that are used
    bool isTexture = false;
    GLint place = -1;  // of a uniform
    int unit = 0;      // of a texture
  };

  // `defined` are the optional values that are set. Throws std::runtime_error with the compiler's words.
  GlProgram(const std::string& name, const Shader& shader, const std::vector<std::string>& defined);
  ~GlProgram() { glDeleteProgram(name_); }
  GlProgram(const GlProgram&) = delete;
  GlProgram& operator=(const GlProgram&) = delete;

  // For everything that is drawn for a view.
  void Use(const View& view) const;

  const std::vector<Value>& itemValues() const { return itemValues_; }
  const std::vector<Value>& uniforms() const { return uniforms_; }

 private:
  void TakeItemValues(std::string& vertex);
  void FindUniforms();

  GLuint name_ = 0;
  std::vector<Value> itemValues_, uniforms_;
};

}  // namespace engine
