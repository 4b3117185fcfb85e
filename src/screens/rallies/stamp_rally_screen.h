#pragma once

#include "screens/kit/screen.h"
#include "screens/progress/progress_page.h"
#include "screens/rallies/rally_list.h"

namespace screens {

// All stamp rallies with the player's progress. Goes by the name "StampRally". Home reaches the spots of a
// rally through it, and the spots reach Home: then it only passes on what it was given, and is never seen.
class StampRallyScreen : public Screen {
 public:
  using Screen::Screen;

  engine::Wired<ProgressPage> m_Page{"m_Page"};  // part of the template
  void OnClickSort();

  void OnClickBack() override;
  void Bootstrap(const framework::Parameters& parameters, bool forward) override;
  void Backup(framework::Parameters& parameters) override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;
  void SetUp() override;

 private:
  enum class PassOn { Nothing, ToMap, ToSpots };

  void Load();
  void ShowList();
  void Select(const StampRallyRef& rally);

  PassOn m_PassOn = PassOn::Nothing;
  StampRallyRef m_BackupStampRallyWork;
  StampRallyWork::SpotRef m_BackupSpotWork;
  bool m_FreeCamera = false;

  bool m_IsLoaded = false;
  std::chrono::local_days m_Day;  // when it was loaded
  std::vector<StampRallyRef> m_All, m_List;
  StampRallyCategory m_Category = StampRallyCategory::All;
  StampRallySort m_Sort = StampRallySort::Default;
  float m_Place = 0;  // in the list, when it was left
};

void AddStampRallyScreen(state::Game& game, const field::Map& map);

}  // namespace screens
