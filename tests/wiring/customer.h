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

// Uses a shop as a player does: by the words and prices that stand there.
class Customer {
 public:
  explicit Customer(WholeGame& game) : m_Game(game) {}

  static engine::Object& Layer() { return *ui::UIRoot::FindRoot("Root Main"); }
  // Neither moving nor waiting for an answer.
  static bool IsFree() {
    const auto* view = Layer().GetInChildren<screens::ScreenView>();
    return !ui::BackKey::instance()->isLocked() && view != nullptr && view->m_CanvasGroup->takesHits();
  }
  const state::Wallet& Wallet() const { return m_Game.state->work.wallet(); }
  std::int64_t Stones() const { return Wallet().walkStone(); }
  std::int64_t AskForStones() const {
    bool isTold = false;
    m_Game.state->work.GetWalkStone([&] { isTold = true; });
    m_Game.RunUntil([&] { return isTold; });
    return Stones();
  }

  void Enter(const app::SequenceManager::Bootstrap& shop) const {
    m_Game.flow().RequestChange(shop, true, false);
    // The map may have had something to say at the last moment.
    m_Game.RunUntil(
        [&] { return m_Game.Press(), m_Game.IsOpen(shop.name) && IsFree() && m_Game.Words().empty(); });
  }
  // The button of the offer that says so above it, or on its shelf.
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
    m_Game.RunUntil([&] { return !m_Game.InWindows<app::TestPurse>().empty(); });
    return *m_Game.InWindows<app::TestPurse>().front();
  }
  void Pay(int card = 0) const {
    app::TestPurse& purse = Purse();
    for (int i = 0; i < card; ++i) purse.OnClickCard();
    purse.OnClickPay();
  }
  // The window that comes up, which is closed; nothing where the shop goes on without one.
  std::string Read() const {
    m_Game.RunUntil([&] { return m_Game.InWindows<app::TestPurse>().empty() && IsFree(); });
    const std::string words = m_Game.Words();
    m_Game.RunUntil([&] { return m_Game.Press(), m_Game.InWindows<engine::Button>().empty() && IsFree(); });
    return words;
  }

 private:
  WholeGame& m_Game;
};

}  // namespace wiring
