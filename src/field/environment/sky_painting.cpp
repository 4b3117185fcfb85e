#include "field/environment/sky_painting.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/packing.hpp>
#include <glm/trigonometric.hpp>
#include <random>
#include <tuple>

#include "engine/scene/maths.h"
#include "field/environment/environment_look.h"
#include "ui/theme/look.h"

namespace field {

using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {

using ui::theme::Rgb;

constexpr int kPiece = 24;  // width of stars and hills in one piece, in degrees

// Builds a mesh of the sky. Places are directions in degrees: to the right of north, and up.
class Painting {
 public:
  std::uint32_t Add(vec2 at, const vec4& colour) {
    const vec2 angle = glm::radians(at);
    mesh_->positions.push_back(kSkyRadius * vec3(std::sin(angle.x) * std::cos(angle.y), std::sin(angle.y),
                                                 std::cos(angle.x) * std::cos(angle.y)));
    mesh_->colours.push_back(glm::packUnorm4x8(colour));
    return static_cast<std::uint32_t>(mesh_->positions.size()) - 1;
  }
  // Adds a quad between two rows of points, which are `step` apart in each row.
  void Join(std::uint32_t low, std::uint32_t high, std::uint32_t step) {
    for (const std::uint32_t i : {low, high, high + step, low, high + step, low + step})
      mesh_->indices.push_back(i);
  }
  // Adds a spot with soft edges. Each ring is a distance from the middle and the opacity there, both as
  // shares.
  void Spot(vec2 at, vec2 size, const vec4& colour, std::initializer_list<vec2> rings,
            std::uint32_t corners = 14) {
    const std::uint32_t middle = Add(at, colour);
    for (const vec2& ring : rings) {
      for (std::uint32_t i = 0; i <= corners; ++i) {
        const float turn = glm::radians(360.f * i / corners);
        Add(at + size * ring.x * vec2(std::sin(turn), std::cos(turn)), vec4(vec3(colour), colour.a * ring.y));
      }
    }
    for (std::uint32_t i = 0; i < corners; ++i) {
      for (const std::uint32_t corner : {middle, middle + 1 + i, middle + 2 + i})
        mesh_->indices.push_back(corner);
      for (std::uint32_t ring = 1; ring < rings.size(); ++ring) {
        const std::uint32_t outer = middle + 1 + ring * (corners + 1) + i;
        Join(outer - (corners + 1), outer, 1);
      }
    }
  }
  std::shared_ptr<const engine::Mesh> Finish() {
    mesh_->RecomputeBounds();
    return mesh_;
  }

 private:
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
};

}  // namespace

SkyPieces PaintSky(bool night) {
  const EnvironmentLook look = LookOf(night, false);
  // At the horizon, the sky has the colour of the fog, so that the ground blends into it. Below, the camera's
  // background has this colour.
  const std::pair<float, vec3> rows[] = {{0, look.fog},
                                         {3, engine::Lerp(look.fog, look.sky, .55f)},
                                         {8, look.sky},
                                         {24, night ? Rgb(0x1D2850) : Rgb(0x9CCDF2)},
                                         {89, night ? Rgb(0x131A3A) : Rgb(0x74B4EA)}};
  constexpr std::uint32_t kColumns = 32;
  Painting painting;
  std::uint32_t below = 0;
  for (const auto& [up, colour] : rows) {
    std::uint32_t first = 0;
    for (std::uint32_t i = 0; i <= kColumns; ++i) {
      const std::uint32_t added = painting.Add({360.f * i / kColumns, up}, vec4(colour, 1));
      if (i == 0) first = added;
    }
    for (std::uint32_t i = 0; first != 0 && i < kColumns; ++i) painting.Join(below + i, first + i, 1);
    below = first;
  }
  return {painting.Finish()};
}

SkyPieces PaintStars() {
  constexpr int kStars = 17, kCorners = 6;  // in a piece; of a star
  SkyPieces stars;
  std::minstd_rand random(7);
  const auto between = [&](float from, float to) { return std::uniform_real_distribution(from, to)(random); };
  for (float from = 0; from < 360; from += kPiece) {
    Painting painting;
    for (int i = 0; i < kStars; ++i) {
      const vec2 at(between(from, from + kPiece), 3 + 67 * std::pow(between(0, 1), 1.4f));
      const float size = between(.09f, .24f);
      painting.Spot(at, {size / std::cos(glm::radians(at.y)), size},
                    vec4(vec3(engine::Lerp(Rgb(0xFFF1CF), Rgb(0xCFE0FF), between(0, 1))), between(.45f, 1)),
                    {{1, 0}}, kCorners);
    }
    stars.push_back(painting.Finish());
  }
  Painting painting;
  constexpr vec2 kMoon{118, 3.3f};  // low enough for the street's camera
  painting.Spot(kMoon, vec2(3.2f), Rgb(0xFFF3CE, .22f), {{.4f, .5f}, {1, 0}});
  painting.Spot(kMoon, vec2(1.3f), Rgb(0xFFF6DC), {{.92f, 1}, {1, 0}}, 32);
  stars.push_back(painting.Finish());
  return stars;
}

// Creates clouds: heaps of soft balls on a flat bottom. Every second one is low enough for the street's
// camera.
SkyPieces PaintClouds() {
  SkyPieces clouds;
  std::minstd_rand random(3);
  const auto between = [&](float from, float to) { return std::uniform_real_distribution(from, to)(random); };
  constexpr int kClouds = 14;
  for (int cloud = 0; cloud < kClouds; ++cloud) {
    Painting painting;
    const bool isLow = cloud % 2 == 1;
    const vec2 middle((cloud + between(-.3f, .3f)) * 360 / kClouds,
                      isLow ? between(3, 4.5f) : between(8, 22));
    const float width = isLow ? between(4, 7) : between(5, 10);
    for (const auto& [colour, lift] : {std::pair(Rgb(0xDDE8F4, .6f), 0.f), {Rgb(0xFFFFFF, .6f), .5f}}) {
      for (int ball = 0; ball < 7; ++ball) {
        const float aside = ball / 3.f - 1,
                    size = (1.15f - aside * aside * .7f) * between(.8f, 1.1f) * width / 4;
        painting.Spot(middle + vec2(aside * width, size * .55f + lift), vec2(size * 1.5f, size), colour,
                      {{.55f, .8f}, {1, 0}});
      }
    }
    clouds.push_back(painting.Finish());
  }
  return clouds;
}

SkyPieces PaintMountain() {
  constexpr int kColumns = 120;
  constexpr float kHalfWidth = 11, kHeight = 4.8f, kCrater = .07f, kSnow = .74f, kSoft = .015f;
  const vec4 foot = Rgb(0xB9CBE6, 0), rock = Rgb(0x6F89BC), snow = Rgb(0xFDFDFF), shade = Rgb(0xDCE6F6);
  Painting painting;
  for (int i = 0; i <= kColumns; ++i) {
    const float aside = 2.f * i / kColumns - 1;
    const float top = std::pow(std::min(1.f, (1 - std::abs(aside)) / (1 - kCrater)), 1.7f);
    // The snow reaches down in tongues, with ridges of rock between them.
    const float border = std::min(
        top, kSnow - .13f * (std::abs(std::sin(aside * 15 + .9f)) + std::abs(std::sin(aside * 26 + .3f))));
    const auto add = [&](float height, const vec4& colour) {
      return painting.Add({aside * kHalfWidth, height * kHeight}, colour);
    };
    const vec4 below = engine::Lerp(foot, rock, border / kSnow);
    const vec4 above =
        border == top ? below : engine::Lerp(snow, shade, std::clamp(.5f + 5 * aside, 0.f, 1.f));
    const std::uint32_t first = add(0, foot);
    add(border, below);
    add(std::min(top, border + kSoft), above);
    add(top, above);
    add(top + kSoft, vec4(vec3(above), 0));
    if (i == kColumns) break;
    for (std::uint32_t row = first; row < first + 4; ++row) painting.Join(row, row + 1, 5);
  }
  return {painting.Finish()};
}

// Creates two ranges of wooded hills. Their feet have the colour of the haze. Before Mount Fuji, they are
// low.
SkyPieces PaintHills() {
  const vec4 haze(LookOf(false, false).fog, 1);
  SkyPieces hills;
  for (int from = 0; from < 360; from += kPiece) {
    Painting painting;
    for (const auto& [colour, height, start] :
         {std::tuple(Rgb(0xB4CBE2), 1.9f, -1.5f), {Rgb(0xA3C0CE), 1.1f, -1.f}}) {
      for (int i = from; i <= from + kPiece; ++i) {
        const float turn = glm::radians(static_cast<float>(i));
        const float top =
            height * (1 + .45f * std::sin(3 * turn + start) + .25f * std::sin(8 * turn + 5 * start) +
                      .12f * std::sin(21 * turn + start) + .05f * std::sin(55 * turn));
        const std::uint32_t foot = painting.Add({i, 0}, haze);
        painting.Add({i, top}, colour);
        painting.Add({i, top + .07f}, vec4(vec3(colour), 0));
        if (i == from + kPiece) break;
        painting.Join(foot, foot + 1, 3);
        painting.Join(foot + 1, foot + 2, 3);
      }
    }
    hills.push_back(painting.Finish());
  }
  return hills;
}

}  // namespace field
