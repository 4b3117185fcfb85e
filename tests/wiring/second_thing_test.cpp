// Does two things in quick succession, with any number of frames in between. These are taps, keys and the
// wheel on everything that is there. Meanwhile, the server may be slow, unreachable or refuse requests, news
// may arrive, and the game may be closed.
// After a failure, the test prints what was done.

#include <fmt/format.h>

#include <cstdio>
#include <random>

#include "app/purchases/test_purse.h"
#include "engine/canvas/input_field.h"
#include "field/camera/camera_controller.h"
#include "screens/home/home_screen.h"
#include "server/bag.h"
#include "server/post.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/bag.h"
#include "state/game/session/found_boxes.h"
#include "tests/support/log_guard.h"
#include "tests/support/rounds.h"
#include "tests/wiring/deeds.h"
#include "tests/wiring/items.h"
#include "tests/wiring/line_in_frames.h"
#include "tests/wiring/on_the_map.h"
#include "tests/wiring/own.h"
#include "ui/productions/production.h"
#include "ui/roots/raycast_guard.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

struct SecondThing : OnTheMap {
  SecondThing() { Connect(); }

  // ---- Frames
  void Connect() {
    auto made = std::make_unique<LineInFrames>(weather);
    line = made.get();
    framework::Client::Use(std::move(made));
  }
  void OpenAgain() {
    Note("the game is closed, and opened again");
    doing.clear();
    std::destroy_at(&game);
    std::construct_at(&game, server.address(), device);
    Connect();
  }
  void Frame() {
    if (game.engine.quitRequested()) OpenAgain();
    for (Doing& each : doing) {
      for (const Deed::Part& part : each.deed.parts) {
        const bool isUnheard = std::holds_alternative<engine::TextEvent>(part.event) && !game.input.writing();
        if (part.frame == each.frame && !isUnheard) game.input.Inject(part.event);
      }
      ++each.frame;
    }
    std::erase_if(doing, [](const Doing& each) { return each.frame > each.deed.frames(); });
    const glm::vec2 arrows = game.input.arrows();
    game.steering.direction = game.ui.events.TakesArrow(arrows) ? glm::vec2(0) : arrows;
    line->Pass();
    game.engine.Step(WholeGame::kFrame);
    ++frames;
  }
  void Pass(int count) {
    for (; count > 0; --count) Frame();
  }

  // ---- What the player does
  void Note(const std::string& what) {
    story += fmt::format("\n  {:4} {}", frames - noted, what);
    noted = frames;
  }
  void Do(const Deed& deed) {
    Note(deed.name);
    ++done[deed.name];
    int wait = 0;  // frames until other deeds have released the mouse
    for (const Doing& other : doing) {
      if (deed.usesMouse() && other.deed.usesMouse())
        wait = std::max(wait, other.deed.frames() + 1 - other.frame);
    }
    doing.push_back({deed, -wait});
  }
  int Any(int count) { return static_cast<int>(random() % unsigned(count)); }
  // Chooses a deed, mostly one that was rarely done before, so that the test reaches everything.
  Deed Choose(const std::vector<Deed>& all) {
    std::vector<Deed> some;
    const bool taps = Any(4) > 0;
    std::ranges::copy_if(all, std::back_inserter(some), [&](const Deed& deed) { return deed.isTap == taps; });
    if (some.empty()) some = all;
    if (game.input.writing() && Any(3) == 0) return *std::ranges::find(all, kLetter, &Deed::name);
    std::ranges::shuffle(some, random);
    if (Any(3) > 0) std::ranges::stable_sort(some, {}, [this](const Deed& deed) { return done[deed.name]; });
    Deed chosen = some.front();
    if (chosen.isTap && Any(5) == 0) chosen.parts.back().frame += Any(40);  // makes the tap a long press
    return chosen;
  }

  // ---- What comes in between
  void Happen() {
    auto& work = game.state->work;
    if (!work.isEnabled() || work.playerWork() == nullptr || game.save.account.playerId.empty()) return;
    switch (Any(5)) {
      case 0:
        Note("boxes are found");
        return work.boxes().Add({{"a block", {1, {}, 3}}, {"another", {2, {}, 0}}});
      case 1:
        Note("a new rank");
        ChangeOnServer([](server::Call& call) { AddExperience(call, 9000); });
        work.GetWalkStone(nullptr);
        return work.GetPlayerPackage(nullptr);
      case 2:
        Note("a rally is complete");
        return work.announces().Enqueue(state::StampRallyCompleteAnnounce{"rally", kPrize});
      case 3:
        Note("a payment is refused");
        return work.announces().Enqueue(state::RefusedPurchaseAnnounce{"product"});
      default:
        Note("a late answer");
        return ui::Waiting::onNews.Raise("LOG_PURCHASE", "something");
    }
  }
  void BeginTrouble() {
    switch (Any(12)) {
      case 0:
      case 1:
        weather.frames = Any(60);
        return Note(fmt::format("answers take {} frames", weather.frames));
      case 2:
        weather.isCut = true;
        return Note("the connection is cut");
      case 3:
        weather.losesAnswers = true;
        return Note("answers are lost");
      case 4:
        server.Misbehave({.path = "/my/", .status = 400, .code = 1000, .sparesReading = true});
        return Note("the next change is refused");
      case 5:
      case 6:
      case 7:
        return Happen();
      default:
        return;
    }
  }
  void EndTrouble() {
    weather = {};
    server.Behave();
  }

  // ---- Checks
  // Returns why the game isn't at rest, or nothing if it is.
  std::string Unrest() const {
    const auto& connections = *framework::ConnectionManager::instance();
    const std::string& screen = game.flow().sequenceName();
    const auto windows = game.InWindows<ui::Dialog>();
    if (!doing.empty()) return "the player is at it";
    if (game.flow().isChanging() || game.Cover() > 0) return "a screen comes";
    if (screen == "Loading" && windows.empty()) return "it loads";
    if (ui::Waiting::isAny()) return "the player waits";
    if (connections.IsAsking() || connections.HasRetries()) return "the server is asked";
    const auto& shade = *ui::RaycastGuard::instance();
    if (shade.isPlayIn() || shade.isIn()) return "it is dark";
    if (ui::BackKey::instance()->isLocked()) return "the back key is locked";
    if (!game.InWindows<ui::Production>().empty()) return "something is celebrated";
    for (const auto* window : windows) {
      if (window->m_Panel && !window->m_Panel->takesHits()) return window->object().name + " takes no taps";
    }
    return windows.empty() && Home() != nullptr && Home()->isBusy() ? "the map is busy" : "";
  }
  void Rest() {
    constexpr int kCalm = 8, kAtOnce = 60, kPatience = 20 * 30, kMost = 60 * 30;  // frames
    std::string unrest;
    for (int frame = 0, calm = 0; frame < kMost; ++frame) {
      Frame();
      unrest = Unrest();
      calm = unrest.empty() ? calm + 1 : 0;
      if (calm > kCalm) return;
      // Gives other threads some time, and later presses buttons, as a box may wait for a tap.
      if (frame > kAtOnce) std::this_thread::sleep_for(std::chrono::milliseconds(frame < kPatience ? 1 : 10));
      if (frame > kPatience && frame % kAtOnce == 0) game.Press();
    }
    ADD_FAILURE() << "no rest on " << game.flow().sequenceName() << ": " << unrest << "; " << game.Words();
  }

  static screens::HomeScreen* Home() {
    return app::SequenceManager::instance()->object().GetInChildren<screens::HomeScreen>();
  }
  bool isOnMap() const {
    return game.IsOpen("Home") && !Home()->isBusy() && game.InWindows<ui::Dialog>().empty() &&
           Home()->fieldMode() == screens::FieldMode::Normal;
  }
  // Returns to the map with Escape. If the same question comes repeatedly, the player says yes.
  void GoToMap() {
    constexpr int kMost = 25;
    std::map<std::string, int> seen;
    std::string way;
    for (int step = 0; !isOnMap() && !HasFailure(); ++step) {
      const std::string screen = game.flow().sequenceName(), words = game.Words();
      way += "\n  " + screen + " " + words;
      if (step > kMost) ADD_FAILURE() << "no way to the map:" << way;
      const bool isBeginning =
          screen == "PlayerCreation" || screen == "Loading" || (screen == "Title" && words.empty());
      if (isBeginning || (!words.empty() && ++seen[screen + words] % 3 == 0)) {
        game.Press();
      } else {
        Do(Press("Escape", engine::Key::Escape));
      }
      Rest();
    }
  }

  // Checks that the map can be zoomed, turned and walked on.
  void ExpectMapAnswers() {
    const field::CameraController& rig = *game.map->rig;
    const auto look = [&] {
      return std::tuple(rig.zoom().amountZ(), rig.turning().GetPivotAngle(),
                        rig.root().position() + rig.target().rootRelativePosition());
    };
    const auto expectChange = [&](const char* what, const auto& value, const std::vector<Deed>& deeds) {
      constexpr int kMost = 4;
      bool hasChanged = false;
      for (int attempt = 0; attempt < kMost && !hasChanged && !HasFailure(); ++attempt) {
        GoToMap();  // closes messages that have opened in the meantime
        // A movement that is still running must not count as a response.
        auto before = value();
        for (Frame(); value() != before && !HasFailure(); Frame()) before = value();
        for (const Deed& deed : deeds) {  // several, as one may have no effect at its limit
          Do(deed);
          Pass(20);
          hasChanged |= value() != before;
        }
      }
      EXPECT_TRUE(hasChanged) << what;
    };
    const glm::vec2 screen = engine::Screen::size();
    glm::vec2 free = screen * .2f;
    while (game.ui.events.IsOverUi(free) && free.y < screen.y) free.y += 10;
    // The last wheel event moves closer, since the map can't be dragged while it shows the whole country.
    expectChange("the wheel doesn't zoom", [&] { return std::get<0>(look()); },
                 {Wheel(free, -1), Wheel(free, 1)});
    // If the map turns with the player, it can't be turned by hand. This also holds while a lesson interrupts
    // it.
    if (!rig.turning().compassAndGyroMode())
      expectChange("a drag does nothing", look, {Drag(free, {120, 80}), Drag(free, {120, -80})});
    expectChange("nobody walks", [&] { return field::PlayerFigure(*game.map)->position(); },
                 {Press("up", engine::Key::Up, 15)});
  }

  struct Both {
    Own game, server;
  };
  Both WhatThePlayerHas() {
    const state::GameWork& work = game.state->work;
    Both own{.game = OwnInGame(work)};
    for (const auto& item : work.bag().items()) own.game["item " + std::to_string(item.id)] = item.bagCount;
    ChangeOnServer([&](server::Call& call) {
      own.server = OwnOnServer(call);
      for (const auto& item : call.tables.goods)
        own.server["item " + std::to_string(item.id)] = CountInBag(call, item.id);
      EXPECT_EQ(work.playerWork()->name(), call.player().name);
    });
    for (Own* side : {&own.game, &own.server})
      std::erase_if(*side, [](const auto& each) { return each.second == 0; });
    return own;
  }
  void ExpectSameOnServer() {
    // The game learns the gains of the latest blocks from the next replies, so it gets some time.
    constexpr int kMost = 30;  // seconds
    Both own = WhatThePlayerHas();
    for (int second = 0; second < kMost && own.game != own.server; ++second, own = WhatThePlayerHas()) {
      Pass(30);
      Rest();
    }
    EXPECT_EQ(own.game, own.server);
  }

  int Purchases() {
    int count = 0;
    ChangeOnServer([&](server::Call& call) {
      auto row = call.store.Query(
          "SELECT count(*) FROM answers WHERE request LIKE '%Shop %' OR request LIKE '%/happy %' OR "
          "request LIKE '%/random %'");
      count = row.Next() ? static_cast<int>(row.Number(0)) : 0;
    });
    return count;
  }
  // Whether the tap presses the button of an offer whose price the player had already seen.
  static bool Agrees(const Deed& deed) {
    const auto* press = std::get_if<engine::MouseEvent>(&deed.parts.front().event);
    const auto* taker = deed.isTap && press != nullptr ? TakerAt(press->position) : nullptr;
    const auto* window = taker != nullptr ? taker->GetInParents<ui::Dialog>() : nullptr;
    const bool isOffer =
        window != nullptr && (window->kind().offers || dynamic_cast<const app::TestPurse*>(window));
    return isOffer && window == deed.window;
  }

  // Returns the field that would take a letter now. There is none during other deeds, which may lead
  // elsewhere.
  engine::Ref<engine::InputField> FieldInUse() const {
    const engine::Object* selected = game.ui.events.selected();
    auto* field = selected != nullptr ? selected->Get<engine::InputField>() : nullptr;
    const bool isInUse = field != nullptr && field->isFocused() && doing.empty() && game.input.writing() &&
                         game.ui.events.IsWithinReach(*selected);
    return isInUse ? engine::Ref<engine::InputField>(*field) : engine::Ref<engine::InputField>();
  }

  // ---- Two things
  void PlayPair() {
    const int paid = Purchases();
    const std::vector<Deed> before = FindDeeds();
    const Deed first = Choose(before);
    const int pause = Any(31), trouble = Any(pause + 1), kind = Any(4);
    agreed += Agrees(first);
    Do(first);
    Pass(trouble);
    BeginTrouble();
    Pass(pause - trouble);
    // The second deed is the same again, one that was possible before, or one that is possible now.
    const Deed second = kind == 0 ? first : Choose(kind == 1 ? before : FindDeeds());
    if (!(kind == 0 && agreed > 0)) agreed += Agrees(second);  // the same deed twice may only pay once
    const auto field = second.name == kLetter ? FieldInUse() : engine::Ref<engine::InputField>();
    Do(second);
    Pass(2);
    if (field) EXPECT_THAT(field->text(), testing::HasSubstr("a")) << "a letter is lost";
    Pass(Any(60));
    if (Any(60) == 0) OpenAgain();
    EndTrouble();
    Rest();
    ++pairs;
    const int more = Purchases() - paid;
    EXPECT_LE(more, agreed) << "paid twice, or unseen";
    agreed = game.InWindows<ui::Dialog>().empty() ? 0 : agreed - more;  // another question may still be open
  }
  void PlayEach(int usual, const std::function<void()>& play) {
    ExpectError errors("", ExpectError::Perhaps);
    PlayRounds(usual, [&](int round) {
      random.seed(static_cast<unsigned>(round));
      story = fmt::format("\n round {}", round);
      play();
      EXPECT_EQ(errors.seen, 0) << "errors in the log";
    });
    if (HasFailure()) ADD_FAILURE() << "frames since the last, and what was done:" << story;
    std::printf("%d pairs, %d frames, %zu different things\n", pairs, frames, done.size());
  }

  struct Doing {
    Deed deed;
    int frame = 0;
  };
  static constexpr int kPrize = 500006005;
  std::filesystem::path device = folder.path;
  LineInFrames::Weather weather;
  LineInFrames* line = nullptr;
  std::vector<Doing> doing;
  std::mt19937 random;
  std::map<std::string, int> done;
  std::string story;
  int frames = 0, noted = 0, pairs = 0;
  int agreed = 0;  // prices that were agreed to, but not paid yet
};

TEST_F(SecondThing, LeavesTheGameWhole) {
  ChangeOnServer([](server::Call& call) {
    call.player().free_stones = 2000;
    call.player().experience = 60'000;  // all features are available
    for (const int item : {kPaint, kCloth, kCandy}) GiveItem(call, item, 5);
    SendPresent(call, {"a", "a"}, {.item = kPaint, .count = 1}, 7);
    SendMessage(call, {"letter", "letter"}, {"text", "text"}, {.notes = 2});
  });
  OpenAgain();
  GoToMap();
  PlayEach(4, [&] {
    for (int pair = 0; pair < 10 && !HasFailure(); ++pair) PlayPair();
    GoToMap();
    if (!HasFailure()) ExpectMapAnswers();
    GoToMap();
    if (!HasFailure()) ExpectSameOnServer();
  });
}

// Tests the title, the consent, the creation of a player, and the first steps.
TEST_F(SecondThing, LeavesTheBeginningWhole) {
  int players = 0;
  PlayEach(2, [&] {
    device = folder.path / ("device " + std::to_string(++players));
    OpenAgain();
    for (int deed = 0; deed < 100 && !HasFailure(); ++deed, ++pairs) {
      std::vector<Deed> deeds = FindDeeds();
      Deed next = Choose(deeds);
      for (const Deed& other : deeds) {  // prefers deeds that lead into the game
        const bool leadsOn = other.name.find("ButtonStart") != std::string::npos ||
                             other.name.find("ButtonDecide") != std::string::npos ||
                             other.name.find("ButtonConfirmation") != std::string::npos;
        if (leadsOn && Any(4) == 0) next = other;
      }
      Do(next);
      weather.isCut = Any(15) == 0;
      weather.frames = Any(4) == 0 ? Any(60) : 1;
      Pass(Any(31));
      if (Any(4) == 0) Do(next);
    }
    EndTrouble();
    GoToMap();
    if (!HasFailure()) ExpectMapAnswers();
    GoToMap();
    if (!HasFailure()) ExpectSameOnServer();
  });
}

}  // namespace
}  // namespace wiring
