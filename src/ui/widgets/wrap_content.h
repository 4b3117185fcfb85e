#pragma once

#include "engine/canvas/rect.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/event.h"

namespace ui {

// Shows a long list with only as many items as are visible, plus one. It belongs on the content of a scroll
// view. An item that leaves the view on one side is moved to the other side, where the screen fills it anew.
// The content and the items must have their pivot and their anchor at the upper left.
class WrapContent : public engine::Component {
 public:
  enum class Direction { Horizontal, Vertical };

  std::shared_ptr<engine::Template> m_Template;  // creates an item
  engine::Wired<engine::Rect> m_Viewport{"m_Viewport"};
  Direction m_Direction = Direction::Horizontal;
  bool m_AutoActivateItem = true;  // hides items beyond the ends of the list
  bool m_IsEndless = false;        // the content is as long as its items, not as the list

  // The new place of an item in the list. Also reported for places beyond the ends of the list.
  struct Place {
    engine::Rect& item;
    int itemIndex;  // index in items(), which never changes
    int listIndex;
  };
  engine::Event<const Place&> onInitializeItem;
  engine::Event<const std::vector<engine::Ref<engine::Rect>>&>
      onInitializeItems;  // raised when items are created: at first, and when the view grows

  // Sets the length of the list; below 0, it has no end. The items are created in the next frame.
  void Resize(int count) { Resize(count, m_IsEndless); }
  void Resize(int count, bool infinity);
  // Raises onInitializeItem for every item, so that it is filled again.
  void Refresh();
  // Puts an entry of the list into the middle of the view, or the place between two entries. Items that don't
  // exist yet begin there. Returns the position for the scroll view, from 1 at the beginning to 0 at the end.
  float SetScrollItem(float index);

  int listLength() const { return listLength_; }
  float itemSize() const { return itemSize_; }
  const std::vector<engine::Ref<engine::Rect>>& items() const { return items_; }

  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  int axis() const { return m_Direction == Direction::Vertical ? 1 : 0; }
  // Convert a place on the content to the distance along the list, and back. Lists grow to the right or
  // downwards.
  float Along(glm::vec2 place) const { return axis() == 1 ? -place.y : place.x; }
  glm::vec2 PlaceAt(float along) const { return axis() == 1 ? glm::vec2(0, -along) : glm::vec2(along, 0); }
  void Measure();
  float contentLength() const { return itemSize_ * (m_IsEndless ? poolSize_ : listLength_); }
  int PoolSize() const;
  void Build();
  void AddItems(float along);
  void Recycle();
  void UpdateItem(int itemIndex, float along);

  std::vector<engine::Ref<engine::Rect>> items_;  // children of this object
  int listLength_ = 0;
  int poolSize_ = 0;
  float itemSize_ = 0;
  int scrollIndex_ = 0;
  float scrollOffset_ = 0;
};

}  // namespace ui
