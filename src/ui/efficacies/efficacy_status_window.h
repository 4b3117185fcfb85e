#pragma once

#include "engine/canvas/canvas.h"
#include "ui/efficacies/efficacy_icon.h"

namespace ui {

// The icons of all running efficacies, in rows from the upper left.
class EfficacyStatusWindow : public engine::Component {
 public:
  struct EfficacyIconSetting {
    glm::vec2 distance{80, -80};  // distance between columns and between rows
    int columns = 4;              // icons in a row
    float margin = 16;
  };
  EfficacyIconSetting m_EfficacyIconSetting;

  // -- Parts of the template
  engine::Wired<engine::Canvas> m_EfficacyIconCanvas{"m_EfficacyIconCanvas"};
  engine::Wired<engine::Image> m_Image{"m_Image"};  // background of the icons in use
  engine::Wired<engine::Object> m_Root{"m_Root"};

  // Sets the icon at an index, and creates it if needed.
  void SetEfficacyIcon(int index, masterdata::EfficacyIconType iconType, std::int64_t appliedTime,
                       std::int32_t expireTime, std::function<void(int)> onPointerClick);
  // Hides all icons from index `count` on.
  void SetEfficacyIconCount(int count);

  // Raises the icons above other layers while one of them is being explained; -1: none.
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
