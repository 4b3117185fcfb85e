#pragma once

#include "screens/home/home_screen.h"
#include "state/game/session/announce_manager.h"

namespace screens {

// Shows the player what has happened, one event after another, while nothing else is going on: new ranks,
// bonuses, boxes, messages, and the steps of a tutorial.
class Announcer : public HomePart {
 public:
  using HomePart::HomePart;

  void Begin();  // called when the screen has opened

  void OnCreate() override { SetEnabled(false); }
  void OnUpdate() override;

 private:
  void SeekMessage();
  // Requests a tutorial, and announces the first step of the one that begins, if any.
  void RequestTutorial(masterdata::TutorialKind kind);
  void EndTutorial();
  void Guide(state::TutorialGuideKind step);     // announces a step of a tutorial
  void GoOnFrom(state::TutorialGuideKind step);  // called when the player has read it, or needn't
  void EndRemotePaint();                         // ends the tutorial for remote painting

  void Show(const state::RankupAnnounce& announce);
  void Show(const state::BlockBonusAnnounce& announce);
  void Show(const state::CriterionBoxRewardAnnounce& announce);
  void Show(const state::PlaceLvupAnnounce& announce);
  void Show(const state::StampRallyCompleteAnnounce& announce);
  void Show(const state::FieldAnnounce& announce);
  void Show(const state::GameFunctionAnnounce& announce);
  void Show(const state::TutorialGuideAnnounce& announce);
  void Show(const state::RefusedPurchaseAnnounce& announce);
  bool ShowRefusedWords();  // returns false if there are none

  void OfferCostume(std::int32_t itemId, const Busy& busy);
  void WatchBoxes();
  bool DoBlocksGlow() const;
  bool IsGaining();
  bool IsPaintingFromAfar();
  void JoinRanks();
  void OnRanksShown(const state::RankupAnnounce& ranks);
  void OnEfficacyTime(const std::string& name, int icon, int seconds);
  Busy HoldWithMenus();  // blocks the screen and its menus until the handle is released

  int rank_ = 0;             // the rank with which the map has opened
  double boxesOpen_ = 0;     // game time from which on boxes may open
  bool boxesWait_ = false;   // boxes were found before that
  double gainedAll_ = 0;     // game time at which no energy was flying
  int paintedFromAfar_ = 0;  // number of blocks painted remotely up to the last frame
  double paintingEnds_ = 0;  // game time at which remote painting counts as finished
  bool hasRidden_ = false;   // the player has passed blocks in a vehicle, which isn't explained yet

  std::optional<state::RankupAnnounce> celebrated_;  // the celebration that is running
  bool circleGrows_ = false;                         // when the celebration ends, the circle grows
};

}  // namespace screens
