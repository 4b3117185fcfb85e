#include "screens/kit/screen_template.h"
#include "screens/spots/checkin_code_dialog.h"
#include "screens/spots/spot_detail_screen.h"
#include "state/game/game.h"

namespace screens {

namespace {

// Shows the spot above the sheet, in front of its street.
constexpr CloseUpPose kPose{.height = -12, .angle = {16, 0}, .distance = 97};
constexpr float kFieldOfView = 40;  // the same as on the map

void Fill(SpotDetailScreen& screen, engine::Object& room) {
  screen.m_Page = AddSpotPage(room, screen.game.work);
  screen.m_Page->m_ButtonCheckin->onClick.AddFixed([&screen] { screen.OnClickCheckin(); });
  screen.m_Camera = AddCloseUpCamera(engine::Object::Create("Camera", &screen.object()), screen.map, kPose);
  screen.m_Camera->m_FieldOfView = kFieldOfView;
}

}  // namespace

void AddSpotDetailScreen(state::Game& game, const field::Map& map) {
  AddCheckinCodeDialog();
  AddScreen<SpotDetailScreen>(
      game, map, {.name = SpotDetail::kName},
      {.titleId = "SPOT_TITLE", .help = app::HelpDesk::Placement::SpotDetail, .paper = false}, Fill);
}

}  // namespace screens
