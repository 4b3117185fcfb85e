#include "ui/lists/paged_list.h"

#include <fmt/format.h>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/scroll_view.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/theme/parts.h"
#include "ui/widgets/templates.h"

namespace ui {

using namespace engine;

namespace {

constexpr float kButton = 60, kFoot = kButton + theme::kGap;
constexpr int kFewPages = 4;  // the buttons are enough to turn so many pages

}  // namespace

int PagedList::CellsOnPage() const {
  return m_WrapContent->m_Template->Prototype().Get<ListPage>()->listItemCount();
}

void PagedList::SetCount(int count) {
  count_ = count;
  const int pages = (count + CellsOnPage() - 1) / CellsOnPage();
  const bool several = pages > 1;
  DragPageScrollRect& pager = *m_DragPageScrollRect;
  pager.m_IsEndless = several;
  pager.m_ScrollRect->movement = several ? ScrollView::Movement::Unrestricted : ScrollView::Movement::Elastic;
  m_WrapContent->m_AutoActivateItem = !several;
  m_WrapContent->Resize(std::max(pages, 1));
  const int now = pager.NormalizePageNumber(pager.currentPageNumber());
  pager.RefreshPage(std::clamp(now, 0, std::max(0, pages - 1)), pages);
  m_TextPage->object().SetActive(several);
  m_ButtonPagePrev->SetActive(several);
  m_ButtonPageNext->SetActive(several);
  ShowScrollPoint(pages > kFewPages);
}

void PagedList::GoTo(int index) { m_DragPageScrollRect->SetPage(index / CellsOnPage(), true); }

// Shows the bar below the page number, and moves the buttons apart for it.
void PagedList::ShowScrollPoint(bool isShown) {
  const float aside = isShown ? (RectOf(object()).size().x - kButton) / 2 : 110;
  m_DragPageScrollRect->m_ScrollPoint->object().SetActive(isShown);
  m_TextPage->rect().SetAnchoredPosition(glm::vec2(0, isShown ? 46 : kButton / 2));
  RectOf(*m_ButtonPagePrev).SetAnchoredPosition(glm::vec2(-aside, kButton / 2));
  RectOf(*m_ButtonPageNext).SetAnchoredPosition(glm::vec2(aside, kButton / 2));
}

void PagedList::OnCreate() {
  m_DragPageScrollRect->onPageChanged.Add([this](int page) {
    const DragPageScrollRect& pager = *m_DragPageScrollRect;
    m_TextPage->SetText(fmt::format("{} / {}", pager.NormalizePageNumber(page) + 1, pager.maxPageNumber()));
  });
  m_WrapContent->onInitializeItem.Add([this](const WrapContent::Place& p) { FillPage(p.item, p.listIndex); });
  m_WrapContent->onInitializeItems.Add([this](const auto& pages) {
    for (const auto& page : pages) {
      for (auto* touch : page->object().template GetAllInChildren<TouchReceiver>(true)) {
        DragPageScrollRect& pager = *m_DragPageScrollRect;
        touch->onBeginDrag.Add(pager,
                               [&pager](Object& cell, PointerEvent& e) { pager.OnBeginDrag(cell, e); });
        touch->onDrag.Add(pager, [&pager](Object& cell, PointerEvent& e) { pager.OnDrag(cell, e); });
        touch->onEndDrag.Add(pager, [&pager](Object& cell, PointerEvent& e) { pager.OnEndDrag(cell, e); });
      }
    }
  });
}

void PagedList::FillPage(Rect& object, int listIndex) {
  const auto& cells = object.object().Get<ListPage>()->cells();
  int index = m_DragPageScrollRect->NormalizePageNumber(listIndex) * static_cast<int>(cells.size());
  for (const ListPage::Cell& cell : cells) {
    const bool filled = index < count_ && fill_;
    Object& face = cell->ChangeActiveSlot(filled ? ListPage::Filled : ListPage::Empty);
    if (filled) fill_(face, index);
    ++index;
  }
}

namespace {

// Takes the drags of the pages instead of the scroll view, which would continue to scroll afterwards.
class PageDrags : public GraphicCast, public BeginDragHandler, public DragHandler, public EndDragHandler {
 public:
  Ref<DragPageScrollRect> pager;
  void OnBeginDrag(PointerEvent& event) override { pager->OnBeginDrag(event); }
  void OnDrag(PointerEvent& event) override { pager->OnDrag(event); }
  void OnEndDrag(PointerEvent& event) override { pager->OnEndDrag(event); }
};

std::shared_ptr<Template> PageTemplate(const PageLook& look, std::function<void(Object&)> build) {
  auto page = std::make_shared<Template>();
  page->name = "Page";
  page->build = [look, build = std::move(build)](Object& o) {
    RectOf(o).SetPivot({0, 1});
    RectOf(o).Place({0, 1}, {}, look.size);
    auto& cells = o.Add<ListPage>();
    cells.m_CellSize = look.cell;
    cells.m_Active = build;
    cells.m_Deactive = [](Object&) {};
  };
  return page;
}

}  // namespace

PagedList& AddPagedList(Object& parent, const PageLook& look, std::function<void(Object& cell)> build) {
  Object& object = Object::Create("PagedList", &parent);
  RectOf(object).SetSizeDelta(look.size + glm::vec2(0, kFoot));
  auto& list = object.Add<PagedList>();

  Object& view = Object::Create("View", &object);
  RectOf(view).Fill(0, kFoot, 0, 0);
  view.Add<Mask>();
  auto& scroll = view.Add<ScrollView>();
  scroll.scrolls[1] = false;
  scroll.wheelSensitivity = 0;
  auto& pager = object.Add<DragPageScrollRect>();
  pager.m_ScrollRect = scroll;
  list.m_DragPageScrollRect = pager;

  Object& drags = Object::Create("Drags", &view);
  auto& taker = drags.Add<PageDrags>();
  taker.rect().Fill();
  taker.pager = pager;
  Object& content = Object::Create("Content", &drags);
  RectOf(content).SetPivot({0, 1});
  RectOf(content).Place({0, 1}, {}, look.size);
  scroll.content = RectOf(content);
  auto& pages = content.Add<WrapContent>();
  pages.m_Viewport = RectOf(view);
  pages.m_Template = PageTemplate(look, std::move(build));
  list.m_WrapContent = pages;

  const auto button = [&](const char* name, theme::Icon icon, int movement) {
    Button& button = theme::AddIconButton(object, name, icon);
    RectOf(button.object()).Place({.5f, 0}, {}, glm::vec2(kButton));
    button.onClick.AddFixed([&pager, movement] { pager.MovePage(movement); });
    return Ref<Object>(button.object());
  };
  list.m_ButtonPagePrev = button("ButtonPagePrev", theme::Icon::Back, -1).get();
  list.m_ButtonPageNext = button("ButtonPageNext", theme::Icon::Next, 1).get();
  Text& page = theme::AddText(object, "TextPage", "");
  page.rect().Place({.5f, 0}, {}, {140, 48});
  list.m_TextPage = page;
  const float width = look.size.x - 2 * (kButton + theme::kGap);
  pager.m_ScrollPoint = AddScrollPoint(object, "ScrollPoint", width, 1);
  RectOf(pager.m_ScrollPoint->object()).Place({.5f, 0}, {0, 14}, {width, 48});
  return list;
}

}  // namespace ui
