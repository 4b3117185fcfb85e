#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace ui {

// Shows a client text in the label of its object, with its mark-up, and follows the language.
class Localize : public engine::Component {
 public:
  // Without an id the label keeps its words.
  explicit Localize(std::string id = "") : id_(std::move(id)) {}

  // Shows another text, at once.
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
