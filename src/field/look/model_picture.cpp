#include "field/look/model_picture.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <limits>

#include "engine/scene/maths.h"

namespace field {

using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {

constexpr vec3 kToSun{-.45f, .75f, -.48f};
constexpr float kAmbient = .62f, kSun = .5f;

// The samples of a picture, each with the colour and the depth of the nearest surface.
struct Canvas {
  // Edges of small pictures need more samples per pixel.
  explicit Canvas(int pixels)
      : samples(pixels > 128 ? 2 : 3),
        size(pixels * samples),
        colours(size * size, vec4(0)),
        depths(size * size, kFar) {}

  // Draws a triangle if it faces the viewer. Models are closed, so the other triangles are hidden.
  void Fill(const vec3 (&p)[3], const vec3& colour, const vec3& light) {
    const auto cross = [](const vec2& a, const vec2& b) { return a.x * b.y - a.y * b.x; };
    const float area = cross(vec2(p[1] - p[0]), vec2(p[2] - p[0]));
    if (area >= 0) return;
    const vec2 low = glm::min(vec2(p[0]), glm::min(vec2(p[1]), vec2(p[2])));
    const vec2 high = glm::max(vec2(p[0]), glm::max(vec2(p[1]), vec2(p[2])));
    const int left = std::max(0, static_cast<int>(low.x)),
              right = std::min(size - 1, static_cast<int>(high.x)),
              bottom = std::max(0, static_cast<int>(low.y)),
              top = std::min(size - 1, static_cast<int>(high.y));
    // Returns the weight of a corner at a point of the triangle, for interpolating depth and light.
    const auto shareOf = [&](int corner, const vec2& at) {
      return cross(vec2(p[(corner + 1) % 3]) - at, vec2(p[(corner + 2) % 3]) - at) / area;
    };
    const vec3 step = vec3(p[1].y - p[2].y, p[2].y - p[0].y, p[0].y - p[1].y) / area;
    const vec3 depthOf(p[0].z, p[1].z, p[2].z);
    for (int y = bottom; y <= top; ++y) {
      const vec2 at = vec2(left, y) + .5f;
      vec3 share(shareOf(0, at), shareOf(1, at), shareOf(2, at));
      for (int x = left; x <= right; ++x, share += step) {
        if (share.x < 0 || share.y < 0 || share.z < 0) continue;
        const float depth = glm::dot(share, depthOf);
        float& nearest = depths[y * size + x];
        if (depth >= nearest) continue;
        nearest = depth;
        colours[y * size + x] = vec4(glm::min(colour * glm::dot(share, light), vec3(1)), 1);
      }
    }
  }
  // Returns the mean of a pixel's samples, with their colours weighted by coverage.
  vec4 Mean(int column, int row) const {
    vec4 sum(0);
    for (int y = 0; y < samples; ++y) {
      for (int x = 0; x < samples; ++x) sum += colours[(row * samples + y) * size + column * samples + x];
    }
    return sum.a == 0 ? sum : vec4(vec3(sum) / sum.a, sum.a / (samples * samples));
  }

  static constexpr float kFar = std::numeric_limits<float>::max();
  int samples, size;
  std::vector<vec4> colours;
  std::vector<float> depths;
};

vec3 ColourOf(std::uint32_t packed) {
  return vec3(packed & 255, packed >> 8 & 255, packed >> 16 & 255) / 255.f;
}

glm::quat TurnOf(const PictureView& view) {
  return engine::FromEuler({-view.pitch, 0, 0}) * engine::FromEuler({0, view.yaw, 0});
}

// Returns how much of a pixel beside the model the white outline covers.
float Outline(const std::vector<vec4>& pixels, int size, int column, int row, int width) {
  float most = 0;
  for (int y = std::max(0, row - width); y <= std::min(size - 1, row + width); ++y) {
    for (int x = std::max(0, column - width); x <= std::min(size - 1, column + width); ++x) {
      const float alpha = pixels[y * size + x].a;
      if (alpha <= most) continue;
      const float reach = static_cast<float>(width) + .5f - glm::length(vec2(x - column, y - row));
      most = std::max(most, std::min(alpha, glm::clamp(reach, 0.f, 1.f)));
    }
  }
  return most;
}

}  // namespace

PictureFrame FrameOf(const PropMesh& model, int pixels, const PictureView& view) {
  const glm::quat turn = TurnOf(view);
  vec2 low(std::numeric_limits<float>::max()), high = -low;
  for (const vec3& vertex : model.vertices) {
    const vec2 point(turn * vertex);
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  const auto inner = static_cast<float>(pixels - 2 * (view.outline + 1));
  return {(low + high) * .5f,
          std::max({high.x - low.x, high.y - low.y, 1e-3f}) * static_cast<float>(pixels) / inner};
}

std::shared_ptr<engine::Texture> DrawPicture(const PropMesh& model, int pixels, const PictureView& view) {
  const glm::quat turn = TurnOf(view);
  const PictureFrame frame = FrameOf(model, pixels, view);
  Canvas canvas(pixels);
  const auto size = static_cast<float>(canvas.size);
  std::vector<vec3> points;
  for (const vec3& vertex : model.vertices) {
    const vec3 p = turn * vertex;
    points.emplace_back((vec2(p) - frame.middle) / frame.width * size + size * .5f, p.z);
  }

  const vec3 toSun = glm::normalize(kToSun);
  for (std::size_t i = 0; i + 2 < model.triangles.size(); i += 3) {
    const std::uint32_t* t = &model.triangles[i];
    vec3 light;  // brightness at each corner
    for (int corner = 0; corner < 3; ++corner) {
      light[corner] = kAmbient + kSun * std::max(0.f, glm::dot(turn * model.normals[t[corner]], toSun));
    }
    canvas.Fill({points[t[0]], points[t[1]], points[t[2]]}, ColourOf(model.colours[t[0]]), light);
  }

  std::vector<vec4> means;
  for (int row = 0; row < pixels; ++row) {
    for (int column = 0; column < pixels; ++column) means.push_back(canvas.Mean(column, row));
  }
  auto picture = std::make_shared<engine::Texture>(pixels, pixels);
  for (int row = 0; row < pixels; ++row) {
    for (int column = 0; column < pixels; ++column) {
      vec4 c = means[row * pixels + column];
      if (view.outline > 0 && c.a < 1) {
        const float white = Outline(means, pixels, column, row, view.outline);
        c = vec4(glm::mix(vec3(1), vec3(c), c.a), std::max(c.a, white));
      }
      std::uint8_t* to = &picture->pixels[((pixels - 1 - row) * pixels + column) * 4];
      for (int i = 0; i < 4; ++i) to[i] = static_cast<std::uint8_t>(glm::clamp(c[i], 0.f, 1.f) * 255 + .5f);
    }
  }
  return picture;
}

}  // namespace field
