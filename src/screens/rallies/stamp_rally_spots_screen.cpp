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
  if (visit.rally != nullptr) Renew();
}

void StampRallySpotsScreen::Backup(std::any& parameters) {
  visit.place = m_List->place();
  ScreenWith::Backup(parameters);
}

// Loads the rally and its spots. The player may have finished it since the last time, and that of the month
// begins again with each month.
void StampRallySpotsScreen::Renew() {
  FetchRallies(game.tables, WhileAlive(*this, [this](const auto& rallies) {
                 const auto now = std::ranges::find(rallies, visit.rally->id, &StampRallyWork::id);
                 Load(now != rallies.end() ? *now : visit.rally);
               }));
}

void StampRallySpotsScreen::Load(const StampRallyRef& rally) {
  std::make_shared<network::services::MyStampRalliesSpots>()->Get(
      rally->id, WhileAlive(*this, [this, rally](const auto& records) {
        std::vector<SpotRef> spots;
        for (const auto& record : records) spots.push_back(std::make_shared<SpotWork>(record, game));
        rally->UpdateSpots(std::move(spots), map.spots->player());
        *visit.rally = *rally;  // updates the object itself, because the map uses it, too
        if (std::exchange(isLoaded_, true)) ShowRally();
      }));
}

bool StampRallySpotsScreen::IsReady() {
  if (visit.rally == nullptr) Back();
  return isLoaded_;
}

void StampRallySpotsScreen::SetUp() {
  fade_ = ui::AddFade(m_View->object());
  ShowRally();
  m_List->GoTo(visit.place);
}

void StampRallySpotsScreen::ShowRally() {
  const StampRallyWork& rally = *visit.rally;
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
  shown_ = SortSpots(visit.rally->spots(), visit.sort, map.spots->player());
  m_TextSort->SetText(SortText(visit.sort == StampRallySpotSort::Default ? "STAMPRALLY_SORT_DEFAULT"
                                                                         : "STAMPRALLY_SORT_DISTANCE"));
  m_List->Show<StampRallySpotItem>(static_cast<int>(shown_.size()),
                                   [this](auto& item, int index) { Fill(item, shown_[index]); });
}

void StampRallySpotsScreen::Fill(StampRallySpotItem& item, const SpotRef& spot) {
  const bool isDone = visit.rally->IsDone(spot);
  const auto distance = spot->GetDistance(map.spots->player());
  std::string info;
  if (visit.sort == StampRallySpotSort::Distance && distance) info = DistanceText(*distance);
  if (!spot->isAvailable()) info += (info.empty() ? "" : "  ") + HoursText(*spot);
  item.m_CheckInFrame->SetActive(isDone);
  item.m_Open->SetActive(!isDone);
  item.m_TextTitle->SetText(spot->name);
  item.m_TextInfo->SetText(info);
  ui::theme::StackWords(*item.m_TextTitle, *item.m_TextInfo);
  item.onClickMap = [this, spot] { ShowOnMap(spot); };
  item.onClickItem = [this, spot] { FlyTo(spot); };
}

void StampRallySpotsScreen::OnClickSort() {
  visit.sort = Next(visit.sort);
  ShowList();
}

// ---- The map

void StampRallySpotsScreen::MoveCamera(const SpotWork& spot) {
  CameraController& camera = *map.rig;
  camera.target().SetStagedMode(true);
  camera.target().SetRootAmount(
      tiles::Convert::CalculateWorldPosition(map.centre->centerLocation(), spot.location), true);
  visit.isFreeCamera = true;
}

// Returns to the map, which then shows one spot or all of them. The screen with the list of rallies is in
// between, and passes the parameters on.
void StampRallySpotsScreen::ShowOnMap(const SpotRef& spot) {
  Back<StampRally>([&](StampRally& list) {
    list.passOn = StampRally::PassOn::ToMap;
    list.spots = {.rally = visit.rally, .sort = visit.sort, .place = m_List->place()};
    list.spot = spot;
  });
}

void StampRallySpotsScreen::FlyTo(const SpotRef& spot) {
  constexpr int kZoomLevel = 9;
  map.rig->zoom().SetZoomLevelIndex(kZoomLevel);
  map.levels->SetVisualLevel(ZoomLevelObserver::VisualLevel::BlocksObject3d);
  m_View->Close();
  fade_->Begin(true);
  MoveCamera(*spot);
  target_ = spot;
  Run(OpenTarget());
}

engine::Steps StampRallySpotsScreen::OpenTarget() {
  constexpr double kPatience = 15;  // seconds to wait until the map around the spot is loaded
  const auto& clock = engine::Engine::Current().clock();
  const double begin = clock.time;
  const auto isThere = [this] { return map.spotObjects->Get(target_->uniqId) != nullptr; };
  while (!isThere() && clock.time < begin + kPatience) co_await engine::NextFrame{};
  if (isThere()) {
    Visit(SpotDetail{.spot = target_->uniqId});
  } else {
    map.rig->target().SetStagedMode(false);
    fade_->Begin(false);
    Open();
  }
}

// Leaves the screen, even while the map moves to a spot.
void StampRallySpotsScreen::OnClickBack() {
  map.rig->target().SetStagedMode(false);
  Back<StampRally>([this](StampRally& list) { list.isFreeCamera |= visit.isFreeCamera; });
}

}  // namespace screens
