#pragma once

#include "framework/objects/singleton.h"
#include "state/game/items/reward_work.h"
#include "ui/logs/notice_log_manager.h"

namespace ui {

// Tells the player what has happened on the map besides gains: larger blocks painted, check-ins, efficacies
// that end, presents sent. UIInitializer owns it.
class InformationLogManager : public framework::SingletonBehaviour<InformationLogManager> {
 public:
  enum IconId { PaintPercent, PresentBox, Quest, TreasureBoxSlot, Qmp, WalkStone, Spot, Connection };

  // -- Parts of the template
  engine::Wired<engine::CanvasGroup> m_Group{"m_Group"};
  NoticeLogManager m_NoticeLogManager;
  SpriteTable<int> m_Icons;          // by IconId
  SpriteTable<int> m_PlaceIcons;     // by the place's template
  SpriteTable<int> m_EfficacyIcons;  // by EfficacyIconType

  void AddMessage(const std::string& message, int iconId, bool sound = true);

  void AddSpotCheckin(const std::string& date, const std::string& name, int checkinCount);
  void AddSpotAttributeCheckin(const std::string& name, int checkinCount);
  void AddBackgroundVisitedCount(int visitCount, int metres);
  void AddPresentBox(const std::string& name, int count);
  void AddDestroyedItem();
  // What of the rewards was lost or went to the present box.
  void AddLosses(const state::RewardWork::List& rewards);
  // Of an area, by its id. `isTown`: the name is also that of a quarter in it.
  void AddBlockPercents(const std::string& id, const std::string& name, int percent, bool isTown = false);
  void AddRemoteShortageWalkingPoints();
  void AddHarvestOver();
  // Only type 0 brings walking points.
  void AddBlockBonusReward(int type, int count, float premiumRatio);
  void AddPlaceShopItem(int nameTextId, int prefabId);

  void AddWaitingBlocks(int count, bool hasBatchPaint);  // which a walk with the game closed couldn't paint
  void AddNothingNew();                                  // in a file with a walk
  void AddWalkCounting(std::function<bool()> lasts);
  void AddPositionLost(const std::string& reasonId, std::function<bool()> lasts);
  void AddPositionBack();
  void AddConnectionLost();  // and that the walk is kept until it is back
  void AddConnectionBack();
  void AddLateAnswer(const std::string& textId, const std::string& subject);

  // How long an efficacy still lasts, and its end.
  void AddEfficacyAfterDays(int efficacyIconType, const std::string& name, int days);
  void AddEfficacyAfterHours(int efficacyIconType, const std::string& name, int hours);
  void AddEfficacyAfterMinutes(int efficacyIconType, const std::string& name, int minutes);
  void AddEfficacyFinish(int efficacyIconType, const std::string& name);

  void OnUpdate() override;

 private:
  void AddEfficacy(int efficacyIconType, std::string message);
};

}  // namespace ui
