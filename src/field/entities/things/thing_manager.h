#pragma once

#include "field/entities/things/field_object_manager.h"
#include "field/entities/things/thing_object_controller.h"

namespace field {

// Interface through which FieldThings controls each manager of things.
class IThingManager {
 public:
  virtual ~IThingManager() = default;

  // Starts to show the things that the manager's registry announces, if it has a registry.
  virtual void FollowRegistry() {}
  virtual void SetDisplayMode(DisplayMode displayMode) = 0;
  virtual void HideAround(const glm::vec3& place, float radius, const std::string& spared) = 0;
};

// Shows one kind of things.
template <class T = ThingObjectController>
class ThingManager : public FieldObjectManager<T>, public IThingManager {
  using Base = FieldObjectManager<T>;

 public:
  using Base::Base;

  // Marks the thing for which the map is open. It has priority over all others. Empty: none.
  void Seek(const std::string& uniqId) {
    if (uniqId == sought_) return;
    sought_ = uniqId;
    this->ForEachActive([&](T& thing) { thing.SetSought(thing.uniqId() == uniqId); });
  }

  void SetDisplayMode(DisplayMode displayMode) override { Base::SetDisplayMode(displayMode); }
  void HideAround(const glm::vec3& place, float radius, const std::string& spared) override {
    Base::HideAround(place, radius, spared);
  }

 protected:
  void Join(T& thing) const {
    thing.SetSought(thing.uniqId() == sought_);
    Base::Join(thing);
  }

 private:
  std::string sought_;
};

// Returns the current position of a location in the world.
glm::vec3 PlaceOf(const Map& map, const engine::GeoPoint& location);

}  // namespace field
