#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/sound.h"

namespace engine {

// A sound effect or a piece of music that is played by its name. If it has several sounds, they take turns.
struct Cue {
  std::string name;
  std::vector<std::string> categories;
  float volume = 1;
  bool loop = false;
  bool leads = false;  // music is softer while this cue plays
  float apart = 0;     // least seconds between two starts; above 0, some of many quick starts are skipped
  std::vector<std::shared_ptr<const Sound>> sounds;
  std::size_t next = 0;

  // The number of starts in quick succession, and the time in seconds when the next one may begin.
  unsigned starts = 0;
  double freeAt = 0;
};

// A set of cues, loaded from two files: a description in JSON, and the sound data that its offsets point
// into.
//   {"cues": [{"name": "SE_TAP", "categories": ["SE"], "volume": 0.8, "loop": false,
//              "leads": false, "apart": 0, "sounds": [{"offset": 0, "size": 5120}]}]}
class CueSheet {
 public:
  // Throws when the description can't be read. A broken sound is logged and silent.
  CueSheet(const std::string& name, std::string_view description, std::string_view sounds);

  Cue* Find(std::string_view cue);
  const std::map<std::string, Cue, std::less<>>& cues() const { return cues_; }

 private:
  std::map<std::string, Cue, std::less<>> cues_;
};

}  // namespace engine
