#pragma once

#include <cstdint>
#include <set>
#include <vector>

namespace state {

// The areas of the home screen's menus that the player's rank has opened.
class GameFunction {
 public:
  enum class Type { MapMenu, PresentBox, RootMenu, MainMenu };
  enum class Condition { None, PlayerRank };

  // A condition that opens an area. One of several is enough; an area without any condition stays closed.
  struct Item {
    Type type;
    Condition condition;
    std::int32_t value;
  };
  std::vector<Item> conditionSetting = {{Type::RootMenu, Condition::PlayerRank, 1},
                                        {Type::MainMenu, Condition::PlayerRank, 1},
                                        {Type::PresentBox, Condition::PlayerRank, 1},
                                        {Type::MapMenu, Condition::PlayerRank, 1}};

  bool IsActive(Type type) const { return active_.contains(type); }

  // Returns the areas that this rank has newly opened.
  std::vector<Type> SetPlayerRank(std::int32_t rank) {
    std::vector<Type> opened;
    for (const Item& item : conditionSetting) {
      const bool met = item.condition == Condition::PlayerRank && item.value <= rank;
      if (met && active_.insert(item.type).second) opened.push_back(item.type);
    }
    return opened;
  }

 private:
  std::set<Type> active_;
};

}  // namespace state
