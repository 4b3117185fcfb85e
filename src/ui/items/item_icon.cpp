#include "ui/items/item_icon.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/text.h"
#include "framework/text/numbers.h"
#include "state/game/items/item_work.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;

void ItemIcon::Setup(Item item, DisplayType displayType, bool isActive) {
  item_ = std::move(item);
  const state::ItemWork& work = *item_->itemWork();
  m_Icon->Set(*item_, isActive);
  ShowMarkedUp(*m_TextName, work.name);
  const bool counts = displayType == DisplayType::LimitCount;
  m_TextDescription->SetColour(counts && work.isFull() ? theme::kDanger : theme::kInkSoft);
  ShowMarkedUp(*m_TextDescription,
               counts ? ClientText("SYSTEM_ICON_SIGN_TIMES") + framework::GroupDigits(work.bagCount)
               : displayType == DisplayType::Efficacy ? work.parameter
                                                      : "");
}

void ItemIcon::SetDraggingMode(bool enable) { m_CanvasGroup->SetAlpha(enable ? .5f : 1); }

void BuildItemIcon(Object& cell) {
  constexpr float kEdge = 4, kWords = 56;
  const glm::vec2 size = RectOf(cell).size();
  const float picture = std::min(size.x, size.y - kWords) - 4 * kEdge;
  ItemIcon& icon = cell.Add<ItemIcon>();
  icon.m_CanvasGroup = cell.Add<CanvasGroup>();
  theme::AddArea(cell, "Area", {}).rect().Fill(kEdge, kEdge, kEdge, kEdge);
  icon.m_Icon = AddRewardIcon(cell, picture);
  RectOf(icon.m_Icon->object()).Place({.5f, 1}, {0, -2 * kEdge - picture / 2}, glm::vec2(picture));
  const auto line = [&](const char* name, float middle) {
    Text& text = theme::AddText(cell, name, "", theme::kLeastSize);
    text.rect().Place({.5f, 0}, {0, middle}, {size.x - 4 * kEdge, kWords / 2});
    return Ref<Text>(text);
  };
  icon.m_TextName = line("Name", kEdge + kWords * .75f).get();
  icon.m_TextDescription = line("Description", kEdge + kWords * .25f).get();
}

void DraggableItemIcon::InitializeObject(Object& selectedObject) {
  originalItemIcon_ = selectedObject.GetInChildren<ItemIcon>();
  originalItemIcon_->SetDraggingMode(true);
  m_Icon->Set(*originalItemIcon_->item());
  ShowMarkedUp(*m_TextName, originalItemIcon_->item()->name());
}

void DraggableItemIcon::FinalizeObject() {
  if (originalItemIcon_) originalItemIcon_->SetDraggingMode(false);
}

void BuildDraggableItemIcon(Object& copy) {
  constexpr float kPicture = 100;
  DraggableItemIcon& icon = copy.Add<DraggableItemIcon>();
  icon.m_Icon = AddRewardIcon(copy, kPicture);
  icon.m_TextName = theme::AddText(copy, "Name", "", theme::kLeastSize);
  icon.m_TextName->rect().Place({.5f, .5f}, {0, -kPicture / 2 - 16}, {2 * kPicture, 28});
}

}  // namespace ui
