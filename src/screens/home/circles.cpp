#include "screens/home/circles.h"

#include "app/sound/sound_manager.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "field/entities/character_object_manager.h"
#include "framework/location/gps_manager.h"
#include "state/game/game_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/home_state.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/roots/back_key.h"

namespace screens {

using field::CameraController;
using field::CityBlockManager;
using framework::GPSManager;
using framework::WhileAlive;
using ui::BackKey;
using ui::ClientText;
using ui::SoundSetting;
using ui::UseWalkStoneDialog;

namespace {

// Without a position there is nothing around the player.
bool HasPosition() { return GPSManager::instance()->isPermissionGranted(); }

}  // namespace

// ---- Everything at once

void Circles::OnClickRangePaint(bool isReady) {
  if (!HasPosition()) return;
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  const UseType type = isReady ? UseType::Wow : UseType::WalkStone;
  UseWalkStoneDialog::Show(
      {.mode = UseWalkStoneDialog::Mode::RangePaint,
       .requiredWalkStone = isReady ? 0 : m_Game.work.constants().rangePaintWalkStone,
       .onClickUse =
           WhileAlive(*this, [this, type, busy = m_Screen->Hold()] { Run(UseRangePaint(type, busy)); }),
       .onClickBuy = WhileAlive(*m_Screen, [this] { m_Screen->ShowShop(); })});
}

engine::Steps Circles::UseRangePaint(UseType type, Busy busy) {
  constexpr int kMostSeconds = 5;  // for the map to come to rest
  co_await engine::Seconds{.1f};
  if (!CameraController::instance()->target().isLookAtMode()) {
    m_Screen->TakeCameraToPlayer();
    co_await engine::Seconds{1};
  }
  const state::GameWork& work = m_Game.work;
  const float radius = work.circle().radius() * float(work.constants().rangePaintRate);
  auto& visits = CityBlockManager::instance()->visits();
  std::optional<field::CityBlockVisits::Ids> found;
  for (int second = 0; second < kMostSeconds; ++second) {
    const auto* character = field::PlayerFigure();
    if (character != nullptr) found = visits.CheckRangePaint(character->position(), radius);
    if (found) break;
    co_await engine::Seconds{1};
  }
  auto* character = field::PlayerFigure();
  if (character == nullptr) co_return;
  if (found && found->empty()) {  // it would cost something and bring nothing
    ui::RangePaintCautionDialog::Show(ui::RangePaintCautionDialog::Mode::NoVisit, [busy] {});
    co_return;
  }
  app::SoundManager::instance().Play("SE_MAGIC_LIGHT_CHARGE_3");
  SoundSetting::PlaySound(SoundSetting::Type::ZoomIn);
  character->playerCircle().SetPlayerRangePaintCircle(radius);
  visits.UseRangePaint(radius, type,
                       WhileAlive(*this, [this, busy, lock = BackKey::Hold()](float, const Result& result) {
                         OnRangePainted(result, busy);
                       }));
}

void Circles::OnRangePainted(const Result& result, const Busy& busy) {
  SoundSetting::PlaySound(SoundSetting::Type::ZoomOut);
  if (auto* character = field::PlayerFigure()) character->playerCircle().EndPlayerRangePaintCircle();
  m_Screen->m_Home->SetRangePaint();
  m_Game.work.GetPlayerPackage(nullptr);  // with what the painted blocks have brought
  if (!result) return;
  if (auto* log = ui::AcquisitionLogManager::instance(); log != nullptr && result->usedWalkStone > 0)
    log->AddMinusWalkStone(-result->usedWalkStone);
  // It had become free in the meantime.
  if (result->requested == UseType::WalkStone && result->actual == UseType::Wow)
    ui::RangePaintCautionDialog::Show(ui::RangePaintCautionDialog::Mode::UseGauge, [busy] {});
}

// ---- A wider circle

void Circles::OnClickCircleExpansion() {
  if (!HasPosition()) return;
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  UseWalkStoneDialog::Show(
      {.mode = UseWalkStoneDialog::Mode::CircleExpansion,
       .requiredWalkStone = m_Game.work.constants().circleExpansionWalkStone,
       .onClickUse =
           [&work = m_Game.work, busy = m_Screen->Hold(), home = engine::Ref<HomeView>(*m_Screen->m_Home)] {
             work.BuyItem(
                 "circle_expansion", 1,
                 [busy, lock = BackKey::Hold(), home] {
                   if (home) home->SetEfficacies();
                 },
                 [busy](auto) {
                   ui::MessageBox::Show(
                       ClientText("ERROR_CIRCLE_EXPANSION_FAILED"),
                       ClientText("ERROR_CIRCLE_EXPANSION_FAILED_TITLE"), [busy] {},
                       ui::MessageBox::WARNING_PARAMETER);
                 });
           },
       .onClickBuy = WhileAlive(*m_Screen, [this] { m_Screen->ShowShop(); })});
}

// ---- Switches

void Circles::OnClickFlag() {
  bool& stored = m_Game.save.settings.visibleFlag;
  stored = !stored;
  m_Game.save.settings.Save();
  m_Screen->m_Home->SetEfficacies();
}

void Circles::OnClickBackground() {
  bool& stored = m_Game.save.settings.visibleBackground;
  stored = !stored;
  m_Game.save.settings.Save();
  m_Screen->m_Home->SetEfficacies();
}

}  // namespace screens
