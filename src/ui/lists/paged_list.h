#pragma once

#include "engine/canvas/names.h"
#include "ui/lists/drag_page_scroll_rect.h"
#include "ui/lists/list_page.h"
#include "ui/widgets/wrap_content.h"

namespace ui {

struct PageLook {
  glm::vec2 size;  // size of a page
  glm::vec2 cell;
};

// A grid of things with pages. If there are several pages, the last one is followed by the first. If there
// are many, a bar leads to any of them.
//   screen.m_Skins = AddPagedList(room, {.size = {500, 420}, .cell = {156, 200}}, BuildSkinIcon);
//   …
//   m_Skins->Show<SkinIcon>(skins.size(), [&](SkinIcon& icon, int index) { icon.Setup(skins[index]); });
class PagedList : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<DragPageScrollRect> m_DragPageScrollRect{"m_DragPageScrollRect"};
  engine::Wired<WrapContent> m_WrapContent{"m_WrapContent"};
  engine::Wired<engine::Object> m_ButtonPagePrev{"m_ButtonPagePrev"}, m_ButtonPageNext{"m_ButtonPageNext"};
  engine::Wired<engine::Text> m_TextPage{"m_TextPage"};

  // Shows the things, and stays on the current page if it still exists. Cell is a component that `build` has
  // created.
  template <class Cell, class Fill>
  void Show(int count, Fill fill) {
    fill_ = [fill = std::move(fill)](engine::Object& cell, int index) { fill(*cell.Get<Cell>(), index); };
    SetCount(count);
  }
  void SetCount(int count);
  void GoTo(int index);  // turns to the page with this thing

  void OnCreate() override;

 private:
  int CellsOnPage() const;
  void ShowScrollPoint(bool isShown);
  void FillPage(engine::Rect& page, int listIndex);

  std::function<void(engine::Object& cell, int index)> fill_;
  int count_ = 0;
};

// Adds a list with its page number and buttons below the pages. `build` creates a cell in the given object.
PagedList& AddPagedList(engine::Object& parent, const PageLook& look,
                        std::function<void(engine::Object& cell)> build);

}  // namespace ui
