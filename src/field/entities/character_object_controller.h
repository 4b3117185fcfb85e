#pragma once

#include <optional>
#include <string>

#include "engine/canvas/pointer.h"
#include "engine/scene/animator.h"
#include "field/entities/head_look.h"
#include "field/entities/player_circle.h"
#include "field/entities/rigidbody_controller.h"
#include "field/entities/things/display_mode.h"
#include "field/world/block_manager.h"

namespace field {

struct Map;

// One character on the field: a figure that walks to where it is sent, with the player's circle around it.
// Belongs to the pool of the character object manager.
class CharacterObjectController : public RigidbodyController, public IBlock, public engine::ClickHandler {
 public:
  explicit CharacterObjectController(const Map& map) : m_Map(map) {}

  // A new figure, at once at the place.
  void Initialize(const std::string& uniqId, int prefabId, const glm::vec3& position);
  void Dress(int prefabId);  // in another skin, where it stands
  const std::string& uniqId() const { return m_UniqId; }
  void SetDisplayMode(DisplayMode displayMode);

  PlayerCircle& playerCircle() const { return *m_PlayerCircle; }
  engine::Object& overhead() const { return *m_Overhead; }  // a node above the head, for cameras
  engine::Object* GetViewTransform() const { return m_View ? &m_View->object() : nullptr; }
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
  void SetFloatForSpeed(float ratio) override;

 private:
  void RestartIdleTimer();
  void UpdateMotion(float seconds);
  void UpdateHeadLook(float seconds);

  const Map& m_Map;
  std::string m_UniqId;
  engine::Ref<engine::Object> m_Stand, m_Overhead;
  engine::Ref<engine::Animator> m_View;  // the figure
  engine::Ref<PlayerCircle> m_PlayerCircle;
  DisplayMode m_DisplayMode = DisplayMode::Display3D;
  int m_PrefabId = 0;  // of its skin
  std::optional<HeadLook> m_HeadLook;
  float m_IdleTime = 0;                     // seconds until it waves, when it only stands
  float m_BlinkTime = 0;                    // seconds until it blinks
  float m_SpeedRatio = 0, m_Briskness = 0;  // as its move wants it, and as it is shown
  float m_Pace = 0;                         // metres a second, the mean of the last moment
  float m_Round = 0;                        // how much of two steps it has done
};

}  // namespace field
