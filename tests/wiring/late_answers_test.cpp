// Everything that the player can change, when its answer is late, lost or a no, and the player hasn't waited.
#include <regex>
#include <set>

#include "engine/canvas/input_field.h"
#include "engine/files/files.h"
#include "screens/home/view/home_view.h"
#include "screens/notes/note_editor.h"
#include "state/game/session/game_constants.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/on_the_map.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

using screens::HomeView;
using server::Fault;

struct Play : OnTheMap {
  Play() {
    ChangeOnServer([](server::Call& call) { call.player().free_stones = kStones; });
    bool isRead = false;
    game.state->work.GetWalkStone([&] { isRead = true; });
    game.RunUntil([&] { return isRead; });
  }
  static HomeView& Home() { return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>(); }
  // Taps until a window of this kind is open. What else lies over the map is read first.
  template <class Window>
  Window& Open(const std::function<void()>& tap) {
    Window* open = nullptr;
    game.RunUntil([&] {
      const auto found = game.InWindows<Window>();
      open = found.empty() ? nullptr : found.back();
      const bool isReady =
          open != nullptr && !ui::BackKey::instance()->isLocked() && game.TakesHits(open->m_Panel->object());
      if (found.empty()) game.InWindows<ui::Dialog>().empty() ? tap() : game.Press();
      return isReady;
    });
    return *open;
  }
  static constexpr int kStones = 1000;
};

// How the player comes to it, and begins it. The same way leads there again.
struct Way {
  std::function<void(Play&)> open, begin;
};

template <class... Args>
Way Offer(std::function<void(Args...)> HomeView::Events::*tap, Args... args) {
  const auto open = [=](Play& play) -> ui::UseWalkStoneDialog& {
    return play.Open<ui::UseWalkStoneDialog>([&play, tap, args...] { play.Home().Raise(tap, args...); });
  };
  return {open, [open](Play& play) { open(play).OnClickUse(); }};
}

// The place stays where the player has put the mark.
screens::NoteInputWindow& OpenNote(Play& play) {
  return play.Open<screens::NoteInputWindow>([&play] {
    using Events = HomeView::Events;
    using enum screens::NoteMenuMode;
    const auto mode = play.Home().notes().mode();
    play.Home().Raise(mode == None      ? &Events::onClickNote
                      : mode == PutNote ? &Events::onClickNoteMenuPutDecide
                                        : &Events::onClickNoteMenuPut);
  });
}
void SaveNote(Play& play) {
  auto& form = OpenNote(play);
  form.m_InputTitle->Set("桜");
  form.OnClickYes();
  play.game.RunUntil([&] {  // whether it is to be saved
    if (play.game.InWindows<ui::Dialog>().size() > 1) play.game.Press();
    return ui::Waiting::isAny();
  });
}

using Constants = state::GameConstants;

struct Write {
  const char* name;
  const char* service;  // the operation of network/services that sends it
  const char* path;     // of its request
  Way way;
  std::int32_t Constants::*price = nullptr;  // in walk stones
};
void PrintTo(const Write& write, std::ostream* out) { *out << write.name; }

const Write kPlayed[] = {
    {"WiderCircle", "MyBillingItemsShop::Post", "/billingItemsShop",
     Offer(&HomeView::Events::onClickCircleExpansion), &Constants::circleExpansionWalkStone},
    {"WalkingPoints", "MyBillingItemsShop::Post", "/billingItemsShop",
     Offer(&HomeView::Events::onClickWalkingPointCharge), &Constants::walkingPointsChargeWalkStone},
    {"MoreNotes", "MyBillingItemsShop::Post", "/billingItemsShop",
     Offer(&HomeView::Events::onClickNoteMenuBuy), &Constants::buy10NotesWalkStone},
    {"Note", "MyNotes::Post", "/my/notes", {OpenNote, SaveNote}},
};

// Begun by the game itself: repeated until they succeed, and seen by nobody.
const std::set<std::string> kByItself = {"Users::RegisterAccount",
                                         "Users::GetPlayers",
                                         "Login::Post",
                                         "StatesVisit::Put",
                                         "StatesTap::Put",
                                         "StatesRemote::Put",
                                         "BgVisit::PutBgVisit",
                                         "MyBlockPercents::Put",
                                         "MySpeeds::Post",
                                         "MyInventory::DropNewPost",
                                         "MyPresentBoxes::DropNewPost",
                                         "MyInventory::SellPost",
                                         "MyInventory::ExpandPost",
                                         "DebugAddFreeWalkStone::Post",
                                         "DebugAddItem::Post",
                                         "DebugAddRankExp::Post"};

// Begun by screens, and not played through here.
const std::set<std::string> kNotPlayed = {"MyUnlockStatusesReceive::Post",
                                          "MyUnlockStatusesReceiveAll::Post",
                                          "StatesRangePaint::Put",
                                          "StatesRandom::Put",
                                          "MyPresentBoxes::ReceivePost",
                                          "MyMessageBoxes::ReceivePost",
                                          "MyMessageBoxes::ReceiveAllPost",
                                          "MyMessageBoxes::ReadPost",
                                          "MyInventory::UsePost",
                                          "MyNotes::Put",
                                          "MyNotes::Delete",
                                          "MyNotes::PostImage",
                                          "MyPlayer::PostRecoveryCode",
                                          "MyPlayer::Put",
                                          "MyPlayers::Post",
                                          "MyPlayerAppeals::Put",
                                          "MyPlayerPredecessorMigrate::Post",
                                          "MyWalkStonesShop::Post",
                                          "MySpotsCheckin::Put"};

// Who adds a write to a service decides here how it ends without an answer.
TEST(Writes, HaveAllTheirLineHere) {
  std::set<std::string> known = kByItself, declared;
  known.insert(kNotPlayed.begin(), kNotPlayed.end());
  for (const Write& write : kPlayed) known.insert(write.service);
  const std::regex operation(R"(^\w[^;]*?(\w+::\w+)\()"), sends(R"((Post|Put|Delete)(Json|Form)\()");
  for (const auto& file : std::filesystem::directory_iterator("src/network/services")) {
    std::istringstream lines(engine::ReadFile(file.path()).value());
    std::string name;
    for (std::string line; file.path().extension() == ".cpp" && std::getline(lines, line);) {
      if (std::smatch found; std::regex_search(line, found, operation)) name = found[1];
      if (std::regex_search(line, sends)) declared.insert(name);
    }
  }
  EXPECT_EQ(known, declared);
}

enum class Trouble { Late, Lost, Refused };

struct LateAnswers : Play, testing::WithParamInterface<std::tuple<Write, Trouble>> {};

TEST_P(LateAnswers, CostOnceAndLeaveNothingBehind) {
  const auto& [write, trouble] = GetParam();
  const std::string path = write.path;
  const auto notes = game.state->work.notes().remainCount();
  std::int64_t spent = 0;
  game.state->work.onWalkStonesSpent.Add([&](const std::string&, std::int64_t stones) { spent += stones; });
  const auto isQuiet = [] {
    const auto& connections = *framework::ConnectionManager::instance();
    return !connections.HasRetries() && !connections.IsAsking();
  };
  write.way.open(*this);
  server.Misbehave(trouble == Trouble::Late
                       ? Fault{.kind = Fault::LateAnswer, .path = path, .delay = std::chrono::seconds(2)}
                   : trouble == Trouble::Lost ? Fault{.kind = Fault::LoseAnswer, .path = path}
                                              : Fault{.path = path, .status = 400, .code = 1000});
  write.way.begin(*this);
  game.RunUntil([] { return ui::Waiting::isAny(); });
  // A late answer is on its way; a no comes to nobody.
  for (int frame = 0; frame < 5 && trouble != Trouble::Refused; ++frame) game.engine.Step(game.kFrame);
  ui::Waiting::LeaveAll();
  write.way.open(*this);
  game.RunUntil(isQuiet);
  // Whoever still has it open goes on, but nobody writes the same into an empty form.
  const auto forms = game.InWindows<screens::NoteInputWindow>();
  if (!forms.empty() && forms[0]->m_InputTitle->text().empty()) {
    forms[0]->OnClickNo();
  } else if (!game.InWindows<ui::Dialog>().empty() && !game.InWindows<engine::Button>().empty()) {
    write.way.begin(*this);
  }
  game.RunUntil([&] { return !ui::Waiting::isAny() && isQuiet(); });
  RunUntilMap();
  game.RunUntil(isQuiet);

  const auto& state = game.state->work;
  const int price = write.price != nullptr ? state.constants().*write.price : 0;
  EXPECT_EQ(spent, price);
  ChangeOnServer([&](server::Call& call) {
    EXPECT_EQ(state.wallet().walkStone(), call.player().free_stones + call.player().paid_stones);
    EXPECT_EQ(state.notes().remainCount(), call.player().notes_left);
    const bool isNote = write.price == nullptr;
    EXPECT_EQ(call.All("note").size(), isNote ? 1u : 0u);
    EXPECT_EQ(call.player().notes_left, isNote ? notes - 1 : state.notes().remainCount());
  });
}

INSTANTIATE_TEST_SUITE_P(All, LateAnswers,
                         testing::Combine(testing::ValuesIn(kPlayed),
                                          testing::Values(Trouble::Late, Trouble::Lost, Trouble::Refused)));

}  // namespace
}  // namespace wiring
