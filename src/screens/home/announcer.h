#pragma once

#include "screens/home/home_screen.h"

namespace screens {

// Tells the player what has happened, one thing after the other, whenever nothing else goes on: new ranks,
// bonuses, boxes, messages, and the steps of a tutorial.
class Announcer : public engine::Component {
 public:
  engine::Wired<HomeScreen> m_Screen{"m_Screen"};

  void Begin();  // the screen has opened

  void OnCreate() override { SetEnabled(false); }
  void OnUpdate() override;

 private:
  using Busy = HomeScreen::Busy;
  using GuideKind = state::TutorialGuideKind;

  static void EnqueueFieldMessages();
  // Begins one that waits, or this one.
  static bool RequestTutorial(masterdata::TutorialKind kind);
  static void EndTutorial();

  void Show(const state::RankupAnnounce& announce);
  void Show(const state::BlockBonusAnnounce& announce);
  void Show(const state::CriterionBoxRewardAnnounce& announce);
  void Show(const state::PlaceLvupAnnounce& announce);
  void Show(const state::StampRallyCompleteAnnounce& announce);
  void Show(const state::FieldAnnounce& announce);
  void Show(const state::GameFunctionAnnounce& announce);
  void Show(const state::TutorialGuideAnnounce& announce);

  void ShowRanks(int oldRank, int newRank, std::function<void()> onFinish);
  void OnRankShown(int oldRank, int newRank);
  void OnGuideRead(GuideKind kind);
  void OnEfficacyTime(const std::string& name, int icon, int seconds);
  Busy HoldWithMenus();  // the menus don't answer either
};

}  // namespace screens
