#pragma once

#include "screens/kit/close_up_camera.h"
#include "screens/kit/screen.h"
#include "state/game/items/skin_work.h"
#include "ui/gestures/touch_receiver.h"

namespace field {
class CharacterObjectController;
}
namespace state {
class GameWork;
}

namespace screens {

// Shows the player's character from nearby, on the street where it stands, in the costume that it wears or
// tries on. This character is a double: that of the map walks on, but is hidden. Buildings that would block
// the view are hidden, too. OnDestroy restores the map.
class FigureStage : public engine::Component {
 public:
  FigureStage(const field::Map& map, const state::GameWork& work) : map_(map), work_(work) {}

  // -- Set by the template
  engine::Wired<CloseUpCamera> m_Camera{"m_Camera"};
  float m_Distance = 0;  // largest distance of the camera from the character

  void Dress(const state::SkinWork& skin);
  void PlayGesture();

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  field::CharacterObjectController* Double() const;

  const field::Map& map_;
  const state::GameWork& work_;
};

// Adds the stage with its camera.
FigureStage& AddFigureStage(Screen& screen, const CloseUpPose& pose);
// Adds an invisible area that fills `room` and receives touches. Drags on it turn the camera around the
// character; the caller may also listen for taps.
ui::TouchReceiver& AddFigureTouch(engine::Object& room, FigureStage& stage);

}  // namespace screens
