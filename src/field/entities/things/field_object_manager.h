#pragma once

#include <glm/geometric.hpp>

#include "field/entities/things/display_mode.h"
#include "field/world/block_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

namespace field {

// Base of the managers of things on the map. T must have SetDisplayMode, SetHidden, and OnResetPosition,
// which is called when the world's origin moves. A T that can be tapped must also have SetEnabledOfCollider.
template <class T>
class FieldObjectManager : public BlockManager<T> {
 public:
  using BlockManager<T>::BlockManager;

  // Adds a listener for taps on things. It gets the thing's unique id, and is called as long as its owner
  // lives.
  using PointerClick = engine::Event<const std::string&>;
  template <class Owner>
  void AddListenerOfPointerClick(Owner& owner, PointerClick::Listener call) {
    onPointerClick_.Add(owner, std::move(call));
  }
  void OnPointerClick(const std::string& uniqId) { onPointerClick_.Raise(uniqId); }

  DisplayMode displayMode() const { return displayMode_; }
  virtual void SetDisplayMode(DisplayMode displayMode) {
    if (displayMode == std::exchange(displayMode_, displayMode)) return;
    ForEachActive([=](T& thing) { thing.SetDisplayMode(displayMode); });
  }

  // Hides the things in a circle, including those that appear there later, but not `spared`. A radius of 0
  // shows all again.
  void HideAround(const glm::vec3& place, float radius, const std::string& spared) {
    hidingPlace_ = place;
    hidingRadius_ = radius;
    spared_ = spared;
    ForEachActive([this](T& thing) { thing.SetHidden(IsHidden(thing)); });
  }
  // Enables or disables taps, also for things that appear later.
  void SetAllEnabledOfCollider(bool enabled) {
    enabledOfCollider_ = enabled;
    ForEachActive([=](T& thing) { thing.SetEnabledOfCollider(enabled); });
  }

  void OnStart() override {
    this->map_.centre->AddListenerOfReset(*this, [this](const glm::vec3& shift) { OnResetPosition(shift); });
  }
  // Moves all things with the world's origin, even parked ones, which may come back later.
  virtual void OnResetPosition(const glm::vec3& worldShift) {
    hidingPlace_ += worldShift;
    for (const auto* things : {&this->live(), &this->parked()})
      things->ForEach([&](const std::string&, T& thing) { thing.OnResetPosition(worldShift); });
  }

 protected:
  // Applies the common settings to a new thing.
  void Join(T& thing) const {
    thing.SetEnabledOfCollider(enabledOfCollider_);
    thing.SetDisplayMode(displayMode_);
    thing.SetHidden(IsHidden(thing));
  }
  template <class F>
  void ForEachActive(F&& visit) const {
    this->live().ForEach([&](const std::string&, T& thing) { visit(thing); });
  }

 private:
  bool IsHidden(const T& thing) const {
    return thing.uniqId() != spared_ && glm::distance(thing.position(), hidingPlace_) < hidingRadius_;
  }

  DisplayMode displayMode_ = DisplayMode::Off;
  bool enabledOfCollider_ = true;
  glm::vec3 hidingPlace_{0};
  float hidingRadius_ = 0;
  std::string spared_;
  PointerClick onPointerClick_;
};

}  // namespace field
