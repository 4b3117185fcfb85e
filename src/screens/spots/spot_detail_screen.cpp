#include "screens/spots/spot_detail_screen.h"

#include <random>

#include "app/analytics/analytics.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/entities/works/spot_text.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/text/numbers.h"
#include "network/records/spots.h"
#include "network/services/downloads.h"
#include "screens/spots/checkin_code_dialog.h"
#include "screens/spots/spot_words.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/bag.h"
#include "state/game/session/spot_attributes.h"
#include "tiles/convert.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/dialogs/message_box.h"
#include "ui/logs/information_log_manager.h"
#include "ui/roots/back_key.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"
#include "ui/widgets/hooks.h"

namespace screens {

using namespace field;
using framework::WhileAlive;
using ui::ClientText;

namespace {

constexpr float kClearRadius = 45;     // metres around the spot in which everything else is hidden
constexpr float kCelebrationTime = 2;  // seconds

std::string ReasonOf(const std::string& errorCode) {
  return ClientText(errorCode == "1027"   ? "ERROR_SPOT_CHECKIN_DATE"
                    : errorCode == "1026" ? "ERROR_INVALID_SPOT"
                    : errorCode == "1303" ? "ERROR_SPOT_NOTFOUND"
                                          : "ERROR_SPOT_OTHER");
}

// Returns a handler that announces the rallies which a check-in has completed. Their prizes are already in
// the bag.
auto AnnounceRallies(const state::GameWork& work) {
  return [&work](const field::SpotUpdater::Checkin& checkin) {
    const std::chrono::sys_seconds time{
        std::chrono::seconds(framework::ReadNumber<std::int64_t>(checkin.checkinTime, 0) / 1000)};
    state::Bag::Items costumes = work.bag().Pick(state::Bag::Filter::Skin);
    std::erase_if(costumes, [&](const auto& costume) { return costume.lastGain < time; });
    auto prize = costumes.begin();
    for (const auto& rally : checkin.achieveStampRallies) {
      const std::int32_t costume = prize != costumes.end() ? (prize++)->id : 0;
      work.announces().Enqueue(state::StampRallyCompleteAnnounce{rally.name, costume});
    }
  };
}

}  // namespace

SpotWork* SpotDetailScreen::Spot() const { return map.spots ? map.spots->GetSpotWork(visit.spot) : nullptr; }

// ---- Opening

void SpotDetailScreen::Bootstrap(std::any& parameters, bool forward) {
  ScreenWith::Bootstrap(parameters, forward);
  const SpotWork* spot = Spot();
  isLoaded_ = spot != nullptr && !spot->IsExpired();
  if (!isLoaded_) Renew();
}

void SpotDetailScreen::Renew() {
  field::SpotUpdater::GetSpots({visit.spot}, WhileAlive(*this, [this](const auto& records) {
                                 for (const auto& record : records) map.spots->UpdateSpotWork(record);
                                 if (std::exchange(isLoaded_, true)) ShowState();
                               }));
}

bool SpotDetailScreen::IsReady() {
  if (!isLoaded_) return false;
  SpotWork* spot = Spot();
  if (spot != nullptr) spot->ForceUpdateState();
  if (spot != nullptr && spot->IsObjectVisible()) return true;
  if (spot == nullptr) {
    ui::MessageBox::Show(ClientText("ERROR_SPOT_NOTFOUND"), ClientText("SPOT_TITLE"));
  } else if (!spot->isAvailable()) {
    ui::MessageBox::Show(ClosedText() + "\n" + HoursText(*spot), spot->displayName);
  }
  Back();
  return false;
}

void SpotDetailScreen::SetUp() {
  const SpotWork& spot = *Spot();
  map.tiles->ShowStreet(spot.location);
  app::Analytics::LogOpenSpot(visit.spot);
  m_View->m_TextTitle->SetValue(spot.displayName);
  m_Page->Setup(spot);
  if (!spot.pictureId.empty()) {
    std::make_shared<network::services::SpotImage>()->Request(
        spot.pictureId, WhileAlive(*this, [this](const auto& texture) { m_Page->SetPicture(texture); }));
  }
  ChooseCheckinAction(spot);

  const glm::vec3 place = tiles::Convert::CalculateWorldPosition(map.centre->centerLocation(), spot.location);
  m_Camera->TurnTo(place);
  map.city->StoreInvisible(place, kClearRadius, visit.spot);
  if (auto* character = PlayerFigure(map)) character->SetDisplayMode(DisplayMode::Off);
}

// Chooses the greeting for a check-in, and loads its picture in advance.
void SpotDetailScreen::ChooseCheckinAction(const SpotWork& spot) {
  if (spot.checkinActions.empty()) return;
  std::uniform_int_distribution<std::size_t> any(0, spot.checkinActions.size() - 1);
  std::random_device random;
  checkinAction_ = spot.checkinActions[any(random)];
  if (!checkinAction_->imageUrl.empty())
    ui::hooks.loadWebPicture(checkinAction_->imageUrl, [](const auto&) {});
}

// ---- While it is open

void SpotDetailScreen::ShowState() {
  const SpotWork* spot = Spot();
  if (spot != nullptr) m_Page->Refresh(*spot);
}

void SpotDetailScreen::OnUpdate() {
  const SpotWork* spot = Spot();
  if (spot == nullptr) return;
  m_Page->UpdateState(*spot, map.spots->player());
  // Moves the camera with the spot, because the coordinates of the world may have been shifted.
  const auto* object = map.spotObjects ? map.spotObjects->Get(visit.spot) : nullptr;
  if (object != nullptr) m_Camera->m_RootTransform->SetPosition(object->position());
}

void SpotDetailScreen::OnDestroy() {
  if (map.city) map.city->RestoreVisible();
  if (auto* character = PlayerFigure(map)) {
    character->SetDisplayMode(map.characters->displayMode());
  }
  if (auto* camera = map.rig.get()) {
    if (const auto& before = visit.camera) {
      camera->zoom().SetZoomLevelIndex(before->zoomLevel);
      camera->zoom().SetIdealAmountZ(before->idealAmountZ);
    }
    camera->target().LookAt();
  }
  if (map.tiles) map.tiles->ShowStreet(std::nullopt);
  Screen::OnDestroy();
}

// ---- Check-in

void SpotDetailScreen::OnClickCheckin() {
  const SpotWork* spot = Spot();
  if (spot == nullptr) return;
  if (spot->checkinCode.empty()) return PutCheckin();
  CheckinCodeDialog::Show(spot->checkinCode, WhileAlive(*this, [this] { PutCheckin(); }));
}

void SpotDetailScreen::PutCheckin() {
  const SpotWork* spot = Spot();
  const std::string name = spot != nullptr ? ui::TextTag::Literal(spot->displayName) : "";
  const auto request =
      Request({.done = "LOG_LATE_CHECKIN", .refused = "LOG_LATE_CHECKIN_REFUSED", .subject = name});
  field::SpotUpdater::PutSpotsCheckin(
      map, game.work, visit.spot,
      request.Answer(AnnounceRallies(game.work), [this](const auto&) { OnSuccessCheckin(); }),
      request.Refusal([](const std::string& errorCode) {
        ui::MessageBox::Show(ReasonOf(errorCode), ClientText("ERROR_SPOT_TITLE"));
      }));
}

void SpotDetailScreen::OnSuccessCheckin() {
  m_Page->PlayPostmark();
  if (auto* object = map.spotObjects->Get(visit.spot)) object->CheckIn();
  // The screen takes no touches during the celebration.
  m_View->Hold();
  Run(framework::CallAfterSeconds(kCelebrationTime, [this, lock = ui::BackKey::Hold()] {
    m_View->Release();
    ShowCheckinAction();
  }));
}

void SpotDetailScreen::ShowCheckinAction() {
  if (!checkinAction_) return OnCheckin();
  const std::string picture =
      checkinAction_->imageUrl.empty() ? "" : "[IMAGE:" + checkinAction_->imageUrl + "]";
  ui::LinkMessageBox::Show(picture + checkinAction_->text, ClientText("SPOT_CHECKIN_CODE_SUCCESS_TITLE"),
                           WhileAlive(*this, [this] { OnCheckin(); }));
}

// Returns to the map, where the log reports the check-in.
void SpotDetailScreen::OnCheckin() {
  const SpotWork* spot = Spot();
  auto* log = ui::InformationLogManager::instance();
  if (spot != nullptr && log != nullptr) {
    log->AddSpotCheckin(ui::DateWords("DATE_DAY", spot->latestCheckinTime / 1000), spot->name,
                        spot->checkinCount);
    std::vector<std::string> stamps;
    for (const auto& [id, count] : spot->attributeCheckinCounts()) {
      const auto attribute = game.work.spotAttributes().GetEnabled(id);
      if (count == 1 && attribute != nullptr) stamps.push_back(attribute->name);
    }
    if (!stamps.empty()) log->AddSpotAttributeCheckin(stamps);
  }
  Back();
}

}  // namespace screens
