#pragma once

#include <cstdint>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace screens {

// A countdown on a button: a short text with the remaining time, and a ring that fills up or empties. It is
// updated once a second.
class Countdown : public engine::Component {
 public:
  // Ids of the client texts for a remaining time in seconds, minutes or hours.
  struct Words {
    const char *second, *minute, *hour;
  };

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextTime{"m_TextTime"};
  engine::Ref<engine::Image> m_ImageTime;   // the ring, if there is one
  engine::Ref<engine::Object> m_Otherwise;  // shown instead of the text while no countdown runs
  Words m_Words;
  bool m_RunsOut = false;  // true: the ring empties; false: it fills up

  // Starts a countdown to the Unix time `end`, whose whole length is `span` seconds. A span of 0 stops it.
  void Set(std::int64_t end, std::int64_t span);
  bool isRunning() const { return remaining_ > 0; }

  void OnUpdate() override;

 private:
  void Show();

  std::int64_t end_ = 0, span_ = 0, remaining_ = 0, now_ = -1;
};

}  // namespace screens
