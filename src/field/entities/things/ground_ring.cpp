#include "field/entities/things/ground_ring.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

namespace App::Field::Maps {

namespace {

constexpr int kQueue = 2600;  // over the ground, behind what stands in front
constexpr int kSides = 72;

}  // namespace

GroundRing::GroundRing(std::uint32_t colour) {
  const struct {
    float radius;
    std::uint32_t colour;  // 0xAABBGGRR
  } rings[] = {{0, 0x0c000000 | colour}, {.7f, 0x18000000 | colour}, {.95f, 0x48000000 | colour},
               {.95f, 0xffffffff},       {.975f, 0xffffffff},        {.975f, 0xd0000000 | colour},
               {1, 0xd0000000 | colour}};
  auto disc = std::make_shared<engine::Mesh>();
  for (const auto& ring : rings) {
    for (int i = 0; i <= kSides; ++i) {
      const float angle = i * glm::two_pi<float>() / kSides;
      disc->positions.emplace_back(std::sin(angle) * ring.radius, 0, std::cos(angle) * ring.radius);
      disc->colours.push_back(ring.colour);
    }
  }
  constexpr std::uint32_t row = kSides + 1;
  for (std::uint32_t inner = 0; inner + row < disc->positions.size(); ++inner) {
    if (inner % row == kSides) continue;
    const std::uint32_t outer = inner + row;
    for (const std::uint32_t corner : {inner, outer, outer + 1, inner, outer + 1, inner + 1})
      disc->indices.push_back(corner);
  }
  disc->RecomputeBounds();
  mesh = std::move(disc);
  auto flat = std::make_shared<engine::Material>();
  flat->queue = kQueue;
  materials = {std::move(flat)};
}

}  // namespace App::Field::Maps
