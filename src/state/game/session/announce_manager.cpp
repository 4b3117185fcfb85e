#include "state/game/session/announce_manager.h"

#include "state/game/reading/reading.h"

namespace state {

void AnnounceManager::EnqueueBlockBonus(const std::vector<network::records::BlockBonus>& blockBonuses) {
  for (const auto& bonus : blockBonuses) {
    if (!bonus.block) {
      WarnOnce("a bonus names no block");
    } else if (toldBlocks_.insert(bonus.block->id).second) {
      Enqueue(BlockBonusAnnounce{bonus});
    }
  }
}

}  // namespace state
