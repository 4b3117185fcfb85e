#include "field/look/thing_models.h"

#include <algorithm>
#include <map>
#include <vector>

#include "field/look/box_models.h"
#include "field/look/colours.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

constexpr int kPaleStone = 0xD9D3C5, kDarkStone = 0xB4AEA2, kGreen = 0x2F9A69, kYoungLeaf = 0x6FAF5E,
              kGlass = 0xBFE3EE, kOrange = 0xF08A4B;

// ---- Spots. All stand on the same round plinth: here one can check in.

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

// A ferry before the lighthouse.
const Model kPort =
    OnPlinth({{Post, {0, 0, 0}, {9, .25f, 9}, 0x8FCFE3},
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

// ---- Places: buildings of the town

const Model kParkPlace = {{Post, {0, 0, 0}, {9, 1, 9}, kPaleStone},
                          {Post, {0, .8f, 0}, {7.6f, .3f, 7.6f}, 0x8FCFE3},
                          {Post, {0, .8f, 0}, {1.2f, 2.6f, 1.2f}, kPaleStone},
                          {Ball, {0, 2.9f, 0}, {3.4f, 1, 3.4f}, kPaleStone},
                          {Cone, {0, 3.6f, 0}, {1.2f, 2.6f, 1.2f}, 0xD4F0F7}};
const Model kSchool = {{Box, {0, 0, 0}, {13, 6, 5}, 0xF6E7C8},
                       {Box, {0, 6, 0}, {13.6f, .7f, 5.6f}, kDarkStone},
                       {Box, {0, 0, -.6f}, {4, 8.4f, 5}, 0xFBF1DC},
                       {Box, {0, 8.4f, -.6f}, {4.8f, 2, 5.8f}, kRed, {0, 0, 0}, {0, 0}},
                       {Post, {0, 6.5f, -3}, {2.2f, .3f, 2.2f}, kPaper, {-90, 0, 0}},
                       {Box, {0, 6.5f, -3.35f}, {.2f, 1, .1f}, kDark},
                       {Box, {-4.3f, 3.6f, -2.5f}, {3.2f, 1.3f, .2f}, kGlass},
                       {Box, {4.3f, 3.6f, -2.5f}, {3.2f, 1.3f, .2f}, kGlass},
                       {Box, {-4.3f, 1.2f, -2.5f}, {3.2f, 1.3f, .2f}, kGlass},
                       {Box, {4.3f, 1.2f, -2.5f}, {3.2f, 1.3f, .2f}, kGlass},
                       {Box, {0, 0, -3.1f}, {2, 2.6f, .2f}, kBark}};
const Model kShrinePlace = {{Box, {0, 0, 0}, {9, 1, 7.4f}, kPaleStone},
                            {Box, {0, 1, .4f}, {6.4f, 3.8f, 4.8f}, kPaper},
                            {Box, {-3, 1, -2}, {.6f, 3.8f, .6f}, kRed},
                            {Box, {3, 1, -2}, {.6f, 3.8f, .6f}, kRed},
                            {Box, {0, 1, -2.05f}, {2, 3, .3f}, kBark},
                            {Box, {0, 4.8f, 0}, {10.4f, 3.4f, 8.6f}, 0x5E8D86, {0, 0, 0}, {.62f, 0}},
                            {Box, {0, 7.9f, 0}, {7, .5f, .7f}, kGold}};
const Model kShopping = {{Post, {-5, 0, 0}, {1, 7, 1}, kOrange},
                         {Post, {5, 0, 0}, {1, 7, 1}, kOrange},
                         {Soft, {0, 6, 0}, {12.4f, 2.6f, 1.2f}, kRed, {0, 0, 0}, {1, 1}, .35f, .3f},
                         {Box, {0, 7, -.65f}, {8, .7f, .1f}, kPaper},
                         {Ball, {-5, 8, 0}, {1.5f, 1.9f, 1.5f}, kGold},
                         {Ball, {5, 8, 0}, {1.5f, 1.9f, 1.5f}, kGold},
                         {Ball, {0, 8.3f, 0}, {2.2f, 2.2f, 1.4f}, kGold}};
const Model kStationPlace = {{Box, {0, 0, 0}, {13, 4.6f, 6}, 0xF3E3C5},
                             {Box, {0, 4.6f, 0}, {14.4f, 3, 7.4f}, 0x4F7FA0, {0, 0, 0}, {.8f, 0}},
                             {Box, {0, 0, -1}, {4.6f, 7, 6}, kPaper},
                             {Box, {0, 7, -1}, {5.6f, 2.2f, 7}, 0x4F7FA0, {0, 0, 0}, {0, 1}},
                             {Post, {0, 5.4f, -3.9f}, {2.4f, .3f, 2.4f}, kGold, {-90, 0, 0}},
                             {Box, {0, 5.4f, -4.25f}, {.25f, 1, .1f}, kDark},
                             {Box, {0, 0, -4.05f}, {2.6f, 3, .2f}, kGlass},
                             {Box, {-4.3f, 1.3f, -3}, {2.4f, 1.7f, .2f}, kGlass},
                             {Box, {4.3f, 1.3f, -3}, {2.4f, 1.7f, .2f}, kGlass}};

// ---- What players leave and find

const Model kNote = {{Post, {0, 0, .3f}, {.6f, 6, .6f}, kBark},
                     {Soft, {0, 3.4f, -.25f}, {6, 5.6f, .6f}, 0xFFF1B8, {-6, 0, 4}, {1, 1}, .2f, .25f},
                     {Box, {-.1f, 6.4f, -.85f}, {3.8f, .45f, .1f}, 0xC9A94E, {-6, 0, 4}},
                     {Box, {-.2f, 5.3f, -.75f}, {3.8f, .45f, .1f}, 0xC9A94E, {-6, 0, 4}},
                     {Box, {-.9f, 4.2f, -.65f}, {2.4f, .45f, .1f}, 0xC9A94E, {-6, 0, 4}},
                     {Ball, {-.4f, 7.9f, -1}, {1.3f, 1.3f, 1.1f}, kRed}};

// A drop that points at its block.
const Model kMark = {{Cone, {0, 3, 0}, {3, 3.2f, 3}, kOrange, {180, 0, 0}},
                     {Ball, {0, 1.9f, 0}, {3.6f, 3.6f, 3.6f}, kOrange},
                     {Ball, {0, 2.9f, -1.4f}, {1.7f, 1.7f, 1}, kPaper}};

// ---- Monsters: animals that cross the way

Model Eyes(float width, float height, float front, float size) {
  return {{Ball, {-width, height, front}, {size, size * 1.5f, size * .6f}, kDark},
          {Ball, {width, height, front}, {size, size * 1.5f, size * .6f}, kDark}};
}

const Model kRaccoonDog = With({{Ball, {0, .2f, .4f}, {4.6f, 4.2f, 4.6f}, 0x9A7350},
                                {Ball, {0, .4f, -.5f}, {3.5f, 3.3f, 3.6f}, 0xE8D2AC},
                                {Ball, {0, .4f, 3}, {1.8f, 1.8f, 3.4f}, 0x6B4C36},
                                {Ball, {0, 3.2f, -.3f}, {4.4f, 3.6f, 3.8f}, 0xA67C57},
                                {Ball, {-1, 3.9f, -1.3f}, {1.7f, 1.3f, 1.6f}, 0x57402F},
                                {Ball, {1, 3.9f, -1.3f}, {1.7f, 1.3f, 1.6f}, 0x57402F},
                                {Ball, {0, 3.4f, -2}, {1.6f, 1.1f, 1.1f}, 0xE8D2AC},
                                {Ball, {0, 4, -2.6f}, {.6f, .5f, .4f}, kDark},
                                {Ball, {-1.5f, 5.9f, 0}, {1.2f, 1.4f, .8f}, 0x6B4C36},
                                {Ball, {1.5f, 5.9f, 0}, {1.2f, 1.4f, .8f}, 0x6B4C36},
                                {Ball, {-1.2f, 0, -1.6f}, {1.3f, .9f, 1.7f}, 0x57402F},
                                {Ball, {1.2f, 0, -1.6f}, {1.3f, .9f, 1.7f}, 0x57402F},
                                {Cone, {0, 6.2f, 0}, {1.8f, 1.3f, 1.8f}, kLeafLight, {0, 0, 14}}},
                               Eyes(1, 4.2f, -2.15f, .45f));
const Model kFrog = With({{Ball, {0, 0, .2f}, {5.2f, 3.6f, 4.8f}, 0x7CC25A},
                          {Ball, {0, .1f, -.7f}, {4, 2.5f, 3.6f}, 0xE3F2B8},
                          {Ball, {-1.3f, 2.6f, -.7f}, {1.9f, 1.9f, 1.8f}, 0x7CC25A},
                          {Ball, {1.3f, 2.6f, -.7f}, {1.9f, 1.9f, 1.8f}, 0x7CC25A},
                          {Ball, {-2.3f, 0, .9f}, {1.9f, 1.8f, 3.2f}, 0x62A945},
                          {Ball, {2.3f, 0, .9f}, {1.9f, 1.8f, 3.2f}, 0x62A945},
                          {Ball, {-1.5f, 0, -2}, {1.3f, .7f, 1.5f}, 0x62A945},
                          {Ball, {1.5f, 0, -2}, {1.3f, .7f, 1.5f}, 0x62A945},
                          {Ball, {-1.9f, 1.6f, -1.9f}, {.7f, .5f, .4f}, 0xF4A38E},
                          {Ball, {1.9f, 1.6f, -1.9f}, {.7f, .5f, .4f}, 0xF4A38E}},
                         Eyes(1.3f, 3, -1.6f, .6f));
const Model kCat = With({{Ball, {0, 0, .8f}, {3.4f, 3.9f, 4.2f}, 0xF2A65A},
                         {Ball, {0, .3f, -.2f}, {2.4f, 2.8f, 2.8f}, kPaper},
                         {Ball, {0, 2.9f, -.5f}, {3.9f, 3.2f, 3.3f}, 0xF2A65A},
                         {Ball, {0, 3, -1.5f}, {2, 1.3f, 1.4f}, kPaper},
                         {Ball, {0, 3.8f, -2.25f}, {.5f, .4f, .3f}, 0xE07A6A},
                         {Cone, {-1.2f, 5.2f, -.3f}, {1.5f, 1.9f, .9f}, 0xD98A3F, {0, 0, 12}},
                         {Cone, {1.2f, 5.2f, -.3f}, {1.5f, 1.9f, .9f}, 0xD98A3F, {0, 0, -12}},
                         {Ball, {0, 5.3f, -.9f}, {.7f, .7f, 1.6f}, 0xD98A3F},
                         {Ball, {.9f, .4f, 2.3f}, {.9f, 4.8f, .9f}, 0xD98A3F, {0, 0, -24}},
                         {Ball, {-.8f, 0, -1.2f}, {1, .9f, 1.4f}, kPaper},
                         {Ball, {.8f, 0, -1.2f}, {1, .9f, 1.4f}, kPaper}},
                        Eyes(.95f, 4.1f, -1.95f, .45f));
const Model kSheep = With({{Post, {-1.2f, 0, -.9f}, {.7f, 1.6f, .7f}, kDark},
                           {Post, {1.2f, 0, -.9f}, {.7f, 1.6f, .7f}, kDark},
                           {Post, {-1.2f, 0, 1.4f}, {.7f, 1.6f, .7f}, kDark},
                           {Post, {1.2f, 0, 1.4f}, {.7f, 1.6f, .7f}, kDark},
                           {Ball, {0, 1, .4f}, {5, 4, 5}, kPaper},
                           {Ball, {-1.5f, 1.8f, 1.6f}, {3, 2.9f, 3}, 0xF3F1EA},
                           {Ball, {1.5f, 1.8f, 1.6f}, {3, 2.9f, 3}, 0xF3F1EA},
                           {Ball, {-1.4f, 2.4f, -.6f}, {2.8f, 2.7f, 2.8f}, 0xF3F1EA},
                           {Ball, {1.4f, 2.4f, -.6f}, {2.8f, 2.7f, 2.8f}, 0xF3F1EA},
                           {Ball, {0, 2.2f, -2.5f}, {2.3f, 2.5f, 2}, 0x5B5560},
                           {Ball, {-1.5f, 3.2f, -2.2f}, {1.4f, .7f, .8f}, 0x5B5560, {0, 0, 18}},
                           {Ball, {1.5f, 3.2f, -2.2f}, {1.4f, .7f, .8f}, 0x5B5560, {0, 0, -18}},
                           {Ball, {0, 4, -2.1f}, {2.2f, 1.4f, 1.8f}, kPaper},
                           {Ball, {-.55f, 3.2f, -3.4f}, {.5f, .6f, .3f}, kPaper},
                           {Ball, {.55f, 3.2f, -3.4f}, {.5f, .6f, .3f}, kPaper}},
                          {});

// ---- Numbers

// What isn't in use has paler colours.
Model Paler(Model model) {
  const auto mix = [](int from, int to, int shift) {
    return ((from >> shift & 255) * 3 + (to >> shift & 255)) / 4 << shift;
  };
  for (Solid& s : model)
    s.colour = mix(s.colour, kPaleStone, 16) | mix(s.colour, kPaleStone, 8) | mix(s.colour, kPaleStone, 0);
  return model;
}

std::map<int, Model> AllModels() {
  std::map<int, Model> all;
  const auto addPair = [&all](int unused, const Model& model) {
    all[unused] = Paler(model);
    all[unused + 1] = model;
  };
  int number = 302000001;
  for (const Model* spot : {&kSignpost, &kPark, &kShrine, &kStation, &kShop, &kViewpoint, &kPort})
    addPair(number += 100, *spot);
  number = 301000001;
  for (const Model* place : {&kParkPlace, &kSchool, &kShrinePlace, &kShopping, &kStationPlace})
    addPair(number += 100, *place);
  all[300100202] = kNote;
  all[303000001] = kRaccoonDog;
  all[303000002] = kFrog;
  all[303000003] = kCat;
  all[303000004] = kSheep;
  all[409000101] = kMark;
  for (auto& [number, box] : Boxes()) all[number] = std::move(box);
  return all;
}

const std::map<int, Model>& Models() {
  static const auto& models = *new std::map<int, Model>(AllModels());
  return models;
}

}  // namespace

std::span<const Solid> ThingModel(int modelId) {
  const auto& models = Models();
  const auto after = models.upper_bound(modelId);
  return after == models.begin() ? after->second : std::prev(after)->second;
}

std::vector<int> ThingModels() {
  std::vector<int> ids;
  for (const auto& [id, model] : Models()) ids.push_back(id);
  return ids;
}

}  // namespace field
