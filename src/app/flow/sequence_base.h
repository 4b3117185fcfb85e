#pragma once

#include <any>

#include "engine/scene/component.h"

namespace app {

// A screen of the game: the component on the root of its template that the SequenceManager talks to. Made
// when the screen is entered and destroyed when it is left, also on the way back to it.
class SequenceBase : public engine::Component {
 public:
  // Once, right after the screen was made, with the struct that it was asked for by. `forward` is false when
  // it is made anew by a step back, from what Backup left.
  virtual void Bootstrap(std::any& /*parameters*/, bool /*forward*/) {}
  // The screen is left and may be come back to: leaves with what it is to begin then.
  virtual void Backup(std::any& /*parameters*/) {}
  // The end of the server call that the screen needs, if it needs one.
  virtual void ConnectFinish(bool /*success*/) {}
  virtual bool IsInitialized() { return true; }  // asked every frame before Open
  virtual bool IsFinalized() { return true; }    // asked every frame after Close
  virtual void Open() {}
  virtual void Close() {}
};

}  // namespace app
