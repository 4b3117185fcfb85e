#pragma once

#include "engine/canvas/names.h"
#include "ui/lists/drag_page_scroll_rect.h"
#include "ui/lists/list_page.h"
#include "ui/widgets/wrap_content.h"

namespace ui {

struct PageLook {
  glm::vec2 size;  // of a page
  glm::vec2 cell;
};

// Things in a grid, page by page. More than one page go round.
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

  // Stays on the page that it shows, if there is still such a one. Cell is a component of what `build` made.
  template <class Cell, class Fill>
  void Show(int count, Fill fill) {
    fill_ = [fill = std::move(fill)](engine::Object& cell, int index) { fill(*cell.Get<Cell>(), index); };
    SetCount(count);
  }
  void SetCount(int count);

  void OnCreate() override;

 private:
  int CellsOnPage() const;
  void FillPage(engine::Rect& page, int listIndex);

  std::function<void(engine::Object& cell, int index)> fill_;
  int count_ = 0;
};

// With the page number and its buttons below the pages. `build` makes a cell in the object that it
// gets.
PagedList& AddPagedList(engine::Object& parent, const PageLook& look,
                        std::function<void(engine::Object& cell)> build);

}  // namespace ui
