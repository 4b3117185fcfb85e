#pragma once

#include "engine/canvas/scroll_view.h"
#include "ui/theme/parts.h"
#include "ui/widgets/wrap_content.h"

namespace ui {

struct ListLook {
  float rowHeight = 88;
  float spacing = theme::kGap / 2;    // distance between rows
  const char* emptyTextId = nullptr;  // text id of the message for an empty list
  float width = theme::kColumnWidth;  // width of the rows
  bool isOneColumn = false;           // uses a single column, even if there is space for two
};

// A list of any length in which only the visible rows exist. The template defines the look of a row, and the
// screen sets the number of rows and their content:
//   screen.m_List = AddList(room, {.emptyTextId = "STAMPRALLY_EMPTY"}, [](Object& o) { BuildItemRow(o); });
//   …
//   m_List->Show<ItemRow>(items.size(), [this](ItemRow& row, int index) { row.Setup(items[index]); });
class ListView : public engine::Component {
 public:
  // -- Parts of the template
  ListLook m_Look;
  std::function<void(engine::Object& row)> m_Build;
  engine::Wired<engine::ScrollView> m_ScrollRect{"m_ScrollRect"};
  engine::Wired<WrapContent> m_WrapContent{"m_WrapContent"};
  engine::Wired<engine::Text> m_EmptyMessage{"m_EmptyMessage"};
  engine::Wired<engine::Object> m_ButtonTop{"m_ButtonTop"};

  // Shows the list from the top. `fill` is called for each row that becomes visible; Row is a component of
  // the row.
  template <class Row, class Fill>
  void Show(int count, Fill fill) {
    fill_ = [fill = std::move(fill)](engine::Object& row, int index) { fill(*row.Get<Row>(), index); };
    SetCount(count);
    m_ScrollRect->SetNormalizedPosition(1, 1);
  }
  // Changes the number of rows and fills the visible ones again. The scroll position stays, if possible.
  void SetCount(int count);
  int count() const { return count_; }
  void Refresh() { m_WrapContent->Refresh(); }
  void GlideToTop() { m_ScrollRect->GlideToTop(); }
  // The scroll position, to restore it when the player returns to the screen.
  float place() const;
  void GoTo(float place);

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  int ColumnsNow() const;
  void FillLine(engine::Object& line, int lineIndex);
  void AddRow(engine::Object& line);

  std::function<void(engine::Object& row, int index)> fill_;
  int count_ = 0, columns_ = 1;
};

// Adds a list that fills the parent. `build` creates a row in an object that already has the row's size.
ListView& AddList(engine::Object& parent, const ListLook& look,
                  std::function<void(engine::Object& row)> build);

}  // namespace ui
