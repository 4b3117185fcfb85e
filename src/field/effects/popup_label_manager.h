#pragma once

#include <array>
#include <vector>

#include "engine/scene/object.h"
#include "ui/widgets/numbers_mesh.h"

namespace field {

struct Map;

// Builds a number that pops out of its place, rises more and more slowly, and fades.
ui::NumbersMesh& BuildPopupLabel(engine::Object& object, const ui::theme::Numerals& numerals);

// Shows numbers that rise from a place on the map, for what the player has gained or paid there. Each kind
// has a separate look and pool.
class PopupLabelManager : public engine::Component {
 public:
  explicit PopupLabelManager(const Map& map) : map_(map) {}

  enum class Kind { WalkingPoints, WalkStones, Count };

  // Shows a number. Returns false if its place is out of sight, and the player has to be informed in another
  // way.
  bool Add(Kind kind, int value, const glm::vec3& position);

  void OnCreate() override;

 private:
  using Label = engine::Ref<ui::NumbersMesh>;

  Label Activate(Kind kind);

  std::array<std::vector<Label>, static_cast<int>(Kind::Count)> idle_;
  const Map& map_;
};

}  // namespace field
