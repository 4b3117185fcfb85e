#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace ui {

// Shows a client text, with its mark-up, in the label of its object, and updates it when the language
// changes.
class Localize : public engine::Component {
 public:
  // Without an id, the label keeps its text.
  explicit Localize(std::string id = "") : id_(std::move(id)) {}

  // Shows another client text immediately.
  void SetId(const std::string& id);
  const std::string& id() const { return id_; }
  // Shows a text that isn't a client text, until the next refresh.
  void SetValue(const std::string& text);
  void OnLocalize();

  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  std::string id_;
  bool started_ = false;
  std::uint64_t listener_ = 0;
};

}  // namespace ui
