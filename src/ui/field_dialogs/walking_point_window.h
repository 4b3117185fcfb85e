#pragma once

#include <glm/vec2.hpp>

#include "engine/canvas/names.h"
#include "ui/widgets/running_number.h"

namespace ui {

// Shows the player's walking points and the time until they are full, with a button to restore them and the
// switch between painting by walking and painting from afar.
class WalkingPointWindow : public engine::Component {
 public:
  std::function<void()> onClickWalkingPointCharge, onClickRemoteModeBegin, onClickRemoteModeEnd;

  // -- Parts of the template
  engine::Wired<engine::Slider> m_SliderWalkingPoints{"m_SliderWalkingPoints"};
  engine::Wired<engine::Text> m_TextWalkingPoints{"m_TextWalkingPoints"},
      m_TextRemainTime{"m_TextRemainTime"};
  engine::Wired<engine::Button> m_RemoteModeOff{"m_RemoteModeOff"}, m_RemoteModeOn{"m_RemoteModeOn"};

  void Setup(std::int32_t nowQmp, std::int32_t maxQmp, std::int32_t remainTime, bool animate);
  void UpdateRemainTime(std::int32_t remainTime);  // takes the seconds until the points are full
  // Shows the switch for the other mode. A tutorial hides it: even in grey, it would seem to be the way out.
  void SetRemoteMode(bool remoteMode, bool tutorialLock);

  void OnUpdate() override;

 private:
  void UpdateView(int now, int max);

  RunningValue<glm::dvec2> points_;  // current number and maximum
  glm::ivec2 shown_{-1};
  std::int32_t remainMinutes_ = -1;  // minutes that the label shows
};

// Adds the strip with the points, which has a fixed size, and the switch for painting from afar beside it.
WalkingPointWindow& AddWalkingPointWindow(engine::Object& parent);

}  // namespace ui
