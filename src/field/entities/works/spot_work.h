#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/scene/event.h"
#include "network/request/shared_records.h"

namespace state {
class Game;
class SpotAttributes;
}  // namespace state
namespace masterdata {
struct SpotFixtures;
}
namespace network::records::Spots {
struct SpotsCheckinResponse;
}

namespace field {

enum class SpotState {
  Before,    // its period has not begun
  Active,    // open now
  Deactive,  // within its period, but closed at this time of the day
  After,     // its period is over
};
enum class SpotCheckinState { Enable, DisableByTime, Disable };

// A place to check in at, as the client knows it. The registry owns it and keeps its states current; objects
// on the field read them and listen for their changes. Times are Unix milliseconds, -1 for none.
struct SpotWork {
  // Where the player's character stands in the world, and how far its circle reaches. None while there is no
  // player.
  struct Reach {
    engine::GeoPoint centre;  // of the world
    glm::vec3 position;
    float radius;
  };
  using Player = std::optional<Reach>;

  SpotWork() = default;
  using Fixture = std::shared_ptr<const masterdata::SpotFixtures>;
  SpotWork(std::string uniqId, std::string displayName, Fixture fixture, const engine::GeoPoint& location);
  // A spot that no tile of the map has brought.
  SpotWork(const network::records::SpotsResponse& spot, state::Game& game);

  std::string uniqId, displayName;
  engine::GeoPoint location;
  Fixture spotFixture;  // none: shown as a signpost

  // -- From its record
  std::string name, description, pictureId;
  float circleRadius = 0;  // world units
  bool visibleCircle = false;
  int logoId = 0;           // 0: none
  std::string checkinCode;  // empty: none
  std::vector<network::records::SpotCheckinAction> checkinActions;
  std::int64_t availablePeriodStartTime = -1, availablePeriodEndTime = -1;
  int availableTimeStartTime = -1, availableTimeEndTime = -1;  // minutes of the local day; -1: all day
  int checkinCount = 0;
  std::int64_t firstCheckinTime = -1, latestCheckinTime = -1;
  std::int64_t lastUpdatedTime = 0;

  // -- Kept current
  SpotState spotState = SpotState::After;  // none is shown before its record has come
  SpotCheckinState spotCheckinState = SpotCheckinState::Enable;
  bool isInsideDistance = false;  // the player's character stands within reach
  bool isActive = false;          // attached to the field
  bool isVisible = false;         // may be shown there

  // With every new record, and after every change of the states, the reach or the logo.
  engine::Event<const SpotWork&, SpotState> onUpdateState;

  void Setup(const network::records::SpotsResponse& spot, state::SpotAttributes& attributes);
  void Checkin(const network::records::Spots::SpotsCheckinResponse& checkin);
  void Update(const Player& player, const state::SpotAttributes& attributes);  // every frame
  void ForceUpdateState();

  SpotState GetState(std::int64_t unixTimeMillisecond) const;
  // When the states have to be found out anew; none when nothing will change.
  std::optional<std::int64_t> nextStateChangeTime() const;

  bool isAvailable() const { return spotState == SpotState::Active; }
  bool isCheckedIn() const { return checkinCount > 0; }
  int GetAttributeCheckInCount(int spotAttributeId) const;
  const std::map<int, int>& attributeCheckinCounts() const { return attributeCheckinCounts_; }
  // Closed ones too, unless they have gone for good.
  bool IsObjectVisible() const { return isVisible && isActive && spotState != SpotState::After; }
  bool IsCheckinActiveNoDistanceCheck() const {
    return isAvailable() && spotCheckinState == SpotCheckinState::Enable;
  }
  bool IsCheckinActive() const { return IsCheckinActiveNoDistanceCheck() && isInsideDistance; }
  // Metres from the player's character to the spot; none while there is no player.
  std::optional<double> GetDistance(const Player& player) const;
  float DispCircleRadius() const { return visibleCircle ? circleRadius : 0; }
  bool IsExpired() const;          // fit to show, not to act on
  bool IsLongTimeExpired() const;  // not even that

 private:
  SpotCheckinState GetCheckinState() const;
  void UpdateNextStateChangeTime(std::int64_t now);
  bool IsInReach(const Player& player) const;
  void ChooseLogo(const state::SpotAttributes& attributes);

  std::map<int, int> attributeCheckinCounts_;  // by attribute
  int logoAttributeId_ = 0;
  std::int64_t nextStateChangeTime_ = 0;
  bool initialized_ = false;
  // What the listeners know: states, reach and logo. None: they haven't heard of the last record.
  std::optional<std::tuple<SpotState, SpotCheckinState, bool, int>> told_;
};

}  // namespace field
