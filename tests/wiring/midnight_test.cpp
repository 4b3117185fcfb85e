#include "framework/clock/time_manager.h"
#include "screens/destinations/achievement.h"
#include "screens/progress/progress_page.h"
#include "state/game/session/tutorial.h"
#include "tests/wiring/customer.h"
#include "tests/wiring/lessons.h"
#include "tests/wiring/on_the_map.h"

// Tests what a day brings to players who have left the game open.

namespace wiring {
namespace {

using namespace std::chrono;

struct Midnight : OnTheMap {
  // Closes the game, and opens it again some minutes before a day begins in Japan.
  void GoToEveOf(sys_days day) {
    constexpr hours kJapan{9};
    ahead = day - kJapan - 10min - floor<minutes>(system_clock::now());
    ChangeOnServer([](server::Call& call) { call.player().experience = 1800; });  // told from rank 5 on
    Restart();
  }
  void PassUntil(const std::function<bool()>& done) {
    constexpr auto kWait = 15min;
    ahead = ahead.load() + kWait;
    auto& clock = *framework::TimeManager::instance();
    const std::int64_t later = clock.GetUnixTimeMillisecond() + milliseconds(kWait).count();
    game.RunUntil([&] {
      clock.SetUnixTimeMillisecond(later);  // again, since an answer of yesterday may correct it
      return done();
    });
  }
  static year NextYear() { return year_month_day(floor<days>(system_clock::now())).year() + years(1); }
  static bool HasText(const std::string& words) {
    const auto texts = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Text>();
    return std::ranges::any_of(texts, [&](const auto* text) {
      return text->object().activeInHierarchy() && text->text().find(words) != std::string::npos;
    });
  }
};

TEST_F(Midnight, TheMapWishesAHappyNewYear) {
  GoToEveOf(NextYear() / January / 1);
  game.RunUntil([&] {
    PutOffLessons();
    return game.state->work.tutorial().kind() == state::TutorialKind::None;
  });
  PassUntil([&] {
    if (game.Words().find("あけましておめでとう") != std::string::npos) return true;
    game.Press();
    return false;
  });
}

TEST_F(Midnight, NewEventsAreAmongTheGoals) {
  GoToEveOf(NextYear() / January / 1);
  game.flow().RequestChange(screens::Achievement(), true, false);
  RunUntilCalm("Achievement");
  constexpr int kEvents = 3;
  ui::UIRoot::FindRoot("Root Main")
      ->GetInChildren<screens::ProgressPage>()
      ->m_Tabs[kEvents]
      .toggle->Set(true);
  game.RunUntil([] { return HasText("年の瀬ウォーク"); });
  EXPECT_FALSE(HasText("新春ウォーク"));
  PassUntil([] { return HasText("新春ウォーク"); });
}

TEST_F(Midnight, ThePackOfTheWeekCanBeBoughtAgain) {
  ChangeOnServer(
      [](server::Call& call) { call.Put(server::kinds::kStonePurchases, "1 0", 1); });  // the one before
  GoToEveOf(NextYear() / May / Monday[2]);
  const Customer customer{game};
  customer.Enter(screens::WalkStoneShop());
  const std::string pack = "今週のお散歩パック";
  customer.Offer(pack).Click();
  customer.Pay();
  customer.Read();
  EXPECT_FALSE(customer.Offer(pack).isUsable());
  PassUntil([&] { return customer.Offer(pack).isUsable(); });
}

}  // namespace
}  // namespace wiring
