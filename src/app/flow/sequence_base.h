#pragma once

#include <any>

#include "engine/scene/component.h"

namespace app {

// A screen of the game: the component on the root of a screen's template that the SequenceManager calls. It
// is created when the screen opens and destroyed when the player leaves, even if the player can return to it.
class SequenceBase : public engine::Component {
 public:
  // Called once, right after the creation, with the struct that requested the screen. `forward` is false on a
  // step back: then `parameters` is what Backup has stored.
  virtual void Bootstrap(std::any& /*parameters*/, bool /*forward*/) {}
  // Stores the parameters with which the screen opens again if the player comes back.
  virtual void Backup(std::any& /*parameters*/) {}
  // Called with the result of the screen's server call, if it has one.
  virtual void ConnectFinish(bool /*success*/) {}
  virtual bool IsInitialized() { return true; }  // asked every frame; Open is called once it is true
  virtual bool IsFinalized() { return true; }    // asked every frame after Close, until it is true
  virtual void Open() {}
  virtual void Close() {}
};

}  // namespace app
