#pragma once

#include "devtools/viewers/viewer.h"
#include "screens/kit/close_up_camera.h"
#include "ui/gestures/viewport.h"

namespace devtools {

// A viewer for what stands in space: on a stage of its own, or on the street beside the player. Drags turn
// the camera, the right button moves it, and the wheel brings it closer.
class StageViewer : public Viewer {
 public:
  using Viewer::Viewer;

  // -- Parts of the template
  engine::Wired<screens::CloseUpCamera> m_Camera{"m_Camera"};
  engine::Wired<engine::Object> m_Stand{"m_Stand"};  // gets what is shown
  engine::Wired<engine::Object> m_Floor{"m_Floor"};
  engine::Wired<engine::Object> m_Darkness{"m_Darkness"};  // instead of floor and sky

  bool isCameraFixed = false;  // it looks from the front, whatever the mouse does

  void Zoom(float notches);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  void SetUp() override;
  // Looks at something of this size from the front.
  void LookAt(float size);
  void LookFromTheFront() { LookAt(size_); }
  void AddStageSettings();  // to the page, where the viewer has cleared it

 private:
  void SetOnStreet(bool isOnStreet);
  void SetDark(bool isDark);
  void PlaceCamera();

  engine::Ref<ui::Viewport> viewport_;  // the field is drawn in the room alone
  float size_ = 7, distance_ = 0;
  glm::vec3 middle_{0};
  glm::vec2 pointer_{0};
  bool isMoving_ = false;  // by the right button
  bool isOnStreet_ = false;
};

void BuildStage(StageViewer& viewer);

}  // namespace devtools
