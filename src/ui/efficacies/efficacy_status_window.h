#pragma once

#include "engine/canvas/canvas.h"
#include "ui/efficacies/efficacy_icon.h"

namespace ui {

// The signs of all efficacies that run, in rows from the upper left.
class EfficacyStatusWindow : public engine::Component {
 public:
  struct EfficacyIconSetting {
    glm::vec2 distance{80, -80};  // of columns and rows
    int columns = 4;              // icons in a row
    float margin = 16;
  };
  EfficacyIconSetting m_EfficacyIconSetting;

  // -- Parts of the template
  engine::Wired<engine::Canvas> m_EfficacyIconCanvas{"m_EfficacyIconCanvas"};
  engine::Wired<engine::Image> m_Image{"m_Image"};  // behind those that are in use
  engine::Wired<engine::Object> m_Root{"m_Root"};

  // A new sign where there is none at that place yet.
  void SetEfficacyIcon(int index, masterdata::EfficacyIconType iconType, std::int64_t appliedTime,
                       std::int32_t expireTime, std::function<void(int)> onPointerClick);
  // Hides all behind the first ones.
  void SetEfficacyIconCount(int count);

  // Lifts the signs above other layers, as long as one of them is talked about; -1: none.
  void ShowEfficacyIcon(int index);
  void HideEfficacyIcon();
  int GetEfficacyIconIndex() const { return efficacyIconIndex_; }

  void OnUpdate() override;

 private:
  std::vector<engine::Ref<EfficacyIcon>> icons_;
  int efficacyIconIndex_ = -1;
};

EfficacyStatusWindow& AddEfficacyStatusWindow(engine::Object& parent);

}  // namespace ui
