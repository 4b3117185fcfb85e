#pragma once

#include <optional>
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
  using Reply = network::records::Achievements::ReceiveRewardResponse;

  void ChangeCategory(int category);
  void UpdateList();
  AchievementList Receivable(int category) const;
  void OnClickGet(const AchievementWork& goal);
  std::optional<int> FirstToCollect() const;  // first category with a reward to collect
  void CollectAll(const state::RewardWork::List& rewards);
  void ShowRewards(const state::RewardWork::List& rewards);
  // Returns the handler for an answer that brings the rewards of the goals in `asked`.
  std::function<void(const Reply& reply)> OnReceived(
      const ui::RequestLock& request, const AchievementList& asked,
      std::function<void(const state::RewardWork::List& rewards)> then);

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
