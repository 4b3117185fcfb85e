#include "field/look/box_models.h"

#include "field/look/colours.h"

namespace field {

namespace {

using enum Solid::Shape;
using Model = std::vector<Solid>;

constexpr int kLight = 0xFFF1B8;

struct ChestColours {
  int body, band, jewel;
};
constexpr std::pair<int, ChestColours> kChests[] = {
    {279991000, {0xC4574F, 0xF0DDB8, kGold}},   {600001001, {0xB98A5B, 0x8A6247, kGold}},
    {600002001, {0x8FA3B0, 0x5F7280, kGold}},   {600003001, {kGold, 0xD98E2B, 0xE0523C}},
    {600004001, {0xD9657B, 0x9E3F58, kGold}},   {600005001, {0x5FB3A1, 0x2E7D6E, kGold}},
    {600006001, {0x5E8FD0, 0xF0EBDD, kGold}},   {600007001, {0xE9B949, 0xF0EBDD, 0x3E8FB0}},
    {600008001, {0xE88BA8, 0xF0EBDD, 0x7A5BB5}}};

Model Chest(const ChestColours& c) {
  return {{Box, {0, 0, 0}, {6.4f, 2.9f, 4.2f}, c.body, {0, 0, 0}, {1.04f, 1.04f}},
          {Soft, {0, 1.9f, 0}, {6.8f, 3.4f, 4.5f}, c.body, {0, 0, 0}, {1, 1}, .6f, .2f},
          {Box, {0, 2.6f, 0}, {6.95f, .55f, 4.65f}, c.band},
          {Soft, {-2.2f, 0, 0}, {.8f, 5.5f, 4.8f}, c.band, {0, 0, 0}, {1, 1}, .45f, .2f},
          {Soft, {2.2f, 0, 0}, {.8f, 5.5f, 4.8f}, c.band, {0, 0, 0}, {1, 1}, .45f, .2f},
          {Ball, {0, 2.1f, -2.2f}, {1.5f, 1.6f, .9f}, c.jewel}};
}

// Returns an open chest, whose lid leans back on its hinges.
Model OpenChest(const ChestColours& c) {
  return {{Box, {0, 0, 0}, {6.4f, 2.9f, 4.2f}, c.body, {0, 0, 0}, {1.04f, 1.04f}},
          {Box, {0, 2.6f, 0}, {6.95f, .55f, 4.65f}, c.band},
          Shining({Box, {0, 3, 0}, {5.8f, .3f, 3.6f}, kLight}),
          Shining({Ball, {-1.3f, 2.7f, 0}, {2.2f, 1.9f, 2.2f}, kGold}),
          Shining({Ball, {1.2f, 2.7f, .3f}, {2.6f, 2.2f, 2.4f}, kGold}),
          {Box, {-2.2f, 0, 0}, {.8f, 3.1f, 4.75f}, c.band},
          {Box, {2.2f, 0, 0}, {.8f, 3.1f, 4.75f}, c.band},
          {Soft, {0, 3, 3}, {6.8f, 4.4f, 2}, c.body, {14, 0, 0}, {1, 1}, .3f, .2f},
          {Soft, {-2.2f, 2.9f, 3}, {.8f, 4.7f, 2.3f}, c.band, {14, 0, 0}, {1, 1}, .3f, .2f},
          {Soft, {2.2f, 2.9f, 3}, {.8f, 4.7f, 2.3f}, c.band, {14, 0, 0}, {1, 1}, .3f, .2f}};
}

constexpr float kLidHeight = 4.3f;
const Model kGiftBody = {{Box, {0, 0, 0}, {6.6f, 4.6f, 6.6f}, 0x6C8FD6},
                         {Box, {0, 0, 0}, {1.3f, 4.5f, 6.8f}, kGold},
                         {Box, {0, 0, 0}, {6.8f, 4.5f, 1.3f}, kGold},
                         // The light inside
                         Shining({Box, {0, kLidHeight, 0}, {5.6f, .36f, 5.6f}, kLight})};
const Model kGiftLid = {{Box, {0, 0, 0}, {7.2f, 1.4f, 7.2f}, 0x86A6E6},
                        {Box, {0, 0, 0}, {1.3f, 1.5f, 7.35f}, kGold},
                        {Box, {0, 0, 0}, {7.35f, 1.5f, 1.3f}, kGold},
                        // The underside, which is visible while the lid flies
                        {Box, {0, .1f, 0}, {7.2f, .1f, 7.2f}, 0x5A7CC4, {180, 0, 0}},
                        {Ball, {-1.4f, 1.3f, 0}, {2.8f, 1.8f, 1.6f}, kGold, {0, 0, 20}},
                        {Ball, {1.4f, 1.3f, 0}, {2.8f, 1.8f, 1.6f}, kGold, {0, 0, -20}}};
Model Gift(const glm::vec3& lidAt) {
  Model gift = kGiftBody;
  for (Solid solid : kGiftLid) {
    solid.foot += lidAt;
    solid.isAside = lidAt.y == 0;
    gift.push_back(solid);
  }
  return gift;
}

}  // namespace

OpenableBox WrappedBox() { return {kGiftBody, kGiftLid, kLidHeight}; }

std::map<int, Model> Boxes() {
  std::map<int, Model> boxes;
  for (const auto& [number, colours] : kChests) {
    boxes[number] = Chest(colours);
    boxes[OpenedBox(number)] = OpenChest(colours);
  }
  boxes[kWrappedBox] = Gift({0, kLidHeight, 0});
  boxes[OpenedBox(kWrappedBox)] = Gift({-6.4f, 0, 4.4f});  // the lid lies behind the opened box
  return boxes;
}

}  // namespace field
