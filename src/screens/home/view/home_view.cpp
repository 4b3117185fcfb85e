#include "screens/home/view/home_view.h"

#include "field/world/world_ground.h"
#include "framework/objects/call.h"
#include "masterdata/tables/efficacies.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "save/settings.h"
#include "state/game/efficacies/running_efficacy.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/home_state.h"
#include "state/game/session/range_paint.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/theme/screen_parts.h"

namespace screens {

using state::GameWork;

void HomeView::SetUp(Events events) {
  events_ = std::move(events);
  const int rank = game.work.playerWork()->rank();
  m_Status->Initialize(*game.work.playerWork(), game.save.progress.celebratedRank().value_or(rank));
  m_WalkingPoints->onClickWalkingPointCharge = [this] { Raise(&Events::onClickWalkingPointCharge); };
  m_WalkingPoints->onClickRemoteModeBegin = [this] { Raise(&Events::onClickRemoteModeBegin); };
  m_WalkingPoints->onClickRemoteModeEnd = [this] { Raise(&Events::onClickNormalModeReturn); };
  // The menu works even while controls fade in, so that a tap right after the start isn't ignored. A second
  // tap does no harm, because the screen can be left only once.
  m_MainMenu->onClickScreen = [this](const std::string& screen) {
    RaiseAtOnce(&Events::onClickScreen, screen);
  };
  m_MainMenu->onClickSwitch = [this] { OnClickRootMenu(); };
  SetWalkingPoints(false);
  SetRangePaint();
  SetEfficacies();
  RestoreMenuItems();
}

// ---- What is there

void HomeView::Open(FieldMode mode, bool isRootMenuOpen) {
  m_MainMenu->SetOpen(isRootMenuOpen, false);
  isOpen_ = true;
  SetFieldMode(mode);
  m_Groups->Skip();
}

void HomeView::SetFieldMode(FieldMode mode) {
  fieldMode_ = mode;
  if (mode != FieldMode::Note) m_NoteMenu->m_PutTargetBase->SetActive(false);
  m_WalkingPoints->SetRemoteMode(mode == FieldMode::Remote, tutorialLock_);
  ShowGroups();
}

void HomeView::ShowGroups() {
  zoomLevelDisplay_ = isZoomedIn_;
  m_Groups->Show(MenuSetOfMode(fieldMode_, m_MainMenu->isOpened(), zoomLevelDisplay_));
}

void HomeView::RestoreMenuItems() {
  m_MainMenu->UpdateItems();
  const state::PlayerWork& player = *game.work.playerWork();
  for (const Feature& feature : m_Features) feature.button->SetActive(feature.isOpen(player));
  if (isOpen_) m_Groups->Restore();
}

void HomeView::OnClickRootMenu() {
  if (isInputLocked()) return;
  const bool isOpen = !m_MainMenu->isOpened();
  m_MainMenu->SetOpen(isOpen, true);
  ShowGroups();
  events_.onRootMenuChanged(isOpen);
}

void HomeView::SetTutorialLock(bool locked) {
  tutorialLock_ = locked;
  m_Groups->SetUsable(m_FeatureGroups | MenuSetOf(MenuGroup::PresentBox), !locked);
  m_MainMenu->m_Bar->Get<engine::CanvasGroup>()->SetInteractable(!locked);
  m_WalkingPoints->SetRemoteMode(fieldMode_ == FieldMode::Remote, locked);
}

// ---- Counters

void HomeView::SetWalkingPoints(bool animate) {
  const state::WalkingPoints& points = game.work.walkingPoints();
  m_WalkingPoints->Setup(static_cast<std::int32_t>(points.current()), static_cast<std::int32_t>(points.max()),
                         static_cast<std::int32_t>(points.GetMaxRemainTime()), animate);
}

void HomeView::SetRangePaint() {
  const GameWork& work = game.work;
  m_RangePaint->Set(work.rangePaint().readyAt(), work.constants().rangePaintRecoverTime);
}

void HomeView::SetEfficacies() {
  GameWork& work = game.work;
  const auto run = [&](Countdown& countdown, masterdata::EfficacyKind kind) {
    const auto* efficacy = work.efficacies().Find(kind);
    if (efficacy != nullptr) return countdown.Set(state::EndOf(*efficacy), efficacy->expire);
    countdown.Set(0, 0);
  };
  run(*m_CircleExpansion, masterdata::EfficacyKind::CircleRangeUp);
  run(*m_AutoPaint, masterdata::EfficacyKind::AutoPaint);

  const auto& save = game.save.settings;
  const bool isUsable = work.playerWork()->convenientFunctionEnabled();
  work.home().showsMarks = isUsable && save.visibleFlag;
  work.home().isOnInBackground = !isUsable || save.visibleBackground;  // on until the rank unlocks the switch
  m_FlagOn->object().SetActive(save.visibleFlag);
  m_BackgroundOn->object().SetActive(save.visibleBackground);
}

void HomeView::SetRankup(int oldRank, int newRank, std::function<void()> onFinish,
                         std::function<void()> onRankupCircle) {
  ui::RankUpDialog::Show(oldRank, newRank,
                         framework::WhileAlive(*m_Status, [this](int rank) { m_Status->SetLimitRank(rank); }),
                         std::move(onFinish), std::move(onRankupCircle));
}

void HomeView::OnUpdate() {
  constexpr float kCalm = 3;  // speed of the pulse, which lasts a third of a second
  const GameWork& work = game.work;
  if (!isOpen_ || work.playerWork() == nullptr) return;
  if (fieldMode_ == FieldMode::Normal && isZoomedIn_ != zoomLevelDisplay_ && !IsMoving()) ShowGroups();
  m_RemotePrices->object().SetActive(fieldMode_ == FieldMode::Remote && isZoomedIn_);
  ui::theme::SetBadge(*m_PresentBoxBadge, work.badges().presentBox());
  m_TextWalkStone->RunTo(work.wallet().walkStone());
  m_AutoPaint->object().SetActive(m_AutoPaint->isRunning());
  gainPulse_ = std::max(0.f, gainPulse_ - kCalm * engine::Engine::Current().clock().delta);
  m_Status->object().SetLocalScale(glm::vec3(1 + .12f * gainPulse_ * gainPulse_));
}

// ---- The map

void HomeView::SetStampRallySpots(bool isSingleSpot) {
  m_FooterText->SetText(
      ui::ClientText(isSingleSpot ? "SYSTEM_MODE_STAMP_RALLY_SPOT" : "SYSTEM_MODE_STAMP_RALLY"));
}

std::optional<glm::vec3> HomeView::GetVerticalPutTargetPosition() const {
  return field::WorldGround::GetWorldPosition(glm::vec2(m_NoteMenu->m_PutTargetBase->position()));
}

}  // namespace screens
