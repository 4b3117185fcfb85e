#pragma once

#include "screens/home/home_screen.h"

namespace screens {

// Shows only the spots of a stamp rally on the map.
class RallyOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  void Show();
  void GoBack();  // returns to the rally's screen
};

}  // namespace screens
