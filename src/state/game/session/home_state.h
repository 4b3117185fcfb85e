#pragma once

#include <string>

namespace state {

// What the home screen remembers while others are open.
struct HomeState {
  bool showsMarks = false;  // marks the last unpainted blocks
  bool isOnInBackground = false;
  // A remote paint that failed for want of walking points.
  struct RemoteShortagePointInformation {
    std::string uniqId;  // the block; empty: none
    bool walkStone = false;
  };
  RemoteShortagePointInformation remoteShortagePointInformation;
};

}  // namespace state
