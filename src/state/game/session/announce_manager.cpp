#include "state/game/session/announce_manager.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "network/records/blocks.h"
#include "state/game/reading/reading.h"

namespace state {

void AnnounceManager::EnqueueBlockBonus(const std::vector<network::records::BlockBonus>& blockBonuses) {
  for (const auto& bonus : blockBonuses) {
    if (!bonus.block) {
      WarnOnce("a bonus names no block");
    } else if (m_BlockBonusHashSet.insert(bonus.block->id).second) {
      Enqueue(BlockBonusAnnounce{bonus});
    }
  }
}

void AnnounceManager::EnqueueCriterionBoxReward(const std::string& uniqId,
                                                const network::records::Block::Reward& reward) {
  CriterionBoxRewardAnnounce announce{reward.id, uniqId, {}, reward.freeWalkStoneCount};
  for (const auto& item : reward.items) {
    announce.items.push_back({item.id, item.count, item.destroyedCount, item.isNew, item.presentBox});
    const auto row = FindRow(m_Session.tables, &masterdata::Database::GetItemData, "item", item.id);
    if (row && row->battleEnable) m_Session.updateRequest.player = true;
  }
  Enqueue(std::move(announce));
}

}  // namespace state
