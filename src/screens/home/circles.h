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
  using Result = std::optional<network::records::Block::UseRangePaintResult>;

  float RangePaintRadius() const;
  bool IsMapAtRest() const;  // false while blocks around the player are loading
  // `reach` is empty without a connection.
  void OfferRangePaint(const std::optional<network::records::Block::RangePaintReach>& reach);
  engine::Steps UseRangePaint(UseType type, Busy busy);
  void OnRangePainted(const Result& result);
  void Switch(bool& setting, HomeScreen::Topic topic, const char* textId);
};

}  // namespace screens
