#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/names.h"
#include "engine/canvas/pointer.h"

namespace ui {

// Holds the buttons with which the player answers what is in front, or is on the only one. While they fade
// in, the back key is locked, too. A single answer can't be chosen by mistake, so it accepts quick taps. It
// also accepts the Return key, once the player has had time to see it.
class Answers : public engine::Decision {
 public:
  engine::Ref<engine::Button> m_Further;  // leads further, and is no answer if there is another button

  void OnUpdate() override;
  void OnDisable() override { backKey_ = nullptr; }

 private:
  bool isChoice() const override { return buttons().size() > 1; }
  std::vector<engine::Button*> buttons() const;

  std::shared_ptr<void> backKey_;
};

}  // namespace ui
