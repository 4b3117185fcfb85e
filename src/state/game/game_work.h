#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/clock/time_manager.h"
#include "framework/objects/singleton.h"
#include "masterdata/tables/texts.h"
#include "network/records/blocks.h"
#include "network/records/inventory.h"
#include "network/records/spots.h"
#include "network/services/shops.h"
#include "state/game/announce_manager.h"
#include "state/game/block_paint.h"
#include "state/game/efficacies/efficacy_schedule.h"
#include "state/game/event_work.h"
#include "state/game/game_constants.h"
#include "state/game/player_condition.h"
#include "state/game/player_work.h"
#include "state/game/spot_attribute_work.h"
#include "state/game/walking_points.h"

namespace App::Work {

using Data::TutorialKind;

// What the client knows of the player in this session. Replies of the server write it through the Reflect…
// operations, each of which takes one part; all screens read it. A part that a reply leaves out, or that
// can't be read, stays as it was and is fetched anew with the next player package. One object of the first
// scene owns it; its content lives from InitializeWork to FinalizeWork.
//   game_work.cpp  the session     game_work_replies.cpp  replies     game_work_efficacies.cpp  the circle
class GameWork : public Fwk::Core::SingletonBehaviour<GameWork>, public PlayerCondition::IFieldTarget {
 public:
  // -- The session
  void InitializeWork();
  void FinalizeWork();
  bool isEnabled() const { return m_IsEnabled; }
  // None until the first reply about the player.
  PlayerWork* playerWork() const { return m_Session.player.get(); }
  const GameConstants& constants() const { return m_Constants; }

  // -- Replies
  using Efficacies = std::vector<Network::Entity::FieldEfficacy>;
  void ReflectPlayer(const Network::Entity::Player& player);
  // What an action on the map changed.
  void ReflectPlayerUpdates(const Network::Entity::Block::PlayerUpdates& playerUpdates,
                            const std::optional<Efficacies>& fieldEfficacies);
  void ReflectSpeed(const Network::Entity::Spots::Speed& speed);
  void ReflectHarvest(const std::optional<Network::Entity::Harvest>& harvest);
  void ReflectWow(const std::optional<Network::Entity::Wow>& wow);  // none: used just now
  void ReflectRankExp(std::int64_t rankExp);
  void ReflectQmp(const std::optional<Network::Entity::Qmp>& qmp);
  void UpdateQmp(std::int64_t qmp, std::int64_t updated);
  void ReflectWalkStone(const std::optional<Network::Entity::WalkStone>& walkStone);
  void ReflectBadgeCount(const std::optional<Network::Entity::BadgeCountResult>& badge);
  void ReflectNoteRemain(const std::optional<Network::Entity::NoteRemain>& noteRemain,
                         const std::optional<std::vector<Network::Entity::Note>>& recentNotes = {});
  void ReflectAppeal(const std::optional<std::vector<std::int32_t>>& appeals);
  void ReflectExpansionItemBoxItem(std::vector<Network::Entity::Inventory::Item> items);
  void ReflectFieldEfficacies(const std::optional<Efficacies>& efficacies);
  void ReflectItemUseResponse(const Network::Entity::Inventory::ItemUseResult& result);
  void ReflectSkins(const std::optional<std::vector<std::int32_t>>& ownedSkinIds);
  enum class ReflectWalkStoneProductsType { Home, WalkStoneShop, ConvenientFunction };
  void ReflectWalkStoneProducts(ReflectWalkStoneProductsType reflectType,
                                const std::vector<Network::Entity::WalkStoneShop::Product>& products);

  // What is fetched anew when the home screen opens.
  struct UpdateRequest {
    bool walkStone = true, expansionItemBoxItem = true, player = true, badgeCount = true;
  };
  UpdateRequest& GetUpdateRequest() { return m_Session.updateRequest; }
  void SetUpdateRequestOfBadgeCount() { GetUpdateRequest().badgeCount = true; }
  void SetUpdateRequestOfPlayer() { GetUpdateRequest().player = true; }
  void SetUpdateRequestOfWalkStone() { GetUpdateRequest().walkStone = true; }
  void SetUpdateRequestOfExpansionItemBoxItem() { GetUpdateRequest().expansionItemBoxItem = true; }
  void InvalidateUpdateRequestOfBadgeCount() { GetUpdateRequest().badgeCount = false; }

  // -- What the player has
  std::int64_t freeWalkStone() const { return m_Session.freeWalkStone; }
  std::int64_t paidWalkStone() const { return m_Session.paidWalkStone; }
  std::int64_t walkStone() const { return freeWalkStone() + paidWalkStone(); }
  std::int32_t gold() const { return m_Session.gold; }
  void SetGold(std::int32_t gold) { m_Session.gold = gold; }
  std::int32_t maxInventoryCount() const { return m_Session.maxInventoryCount; }
  void SetMaxInventoryCount(std::int32_t count) { m_Session.maxInventoryCount = count; }
  std::int32_t badgePresentBoxCount() const { return *m_Session.badge.presentBox; }
  std::int32_t badgeAchievementUnlockCount() const { return *m_Session.badge.achievementUnlock; }
  std::int32_t badgeLimitedAchievementUnlockCount() const {
    return *m_Session.badge.limitedAchievementUnlock;
  }
  std::int32_t noteRemainCount() const { return m_Session.noteRemainCount; }
  // None until a reply brought some.
  const std::optional<std::vector<Network::Entity::Note>>& recentNotes() const {
    return m_Session.recentNotes;
  }
  const std::vector<std::int32_t>& appeals() const { return m_Session.appeals; }
  std::int64_t maxBlockArea() const { return m_Session.maxBlockArea; }
  std::int64_t totalBlockArea() const { return m_Session.totalBlockArea; }
  std::int64_t totalMoveDistance() const { return m_Session.totalMoveDistance; }
  using Skins = std::map<std::int32_t, std::shared_ptr<SkinWork>>;
  const Skins& skinWorkDictionary() const { return m_Session.skins; }
  // The first that the player still has; none without any.
  std::shared_ptr<ItemWork> GetExpansionItemBoxItemWork() const;

  // -- Walking points
  std::int64_t qmp();
  std::int64_t maxQmp() const { return m_Session.qmp.max; }
  std::int64_t maxAt() const { return m_Session.qmp.maxAt; }
  std::int64_t GetQmpMaxRemainTime(std::int64_t now = 0);  // seconds; from now on when it is 0

  // -- Harvest of the day, and the wow
  std::int64_t harvestEarned() const { return m_Session.harvestEarned; }
  std::int64_t harvestEarnedMax() const { return m_Session.harvestEarnedMax; }
  std::int64_t wowUpdated() const { return m_Session.wowUpdated; }  // when it is there again

  // -- Efficacies, at most one of a kind, and the circle that they widen
  using EfficacyDictionary = std::map<int, Network::Entity::FieldEfficacy>;
  const EfficacyDictionary& fieldEfficacyDictionary() const { return m_Session.efficacies; }
  const Network::Entity::FieldEfficacy* GetFieldEfficacy(int kind) const;
  bool ContainsEfficacyKind(int kind) const override { return m_Session.efficacies.contains(kind); }
  bool EnableEfficacyKind(int kind) const;  // and its time isn't over
  // Reminders before an efficacy ends: its name, its icon, the seconds that are left.
  engine::Event<const std::string&, int, int> onEfficacyTimerFinish;
  void UpdateEfficacyTime();
  // Painting while the app is away never ends.
  static General::DateTime GetBackgroundEndTime() { return General::DateTime::max(); }

  float playerCircleRadius() const;
  const std::string& circleRadiusCoefficientString() const { return m_Session.circle.coefficientString; }
  const Efficacies& circleRangeUpEfficacyList() const { return m_Session.circle.efficacies; }
  // The radius that held at a past moment; by the efficacies of that time, where they are given.
  float GetCircleRadiusByUnixTime(std::int64_t unixTime, const Efficacies* efficacyList = nullptr) const;

  // -- How much of the larger blocks is painted: levels 2 section to 5 country
  struct BlockPaintPercent {
    std::int32_t percent;
    bool valid;  // the server knows it
  };
  std::optional<BlockPaintPercent> GetBlockPaintPercent(int level, const std::string& id) const;
  void AddBlockPaintPercent(int level, const std::string& id);  // unknown
  // True when the blocks of a section have to be read anew.
  bool AddBlockPaintPercent(int level, const std::string& id, std::int32_t percent);
  // Has all of them read anew.
  void BatchFinish();

  // -- Announcements
  void EnqueueBlockBonusAnnounce(const std::vector<Network::Entity::BlockBonus>& blockBonuses);
  void EnqueueCriterionBoxRewardAnnounce(const std::string& uniqId,
                                         const Network::Entity::Block::Reward& reward);
  void EnqueuePlaceLvupAnnounce(std::int32_t prefabId) { Announces().Enqueue(PlaceLvupAnnounce{prefabId}); }
  void EnqueueStampRallyCompleteAnnounce(std::string name) {
    Announces().Enqueue(StampRallyCompleteAnnounce{std::move(name)});
  }
  void EnqueueRankupAnnounce(std::int32_t oldRank, std::int32_t newRank, std::int64_t oldRankExp,
                             std::int64_t newRankExp) {
    Announces().Enqueue(RankupAnnounce{oldRank, newRank, oldRankExp, newRankExp});
  }
  void EnqueueFieldAnnounce(const Data::RowRef<Data::Message>& message) { Announces().EnqueueField(message); }
  void EnqueueTutorialGuideAnnounce(TutorialGuideKind kind);
  void EnqueueGameFunctionAnnounce();
  std::optional<Announce> DequeueAnnounce() { return Announces().Dequeue(); }
  bool ExistsRankupAnnounce() const { return m_Session.announces.ExistsRankup(); }

  // -- Tutorial
  TutorialKind tutorialKind() const { return m_Session.tutorialKind; }
  TutorialGuideKind tutorialGuideKind() const { return m_Session.tutorialGuideKind; }
  void SetTutorialGuideKind(TutorialGuideKind kind) { m_Session.tutorialGuideKind = kind; }
  bool RequestTutorial(TutorialKind kind);  // true when one begins
  void EndTutorial();

  // -- Shops: whether they have something that the player hasn't seen
  bool CheckWalkStoneShopBadge() const;
  bool CheckConvenientFunctionBadge() const;

  // -- Spots and events
  using SpotAttributes = std::map<std::int32_t, std::shared_ptr<const SpotAttributeWork>>;
  const SpotAttributes& spotAttributeWorkDictionary() const { return m_Session.spotAttributes; }
  std::shared_ptr<const SpotAttributeWork> GetSpotAttributeWork(std::int32_t id) const;
  std::shared_ptr<const SpotAttributeWork> GetEnableSpotAttributeWork(std::int32_t id) const;  // valid now
  void SetSpotAttributeWork(std::shared_ptr<const SpotAttributeWork> work);
  EventWork& eventWork() { return m_Session.events; }

  // -- The home screen
  bool DispMinimumCityBlock = false;  // marks the last unpainted blocks
  bool EnableBackground = false;
  // A remote paint that failed for want of walking points.
  struct RemoteShortagePointInformation {
    std::string uniqId;  // the block; empty: none
    bool walkStone = false;
  };
  RemoteShortagePointInformation remoteShortagePointInformation;

  void OnUpdate() override { UpdateEfficacyTime(); }

 private:
  struct Circle {
    std::int32_t value = 0;
    float coefficient = 1;
    std::string coefficientString;  // "x1.5x2"
    Efficacies efficacies;
  };
  // Parts of which each reply has one at most.
  enum ReplyPart { kPlayer, kQmp, kWow, kNotes, kEfficacies, kWalkStone, kBadge, kReplyParts };
  struct Session {
    std::unique_ptr<PlayerWork> player;
    std::int64_t freeWalkStone = 0, paidWalkStone = 0;
    std::int32_t gold = 0, maxInventoryCount = 0, noteRemainCount = 0;
    Network::Entity::BadgeCountResult badge{0, 0, 0};
    std::optional<std::vector<Network::Entity::Note>> recentNotes;
    std::vector<std::int32_t> appeals;
    std::int64_t maxBlockArea = 0, totalBlockArea = 0, totalMoveDistance = 0;
    Skins skins;
    std::vector<std::shared_ptr<ItemWork>> expansionItemBoxItems;
    Qmp qmp;
    std::optional<std::int64_t> harvestUpdated;  // the first of the day; none before the first record
    std::int64_t harvestEarned = 0, harvestEarnedMax = 0, wowUpdated = 0;
    EfficacyDictionary efficacies;
    Circle circle;
    BlockPaints paints;
    AnnounceManager announces;
    TutorialKind tutorialKind = TutorialKind::None;
    TutorialGuideKind tutorialGuideKind = TutorialGuideKind::None;
    std::vector<std::int32_t> walkStoneShopList, convenientFunctionList;  // products on offer
    SpotAttributes spotAttributes;
    EventWork events;
    UpdateRequest updateRequest;
    std::array<std::int64_t, kReplyParts> replyTimes{};  // in the server's milliseconds
  };

  AnnounceManager& Announces() { return m_Session.announces; }
  void CheckOrder(ReplyPart part, bool UpdateRequest::*request = &UpdateRequest::player);
  bool IsThere(bool part, const char* name);
  std::optional<std::int64_t> ReadPlayerCount(const char* name, const std::string& text);
  void SetPlayerSkin(std::int32_t skinId);
  float CircleExtraFactor() const;
  void AddEfficacy(const Network::Entity::FieldEfficacy& efficacy);

  bool m_IsEnabled = false;
  GameConstants m_Constants = GameConstants::Load();
  Session m_Session;
  std::unique_ptr<EfficacySchedule> m_EfficacySchedule;
};

}  // namespace App::Work
