#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/sound.h"

namespace engine {

// One thing that can be played: its categories by name and its sounds, which take turns.
struct Cue {
  std::string name;
  std::vector<std::string> categories;
  float volume = 1;
  bool loop = false;
  bool leads = false;  // music steps back while it sounds
  float apart = 0;     // seconds between two starts. Above 0, many starts in one moment are heard as a few
  std::vector<std::shared_ptr<const Sound>> sounds;
  std::size_t next = 0;

  // The starts of one moment, and when the next one may begin.
  unsigned starts = 0;
  double freeAt = 0;
};

// The cues of one sheet. It comes as two files: a description and the sounds it points into.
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
