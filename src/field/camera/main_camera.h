#pragma once

#include <functional>

#include "engine/render/camera.h"

namespace field {

// The layer for the figure and the sky. The map shows it with all other layers; the screen for creating a
// player shows nothing else.
inline constexpr int kFigureLayer = 29;

// The camera that draws the map. Only its late-update listener moves it: the field camera's rig, or the rig
// of a screen that shows something close up. The fog follows from where it looks. A component of the object
// with its engine::Camera.
class MainCamera : public engine::Component {
 public:
  static constexpr float kFarPlane = 3000;

  enum Mode {
    None = 0,
    Flight = 2,          // the flat map
    Percent = 4,         // region maps: the map moves and shrinks below a camera that stays
    PlayerCreation = 8,  // only the figure layer, whatever else is set; the player's position stands still
  };
  void SetMode(Mode mode, bool on);
  bool IsMode(int modes) const { return (mode_ & modes) != 0; }
  int GetMode() const { return mode_; }

  using LateUpdate = std::function<void(MainCamera&)>;
  void SetListenerOfLateUpdate(LateUpdate call) { onLateUpdate_ = std::move(call); }
  bool hasListenerOfLateUpdate() const { return onLateUpdate_ != nullptr; }

  engine::Object& cacheTransform() const { return object(); }
  engine::Camera& cacheCamera() const { return *mainCamera_; }

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::Camera> mainCamera_;
  LateUpdate onLateUpdate_;
  int mode_ = None;
  std::uint32_t cullingMaskDefault_ = 0;
};

}  // namespace field
