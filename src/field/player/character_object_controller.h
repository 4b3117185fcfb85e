#pragma once

#include <optional>
#include <string>

#include "engine/canvas/pointer.h"
#include "engine/scene/animator.h"
#include "field/entities/things/display_mode.h"
#include "field/player/head_look.h"
#include "field/player/player_circle.h"
#include "field/player/rigidbody_controller.h"
#include "field/world/block_manager.h"

namespace field {

struct Map;

// Shows one character on the map: a figure that walks to where it is sent, with the player's circle around
// it. Belongs to the pool of the CharacterObjectManager.
class CharacterObjectController : public RigidbodyController, public IBlock, public engine::ClickHandler {
 public:
  explicit CharacterObjectController(const Map& map) : map_(map) {}

  // Sets up a character with a new figure, directly at a position.
  void Initialize(const std::string& uniqId, int prefabId, const glm::vec3& position);
  void Dress(int prefabId);  // changes the skin
  const std::string& uniqId() const { return uniqId_; }
  void SetDisplayMode(DisplayMode displayMode);

  PlayerCircle& playerCircle() const { return *playerCircle_; }
  engine::Object& overhead() const { return *overhead_; }  // a node above the head, for cameras
  engine::Object* GetViewTransform() const { return view_ ? &view_->object() : nullptr; }
  glm::vec3 GetMiddle() const;    // middle of the visible figure
  void SetViewAppeal(int index);  // plays one of the figure's gestures
  bool headLookMode = false;      // whether the head turns to nearby things

  void TakeCamera();  // makes the camera follow the character, until the player drags the map

  void OnPointerClick(engine::PointerEvent&) override;  // a tap on the character's icon, when zoomed out

  void UpdateView();  // called once a frame, after all movement

  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }

  void OnCreate() override;
  void OnDisable() override;

 protected:
  void SetBriskness(float ratio) override;

 private:
  void RestartIdleTimer();
  void KeepClearOfNames();
  void UpdateMotion(float seconds);
  void UpdateHeadLook(float seconds);

  const Map& map_;
  std::string uniqId_;
  engine::Ref<engine::Object> stand_, overhead_;
  engine::Ref<engine::Animator> view_;  // the figure
  engine::Ref<engine::Object> boat_;    // below the figure
  engine::Ref<PlayerCircle> playerCircle_;
  DisplayMode displayMode_ = DisplayMode::Display3D;
  int prefabId_ = 0;  // number of the skin's model
  std::optional<HeadLook> headLook_;
  float idleTime_ = 0;                    // seconds until the figure waves, if it stands still
  float blinkTime_ = 0;                   // seconds until the figure blinks
  float speedRatio_ = 0, briskness_ = 0;  // 0 standing, 1 walking: of the move, and smoothed for the figure
  float pace_ = 0;                        // metres per second, smoothed
  float round_ = 0;                       // position in a cycle of two steps, 0 to 1
};

}  // namespace field
