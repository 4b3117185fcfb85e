#pragma once

#include <functional>

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "ui/tweens/tweens.h"

namespace field {
struct Map;
}

namespace screens {

// The buttons that move the camera back to the player, turn the map to the north or with the player, and
// zoom. A short text names each change for a moment; a mark shows the middle of the map while the player
// drags it.
class MapAids : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Button> m_ResetCamera{"m_ResetCamera"}, m_ButtonCompass{"m_ButtonCompass"},
      m_ButtonGyro{"m_ButtonGyro"}, m_ButtonPlus{"m_ButtonPlus"}, m_ButtonMinus{"m_ButtonMinus"};
  engine::Wired<engine::Object> m_CompassArrow{"m_CompassArrow"}, m_TargetBase{"m_TargetBase"};
  engine::Wired<engine::Text> m_ZoomLevelText{"m_ZoomLevelText"};
  engine::Wired<ui::TweenAnimation> m_ZoomLevelTweenAlpha{"m_ZoomLevelTweenAlpha"};

  void SetFreeCamera(bool isFree, bool isUsable);  // free: highlights the button that returns to the player
  void SetGyro(bool isOn, bool isUsable);          // on: the map turns with the player
  void TellGyro(bool isOn);
  void SetCompassAngle(float degrees);
  void SetZoomLevel(bool canGoCloser, bool canGoFarther, int level);
  void HideZoomLevel();
  void SetMapTarget(bool isShown) { m_TargetBase->SetActive(isShown); }

 private:
  void Tell(const std::string& text);

  int zoomLevel_ = -1;  // the last level that was set; the first one isn't shown
};

// Returns the point where a line from the middle of the screen, (0, 0), in the direction `way` meets the edge
// of the room.
glm::vec2 EdgeOnTheWay(const glm::vec2& way, const engine::Area& room);

inline constexpr float kGuideSize = 72;
// Returns the part of the screen in which PaintGuide moves, clear of all controls and notices. Its origin is
// the middle of the screen.
engine::Area GuideRoom(glm::vec2 screen);

// A flag around the middle of the screen that points to one of the last unpainted blocks. A tap on it moves
// the map to that block.
class PaintGuide : public engine::Component {
 public:
  explicit PaintGuide(const field::Map& map) : map_(map) {}

  engine::Wired<engine::Button> m_Button{"m_Button"};
  engine::Wired<engine::Object> m_Tip{"m_Tip"};
  void OnCreate() override;
  void OnUpdate() override;

 private:
  const field::Map& map_;
};

MapAids& AddMapAids(engine::Object& room, engine::Object& group);
void AddPaintGuide(engine::Object& room, const field::Map& map);

}  // namespace screens
