#include "screens/costumes/skin_selection_screen.h"

#include "save/player_save.h"
#include "save/settings.h"
#include "screens/destinations/player.h"
#include "screens/kit/screen_template.h"
#include "screens/kit/sheet.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/skins.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/theme/parts.h"

namespace screens {

using state::SkinWork;
using ui::ClientText;

bool SkinSelectionScreen::IsReady() {
  defaultSkin_ = game.work.playerWork()->skinWork;
  if (defaultSkin_ == nullptr) Back();
  return defaultSkin_ != nullptr;
}

void SkinSelectionScreen::SetUp() {
  ui::SkinPicker::Skins all;
  for (const auto& [id, skin] : game.work.skins().all()) all.push_back(skin);
  m_Picker->Setup(std::move(all), [](const SkinWork& skin) { return skin.bodyGroupId != 0; }, defaultSkin_);
  m_Picker->onSelect = [this] {
    m_Stage->Dress(*m_Picker->selected());
    PlayFieldMusic(m_Picker->selected()->fieldBgmId);
  };
  ShowMode(Mode::BodySelector);
}

void SkinSelectionScreen::OnDestroy() {
  PlayFieldMusic();
  Screen::OnDestroy();
}

void SkinSelectionScreen::ShowMode(Mode mode) {
  mode_ = mode;
  const bool isBody = mode == Mode::BodySelector;
  m_Selector->SetProgress(isBody ? 0 : 1);
  m_LocalizeDescription->SetId(isBody ? "PLAYER_SKIN_SELECT_CHARA" : "PLAYER_SKIN_SELECT_COLOR");
  m_LocalizeDecide->SetId(isBody ? "SYSTEM_BUTTON_NEXT" : "PLAYER_SKIN_WEAR");
  if (isBody) return m_Picker->ShowBodies();
  m_Picker->ShowColours();
}

// ---- Deciding

void SkinSelectionScreen::OnClickBack() {
  if (m_View->isHeld()) return;
  if (mode_ == Mode::ColorSelector) return ShowMode(Mode::BodySelector);
  Back();
}

void SkinSelectionScreen::OnClickDecide() {
  if (mode_ == Mode::BodySelector) return ShowMode(Mode::ColorSelector);
  ChangeSkin();
}

void SkinSelectionScreen::ChangeSkin() {
  const SkinWork& skin = *m_Picker->selected();
  const auto keepMusic = [&settings = game.save.settings, soundId = skin.fieldBgmId] {
    settings.fieldBGMSoundId = soundId;
    settings.Save();
  };
  if (skin == *defaultSkin_) {
    keepMusic();
    return Back();
  }
  const auto request = Request();
  game.work.ChangePlayer({}, skin.skinId, request.Answer(keepMusic, [this] { Back(); }),
                         request.Refusal([this] { OnRefused(); }));
}

// Puts the old costume on again.
void SkinSelectionScreen::OnRefused() {
  m_Picker->Select(*defaultSkin_);
  ShowMode(Mode::ColorSelector);
  ui::MessageBox::Show(ClientText("PLAYER_SKIN_REFUSED"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                       ui::MessageBox::kWarning);
}

// ---- The template

namespace {

using namespace engine;
namespace theme = ui::theme;

constexpr float kSheetShare = .55f;
constexpr CloseUpPose kPose{.height = -.7f, .angle = {6, 0}, .distance = 35};

void Fill(SkinSelectionScreen& screen, Object& room) {
  screen.m_Stage = AddFigureStage(screen, kPose);
  screen.m_Stage->m_Camera->m_PitchLimits.min = 2;  // lower, it would be under the ground
  AddFigureTouch(room, *screen.m_Stage);
  Object& sheet = AddSheet(room, kSheetShare);
  sheet.Add<GraphicCast>();  // drags here don't turn the character
  screen.m_Selector = AddStepIndicator(sheet, 2);
  Text& description = theme::AddText(sheet, "Description", "");
  description.rect().Place({.5f, 1}, {0, -88}, {kSheetPartWidth, 36});
  screen.m_LocalizeDescription = description.object().Add<ui::Localize>();
  screen.m_Picker = ui::AddSkinPicker(sheet);
  RectOf(screen.m_Picker->object())
      .Place({.5f, 0}, {0, 98 + ui::kSkinListHeight / 2}, {theme::kColumnWidth, ui::kSkinListHeight});
  const auto decide = theme::AddButton(sheet, "ButtonDecide", "", theme::ButtonStyle::Primary);
  decide.rect.Place({.5f, 0}, {0, 52}, {kSheetPartWidth, theme::kButtonHeight});
  decide.button.onClick.AddFixed([&screen] { screen.OnClickDecide(); });
  decide.button.object().Add<ui::ButtonClickSound>();
  screen.m_LocalizeDecide = decide.label.object().Add<ui::Localize>();
}

}  // namespace

void AddSkinSelectionScreen(state::Game& game, const field::Map& map) {
  AddScreen<SkinSelectionScreen>(
      game, map,
      {.name = SkinSelection::kName,
       .connect = [&game](auto onSuccess, auto) { game.work.skins().Fetch(std::move(onSuccess)); }},
      {.titleId = "PLAYER_SKIN_TITLE", .paper = false}, Fill);
}

}  // namespace screens
