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

namespace state {

struct BlockBonusAnnounce {
  network::records::BlockBonus blockBonuses;
};
struct CriterionBoxRewardAnnounce {};  // of FoundBoxes
struct GameFunctionAnnounce {
  GameFunction::Type type;
};
struct PlaceLvupAnnounce {
  std::int32_t prefabId;  // model of the place
};
struct StampRallyCompleteAnnounce {
  std::string name;
  std::int32_t costume = 0;  // item that is its prize; 0 where it has another one
};
struct RankupAnnounce {
  std::int32_t oldRank, newRank;
};
struct FieldAnnounce {
  masterdata::RowRef<masterdata::Message> message;
};
struct TutorialGuideAnnounce {
  masterdata::TutorialKind kind;
};
struct RefusedPurchaseAnnounce {  // of which the money comes back
  std::string product;
};
using Announce = std::variant<BlockBonusAnnounce, CriterionBoxRewardAnnounce, GameFunctionAnnounce,
                              PlaceLvupAnnounce, StampRallyCompleteAnnounce, RankupAnnounce, FieldAnnounce,
                              TutorialGuideAnnounce, RefusedPurchaseAnnounce>;

// What the player is to be told, in the order in which it happened. The home screen shows one at a time, when
// it has nothing else to do. Made anew for each session.
class AnnounceManager {
 public:
  void Enqueue(Announce announce) { queue_.push_back(std::move(announce)); }
  // Once a session for each block.
  void EnqueueBlockBonus(const std::vector<network::records::BlockBonus>& blockBonuses);
  // The following wait only once at a time.
  void EnqueueCriterionBoxReward() {
    if (!IsPending<CriterionBoxRewardAnnounce>()) Enqueue(CriterionBoxRewardAnnounce{});
  }
  void EnqueueField(const masterdata::RowRef<masterdata::Message>& message) {
    if (!IsPending<FieldAnnounce>([&](const auto& pending) { return pending.message->id == message->id; }))
      Enqueue(FieldAnnounce{message});
  }
  void EnqueueTutorialGuide(masterdata::TutorialKind kind) {
    if (!IsPending<TutorialGuideAnnounce>([&](const auto& pending) { return pending.kind == kind; }))
      Enqueue(TutorialGuideAnnounce{kind});
  }

  std::optional<Announce> Dequeue() {
    if (queue_.empty()) return std::nullopt;
    Announce oldest = std::move(queue_.front());
    queue_.pop_front();
    return oldest;
  }
  // All that wait of one kind, for whoever tells them together.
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
