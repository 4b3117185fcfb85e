#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

namespace state {
class GameWork;
}
namespace network::records::Block {
struct StateChangingsResponse;
}

namespace field {

class CityBlock;
class CityBlockManager;
class CityBlockReplies;
class CityBlockStates;

// Taps on the map, and painting from afar for walking points.
class CityBlockTaps {
 public:
  using Ids = std::vector<std::string>;

  CityBlockTaps(CityBlockManager& blocks, CityBlockStates& states, CityBlockReplies& replies,
                const state::GameWork& game)
      : blocks_(blocks), states_(states), replies_(replies), game_(game) {}

  // The blocks that a tap with this radius opens.
  Ids GetBlockIdListOfTap(const glm::vec3& circlePosition, float circleRadius);
  // The loaded block under a point; empty for none.
  std::string GetBlockIdOfTap(const glm::vec3& circlePosition, float circleRadius);
  void Tap(const Ids& uniqIds, const glm::vec3& position, const std::string& blockId);
  // A tap on one block that the player has reached.
  void VisitedState(const std::string& uniqId, const glm::vec3& position);
  // A tap on one from afar. Where the walking points don't suffice, the home screen says so.
  void RemoteState(const std::string& uniqId, const glm::vec3& position);

  bool IsTapped(const std::string& uniqId) const;
  bool IsVisited(const std::string& uniqId, bool isCircleRange) const;
  bool IsRemoteTapTarget(const std::string& uniqId) const;
  int GetRemoteRequiredWalkingPoints(const std::string& uniqId) const;
  int GetRemoteRequiredChargeCount(const std::string& uniqId) const;

 private:
  void Connect(CityBlock& block, const glm::vec3& position);
  void TellIfPainted(const std::string& uniqId) const;
  void OnShortage(const std::string& uniqId);
  std::function<void(const network::records::Block::StateChangingsResponse&)> OnChanged(const Ids& uniqIds);

  CityBlockManager& blocks_;
  CityBlockStates& states_;
  CityBlockReplies& replies_;
  const state::GameWork& game_;
};

}  // namespace field
