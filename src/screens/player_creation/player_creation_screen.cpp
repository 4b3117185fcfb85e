#include "screens/player_creation/player_creation_screen.h"

#include "app/boot/app_manager.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/selectable.h"
#include "engine/scene/maths.h"
#include "engine/services/services.h"
#include "engine/unicode/utf8.h"
#include "field/blocks/city_block_builder.h"
#include "field/effects/effect_manager.h"
#include "field/environment/environment.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "masterdata/tables/players.h"
#include "network/services/players.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/destinations/start.h"
#include "state/game/game.h"
#include "tiles/constants.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/text/text_tag.h"

namespace screens {

using engine::Object;
using field::CharacterObjectManager;
using field::Environment;
using field::MainCamera;
using state::SkinWork;
using ui::ClientText;

namespace {

// Adds a park of painted blocks, with flowers and lanterns below cherry trees. It leaves space for the
// figure, the camera, and the view of the mountain.
void AddPark(Object& parent, const field::Map& map, const masterdata::Database& tables) {
  constexpr float kRoom = 20, kViewFrom = 70, kViewTo = 220;
  auto room = std::make_shared<std::vector<glm::vec3>>(
      std::vector<glm::vec3>{{0, 0, 0}, {kRoom, 0, 0}, {-kRoom, 0, 0}, {0, 0, kRoom}, {0, 0, -kRoom}});
  for (float away = kViewFrom; away < kViewTo; away += kRoom) room->push_back({0, 0, away});
  constexpr struct {
    const char* id;  // determines where the props stand
    int ground, props;
    float reach;
  } kBlocks[] = {{"park1689", 1, 16, .3f}, {"park131", 0, 3, .12f}, {"park104", 0, 5, .15f}};
  for (const auto& kind : kBlocks) {
    const float reach = kind.reach;
    const tiles::TilePolygon square{.vertices = {{-reach, -reach, 0, 0},
                                                 {-reach, reach, 0, 0},
                                                 {reach, reach, 0, 0},
                                                 {reach, -reach, 0, 0},
                                                 {-reach, -reach, 0, 0}},
                                    .segments = {5},
                                    .indices = {0, 1, 2, 0, 2, 3},
                                    .min = {-reach, -reach},
                                    .max = {reach, reach}};
    Object& block = Object::Create("Park", &parent);
    block.SetLayer(field::kFigureLayer);
    block.Add<field::CityBlockBuilder>(map, tables)
        .Initialize(std::make_shared<tiles::TileBlock>(tiles::TileBlock{.polygons = {square}}), room,
                    tiles::Constants::GameBaseSize, {}, [kind](field::CityBlockBuilder& built) {
                      built.SetGroundParameters(kind.ground, {}, false);
                      built.SetPropParameters(kind.props, kind.id, false, true);
                    });
  }
}

}  // namespace

// Prepares the map so that the camera sees nothing but the stage.
void PlayerCreationScreen::OnCreate() {
  Screen::OnCreate();
  AddPark(object(), map, game.tables);
  const field::EffectPlace air{.layer = field::kFigureLayer};
  map.effects->CreateEffect("Blossoms", object(), air);
  if (Environment::IsNightNow(game.save.settings)) map.effects->CreateEffect("NightAir", object(), air);
  map.mainCamera->SetMode(MainCamera::PlayerCreation, true);
  map.environment->SetEffectVisible(false);
}

void PlayerCreationScreen::OnDestroy() {
  if (map.characters) map.characters->DestroyAll();
  if (map.mainCamera) map.mainCamera->SetMode(MainCamera::PlayerCreation, false);
  if (map.environment) map.environment->SetEffectVisible(true);
  Screen::OnDestroy();
}

void PlayerCreationScreen::SetUp() {
  ui::SkinPicker::Skins all;
  for (const masterdata::Skin& row : game.tables.skinDictionary())
    all.push_back(std::make_shared<SkinWork>(row, false));
  m_Picker->Setup(std::move(all), [](const SkinWork& skin) { return skin.isInitial; });
  m_Picker->onSelect = [this] { ShowFigure(); };
}

void PlayerCreationScreen::Open() {
  Screen::Open();
  map.characters->SetDisplayMode(field::DisplayMode::Display3D);
  ShowFigure();
  SetMode(Mode::BodySelector);
}

void PlayerCreationScreen::ShowFigure() {
  const SkinWork& skin = *m_Picker->selected();
  auto& figure = map.characters->Activate("new player", skin.prefabId, glm::vec3(0));
  figure.SetPositionAndRotation(glm::vec3(0), engine::FromEuler({0, 180, 0}));  // facing the sun
  figure.SetViewAppeal(0);
  figure.object().SetLayerRecursively(field::kFigureLayer);
  m_Camera->SetPivotRotationPositionThreshold(&figure.overhead());
  PlayFieldMusic(skin.fieldBgmId);
}

// ---- Steps

std::string& PlayerCreationScreen::playerName() const { return game.save.account.newPlayerName; }

void PlayerCreationScreen::SetMode(Mode mode) {
  constexpr const char* kWords[] = {"PLAYER_MAKE_SELECT_CHARA", "PLAYER_MAKE_SELECT_COLOR",
                                    "PLAYER_MAKE_SELECT_NAME"};
  mode_ = mode;
  m_Selector->SetProgress(static_cast<int>(mode));
  m_LocalizeDescription->SetId(kWords[static_cast<int>(mode)]);
  if (mode == Mode::BodySelector) {
    m_Picker->ShowBodies();
  } else if (mode == Mode::ColorSelector) {
    m_Picker->ShowColours();
  } else {
    m_Picker->Hide();
  }
  const bool hasBack = mode != Mode::BodySelector;
  m_BackButton->object().SetActive(hasBack);
  engine::RectOf(m_DecideButton->object())
      .SetAnchoredPosition(glm::vec2(hasBack ? kDecideBesideBack : 0, kButtonRow));
  m_TextDecide->SetText(ClientText(mode == Mode::NameEditor ? "PLAYER_MAKE_DONE" : "SYSTEM_BUTTON_NEXT"));
  m_InputFieldName->object().SetActive(mode == Mode::NameEditor);
  if (mode != Mode::NameEditor) return;
  m_InputFieldName->Set(playerName().empty() ? m_Picker->selected()->name : playerName());
  m_InputFieldName->Focus();
  // Selects the suggested name, so that typing replaces it.
  if (playerName().empty()) m_InputFieldName->SelectText(0, m_InputFieldName->caret());
}

void PlayerCreationScreen::OnClickDecide() {
  if (m_View->isHeld()) return;
  if (mode_ != Mode::NameEditor)
    return SetMode(mode_ == Mode::BodySelector ? Mode::ColorSelector : Mode::NameEditor);
  playerName() = engine::Trim(m_InputFieldName->text());
  const auto write = framework::WhileAlive(*this, [this] { m_InputFieldName->Focus(); });
  if (playerName().empty()) {
    return ui::MessageBox::Show(ClientText("PLAYER_MAKE_NO_NAME"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                                write);
  }
  ui::MessageBox::ShowYesNo(
      ui::TextTag::ReplaceValue(ClientText("PLAYER_MAKE_CONFIRM"), ui::TextTag::Literal(playerName())),
      ClientText("PLAYER_MAKE_CONFIRM_TITLE"), framework::WhileAlive(*this, [this] { CreatePlayer(); }),
      write, ui::MessageBox::kWarning);
}

void PlayerCreationScreen::OnClickBack() {
  if (m_View->isHeld()) return;
  if (mode_ == Mode::BodySelector) return MoveOn(Title());
  if (mode_ == Mode::NameEditor) {
    playerName() = m_InputFieldName->text();
    if (playerName() == m_Picker->selected()->name) playerName().clear();  // it was only the suggested name
  }
  SetMode(mode_ == Mode::NameEditor ? Mode::ColorSelector : Mode::BodySelector);
}

// ---- The player

void PlayerCreationScreen::CreatePlayer() {
  // If the player stops waiting, the game restarts, and may find that the server has created the player.
  const auto request = Request({.onLeft = [] { app::AppManager::instance()->HotReset(); }});
  game.work.CreatePlayer(
      playerName(), m_Picker->selected()->skinId, "",
      request.Answer(
          [&save = game.save, music = m_Picker->selected()->fieldBgmId](const std::string& playerId) {
            engine::Services::Current().analytics->SetUserId(playerId);
            save.account.initialized = true;
            save.settings.fieldBGMSoundId = music;
            save.settings.Save();
          },
          [this](const std::string&) { MoveOn(Prologue()); }),
      request.Refusal([this](auto error) { OnFailure(error); }));
}

// Shows why no player was created. Usually the server refuses the name. If only the answer was lost, the
// player exists, and a restart finds it.
void PlayerCreationScreen::OnFailure(CreateError error) {
  if (error == CreateError::AnotherPlayerAlreadyCreated) {
    return ui::MessageBox::Show(ClientText("ERROR_ANOTHER_PLAYER_ALREAD_CREATED"),
                                ClientText("SYSTEM_DIALOG_INFORMATION"),
                                [] { app::AppManager::instance()->HotReset(); });
  }
  ui::MessageBox::Show(ClientText("ERROR_1021"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                       framework::WhileAlive(*this, [this] {
                         playerName().clear();
                         SetMode(Mode::NameEditor);
                       }));
}

}  // namespace screens
