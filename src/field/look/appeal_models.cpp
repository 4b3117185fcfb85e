#include "field/look/appeal_models.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "field/look/colours.h"
#include "field/look/item_models.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

// Items that are also shown on badges, by the numbers of their pictures.
constexpr int kPaintPot = 3, kBackpack = 4, kClover = 8;

Model Shoe(int colour, float x, float y) {
  return {{Soft, {x, y, 0}, {3.9f, .8f, 1.5f}, kPaper, {}, {1, 1}, .3f, .6f},
          {Soft, {x - .3f, y + .5f, 0}, {3.1f, 1.2f, 1.3f}, colour, {}, {1, 1}, .8f, .8f},
          {Soft, {x + .8f, y + .6f, 0}, {1.6f, 2.2f, 1.3f}, colour, {}, {1, 1}, .4f, .8f},
          {Soft, {x - .4f, y + 1.5f, -.3f}, {1.2f, .3f, 1}, kPaper}};
}

const Model kFirstStep = Shoe(kRed, 0, 1.6f);
const Model kMap = {{Box, {-1.7f, .6f, 0}, {1.8f, 4.4f, .3f}, kPaper, {0, 14, 0}},
                    {Box, {0, .6f, 0}, {1.8f, 4.4f, .3f}, 0xCFE6C4, {0, -14, 0}},
                    {Box, {1.7f, .6f, 0}, {1.8f, 4.4f, .3f}, kPaper, {0, 14, 0}},
                    {Ball, {-1.6f, 1.2f, -.5f}, {.8f, .8f, .5f}, kRed},
                    {Ball, {0, 2.4f, -.5f}, {.5f, .5f, .4f}, kRed},
                    {Ball, {1.6f, 3.4f, -.5f}, {1, 1, .5f}, kBlue}};
const Model kScroll = {{Box, {0, .6f, 0}, {3.6f, 4.6f, .3f}, kPaper},
                       {Post, {-2.6f, .7f, -.1f}, {.9f, 5.2f, .9f}, kWood, {0, 0, -90}},
                       {Post, {-2.6f, 5.1f, -.1f}, {.9f, 5.2f, .9f}, kWood, {0, 0, -90}},
                       {Ball, {-.5f, 1.7f, -.3f}, {2, 1.4f, .4f}, kLeaf},
                       {Ball, {.8f, 3, -.3f}, {1.1f, 1.1f, .4f}, kRed}};
const Model kStrongLegs = With(Shoe(kBlue, .3f, .6f), Shoe(kAmber, -.3f, 3.2f));
const Model kSpot = {{Box, {-1.7f, .4f, 0}, {.7f, 4.6f, .7f}, kRed},
                     {Box, {1.7f, .4f, 0}, {.7f, 4.6f, .7f}, kRed},
                     {Box, {0, 3.4f, 0}, {4.2f, .6f, .6f}, kRed},
                     {Box, {0, 4.7f, 0}, {5.8f, .8f, .9f}, kDark}};
const Model kRally = {{Soft, {0, .6f, 0}, {4.4f, 1.3f, 2}, kBark, {}, {1, 1}, .3f, .4f},
                      {Post, {0, 1.7f, 0}, {1.2f, 2.2f, 1.2f}, kWood},
                      {Ball, {0, 3.2f, 0}, {2.2f, 2.2f, 2.2f}, kWood},
                      {Box, {0, .3f, 0}, {4, .4f, 1.9f}, kRed}};
const Model kQuarter = {{Box, {0, .5f, 0}, {3.6f, 2.8f, 1.6f}, kPaper},
                        {Box, {0, 3.2f, 0}, {5, 2.2f, 2}, kRed, {}, {.35f, .8f}},
                        {Box, {0, .5f, -.7f}, {1, 1.8f, .4f}, kBark},
                        {Ball, {-2.6f, .5f, -.2f}, {1.6f, 1.8f, 1.2f}, kLeaf}};

std::vector<glm::vec2> AroundCircle(int count) {
  std::vector<glm::vec2> ways;
  for (int i = 0; i < count; ++i) {
    const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(count);
    ways.emplace_back(std::cos(angle), std::sin(angle));
  }
  return ways;
}

Model Sun(int colour) {
  Model sun = {{Ball, {0, 1.5f, -.3f}, {3, 3, 1.6f}, colour}};
  for (const glm::vec2 way : AroundCircle(8))
    sun.push_back({Ball, {2.35f * way.x, 2.6f + 2.35f * way.y, 0}, {.8f, .8f, .6f}, colour});
  return sun;
}

// A daruma doll, on which only one eye is painted until a wish comes true.
const Model kNewYear = {
    {Ball, {0, .3f, 0}, {4.8f, 5.2f, 2.6f}, kRed},    {Ball, {0, 2.4f, -.9f}, {3.2f, 2.3f, 1}, 0xFFE6CF},
    {Ball, {-.7f, 3, -1.7f}, {1, 1, .4f}, kPaper},    {Ball, {.7f, 3, -1.7f}, {1, 1, .4f}, kPaper},
    {Ball, {-.7f, 3.2f, -2}, {.5f, .5f, .3f}, kDark}, {Box, {0, 1, -1.35f}, {1.2f, .3f, .3f}, kAmber}};

// Returns the model of an item, scaled to fit on a badge.
Model Item(int pictureId, float scale) {
  Model model = ItemModel(pictureId);
  for (Solid& solid : model) {
    solid.foot *= scale;
    solid.size *= scale;
  }
  return model;
}

}  // namespace

std::vector<Solid> AppealModel(int pictureId) {
  struct Medal {
    int colour;
    Model thing;
  };
  static const Medal kMedals[] = {{0xF3C9A0, kFirstStep},
                                  {0xBFE0D2, Item(kPaintPot, .72f)},
                                  {0xA8CDE6, kMap},
                                  {0xE9B9C4, kScroll},
                                  {0xC9DDA6, kStrongLegs},
                                  {0xBFD9E8, Item(kBackpack, .72f)},
                                  {0xF6E3A8, kSpot},
                                  {0xD7C6E6, kRally},
                                  {0xBCD8C0, kQuarter},
                                  {0xA9D3EC, Sun(kAmber)},
                                  {0xF7DDB5, Item(kClover, .8f)},
                                  {0xF7E9D0, kNewYear}};
  constexpr float kWidth = 10, kLarger = 1.35f;
  constexpr glm::vec3 kThing(0, 1.45f, -1.4f);  // place of the small thing on the medal
  const Medal& medal = kMedals[static_cast<unsigned>(pictureId - 1) % std::size(kMedals)];
  Model model = {{Ball, {0, .4f, 0}, {kWidth - .8f, kWidth - .8f, 1.6f}, medal.colour}};
  for (const glm::vec2 way : AroundCircle(16)) {
    const glm::vec2 at = way * (kWidth / 2 - .6f);
    model.push_back({Ball, {at.x, kWidth / 2 + at.y - 1, .3f}, {2, 2, 1.2f}, kAmber});
  }
  for (Solid solid : medal.thing) {
    solid.foot = solid.foot * kLarger + kThing;
    solid.size *= kLarger;
    model.push_back(solid);
  }
  return model;
}

}  // namespace field
