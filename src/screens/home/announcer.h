#pragma once

#include "screens/home/home_screen.h"
#include "state/game/session/announce_manager.h"

namespace screens {

// Tells the player what has happened, one thing after the other, whenever nothing else goes on: new ranks,
// bonuses, boxes, messages, and the steps of a tutorial.
class Announcer : public HomePart {
 public:
  using HomePart::HomePart;

  void Begin();  // the screen has opened

  void OnCreate() override { SetEnabled(false); }
  void OnUpdate() override;

 private:
  void EnqueueFieldMessages();
  void TellOfRide();  // once
  // Begins a tutorial that waits, or this one.
  void RequestTutorial(masterdata::TutorialKind kind);

  void Show(const state::RankupAnnounce& announce);
  void Show(const state::BlockBonusAnnounce& announce);
  void Show(const state::CriterionBoxRewardAnnounce& announce);
  void Show(const state::PlaceLvupAnnounce& announce);
  void Show(const state::StampRallyCompleteAnnounce& announce);
  void Show(const state::FieldAnnounce& announce);
  void Show(const state::GameFunctionAnnounce& announce);
  void Show(const state::TutorialGuideAnnounce& announce);
  void Show(const state::RefusedPurchaseAnnounce& announce);
  bool ShowRefusedWords();  // false where there are none

  void OfferCostume(std::int32_t itemId, const Busy& busy);
  void WatchBoxes();
  bool IsLesson() const;  // in painting from afar
  bool IsPaintingFromAfar();
  void JoinRanks();
  void OnRanksShown(const state::RankupAnnounce& ranks);
  void OnEfficacyTime(const std::string& name, int icon, int seconds);
  Busy HoldWithMenus();  // the menus don't answer either

  double rideEnds_ = 0;      // when the player has rested for a while
  bool boxesWait_ = false;   // for that
  int paintedFromAfar_ = 0;  // blocks, when last looked
  double paintingEnds_ = 0;  // when the player has painted no further one for a while
  bool hasRidden_ = false;   // for the first time: not yet told
  bool goesBack_ = false;    // to the walk: the lesson in painting from afar is over

  std::optional<state::RankupAnnounce> celebrated_;  // while that lasts
};

}  // namespace screens
