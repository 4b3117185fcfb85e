#include "screens/rallies/stamp_rally_screen.h"

#include "framework/objects/call.h"
#include "screens/home/parameters/home_parameters.h"
#include "screens/kit/screen_template.h"
#include "screens/rallies/rally_words.h"
#include "state/game/game.h"
#include "state/game/reading/reading.h"
#include "ui/dialogs/client_text.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using ui::SoundSetting;

// ---- Opening

void StampRallyScreen::Bootstrap(const framework::Parameters& parameters, bool) {
  if (const auto* sort = Find<int>(parameters, "StampRallySort")) m_Sort = static_cast<StampRallySort>(*sort);
  if (const auto* tab = Find<int>(parameters, "StampRallyCategory"))
    m_Category = static_cast<StampRallyCategory>(*tab);
  if (const auto* place = Find<float>(parameters, "StampRallyPlace")) m_Place = *place;
  if (const auto* free = Find<bool>(parameters, kFreeCamera)) m_FreeCamera = *free;
  if (const auto* rally = Find<StampRallyRef>(parameters, "BackupStampRallyWork"))
    m_BackupStampRallyWork = *rally;
  if (const auto* spot = Find<StampRallyWork::SpotRef>(parameters, kTargetSpot)) m_BackupSpotWork = *spot;
  // Once: the same parameters come again when this screen is come back to.
  const auto take = [&](const char* key) {
    const bool* wish = Find<bool>(parameters, key);
    const bool isWished = wish != nullptr && *wish && m_BackupStampRallyWork != nullptr;
    if (wish != nullptr) (*parameters)[key] = false;
    return isWished;
  };
  const bool toMap = take("GotoStampRallyMap"), toSpots = take("GotoStampRallySpots");
  if (toSpots && !m_BackupStampRallyWork->isExpired()) {
    m_PassOn = PassOn::ToSpots;
  } else if (toMap) {
    m_PassOn = PassOn::ToMap;
  } else {
    Load();
  }
}

void StampRallyScreen::Backup(framework::Parameters& parameters) {
  Keep(parameters, "StampRallySort", static_cast<int>(m_Sort));
  Keep(parameters, "StampRallyCategory", static_cast<int>(m_Category));
  if (m_IsLoaded) m_Place = m_Page->m_List->place();
  Keep(parameters, "StampRallyPlace", m_Place);
}

void StampRallyScreen::Load() {
  m_Day = state::DayOf(state::Now());
  FetchRallies(m_Game.tables, framework::WhileAlive(*this, [this](const auto& rallies) {
                 m_All = rallies;
                 if (!std::exchange(m_IsLoaded, true)) return;
                 const float place = m_Page->m_List->place();
                 ShowList();
                 m_Page->m_List->GoTo(place);
               }));
}

// The rally of the month begins anew with the next one.
void StampRallyScreen::OnUpdate() {
  if (m_IsLoaded && m_Day != state::DayOf(state::Now())) Load();
}

bool StampRallyScreen::IsReady() {
  if (m_PassOn == PassOn::ToMap) {
    Back({{kFieldMode, FieldMode::StampRally},
          {kStampRally, m_BackupStampRallyWork},
          {kTargetSpot, m_BackupSpotWork}});
  }
  if (m_PassOn == PassOn::ToSpots) Select(m_BackupStampRallyWork);
  return m_IsLoaded;
}

void StampRallyScreen::SetUp() {
  m_Page->ShowBanner(true);
  m_Page->Setup(static_cast<int>(m_Category), [this](int tab) {
    m_Category = static_cast<StampRallyCategory>(tab);
    ShowList();
  });
  ShowList();
  m_Page->m_List->GoTo(m_Place);
}

// ---- The list

void StampRallyScreen::ShowList() {
  m_List = ListRallies(m_All, m_Category, m_Sort);
  m_Page->m_TextButton->SetText(
      SortText(m_Sort == StampRallySort::Default ? "STAMPRALLY_SORT_DEFAULT" : "STAMPRALLY_SORT_WORD"));
  m_Page->Show(static_cast<int>(m_List.size()), [this](ProgressRow& row, int index) {
    const StampRallyRef& rally = m_List[index];
    row.Setup(ProgressOf(*rally), [this, rally] { Select(rally); });
  });
}

void StampRallyScreen::OnClickSort() {
  m_Sort = Next(m_Sort);
  ShowList();
}

// One that has ended while the list was open grows pale.
void StampRallyScreen::Select(const StampRallyRef& rally) {
  if (rally->isExpired()) {
    SoundSetting::PlaySound(SoundSetting::Type::Fail);
    m_Page->m_List->Refresh();
    return;
  }
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  Visit("StampRallySpots", {{"StampRallyWork", rally}});
}

void StampRallyScreen::OnClickBack() { m_FreeCamera ? Back({{kFreeCamera, true}}) : Back(); }

void AddStampRallyScreen(state::Game& game, const field::Map& map) {
  AddScreen<StampRallyScreen>(
      game, map, {.name = "StampRally", .showsField = true},
      {.titleId = "STAMPRALLY_TITLE", .help = app::HelpDesk::Placement::StampRally},
      [](StampRallyScreen& screen, engine::Object& room) {
        screen.m_Page = AddProgressPage(
            room, screen.m_Game.tables,
            {.tabTextIds = {"STAMPRALLY_TAB_ALL", "STAMPRALLY_TAB_IN_PROGRESS", "STAMPRALLY_TAB_COMPLETE"},
             .emptyTextId = "STAMPRALLY_EMPTY",
             .placement = "stamprally"});
        screen.m_Page->m_Button->onClick.AddFixed([&screen] { screen.OnClickSort(); });
      });
}

}  // namespace screens
