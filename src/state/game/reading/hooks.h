#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace state {

// What the state of the game tells the layers above it, or asks of them. Each group is filled at start-up, as
// a whole: the compiler asks for what is missing.
struct Hooks {
  // Lines for the player: what came in, and what happened.
  struct Notices {
    std::function<void(std::int64_t rankExp, const std::string& blockName)> rankExp;
    std::function<void(std::int32_t walkStones)> walkStones;
    std::function<void(std::int64_t earned, std::int64_t earnedMax)> harvestCount;  // of the day
    std::function<void()> harvestOver;                                              // for today
    std::function<void(std::int32_t used)> usedWalkingPoints;
    std::function<void()> remoteShortage;  // too few walking points to paint from afar
    std::function<void(const std::string& blockName, std::int32_t percent)> blockPercent;
    std::function<void()> destroyedItem;
    std::function<void(const std::string& name, std::int32_t count)> presentBox;
  };
  Notices notices;

  // Walk stones come and go by "harvest", "rank_up", "happy", "random_state_all", "qmp_charge".
  struct Statistics {
    std::function<void(std::int32_t rank)> rankProperty, rankUp;
    std::function<void(const char* how, std::int64_t count)> earnedWalkStones;
    std::function<void(const char* how, std::int64_t count)> spentWalkStones;
    std::function<void(const std::string& spotId, std::int64_t checkinCount)> checkinSpot;
  };
  Statistics statistics;
};
inline Hooks hooks;

}  // namespace state
