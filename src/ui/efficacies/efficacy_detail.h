#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/efficacies/efficacy_icon.h"

namespace ui {

// Shows what an efficacy does and how long it lasts. Only one is open at a time; a tap closes it.
class EfficacyDetail : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "EfficacyDetail", .layer = "Root Foreground"};

  struct Parameter {
    std::string name{}, description{};
    masterdata::EfficacyIconType iconType;
    std::int64_t appliedTime = 0;  // Unix seconds
    std::int32_t expireTime = 0;   // seconds; 0: no end
    std::function<void()> onClosed{};
    bool block = true;  // blocks touches on everything below
  };
  static void Show(Parameter efficacy);
  static void Hide();

  // -- Parts of the template
  engine::Wired<engine::Object> m_Background{"m_Background"}, m_TimePlate{"m_TimePlate"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextDescription{"m_TextDescription"},
      m_TextTime{"m_TextTime"};
  engine::Wired<EfficacyIcon> m_EfficacyIcon{"m_EfficacyIcon"};
  void OnPointerClick() { Decide(nullptr); }

  EfficacyDetail() : Dialog(kKind) {}
  void OnUpdate() override;

 private:
  void OnBackKey() override { OnPointerClick(); }
  void OnClosed() override;

  std::function<void()> onClosed_;
};

// Registers the window. Called once, at start-up.
void AddEfficacyTemplates();

}  // namespace ui
