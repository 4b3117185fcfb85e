#include "field/look/thing_models.h"

#include <algorithm>
#include <map>
#include <vector>

#include "field/look/box_models.h"
#include "field/look/colours.h"
#include "field/look/spot_looks.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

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

// ---- Things that players leave and find

const Model kNote = {{Post, {0, 0, .3f}, {.6f, 6, .6f}, kBark},
                     {Soft, {0, 3.4f, -.25f}, {6, 5.6f, .6f}, 0xFFF1B8, {-6, 0, 4}, {1, 1}, .2f, .25f},
                     {Box, {-.1f, 6.4f, -.85f}, {3.8f, .45f, .1f}, 0xC9A94E, {-6, 0, 4}},
                     {Box, {-.2f, 5.3f, -.75f}, {3.8f, .45f, .1f}, 0xC9A94E, {-6, 0, 4}},
                     {Box, {-.9f, 4.2f, -.65f}, {2.4f, .45f, .1f}, 0xC9A94E, {-6, 0, 4}},
                     {Ball, {-.4f, 7.9f, -1}, {1.3f, 1.3f, 1.1f}, kRed}};

// A mark for a block: a drop whose tip points down at it.
const Model kMark = {{Cone, {0, 3, 0}, {3, 3.2f, 3}, kOrange, {180, 0, 0}},
                     {Ball, {0, 1.9f, 0}, {3.6f, 3.6f, 3.6f}, kOrange},
                     {Ball, {0, 2.9f, -1.4f}, {1.7f, 1.7f, 1}, kPaper}};

// The mark on the icon of a thing that is done for today. It faces the viewer and the sun.
const Model kTick = {{Post, {0, 0, 0}, {9.2f, .3f, 9.2f}, kPaper, {-50, -28, 0}},
                     {Post, {0, 0, 0}, {8, .5f, 8}, 0x2F9A69, {-50, -28, 0}},
                     {Box, {.21f, -.86f, -1.89f}, {1.4f, 2.2f, .3f}, kPaper, {40, -28, 45}},
                     {Box, {-.08f, -1.25f, -2.41f}, {1.4f, 5.4f, .3f}, kPaper, {40, -28, -45}}};

// ---- Monsters: animals that cross the way

Model Eyes(float width, float height, float front, float size) {
  return {{Ball, {-width, height, front}, {size, size * 1.5f, size * .6f}, kDark},
          {Ball, {width, height, front}, {size, size * 1.5f, size * .6f}, kDark}};
}

const Model kRaccoonDog = With({{Ball, {0, .2f, .4f}, {4.6f, 4.2f, 4.6f}, 0x9A7350},
                                {Ball, {0, .4f, -.5f}, {3.5f, 3.3f, 3.6f}, 0xE8D2AC},
                                {Ball, {0, 1, 2.6f}, {1.8f, 1.8f, 3}, 0x6B4C36},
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

// Returns a model in paler colours, for a thing that isn't active.
Model Paler(Model model) {
  const auto mix = [](int from, int to, int shift) {
    return ((from >> shift & 255) * 3 + (to >> shift & 255)) / 4 << shift;
  };
  for (Solid& s : model)
    s.colour = mix(s.colour, kPaleStone, 16) | mix(s.colour, kPaleStone, 8) | mix(s.colour, kPaleStone, 0);
  return model;
}

std::map<int, Model> AllModels() {
  std::map<int, Model> all = SpotModels();
  int number = 301000001;
  for (const Model* place : {&kParkPlace, &kSchool, &kShrinePlace, &kShopping, &kStationPlace}) {
    all[number += 100] = Paler(*place);
    all[number + 1] = *place;
  }
  all[300100202] = kNote;
  all[303000001] = kRaccoonDog;
  all[303000002] = kFrog;
  all[303000003] = kCat;
  all[303000004] = kSheep;
  all[409000101] = kMark;
  all[409000201] = kTick;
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
