#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <string>
#include <unordered_set>
#include <vector>

#include "network/records/blocks.h"

namespace state {
class GameWork;
}

namespace field {

class CityBlock;
class CityBlockManager;
class CityBlockReplies;
class CityBlockSelection;
class CityBlockStates;

// Visits the blocks in the player's circle as the player walks, or paints all of them at the same time.
class CityBlockVisits {
 public:
  using Ids = std::vector<std::string>;

  CityBlockVisits(CityBlockManager& blocks, CityBlockSelection& selection, CityBlockStates& states,
                  CityBlockReplies& replies, state::GameWork& game)
      : blocks_(blocks), selection_(selection), states_(states), replies_(replies), game_(game) {}

  // Finds the blocks in the circle and visits those that are due. Called once a frame, before the
  // CityBlockManager's own update.
  void CheckInArea(const glm::vec3& playerPosition, float playerCircleRadius);
  void CheckInAreaNoVisit(const glm::vec3& playerPosition, float playerCircleRadius);
  bool Overlaps(const std::string& uniqId, const glm::vec3& playerPosition, float playerCircleRadius) const;
  void Update();

  // Whether the states of all blocks in reach are known, so that a range paint shows on all of them.
  bool IsReadyForRangePaint(const glm::vec3& playerPosition, float radius) const;
  void UseRangePaint(const network::records::Block::RangePaintUpdating& use,
                     std::function<void(const network::records::Block::UseRangePaintResult&)> onSuccess,
                     std::function<void()> onRefused);
  void BuyGacha(std::function<void(const network::records::Block::StateRandomResponse&)> onSuccess,
                std::function<void()> onFailure);

 private:
  void Visit(const Ids& uniqIds);
  bool IsLockedField(const CityBlock& block) const;
  bool HasWalked(const glm::vec3& position);
  bool IsDue(const CityBlock& block, bool isAgain) const;

  CityBlockManager& blocks_;
  CityBlockSelection& selection_;
  CityBlockStates& states_;
  CityBlockReplies& replies_;
  state::GameWork& game_;
  std::unordered_set<std::string> checkInArea_;
  struct Steps {
    glm::vec3 from{0};
    float metres = 0, seconds = 0, sinceLook = 0;
  } steps_;  // the walking that HasWalked has counted so far
  bool isPaintingByItself_ = false;
};

}  // namespace field
