#include "screens/rallies/stamp_rally_spots_screen.h"

#include "field/camera/camera_controller.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/entities/works/spot_text.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "network/services/spots.h"
#include "screens/destinations/spot_detail.h"
#include "screens/rallies/rally_words.h"
#include "state/game/game.h"
#include "state/game/reading/reading.h"
#include "tiles/convert.h"
#include "ui/dialogs/message_text.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tweens.h"

namespace screens {

using namespace field;
using framework::WhileAlive;

// ---- Opening

void StampRallySpotsScreen::Bootstrap(std::any& parameters, bool forward) {
  ScreenWith::Bootstrap(parameters, forward);
  if (m_Visit.rally != nullptr) Load(m_Visit.rally);
}

void StampRallySpotsScreen::Backup(std::any& parameters) {
  m_Visit.place = m_List->place();
  ScreenWith::Backup(parameters);
}

void StampRallySpotsScreen::Load(const StampRallyRef& rally) {
  day_ = state::DayOf(state::Now());
  std::make_shared<network::services::MyStampRalliesSpots>()->Get(
      rally->id, WhileAlive(*this, [this, rally](const auto& records) {
        std::vector<SpotRef> spots;
        for (const auto& record : records) spots.push_back(std::make_shared<SpotWork>(record, m_Game));
        rally->UpdateSpots(std::move(spots), m_Map.spots->player());
        *m_Visit.rally = *rally;  // the map shows the same one
        if (std::exchange(isLoaded_, true)) ShowRally();
      }));
}

// The rally of the month begins anew with the next one.
void StampRallySpotsScreen::OnUpdate() {
  const auto today = state::DayOf(state::Now());
  if (!isLoaded_ || std::exchange(day_, today) == today) return;
  FetchRallies(m_Game.tables, WhileAlive(*this, [this](const auto& rallies) {
                 const auto now = std::ranges::find(rallies, m_Visit.rally->id, &StampRallyWork::id);
                 if (now != rallies.end()) Load(*now);
               }));
}

bool StampRallySpotsScreen::IsReady() {
  if (m_Visit.rally == nullptr) Back();
  return isLoaded_;
}

void StampRallySpotsScreen::SetUp() {
  fade_ = ui::AddFade(m_View->object());
  ShowRally();
  m_List->GoTo(m_Visit.place);
}

void StampRallySpotsScreen::ShowRally() {
  const StampRallyWork& rally = *m_Visit.rally;
  m_View->m_TextTitle->SetValue(rally.name);
  ui::ShowMarkedUp(*m_TextDescription, rally.description);
  m_SliderRate->SetNormalized(rally.progress());
  m_TextRate->SetText(CountText(rally));
  m_CompleteMark->SetActive(rally.isComplete());
  m_ButtonMap->SetInteractable(!rally.spots().empty());
  ShowList();
}

// ---- The list

void StampRallySpotsScreen::ShowList() {
  shown_ = SortSpots(m_Visit.rally->spots(), m_Visit.sort, m_Map.spots->player());
  m_TextSort->SetText(SortText(m_Visit.sort == StampRallySpotSort::Default ? "STAMPRALLY_SORT_DEFAULT"
                                                                           : "STAMPRALLY_SORT_DISTANCE"));
  m_List->Show<StampRallySpotItem>(static_cast<int>(shown_.size()),
                                   [this](auto& item, int index) { Fill(item, shown_[index]); });
}

void StampRallySpotsScreen::Fill(StampRallySpotItem& item, const SpotRef& spot) {
  const bool isDone = m_Visit.rally->IsDone(spot);
  const auto distance = spot->GetDistance(m_Map.spots->player());
  std::string info;
  if (m_Visit.sort == StampRallySpotSort::Distance && distance) info = DistanceText(*distance);
  if (!spot->isAvailable()) info += (info.empty() ? "" : "  ") + HoursText(*spot);
  item.m_CheckInFrame->SetActive(isDone);
  item.m_Open->SetActive(!isDone);
  item.m_TextTitle->SetText(spot->name);
  item.m_TextInfo->SetText(info);
  ui::theme::StackWords(*item.m_TextTitle, *item.m_TextInfo);
  item.onClickMap = [this, spot] {
    MoveCamera(*spot);
    ShowOnMap(spot);
  };
  item.onClickItem = [this, spot] { FlyTo(spot); };
}

void StampRallySpotsScreen::OnClickSort() {
  m_Visit.sort = Next(m_Visit.sort);
  ShowList();
}

// ---- The map

void StampRallySpotsScreen::MoveCamera(const SpotWork& spot) {
  CameraController& camera = *m_Map.rig;
  camera.target().SetStagedMode(true);
  camera.target().SetRootAmount(
      tiles::Convert::CalculateWorldPosition(m_Map.centre->centerLocation(), spot.location), true);
  m_Visit.isFreeCamera = true;
}

// Home shows it: the list of rallies, which lies between, passes it on.
void StampRallySpotsScreen::ShowOnMap(const SpotRef& spot) {
  Back<StampRally>([&](StampRally& list) {
    list.passOn = StampRally::PassOn::ToMap;
    list.rally = m_Visit.rally;
    list.spot = spot;
  });
}

void StampRallySpotsScreen::FlyTo(const SpotRef& spot) {
  constexpr int kZoomLevel = 9;
  m_Map.rig->zoom().SetZoomLevelIndex(kZoomLevel);
  m_Map.levels->SetVisualLevel(ZoomLevelObserver::VisualLevel::BlocksObject3d);
  flight_ = Hold();
  fade_->Begin(true);
  MoveCamera(*spot);
  target_ = spot;
  Run(OpenTarget());
}

engine::Steps StampRallySpotsScreen::OpenTarget() {
  constexpr double kPatience = 15;  // seconds, until the map there has been loaded
  const auto& clock = engine::Engine::Current().clock();
  const double begin = clock.time;
  const auto isThere = [this] { return m_Map.spotObjects->Get(target_->uniqId) != nullptr; };
  while (!isThere() && clock.time < begin + kPatience) co_await engine::NextFrame{};
  if (isThere()) {
    Visit(SpotDetail{.spot = target_->uniqId});
  } else {
    m_Map.rig->target().SetStagedMode(false);
    fade_->Begin(false);
    flight_ = nullptr;
  }
}

// Also in the middle of a flight.
void StampRallySpotsScreen::OnClickBack() {
  m_Map.rig->target().SetStagedMode(false);
  Back<StampRally>([this](StampRally& list) { list.isFreeCamera |= m_Visit.isFreeCamera; });
}

}  // namespace screens
