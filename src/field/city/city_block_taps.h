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

// Handles taps on the map, and painting from afar for walking points.
class CityBlockTaps {
 public:
  using Ids = std::vector<std::string>;

  CityBlockTaps(CityBlockManager& blocks, CityBlockStates& states, CityBlockReplies& replies,
                const state::GameWork& game)
      : blocks_(blocks), states_(states), replies_(replies), game_(game) {}

  // Returns the blocks that a tap with this radius acts on.
  Ids GetBlockIdListOfTap(const glm::vec3& circlePosition, float circleRadius);
  // Returns the id of the loaded block nearest to a point, within the radius, or an empty id.
  std::string GetBlockIdOfTap(const glm::vec3& circlePosition, float circleRadius);
  void Tap(const Ids& uniqIds, const glm::vec3& position, const std::string& blockId);
  // Taps a block that the player has reached.
  void VisitedState(const std::string& uniqId, const glm::vec3& position);
  // Paints a block from afar. If there aren't enough walking points, the home screen tells the player.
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
