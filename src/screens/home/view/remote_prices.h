#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <string>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "state/game/game_work.h"

namespace field {
struct Map;
}

namespace screens {

// Shows the price on each block that can be painted remotely. It is red if the player has too few walking
// points.
class RemotePrices : public engine::Component {
 public:
  RemotePrices(const field::Map& map, const state::GameWork& work) : map_(map), work_(work) {}

  static constexpr int kMost = 32;  // most prices at a time: those nearest to the middle of the screen

  struct Tag {
    engine::Ref<engine::Rect> paper;
    engine::Ref<engine::Text> price;
    std::string blockId;  // empty while the tag isn't used
  };
  std::array<Tag, kMost> m_Tags;  // created by the template of the home screen

  bool IsShownOn(const std::string& blockId) const;
  // Returns the block whose price is shown at this point of the screen, or an empty id.
  std::string BlockAt(glm::vec2 screen) const;

  void OnUpdate() override;

 private:
  void Choose();

  const field::Map& map_;
  const state::GameWork& work_;
  float wait_ = 0;  // seconds until the blocks are chosen again
};

RemotePrices& AddRemotePrices(engine::Object& parent, const field::Map& map, const state::GameWork& work);

}  // namespace screens
