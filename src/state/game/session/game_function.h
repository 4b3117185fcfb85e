#pragma once

#include <cstdint>
#include <set>
#include <utility>
#include <vector>

#include "framework/objects/singleton.h"

namespace state {

// Which areas of the home screen's menus the player has reached by rank. Those that open at a rank-up are
// announced. One object of the first scene owns it.
class GameFunction : public framework::SingletonBehaviour<GameFunction> {
 public:
  enum class Type { MapMenu, PresentBox, RootMenu, MainMenu };
  enum class Condition { None, PlayerRank };

  // An area opens with the first of its items whose condition is met; one without any such item never does.
  struct Item {
    Type type;
    Condition condition;
    std::int32_t value;
  };
  std::vector<Item> conditionSetting = {{Type::RootMenu, Condition::PlayerRank, 1},
                                        {Type::MainMenu, Condition::PlayerRank, 1},
                                        {Type::PresentBox, Condition::PlayerRank, 1},
                                        {Type::MapMenu, Condition::PlayerRank, 1}};

  void InitializeWork() { m_Session = {}; }
  void FinalizeWork() { m_Session = {}; }

  // The rank with which the session begins: opens areas in silence.
  void InitializePlayerRank(std::int32_t rank) {
    m_Session.rank = rank;
    Open();
  }
  // A rank that the player has reached since.
  void SetPlayerRank(std::int32_t rank) {
    if (rank <= m_Session.rank) return;
    m_Session.rank = rank;
    const std::vector<Type> opened = Open();
    m_Session.toAnnounce.insert(m_Session.toAnnounce.end(), opened.begin(), opened.end());
  }

  bool IsActive(Type type) const { return m_Session.active.contains(type); }
  // The areas that wait to be announced; the caller announces them.
  std::vector<Type> TakeAddTypeList() { return std::exchange(m_Session.toAnnounce, {}); }

 private:
  struct State {
    std::int32_t rank = 0;
    std::set<Type> active;
    std::vector<Type> toAnnounce;
  };

  // The areas that are open now and were not before.
  std::vector<Type> Open() {
    std::vector<Type> opened;
    for (const Item& item : conditionSetting) {
      const bool met = item.condition == Condition::PlayerRank && item.value <= m_Session.rank;
      if (met && m_Session.active.insert(item.type).second) opened.push_back(item.type);
    }
    return opened;
  }

  State m_Session;
};

}  // namespace state
