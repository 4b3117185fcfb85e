#include "ui/lists/list_view.h"

#include <algorithm>

#include "ui/gestures/forward_drags.h"
#include "ui/lists/scroll_column.h"
#include "ui/text/localize.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using namespace engine;

// Returns the number of columns: only one if the list has a single row, so that this is centred.
int ListView::ColumnsNow() const {
  const bool isOne = m_Look.isOneColumn || count_ < 2;
  return isOne ? 1 : CardColumnsIn(RectOf(object()).size().x, m_Look.width);
}

void ListView::SetCount(int count) {
  count_ = count;
  columns_ = ColumnsNow();
  m_EmptyMessage->object().SetActive(count == 0);
  const int lines = (count + columns_ - 1) / columns_;
  const bool shrinks = lines < m_WrapContent->listLength();
  m_WrapContent->Resize(lines);
  if (shrinks) {
    const float place = m_ScrollRect->normalizedPosition(1);
    m_ScrollRect->SetNormalizedPosition(std::clamp(place, 0.f, 1.f), 1);
  }
}

float ListView::place() const {
  const float size = m_WrapContent->itemSize();
  if (size <= 0) return 0;  // the list has never been visible
  const float middle = RectOf(m_ScrollRect->object()).size().y / 2;
  const float line = (FindRect(m_WrapContent->object())->anchoredPosition().y + middle) / size - .5f;
  return line * columns_;
}

void ListView::GoTo(float place) {
  const float position = m_WrapContent->SetScrollItem(place / columns_);
  const bool isShown = !m_WrapContent->items().empty();
  if (isShown) m_ScrollRect->SetNormalizedPosition(position, 1);  // a new list already starts there
}

void ListView::OnCreate() {
  m_WrapContent->onInitializeItem.Add([this](const WrapContent::Place& p) {
    const bool isInList = p.listIndex >= 0 && p.listIndex < m_WrapContent->listLength();
    if (fill_ && isInList) FillLine(p.item.object(), p.listIndex);
  });
}

void ListView::FillLine(Object& line, int lineIndex) {
  while (static_cast<int>(line.children().size()) < columns_) AddRow(line);
  for (int column = 0; column < static_cast<int>(line.children().size()); ++column) {
    Object& row = *line.children()[column];
    const int index = lineIndex * columns_ + column;
    row.SetActive(column < columns_ && index < count_);
    if (!row.activeSelf()) continue;
    const float aside = column - (columns_ - 1) / 2.f;
    RectOf(row).SetAnchoredPosition({aside * (m_Look.width + theme::kGap), m_Look.spacing / 2});
    fill_(row, index);
  }
}

void ListView::AddRow(Object& line) {
  Object& row = Instantiate("Row", &line, [this](Object& o) {
    RectOf(o).Place({.5f, .5f}, {}, {m_Look.width, m_Look.rowHeight});
    m_Build(o);
  });
  ForwardDrags(row, *m_ScrollRect);
}

void ListView::OnLateUpdate() {
  if (ColumnsNow() != columns_) {  // when the number of columns changes, the same rows stay in view
    const float before = place();
    SetCount(count_);
    GoTo(before);
  }
  const float page = RectOf(m_ScrollRect->object()).size().y;
  const bool isFarDown = FindRect(m_WrapContent->object())->anchoredPosition().y > page;
  if (m_ButtonTop->activeSelf() != isFarDown) m_ButtonTop->SetActive(isFarDown);
}

ListView& AddList(Object& parent, const ListLook& look, std::function<void(Object& row)> build) {
  Object& object = Object::Create("List", &parent);
  RectOf(object).Fill();
  auto& list = object.Add<ListView>();
  ScrollView& scroll = AddScrollView(object);
  list.m_ScrollRect = scroll;

  // The rows have a fixed width, and form one centred column, or two.
  Object& content = Object::Create("Content", &scroll.object());
  RectOf(content).SetPivot({.5f, 1});
  RectOf(content).SetAnchors({0, 1}, {1, 1});
  RectOf(content).SetSizeDelta({0, 0});
  scroll.content = RectOf(content);
  auto& items = content.Add<WrapContent>();
  items.m_Viewport = RectOf(scroll.object());
  items.m_Direction = WrapContent::Direction::Vertical;
  items.m_Template = std::make_shared<Template>();
  items.m_Template->name = "Line";
  items.m_Template->build = [look](Object& line) {
    RectOf(line).SetPivot({.5f, 1});
    RectOf(line).Place({.5f, 1}, {}, {look.width, look.rowHeight + look.spacing});
  };
  list.m_WrapContent = items;
  list.m_Look = look;
  list.m_Build = std::move(build);

  Text& empty = theme::AddText(object, "EmptyMessage", "", theme::kTextSize, theme::kInkSoft);
  empty.rect().Place({.5f, .6f}, {}, {look.width, 160});
  if (look.emptyTextId != nullptr) empty.object().Add<Localize>(look.emptyTextId);
  empty.object().SetActive(false);
  list.m_EmptyMessage = empty;

  Button& top = theme::AddIconButton(object, "ButtonTop", theme::Icon::Top);
  // The button to the top is on the left, because the buttons of the rows are on the right.
  RectOf(top.object()).Place({0, 1}, {56, -56}, glm::vec2(60));
  top.onClick.AddFixed([&list] {
    SoundSetting::PlaySound(SoundSetting::Type::IconDrag);
    list.GlideToTop();
  });
  list.m_ButtonTop = top.object();
  return list;
}

}  // namespace ui
