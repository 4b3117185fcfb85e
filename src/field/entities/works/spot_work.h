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
  Before,    // the spot's period has not begun
  Active,    // open now
  Deactive,  // within the period, but closed at this time of the day
  After,     // the spot's period is over
};
enum class SpotCheckinState { Enable, DisableByTime, Disable };

// Keeps what the client knows about a place to check in at. The registry owns it and keeps its states
// current; objects on the map read them and listen for changes. Times are Unix milliseconds, -1 for none.
struct SpotWork {
  // The position of the player's character in the world, and the radius of its circle. None while there is no
  // player.
  struct Reach {
    engine::GeoPoint centre;  // location of the world's origin
    glm::vec3 position;
    float radius;
  };
  using Player = std::optional<Reach>;

  SpotWork() = default;
  using Fixture = std::shared_ptr<const masterdata::SpotFixtures>;
  SpotWork(std::string uniqId, std::string displayName, Fixture fixture, const engine::GeoPoint& location);
  // Creates a spot that no tile of the map has listed.
  SpotWork(const network::records::SpotsResponse& spot, state::Game& game);

  std::string uniqId, displayName;
  engine::GeoPoint location;
  Fixture spotFixture;  // none: shown as a signpost

  // -- From the server's record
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
  SpotState spotState = SpotState::After;  // After hides the spot until its record has arrived
  SpotCheckinState spotCheckinState = SpotCheckinState::Enable;
  bool isInsideDistance = false;  // the player's character stands within reach
  bool isActive = false;          // whether the spot is attached to the field
  bool isVisible = false;         // whether the field may show the spot

  // Raised after every new record, and when spotState, spotCheckinState, isInsideDistance, logoId or
  // IsObjectVisible() changes.
  engine::Event<const SpotWork&, SpotState> onUpdateState;

  void Setup(const network::records::SpotsResponse& spot, state::SpotAttributes& attributes);
  void Checkin(const network::records::Spots::SpotsCheckinResponse& checkin);
  void Update(const Player& player, const state::SpotAttributes& attributes);  // called every frame
  void ForceUpdateState();

  SpotState GetState(std::int64_t unixTimeMillisecond) const;
  // Returns the time at which the states must be updated next, or none if they won't change.
  std::optional<std::int64_t> nextStateChangeTime() const;

  bool isAvailable() const { return spotState == SpotState::Active; }
  bool isCheckedIn() const { return checkinCount > 0; }
  int GetAttributeCheckInCount(int spotAttributeId) const;
  const std::map<int, int>& attributeCheckinCounts() const { return attributeCheckinCounts_; }
  // Whether the spot is shown. Closed spots are, from the day before their period until its end.
  bool IsObjectVisible() const;
  bool IsCheckinActiveNoDistanceCheck() const {
    return isAvailable() && spotCheckinState == SpotCheckinState::Enable;
  }
  bool IsCheckinActive() const { return IsCheckinActiveNoDistanceCheck() && isInsideDistance; }
  // Returns the distance from the player's character in metres, or none while there is no player.
  std::optional<double> GetDistance(const Player& player) const;
  float DispCircleRadius() const { return visibleCircle ? circleRadius : 0; }
  bool IsExpired() const;          // the record is too old to act on, but may be shown
  bool IsLongTimeExpired() const;  // the record is too old even to be shown

 private:
  SpotCheckinState GetCheckinState() const;
  void UpdateNextStateChangeTime(std::int64_t now);
  bool IsInReach(const Player& player) const;
  void ChooseLogo(const state::SpotAttributes& attributes);

  std::map<int, int> attributeCheckinCounts_;  // number of check-ins by attribute
  int logoAttributeId_ = 0;
  std::int64_t nextStateChangeTime_ = 0;
  bool initialized_ = false;
  // The values that onUpdateState last reported: states, reach, logo and visibility. None if a new record
  // hasn't been reported yet.
  std::optional<std::tuple<SpotState, SpotCheckinState, bool, int, bool>> told_;
};

}  // namespace field
