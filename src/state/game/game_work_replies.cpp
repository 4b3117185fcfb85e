// Parts of replies, written into the state of the game.

#include <algorithm>

#include "framework/objects/call.h"
#include "save/user_data.h"
#include "state/game/game_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"

namespace App::Work {

using Data::Database;
using Fwk::Core::Call;
namespace Entity = Network::Entity;

// Replies may overtake each other, and the last to arrive isn't always the last that was written. A reply
// sets the clock to the moment when it was written: when that isn't later than for the one before, the part
// is fetched anew.
void GameWork::CheckOrder(ReplyPart part, bool UpdateRequest::*request) {
  // This only marks the part for fetching; the caller writes the reply's values either way. With
  // last at 5000, a reply of 4800 or of 5000 sets the request and leaves last at 5000, while one
  // of 5200 passes and moves it on. As an equal time counts as late, two checks of the same part
  // for one reply would set the request too. Without a clock the time is 0.
  const auto* clock = General::TimeManager::instance();
  const std::int64_t time = clock == nullptr ? 0 : clock->GetUnixTimeMillisecond();
  std::int64_t& last = m_Session.replyTimes[part];
  if (time <= last) m_Session.updateRequest.*request = true;
  last = std::max(last, time);
}

// Whether the player's part of a reply has what it must have.
bool GameWork::IsThere(bool part, const char* name) {
  // On false the caller skips the part, so the session keeps what it had while the player is
  // requested anew.
  if (part) return true;
  WarnOnce(std::string("a reply about the player has no ") + name);
  SetUpdateRequestOfPlayer();
  return false;
}

// Empty when the text gives no count. Callers then keep the old value, by value_or or by skipping
// the step, and the request set here asks for the player again.
std::optional<std::int64_t> GameWork::ReadPlayerCount(const char* name, const std::string& text) {
  const auto count = ReadCount(name, text);
  if (!count) SetUpdateRequestOfPlayer();
  return count;
}

// Writes a whole player into the session. A part that is missing or can't be read costs only
// itself and a new request; the others are still written.
void GameWork::ReflectPlayer(const Entity::Player& player) {
  if (!m_IsEnabled) return;
  Session& s = m_Session;
  CheckOrder(kPlayer);
  // The player has to exist before the steps below: without it ReflectRankExp drops its value,
  // UpdateQmp leaves the maximum alone, and SetPlayerSkin dereferences the pointer. The reply's id
  // and name are used only at creation.
  if (!s.player) {
    const std::string& id = player.id.empty() ? UserData::instance().playerId : player.id;
    s.player = std::make_unique<PlayerWork>(id, player.name);
  }
  if (IsThere(player.harvest.has_value(), "harvest")) ReflectHarvest(player.harvest);
  if (const auto rankExp = ReadPlayerCount("rankExp", player.rankExp)) ReflectRankExp(*rankExp);
  SetPlayerSkin(player.skinId);
  s.player->predecessorMigrated = player.orvelMigrated;
  s.gold = player.gold;
  if (IsThere(player.qmp.has_value(), "qmp")) UpdateQmp(player.qmp->qmp, player.qmp->updated);
  s.maxInventoryCount = player.maxInventoryCount;
  s.maxBlockArea = ReadPlayerCount("maxBlockArea", player.maxBlockArea).value_or(s.maxBlockArea);
  s.totalBlockArea = ReadPlayerCount("totalBlockArea", player.totalBlockArea).value_or(s.totalBlockArea);
  s.totalMoveDistance =
      ReadPlayerCount("totalMoveDistance", player.totalMoveDistance).value_or(s.totalMoveDistance);
  if (IsThere(player.wow.has_value(), "wow")) ReflectWow(player.wow);
  if (IsThere(player.noteRemain.has_value(), "noteRemain")) ReflectNoteRemain(player.noteRemain);
  ReflectAppeal(player.appeals);
  EnqueueGameFunctionAnnounce();
}

// Shares kPlayer with ReflectPlayer, so both kinds of reply are ordered against each other. It
// creates no player.
void GameWork::ReflectPlayerUpdates(const Entity::Block::PlayerUpdates& updates,
                                    const std::optional<Efficacies>& fieldEfficacies) {
  CheckOrder(kPlayer);
  if (IsThere(updates.harvest.has_value(), "harvest")) ReflectHarvest(updates.harvest);
  if (const auto rankExp = ReadPlayerCount("rankExp", updates.rankExp)) ReflectRankExp(*rankExp);
  if (IsThere(updates.wow.has_value(), "wow")) ReflectWow(updates.wow);
  if (IsThere(updates.qmp.has_value(), "qmp")) UpdateQmp(updates.qmp->qmp, updates.qmp->updated);
  Session& s = m_Session;
  s.maxBlockArea = ReadPlayerCount("maxBlockArea", updates.maxBlockArea).value_or(s.maxBlockArea);
  s.totalBlockArea = ReadPlayerCount("totalBlockArea", updates.totalBlockArea).value_or(s.totalBlockArea);
  ReflectFieldEfficacies(fieldEfficacies);
}

// The reply to a speed report: what the walk since the last one has brought.
void GameWork::ReflectSpeed(const Entity::Spots::Speed& speed) {
  if (!m_IsEnabled) return;
  CheckOrder(kQmp);
  Session& s = m_Session;
  // The amount counts as of Now(), unlike in ReflectQmp and UpdateQmp, which pass on the time
  // given by the reply.
  s.qmp.SetCurrent(speed.qmp, Now(), m_Constants.qmpRecoverInterval);
  s.totalMoveDistance =
      ReadPlayerCount("totalMoveDistance", speed.totalMoveDistance).value_or(s.totalMoveDistance);
}

// Needs m_Session.player. A skin found in the map is shared with it, so the player wears the same
// object that the map holds. Another is made from master data only if its id differs from the one
// worn; if its row isn't found, the old skin stays on.
void GameWork::SetPlayerSkin(std::int32_t skinId) {
  std::shared_ptr<SkinWork>& worn = m_Session.player->skinWork;
  const auto held = m_Session.skins.find(skinId);
  if (held != m_Session.skins.end()) {
    worn = held->second;
  } else if (!worn || worn->skinId != skinId) {
    if (const auto skin = FindRow(&Database::GetSkin, "skin", skinId))
      worn = std::make_shared<SkinWork>(*skin, false);
  }
}

void GameWork::ReflectHarvest(const std::optional<Entity::Harvest>& harvest) {
  if (!harvest) return;
  Session& s = m_Session;
  // The first harvest of a session is only a starting point: harvestEarned takes the reply's
  // amount, so the check for an increase returns and no notice appears. On a new day it starts at
  // 0, and the whole amount counts as an increase.
  const bool isFirst = !s.harvestUpdated;
  if (!isFirst && harvest->updated < *s.harvestUpdated) return;  // a later reply has overtaken it
  if (isFirst || DayOf(harvest->updated) != DayOf(*s.harvestUpdated)) {
    const Database* database = Database::instance();
    const auto row = database ? database->GetHarvestEarning(harvest->updated) : nullptr;
    // This time moves only with the first reply or a new day. Within a day the amount does the
    // ordering: a reply with no more than harvestEarned is dropped below.
    s.harvestUpdated = harvest->updated;
    s.harvestEarnedMax = row ? row->maxStones : 0;
    s.harvestEarned = isFirst ? harvest->earned : 0;
  }
  if (harvest->earned <= s.harvestEarned) return;
  // Notices end once the maximum has been reached. With a maximum of 100, a step from 90 to 120
  // gives min(100, 120) = 100 > 90, and both hooks are called; from 120 to 130 the 100 isn't above
  // 120, and neither is. Without a row the maximum is 0, which silences both.
  if (std::min<std::int64_t>(s.harvestEarnedMax, harvest->earned) > s.harvestEarned) {
    if (harvest->earned >= s.harvestEarnedMax) Call(hooks.noticeHarvestOver);
    Call(hooks.noticeHarvestCount, harvest->earned, s.harvestEarnedMax);
  }
  // Written after the notices, so the hooks still find the former amount in the session.
  s.harvestEarned = harvest->earned;
}

void GameWork::ReflectWow(const std::optional<Entity::Wow>& wow) {
  CheckOrder(kWow);
  // Despite its name the field holds the end of the recovery: the time of the wow plus
  // wowRecoverTime. A missing wow counts as one of this moment.
  m_Session.wowUpdated = (wow ? wow->updated : Now()) + m_Constants.wowRecoverTime;
}

void GameWork::ReflectRankExp(std::int64_t rankExp) {
  if (m_Session.player) m_Session.player->SetRankExp(rankExp);
}

// Leaves the maximum as it is, whereas UpdateQmp renews it first. Both check under kQmp, as
// ReflectSpeed does, so the three are ordered against each other.
void GameWork::ReflectQmp(const std::optional<Entity::Qmp>& qmp) {
  if (!qmp) return;
  CheckOrder(kQmp);
  m_Session.qmp.Set(qmp->qmp, qmp->updated);
}

void GameWork::UpdateQmp(std::int64_t qmp, std::int64_t updated) {
  CheckOrder(kQmp);
  if (m_Session.player) m_Session.qmp.max = m_Session.player->maxQmp();
  m_Session.qmp.Set(qmp, updated);
}

void GameWork::ReflectWalkStone(const std::optional<Entity::WalkStone>& walkStone) {
  if (!m_IsEnabled) return;
  if (!walkStone) return SetUpdateRequestOfWalkStone();
  Session& s = m_Session;
  CheckOrder(kWalkStone, &UpdateRequest::walkStone);
  const auto free = ReadCount("freeWalkStone", walkStone->freeWalkStone);
  const auto paid = ReadCount("paidWalkStone", walkStone->paidWalkStone);
  // The two amounts are taken separately. If free reads as 120 and paid can't be read, free
  // becomes 120, paid keeps its value and the walk stones are fetched again.
  if (!free || !paid) SetUpdateRequestOfWalkStone();
  s.freeWalkStone = free.value_or(s.freeWalkStone);
  s.paidWalkStone = paid.value_or(s.paidWalkStone);
}

void GameWork::ReflectBadgeCount(const std::optional<Entity::BadgeCountResult>& badge) {
  if (!m_IsEnabled) return;
  if (!badge) return SetUpdateRequestOfBadgeCount();
  CheckOrder(kBadge, &UpdateRequest::badgeCount);
  // One member pointer reaches the same counter in the reply and in the session. A counter that
  // tests false in the reply leaves the session's untouched.
  for (const auto count :
       {&Entity::BadgeCountResult::presentBox, &Entity::BadgeCountResult::achievementUnlock,
        &Entity::BadgeCountResult::limitedAchievementUnlock}) {
    if ((*badge).*count) m_Session.badge.*count = (*badge).*count;
  }
}

void GameWork::ReflectNoteRemain(const std::optional<Entity::NoteRemain>& noteRemain,
                                 const std::optional<std::vector<Entity::Note>>& recentNotes) {
  if (!m_IsEnabled) return;
  // The count and the list are independent: a missing one leaves its field alone, and only the
  // count is checked for order.
  if (noteRemain) {
    CheckOrder(kNotes);
    m_Session.noteRemainCount = noteRemain->count;
  }
  if (recentNotes) m_Session.recentNotes = recentNotes;
}

void GameWork::ReflectAppeal(const std::optional<std::vector<std::int32_t>>& appeals) {
  if (m_IsEnabled && appeals) m_Session.appeals = *appeals;
}

void GameWork::ReflectExpansionItemBoxItem(std::vector<Entity::Inventory::Item> items) {
  if (!m_IsEnabled) return;
  // Sorts the method's own copy, so the new box lists its items by ascending id. Items for which
  // the factory returns null are left out.
  std::ranges::sort(items, {}, &Entity::Inventory::Item::id);
  m_Session.expansionItemBoxItems.clear();
  for (const auto& item : items) {
    if (auto work = ItemFactory::CreateItemWork(item.id, item.bagCount, item.isNew))
      m_Session.expansionItemBoxItems.push_back(std::move(work));
  }
}

void GameWork::ReflectItemUseResponse(const Entity::Inventory::ItemUseResult& result) {
  if (result.player) ReflectPlayer(*result.player);
  ReflectFieldEfficacies(result.fieldEfficacies);
}

void GameWork::ReflectSkins(const std::optional<std::vector<std::int32_t>>& ownedSkinIds) {
  if (!m_IsEnabled || !ownedSkinIds) return;
  // The skin that the player wears outlives this, as the player holds a shared pointer of its own.
  // It stays an object apart from the new entries until SetPlayerSkin runs again.
  m_Session.skins.clear();
  for (const std::int32_t id : *ownedSkinIds) {
    const auto owned = FindRow(&Database::GetSkin, "skin", id);
    if (!owned) continue;
    // One owned skin brings in its whole color group: if 11 is owned and 12 has the same
    // colorGroupId, both are entered. The test with contains avoids building a SkinWork again when
    // two owned skins share a group.
    for (const Data::Skin& skin : Database::instance()->skinDictionary()) {
      if (skin.colorGroupId == owned->colorGroupId && !m_Session.skins.contains(skin.id))
        m_Session.skins.emplace(skin.id, std::make_shared<SkinWork>(skin, false));
    }
  }
}

void GameWork::ReflectWalkStoneProducts(ReflectWalkStoneProductsType reflectType,
                                        const std::vector<Entity::WalkStoneShop::Product>& products) {
  if (!m_IsEnabled) return;
  // Of each shelf those of the smallest priority number.
  const auto onShelves = [&](std::initializer_list<const char*> placements) {
    // With priorities 3, 1, 1, 2 on a shelf, the 3 goes in first, the first 1 clears the shelf and
    // takes its place, the second 1 joins it and the 2 is passed over. Ids follow the order of the
    // placements, then that of the products.
    std::vector<std::int32_t> ids;
    for (const char* placement : placements) {
      std::vector<const Entity::WalkStoneShop::Product*> shelf;
      for (const auto& product : products) {
        if (product.masterData->placement != placement) continue;
        if (!shelf.empty() && product.masterData->priority > shelf[0]->masterData->priority) continue;
        if (!shelf.empty() && product.masterData->priority < shelf[0]->masterData->priority) shelf.clear();
        shelf.push_back(&product);
      }
      for (const auto* product : shelf) ids.push_back(product->id);
    }
    return ids;
  };
  // Both lists are replaced whatever the reflectType, which decides only which of them is also
  // stored in UserData.
  Session& s = m_Session;
  s.walkStoneShopList = onShelves({"shop_special", "shop_walkstone"});
  s.convenientFunctionList =
      onShelves({"convenient_function_autopaint", "convenient_function_paint_reserved"});
  if (reflectType == ReflectWalkStoneProductsType::WalkStoneShop)
    UserData::instance().SetWalkStoneShopSaleList(s.walkStoneShopList);
  if (reflectType == ReflectWalkStoneProductsType::ConvenientFunction)
    UserData::instance().SetConvenientFunctionSaleList(s.convenientFunctionList);
}

}  // namespace App::Work
