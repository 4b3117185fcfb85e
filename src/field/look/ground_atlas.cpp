#include "field/look/ground_atlas.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/vec2.hpp>

namespace field {

using glm::vec2;
using glm::vec3;

namespace {

// ---- Shapes. Each returns how much of a point it covers, with soft edges. A cell is 1 wide. A motif repeats
// a whole number of times in it, which makes the cell seamless.

thread_local float sharpness = 1;  // how sharp the edges of shapes are; higher for finer pictures

float SoftEdge(float distance, float softness = .02f) {
  return glm::clamp(.5f - distance * sharpness / softness, 0.f, 1.f);
}

// A point in a grid of n × n motifs. `at` is its offset from the middle of its motif, from -0.5 to 0.5. In a
// staggered grid, odd rows are shifted by half a motif.
struct Spot {
  vec2 at;
  glm::ivec2 cell;
};
Spot Grid(vec2 p, float n, bool staggered = false) {
  p *= n;
  const float row = std::floor(p.y);
  if (staggered && static_cast<int>(row) % 2 != 0) p.x += .5f;
  const float column = std::floor(p.x);
  return {{p.x - column - .5f, p.y - row - .5f},
          {static_cast<int>(column) % static_cast<int>(n), static_cast<int>(row)}};
}

// Returns a random number from 0 to 1, which is always the same for the same cell and salt.
float Chance(glm::ivec2 cell, int salt = 0) {
  std::uint32_t h = cell.x * 0x9e3779b1u ^ cell.y * 0x85ebca77u ^ salt * 0xc2b2ae3du;
  h = (h ^ (h >> 15)) * 0x2c1b3c6du;
  h = (h ^ (h >> 12)) * 0x297a2d39u;
  return static_cast<float>((h ^ (h >> 15)) & 0xffff) / 0xffff;
}

float Disc(vec2 at, float radius) { return SoftEdge(glm::length(at) - radius, .08f); }

// Returns the coverage of a flower, with petals around its middle.
float Petals(vec2 at, int count, float radius, float turn = 0) {
  const float angle = std::atan2(at.y, at.x) + turn;
  return SoftEdge(glm::length(at) - radius * (.72f + .28f * std::cos(count * angle)), .08f);
}

float Leaf(vec2 at, float angle, float length, float width) {
  const float c = std::cos(angle), s = std::sin(angle);
  const vec2 q(c * at.x + s * at.y, -s * at.x + c * at.y);
  const float along = q.x / length;
  return std::abs(along) > 1 ? 0 : SoftEdge(std::abs(q.y) - width * (1 - along * along), .06f);
}

// Returns the coverage of rows of slabs, with joints between them.
float Slabs(vec2 p, float columns, float rows, float joint) {
  p *= vec2(columns, rows);
  if (static_cast<int>(std::floor(p.y)) % 2 != 0) p.x += .5f;
  const vec2 f = glm::abs(glm::fract(p) - .5f);
  return SoftEdge(std::max((f.x - .5f) / columns, (f.y - .5f) / rows) + joint, .012f);
}

float Stripes(float x, float count, float share) {
  return SoftEdge(std::abs(glm::fract(x * count) - .5f) / count - share / count / 2, .015f);
}

constexpr vec3 Rgb(int hex) { return vec3((hex >> 16) & 255, (hex >> 8) & 255, hex & 255) / 255.f; }

// ---- The sixteen grounds. All have calm colours of similar lightness, and differ by hue and pattern.

vec3 Lawn(vec2 p) {
  const vec3 mown = glm::mix(Rgb(0xA9D18A), Rgb(0x9CC87D), Stripes(p.x, 2, .5f));
  const Spot s = Grid(p, 8, true);
  return glm::mix(mown, Rgb(0x86B768), .7f * Leaf(s.at, 1.2f + Chance(s.cell), .2f, .05f));
}

vec3 Clover(vec2 p) {
  const Spot s = Grid(p, 4, true);
  const float leaves = Petals(s.at, 3, .36f, 6 * Chance(s.cell));
  return glm::mix(glm::mix(Rgb(0x8CC58A), Rgb(0x68AC70), leaves), Rgb(0xB9E0B0), leaves * Disc(s.at, .09f));
}

vec3 FlowerBed(vec2 p) {
  const Spot s = Grid(p, 4, true);
  const vec3 kinds[] = {Rgb(0xF7A8B8), Rgb(0xFFFFFF), Rgb(0xF9D56E)};
  const float flower = Petals(s.at, 5, .27f, 6 * Chance(s.cell));
  const vec3 colour = glm::mix(Rgb(0xC9DDB2), kinds[static_cast<int>(Chance(s.cell, 1) * 2.99f)], flower);
  return glm::mix(colour, Rgb(0xE9A13B), Disc(s.at, .07f));
}

vec3 Bamboo(vec2 p) {
  const float stem = Stripes(p.x, 6, .42f);
  const float node = Stripes(p.y + .37f * std::floor(p.x * 6), 3, .07f);
  return glm::mix(glm::mix(Rgb(0xA6C46E), Rgb(0xC9DC8E), stem), Rgb(0x84A552), stem * node);
}

vec3 Paving(vec2 p) {
  const Spot s = Grid(p, 4);
  return glm::mix(Rgb(0xC3B9AC), glm::mix(Rgb(0xDDD5CA), Rgb(0xE6DFD5), Chance(s.cell)),
                  Slabs(p, 4, 4, .012f));
}

vec3 Deck(vec2 p) {
  const Spot s = Grid(p, 6);
  const vec3 plank = glm::mix(Rgb(0xD8B083), Rgb(0xE2BE94), Chance({0, s.cell.y}));
  return glm::mix(Rgb(0xC0986C), plank, Slabs(p, 1, 6, .008f));
}

vec3 Brick(vec2 p) {
  const Spot s = Grid(p * vec2(1, 2), 4, true);
  return glm::mix(Rgb(0xE7BFAA), glm::mix(Rgb(0xD98F72), Rgb(0xE09C80), Chance(s.cell)),
                  Slabs(p, 4, 8, .01f));
}

vec3 Soil(vec2 p) {
  const float wave = p.y + .012f * std::sin(p.x * glm::two_pi<float>() * 3);
  const vec3 ridges = glm::mix(Rgb(0xC09975), Rgb(0xB18967), Stripes(wave, 5, .45f));
  const Spot s = Grid(p, 5, true);
  return glm::mix(ridges, Rgb(0x93BC68), Petals(s.at, 5, .22f, 6 * Chance(s.cell)));  // seedlings
}

vec3 Rice(vec2 p) {
  const Spot s = Grid(p, 6);
  const float tuft =
      std::max({Leaf(s.at, 1.57f, .36f, .07f), Leaf(s.at, 1.0f, .32f, .06f), Leaf(s.at, 2.1f, .32f, .06f)});
  return glm::mix(Rgb(0xBFE0DC), Rgb(0xA8BF4A), tuft);
}

vec3 Cabbage(vec2 p) {
  const Spot s = Grid(p, 4);
  const float head = Petals(s.at, 7, .42f);
  const vec3 leaves = glm::mix(Rgb(0x8FCB83), Rgb(0xCDEBB4), Disc(s.at, .2f));
  return glm::mix(Rgb(0xC09A78), leaves, head);
}

vec3 Tea(vec2 p) {
  const float hedge = Stripes(p.x + .012f * std::sin(p.y * glm::two_pi<float>() * 6), 4, .72f);
  const Spot s = Grid(p, 12, true);
  const float shoot = Leaf(s.at, .5f + 2.1f * Chance(s.cell), .42f, .2f);
  return glm::mix(Rgb(0xC7AE86), glm::mix(Rgb(0x5F9E62), Rgb(0x8CC47C), shoot), hedge);
}

vec3 Sunflower(vec2 p) {
  const Spot s = Grid(p, 3, true);
  const float flower = Petals(s.at, 12, .4f);
  return glm::mix(glm::mix(Rgb(0x8FBF6B), Rgb(0xF8CB3C), flower), Rgb(0x8A5A34), Disc(s.at, .15f));
}

vec3 AutumnLeaves(vec2 p) {
  const Spot s = Grid(p, 4, true);
  const float leaf = Petals(s.at, 5, .38f, 6 * Chance(s.cell));
  const vec3 kinds[] = {Rgb(0xD8583A), Rgb(0xEE8A3C), Rgb(0xF2B84B)};
  return glm::mix(Rgb(0xE9CFA0), kinds[static_cast<int>(Chance(s.cell, 2) * 2.99f)], leaf);
}

vec3 Gravel(vec2 p) {
  const Spot s = Grid(p, 12, true);
  return glm::mix(Rgb(0xE0694A), glm::mix(Rgb(0xEE8467), Rgb(0xF4A084), Chance(s.cell)), Disc(s.at, .34f));
}

vec3 FestivalMats(vec2 p) {
  const Spot s = Grid(p, 4);
  const bool red = (s.cell.x + s.cell.y) % 2 == 0;
  const float rim = SoftEdge(std::max(std::abs(s.at.x), std::abs(s.at.y)) - .44f, .04f);
  return glm::mix(Rgb(0xF3E3C3), red ? Rgb(0xDB5A4C) : Rgb(0xFBF4E6), rim);
}

vec3 CherryPetals(vec2 p) {
  const Spot s = Grid(p, 4, true);
  const float flower = Petals(s.at, 5, .3f, 6 * Chance(s.cell));
  return glm::mix(glm::mix(Rgb(0xFBE3EA), Rgb(0xF5AFC4), flower), Rgb(0xD9718F), Disc(s.at, .06f));
}

using Ground = vec3 (*)(vec2);
constexpr Ground kGrounds[kGroundPatterns] = {Lawn,  Clover,    FlowerBed,    Bamboo,      Paving,       Deck,
                                              Brick, Sunflower, AutumnLeaves, Gravel,      FestivalMats, Soil,
                                              Rice,  Cabbage,   Tea,          CherryPetals};

}  // namespace

std::shared_ptr<engine::Texture> DrawGroundAtlas(bool muted, int cell) {
  sharpness = static_cast<float>(cell) / kGroundCell;
  auto atlas = std::make_shared<engine::Texture>(4 * cell, 4 * cell);
  std::uint8_t* to = atlas->pixels.data();
  for (int y = 0; y < 4 * cell; ++y) {
    for (int x = 0; x < 4 * cell; ++x) {
      vec3 colour = kGrounds[y / cell * 4 + x / cell]((vec2(x % cell, y % cell) + .5f) / float(cell));
      if (muted) {
        const float light = glm::dot(colour, vec3(.3f, .59f, .11f));
        colour = glm::mix(vec3(light), Rgb(0x7CC583), .7f);  // close to the green of painted quarters
      }
      for (int i = 0; i < 3; ++i)
        *to++ = static_cast<std::uint8_t>(std::lround(glm::clamp(colour[i], 0.f, 1.f) * 255));
      *to++ = 255;
    }
  }
  return atlas;
}

std::array<vec3, kGroundPatterns> MeanColours(const engine::Texture& atlas) {
  std::array<vec3, kGroundPatterns> means{};
  const int cell = atlas.width / 4;
  for (int y = 0; y < atlas.height; ++y) {
    for (int x = 0; x < atlas.width; ++x) {
      const std::uint8_t* p = &atlas.pixels[(y * atlas.width + x) * 4];
      means[y / cell * 4 + x / cell] += vec3(p[0], p[1], p[2]) / (255.f * cell * cell);
    }
  }
  return means;
}

}  // namespace field
