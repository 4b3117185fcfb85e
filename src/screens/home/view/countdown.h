#pragma once

#include <cstdint>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace screens {

// What takes its time: a few words say how long it still lasts, and a ring around its button fills up or runs
// out. It looks at the clock once a second, and writes only when the words change.
class Countdown : public engine::Component {
 public:
  // Client texts with room for the number.
  struct Words {
    const char *second, *minute, *hour;
  };

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextTime{"m_TextTime"};
  engine::Ref<engine::Image> m_ImageTime;   // the ring, where there is one
  engine::Ref<engine::Object> m_Otherwise;  // stands in the place of the words while nothing runs
  Words m_Words;
  bool m_RunsOut = false;  // the ring; else it fills up

  // Ends at this moment, after so many seconds; 0: it doesn't run.
  void Set(std::int64_t end, std::int64_t span);
  bool isRunning() const { return remaining_ > 0; }

  void OnUpdate() override;

 private:
  void Show();

  std::int64_t end_ = 0, span_ = 0, remaining_ = 0, now_ = -1;
};

}  // namespace screens
