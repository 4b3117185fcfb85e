#include "devtools/gallery/exhibits.h"
#include "engine/canvas/input_field.h"
#include "masterdata/tables/system.h"
#include "screens/destinations/player.h"
#include "screens/destinations/start.h"
#include "screens/kit/step_indicator.h"
#include "screens/player_creation/player_creation_screen.h"
#include "screens/status/appeal_edit_window.h"
#include "screens/status/status_page.h"
#include "state/game/game.h"
#include "state/game/session/profile.h"
#include "state/game/session/skins.h"
#include "ui/items/skin_picker.h"
#include "ui/text/localize.h"

namespace devtools {

using namespace engine;

namespace {

void FillStatus(state::GameWork& work, Object& view) {
  FillPlayer(work, kExperienced);
  work.profile() = {.maxBlockArea = 12414,
                    .totalBlockArea = 1234567,
                    .totalMoveDistance = 1234567,
                    .appeals = {1, 5, 7, 11, 3}};
  RunEfficacies(work);
  view.GetInChildren<screens::StatusPage>()->Setup();
}

Object& OnSheet(Object& view, const char* name) {
  return *view.Find(std::string("SafeArea/Room/Sheet/Column/") + name);
}
void Label(Object& view, const char* label, const char* textId) {
  OnSheet(view, label).GetOrAdd<ui::Localize>().SetId(textId);
}

// The last step of the player creation: the name.
void FillNaming(Object& view) {
  using namespace screens;
  view.GetInChildren<screens::StepIndicator>()->SetProgress(2);
  view.GetInChildren<InputField>()->SetSilently("sakura");
  RectOf(OnSheet(view, "ButtonDecide")).SetAnchoredPosition(glm::vec2(kDecideBesideBack, kButtonRow));
  Label(view, "TextDescription", "PLAYER_MAKE_SELECT_NAME");
  Label(view, "ButtonDecide/Text", "PLAYER_MAKE_DONE");
}

void FillCostumes(const state::GameWork& work, Object& view, int step) {
  auto& picker = *view.GetInChildren<ui::SkinPicker>();
  ui::SkinPicker::Skins all;
  for (const auto& [id, skin] : work.skins().all()) all.push_back(skin);
  picker.Setup(std::move(all), [](const auto& skin) { return skin.bodyGroupId != 0; });
  if (step == 0) {
    picker.ShowBodies();
  } else {
    picker.ShowColours();
  }
  view.GetInChildren<screens::StepIndicator>()->SetProgress(step);
  Label(view, "Description", step == 0 ? "PLAYER_SKIN_SELECT_CHARA" : "PLAYER_SKIN_SELECT_COLOR");
  Label(view, "ButtonDecide/Text", step == 0 ? "SYSTEM_BUTTON_NEXT" : "PLAYER_SKIN_WEAR");
}

void ShowAppeals(const masterdata::Database& tables) {
  std::vector<std::int32_t> all;
  for (const auto& appeal : tables.GetAppealData()) all.push_back(appeal->id);
  screens::AppealEditWindow::Show({tables, all, {5, 2, 4}, 5}, nullptr);
}

}  // namespace

std::vector<Exhibit> StatusAndCostumes(state::Game& game) {
  return {ViewOf(screens::PlayerStatus::kName, "PlayerStatus in use",
                 [&game](Object& view) { FillStatus(game.work, view); }),
          ViewOf(screens::SkinSelection::kName, "SkinSelection bodies",
                 [&game](Object& view) { FillCostumes(game.work, view, 0); }),
          ViewOf(screens::SkinSelection::kName, "SkinSelection colours",
                 [&game](Object& view) { FillCostumes(game.work, view, 1); }),
          ViewOf(screens::PlayerCreation::kName, "PlayerCreation name", FillNaming),
          {"AppealEditWindow in use", [&game] { ShowAppeals(game.tables); }}};
}

}  // namespace devtools
