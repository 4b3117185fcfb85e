#pragma once

#include "screens/home/home_screen.h"

namespace screens {

// The spots of a stamp rally on the map, and nothing else.
class RallyOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  void Show();
  void GoBack();  // to its screen
};

}  // namespace screens
