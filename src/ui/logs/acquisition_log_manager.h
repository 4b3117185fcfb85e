#pragma once

#include <optional>

#include "framework/objects/singleton.h"
#include "state/game/game_work.h"
#include "ui/logs/notice_log_manager.h"
#include "ui/logs/time_event.h"
#include "ui/widgets/sprite_table.h"

namespace ui {

// Shows the player's gains and losses on the map: a line for each, and a panel with the new total of gold,
// walking points or walk stones. UIInitializer creates and destroys it.
class AcquisitionLogManager : public framework::SingletonBehaviour<AcquisitionLogManager> {
 public:
  explicit AcquisitionLogManager(const state::GameWork& work) : work_(work) {}

  enum class ItemType { None, Gold, Item, Qmp, WalkStone, RankExp };
  enum class Type { StatusGold, StatusWalkingPoints, StatusWalkStone };
  enum IconId { Gold, Qmp, Hp, Mp, WalkStone, RankExp };

  // -- Parts of the template
  struct Counter {
    engine::Wired<TweenAnimation> m_Tween{"m_Tween"};
    engine::Wired<engine::Text> m_Text{"m_Text"};
    std::int64_t value = 0;  // the value on display
    std::optional<TimeEvent> timer{};
  };
  NoticeLogManager m_NoticeLogManager;
  SpriteTable<int> m_Icons;            // pictures by IconId
  SpriteTable<int> m_ItemBackgrounds;  // backgrounds by the type of item icon
  std::array<Counter, 3> m_Counters;   // counters by Type

  // -- Reports
  bool linesDisplay = true;  // whether the screen has room for lines; if not, they wait
  void AddGold(std::int32_t value) { AddGain("SYSTEM_GOLD", value, Gold, ItemType::Gold); }
  void AddMinusGold(std::int32_t value) { AddLoss("SYSTEM_GOLD", value, Gold, ItemType::Gold); }
  void AddWalkingPoints(std::int32_t value) { AddGain("SYSTEM_QMP_S", value, Qmp, ItemType::Qmp); }
  void AddMinusWalkingPoints(std::int32_t value) { AddLoss("SYSTEM_QMP_S", value, Qmp, ItemType::Qmp); }
  void AddWalkStone(std::int64_t value) { AddGain("SYSTEM_GEM", value, WalkStone, ItemType::WalkStone); }
  void AddMinusWalkStone(std::int64_t value) { AddLoss("SYSTEM_GEM", value, WalkStone, ItemType::WalkStone); }
  // Reports rank experience for painting a block. `blockName` lists the names of the block, from the largest
  // area down, separated by "|".
  void AddRankExp(std::int64_t value, const std::string& blockName = "");
  void AddHarvestCount(std::int64_t earned, std::int64_t earnedMax);  // reports today's walk stones
  // Reports the walking points of a block bonus. Does nothing if `type` isn't 0, as other bonuses bring no
  // points.
  void AddBlockBonusReward(int type, int count, float premiumRatio);
  void AddItem(const std::string& name, int value, const std::string& textureName, int iconType);
  void AddIcon(const std::string& message, int iconType, int iconId);

  // -- Counters
  bool statusDisplay = true;  // whether panels may open
  void OpenStatusGold() { OpenStatus(Type::StatusGold); }
  void OpenStatusWalkingPoints() { OpenStatus(Type::StatusWalkingPoints); }
  void OpenStatusWalkStone() { OpenStatus(Type::StatusWalkStone); }
  TweenAnimation& GetTweener(Type type) { return *counter(type).m_Tween; }

  // Raised for each gain and loss. While this event has a listener, panels don't open by themselves.
  engine::Event<ItemType> onValueAdded;

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  Counter& counter(Type type) { return m_Counters[static_cast<std::size_t>(type)]; }
  void AddGain(const char* textId, std::int64_t value, IconId icon, ItemType type);
  void AddLoss(const char* textId, std::int64_t value, IconId icon, ItemType type);
  using Words = std::function<std::string(std::int64_t)>;
  void AddAmount(std::int64_t value, Words words, std::string name, IconId icon, ItemType type);
  void Add(std::string message, std::string name, IconId icon, ItemType type);
  std::shared_ptr<engine::Sprite> BackgroundOf(int iconType) const;
  void OnValueAdded(ItemType type);
  void Refresh(Type type);
  void OpenStatus(Type type);

  const state::GameWork& work_;
};

}  // namespace ui
