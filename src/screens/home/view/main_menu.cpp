#include "screens/home/view/main_menu.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "framework/objects/call.h"
#include "save/settings.h"
#include "screens/destinations/achievement.h"
#include "screens/destinations/player.h"
#include "screens/destinations/rallies.h"
#include "screens/destinations/shops.h"
#include "screens/home/view/view_parts.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/shop_offers.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tween_window.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using state::GameWork;
using state::PlayerWork;
using ui::SoundSetting;

namespace {

struct Item {
  const char *screen, *textId;
  theme::Icon icon;
  bool (PlayerWork::*isOpen)() const = nullptr;     // null: open from the start
  int (*waiting)(const GameWork& game) = nullptr;   // number on the badge
  bool (*hasNews)(const GameWork& game) = nullptr;  // whether the button shows the mark for news
};
constexpr Item kItems[] = {
    {PlayerStatus::kName, "HOME_MENU_STATUS", theme::Icon::Person},
    {Achievement::kName, "HOME_MENU_ACHIEVEMENT", theme::Icon::Star, &PlayerWork::achievementEnabled,
     [](const GameWork& game) -> int { return game.badges().achievementUnlock(); },
     [](const GameWork& game) { return game.badges().limitedAchievementUnlock() > 0; }},
    {StampRally::kName, "HOME_MENU_STAMP_RALLY", theme::Icon::Stamp, &PlayerWork::stampRallyEnabled},
    {WalkStoneShop::kName, "HOME_MENU_SHOP", theme::Icon::Shop, &PlayerWork::walkStoneShopEnabled, nullptr,
     [](const GameWork& game) { return game.shopOffers().CheckWalkStoneShopBadge(); }},
    {ConvenientFunction::kName, "HOME_MENU_CONVENIENT", theme::Icon::Brush,
     &PlayerWork::convenientFunctionEnabled, nullptr,
     [](const GameWork& game) { return game.shopOffers().CheckConvenientFunctionBadge(); }},
    {OptionSetting::kName, "HOME_MENU_OPTION", theme::Icon::Settings},
};

const Item& ItemOf(const char* screen) {
  return *std::ranges::find(kItems, std::string_view(screen),
                            [](const Item& item) { return std::string_view(item.screen); });
}

// The background of a button is only visible while the pointer is on it.
constexpr Selectable::Colours kGround{.normal = {1, 1, 1, 0},
                                      .highlighted = {1, 1, 1, .04f},
                                      .pressed = {1, 1, 1, .2f},
                                      .selected = {1, 1, 1, 0},
                                      .disabled = {1, 1, 1, 0}};
constexpr float kHeight = 76, kSwitch = 64, kAroundItems = kSwitch + 20,
                kItem = (kWideRow - kAroundItems) / std::size(kItems);

// Adds the mark for news to the upper left corner of a button, because the badge is in the right one.
Object& AddNewsMark(Object& button) {
  constexpr float kSize = 20;
  Image& mark = theme::AddArea(button, "News", glm::vec2(kSize), theme::kAccent, kSize / 2);
  mark.rect().Place({0, 1}, {22, -6}, glm::vec2(kSize));
  mark.SetTakesHits(false);
  theme::Embolden(theme::AddText(mark.object(), "Text", "!", 16, theme::kOnColour));
  return mark.object();
}

}  // namespace

void MainMenu::SetOpen(bool isOpen, bool plays) {
  opened_ = isOpen;
  m_OpenedImage->SetActive(isOpen);
  m_ClosedImage->SetActive(!isOpen);
  if (isOpen || plays) m_Transition->Begin(!isOpen);
  if (isOpen && !plays) m_Transition->Skip();
  if (plays)
    SoundSetting::PlaySound(isOpen ? SoundSetting::Type::SubMenuOpen : SoundSetting::Type::SubMenuClose);
}

void MainMenu::UpdateItems() {
  const PlayerWork& player = *work_.playerWork();
  float width = kAroundItems;
  for (const Entry& entry : m_Entries) {
    const auto isOpen = ItemOf(entry.screen).isOpen;
    const bool isThere = isOpen == nullptr || (player.*isOpen)();
    entry.button->SetActive(isThere);
    if (isThere) width += kItem;
  }
  RectOf(*m_Bar).SetSizeDelta({width, 0});
}

void MainMenu::OnUpdate() {
  for (const Entry& entry : m_Entries) {
    if (entry.badge) theme::SetBadge(*entry.badge, ItemOf(entry.screen).waiting(work_));
    if (entry.news) entry.news->SetActive(ItemOf(entry.screen).hasNews(work_));
  }
}

MainMenu& AddMainMenu(Object& group, const GameWork& work) {
  RectOf(group).SetPivot({1, 0});
  RectOf(group).Place({1, 0}, {-12, 12}, {kAroundItems + std::size(kItems) * kItem, kHeight});
  auto& menu = group.Add<MainMenu>(work);

  Object& bar = theme::AddCard(group, "Bar", {}).object();
  RectOf(bar).SetAnchors({1, 0}, {1, 1});
  RectOf(bar).SetPivot({1, .5f});
  ui::AddFade(bar);
  bar.Add<ui::TweenerSetActive>();
  bar.SetActive(false);
  menu.m_Bar = bar;
  menu.m_Transition = *bar.Get<ui::TweenAnimation>();
  Object& row = Object::Create("Row", &bar);
  RectOf(row).Fill(8, 0, kAroundItems - 8, 0);
  row.Add<HorizontalGroup>().Set({.alignment = TextAnchor::MiddleCenter});
  for (const Item& item : kItems) {
    Object& button =
        theme::AddShape(row, item.screen, {kItem, kHeight - 8}, theme::Rounded(12), theme::kInk).object();
    theme::AddIcon(button, item.icon, theme::kPrimary, 34).rect().Place({.5f, 1}, {0, -24}, glm::vec2(34));
    Text& label = theme::AddText(button, "Text", "", 15);
    label.SetLeastFontSize(11);
    label.rect().Place({.5f, 0}, {0, 13}, {kItem, 22});
    label.object().Add<ui::Localize>(item.textId);
    Button& control = theme::AddControl<Button>(button);
    control.SetColours(kGround);
    control.onClick.AddFixed([&menu, screen = item.screen] { framework::Call(menu.onClickScreen, screen); });
    button.Add<ui::ButtonClickSound>();
    menu.m_Entries.push_back({button, item.screen, {}, {}});
    if (item.waiting != nullptr) menu.m_Entries.back().badge = theme::AddBadge(button);
    if (item.hasNews != nullptr) menu.m_Entries.back().news = AddNewsMark(button);
  }

  Button& toggle = theme::AddIconButton(group, "ButtonRootMenu", theme::Icon::Menu, kSwitch);
  RectOf(toggle.object()).Place({1, .5f}, {-kSwitch / 2 - 4, 0}, glm::vec2(kSwitch));
  toggle.onClick.AddFixed([&menu] { framework::Call(menu.onClickSwitch); });
  menu.m_ClosedImage = *toggle.object().Find("Icon");
  Image& close = theme::AddIcon(toggle.object(), theme::Icon::Close, theme::kInk, kSwitch * .6f);
  close.object().SetActive(false);
  menu.m_OpenedImage = close.object();
  return menu;
}

}  // namespace screens
