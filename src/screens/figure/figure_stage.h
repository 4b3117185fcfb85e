#pragma once

#include "field/loading/zoom_level_observer.h"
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

// The player's figure from near, on the street where it stands, in what it wears or tries on. It is a double:
// that of the map walks on meanwhile, unseen. Nothing hides it. With this, all that goes again.
class FigureStage : public engine::Component {
 public:
  FigureStage(const field::Map& map, const state::GameWork& work) : map_(map), work_(work) {}

  // -- Set by the template
  engine::Wired<CloseUpCamera> m_Camera{"m_Camera"};
  float m_Distance = 0;  // from which the figure is seen at most

  void Dress(const state::SkinWork& skin);
  void PlayGesture();

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  field::CharacterObjectController* Double() const;

  const field::Map& map_;
  const state::GameWork& work_;
  field::ZoomLevelObserver::VisualLevel visualLevel_{};  // of the map, before
};

// Adds the stage with its camera.
FigureStage& AddFigureStage(Screen& screen, const CloseUpPose& pose);
// Fills the room: drags over it turn the camera around the figure. Whoever wants taps too listens to it.
ui::TouchReceiver& AddFigureTouch(engine::Object& room, FigureStage& stage);

}  // namespace screens
