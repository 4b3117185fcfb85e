#include "ui/field_dialogs/purchase_window.h"

#include "engine/canvas/scroll_view.h"
#include "framework/text/numbers.h"
#include "network/records/shops.h"
#include "ui/field_dialogs/reward_line.h"
#include "ui/field_dialogs/walk_stone_bill.h"
#include "ui/gestures/forward_drags.h"
#include "ui/items/item_detail.h"
#include "ui/text/text_tag.h"

namespace ui {

using framework::GroupDigits;

namespace {

void ShowIfAny(engine::Text& label, const std::string& words) {
  ShowMarkedUp(label, words);
  label.object().SetActive(!words.empty());
}

}  // namespace

void PurchaseWindow::Show(Product product) {
  if (FindOpen<PurchaseWindow>() != nullptr) return;
  auto& window = Make<PurchaseWindow>();
  window.onClickBuy_ = std::move(product.onClickBuy);
  ShowMarkedUp(*window.m_NameText, product.name);
  ShowIfAny(*window.m_DescriptionText, product.description);
  ShowIfAny(*window.m_ObstacleText, product.obstacle);
  for (const Part& part : product.parts) window.AddPart(part);
  window.m_Content->SetActive(!product.parts.empty());
  ForwardDrags(*window.m_Content, *window.m_Content->GetInParents<engine::ScrollView>());
  window.m_PriceText->SetText(product.price);
  if (product.isForWalkStones) AddStoneBefore(*window.m_PriceText);
  window.m_BuyButton->object().SetActive(!product.price.empty() && product.obstacle.empty());
  if (!product.obstacle.empty()) window.PlayDelaySound(SoundSetting::Type::Info);
  window.Open();
}

void PurchaseWindow::AddPart(const Part& part) {
  const std::string held = TextTag::ReplaceValue(ClientText(part.most > 0 ? "SHOP_HELD_OF" : "SHOP_HELD"),
                                                 GroupDigits(part.held), GroupDigits(part.most));
  AddRewardLine(*m_Content, *part.thing,
                [this, thing = part.thing] {
                  if (!isDecided()) ItemDetail::Show(thing);
                },
                {held, part.isTooMany()});
}

}  // namespace ui
