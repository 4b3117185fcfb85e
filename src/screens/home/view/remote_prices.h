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
  RemotePrices(const field::Map& map, const state::GameWork& work) : m_Map(map), m_Work(work) {}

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

  const field::Map& m_Map;
  const state::GameWork& m_Work;
  float m_Wait = 0;  // seconds until the next look at the blocks
};

RemotePrices& AddRemotePrices(engine::Object& parent, const field::Map& map, const state::GameWork& work);

}  // namespace screens
