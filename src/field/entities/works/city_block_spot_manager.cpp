#include "field/entities/works/city_block_spot_manager.h"

#include "field/entities/works/spot_updater.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "state/game/game.h"
#include "state/game/session/circle.h"
#include "state/game/session/spot_attributes.h"
#include "tiles/tile_data.h"

namespace field {

void CityBlockSpotManager::OnCreate() {
  constexpr int kMostAtOnce = 128;
  const auto request = [this](const std::vector<std::string>& ids) {
    SpotUpdater::GetSpots(ids, framework::WhileAlive(*this, [this](const std::vector<Record>& spots) {
                            unread_->PushResult(spots);
                          }));
  };
  unread_.emplace(kMostAtOnce, kMostAtOnce, request, [this](const std::vector<Record>& spots) {
    for (const Record& spot : spots) OnSpotGet(spot);
  });
}

SpotWork::Player CityBlockSpotManager::player() const {
  const engine::Object* character = map_.centre->player();
  if (character == nullptr) return std::nullopt;
  return SpotWork::Reach{map_.centre->centerLocation(), character->position(), game_.work.circle().radius()};
}

SpotWork& CityBlockSpotManager::Add(std::unique_ptr<SpotWork> spot) {
  auto& work = works_[spot->uniqId];
  work = std::move(spot);
  work->isActive = true;
  return *work;
}

void CityBlockSpotManager::AddSpot(const tiles::Spot& spot, const std::optional<glm::ivec3>& tileCoord,
                                   bool isVisible) {
  if (tileCoord) tiles_.Attach(*tileCoord, spot.spot_id);
  SpotWork* const known = Find(spot.spot_id);
  // A spot of the rally stays visible when its tile arrives.
  isVisible |= !ralliesOnly_ || (known != nullptr && known->isVisible);
  if (known == nullptr || known->IsLongTimeExpired()) {  // the spot is shown once its record has arrived
    const auto fixture = game_.tables.GetSpotFixtures(spot.fixture_id);
    Add(std::make_unique<SpotWork>(spot.spot_id, spot.display_name, fixture, spot.coord)).isVisible =
        isVisible;
    unread_->Add(spot.spot_id);
    return;
  }
  known->isVisible = isVisible;
  if (!std::exchange(known->isActive, true)) onActivation.Raise(*known, false);
}

void CityBlockSpotManager::OnSpotGet(const Record& spot) {
  SpotWork* const work = Find(spot.id);
  if (work == nullptr) return;
  work->Setup(spot, game_.work.spotAttributes());
  if (work->isActive) onActivation.Raise(*work, false);
}

void CityBlockSpotManager::UpdateSpotWork(const Record& spot) {
  if (SpotWork* const known = Find(spot.id)) return known->Setup(spot, game_.work.spotAttributes());
  if (!spot.location) return;
  SpotWork& work = Add(std::make_unique<SpotWork>(spot, game_));
  work.isVisible = true;
  onActivation.Raise(work, false);
}

void CityBlockSpotManager::RemoveSpot(const std::string& spotUniqId) {
  SpotWork* const work = Find(spotUniqId);
  if (work == nullptr) return;
  work->isActive = work->isVisible = false;
  onDeactivation.Raise(spotUniqId);
}

void CityBlockSpotManager::RemoveTileCoord(const glm::ivec3& tileCoord) {
  for (const std::string& id : tiles_.Remove(tileCoord)) {
    if (mode_ == SpotManagerMode::Normal) RemoveSpot(id);
  }
}

void CityBlockSpotManager::RemoveIndividualSpots() {
  for (const auto& [id, work] : works_) {
    if (work->isActive && !tiles_.IsListed(id)) RemoveSpot(id);
  }
}

void CityBlockSpotManager::SetMode(SpotManagerMode mode) {
  mode_ = mode;
  if (mode == SpotManagerMode::Normal) RemoveIndividualSpots();
}

void CityBlockSpotManager::SetStampRallySpotOnlyFlag(bool isStampRallySpotOnly) {
  ralliesOnly_ = isStampRallySpotOnly;
  for (const auto& [id, work] : works_) work->isVisible = !isStampRallySpotOnly;
}

void CityBlockSpotManager::OnUpdate() {
  const SpotWork::Player now = player();
  for (const auto& [id, work] : works_) work->Update(now, game_.work.spotAttributes());
  unread_->Process();
}

}  // namespace field
