#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace App::Work {

// What the state of the game tells the layers above it, or asks of them. Those fill it at start-up; without a
// hook its part is left out.
struct Hooks {
  // Lines for the player: what came in, and what happened.
  std::function<void(std::int64_t rankExp, const std::string& blockName)> noticeRankExp;
  std::function<void(std::int32_t walkStones)> noticeWalkStones;
  std::function<void(std::int64_t earned, std::int64_t earnedMax)> noticeHarvestCount;  // of the day
  std::function<void()> noticeHarvestOver;                                              // for today
  std::function<void(std::int32_t usedQmp)> noticeUsedQmp;
  std::function<void()> noticeRemoteShortageQmp;
  std::function<void(const std::string& blockName, std::int32_t percent)> noticeBlockPercent;
  std::function<void()> noticeDestroyedItem;
  std::function<void(const std::string& name, std::int32_t count)> noticePresentBox;

  // Texts of what is no item, by QuestIconKind.
  std::function<std::string(int kind)> commonItemName, commonItemDescription;

  // The map.
  std::function<void()> refreshCityBlocks;                           // reads all states anew
  std::function<void(const std::string& json)> applyReservedPaints;  // came with a purchase
  std::function<void(int level, const std::vector<std::string>& blockIds)> readBlockPercents;  // anew

  // The device reports where the player walks while the app is away.
  std::function<void()> enableBackgroundLocation;

  // Statistics of the game. Walk stones come and go by "harvest", "rank_up", "happy", "random_state_all",
  // "qmp_charge".
  std::function<void(std::int32_t rank)> rankProperty, rankUp;
  std::function<void(const char*how, std::int64_t walkStones)> earnedWalkStones, spentWalkStones;
  std::function<void(const std::string& spotId, std::int64_t checkinCount)> checkedIn;
};
inline Hooks hooks;

}  // namespace App::Work
