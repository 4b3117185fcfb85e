#pragma once

#include <string>

namespace state {

// What the home screen remembers while other screens are open.
struct HomeState {
  bool showsMarks = false;  // the last unpainted blocks are marked
  bool isOnInBackground = false;
  // A remote paint that failed because the player had too few walking points.
  struct RemoteShortagePointInformation {
    std::string uniqId;  // the block; empty: none
    bool walkStone = false;
  };
  RemoteShortagePointInformation remoteShortagePointInformation;
};

}  // namespace state
