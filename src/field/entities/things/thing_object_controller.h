#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>

#include "engine/canvas/pointer.h"
#include "engine/render/volume.h"
#include "field/effects/effect_manager.h"
#include "field/entities/things/display_mode.h"
#include "field/entities/things/thing_view.h"
#include "field/world/block_manager.h"
#include "field/world/look_points.h"

namespace field {

struct Map;

// One thing that stands on the field: a model near the ground, to which heads turn, or an icon on the flat
// map. Belongs to the pool of its manager.
class ThingObjectController : public engine::Component,
                              public IBlock,
                              public ILookPoint,
                              public engine::ClickHandler {
 public:
  explicit ThingObjectController(const Map& map) : map_(map) {}

  struct Look {
    int modelId = 0;
    float scale = 1;
    bool turns = true;  // towards the viewer
    bool takesTaps = true;
    std::string name = {};        // on a label, where it has one
    int logoId = 0;               // beside the name; 0: none
    bool isNameOptional = false;  // the player may switch off such names
    bool isSought = false;        // the map is there for this one
    float nameHeight = 0;         // over the ground; 0: right above the model
    const char* halo = nullptr;   // an effect around its icon
  };
  // From the start: as if it had just been made.
  void Initialize(const std::string& uniqId, const Look& look, const glm::vec3& position);
  const std::string& uniqId() const { return uniqId_; }
  glm::vec3 position() const { return object().position(); }

  void SetDisplayMode(DisplayMode displayMode);
  void SetEnabledOfCollider(bool enabled);  // taps on or off
  void SetHidden(bool hidden);              // stands in the way of something, with all that belongs to it
  void OnResetPosition(const glm::vec3& worldShift);

  // What can be done here: something now, nothing for the moment, or neither. From a glittering one stars
  // rise.
  enum class State { Plain, Lively, Pale };
  void SetState(State state, bool glitters = false);
  void Become(int modelId);  // another model from now on, with a hop
  const Look& look() const { return look_; }
  ThingView& view() const { return *view_; }
  void Appear();  // new on the map: grows out of the ground, with a ring of light and a sound

  // Gets the unique id.
  std::function<void(const std::string&)> onPointerClick;

  std::string name() const override { return fmt::format("thing {}", fmt::ptr(this)); }
  glm::vec3 lookPosition() const override { return position() + glm::vec3(0, view_->height() / 2, 0); }

  void Activate() override { SetActive(true, isHidden_); }
  void Deactivate() override { SetActive(false, isHidden_); }
  void OnPointerClick(engine::PointerEvent& event) override;
  void OnCreate() override;
  void OnEnable() override { Show(); }
  void OnDisable() override;

 protected:
  const Map& map_;

  DisplayMode displayMode() const { return displayMode_; }
  // Seen with the next state.
  void SetLabel(std::string name, int logoId) {
    look_.name = std::move(name);
    look_.logoId = logoId;
  }
  void SetSought(bool isSought) { look_.isSought = isSought; }

 private:
  void SetActive(bool active, bool hidden);
  void Show();
  void ShowEffects();

  std::string uniqId_;
  Look look_;
  State state_ = State::Plain;
  DisplayMode displayMode_ = DisplayMode::Off;
  bool enabledOfCollider_ = true, glitters_ = false;
  bool isActive_ = true, isHidden_ = false;
  EffectManager::Player glitter_, halo_;
  engine::Ref<ThingView> view_;
  engine::Ref<engine::Volume> touchCollider_;
};

}  // namespace field
