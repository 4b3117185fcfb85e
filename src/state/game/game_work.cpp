#include "state/game/game_work.h"

#include "framework/objects/call.h"
#include "save/user_data.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"

namespace App::Work {

using Fwk::Core::Call;

void GameWork::InitializeWork() {
  FinalizeWork();
  m_Constants = GameConstants::Load();
  m_EfficacySchedule =
      std::make_unique<EfficacySchedule>([this](const std::string& name, int icon, int seconds) {
        onEfficacyTimerFinish.Raise(name, icon, seconds);
      });
  if (const auto* database = Data::Database::instance()) {
    for (const Data::Skin& skin : database->skinDictionary())
      m_Session.skins.emplace(skin.id, std::make_shared<SkinWork>(skin, false));
  }
  if (GameFunction* functions = GameFunction::instance()) functions->InitializeWork();
  m_IsEnabled = true;
}

void GameWork::FinalizeWork() {
  m_IsEnabled = false;
  if (GameFunction* functions = GameFunction::instance()) functions->FinalizeWork();
  m_EfficacySchedule = nullptr;
  onEfficacyTimerFinish.RemoveAll();
  DispMinimumCityBlock = EnableBackground = false;
  remoteShortagePointInformation = {};
  m_Session = {};
}

std::shared_ptr<ItemWork> GameWork::GetExpansionItemBoxItemWork() const {
  for (const auto& item : m_Session.expansionItemBoxItems) {
    if (item->bagCount > 0) return item;
  }
  return nullptr;
}

// -- Walking points

std::int64_t GameWork::qmp() {
  GetQmpMaxRemainTime();
  return m_Session.qmp.currentQmp;
}

std::int64_t GameWork::GetQmpMaxRemainTime(std::int64_t now) {
  if (now == 0) now = Now();
  m_Session.qmp.UpdateCurrentQmp(now, m_Constants.qmpRecoverInterval, m_Constants.qmpRecoverAmount);
  return std::max<std::int64_t>(0, m_Session.qmp.maxAt - now);
}

// -- Paint percentages

std::optional<GameWork::BlockPaintPercent> GameWork::GetBlockPaintPercent(int level,
                                                                          const std::string& id) const {
  const auto* percent = m_IsEnabled ? m_Session.paints.Find(level, id) : nullptr;
  if (percent == nullptr) return std::nullopt;
  return BlockPaintPercent{percent->value_or(0), percent->has_value()};
}

void GameWork::AddBlockPaintPercent(int level, const std::string& id) {
  if (m_IsEnabled) m_Session.paints.SetUnknown(level, id);
}

bool GameWork::AddBlockPaintPercent(int level, const std::string& id, std::int32_t percent) {
  return m_IsEnabled && m_Session.paints.Set(level, id, percent);
}

void GameWork::BatchFinish() {
  for (int level = BlockPaints::kSection; level <= BlockPaints::kCountry; ++level) {
    const std::vector<std::string> ids = m_Session.paints.Ids(level);
    if (!ids.empty()) Call(hooks.readBlockPercents, level, ids);
  }
}

// -- Announcements

void GameWork::EnqueueBlockBonusAnnounce(const std::vector<Network::Entity::BlockBonus>& blockBonuses) {
  for (const auto& bonus : blockBonuses) {
    bonus.block ? Announces().EnqueueBlockBonus(bonus) : WarnOnce("a bonus names no block");
  }
}

void GameWork::EnqueueCriterionBoxRewardAnnounce(const std::string& uniqId,
                                                 const Network::Entity::Block::Reward& reward) {
  CriterionBoxRewardAnnounce announce{reward.id, uniqId, {}, reward.freeWalkStoneCount};
  for (const auto& item : reward.items) {
    announce.items.push_back({item.id, item.count, item.destroyedCount, item.isNew, item.presentBox});
    const auto row = FindRow(&Data::Database::GetItemData, "item", item.id);
    if (row && row->battleEnable) SetUpdateRequestOfPlayer();
  }
  Announces().Enqueue(std::move(announce));
}

void GameWork::EnqueueTutorialGuideAnnounce(TutorialGuideKind kind) {
  Announces().EnqueueTutorialGuide(kind);
  m_Session.tutorialGuideKind = kind;
}

void GameWork::EnqueueGameFunctionAnnounce() {
  GameFunction* functions = GameFunction::instance();
  if (functions == nullptr) return;
  for (const GameFunction::Type type : functions->TakeAddTypeList())
    Announces().Enqueue(GameFunctionAnnounce{type});
}

// -- Tutorial

bool GameWork::RequestTutorial(TutorialKind kind) {
  UserData& user = UserData::instance();
  const bool begins = user.RequestTutorial(static_cast<std::int32_t>(kind));
  const auto saved = static_cast<TutorialKind>(user.tutorialKind());
  if (!begins && saved == m_Session.tutorialKind) return false;
  m_Session.tutorialKind = saved;
  m_Session.tutorialGuideKind = TutorialGuideKind::None;
  return true;
}

void GameWork::EndTutorial() {
  UserData::instance().EndTutorial();
  m_Session.tutorialKind = TutorialKind::None;
  m_Session.tutorialGuideKind = TutorialGuideKind::None;
}

// -- Shops

bool GameWork::CheckWalkStoneShopBadge() const {
  return UserData::instance().CheckWalkStoneShopSaleList(m_Session.walkStoneShopList);
}
bool GameWork::CheckConvenientFunctionBadge() const {
  return UserData::instance().CheckConvenientFunctionSaleList(m_Session.convenientFunctionList);
}

// -- Spots

std::shared_ptr<const SpotAttributeWork> GameWork::GetSpotAttributeWork(std::int32_t id) const {
  const auto found = m_Session.spotAttributes.find(id);
  return found == m_Session.spotAttributes.end() ? nullptr : found->second;
}

std::shared_ptr<const SpotAttributeWork> GameWork::GetEnableSpotAttributeWork(std::int32_t id) const {
  auto work = GetSpotAttributeWork(id);
  return work && work->isAvailable() ? work : nullptr;
}

void GameWork::SetSpotAttributeWork(std::shared_ptr<const SpotAttributeWork> work) {
  if (work) m_Session.spotAttributes[work->id] = std::move(work);
}

}  // namespace App::Work
