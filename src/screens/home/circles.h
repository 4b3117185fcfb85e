#pragma once

#include "network/records/blocks.h"
#include "screens/home/home_screen.h"

namespace screens {

// The buttons for everything around the player: to paint it all at once, to reach farther, to see the last
// unpainted blocks, and to go on visiting while the game is away.
class Circles : public HomePart {
 public:
  using HomePart::HomePart;

  void OnClickRangePaint();  // free of charge when it is ready
  void OnClickCircleExpansion();
  void OnClickFlag();
  void OnClickBackground();

 private:
  using UseType = network::records::Block::UseRangePaintType;
  using Result = std::optional<network::records::Block::UseRangePaintResult>;

  engine::Steps UseRangePaint(UseType type, Busy busy);
  void OnRangePainted(const Result& result);
  void Switch(bool& setting, std::int32_t messageId, const char* textId);
};

}  // namespace screens
