#pragma once

#include "app/purchases/test_purse.h"
#include "screens/destinations/shops.h"
#include "screens/kit/screen_view.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/whole_game.h"
#include "ui/roots/back_key.h"

namespace wiring {

// Uses a shop as a player does, by the words and prices on the screen.
class Customer {
 public:
  explicit Customer(WholeGame& game) : game_(game) {}

  static engine::Object& Layer() { return *ui::UIRoot::FindRoot("Root Main"); }
  // Whether the shop neither moves nor waits for a reply.
  static bool IsFree() {
    const auto* view = Layer().GetInChildren<screens::ScreenView>();
    return !ui::BackKey::instance()->isLocked() && view != nullptr && view->m_CanvasGroup->takesHits();
  }
  const state::Wallet& Wallet() const { return game_.state->work.wallet(); }
  std::int64_t Stones() const { return Wallet().walkStone(); }
  std::int64_t AskForStones() const {
    bool isTold = false;
    game_.state->work.GetWalkStone([&] { isTold = true; });
    game_.RunUntil([&] { return isTold; });
    return Stones();
  }

  void Enter(const app::SequenceManager::Destination& shop) const {
    game_.flow().RequestChange(shop, true, false);
    // Waits for the shop, and closes any window that the map has opened at the last moment.
    game_.RunUntil(
        [&] { return game_.Press(), game_.IsOpen(shop.name) && IsFree() && game_.Words().empty(); });
  }
  // Returns the button of the offer that has these words above it or on its shelf.
  static engine::Button& Offer(const std::string& words) {
    for (auto* button : Layer().GetAllInChildren<engine::Button>()) {
      if (button->object().name != "ButtonBuy") continue;
      engine::Object& offer = *button->object().parent();
      for (engine::Object* place : {&offer, offer.parent()->parent()}) {
        for (const auto* text : place->GetAllInChildren<engine::Text>()) {
          if (text->text() == words) return *button;
        }
      }
    }
    throw std::runtime_error("no offer of " + words);
  }
  app::TestPurse& Purse() const {
    game_.RunUntil([&] { return !game_.InWindows<app::TestPurse>().empty(); });
    return *game_.InWindows<app::TestPurse>().front();
  }
  void Pay(int card = 0) const {
    app::TestPurse& purse = Purse();
    for (int i = 0; i < card; ++i) purse.OnClickCard();
    purse.OnClickPay();
  }
  // Closes the window that opens, and returns its words. Returns nothing if the shop continues without a
  // window.
  std::string Read() const {
    game_.RunUntil([&] { return game_.InWindows<app::TestPurse>().empty() && IsFree(); });
    const std::string words = game_.Words();
    game_.RunUntil([&] { return game_.Press(), game_.InWindows<engine::Button>().empty() && IsFree(); });
    return words;
  }

 private:
  WholeGame& game_;
};

}  // namespace wiring
