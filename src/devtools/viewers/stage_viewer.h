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

  bool m_IsCameraFixed = false;  // it looks from the front, whatever the mouse does

  void Zoom(float notches);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  void SetUp() override;
  // Looks at something of this size from the front.
  void LookAt(float size);
  void LookFromTheFront() { LookAt(m_Size); }
  void AddStageSettings();  // to the page, where the viewer has cleared it

 private:
  void SetOnStreet(bool isOnStreet);
  void SetDark(bool isDark);
  void PlaceCamera();

  engine::Ref<ui::Viewport> m_Viewport;  // the field is drawn in the room alone
  float m_Size = 7, m_Distance = 0;
  glm::vec3 m_Middle{0};
  glm::vec2 m_Pointer{0};
  bool m_IsMoving = false;  // by the right button
  bool m_IsOnStreet = false;
};

void BuildStage(StageViewer& viewer);

}  // namespace devtools
