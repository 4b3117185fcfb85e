#include "field/look/spot_looks.h"

#include <vector>

#include "field/look/colours.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

constexpr int kGreen = 0x2F9A69, kYoungLeaf = 0x6FAF5E, kWater = 0x8FCFE3, kRose = 0xF4A3B5;
constexpr int kGinkgo = 302000802, kGoldenGinkgo = 302000803;

// ---- Models. All stand on the same round plinth, which shows that the player can check in.

Model OnPlinth(Model model) {
  Model spot = {{Post, {0, 0, 0}, {10.6f, .45f, 10.6f}, kGreen},
                {Post, {0, .4f, 0}, {9.6f, .5f, 9.6f}, kPaper}};
  for (Solid& solid : model) {
    solid.foot.y += .9f;
    spot.push_back(solid);
  }
  return spot;
}

const Model kSignpost =
    OnPlinth({{Post, {0, 0, 0}, {.8f, 9.6f, .8f}, kBark},
              {Ball, {0, 9.3f, 0}, {1.5f, 1.4f, 1.5f}, kGold},
              {Soft, {1.1f, 6.5f, -.5f}, {6.2f, 2, .7f}, kGreen, {0, -12, 0}, {1, 1}, .3f, .3f},
              {Soft, {-1, 4, -.5f}, {5.4f, 1.9f, .7f}, kOrange, {0, 14, 0}, {1, 1}, .3f, .3f},
              {Box, {1.1f, 7.3f, -.95f}, {4, .4f, .1f}, kPaper, {0, -12, 0}},
              {Box, {-1, 4.75f, -.95f}, {3.4f, .4f, .1f}, kPaper, {0, 14, 0}}});

const Model kPark = OnPlinth({{Post, {2, 0, 1.6f}, {1.1f, 4, 1.1f}, kBark},
                              {Ball, {2, 3, 1.6f}, {6, 5.4f, 6}, kYoungLeaf},
                              {Ball, {.9f, 5.6f, .6f}, {3.8f, 3.4f, 3.8f}, kLeafLight},
                              // A slide
                              {Box, {-2.4f, 0, 1.4f}, {.35f, 4.9f, .35f}, kBlue},
                              {Box, {-.6f, 0, 1.4f}, {.35f, 4.9f, .35f}, kBlue},
                              {Box, {-1.5f, 3.4f, 1.3f}, {2.2f, .3f, 1.8f}, kBlue},
                              {Box, {-1.5f, .1f, -3.6f}, {1.9f, .35f, 1.6f}, kRed},
                              {Box, {-1.5f, 1.75f, -1.15f}, {1.9f, .35f, 5}, kRed, {-43, 0, 0}}});

const Model kShrine = OnPlinth({{Post, {-2.7f, 0, -1}, {1, 7.6f, 1}, kRed},
                                {Post, {2.7f, 0, -1}, {1, 7.6f, 1}, kRed},
                                {Box, {0, 5.3f, -1}, {7.4f, .7f, .7f}, kRed},
                                {Box, {0, 5.8f, -1.1f}, {.9f, 1.7f, .6f}, kGold},
                                {Box, {0, 7.3f, -1}, {9, .7f, 1.2f}, kRed},
                                {Box, {0, 8, -1}, {9.2f, .8f, 1.5f}, kDark, {0, 0, 0}, {1.08f, .8f}},
                                {Box, {0, 0, 2.4f}, {3, 2.2f, 2.2f}, kPaper},
                                {Box, {0, 2.2f, 2.4f}, {4.4f, 1.8f, 3.4f}, kGreen, {0, 0, 0}, {.5f, 0}}});

const Model kStation =
    OnPlinth({{Box, {0, 0, 0}, {3.8f, .5f, 9}, kDarkStone},
              {Soft, {0, .8f, .4f}, {4.6f, 5.2f, 7.4f}, kPaper, {0, 0, 0}, {1, 1}, .3f, .35f},
              {Soft, {0, .75f, .4f}, {4.7f, 2, 7.5f}, kBlue, {0, 0, 0}, {1, 1}, .3f, .35f},
              {Soft, {0, 3.1f, -2.9f}, {3.5f, 1.9f, .9f}, 0x35566B, {0, 0, 0}, {1, 1}, .3f, .4f},
              {Box, {2.3f, 3.3f, .8f}, {.15f, 1.4f, 4.8f}, 0x35566B},
              {Box, {-2.3f, 3.3f, .8f}, {.15f, 1.4f, 4.8f}, 0x35566B},
              {Ball, {-1.4f, 1.4f, -3.5f}, {.8f, .8f, .5f}, kGold},
              {Ball, {1.4f, 1.4f, -3.5f}, {.8f, .8f, .5f}, kGold},
              {Box, {0, 5.9f, .6f}, {2, .5f, 4}, kDarkStone}});

Model Shop() {
  Model shop = {{Box, {0, 0, .8f}, {6.6f, 5.4f, 5}, 0xFBE9CF},
                {Box, {0, 5.4f, .8f}, {7.2f, .6f, 5.6f}, kBark},
                {Box, {-1.3f, 1.2f, -1.75f}, {2.9f, 2.1f, .2f}, kGlass},
                {Box, {1.9f, 0, -1.75f}, {1.6f, 3.2f, .2f}, kGreen},
                {Soft, {0, 6, .2f}, {4.8f, 1.9f, .8f}, kOrange, {0, 0, 0}, {1, 1}, .3f, .3f},
                {Ball, {0, 6.3f, -.3f}, {1.3f, 1.3f, .6f}, kPaper}};
  for (int i = 0; i < 6; ++i) {  // an awning in stripes
    shop.push_back(
        {Box, {-3 + 1.2f * i, 3.6f, -2.5f}, {1.2f, .35f, 2.6f}, i % 2 == 0 ? kRed : kPaper, {-28, 0, 0}});
  }
  return OnPlinth(shop);
}
const Model kShop = Shop();

const Model kViewpoint = OnPlinth({{Cone, {-2, 0, 2.6f}, {5.4f, 6.2f, 4}, 0x7FA7C9},
                                   {Cone, {-2, 4.1f, 2.6f}, {1.9f, 2.15f, 1.4f}, kPaper},
                                   {Cone, {1.8f, 0, 3}, {4.4f, 4.2f, 3}, 0x93B8D4},
                                   {Post, {.6f, 0, -1.4f}, {1.5f, .5f, 1.5f}, kDarkStone},
                                   {Post, {.6f, 0, -1.4f}, {.7f, 4, .7f}, kDarkStone},
                                   {Post, {.6f, 4.6f, .4f}, {1.6f, 4.4f, 1.6f}, kOrange, {-78, 12, 0}},
                                   {Post, {.05f, 5.2f, -2.9f}, {2.2f, 1, 2.2f}, kDark, {-78, 12, 0}},
                                   {Ball, {.6f, 3.7f, -1.4f}, {1.3f, 1.3f, 1.3f}, kDark}});

// A port with a ferry in front of a lighthouse.
const Model kPort =
    OnPlinth({{Post, {0, 0, 0}, {9, .25f, 9}, kWater},
              {Post, {2.3f, 0, 2.4f}, {3, 1, 3}, kDarkStone},
              {Post, {2.3f, 1, 2.4f}, {1.7f, 2.2f, 1.7f}, kPaper},
              {Post, {2.3f, 3.2f, 2.4f}, {1.6f, 1.6f, 1.6f}, kRed},
              {Post, {2.3f, 4.8f, 2.4f}, {1.5f, 1.6f, 1.5f}, kPaper},
              {Post, {2.3f, 6.4f, 2.4f}, {2.3f, .3f, 2.3f}, kDark},
              Shining({Post, {2.3f, 6.7f, 2.4f}, {1.2f, 1.2f, 1.2f}, kGold}),
              {Cone, {2.3f, 7.9f, 2.4f}, {1.9f, 1.2f, 1.9f}, kRed},
              {Soft, {-.2f, 0, -1.3f}, {8.6f, 2, 3.4f}, kBlue, {0, 0, 0}, {1, 1}, .25f, .75f},
              {Soft, {-.2f, 1.6f, -1.3f}, {8.3f, .6f, 3.1f}, kPaper, {0, 0, 0}, {1, 1}, .25f, .75f},
              {Box, {-.4f, 2, -1.3f}, {4.6f, 1.4f, 2.1f}, kPaper},
              {Box, {-.4f, 2.5f, -1.3f}, {4, .5f, 2.2f}, 0x35566B},
              {Box, {-1.3f, 3.4f, -1.3f}, {2, 1, 1.8f}, kPaper},
              {Box, {-1.4f, 3.7f, -1.3f}, {2, .4f, 1.6f}, 0x35566B},
              {Post, {.8f, 3.3f, -1.3f}, {1.1f, 1.9f, 1.1f}, kOrange},
              {Post, {.8f, 5, -1.3f}, {1.15f, .5f, 1.15f}, kDark}});

// ---- Things at street corners

Model Ginkgo(int shade, int leaves, int light) {
  return OnPlinth({{Post, {0, 0, 0}, {8.8f, .15f, 8.8f}, leaves},
                   {Post, {0, 0, .3f}, {2, 5, 2}, kBark},
                   {Post, {0, 2, .3f}, {2.4f, .5f, 2.4f}, kPaper},
                   {Ball, {0, 3.4f, .3f}, {9, 6.6f, 8.2f}, shade},
                   {Ball, {-1.7f, 5.6f, -.5f}, {5.6f, 5, 5.4f}, leaves},
                   {Ball, {1.8f, 6.4f, .8f}, {5.2f, 4.6f, 5}, leaves},
                   {Ball, {.1f, 8.4f, .2f}, {4.4f, 3.8f, 4.2f}, light}});
}

const Model kJizo = OnPlinth({{Post, {0, 0, .6f}, {5, .9f, 5}, kDarkStone},
                              {Ball, {0, .5f, .6f}, {3.9f, 5.2f, 3.3f}, kPaleStone},
                              {Ball, {0, 3.4f, .3f}, {3.5f, 1.9f, 3.2f}, kRed},
                              {Ball, {0, 4.5f, .4f}, {3, 3.1f, 3}, kPaleStone},
                              {Ball, {0, 6.1f, .5f}, {3.2f, 1.8f, 3.2f}, kRed},
                              {Box, {-.55f, 5.8f, -1.05f}, {.6f, .15f, .2f}, kDark},
                              {Box, {.55f, 5.8f, -1.05f}, {.6f, .15f, .2f}, kDark},
                              // Flowers on both sides
                              {Post, {-3.2f, 0, -1.2f}, {.9f, 1.5f, .9f}, kBlue},
                              {Cone, {-3.2f, 2.9f, -1.2f}, {1.9f, 1.6f, 1.9f}, kYoungLeaf, {180, 0, 0}},
                              {Ball, {-3.6f, 2.3f, -1.5f}, {1.1f, 1.1f, 1.1f}, kGold},
                              {Ball, {-2.7f, 2.5f, -1.1f}, {1.1f, 1.1f, 1.1f}, kRose},
                              {Post, {3.2f, 0, -1.2f}, {.9f, 1.5f, .9f}, kBlue},
                              {Cone, {3.2f, 2.9f, -1.2f}, {1.9f, 1.6f, 1.9f}, kYoungLeaf, {180, 0, 0}},
                              {Ball, {2.7f, 2.3f, -1.5f}, {1.1f, 1.1f, 1.1f}, kRose},
                              {Ball, {3.6f, 2.5f, -1.1f}, {1.1f, 1.1f, 1.1f}, kGold}});

const Model kWell = OnPlinth({{Post, {0, 0, 0}, {5.8f, 2.4f, 5.8f}, kDarkStone},
                              {Post, {0, 2.4f, 0}, {6.3f, .5f, 6.3f}, kPaleStone},
                              {Post, {0, 2.9f, 0}, {4.6f, .1f, 4.6f}, kWater},
                              {Box, {-2.9f, 0, 0}, {.6f, 6, .6f}, kBark},
                              {Box, {2.9f, 0, 0}, {.6f, 6, .6f}, kBark},
                              {Box, {0, 5.9f, 0}, {7, 1.7f, 4.8f}, 0x5E8D86, {0, 0, 0}, {.8f, 0}},
                              {Box, {0, 4.6f, 0}, {.2f, 1.4f, .2f}, kPaper},
                              {Post, {0, 3.3f, 0}, {1.5f, 1.4f, 1.5f}, kWood}});

Model StoneBridge() {
  constexpr float kSlope = 31;
  Model bridge = {{Box, {0, 0, 0}, {9.4f, 1.8f, 4.2f}, kPaleStone, {0, 0, 0}, {.36f, 1}},
                  {Box, {0, 0, -2.1f}, {3.6f, 1.2f, .2f}, kDark, {0, 0, 0}, {.6f, 1}},
                  {Ball, {-1.6f, 0, -3.2f}, {1.5f, .8f, 1.3f}, kDarkStone},
                  {Ball, {1.1f, 0, -3.5f}, {1.2f, .6f, 1}, kDarkStone},
                  {Ball, {3, 0, -3}, {1.8f, 1.3f, 1.5f}, kYoungLeaf}};
  for (const float side : {-1.9f, 1.9f}) {
    bridge.push_back({Box, {0, 1.8f, side}, {3.8f, 1.5f, .5f}, kDarkStone});
    for (const float end : {-1.f, 1.f}) {
      bridge.push_back({Box, {3.05f * end, .9f, side}, {2.9f, 1.3f, .5f}, kDarkStone, {0, 0, -kSlope * end}});
      bridge.push_back({Post, {1.8f * end, 1.7f, side}, {.9f, 2.3f, .9f}, kPaleStone});
      bridge.push_back({Post, {4.3f * end, 0, side}, {.9f, 2.3f, .9f}, kPaleStone});
    }
  }
  return OnPlinth(bridge);
}
const Model kStoneBridge = StoneBridge();

const Model kStreetClock = OnPlinth({{Post, {0, 0, 0}, {2.2f, .8f, 2.2f}, kDark},
                                     {Post, {0, 0, 0}, {.8f, 6, .8f}, kGreen},
                                     {Post, {0, 8, .7f}, {5, 1.4f, 5}, kGreen, {-90, 0, 0}},
                                     {Post, {0, 8, -.7f}, {4.2f, .2f, 4.2f}, kPaper, {-90, 0, 0}},
                                     {Box, {0, 8, -.95f}, {.35f, 1.7f, .1f}, kDark},
                                     {Box, {0, 8, -.95f}, {.35f, 1.3f, .1f}, kDark, {0, 0, -90}},
                                     {Ball, {0, 10.3f, 0}, {1, 1, 1}, kGold}});

// A notice board with some notes, one of them with a picture of a cat.
const Model kNoticeBoard = OnPlinth({{Box, {-3.2f, 0, 0}, {.6f, 5.4f, .6f}, kBark},
                                     {Box, {3.2f, 0, 0}, {.6f, 5.4f, .6f}, kBark},
                                     {Box, {0, 1.2f, 0}, {6.6f, 4, .4f}, kWood},
                                     {Box, {0, 5.3f, 0}, {7.8f, 1, 2.2f}, kGreen, {0, 0, 0}, {.95f, 0}},
                                     {Box, {-1.7f, 1.6f, -.25f}, {2.4f, 3.1f, .1f}, kPaper},
                                     {Ball, {-1.7f, 2.7f, -.35f}, {1.4f, 1.2f, .2f}, kOrange},
                                     {Cone, {-2.15f, 3.6f, -.35f}, {.5f, .6f, .1f}, kOrange},
                                     {Cone, {-1.25f, 3.6f, -.35f}, {.5f, .6f, .1f}, kOrange},
                                     {Box, {1.5f, 3.1f, -.25f}, {2.6f, 1.6f, .1f}, kGold},
                                     {Box, {.9f, 1.6f, -.25f}, {1.2f, 1.2f, .1f}, kRose},
                                     {Box, {2.3f, 1.5f, -.25f}, {1.1f, 1.4f, .1f}, kPaper}});

const Model kPostbox = OnPlinth({{Post, {0, 0, 0}, {4.2f, 1, 4.2f}, kDark},
                                 {Post, {0, 1, 0}, {3.7f, 5.8f, 3.7f}, kRed},
                                 {Post, {0, 6.8f, 0}, {4.6f, .6f, 4.6f}, kRed},
                                 {Ball, {0, 6.3f, 0}, {4, 2.4f, 4}, kRed},
                                 {Box, {0, 5.5f, -1.75f}, {2.2f, .45f, .3f}, kDark},
                                 {Box, {0, 6, -1.9f}, {2.5f, .25f, .8f}, kRed},
                                 // The symbol of the Japanese post: 〒
                                 {Box, {0, 4.5f, -1.8f}, {1.7f, .3f, .2f}, kPaper},
                                 {Box, {0, 3.9f, -1.8f}, {1.7f, .3f, .2f}, kPaper},
                                 {Box, {0, 2.5f, -1.8f}, {.35f, 1.5f, .2f}, kPaper}});

// ---- Logos: stamps as a rally collects them

constexpr float kFront = -1.2f;  // places the emblem on the front of the stamp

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

const std::map<int, std::vector<Solid>>& SpotModels() {
  static const auto& models = *new std::map<int, Model>{
      {302000102, kSignpost},
      {302000202, kPark},
      {302000302, kShrine},
      {302000402, kStation},
      {302000502, kShop},
      {302000602, kViewpoint},
      {302000702, kPort},
      {kGinkgo, Ginkgo(0x58944C, kYoungLeaf, kLeafLight)},
      {kGoldenGinkgo, Ginkgo(kAmber, kGold, 0xFADC7C)},
      {302000902, kJizo},
      {302001002, kWell},
      {302001102, kStoneBridge},
      {302001202, kStreetClock},
      {302001302, kNoticeBoard},
      {302001402, kPostbox},
  };
  return models;
}

const std::map<int, std::vector<Solid>>& SpotLogos() {
  static const auto& logos = *new std::map<int, Model>{{1, kTree},      {2, kGate},  {4, kTrain}, {5, kBag},
                                                       {6, kMountains}, {7, kSigns}, {9, kShip}};
  return logos;
}

int InSeason(int modelId, std::chrono::month month) {
  const bool isAutumn = month == std::chrono::October || month == std::chrono::November;
  return modelId == kGinkgo && isAutumn ? kGoldenGinkgo : modelId;
}

}  // namespace field
