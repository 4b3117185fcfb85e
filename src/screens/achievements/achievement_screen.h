#pragma once

#include <set>

#include "screens/achievements/achievement_list.h"
#include "screens/kit/screen.h"
#include "screens/progress/progress_page.h"

namespace screens {

// Shows the player's goals in six categories, and gives out their rewards.
class AchievementScreen : public Screen {
 public:
  using Screen::Screen;

  engine::Wired<ProgressPage> m_Page{"m_Page"};  // set by the screen's template
  void OnClickGetAll();

  void Bootstrap(std::any& parameters, bool forward) override;

 protected:
  bool IsReady() override { return isLoaded_; }
  void SetUp() override;
  void ShowState() override;
  void Renew() override;

 private:
  void ChangeCategory(int category);
  void UpdateList();
  void OnClickGet(const AchievementWork& goal);

  // The states of the goals in all categories. It is shared, so that late answers can update it, too.
  std::shared_ptr<Statuses> statuses_ = std::make_shared<Statuses>();
  // Goals whose reward had been received when the list was opened: they come last. A goal whose reward is
  // received now stays where it is.
  std::set<std::int32_t> doneBefore_;
  AchievementList goals_;
  int category_ = 0;
  bool isLoaded_ = false;
};

void AddAchievementScreen(state::Game& game, const field::Map& map);

}  // namespace screens
