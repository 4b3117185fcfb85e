#pragma once

#include "engine/canvas/scroll_view.h"
#include "ui/theme/parts.h"
#include "ui/widgets/wrap_content.h"

namespace ui {

struct ListLook {
  float rowHeight = 88;
  float spacing = theme::kGap / 2;    // between rows
  const char* emptyTextId = nullptr;  // client text that is shown while there is nothing in the list
  float width = theme::kColumnWidth;  // of the rows
  bool isOneColumn = false;           // also where two would fit
};

// A list of any length in which only the rows in sight exist. The template says what a row looks like, the
// screen how many there are and what each one shows:
//   screen.m_List = AddList(room, {.emptyTextId = "SHOP_EMPTY"}, [](Object& o) { BuildItemRow(o); });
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

  // From the top. `fill` is called for each row that comes into sight; Row is a component of it.
  template <class Row, class Fill>
  void Show(int count, Fill fill) {
    fill_ = [fill = std::move(fill)](engine::Object& row, int index) { fill(*row.Get<Row>(), index); };
    SetCount(count);
    m_ScrollRect->SetNormalizedPosition(1, 1);
  }
  // Rows were added or have gone: the list stays where it is, as far as there is still something to see, and
  // fills its rows again.
  void SetCount(int count);
  int count() const { return count_; }
  void Refresh() { m_WrapContent->Refresh(); }
  void GlideToTop() { m_ScrollRect->GlideToTop(); }
  // Which part of the list is seen, and back there: for a screen that is come back to.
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

// Fills the parent. `build` makes a row in the object that it gets, which has the row's size.
ListView& AddList(engine::Object& parent, const ListLook& look,
                  std::function<void(engine::Object& row)> build);

}  // namespace ui
