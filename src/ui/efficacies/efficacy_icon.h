#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "engine/text/colour.h"
#include "masterdata/tables/efficacies.h"
#include "ui/theme/shapes.h"

namespace ui {

struct EfficacyLook {
  theme::Icon icon;
  engine::Colour colour;
};
std::optional<EfficacyLook> LookOf(masterdata::EfficacyIconType type);  // empty if the type is unknown

// The round icon of an efficacy. It fills clockwise while the efficacy runs out.
class EfficacyIcon : public engine::Component {
 public:
  enum class Size { L, M, S, SS };

  // -- Parts of the template
  engine::Wired<engine::Image> m_ImageBackward{"m_ImageBackward"}, m_ImageForward{"m_ImageForward"},
      m_ImageIcon{"m_ImageIcon"};
  engine::Wired<engine::Button> m_Button{"m_Button"};

  void SetSize(Size size);
  void SetEnabledOfButton(bool value);
  // Sets the type, the start in Unix seconds, and the duration in seconds. Ignored if the type is unknown.
  void SetEfficacyIconType(masterdata::EfficacyIconType iconType, std::int64_t appliedTime,
                           std::int32_t expireTime);
  void UpdateTime(std::int64_t currentTime);

  std::int64_t appliedTime() const { return appliedTime_; }
  std::int32_t expireTime() const { return expireTime_; }

 private:
  std::int64_t appliedTime_ = 0;
  std::int32_t expireTime_ = 0;
};

EfficacyIcon& AddEfficacyIcon(engine::Object& parent, EfficacyIcon::Size size);

}  // namespace ui
