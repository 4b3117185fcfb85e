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

// One character on the field: a figure that walks to where it is sent, with the player's circle around it.
// Belongs to the pool of the character object manager.
class CharacterObjectController : public RigidbodyController, public IBlock, public engine::ClickHandler {
 public:
  explicit CharacterObjectController(const Map& map) : map_(map) {}

  // A new figure, at once at the place.
  void Initialize(const std::string& uniqId, int prefabId, const glm::vec3& position);
  void Dress(int prefabId);  // in another skin, where it stands
  const std::string& uniqId() const { return uniqId_; }
  void SetDisplayMode(DisplayMode displayMode);

  PlayerCircle& playerCircle() const { return *playerCircle_; }
  engine::Object& overhead() const { return *overhead_; }  // a node above the head, for cameras
  engine::Object* GetViewTransform() const { return view_ ? &view_->object() : nullptr; }
  glm::vec3 GetMiddle() const;    // of what is seen of it
  void SetViewAppeal(int index);  // plays one of its gestures
  bool headLookMode = false;      // its head turns to what is near

  void TakeCamera();  // which follows it from now on, until the player drags the map away

  void OnPointerClick(engine::PointerEvent&) override;  // on its face, from afar

  void UpdateView();  // once a frame, after all movement

  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }

  void OnCreate() override;
  void OnDisable() override;

 protected:
  void SetBriskness(float ratio) override;

 private:
  void RestartIdleTimer();
  void UpdateMotion(float seconds);
  void UpdateHeadLook(float seconds);

  const Map& map_;
  std::string uniqId_;
  engine::Ref<engine::Object> stand_, overhead_;
  engine::Ref<engine::Animator> view_;  // the figure
  engine::Ref<PlayerCircle> playerCircle_;
  DisplayMode displayMode_ = DisplayMode::Display3D;
  int prefabId_ = 0;  // of its skin
  std::optional<HeadLook> headLook_;
  float idleTime_ = 0;                    // seconds until it waves, when it only stands
  float blinkTime_ = 0;                   // seconds until it blinks
  float speedRatio_ = 0, briskness_ = 0;  // as its move wants it, and as it is shown
  float pace_ = 0;                        // metres a second, the mean of the last moment
  float round_ = 0;                       // how much of two steps it has done
};

}  // namespace field
