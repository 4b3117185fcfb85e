#include "screens/costumes/skin_selection_screen.h"

#include <algorithm>

#include "app/sound/sound_manager.h"
#include "field/environment/environment.h"
#include "save/user_data.h"
#include "screens/kit/screen_template.h"
#include "screens/kit/sheet.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/game/player_work.h"
#include "state/game/session/skins.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/theme/parts.h"

namespace App::Sequence::SkinSelection {

using Field::Environments::Environment;
using UI::ClientText;
using UI::SkinScrollList;
using Work::GameWork;
using Work::SkinWork;
using Work::UserData;

namespace {

// By their ids.
template <class Condition>
SkinScrollList::Skins FindSkins(Condition condition) {
  SkinScrollList::Skins found;
  for (const auto& [id, skin] : GameWork::instance()->skins().all()) {
    if (condition(*skin)) found.push_back(skin);
  }
  return found;
}

SkinScrollList::Skins Bodies() {
  auto bodies = FindSkins([](const SkinWork& skin) { return skin.bodyGroupId != 0; });
  std::ranges::stable_sort(bodies, {}, [](const auto& skin) { return skin->sortNum; });
  return bodies;
}

// Each costume has music of its own for the map.
void PlayMusic(const std::string& soundId) {
  if (const auto* environment = Environment::instance())
    SoundManager::instance().Play(environment->GetFieldBgmSoundId(soundId), false);
}

}  // namespace

bool SkinSelectionScreen::IsReady() {
  m_DefaultSkin = GameWork::instance()->playerWork()->skinWork;
  if (m_DefaultSkin == nullptr) Back();
  return m_DefaultSkin != nullptr;
}

void SkinSelectionScreen::SetUp() {
  m_SelectedSkin = m_DefaultSkin;
  m_ScrollListBody->onSkinEquipped = [this](const SkinWork& skin) {
    return skin.colorGroupId == m_SelectedSkin->colorGroupId;
  };
  m_ScrollListBody->onSkinSelected = [this](const SkinWork& skin) {
    return skin.colorGroupId != m_SelectedSkin->colorGroupId && Select(skin);
  };
  m_ScrollListColor->onSkinEquipped = [this](const SkinWork& skin) { return skin == *m_SelectedSkin; };
  m_ScrollListColor->onSkinSelected = [this](const SkinWork& skin) {
    return !(skin == *m_SelectedSkin) && Select(skin);
  };
  ShowMode(Mode::BodySelector);
}

void SkinSelectionScreen::OnDestroy() {
  PlayMusic(UserData::instance().fieldBGMSoundId);
  Screen::OnDestroy();
}

void SkinSelectionScreen::ShowMode(Mode mode) {
  m_Mode = mode;
  const bool isBody = mode == Mode::BodySelector;
  m_Selector->SetProgress(isBody ? 0 : 1);
  m_LocalizeDescription->SetId(isBody ? "PLAYER_SKIN_SELECT_CHARA" : "PLAYER_SKIN_SELECT_COLOR");
  m_LocalizeDecide->SetId(isBody ? "SYSTEM_BUTTON_NEXT" : "PLAYER_SKIN_WEAR");
  if (isBody) {
    m_ScrollListColor->Teardown();
    m_ScrollListBody->Setup(Bodies());
  } else {
    m_ScrollListBody->Teardown();
    m_ScrollListColor->Setup(FindSkins(
        [this](const SkinWork& skin) { return skin.colorGroupId == m_SelectedSkin->colorGroupId; }));
  }
}

bool SkinSelectionScreen::Select(const SkinWork& skin) {
  m_SelectedSkin = std::make_shared<SkinWork>(skin);
  m_Stage->Dress(skin);
  PlayMusic(skin.fieldBgmId);
  return true;
}

// ---- Deciding

void SkinSelectionScreen::OnClickBack() {
  if (m_View->isHeld()) return;
  m_Mode == Mode::ColorSelector ? ShowMode(Mode::BodySelector) : Back();
}

void SkinSelectionScreen::OnClickDecide() {
  m_Mode == Mode::BodySelector ? ShowMode(Mode::ColorSelector) : ChangeSkin();
}

void SkinSelectionScreen::ChangeSkin() {
  const auto keepMusic = [soundId = m_SelectedSkin->fieldBgmId] {
    UserData::instance().fieldBGMSoundId = soundId;
    UserData::instance().Save();
  };
  if (*m_SelectedSkin == *m_DefaultSkin) {
    keepMusic();
    return Back();
  }
  const auto request = Request();
  Work::GameWorkUpdater::ChangePlayer(GameWork::instance()->playerWork()->name(), m_SelectedSkin->skinId,
                                      request.Answer(keepMusic, [this] { Back(); }),
                                      request.Answer([this] { OnRefused(); }));
}

// In the old costume again.
void SkinSelectionScreen::OnRefused() {
  Select(*m_DefaultSkin);
  ShowMode(Mode::ColorSelector);
  UI::MessageBox::Show(ClientText("PLAYER_SKIN_REFUSED"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                       UI::MessageBox::WARNING_PARAMETER);
}

// ---- The template

namespace {

using namespace engine;
namespace Theme = UI::Theme;

constexpr float kSheetShare = .55f;
constexpr CloseUpPose kPose{.height = -1.5f, .angle = {6, 0}, .distance = 32};

void Fill(SkinSelectionScreen& screen, Object& room) {
  screen.m_Stage = AddFigureStage(screen.object(), kPose);
  AddFigureTouch(room, *screen.m_Stage);
  Object& sheet = AddSheet(room, kSheetShare);
  sheet.Add<GraphicCast>();  // drags here don't turn the figure
  screen.m_Selector = AddStepIndicator(sheet, 2);
  Text& description = Theme::AddText(sheet, "Description", "");
  description.rect().Place({.5f, 1}, {0, -88}, {kSheetPartWidth, 36});
  screen.m_LocalizeDescription = description.object().Add<UI::Localize>();
  const auto addList = [&](UI::SkinFace face) {
    UI::SkinScrollList& list = UI::AddSkinScrollList(sheet, face);
    RectOf(list.object())
        .Place({.5f, 0}, {0, 98 + UI::kSkinListHeight / 2}, {Theme::kColumnWidth, UI::kSkinListHeight});
    return Ref<SkinScrollList>(list);
  };
  screen.m_ScrollListBody = addList(UI::SkinFace::Body).get();
  screen.m_ScrollListColor = addList(UI::SkinFace::Colour).get();
  const auto decide = Theme::AddButton(sheet, "ButtonDecide", "", Theme::ButtonStyle::Primary);
  decide.rect.Place({.5f, 0}, {0, 52}, {kSheetPartWidth, Theme::kButtonHeight});
  decide.button.onClick.AddFixed([&screen] { screen.OnClickDecide(); });
  decide.button.object().Add<UI::ButtonClickSound>();
  screen.m_LocalizeDecide = decide.label.object().Add<UI::Localize>();
}

}  // namespace

void AddSkinSelectionScreen() {
  AddScreen<SkinSelectionScreen>(
      {.name = "SkinSelection",
       .connect = [](auto onSuccess, auto) { Work::GameWorkUpdater::GetSkins(std::move(onSuccess)); }},
      {.titleId = "PLAYER_SKIN_TITLE", .paper = false}, Fill);
}

}  // namespace App::Sequence::SkinSelection
