#include "ui/efficacies/efficacy_icon.h"

#include <array>

#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using masterdata::EfficacyIconType;
using theme::Icon;

namespace {

constexpr float kDisc = 120;  // size of the largest disc

}  // namespace

std::optional<EfficacyLook> LookOf(EfficacyIconType type) {
  switch (type) {  // without a default, so that the compiler reports a missing case
    case EfficacyIconType::UpCircle:
      return EfficacyLook{Icon::Widen, theme::kPrimary};
    case EfficacyIconType::AutoPaint:
      return EfficacyLook{Icon::Brush, theme::kPrimary};
    case EfficacyIconType::BackgroundPaint:
      return EfficacyLook{Icon::Walk, theme::kAccent};
  }
  return std::nullopt;
}

void EfficacyIcon::SetSize(Size size) {
  constexpr std::array kScales{1.f, .6f, .36f, .26f};
  const auto index = static_cast<std::size_t>(size);
  object().SetLocalScale(glm::vec3(index < kScales.size() ? kScales[index] : 1));
}

void EfficacyIcon::SetEnabledOfButton(bool value) {
  m_Button->SetEnabled(value);
  m_ImageBackward->SetTakesHits(value);
}

void EfficacyIcon::SetEfficacyIconType(EfficacyIconType iconType, std::int64_t appliedTime,
                                       std::int32_t expireTime) {
  const auto look = LookOf(iconType);
  if (!look) return;
  m_ImageForward->SetColour(look->colour);
  m_ImageIcon->SetSprite(theme::Picture(look->icon));
  appliedTime_ = appliedTime;
  expireTime_ = expireTime;
}

void EfficacyIcon::UpdateTime(std::int64_t currentTime) {
  const float passed = static_cast<float>(currentTime - appliedTime_);
  m_ImageForward->SetFillAmount(expireTime_ > 0 ? std::clamp(passed / expireTime_, 0.f, 1.f) : 0);
}

EfficacyIcon& AddEfficacyIcon(Object& parent, EfficacyIcon::Size size) {
  Object& object = Object::Create("EfficacyIcon", &parent);
  RectOf(object).SetSizeDelta(glm::vec2(kDisc));
  auto& icon = object.Add<EfficacyIcon>();
  Image& back = theme::AddArea(object, "Backward", glm::vec2(kDisc), theme::Rgb(0x4B6B7C), kDisc / 2);
  Image& front = theme::AddArea(object, "Forward", glm::vec2(kDisc), theme::kPrimary, kDisc / 2);
  front.SetType(Image::Type::Filled);
  front.SetFillWay(Image::FillWay::Radial);
  front.SetFillAmount(0);
  front.SetTakesHits(false);
  icon.m_ImageBackward = back;
  icon.m_ImageForward = front;
  icon.m_ImageIcon = theme::AddIcon(object, Icon::Clock, theme::kOnColour, kDisc * .62f);
  icon.m_Button = theme::AddControl<Button>(back.object());
  icon.SetSize(size);
  return icon;
}

}  // namespace ui
