#include "screens/shops/shop_page.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "framework/objects/call.h"
#include "masterdata/tables/shops.h"
#include "screens/kit/sheet.h"
#include "state/game/game.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/walk_stone_bill.h"
#include "ui/items/reward_icon.h"
#include "ui/lists/scroll_column.h"
#include "ui/text/localize.h"
#include "ui/text/text_tag.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/game_picture.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kTabHeight = 60, kLineHeight = 56, kInside = kSheetPartWidth;
constexpr int kInRow = 3;

void SetWords(Text& label, const std::string& words) { label.SetText(ui::TextTag::Replace(label, words)); }

// Adds a label for what is special about an offer.
Image& AddPill(Object& parent, const std::string& words) {
  constexpr float kHeight = 28;
  Image& pill = theme::AddArea(parent, "Deal", {}, theme::kAccentInk, kHeight / 2);
  pill.SetTakesHits(false);
  Text& label = theme::AddText(pill.object(), "Text", words, 17, theme::kOnColour);
  theme::Embolden(label);
  label.SetWrap(false);
  pill.rect().SetSizeDelta({label.preferredWidth() + kHeight, kHeight});
  label.rect().Fill();
  return pill;
}

// Adds the picture of an offer, which fills the place.
Rect& AddBanner(Object& place, const std::string& name) {
  auto& picture = ui::AddGamePicture(place, 0);
  picture.Show(ui::GamePicture::Kind::ShopBanner, name);
  return picture.rect().Fill();
}

// Adds the picture of a seasonal sale at the right end.
void AddSaleBanner(Object& place, const std::string& name, float side) {
  if (!name.empty()) AddBanner(place, name).Place({1, .5f}, {-side / 2, 0}, glm::vec2(side));
}

void AddHeader(Object& card, const Shelf& shelf) {
  constexpr float kIcon = 40, kHelp = 44;
  Object& row = AddSheetPart(card, "Header", kHelp);
  if (shelf.thing) {
    ui::RewardIcon& icon = ui::AddRewardIcon(row, kHelp);
    RectOf(icon.object()).Place({0, .5f}, {kIcon / 2, 0}, glm::vec2(kHelp));
    icon.Set(*shelf.thing);
  } else {
    theme::AddIcon(row, shelf.icon, shelf.icon == theme::Icon::Stone ? theme::kStone : theme::kPrimary, kIcon)
        .rect()
        .Place({0, .5f}, {kIcon / 2, 0}, glm::vec2(kIcon));
  }
  float right = 0;
  if (!shelf.helpArticleId.empty()) {
    Button& help = theme::AddIconButton(row, "ButtonHelp", theme::Icon::Help, kHelp);
    RectOf(help.object()).Place({1, .5f}, {-kHelp / 2, 0}, glm::vec2(kHelp));
    help.onClick.AddFixed([id = shelf.helpArticleId] { app::HelpDesk::ShowArticle(id); });
    help.object().Add<ui::ButtonClickSound>();
    right = kHelp + theme::kGap / 2;
  }
  if (shelf.offers.size() == 1) {
    constexpr float kInfo = 26;
    theme::AddIcon(row, theme::Icon::Info, theme::kInkSoft, kInfo)
        .rect()
        .Place({1, .5f}, {-right - kInfo / 2, 0}, glm::vec2(kInfo));
    right += kInfo + theme::kGap / 2;
  }
  if (shelf.offers.size() == 1 && !shelf.offers[0].deal.empty()) {
    Rect& deal = AddPill(row, shelf.offers[0].deal).rect();
    deal.Place({1, .5f}, {-right - deal.sizeDelta().x / 2, 0}, deal.sizeDelta());
    right += deal.sizeDelta().x + theme::kGap / 2;
  }
  Text& title = theme::AddText(row, "Title", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  title.rect().Fill(kIcon + theme::kGap / 2, 0, right, 0);
  theme::Embolden(title);
  SetWords(title, shelf.title);
}

void AddWords(Object& card, const char* name, const std::string& words, const Colour& colour) {
  Text& text = theme::AddText(card, name, "", theme::kSmallSize, colour, TextAnchor::UpperLeft);
  text.rect().SetSizeDelta({kInside, 0});
  text.object().Add<LayoutElement>().SetFlexible(0, 1);
  SetWords(text, words);
}

void OnTap(Image& area, std::function<void()> onClick) {
  Button& button = theme::AddControl<Button>(area.object());
  button.onClick.AddFixed(std::move(onClick));
  button.object().Add<ui::ButtonClickSound>();
}

constexpr float kButton = 54;

// Adds the amount above the button, and above that the name of a special offer and what is special about it.
void AddAmount(Object& place, const Offer& offer) {
  constexpr float kAmount = 40, kDeal = 30, kName = 30, kPicture = 60;
  place.Get<LayoutElement>()->SetMinimum(1, kButton + kAmount + (offer.deal.empty() ? 0 : kDeal + kName) +
                                                (offer.picture.empty() ? 0 : kPicture));
  if (!offer.picture.empty()) {
    const float sale = offer.sale.empty() ? 0 : kPicture, width = kPicture * 2.5f + sale;
    if (sale > 0) place.Get<LayoutElement>()->SetMinimum(0, width);
    Object& room = Object::Create("Picture", &place);
    RectOf(room).Place({.5f, 0}, {0, kButton + kAmount + kPicture / 2 - 4}, {width, kPicture});
    AddBanner(room, offer.picture).Fill(0, 0, sale, 0);
    AddSaleBanner(room, offer.sale, sale);
  }
  Text& amount = theme::AddText(place, "Amount", offer.amount, 18);
  amount.rect().SetAnchors({0, 0}, {1, 0});
  amount.rect().SetSizeDelta({0, kAmount});
  amount.rect().SetAnchoredPosition(glm::vec2(0, kButton + kAmount / 2));
  amount.SetWrap(false);
  if (offer.deal.empty()) return;
  Rect& deal = AddPill(place, offer.deal).rect();
  deal.Place({.5f, 1}, {0, -kDeal / 2 - 3}, deal.sizeDelta());
  Text& name = theme::AddText(place, "Name", offer.name(), 18);
  theme::Embolden(name);
  name.rect().SetAnchors({0, 1}, {1, 1});
  name.rect().SetSizeDelta({0, kName});
  name.rect().SetAnchoredPosition({0, -kDeal - kName / 2 - 3});
}

// Adds the button with the price.
void AddBuyButton(Object& place, const Offer& offer, std::function<void()> onClick) {
  const auto buy = theme::AddButton(place, "ButtonBuy", offer.price, theme::ButtonStyle::Primary);
  buy.rect.SetAnchors({0, 0}, {1, 0});
  buy.rect.SetSizeDelta({0, kButton});
  buy.rect.SetAnchoredPosition(glm::vec2(0, kButton / 2));
  buy.label.SetWrap(false);
  buy.button.SetInteractable(offer.obstacle.empty() && !offer.price.empty());
  buy.button.onClick.AddFixed(std::move(onClick));
  buy.button.object().Add<ui::ButtonClickSound>();
  if (offer.isSoldOut) {
    buy.label.SetText(ui::ClientText("SHOP_SOLD_OUT"));
  } else if (offer.service != nullptr) {
    ui::AddStoneBefore(buy.label);
  }
}

}  // namespace

void ShopPage::Show(const std::vector<Shelf>& shelves, bool staysThere) {
  DestroyChildren(*m_Column);
  for (const Shelf& shelf : shelves) AddShelf(shelf);
  if (!shelves.empty()) AddLegalNotices();
  m_Empty->SetActive(shelves.empty());
  if (!staysThere) m_ScrollRect->SetNormalizedPosition(1, 1);
}

void ShopPage::AddShelf(const Shelf& shelf) {
  constexpr float kGap = theme::kGap;
  if (!shelf.heading.empty()) {
    Text& heading = theme::AddText(AddSheetPart(*m_Column, "Heading", 40), "Text", "", theme::kTextSize,
                                   theme::kInk, TextAnchor::LowerLeft);
    heading.rect().Fill();
    theme::Embolden(heading);
    SetWords(heading, shelf.heading);
  }
  Image& card = theme::AddArea(*m_Column, "Shelf", {theme::kColumnWidth, 0});
  card.object().Add<VerticalGroup>().Set({.padding = {kGap, kGap, kGap, kGap},
                                          .spacing = kGap / 2,
                                          .alignment = TextAnchor::UpperCenter,
                                          .controls = {true, true}});
  if (shelf.offers.size() == 1)
    OnTap(card, [this, offer = shelf.offers[0]] { framework::Call(onLook, offer); });
  if (!shelf.banner.empty()) {
    constexpr float kHigh = 90;
    Object& room = AddSheetPart(card.object(), "Banner", kHigh);
    AddBanner(room, shelf.banner);
    AddSaleBanner(room, shelf.sale, kHigh);
  }
  AddHeader(card.object(), shelf);
  AddWords(card.object(), "About", shelf.about, theme::kInkSoft);
  // If nothing on the shelf can be bought now, it is paler. The buttons are so by themselves.
  if (std::ranges::none_of(shelf.offers, &std::string::empty, &Offer::obstacle)) {
    for (const auto& part : card.object().children()) part->Add<CanvasGroup>().SetAlpha(.6f);
  }
  if (!shelf.pause.empty()) AddWords(card.object(), "Pause", shelf.pause, theme::kAccentInk);
  AddOffers(card.object(), shelf);
}

void ShopPage::AddOffers(Object& card, const Shelf& shelf) {
  const bool isAlone = shelf.offers.size() == 1;
  Object* row = nullptr;
  for (std::size_t i = 0; i < shelf.offers.size(); ++i) {
    if (i % kInRow == 0) {
      row = &AddSheetPart(card, "Offers", 0);
      row->Add<HorizontalGroup>().Set(
          {.spacing = theme::kGap / 2, .controls = {true, true}, .expands = {true, false}});
    }
    const Offer& offer = shelf.offers[i];
    Image& place = theme::AddArea(*row, "Offer", {}, isAlone ? Colour(0) : theme::kPaper, kButton / 2);
    place.object().Add<LayoutElement>().SetMinimum(1, kButton);
    if (!isAlone) OnTap(place, [this, offer] { framework::Call(onLook, offer); });
    AddBuyButton(place.object(), offer, [this, offer] { framework::Call(onBuy, offer); });
    if (!isAlone) AddAmount(place.object(), offer);
  }
}

void ShopPage::AddLegalNotices() {
  Object& row = AddSheetPart(*m_Column, "Law", theme::kButtonHeight + theme::kGap);
  const std::pair<const char*, app::HelpDesk::Placement> kNotices[] = {
      {"OPTION_TRADE_LAW", app::HelpDesk::Placement::TradeLaw},
      {"OPTION_PAYMENT_LAW", app::HelpDesk::Placement::PaymentLaw}};
  float left = 0;
  for (const auto& [textId, placement] : kNotices) {
    const auto notice = theme::AddButton(row, textId, ui::ClientText(textId));
    notice.rect.SetAnchors({left, .5f}, {left + .5f, .5f});
    notice.rect.SetSizeDelta({-theme::kGap / 2, 52});
    notice.label.SetFontSize(16);
    notice.label.rect().Fill(8, 0, 8, 0);
    notice.button.onClick.AddFixed([this, placement = placement] { helpDesk_.ShowByPlacement(placement); });
    notice.button.object().Add<ui::ButtonClickSound>();
    left += .5f;
  }
}

ShopPage& AddShopPage(Object& room, const state::Game& game, const std::vector<const char*>& tabTextIds) {
  ShopPage& page = room.Add<ShopPage>(game);
  float top = 0;
  if (tabTextIds.size() > 1) {
    const auto tabs = theme::AddTabs(room, "Tabs", std::vector<std::string>(tabTextIds.size()));
    RectOf(*tabs[0].toggle.object().parent())
        .Place({.5f, 1}, {0, -kTabHeight / 2}, {theme::kColumnWidth, kTabHeight});
    for (std::size_t i = 0; i < tabs.size(); ++i) {
      tabs[i].label.object().Add<ui::Localize>(tabTextIds[i]);
      page.m_Tabs.emplace_back(tabs[i].toggle);
    }
    top = kTabHeight;
  }
  Object& line = Object::Create("Line", &room);
  RectOf(line).Place({.5f, 1}, {0, -top - kLineHeight / 2}, {theme::kColumnWidth, kLineHeight});
  Text& owned = theme::AddText(line, "Owned", "", theme::kSmallSize, theme::kInkSoft, TextAnchor::MiddleLeft);
  owned.rect().Fill(theme::kGap, 0, 0, 0);
  owned.object().Add<ui::Localize>("WALK_STONE_BILL_OWNED");
  const auto stones = theme::AddCounter(line, theme::Icon::Stone, theme::kStone);
  stones.rect.Place({1, .5f}, {-75, 0}, {130, 48});
  theme::Embolden(stones.number);
  page.m_TextWalkStone = stones.number.object().Add<ui::RunningNumber>();

  Object& list = Object::Create("ListRoom", &room);
  RectOf(list).Fill(0, 0, 0, top + kLineHeight);
  page.m_Column = ui::AddScrollColumn(list);
  page.m_ScrollRect = *page.m_Column->parent()->Get<ScrollView>();
  Text& empty = theme::AddEmptyState(list, theme::Icon::Shop);
  empty.object().Add<ui::Localize>("GEM_SHOP_SERVICE_END");
  page.m_Empty = *empty.object().parent();
  return page;
}

}  // namespace screens
