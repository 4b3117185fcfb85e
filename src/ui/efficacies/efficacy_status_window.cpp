#include "ui/efficacies/efficacy_status_window.h"

#include <cmath>

#include "framework/clock/time_manager.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;

void EfficacyStatusWindow::SetEfficacyIcon(int index, masterdata::EfficacyIconType iconType,
                                           std::int64_t appliedTime, std::int32_t expireTime,
                                           std::function<void(int)> onPointerClick) {
  const int count = static_cast<int>(icons_.size());
  if (index >= count) {
    EfficacyIcon& added = AddEfficacyIcon(*m_Root, EfficacyIcon::Size::M);
    const auto& [distance, flap, margin] = m_EfficacyIconSetting;
    added.object().SetLocalPosition({distance.x * (count % flap), distance.y * (count / flap), 0});
    icons_.emplace_back(added);
    index = count;
  }
  EfficacyIcon& icon = *icons_[index];
  icon.object().SetActive(true);
  icon.m_Button->onClick.RemoveAll();
  icon.m_Button->onClick.Add([index, onPointerClick = std::move(onPointerClick)] { onPointerClick(index); });
  icon.SetEfficacyIconType(iconType, appliedTime, expireTime);
}

void EfficacyStatusWindow::SetEfficacyIconCount(int count) {
  const bool any = count > 0 && !icons_.empty();
  m_Image->object().SetActive(any);
  const auto& [distance, flap, margin] = m_EfficacyIconSetting;
  if (any) {
    const glm::ivec2 grid(std::min(count, flap), (count - 1) / flap + 1);
    m_Image->rect().SetSizeDelta(margin + glm::abs(distance) * glm::vec2(grid));
  }
  for (std::size_t i = std::max(count, 0); i < icons_.size(); ++i) {
    icons_[i]->object().SetActive(false);
  }
}

void EfficacyStatusWindow::ShowEfficacyIcon(int index) {
  efficacyIconIndex_ = index;
  m_EfficacyIconCanvas->order = 410;
  m_EfficacyIconCanvas->hasOwnOrder = true;
}

void EfficacyStatusWindow::HideEfficacyIcon() {
  efficacyIconIndex_ = -1;
  m_EfficacyIconCanvas->hasOwnOrder = false;
}

void EfficacyStatusWindow::OnUpdate() {
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTime();
  for (const auto& icon : icons_) icon->UpdateTime(now);
}

EfficacyStatusWindow& AddEfficacyStatusWindow(Object& parent) {
  Object& object = Object::Create("EfficacyStatus", &parent);
  RectOf(object).SetPivot({0, 1});
  auto& window = object.Add<EfficacyStatusWindow>();
  const auto& setting = window.m_EfficacyIconSetting;
  const float width = setting.distance.x * setting.columns + setting.margin;
  RectOf(object).SetSizeDelta({width, -setting.distance.y + setting.margin});
  Image& image = theme::AddArea(object, "Backing", {width, 0}, theme::Rgb(0xFFFDF8, .9f), theme::kRadius);
  image.rect().SetPivot({0, 1});
  image.rect().SetAnchors({0, 1});
  image.object().SetActive(false);
  Object& root = Object::Create("Icons", &object);
  RectOf(root).Place({0, 1}, {setting.margin / 2 + 40, -setting.margin / 2 - 40}, {0, 0});
  window.m_EfficacyIconCanvas = root.Add<Canvas>();
  window.m_Image = image;
  window.m_Root = root;
  return window;
}

}  // namespace ui
