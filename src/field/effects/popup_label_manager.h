#pragma once

#include <array>
#include <vector>

#include "engine/scene/object.h"
#include "ui/widgets/numbers_mesh.h"

namespace field {

struct Map;

// Comes out of its place when it is set up, rises more and more slowly, and fades.
ui::NumbersMesh& BuildPopupLabel(engine::Object& object, const ui::theme::Numerals& numerals);

// Numbers that rise from a place on the map: what something there has brought, or cost. Each kind has a look
// and a pool of its own.
class PopupLabelManager : public engine::Component {
 public:
  explicit PopupLabelManager(const Map& map) : map_(map) {}

  enum class Kind { WalkingPoints, WalkStones, Count };

  // False where nobody would see it: the player has to be told in another way.
  bool Add(Kind kind, int value, const glm::vec3& position);

  void OnCreate() override;

 private:
  using Label = engine::Ref<ui::NumbersMesh>;

  Label Activate(Kind kind);

  std::array<std::vector<Label>, static_cast<int>(Kind::Count)> idle_;
  const Map& map_;
};

}  // namespace field
