#pragma once

#include "framework/objects/singleton.h"
#include "state/game/items/reward_work.h"
#include "ui/logs/notice_log_manager.h"

namespace ui {

// Shows news on the map other than gains and losses: painted shares of areas, check-ins, efficacies that end,
// rewards in the present box. UIInitializer creates and destroys it.
class InformationLogManager : public framework::SingletonBehaviour<InformationLogManager> {
 public:
  enum IconId { PaintPercent, PresentBox, Quest, TreasureBoxSlot, Qmp, WalkStone, Spot, Connection };

  // -- Parts of the template
  engine::Wired<engine::CanvasGroup> m_Group{"m_Group"};
  NoticeLogManager m_NoticeLogManager;
  SpriteTable<int> m_Icons;          // pictures by IconId
  SpriteTable<int> m_PlaceIcons;     // pictures by the prefab id of the place
  SpriteTable<int> m_EfficacyIcons;  // pictures by EfficacyIconType

  void AddMessage(const std::string& message, int iconId, bool sound = true);

  void AddSpotCheckin(const std::string& date, const std::string& name, int checkinCount);
  void AddSpotAttributeCheckin(const std::vector<std::string>& names);
  void AddBackgroundVisitedCount(int visitCount, const std::string& distance,
                                 std::function<bool()> lasts = nullptr);
  void AddPresentBox(const std::string& name, int count);
  void AddDestroyedItem();
  // Reports which of the rewards were lost or went to the present box.
  void AddLosses(const state::RewardWork::List& rewards);
  // Reports the painted share of an area. Of several waiting reports with the same id, only the latest is
  // shown. `isTown`: a part of the area has the same name, so that the message has to say which is meant.
  void AddBlockPercents(const std::string& id, const std::string& name, int percent, bool isTown = false);
  void AddRemoteShortageWalkingPoints();
  void AddHarvestOver();
  // Reports the walking points of a block bonus. Does nothing if `type` isn't 0, as other bonuses bring no
  // points.
  void AddBlockBonusReward(int type, int count, float premiumRatio);
  void AddPlaceShopItem(int nameTextId, int prefabId);

  void AddSentBoxes(int count);      // boxes on the player's way whose content went to the inbox
  void AddWaitingBlocks(int count);  // unpainted blocks that were passed on rides, with the game closed
  void AddNothingNew();              // reports that an imported walk has no new blocks
  void AddWalkCounting(std::function<bool()> lasts);
  // Reports that the position or the connection is lost, while `lasts` returns true.
  void AddLost(const std::string& reasonId, std::function<bool()> lasts);
  void AddPositionBack();
  void AddConnectionBack();
  void AddLateAnswer(const std::string& textId, const std::string& subject);

  // Report how long an efficacy still lasts, or that it has ended.
  void AddEfficacyAfterDays(int efficacyIconType, const std::string& name, int days);
  void AddEfficacyAfterHours(int efficacyIconType, const std::string& name, int hours);
  void AddEfficacyAfterMinutes(int efficacyIconType, const std::string& name, int minutes);
  void AddEfficacyFinish(int efficacyIconType, const std::string& name);

  void OnUpdate() override;

 private:
  void AddEfficacy(int efficacyIconType, std::string message);
};

}  // namespace ui
