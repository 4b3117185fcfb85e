#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/canvas/slider.h"
#include "engine/scene/catalogue.h"
#include "framework/clock/time_manager.h"
#include "screens/progress/progress_page.h"
#include "screens/rallies/stamp_rally_spots_screen.h"
#include "screens/spots/spot_page.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/spot_attributes.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/screen_parts.h"

namespace devtools {

using namespace engine;
using ui::UIRoot;

namespace {

// Shows a page with a title bar and the content that `fill` adds below it.
void ShowPage(const std::string& title, bool paper, const std::function<void(Object& room)>& fill) {
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    if (paper) page.Add<Image>().SetColour(ui::theme::kPaper);
    Object& room = Object::Create("Room", &page);
    RectOf(room).Fill(0, 0, 0, ui::theme::kBarHeight);
    fill(room);
    ui::theme::AddTitleBar(page).title.SetText(title);
  });
}

void ShowSpot(const state::GameWork& work, bool isDone) {
  network::records::SpotsResponse record;
  record.description =
      Say("赤い鳥居と、二匹のきつねが目じるしです。", "Look for the red gates and the two foxes.");
  record.availableTimeStartTime = "480";
  record.availableTimeEndTime = "1080";
  record.checkinCount = isDone ? 12 : 0;
  record.firstCheckinTime = record.latestCheckinTime = isDone ? "1709305200000" : "-1";
  int id = 0;
  for (const std::string& name : {Say("神社", "Shrines"), Say("スポット", "Spots")}) {
    auto& attribute = record.attributes.emplace_back();
    attribute.attributeId = ++id;
    attribute.name = name;
    attribute.checkinCount = isDone;
    attribute.availablePeriodStartTime = attribute.availablePeriodEndTime = "-1";
  }
  ShowPage(Say("竹ノ塚稲荷", "Takenotsuka Inari Shrine"), false, [&](Object& room) {
    auto& page = screens::AddSpotPage(room, work);
    field::SpotWork spot;
    spot.Setup(record, work.spotAttributes());
    if (isDone) spot.spotCheckinState = field::SpotCheckinState::DisableByTime;
    spot.spotState = field::SpotState::Active;
    page.Setup(spot);
    page.Refresh(spot);
    page.UpdateState(spot, std::nullopt);
  });
}

void ShowProgress(const masterdata::Database& tables) {
  using screens::Progress;
  const std::vector<Progress> rows{
      {.icon = ui::theme::Icon::Stamp,
       .title = Say("商店街はしご", "Down the shopping street"),
       .detail = Say("気になるお店を、8軒のぞいてみよう。", "Look into eight shops that you like."),
       .count = "<color=#B34615>3</color>/8",
       .rate = .375f},
      {.title = Say("見晴らし五選", "Five fine views"),
       .detail = Say("高いところから、歩いた道をながめよう。", "See from above where you have walked."),
       .count = "5/5",
       .rate = 1,
       .isDone = true},
      {.title = Say("新年の初歩き", "First walk of the year"),
       .detail = Say("2026年1月7日 23:59まで", "Until 7 Jan 2026, 23:59"),
       .count = "0/3",
       .isOver = true},
      {.icon = ui::theme::Icon::Walk,
       .title = Say("GPXファイルで1,000ブロック塗る", "Paint 1,000 blocks with GPX files"),
       .detail = "42.2km",
       .count = "42%",
       .rate = .42f,
       .reward = Progress::Reward{1250, false},
       .hasAppeal = true},
      {.title = Say("ブロックを10個塗る", "Paint 10 blocks"),
       .detail = Say("10ブロック", "10 blocks"),
       .count = "100%",
       .rate = 1,
       .reward = Progress::Reward{5, true}}};
  Ref<screens::ProgressPage> page;
  ShowPage(Say("実績", "Goals"), true, [&](Object& room) {
    page = screens::AddProgressPage(
        room, tables,
        {.tabTextIds = {"ACHIEVEMENT_TAB_0", "ACHIEVEMENT_TAB_1", "ACHIEVEMENT_TAB_2", "ACHIEVEMENT_TAB_3",
                        "ACHIEVEMENT_TAB_4", "ACHIEVEMENT_TAB_5"},
         .emptyTextId = "ACHIEVEMENT_EMPTY",
         .placement = ""});
  });
  page->SetBadge(1, 3);
  page->m_TextButton->SetText(Say("まとめて受け取る", "Collect all"));
  page->Show(static_cast<int>(rows.size()),
             [rows](screens::ProgressRow& row, int index) { row.Setup(rows[index], [] {}); });
}

void FillRally(Object& view) {
  Object& head = *view.Find("SafeArea/Room/Head");
  head.Find("TextDescription")->Get<Text>()->SetText(Say("公園を三つめぐろう。", "Visit three parks."));
  head.Find("TextRate")->Get<Text>()->SetText("1/3");
  head.GetInChildren<Slider>()->SetNormalized(1 / 3.f);
  head.Find("Postmark")->SetActive(false);
  view.Find("SafeArea/Room/ButtonSort")
      ->GetInChildren<Text>()
      ->SetText(Say("並べ替え：おすすめ順", "Sort: recommended"));
  view.GetInChildren<ui::ListView>()->Show<screens::StampRallySpotItem>(3, [](auto& item, int index) {
    item.m_TextTitle->SetText(Say("竹ノ塚公園", "Takenotsuka Park"));
    ui::theme::StackWords(*item.m_TextTitle, *item.m_TextInfo);
    item.m_CheckInFrame->SetActive(index == 0);
    item.m_Open->SetActive(index != 0);
  });
}

}  // namespace

std::vector<Exhibit> ScreensInUse(state::Game& game) {
  return {{"SpotDetail open", [&game] { ShowSpot(game.work, false); }},
          {"SpotDetail checked in", [&game] { ShowSpot(game.work, true); }},
          ViewOf(screens::StampRallySpots::kName, "StampRallySpots in use", FillRally),
          {"Achievement and rallies", [&game] { ShowProgress(game.tables); }}};
}

}  // namespace devtools
