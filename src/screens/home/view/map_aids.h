#pragma once

#include <functional>

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "ui/tweens/tweens.h"

namespace field {
struct Map;
}

namespace screens {

// Back to the player, north up, as the player walks, nearer and farther; with what has changed by them, which
// is told for a moment, and the mark in the middle of the map while that is dragged.
class MapAids : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Button> m_ResetCamera{"m_ResetCamera"}, m_ButtonCompass{"m_ButtonCompass"},
      m_ButtonGyro{"m_ButtonGyro"}, m_ButtonPlus{"m_ButtonPlus"}, m_ButtonMinus{"m_ButtonMinus"};
  engine::Wired<engine::Object> m_CompassArrow{"m_CompassArrow"}, m_TargetBase{"m_TargetBase"};
  engine::Wired<engine::Text> m_ZoomLevelText{"m_ZoomLevelText"};
  engine::Wired<ui::TweenAnimation> m_ZoomLevelTweenAlpha{"m_ZoomLevelTweenAlpha"};

  void SetFreeCamera(bool isFree, bool isUsable);  // the way back to the player stands out
  void SetGyro(bool isOn, bool isUsable);          // the map turns with the player
  void TellGyro(bool isOn);
  void SetCompassAngle(float degrees);
  void SetZoomLevel(bool canGoCloser, bool canGoFarther, int level);
  void HideZoomLevel();
  void SetMapTarget(bool isShown) { m_TargetBase->SetActive(isShown); }

 private:
  void Tell(const std::string& text);

  int zoomLevel_ = -1;  // the one last shown; the first isn't told
};

// Where the way from the middle, 0, meets the edge of a room around it.
glm::vec2 EdgeOnTheWay(const glm::vec2& way, const engine::Area& room);

// Where the guide below moves, seen from the middle: clear of all controls and notices.
inline constexpr float kGuideSize = 72;
engine::Area GuideRoom(glm::vec2 screen);

// A flag around the middle of the screen that points to the next of the last unpainted blocks, and on a tap
// moves the map there.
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
