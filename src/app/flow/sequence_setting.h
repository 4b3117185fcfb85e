#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/object.h"

namespace app {

// Screens of one group go over into each other; else a colour covers the change.
enum class FadeGroup { None, First, Loading, Map, Viewer };

// All that the game has to know of a screen before it exists. It stands beside the screen's template, and no
// other list names the screen.
struct SequenceSetting {
  std::string name{};                            // by which SequenceManager::RequestChange finds it
  std::function<void(engine::Object&)> build{};  // adds the SequenceBase
  std::string scene = "Map";                     // the engine scene that it needs
  FadeGroup group = FadeGroup::Map;
  FadeGroup leftAs = group;   // another one, for a screen that goes over into those of that group
  bool showsField = false;    // the field is drawn behind it …
  bool playsField = false;    // … and takes its touches
  bool followsPlayer = true;  // the character on the map walks after the player meanwhile
  // The server call that runs while the screen is made. The game's state has taken in the reply before the
  // screen hears of it.
  std::function<void(std::function<void()> onSuccess, std::function<void()> onFailure)> connect{};
  bool waitsForReply = true;  // else one that takes long counts as failed, and reaches the game's state only
};

// Puts a screen into the game. Once, at start-up.
void AddSequence(SequenceSetting setting);
const SequenceSetting& SequenceSettingOf(const std::string& name);  // of one that there is
const std::map<std::string, SequenceSetting>& AllSequences();

}  // namespace app
