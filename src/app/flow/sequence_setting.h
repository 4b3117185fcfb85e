#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/object.h"

namespace app {

// Screens of the same group crossfade; a change between groups fades through a colour.
enum class FadeGroup { None, First, Loading, Map, Viewer };

// Everything that the game must know about a screen before it is created. It is defined beside the screen's
// template, and no other list names the screen.
struct SequenceSetting {
  std::string name{};                            // the name for SequenceManager::RequestChange
  std::function<void(engine::Object&)> build{};  // adds the screen's SequenceBase
  std::string scene = "Map";                     // the engine scene that the screen needs
  FadeGroup group = FadeGroup::Map;
  FadeGroup leftAs = group;  // the group to fade from when the player leaves the screen
  bool showsField = false;   // whether the map is drawn behind the screen
  bool playsField = false;   // whether the player can touch the map behind the screen
  // Whether the player's position counts, and the character on the map follows it.
  bool followsPlayer = true;
  // The server call that runs while the screen is being created. The reply updates the game's state before
  // the screen is notified.
  std::function<void(std::function<void()> onSuccess, std::function<void()> onFailure)> connect{};
  bool waitsForReply = true;  // if false, a slow call counts as failed; its reply still updates the state
};

// Registers a screen. Called once for each, at start-up.
void AddSequence(SequenceSetting setting);
const SequenceSetting& SequenceSettingOf(const std::string& name);  // the screen must be registered
const std::map<std::string, SequenceSetting>& AllSequences();

}  // namespace app
