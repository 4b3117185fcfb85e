#include "network/services/debug.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "tests/wiring/on_the_map.h"
#include "ui/items/item_detail.h"

namespace wiring {
namespace {

using server::Fault;

constexpr int kCandy = 500001000;

// ---- Using something in trouble

struct UsingAnItem : OnTheMap {
  UsingAnItem() {
    std::make_shared<network::services::Debug::DebugAddItem>()->Post({"", kCandy, 2}, nullptr);
    game.RunUntil([&] { return Candies() == 2; });
  }
  int Candies() const {
    const auto* candies = game.state->work.bag().Find(kCandy);
    return candies != nullptr ? candies->bagCount : 0;
  }
  // Presses the button of that name, once there is one.
  void Press(const std::string& name) {
    engine::Button* found = nullptr;
    game.RunUntil([&] {
      for (auto* button : game.InWindows<engine::Button>()) {
        const auto* label = button->object().GetInChildren<engine::Text>();
        if (label != nullptr && label->text() == name) found = button;
      }
      return found != nullptr;
    });
    found->Click();
  }
  void Use() {
    ui::ItemDetail::Show(std::make_shared<state::RewardWork>(game.state->tables, kCandy, 1));
    Press("使う");
  }
};

TEST_F(UsingAnItem, IsTriedAgainOrLeftWhereThePlayerIs) {
  struct Case {
    Fault::Kind fault;
    bool triesAgain;
    int left;
  };
  int before = 2;
  for (const Case& c :
       {Case{Fault::Error, false, 2}, {Fault::LoseAnswer, true, 1}, {Fault::Error, true, 0}}) {
    SCOPED_TRACE(c.left);
    server.Misbehave({.kind = c.fault, .path = "/use"});
    Use();
    Press(c.triesAgain ? "もう一度試す" : "もどる");
    EXPECT_EQ(Candies(), before);
    if (c.triesAgain) Press("OK");
    RunUntilMap();
    EXPECT_EQ(Candies(), c.left);
    before = c.left;
  }
}

// It was the last that the game heard of, but not of the server.
TEST_F(UsingAnItem, WhatWasUsedUnheardIsGoneWhenTheMapOpensAgain) {
  server.Misbehave({.kind = Fault::LoseAnswer, .path = "/use"});
  Use();
  Press("もどる");
  RunUntilMap();
  game.flow().RequestChange("PlayerStatus", true, false);
  RunUntilCalm("PlayerStatus");
  ui::BackKey::instance()->CallBackKey();
  RunUntilMap();
  EXPECT_EQ(Candies(), 1);
  EXPECT_EQ(game.state->work.efficacies().byKind().size(), 1u);
}

}  // namespace
}  // namespace wiring
