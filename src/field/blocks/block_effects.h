#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>

#include "engine/geo/geo_point.h"

namespace field {

// What blocks set off elsewhere in the game. Whoever shows or plays it fills in the call; an empty one is a
// thing that nobody shows.
struct BlockEffects {
  static BlockEffects& Current() {
    static BlockEffects effects;
    return effects;
  }

  std::function<void(std::string_view soundId)> playSound;
  std::function<void()> vibratePaint;
  std::function<void(const std::string& blockId, const glm::vec3& position)> setMinimumMark;
  std::function<void(const std::string& blockId)> unsetMinimumMark;
  std::function<void(const std::string& blockId, bool visible)> setThingsVisible;  // its box and its place
  std::function<void(bool visible)> setNotesVisible;  // all: a note may stand anywhere

  // Boxes that stand on blocks until these are painted. Adding one answers true when it waits to hear how
  // much of its section is painted; putSectionPercents asks for that.
  std::function<bool(const std::string& blockId, const std::string& sectionId,
                     const engine::GeoPoint& location, int boxId)>
      addCriterionBox;
  std::function<void(const std::string& blockId)> removeCriterionBox;
  std::function<void(const std::string& sectionId)> addSectionBlock;  // some of it is painted
  std::function<void()> putSectionPercents;
};

}  // namespace field
