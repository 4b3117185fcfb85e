#include "field/look/spot_logos.h"

#include <algorithm>
#include <vector>

#include "field/look/colours.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

constexpr float kFront = -1.2f;  // emblems lie on the stamp

Model Stamp(int colour, const Model& emblem) {
  Model stamp = {{Post, {0, 4, 0}, {8.6f, .5f, 8.6f}, kPaper, {-90, 0, 0}},
                 {Post, {0, 4, -.4f}, {7.6f, .4f, 7.6f}, colour, {-90, 0, 0}}};
  for (Solid part : emblem) {
    part.foot.z += kFront;
    stamp.push_back(part);
  }
  return stamp;
}

const Model kTree = Stamp(
    0x2F9A69, {{Box, {0, 1.4f, 0}, {.9f, 2.4f, .3f}, kPaper}, {Ball, {0, 3, 0}, {4.2f, 3.7f, .6f}, kPaper}});
const Model kGate = Stamp(0xE0523C, {{Box, {-1.4f, 1.6f, 0}, {.8f, 4, .3f}, kPaper},
                                     {Box, {1.4f, 1.6f, 0}, {.8f, 4, .3f}, kPaper},
                                     {Box, {0, 3.7f, 0}, {4, .7f, .3f}, kPaper},
                                     {Box, {0, 5.2f, 0}, {5.4f, .9f, .3f}, kPaper}});
const Model kTrain = Stamp(0x4C8FC4, {{Soft, {0, 2, 0}, {4, 4.2f, .6f}, kPaper, {0, 0, 0}, {1, 1}, .3f, .3f},
                                      {Box, {0, 4, -.4f}, {2.8f, 1.3f, .2f}, 0x4C8FC4},
                                      {Ball, {-1, 2.6f, -.4f}, {.8f, .8f, .3f}, 0x4C8FC4},
                                      {Ball, {1, 2.6f, -.4f}, {.8f, .8f, .3f}, 0x4C8FC4}});
const Model kBag = Stamp(0xF08A4B, {{Box, {0, 1.7f, 0}, {4.2f, 3.1f, .3f}, kPaper, {0, 0, 0}, {.85f, 1}},
                                    {Box, {-1, 4.7f, 0}, {.5f, 1.4f, .3f}, kPaper},
                                    {Box, {1, 4.7f, 0}, {.5f, 1.4f, .3f}, kPaper},
                                    {Box, {0, 5.8f, 0}, {2.5f, .5f, .3f}, kPaper}});
const Model kMountains = Stamp(0x7D6BB8, {{Cone, {-.8f, 2, 0}, {4.4f, 4, .5f}, kPaper},
                                          {Cone, {1.6f, 2, 0}, {3, 2.6f, .5f}, kPaper},
                                          {Ball, {1.5f, 5, 0}, {1.2f, 1.2f, .3f}, kPaper}});
const Model kSigns = Stamp(0x8A6247, {{Box, {0, 1.5f, 0}, {.8f, 5.2f, .3f}, kPaper},
                                      {Box, {.6f, 4.7f, -.1f}, {3.8f, 1.3f, .3f}, kPaper},
                                      {Box, {-.5f, 2.9f, -.1f}, {3.2f, 1.2f, .3f}, kPaper}});
const Model kShip = Stamp(0x3A7FA8, {{Box, {0, 1.9f, 0}, {3.4f, 1.5f, .3f}, kPaper, {0, 0, 0}, {1.6f, 1}},
                                     {Box, {-.2f, 3.7f, 0}, {3, 1, .3f}, kPaper},
                                     {Box, {.5f, 4.9f, 0}, {.9f, 1.3f, .3f}, kPaper}});

}  // namespace

std::vector<Solid> SpotLogo(int logoId) {
  constexpr int kKinds = 9;
  const Model* const logos[kKinds] = {&kTree,      &kGate,  &kSigns, &kTrain, &kBag,
                                      &kMountains, &kSigns, &kSigns, &kShip};
  return *logos[std::clamp(logoId, 1, kKinds) - 1];
}

}  // namespace field
