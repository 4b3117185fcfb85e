#pragma once

#include <glm/vec3.hpp>

#include "screens/home/home_screen.h"

namespace screens {

// Handles taps on the map. Near the player, they open blocks; in remote mode, they paint a block for walking
// points; on a spot, they open its screen.
class MapTaps : public HomePart {
 public:
  using HomePart::HomePart;

  void OfferCharge();  // offers to refill the walking points for walk stones

  void OnStart() override;
  void OnUpdate() override;

 private:
  bool MayClick() const;  // false if the touch was a drag
  void OnClickCityBlock(const std::string& tapped, const glm::vec3& position);
  void Tap(const std::string& blockId, const glm::vec3& position);
  bool IsTappedAgain(const std::string& blockId) const;  // whether the same block was tapped a moment ago
  void Explain(const std::string& blockId);
  void TapOrRemote(const std::string& blockId, const glm::vec3& position);

  void TapRemote(const std::string& blockId, const glm::vec3& position);
  bool ExplainsChest(const std::string& blockId);
  void OfferRefused();
  void PaintOrOffer(const std::string& blockId, const glm::vec3& position);
  void OfferPointsFor(const std::string& blockId, const glm::vec3& position);
  void Charge(int count, std::function<void()> onSuccess);

  void OnClickSpot(const std::string& spotId);
  engine::Steps GoToSpot(std::string spotId);

  std::string tapped_, explained_;  // id of the last tapped block, and the last text that explained a block
  double tappedAt_ = 0, explainedAt_ = 0;
};

}  // namespace screens
