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

// Shows one thing on the map: as a model on the street, which characters look at, or as an icon on the flat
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
    ThingView::Manners manners = {};
    bool takesTaps = true;
    std::string name = {};        // shown on a label; may be empty
    int logoId = 0;               // beside the name; 0: none
    bool isNameOptional = false;  // the player may switch off such names
    bool isSought = false;        // the map was opened for this thing
    bool mayCover = false;        // the thing's icon is drawn even if it covers others
    float nameHeight = 0;         // height above the ground; 0: right above the model
    const char* halo = nullptr;   // an effect around the thing's icon
  };
  // Sets up a new thing, or one that is reused for something else.
  void Initialize(const std::string& uniqId, const Look& look, const glm::vec3& position);
  const std::string& uniqId() const { return uniqId_; }
  glm::vec3 position() const { return object().position(); }

  void SetDisplayMode(DisplayMode displayMode);
  void SetEnabledOfCollider(bool enabled);  // switches taps on or off
  void SetHidden(bool hidden);              // hides a thing that is in the way of a close-up
  void OnResetPosition(const glm::vec3& worldShift);

  // Sets the state. With `glitters`, stars rise from the thing.
  void SetState(ThingState state, bool glitters = false);
  void SetSought(bool isSought);  // sets whether the map is open for this thing
  void Become(int modelId);       // changes the model, with a hop
  const Look& look() const { return look_; }
  ThingView& view() const { return *view_; }
  void Appear();  // makes a new thing grow out of the ground, with a ring of light and a sound

  // Called with the thing's unique id when it is tapped.
  std::function<void(const std::string&)> onPointerClick;

  std::string name() const override { return fmt::format("thing {}", fmt::ptr(this)); }
  glm::vec3 lookPosition() const override { return view_->place() + glm::vec3(0, view_->height() / 2, 0); }

  void Activate() override { SetActive(true, isHidden_); }
  void Deactivate() override { SetActive(false, isHidden_); }
  void OnPointerClick(engine::PointerEvent& event) override;
  void OnCreate() override;
  void OnEnable() override { Show(); }
  void OnDisable() override;

 protected:
  const Map& map_;

  DisplayMode displayMode() const { return displayMode_; }
  // Sets the name and logo, which show after the next SetState.
  void SetLabel(std::string name, int logoId) {
    look_.name = std::move(name);
    look_.logoId = logoId;
  }
  void SetMayCover(bool mayCover) { look_.mayCover = mayCover; }  // also shows after the next SetState

 private:
  void SetActive(bool active, bool hidden);
  void Show();
  void ShowEffects();

  std::string uniqId_;
  Look look_;
  ThingState state_ = ThingState::Plain;
  DisplayMode displayMode_ = DisplayMode::Off;
  bool enabledOfCollider_ = true, glitters_ = false;
  bool isActive_ = true, isHidden_ = false;
  EffectManager::Player glitter_, halo_;
  engine::Ref<ThingView> view_;
  engine::Ref<engine::Volume> touchCollider_;
};

}  // namespace field
