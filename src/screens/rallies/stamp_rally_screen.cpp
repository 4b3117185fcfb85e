#include "screens/rallies/stamp_rally_screen.h"

#include "framework/objects/call.h"
#include "screens/destinations/home.h"
#include "screens/kit/screen_template.h"
#include "screens/rallies/rally_words.h"
#include "state/game/game.h"
#include "state/game/reading/reading.h"
#include "ui/dialogs/client_text.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using ui::SoundSetting;

// ---- Opening

void StampRallyScreen::Bootstrap(std::any& parameters, bool forward) {
  ScreenWith::Bootstrap(parameters, forward);
  const bool hasEnded = visit.passOn == StampRally::PassOn::ToSpots && visit.spots.rally->isExpired();
  if (hasEnded) visit.passOn = StampRally::PassOn::Nothing;
  if (visit.passOn == StampRally::PassOn::Nothing) Renew();
}

void StampRallyScreen::Backup(std::any& parameters) {
  visit.passOn = StampRally::PassOn::Nothing;
  if (isLoaded_) visit.place = m_Page->m_List->place();
  ScreenWith::Backup(parameters);
}

// The rally of the month begins again with each month.
void StampRallyScreen::Renew() {
  FetchRallies(game.tables, framework::WhileAlive(*this, [this](const auto& rallies) {
                 all_ = rallies;
                 if (!std::exchange(isLoaded_, true)) return;
                 const float place = m_Page->m_List->place();
                 ShowList();
                 m_Page->m_List->GoTo(place);
               }));
}

bool StampRallyScreen::IsReady() {
  if (visit.passOn == StampRally::PassOn::ToMap) {
    Back<Home>([this](Home& home) {
      home.fieldMode = FieldMode::StampRally;
      home.rallySpots = visit.spots;
      home.targetSpot = visit.spot;
    });
  }
  if (visit.passOn == StampRally::PassOn::ToSpots) Visit(visit.spots);
  return isLoaded_;
}

void StampRallyScreen::SetUp() {
  m_Page->ShowBanner(true);
  m_Page->Setup(static_cast<int>(visit.category), [this](int tab) {
    visit.category = static_cast<StampRallyCategory>(tab);
    ShowList();
  });
  ShowList();
  m_Page->m_List->GoTo(visit.place);
}

// ---- The list

void StampRallyScreen::ShowList() {
  shown_ = ListRallies(all_, visit.category, visit.sort);
  m_Page->m_TextButton->SetText(
      SortText(visit.sort == StampRallySort::Default ? "STAMPRALLY_SORT_DEFAULT" : "STAMPRALLY_SORT_WORD"));
  m_Page->Show(static_cast<int>(shown_.size()), [this](ProgressRow& row, int index) {
    const StampRallyRef& rally = shown_[index];
    row.Setup(ProgressOf(*rally), [this, rally] { Select(rally); });
  });
}

void StampRallyScreen::OnClickSort() {
  visit.sort = Next(visit.sort);
  ShowList();
}

// Opens the spots of a rally. If the rally has ended since the list was opened, its row only becomes pale.
void StampRallyScreen::Select(const StampRallyRef& rally) {
  if (rally->isExpired()) {
    SoundSetting::PlaySound(SoundSetting::Type::Fail);
    m_Page->m_List->Refresh();
    return;
  }
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  Visit(StampRallySpots{.rally = rally});
}

void StampRallyScreen::OnClickBack() {
  Back<Home>([this](Home& home) { home.isFreeCamera |= visit.isFreeCamera; });
}

void AddStampRallyScreen(state::Game& game, const field::Map& map) {
  AddScreen<StampRallyScreen>(
      game, map, {.name = StampRally::kName, .showsField = true},
      {.titleId = "STAMPRALLY_TITLE", .help = app::HelpDesk::Placement::StampRally},
      [](StampRallyScreen& screen, engine::Object& room) {
        screen.m_Page = AddProgressPage(
            room, screen.game.tables,
            {.tabTextIds = {"STAMPRALLY_TAB_ALL", "STAMPRALLY_TAB_IN_PROGRESS", "STAMPRALLY_TAB_COMPLETE"},
             .emptyTextId = "STAMPRALLY_EMPTY",
             .placement = "stamprally"});
        screen.m_Page->m_Button->onClick.AddFixed([&screen] { screen.OnClickSort(); });
      });
}

}  // namespace screens
