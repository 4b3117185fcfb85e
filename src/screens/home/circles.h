#pragma once

#include "network/records/blocks.h"
#include "screens/home/home_screen.h"

namespace screens {

// Handles the buttons for the area around the player: painting all of it, expanding the circle, marking the
// last unpainted blocks, and visiting blocks while the game is in the background.
class Circles : public HomePart {
 public:
  using HomePart::HomePart;

  void OnClickRangePaint();  // paints the circle: free if the range paint is ready, otherwise for walk stones
  void OnClickCircleExpansion();
  void OnClickFlag();
  void OnClickBackground();

 private:
  using UseType = network::records::Block::UseRangePaintType;
  using Use = network::records::Block::RangePaintUpdating;

  void OfferRangePaint(const std::optional<network::records::Block::RangePaintOffer>& offer);
  bool HasLeft(const Use& use, float circle) const;
  engine::Steps UseRangePaint(Use use, float circle, Busy busy);
  void OnRangePainted(const network::records::Block::UseRangePaintResult& result);
  void Switch(bool& setting, HomeScreen::Topic topic, const char* textId);
};

}  // namespace screens
