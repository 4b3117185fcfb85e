#include "field/look/item_models.h"

#include "field/look/colours.h"
#include "field/look/figure_models.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

constexpr int kPink = 0xF7A1B5, kSteel = 0xB4BCC6, kStone = 0xB9B4A8;

const Model kCandy = {{Ball, {0, 1, 0}, {4.4f, 3.6f, 3.6f}, kPink},
                      {Post, {-.9f, 2.8f, 0}, {3.5f, .6f, 3.5f}, kPaper, {0, 0, -90}},
                      {Post, {.5f, 2.8f, 0}, {3.5f, .6f, 3.5f}, kPaper, {0, 0, -90}},
                      {Cone, {-3.7f, 2.8f, 0}, {3.2f, 2.6f, 2}, kPink, {0, 0, -90}},
                      {Cone, {3.7f, 2.8f, 0}, {3.2f, 2.6f, 2}, kPink, {0, 0, 90}},
                      {Post, {3.6f, 2.8f, 0}, {3.2f, .1f, 2}, 0xE58BA1, {0, 0, -90}}};

const Model kBigCandy = {{Post, {0, 0, 0}, {.5f, 4.4f, .5f}, kPaper},
                         {Ball, {0, 3.4f, 0}, {5.2f, 5.2f, 5.2f}, kRed},
                         {Ball, {0, 5.3f, -.2f}, {4.2f, 3.4f, 4.6f}, 0xF28B50},
                         {Ball, {0, 7, -.3f}, {2.6f, 1.7f, 2.6f}, kGold},
                         {Soft, {-.9f, 2.9f, -.2f}, {1.7f, 1, .5f}, kBlue, {0, 0, 18}},
                         {Soft, {.9f, 2.9f, -.2f}, {1.7f, 1, .5f}, kBlue, {0, 0, -18}}};

const Model kPaint = {{Post, {0, 0, 0}, {4.6f, 4.4f, 4.6f}, kSteel},
                      {Post, {0, 1, 0}, {4.7f, 2, 4.7f}, 0x58A58C},
                      {Post, {0, 4.3f, 0}, {4.9f, .4f, 4.9f}, kSteel},
                      {Post, {0, 4.5f, 0}, {4.2f, .3f, 4.2f}, 0x58C59A},
                      {Soft, {-1.2f, 2.9f, -2.1f}, {.9f, 1.8f, .7f}, 0x58C59A},
                      {Post, {1, 4.6f, .3f}, {.6f, 4, .6f}, kWood, {0, 0, -24}},
                      {Box, {.95f, 4.2f, .3f}, {1.6f, 1.4f, .7f}, kGold, {0, 0, -24}}};

const Model kExcursion = {{Soft, {0, 0, 0}, {5.4f, 5.6f, 3.4f}, kRed, {0, 0, 0}, {1, 1}, .35f, .45f},
                          {Soft, {0, .5f, -1.6f}, {3.8f, 2.4f, 1.4f}, 0xF28B50, {0, 0, 0}, {1, 1}, .4f, .45f},
                          {Soft, {0, 3.9f, -.5f}, {5.5f, 1.9f, 3.2f}, 0xC3423F, {0, 0, 0}, {1, 1}, .5f, .45f},
                          {Ball, {0, 3.6f, -2}, {.8f, .8f, .5f}, kGold},
                          {Soft, {0, 5.5f, 0}, {7, 1.5f, 1.5f}, 0x58A58C, {0, 0, 0}, {1, 1}, .9f, .4f},
                          {Ball, {3, .4f, -.8f}, {1.6f, 3.4f, 1.6f}, kBlue}};

const Model kCloth = {{Soft, {0, 0, 0}, {6.4f, 4.6f, 5}, 0x6B5FA8, {0, 0, 0}, {1, 1}, .7f, .6f},
                      {Ball, {0, 4.1f, -.2f}, {1.7f, 1.4f, 1.6f}, 0x8A7CC9},
                      {Cone, {-.4f, 4.9f, -.2f}, {1.9f, 3.2f, 1}, 0x8A7CC9, {0, 0, 62}},
                      {Cone, {.4f, 4.9f, -.2f}, {1.9f, 3.2f, 1}, 0x8A7CC9, {0, 0, -62}},
                      {Ball, {-1.5f, 1.4f, -2.3f}, {1.1f, 1.1f, .5f}, kPaper},
                      {Ball, {1.3f, 2.3f, -2.2f}, {.9f, .9f, .5f}, kPaper},
                      {Ball, {.7f, .8f, -2.4f}, {.7f, .7f, .4f}, kPaper}};

const Model kAcorn = {{Ball, {0, .3f, 0}, {4, 5.6f, 4}, 0xC98A46},
                      {Cone, {0, .9f, 0}, {1, 1.2f, 1}, 0xA86F34, {180, 0, 0}},
                      {Ball, {0, 3.4f, 0}, {4.8f, 2.8f, 4.8f}, kBark},
                      {Post, {0, 5.8f, 0}, {.5f, 1.4f, .5f}, 0x6B4C36, {0, 0, -14}},
                      {Ball, {-.9f, 2.4f, -1.75f}, {.7f, 1.3f, .3f}, 0xF0C489}};

const Model kPebble = {{Ball, {0, 0, 0}, {5.8f, 3.2f, 4.6f}, kStone},
                       {Ball, {-.8f, 2.1f, -.4f}, {2.6f, 1, 2}, 0xD5D1C6},
                       {Ball, {2.9f, 0, -1.3f}, {2, 1.3f, 1.8f}, 0x8E8A80}};

Model Clover() {
  Model clover = {{Post, {0, 0, .2f}, {.45f, 4, .45f}, kLeaf, {0, 0, 8}}};
  for (const glm::vec2 side : {glm::vec2(-1, 1), {1, 1}, {-1, -1}, {1, -1}}) {
    clover.push_back({Ball, {side.x * 1.25f - .5f, 4.1f + side.y * 1.2f, 0}, {2.7f, 2.6f, .9f}, kLeafLight});
    clover.push_back({Ball, {side.x * .85f - .5f, 4.6f + side.y * .85f, -.3f}, {1.1f, 1, .6f}, kLeaf});
  }
  return clover;
}

const Model kTicket = {{Soft, {0, .5f, 0}, {6.6f, 4, .5f}, 0xF2DDB0, {0, 0, 12}, {1, 1}, .15f, .3f},
                       {Box, {-.4f, 3.5f, -.3f}, {4.4f, .5f, .1f}, kRed, {0, 0, 12}},
                       {Box, {0, 2.5f, -.3f}, {3.4f, .4f, .1f}, kBark, {0, 0, 12}},
                       {Box, {.2f, 1.6f, -.3f}, {4.2f, .4f, .1f}, 0xC9AE7C, {0, 0, 12}},
                       {Ball, {-2.75f, 1.7f, -.35f}, {.9f, .9f, .3f}, kDark}};

const Model kMarble = {{Ball, {0, 0, -.4f}, {4.6f, 4.6f, 4.6f}, 0xF2975A},
                       {Ball, {-1.1f, 3, -2}, {1.2f, 1, .8f}, kPaper},
                       {Ball, {.9f, .9f, -2.35f}, {1.5f, 1.5f, .6f}, 0xF9CF78},
                       {Ball, {3, 0, .6f}, {2.4f, 2.4f, 2.4f}, 0x8A6BB0},
                       {Ball, {2.6f, 1.6f, -.35f}, {.6f, .5f, .4f}, kPaper},
                       {Ball, {-2.8f, 0, 1.2f}, {2, 2, 2}, 0x6FB7C9}};

const Model kCharm = {{Soft, {0, 0, 0}, {3.9f, 4.6f, 1}, kRed, {0, 0, 0}, {1, 1}, .3f, .4f},
                      {Box, {0, 4.3f, 0}, {3.5f, 1, .9f}, kRed, {0, 0, 0}, {.55f, 1}},
                      {Box, {0, 1, -.5f}, {1.3f, 2.6f, .2f}, kPaper},
                      {Post, {0, 5.1f, 0}, {.35f, 2.6f, .35f}, kGold},
                      {Ball, {0, 4.2f, -.6f}, {1.3f, 1, .8f}, kPaper},
                      {Ball, {2.5f, .2f, -.5f}, {2, 2, 2}, kGold},
                      {Box, {2.5f, .5f, -1.5f}, {1, .2f, .2f}, kDark}};

constexpr int kFirstCostume = 101;  // number of the first costume's picture

// Returns a figure in a costume. Figures face north, so it is turned to the south like all items.
Model Costume(int number) {
  Model figure = StandingFigure(109010101 + number * 10000);
  for (Solid& solid : figure) {
    solid.foot *= glm::vec3(-1, 1, -1);
    solid.turn.y += 180;
  }
  return figure;
}

}  // namespace

std::vector<Solid> ItemModel(int pictureId) {
  static const Model kModels[] = {kCandy,  kBigCandy, kPaint,  kExcursion, kCloth, kAcorn,
                                  kPebble, Clover(),  kTicket, kMarble,    kCharm};
  if (pictureId >= kFirstCostume) return Costume(pictureId - kFirstCostume);
  return kModels[static_cast<unsigned>(pictureId - 1) % std::size(kModels)];
}

}  // namespace field
