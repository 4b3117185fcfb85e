#include "ui/lists/list_view.h"

#include <algorithm>

#include "ui/gestures/forward_drags.h"
#include "ui/lists/scroll_column.h"
#include "ui/text/localize.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using namespace engine;

namespace {

// The row without the spacing below it.
Object& RowOf(const Rect& item) { return *item.object().children().front(); }

}  // namespace

void ListView::SetCount(int count) {
  m_EmptyMessage->object().SetActive(count == 0);
  const bool shrinks = count < m_WrapContent->maxNumberOfItems();
  m_WrapContent->Resize(count);
  if (shrinks) {
    const float place = m_ScrollRect->normalizedPosition(1);
    m_ScrollRect->SetNormalizedPosition(std::clamp(place, 0.f, 1.f), 1);
  }
}

float ListView::place() const {
  const float size = m_WrapContent->itemSize();
  if (size <= 0) return 0;  // it was never seen
  const float middle = RectOf(m_ScrollRect->object()).size().y / 2;
  return (FindRect(m_WrapContent->object())->anchoredPosition().y + middle) / size - .5f;
}

void ListView::GoTo(float place) {
  const float position = m_WrapContent->SetScrollItem(place);
  const bool isShown = !m_WrapContent->itemList().empty();
  if (isShown) m_ScrollRect->SetNormalizedPosition(position, 1);  // else it begins there
}

void ListView::OnCreate() {
  m_WrapContent->onInitializeItem.Add([this](const WrapContent::Place& p) {
    const bool isInList = p.realIndex >= 0 && p.realIndex < m_WrapContent->maxNumberOfItems();
    if (m_Fill && isInList) m_Fill(RowOf(p.item), p.realIndex);
  });
  m_WrapContent->onInitializeItemList.Add([this](const auto& items) {
    for (const auto& item : items) ForwardDrags(item->object(), *m_ScrollRect);
  });
}

void ListView::OnLateUpdate() {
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

  // Rows keep their width in a column in the middle, however wide the screen is.
  Object& content = Object::Create("Content", &scroll.object());
  RectOf(content).SetPivot({.5f, 1});
  RectOf(content).SetAnchors({0, 1}, {1, 1});
  RectOf(content).SetSizeDelta({0, 0});
  scroll.content = RectOf(content);
  auto& items = content.Add<WrapContent>();
  items.m_Viewport = RectOf(scroll.object());
  items.m_Direction = WrapContent::Direction::Vertical;
  items.m_Template = std::make_shared<Template>();
  items.m_Template->name = "Row";
  items.m_Template->build = [look, build = std::move(build)](Object& item) {
    RectOf(item).SetPivot({.5f, 1});
    RectOf(item).Place({.5f, 1}, {}, {look.width, look.rowHeight + look.spacing});
    Object& row = Object::Create("Row", &item);
    RectOf(row).Place({.5f, .5f}, {0, look.spacing / 2}, {look.width, look.rowHeight});
    build(row);
  };
  list.m_WrapContent = items;

  Text& empty = theme::AddText(object, "EmptyMessage", "", theme::kTextSize, theme::kInkSoft);
  empty.rect().Place({.5f, .6f}, {}, {look.width, 160});
  if (look.emptyTextId != nullptr) empty.object().Add<Localize>(look.emptyTextId);
  empty.object().SetActive(false);
  list.m_EmptyMessage = empty;

  Button& top = theme::AddIconButton(object, "ButtonTop", theme::Icon::Top);
  // Over the pictures of the rows: their buttons stand on the right.
  RectOf(top.object()).Place({0, 1}, {56, -56}, glm::vec2(60));
  top.onClick.AddFixed([&list] {
    SoundSetting::PlaySound(SoundSetting::Type::IconDrag);
    list.GlideToTop();
  });
  list.m_ButtonTop = top.object();
  return list;
}

}  // namespace ui
