#include "engine/canvas/event_system.h"
#include "screens/kit/screen_template.h"
#include "screens/player_creation/player_creation_screen.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace App::Sequence::PlayerCreation {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

constexpr float kSheet = 452;  // what the choices take of the screen, from below
constexpr CloseUpPose kPose{.height = -1.6f, .angle = {8, 20}, .distance = 18};

// The part of the screen where the figure stands can be dragged.
void AddStageArea(PlayerCreationScreen& screen, Object& room) {
  Object& area = Object::Create("Stage", &room);
  RectOf(area).Fill(0, kSheet, 0, 0);
  area.Add<GraphicCast>();
  area.Add<PointerTrigger>().Add(PointerTrigger::Drag, [&screen](const PointerEvent& drag) {
    screen.m_Camera->OnDragToPivotRotation(drag);
  });
}

void AddSheet(PlayerCreationScreen& screen, Object& room) {
  Object& sheet = Theme::AddCard(room, "Sheet", {}).object();
  RectOf(sheet).SetAnchors({0, 0}, {1, 0});
  RectOf(sheet).SetPivot({.5f, 0});
  RectOf(sheet).SetSizeDelta({0, kSheet});
  RectOf(sheet).SetAnchoredPosition(glm::vec2(0));
  screen.m_Selector = AddStepIndicator(sheet, 3);
  Text& words = Theme::AddText(sheet, "TextDescription", "");
  words.rect().Place({.5f, 1}, {0, -86}, {500, 36});
  screen.m_LocalizeDescription = words.object().Add<UI::Localize>();

  const auto addList = [&](UI::SkinFace face) -> UI::SkinScrollList& {
    UI::SkinScrollList& list = UI::AddSkinScrollList(sheet, face);
    RectOf(list.object()).SetPivot({.5f, 1});
    RectOf(list.object()).SetAnchors({.5f, 1});
    RectOf(list.object()).SetAnchoredPosition(glm::vec2(0, -108));
    return list;
  };
  screen.m_ScrollListBody = addList(UI::SkinFace::Body);
  screen.m_ScrollListColor = addList(UI::SkinFace::Colour);
  InputField& name = Theme::AddInputField(sheet, "InputFieldName");
  name.characterLimit = 12;
  RectOf(name.object()).Place({.5f, 1}, {0, -190}, {440, 72});
  screen.m_InputFieldName = name;

  const auto decide = Theme::AddButton(sheet, "ButtonDecide", "", Theme::ButtonStyle::Primary);
  decide.rect.Place({.5f, 0}, {0, kButtonRow}, {360, 72});
  decide.button.onClick.AddFixed([&screen] { screen.OnClickDecide(); });
  decide.button.object().Add<UI::ButtonClickSound>();
  screen.m_DecideButton = decide.button;
  screen.m_TextDecide = decide.label;
  Button& back = Theme::AddIconButton(sheet, "ButtonBack", Theme::Icon::Back, 64);
  RectOf(back.object()).Place({.5f, 0}, {-190, kButtonRow}, glm::vec2(64));
  back.onClick.AddFixed([&screen] { screen.OnClickBack(); });
  screen.m_BackButton = back;
}

}  // namespace

void AddPlayerCreationScreen() {
  AddScreen<PlayerCreationScreen>({.name = "PlayerCreation", .followsPlayer = false}, {.paper = false},
                                  [](PlayerCreationScreen& screen, Object& room) {
                                    AddStageArea(screen, room);
                                    AddSheet(screen, room);
                                    CloseUpCamera& camera =
                                        AddCloseUpCamera(Object::Create("Camera", &screen.object()), kPose);
                                    camera.m_FromField = false;
                                    screen.m_Camera = camera;
                                  });
}

}  // namespace App::Sequence::PlayerCreation
