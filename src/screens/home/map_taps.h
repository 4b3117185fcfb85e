#pragma once

#include <glm/vec3.hpp>

#include "screens/home/home_screen.h"

namespace screens {

// What a tap on the map does: near the player it opens blocks, in remote mode it paints one for walking
// points, and it leads to what stands there.
class MapTaps : public HomePart {
 public:
  using HomePart::HomePart;

  void OfferCharge();  // of walking points, for nothing in particular

  void OnStart() override;
  void OnUpdate() override;

 private:
  bool MayClick() const;  // not after a drag
  void OnClickCityBlock(const std::string& blockId, const glm::vec3& position);
  void Tap(const std::string& blockId, const glm::vec3& position);
  bool IsTappedAgain(const std::string& blockId) const;  // in quick succession
  void Explain(const std::string& blockId);
  void TapOrRemote(const std::string& blockId, const glm::vec3& position);

  void TapRemote(const std::string& blockId, const glm::vec3& position);
  void OfferRefused();
  void PaintOrOffer(const std::string& blockId, const glm::vec3& position);
  void OfferPointsFor(const std::string& blockId, const glm::vec3& position);
  void Charge(int count, std::function<void()> onSuccess);

  void OnClickSpot(const std::string& spotId);
  engine::Steps GoToSpot(std::string spotId);

  std::string tapped_, explained_;  // last: the block, and the words about one
  double tappedAt_ = 0, explainedAt_ = 0;
};

}  // namespace screens
