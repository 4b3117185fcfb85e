#pragma once

#include <glm/vec2.hpp>

#include "engine/canvas/names.h"
#include "ui/widgets/running_number.h"

namespace ui {

// The player's walking points on the map: how many, when they are full again, a button to restore them, and
// the switch between painting by walking and from afar.
class WalkingPointWindow : public engine::Component {
 public:
  std::function<void()> onClickWalkingPointCharge, onClickRemoteModeBegin, onClickRemoteModeEnd;

  // -- Parts of the template
  engine::Wired<engine::Slider> m_SliderWalkingPoints{"m_SliderWalkingPoints"};
  engine::Wired<engine::Text> m_TextWalkingPoints{"m_TextWalkingPoints"},
      m_TextRemainTime{"m_TextRemainTime"};
  // One of them shows.
  engine::Wired<engine::Button> m_Charge{"m_Charge"};
  engine::Wired<engine::Text> m_Full{"m_Full"};
  engine::Wired<engine::Button> m_RemoteModeOff{"m_RemoteModeOff"}, m_RemoteModeOn{"m_RemoteModeOn"};

  void Setup(std::int32_t nowQmp, std::int32_t maxQmp, std::int32_t remainTime, bool animate);
  void UpdateRemainTime(std::int32_t remainTime);  // seconds until they are full
  void SetRemoteMode(bool remoteMode, bool tutorialLock);

  void OnUpdate() override;

 private:
  void UpdateView(int now, int max);

  RunningValue<glm::dvec2> points_;  // now and at most
  glm::ivec2 shown_{-1};
  std::int32_t remainMinutes_ = -1;  // as shown
};

// A strip with a size of its own, and the two faces of the switch beside it, below the same parent.
WalkingPointWindow& AddWalkingPointWindow(engine::Object& parent);

}  // namespace ui
