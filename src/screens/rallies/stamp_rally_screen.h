#pragma once

#include "screens/kit/screen.h"
#include "screens/progress/progress_page.h"
#include "screens/rallies/rally_list.h"

namespace screens {

// Shows all stamp rallies with the player's progress.
class StampRallyScreen : public ScreenWith<StampRally> {
 public:
  using ScreenWith::ScreenWith;

  engine::Wired<ProgressPage> m_Page{"m_Page"};  // set by the screen's template
  void OnClickSort();

  void OnClickBack() override;
  void Bootstrap(std::any& parameters, bool forward) override;
  void Backup(std::any& parameters) override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void Renew() override;

 private:
  void ShowList();
  void Select(const StampRallyRef& rally);

  bool isLoaded_ = false;
  std::vector<StampRallyRef> all_, shown_;
};

void AddStampRallyScreen(state::Game& game, const field::Map& map);

}  // namespace screens
