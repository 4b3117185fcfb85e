#pragma once

#include "engine/canvas/rect.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/event.h"

namespace ui {

// A long list with only as many items as are seen and one more. It lies on the content of a scroll view. An
// item that leaves the view on one side comes back on the other, and the screen fills it for its new place.
// Items, and the content, have their pivot and their anchor at the upper left.
class WrapContent : public engine::Component {
 public:
  enum class Direction { Horizontal, Vertical };

  std::shared_ptr<engine::Template> m_Template;  // of an item
  engine::Wired<engine::Rect> m_Viewport{"m_Viewport"};
  Direction m_Direction = Direction::Horizontal;
  bool m_AutoActivateItem = true;  // hides items beyond the ends of the list
  bool m_IsEndless = false;        // the content is as long as its items, not as the list

  // An item has got a place in the list. Also raised for places beyond the ends.
  struct Place {
    engine::Rect& item;
    int itemIndex;  // the number of the item, which it keeps
    int listIndex;
  };
  engine::Event<const Place&> onInitializeItem;
  engine::Event<const std::vector<engine::Ref<engine::Rect>>&>
      onInitializeItems;  // these items have been made: the first ones, or more for a larger view

  // The length of the list; below 0 it has no end. The items are made in the first frame after it.
  void Resize(int count) { Resize(count, m_IsEndless); }
  void Resize(int count, bool infinity);
  // Has every item filled again.
  void Refresh();
  // Before the items are made: puts a place of the list into the middle, be it between two items. Returns the
  // position for the scroll view, from 1 at the beginning to 0 at the end.
  float SetScrollItem(float index);

  int listLength() const { return listLength_; }
  float itemSize() const { return itemSize_; }
  const std::vector<engine::Ref<engine::Rect>>& items() const { return items_; }

  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  int axis() const { return m_Direction == Direction::Vertical ? 1 : 0; }
  // How far along the list a place on the content lies, and back. Lists grow to the right or downward.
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
