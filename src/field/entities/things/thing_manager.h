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

  void SetDisplayMode(DisplayMode displayMode) override { Base::SetDisplayMode(displayMode); }
  void HideAround(const glm::vec3& place, float radius, const std::string& spared) override {
    Base::HideAround(place, radius, spared);
  }
};

// Returns the current position of a location in the world.
glm::vec3 PlaceOf(const Map& map, const engine::GeoPoint& location);

}  // namespace field
