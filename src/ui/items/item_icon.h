#pragma once

#include "engine/canvas/names.h"
#include "ui/items/reward_icon.h"
#include "ui/lists/drag_and_drop_view.h"

namespace ui {

// An item in a cell of a grid, with its name and another line below. It is darker if it can't be used here,
// and pale while the player drags a copy of it.
class ItemIcon : public engine::Component {
 public:
  enum class DisplayType {
    None,
    Efficacy,
    LimitCount
  };  // the line below the name: none, the item's effect, or how many there are
  using Item = std::shared_ptr<const state::RewardWork>;

  // -- Parts of the template
  engine::Wired<RewardIcon> m_Icon{"m_Icon"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextDescription{"m_TextDescription"};
  engine::Wired<engine::CanvasGroup> m_CanvasGroup{"m_CanvasGroup"};

  void Setup(Item item, DisplayType displayType, bool isActive = true);
  void SetDraggingMode(bool enable);
  const Item& item() const { return item_; }

 private:
  Item item_;
};
void BuildItemIcon(engine::Object& cell);

// The copy of an icon that is being dragged.
class DraggableItemIcon : public DraggableObject {
 public:
  // -- Parts of the template
  engine::Wired<RewardIcon> m_Icon{"m_Icon"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"};

  void InitializeObject(engine::Object& selectedObject) override;
  void FinalizeObject() override;

 private:
  engine::Ref<ItemIcon> originalItemIcon_;
};
void BuildDraggableItemIcon(engine::Object& copy);

}  // namespace ui
