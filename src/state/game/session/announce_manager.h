#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <unordered_set>
#include <variant>
#include <vector>

#include "masterdata/store/table.h"
#include "masterdata/tables/texts.h"
#include "network/request/shared_records.h"
#include "state/game/session/game_function.h"
#include "state/game/session/tutorial.h"

namespace state {

struct BlockBonusAnnounce {
  network::records::BlockBonus blockBonuses;
};
struct CriterionBoxRewardAnnounce {};  // the player has treasure boxes to open
struct GameFunctionAnnounce {
  GameFunction::Type type;
};
struct PlaceLvupAnnounce {
  std::int32_t prefabId;  // model of the place that has reached a new level
};
struct StampRallyCompleteAnnounce {
  std::string name;
  std::int32_t costume = 0;  // item id of the costume that is the prize; 0: another prize
};
struct RankupAnnounce {
  std::int32_t oldRank, newRank;
};
struct FieldAnnounce {
  masterdata::RowRef<masterdata::Message> message;
};
struct TutorialGuideAnnounce {
  TutorialGuideKind kind;
};
struct RefusedPurchaseAnnounce {  // the server refused a purchase, and refunds its price
  std::string product;
};
using Announce = std::variant<BlockBonusAnnounce, CriterionBoxRewardAnnounce, GameFunctionAnnounce,
                              PlaceLvupAnnounce, StampRallyCompleteAnnounce, RankupAnnounce, FieldAnnounce,
                              TutorialGuideAnnounce, RefusedPurchaseAnnounce>;

// Queues announcements for the player, in the order in which things happened. The home screen shows one at a
// time, when it has nothing else to do. Each session has a new queue.
class AnnounceManager {
 public:
  void Enqueue(Announce announce) { queue_.push_back(std::move(announce)); }
  // Announces the bonus of a block only once in a session.
  void EnqueueBlockBonus(const std::vector<network::records::BlockBonus>& blockBonuses);
  // The following functions add nothing if the same announcement is already waiting.
  void EnqueueCriterionBoxReward() {
    if (!IsPending<CriterionBoxRewardAnnounce>()) Enqueue(CriterionBoxRewardAnnounce{});
  }
  void EnqueueField(const masterdata::RowRef<masterdata::Message>& message) {
    if (!IsPending<FieldAnnounce>([&](const auto& pending) { return pending.message->id == message->id; }))
      Enqueue(FieldAnnounce{message});
  }
  void EnqueueTutorialGuide(TutorialGuideKind kind) {
    if (!IsPending<TutorialGuideAnnounce>([&](const auto& pending) { return pending.kind == kind; }))
      Enqueue(TutorialGuideAnnounce{kind});
  }

  std::optional<Announce> Dequeue() {
    if (queue_.empty()) return std::nullopt;
    Announce oldest = std::move(queue_.front());
    queue_.pop_front();
    return oldest;
  }
  // Removes all waiting announcements of one kind and returns them, so that they can be shown together.
  template <class Kind>
  std::vector<Kind> TakeAll() {
    std::vector<Kind> taken;
    std::erase_if(queue_, [&](Announce& announce) {
      Kind* kind = std::get_if<Kind>(&announce);
      if (kind != nullptr) taken.push_back(std::move(*kind));
      return kind != nullptr;
    });
    return taken;
  }
  bool ExistsRankup() const { return IsPending<RankupAnnounce>(); }
  bool ExistsBlockBonus() const { return IsPending<BlockBonusAnnounce>(); }

 private:
  template <class Kind>
  bool IsPending() const {
    return IsPending<Kind>([](const Kind&) { return true; });
  }
  template <class Kind, class Condition>
  bool IsPending(Condition condition) const {
    return std::ranges::any_of(queue_, [&](const Announce& announce) {
      const Kind* kind = std::get_if<Kind>(&announce);
      return kind != nullptr && condition(*kind);
    });
  }

  std::deque<Announce> queue_;
  std::unordered_set<std::string> toldBlocks_;
};

}  // namespace state
