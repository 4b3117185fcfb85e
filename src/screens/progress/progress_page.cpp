#include "screens/progress/progress_page.h"

#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kTabHeight = 60, kDeskHeight = theme::kButtonHeight + 2 * theme::kGap;

}  // namespace

void ProgressPage::Setup(int tab, std::function<void(int tab)> onTab) {
  m_Tabs.at(tab).toggle->Set(true);
  onTab_ = std::move(onTab);
}

void ProgressPage::OnActiveTabChanged(int tab) {
  if (!onTab_) return;  // the page is being set up
  ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Decide);
  onTab_(tab);
}

void ProgressPage::SetBadge(int tab, int count) { theme::SetBadge(*m_Tabs.at(tab).badge, count); }

void ProgressPage::ShowBanner(bool shown) {
  m_Banner->object().SetActive(false);
  if (shown) m_Banner->Setup(m_Placement);
  const bool hasBanner = m_Banner->object().activeSelf();
  RectOf(*m_List->object().parent())
      .Fill(0, kDeskHeight, 0, kTabHeight + theme::kGap + (hasBanner ? kEventBannerHeight + theme::kGap : 0));
}

void ProgressPage::Show(int count, Fill fill) { m_List->Show<ProgressRow>(count, std::move(fill)); }

ProgressPage& AddProgressPage(Object& room, const masterdata::Database& tables, const ProgressLook& look) {
  ProgressPage& page = room.Add<ProgressPage>();
  page.m_Placement = look.placement;
  const auto tabs = theme::AddTabs(room, "Tabs", std::vector<std::string>(look.tabTextIds.size()));
  RectOf(*tabs[0].toggle.object().parent())
      .Place({.5f, 1}, {0, -kTabHeight / 2}, {theme::kColumnWidth, kTabHeight});
  for (std::size_t i = 0; i < tabs.size(); ++i) {
    tabs[i].label.object().Add<ui::Localize>(look.tabTextIds[i]);
    tabs[i].label.SetWrap(false);
    if (tabs.size() > 4) {
      tabs[i].label.SetFontSize(17);  // all tabs have the same size, so that the longest text fits
      tabs[i].label.rect().Fill(5, 0, 5, 14);
    }
    tabs[i].toggle.onValueChanged.AddFixed([&page, i](bool on) {
      if (on) page.OnActiveTabChanged(static_cast<int>(i));
    });
    page.m_Tabs.push_back({tabs[i].toggle, theme::AddBadge(tabs[i])});
  }
  page.m_Banner = AddEventBanner(room, tables);
  RectOf(page.m_Banner->object())
      .Place({.5f, 1}, {0, -kTabHeight - theme::kGap - kEventBannerHeight / 2},
             {theme::kColumnWidth, kEventBannerHeight});
  Object& listRoom = Object::Create("ListRoom", &room);
  page.m_List = ui::AddList(listRoom, {.rowHeight = kProgressRowHeight, .emptyTextId = look.emptyTextId},
                            BuildProgressRow);
  const auto button = theme::AddButton(room, "Button", "", look.buttonStyle);
  button.rect.Place({.5f, 0}, {0, kDeskHeight / 2}, {theme::kColumnWidth, theme::kButtonHeight});
  button.button.object().Add<ui::ButtonClickSound>();
  page.m_Button = button.button;
  page.m_TextButton = button.label;
  page.ShowBanner(false);
  return page;
}

}  // namespace screens
