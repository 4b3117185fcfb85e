#pragma once

#include <array>
#include <string>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "state/game/game_work.h"

namespace field {
struct Map;
}

namespace screens {

// What the blocks that can be painted from afar cost, written on them; red where the points don't suffice.
class RemotePrices : public engine::Component {
 public:
  RemotePrices(const field::Map& map, const state::GameWork& work) : map_(map), work_(work) {}

  static constexpr int kMost = 32;  // the nearest to the middle of the screen

  struct Tag {
    engine::Ref<engine::Rect> paper;
    engine::Ref<engine::Text> price;
    std::string blockId;  // empty while it isn't used
  };
  std::array<Tag, kMost> m_Tags;  // of the template

  bool IsShownOn(const std::string& blockId) const;

  void OnUpdate() override;

 private:
  void Choose();

  const field::Map& map_;
  const state::GameWork& work_;
  float wait_ = 0;  // seconds until the next look at the blocks
};

RemotePrices& AddRemotePrices(engine::Object& parent, const field::Map& map, const state::GameWork& work);

}  // namespace screens
