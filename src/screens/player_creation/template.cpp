#include "engine/canvas/event_system.h"
#include "screens/destinations/start.h"
#include "screens/kit/screen_template.h"
#include "screens/kit/sheet.h"
#include "screens/player_creation/player_creation_screen.h"
#include "state/game/game.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kSheet = 452;  // height of the sheet with the choices
constexpr CloseUpPose kPose{.height = -1.6f, .angle = {8, 10}, .distance = 18};

// Adds the area above the sheet, in which drags turn the camera around the character.
void AddStageArea(PlayerCreationScreen& screen, Object& room) {
  Object& area = Object::Create("Stage", &room);
  RectOf(area).Fill(0, kSheet, 0, 0);
  area.Add<GraphicCast>();
  area.Add<PointerTrigger>().Add(PointerTrigger::Drag, [&screen](const PointerEvent& drag) {
    screen.m_Camera->OnDragToPivotRotation(drag);
  });
}

void AddChoices(PlayerCreationScreen& screen, Object& room) {
  Object& sheet = AddSheet(room, 0, kSheet);
  screen.m_Selector = AddStepIndicator(sheet, 3);
  Text& words = theme::AddText(sheet, "TextDescription", "");
  words.rect().Place({.5f, 1}, {0, -86}, {500, 36});
  screen.m_LocalizeDescription = words.object().Add<ui::Localize>();

  screen.m_Picker = ui::AddSkinPicker(sheet);
  screen.m_Picker->m_KeepsColour = false;  // another character begins with its own colour
  RectOf(screen.m_Picker->object())
      .Place({.5f, 1}, {0, -108 - ui::kSkinListHeight / 2}, {theme::kColumnWidth, ui::kSkinListHeight});
  InputField& name = theme::AddNameField(sheet, "InputFieldName");
  RectOf(name.object()).Place({.5f, 1}, {0, -190}, {440, 72});
  name.onReturn.AddFixed([&screen] { screen.OnClickDecide(); });
  screen.m_InputFieldName = name;

  const auto decide = theme::AddButton(sheet, "ButtonDecide", "", theme::ButtonStyle::Primary);
  decide.rect.Place({.5f, 0}, {0, kButtonRow}, {360, theme::kButtonHeight});
  decide.button.onClick.AddFixed([&screen] { screen.OnClickDecide(); });
  decide.button.object().Add<ui::ButtonClickSound>();
  screen.m_DecideButton = decide.button;
  screen.m_TextDecide = decide.label;
  Button& back = theme::AddIconButton(sheet, "ButtonBack", theme::Icon::Back, 64);
  RectOf(back.object()).Place({.5f, 0}, {-190, kButtonRow}, glm::vec2(64));
  back.onClick.AddFixed([&screen] { screen.OnClickBack(); });
  back.object().Add<ui::ButtonClickSound>(ui::SoundSetting::Type::Cancel);
  screen.m_BackButton = back;
}

}  // namespace

void AddPlayerCreationScreen(state::Game& game, const field::Map& map) {
  AddScreen<PlayerCreationScreen>(game, map,
                                  {.name = PlayerCreation::kName,
                                   .group = app::FadeGroup::First,
                                   .leftAs = app::FadeGroup::Map,
                                   .followsPlayer = false},
                                  {.paper = false}, [](PlayerCreationScreen& screen, Object& room) {
                                    AddStageArea(screen, room);
                                    AddChoices(screen, room);
                                    CloseUpCamera& camera = AddCloseUpCamera(
                                        Object::Create("Camera", &screen.object()), screen.map, kPose);
                                    camera.m_FromField = false;
                                    camera.m_PitchLimits.min = 7;  // lower, it would be under the ground
                                    screen.m_Camera = camera;
                                  });
}

}  // namespace screens
