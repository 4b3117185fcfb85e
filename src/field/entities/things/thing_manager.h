#pragma once

#include "field/entities/things/field_object_manager.h"
#include "field/entities/things/thing_object_controller.h"

namespace field {

// What FieldThings asks of each manager of things.
class IThingManager {
 public:
  virtual ~IThingManager() = default;

  // From now on shows what the registry of its kind announces, where there is one.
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

// In the world, as it stands now.
glm::vec3 PlaceOf(const Map& map, const engine::GeoPoint& location);

}  // namespace field
