#pragma once

#include "devtools/viewers/viewer.h"
#include "screens/kit/close_up_camera.h"
#include "ui/gestures/viewport.h"

namespace devtools {

// A viewer for 3D models and effects, on a separate stage or on the street beside the player. Dragging turns
// the camera; with the right mouse button, it moves the camera. The wheel zooms.
class StageViewer : public Viewer {
 public:
  using Viewer::Viewer;

  // -- Parts of the template
  engine::Wired<screens::CloseUpCamera> m_Camera{"m_Camera"};
  engine::Wired<engine::Object> m_Stand{"m_Stand"};  // parent of the thing on show
  engine::Wired<engine::Object> m_Floor{"m_Floor"};
  engine::Wired<engine::Object> m_Darkness{"m_Darkness"};  // replaces floor and sky

  bool isCameraFixed = false;  // keeps the view from the front, and ignores the mouse

  void Zoom(float notches);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  void SetUp() override;
  // Places the camera in front of the stage, so that something of this size fits into the view.
  void LookAt(float size);
  void LookFromTheFront() { LookAt(size_); }
  void AddStageSettings();  // viewers that clear the page of settings must call this again

 private:
  void SetOnStreet(bool isOnStreet);
  void SetDark(bool isDark);
  void PlaceCamera();

  engine::Ref<ui::Viewport> viewport_;  // limits the 3D scene to the room of the viewer
  float size_ = 7, distance_ = 0;
  glm::vec3 middle_{0};
  glm::vec2 pointer_{0};
  bool isMoving_ = false;  // whether the right mouse button is moving the camera
  bool isOnStreet_ = false;
};

void BuildStage(StageViewer& viewer);

}  // namespace devtools
