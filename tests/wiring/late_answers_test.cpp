// Tests everything that the player can change, when the reply is late, lost or a refusal, and the player
// hasn't waited for it. In the end, the server must have the latest version, and everything must be paid
// exactly once.
#include <regex>
#include <set>

#include "engine/canvas/input_field.h"
#include "engine/files/files.h"
#include "engine/render/picture.h"
#include "network/services/debug.h"
#include "network/services/players.h"
#include "save/account.h"
#include "screens/destinations/achievement.h"
#include "screens/destinations/inbox.h"
#include "screens/destinations/player.h"
#include "screens/destinations/spot_detail.h"
#include "screens/home/view/home_view.h"
#include "screens/inbox/letter_row.h"
#include "screens/notes/note_changes.h"
#include "screens/notes/note_editor.h"
#include "screens/notes/refused_words_window.h"
#include "screens/option_setting/account_actions.h"
#include "screens/progress/progress_row.h"
#include "screens/status/appeal_edit_window.h"
#include "screens/status/player_status_screen.h"
#include "server/bag.h"
#include "server/post.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/bag.h"
#include "state/game/session/profile.h"
#include "state/game/session/walking_points.h"
#include "tests/wiring/customer.h"
#include "tests/wiring/items.h"
#include "tests/wiring/on_the_map.h"
#include "tests/wiring/own.h"
#include "tests/wiring/take_over.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/items/item_count_change_window.h"
#include "ui/items/item_use.h"
#include "ui/pickers/picture_window.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

using Destination = app::SequenceManager::Destination;
using screens::HomeView;
using server::Fault;

struct Play : OnTheMap {
  // Gives the player enough stones and items for all changes, and something to receive.
  Play() {
    ChangeOnServer([](server::Call& call) {
      call.player().free_stones = kStones;
      call.player().last_wow = call.now;  // Wow was just used, so that the next one has a price
      // One painted block completes a goal, even before the first step. Another one is on another tab.
      call.player().counters[server::Counter::BlockPaintCount] += 1;
      call.player().counters[server::Counter::LoginCount] = 3;
      for (const server::RecordKind kind : {server::kinds::kMessage, server::kinds::kPresent})
        for (const auto& letter : call.All(kind)) call.Remove(kind, letter["id"].get<std::string>());
      GiveItem(call, kPaint, 5);  // items that boxes on the way never contain
      GiveItem(call, kCloth, 5);
      call.Put(server::kinds::kAchievement, "5", call.now);  // a completed goal that brings a badge
      SendPresent(call, {"a", "a"}, {.item = kPaint, .count = 1}, 7);
      SendMessage(call, {kTitle, kTitle}, {"text", "text"}, {.notes = 2});
    });
    AskForAll();
  }
  void AskForAll() {
    int read = 0;
    game.state->work.GetWalkStone([&] { ++read; });  // this request also updates the bag
    game.state->work.GetPlayer([&] { ++read; });
    std::make_shared<network::services::MyPlayer>()->GetRecoveryCode([&](const auto& reply) {
      game.state->work.profile().recoveryCode = reply.code;
      ++read;
    });
    game.RunUntil([&] { return read == 3; });
  }
  static HomeView& Home() { return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<HomeView>(); }
  // Taps until a window of this kind is open. Other windows over the map are closed first.
  template <class Window>
  Window* TryToOpen(const std::function<void()>& tap) {
    const auto found = game.InWindows<Window>();
    if (found.empty()) {
      if (game.InWindows<ui::Dialog>().empty()) {
        tap();
      } else {
        game.Press();
      }
    }
    const bool isReady =
        !found.empty() && !ui::BackKey::instance()->isLocked() && game.TakesHits(found.back()->object());
    return isReady ? found.back() : nullptr;
  }
  template <class Window>
  Window& Open(const std::function<void()>& tap) {
    Window* open = nullptr;
    game.RunUntil([&] { return (open = TryToOpen<Window>(tap)) != nullptr; });
    return *open;
  }
  // Opens a screen, again if the player is already there.
  void Visit(const Destination& to) {
    ReturnToMap();
    game.flow().RequestChange(to, true, false);
    game.RunUntil([&] {
      if (game.CanPress()) game.Press();
      return game.IsOpen(to.name) && game.InWindows<ui::Dialog>().empty() &&
             !ui::BackKey::instance()->isLocked() && TakesTouches();
    });
  }
  void ReturnToMap() {
    game.RunUntil([&] {
      const std::string& screen = game.flow().sequenceName();
      if (game.IsOpen("Home")) return true;
      if (!game.InWindows<ui::Dialog>().empty() || screen == "GachaBoxOpening") {
        game.Press();
      } else if (game.IsOpen(screen) && screen != "Home" && !ui::BackKey::instance()->isLocked()) {
        ui::BackKey::instance()->PressBackKey();
      }
      return false;
    });
    RunUntilMap();
  }

  Own InGame() const {
    const state::GameWork& work = game.state->work;
    const auto count = [&](int item) {
      const auto* held = work.bag().Find(item);
      return held != nullptr ? held->bagCount : 0;
    };
    Own own = OwnInGame(work);
    own.insert({{"paints", count(kPaint)},
                {"renamed", work.playerWork()->name() == kTitle},
                {"code", std::hash<std::string>()(work.profile().recoveryCode)}});
    return own;
  }
  Own OnServer() {
    Own own;
    ChangeOnServer([&](server::Call& call) {
      const auto codes = call.All(server::kinds::kRecovery);
      const auto titleOf = [](const server::json& note) { return note["title"].get<std::string>(); };
      const auto hasPicture = [](const server::json& note) { return note["imageId"] != ""; };
      const auto isRead = [](const server::json& letter) { return !letter["readAt"].is_null(); };
      own = OwnOnServer(call);
      own.insert(
          {{"paints", CountInBag(call, kPaint)},
           {"renamed", call.player().name == kTitle},
           {"code", std::hash<std::string>()(codes.empty() ? "" : codes[0]["code"].get<std::string>())},
           {"notes", call.All(server::kinds::kNote).size()},
           {"changed notes", std::ranges::count(call.All(server::kinds::kNote), kTitle, titleOf)},
           {"pictures", std::ranges::count_if(call.All(server::kinds::kNote), hasPicture)},
           {"read letters", std::ranges::count_if(call.All(server::kinds::kMessage), isRead)},
           {"goals", call.All(server::kinds::kAchievement).size()},
           {"places visited", call.player().counters[server::Counter::CheckInSpotCount]}});
    });
    return own;
  }

  // Gives the player some walk stones while a reply is missing.
  void Earn() {
    bool isThere = false;
    std::make_shared<network::services::Debug::DebugAddFreeWalkStone>()->Post({"", 20},
                                                                              [&](auto&) { isThere = true; });
    game.RunUntil([&] { return isThere; });
    AskForAll();
  }

  bool IsQuiet() const {
    const auto& connections = *framework::ConnectionManager::instance();
    return !connections.HasRetries() && !connections.IsAsking() && !game.state->work.outdated().soon &&
           !ui::BackKey::instance()->isLocked();
  }
  // Checks that the server has what it had before, plus what the change brings, and that the game knows it.
  void ExpectOnServer(Own expected, const Own& brings) {
    Own there = OnServer();
    const auto isKnown = [&](const auto& own) { return own.second == there[own.first]; };
    // The gains of the latest blocks come with the next replies.
    for (int second = 0; second < 30 && !std::ranges::all_of(InGame(), isKnown);
         ++second, there = OnServer()) {
      for (int frame = 0; frame < 30; ++frame) game.engine.Step(game.kFrame);
      game.RunUntil([this] { return IsQuiet(); });
    }
    for (const auto& [what, count] : InGame()) EXPECT_EQ(count, there[what]) << what;
    for (const auto& [what, count] : brings) expected[what] += count;
    for (const char* any : {"stones", "code"}) {  // not compared, as blocks and ranks also bring stones
      expected.erase(any);
      there.erase(any);
    }
    EXPECT_EQ(there, expected);
  }

  screens::NoteWorkRef note;  // the old note that the test changes
  std::string spot;
  std::string words = kTitle;  // text that the player writes
  static constexpr int kStones = 1000;
  static constexpr char kTitle[] = "letter";
};

template <class Window>
bool HasWindow(Play& play) {
  return !play.game.InWindows<Window>().empty();
}
bool IsOver(Play&) { return false; }

using Step = std::function<void(Play&)>;
// How the player makes a change: `open` leads to the offer, and `begin` accepts it.
struct Way {
  Step open, begin;
  std::function<bool(Play&)> isOffered;
};

// Opens a window, and begins the change with one of its buttons.
template <class Window>
Way In(Step tap, void (Window::*press)()) {
  const auto open = [=](Play& play) -> Window& { return play.Open<Window>([&] { tap(play); }); };
  return {open, [=](Play& play) { (open(play).*press)(); }, HasWindow<Window>};
}
// Opens an offer on the map, which is missing as long as the player has what it sells.
Way Offer(std::function<void()> HomeView::Events::* event, bool (*isThere)(Play&) = IsOver) {
  const Step tap = [=](Play& play) { play.Home().Raise(event); };
  Way way = In(tap, &ui::UseWalkStoneDialog::OnClickUse);
  way.open = [=](Play& play) {
    play.game.RunUntil([&] {
      return isThere(play) || play.TryToOpen<ui::UseWalkStoneDialog>([&] { tap(play); }) != nullptr;
    });
  };
  return way;
}
bool HasPaintedAllAround(Play& play) {
  return play.game.Words().starts_with("ここには、塗るところが残っていません");
}
bool HasWideCircle(Play& play) { return play.Home().m_CircleExpansion->isRunning(); }

Step To(const Destination& screen) {
  return [=](Play& play) { play.Visit(screen); };
}
// Presses a button of a screen. After the change, the button is disabled or gone.
Way On(const Destination& screen, engine::Button* (*find)(Play&), const Step& open = nullptr) {
  const auto isOffered = [=](Play& play) {
    const auto* button = play.game.IsOpen(screen.name) ? find(play) : nullptr;
    return button != nullptr && button->isUsable();
  };
  const auto press = [=](Play& play) {
    play.game.RunUntil([&] { return isOffered(play); });
    find(play)->Click();
  };
  return {open ? open : To(screen), press, isOffered};
}

// Buys something in the shop for walk stones.
Way InShop(const char* offer, std::size_t room) {
  return {[=](Play& play) {
            To(screens::ConvenientFunction())(play);
            Customer::Layer().GetAllInChildren<engine::Toggle>().at(room)->Set(true);
            play.game.engine.Step(play.game.kFrame);
            play.Open<ui::UseWalkStoneDialog>([&] { Customer::Offer(offer).Click(); });
          },
          [](Play& play) { play.game.InWindows<ui::UseWalkStoneDialog>().back()->OnClickUse(); },
          HasWindow<ui::UseWalkStoneDialog>};
}

screens::LetterRow* Letter() {
  for (auto* row : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<screens::LetterRow>()) {
    if (row->m_Content->activeSelf() && row->m_TextTitle->text() == Play::kTitle) return row;
  }
  return nullptr;
}
engine::Button* TakeLetter(Play&) { return Letter() != nullptr ? Letter()->m_ButtonTake.get() : nullptr; }
engine::Button* ReadLetter(Play&) {
  return Letter() != nullptr && Letter()->m_NewMark->activeSelf() ? Letter()->m_ButtonRead.get() : nullptr;
}
engine::Button* TakeAllLetters(Play& play) {
  auto* one = TakeLetter(play);
  return one != nullptr && one->isUsable() ? &play.ButtonOfScreen("ButtonTakeAll") : nullptr;
}
engine::Button* TakePresent(Play&) {
  auto* row = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::LetterRow>();
  return row != nullptr && row->m_Content->activeSelf() ? row->m_ButtonTake.get() : nullptr;
}
engine::Button* TakeReward(Play&) {
  auto* row = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::ProgressRow>();
  return row != nullptr && !row->m_CompleteMark->activeSelf() ? row->m_ButtonGet.get() : nullptr;
}
engine::Button* TakeAllRewards(Play& play) { return &play.ButtonOfScreen("Button"); }

// Agrees to the question that opens.
void Agree(Play& play) {
  std::vector<ui::MessageBox*> questions;
  play.game.RunUntil([&] {
    questions = play.game.InWindows<ui::MessageBox>();
    return !questions.empty() && !ui::BackKey::instance()->isLocked();
  });
  questions.back()->OnClickYes();
}

// Opens the form of a new note. Its place stays where the player has put the mark.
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
void SaveNewNote(Play& play) {
  auto& form = OpenNote(play);
  form.m_InputTitle->Set(play.words);
  form.OnClickYes();
  Agree(play);
}

// Saves a new note with a picture, which is sent first.
void SaveNewNoteWithPicture(Play& play) {
  auto& form = OpenNote(play);
  if (!form.m_NoteImage->imageSet()) {
    const auto bytes = engine::EncodePng(engine::Texture(4, 4));
    engine::WriteFile(play.folder / "cat.png", {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    form.OnClickImage();
    play.Open<ui::PictureWindow>([] {}).OnClickPicture(play.folder / "cat.png");
    play.game.RunUntil([&] { return form.m_NoteImage->imageSet(); });
  }
  SaveNewNote(play);
}

// Closes the form of a new note, which must be empty. Returns false, as nobody would write the same note
// again.
bool IsNoteOpen(Play& play) {
  for (auto* form : play.game.InWindows<screens::NoteInputWindow>()) {
    EXPECT_EQ(form->m_InputTitle->text(), "");
    form->OnClickNo();
  }
  return false;
}

// Creates a note that the test changes later.
void MakeOldNote(Play& play) {
  if (play.note != nullptr) return;
  const auto& at = play.game.map->centre->centerLocation();
  network::records::Notes::NoteCreate old;
  old.location = {at.latitude, at.longitude};
  std::make_shared<network::services::MyNotes>()->Post(
      old,
      [&](const auto& made) {
        play.game.state->work.notes().Reflect(made.player->noteRemain, made.recentNotes);
        play.note = screens::PutNoteOnMap(*play.game.map, *made.note);
      },
      nullptr, "");
  play.game.RunUntil([&] { return play.note != nullptr; });
}
screens::NoteEditWindow& OpenOldNote(Play& play) {
  MakeOldNote(play);
  return play.Open<screens::NoteEditWindow>([&] {
    screens::EditNote(*play.game.map, play.game.state->work, *play.note, nullptr,
                      {.onSaved = [](const auto&) {}, .onDeleted = [] {}});
  });
}
void ChangeNote(Play& play) {
  auto& form = OpenOldNote(play);
  form.m_InputTitle->Set(play.words);
  form.OnClickSave();
}
void DeleteNote(Play& play) {
  OpenOldNote(play).OnClickDelete();
  Agree(play);
}

void OpenSpot(Play& play) {
  if (play.spot.empty())
    play.spot = play.FindSpot([](const field::SpotWork& spot) { return spot.checkinCode.empty(); });
  play.Visit(screens::SpotDetail{.spot = play.spot});
  play.StandAt(play.spot);
}
engine::Button* Checkin(Play& play) {
  return play.HasButton("ButtonCheckin") ? &play.ButtonOfScreen("ButtonCheckin") : nullptr;
}

void Rename(Play& play) {
  auto& field = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::StatusPage>()->m_InputFieldName;
  field.Focus();
  field.Set(play.words);
  field.EndEdit(false);
}

void ChooseBadge(Play& play) {
  ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::StatusPage>()->m_ButtonAppeal->Click();
  auto& window = play.Open<screens::AppealEditWindow>([] {});
  window.OnClickIcon(0);
  window.OnClickDecide();
}
bool HasNoBadge(Play& play) { return play.game.state->work.profile().chosenAppeals().empty(); }  // as shown

bool IsOldName(Play& play) { return play.InGame()["renamed"] == 0; }

void MakeCode(Play& play) {
  ui::UIRoot::FindRoot("Root Main")
      ->GetAllInChildren<screens::AccountActions>(true)
      .at(0)
      ->OnClickNewRecoveryCode();
  Agree(play);
}

void BuyStones(Play& play) {
  const Customer customer(play.game);
  customer.Offer("80個").Click();
  customer.Pay();
}

bool HasNoStones(Play& play) { return play.InGame()["paid stones"] == 0; }

struct Write {
  const char* name;
  const char* service;  // operation of network/services that sends the change
  const char* path;     // path of the request
  Way way;
  const char* product = nullptr;  // set if the change costs walk stones
  Own brings{};
};
void PrintTo(const Write& write, std::ostream* out) { *out << write.name; }

const Write kPlayed[] = {
    {"WiderCircle", "MyBillingItemsShop::Post", "/billingItemsShop",
     Offer(&HomeView::Events::onClickCircleExpansion, HasWideCircle), "circle_expansion"},
    {"WalkingPoints", "MyBillingItemsShop::Post", "/billingItemsShop",
     Offer(&HomeView::Events::onClickWalkingPointCharge), "qmp_charge"},
    {"MoreNotes",
     "MyBillingItemsShop::Post",
     "/billingItemsShop",
     Offer(&HomeView::Events::onClickNoteMenuBuy),
     "10_notes",
     {{"notes left", 10}}},
    {"Things",
     "MyBillingItemsShop::Post",
     "/billingItemsShop",
     InShop("おでかけセット", 1),
     "walking_kit",
     {{"paints", 1}}},
    {"RandomBlock", "StatesRandom::Put", "/states/random", InShop("どこかのブロック", 0), "random_state_all"},
    {"AllAround", "StatesRangePaint::Put", "/states/happy",
     Offer(&HomeView::Events::onClickRangePaint, HasPaintedAllAround), "wow"},
    {"Item",
     "MyInventory::UsePost",
     "/use",
     In([](Play& play) { ui::OfferItem(*play.game.state, kPaint); }, &ui::ItemCountChangeWindow::OnClickYes),
     nullptr,
     {{"paints", -1}}},
    {"LargerBox",
     "MyInventory::UsePost",
     "/use",
     In([](Play&) { ui::ItemBoxExpansionDialog::Open({}); }, &ui::ItemBoxExpansionDialog::OnClickUseItem),
     nullptr,
     {{"places", 10}}},
    {"Present",
     "MyPresentBoxes::ReceivePost",
     "/receive2",
     On(screens::PresentBox(), TakePresent),
     nullptr,
     {{"paints", 1}}},
    {"Letter",
     "MyMessageBoxes::ReceivePost",
     "/receive",
     On(screens::MyMessageBox(), TakeLetter),
     nullptr,
     {{"notes left", 2}, {"read letters", 1}}},
    {"AllLetters",
     "MyMessageBoxes::ReceiveAllPost",
     "/receiveAll",
     On(screens::MyMessageBox(), TakeAllLetters),
     nullptr,
     {{"notes left", 2}, {"read letters", 1}}},
    {"Reward",
     "MyUnlockStatusesReceive::Post",
     "/receive",
     On(screens::Achievement(), TakeReward),
     nullptr,
     {{"goals", 1}}},
    {"AllRewards",
     "MyUnlockStatusesReceiveAll::Post",
     "/receiveAll",
     On(screens::Achievement(), TakeAllRewards),
     nullptr,
     {{"goals", 2}}},
    {"Note",
     "MyNotes::Post",
     "/my/notes",
     {OpenNote, SaveNewNote, IsNoteOpen},
     nullptr,
     {{"notes", 1}, {"notes left", -1}, {"changed notes", 1}}},
    {"NoteWithPicture",
     "MyNotes::PostImage",
     "/my/notes/images",
     {OpenNote, SaveNewNoteWithPicture, IsNoteOpen},
     nullptr,
     {{"notes", 1}, {"notes left", -1}, {"changed notes", 1}, {"pictures", 1}}},
    {"ChangedNote",
     "MyNotes::Put",
     "/my/notes/",
     {OpenOldNote, ChangeNote, HasWindow<screens::NoteEditWindow>},
     nullptr,
     {{"changed notes", 1}}},
    {"DeletedNote",
     "MyNotes::Delete",
     "/my/notes/",
     {OpenOldNote, DeleteNote, HasWindow<screens::NoteEditWindow>},
     nullptr,
     {{"notes", -1}}},
    {"ReadLetter",
     "MyMessageBoxes::ReadPost",
     "/read",
     On(screens::MyMessageBox(), ReadLetter),
     nullptr,
     {{"read letters", 1}}},
    {"Checkin",
     "MySpotsCheckin::Put",
     "/checkin",
     On(screens::SpotDetail(), Checkin, OpenSpot),
     nullptr,
     {{"places visited", 1}}},
    {"Name",
     "MyPlayer::Put",
     "/my/player",
     {To(screens::PlayerStatus()), Rename, IsOldName},
     nullptr,
     {{"renamed", 1}}},
    {"Badges",
     "MyPlayerAppeals::Put",
     "/my/player/appeals",
     {To(screens::PlayerStatus()), ChooseBadge, HasNoBadge},
     nullptr,
     {{"badges", 1}}},
    {"Code", "MyPlayer::PostRecoveryCode", "/my/player/", {To(screens::OptionSetting()), MakeCode, IsOver}},
    {"Stones",
     "MyWalkStonesShop::Post",
     "/my/walkStonesShop",
     {To(screens::WalkStoneShop()), BuyStones, HasNoStones},
     nullptr,
     {{"paid stones", 80}}},
};

// Requests that the game sends by itself. They are repeated until they succeed, and the player doesn't see
// them.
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

// Requests after which the game restarts. They are tested in player_changes_test.cpp.
const std::set<std::string> kChangePlayer = {"MyPlayers::Post", "MyPlayerPredecessorMigrate::Post"};

// Each request that changes something must be in one of the lists of this file.
TEST(Writes, HaveAllTheirLineHere) {
  std::set<std::string> known = kByItself, declared;
  known.insert(kChangePlayer.begin(), kChangePlayer.end());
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

enum class Fate { Late, Lost, Refused };  // what happens to the reply

struct LateAnswers : Play, testing::WithParamInterface<std::tuple<Write, Fate>> {};

TEST_P(LateAnswers, CostOnceAndLeaveNothingBehind) {
  const auto& [write, fate] = GetParam();
  const std::string path = write.path;
  std::int64_t spent = 0;
  game.state->work.onWalkStonesSpent.Add([&](const std::string&, std::int64_t stones) { spent += stones; });
  std::string news;
  const auto listener =
      ui::Waiting::onNews.Add([&](const std::string& textId, const auto&) { news = textId; });
  const std::shared_ptr<void> listens(nullptr, [=](void*) { ui::Waiting::onNews.Remove(listener); });
  const auto isQuiet = [this] { return IsQuiet(); };
  write.way.open(*this);
  const Own before = OnServer();
  constexpr Fault::Kind kKinds[] = {Fault::LateAnswer, Fault::LoseAnswer, Fault::Error};
  server.Misbehave({.kind = kKinds[static_cast<int>(fate)],
                    .path = path,
                    .status = 400,
                    .code = 1000,
                    .delay = std::chrono::milliseconds(700),
                    .sparesReading = true});
  write.way.begin(*this);
  game.RunUntil([] { return ui::Waiting::isAny(); });
  // A late reply is already on its way when the player leaves, but a refusal comes only afterwards.
  for (int frame = 0; frame < 5 && fate != Fate::Refused; ++frame) game.engine.Step(game.kFrame);
  ui::Waiting::LeaveAll();
  if (fate == Fate::Lost) Earn();
  write.way.open(*this);
  const bool isTold = !news.empty();  // whether the notice came before the player opened the offer again
  // Waits for the request's next attempt, as the player may have opened the offer before it.
  if (fate != Fate::Lost) game.RunUntil(isQuiet);
  const bool isRefused = news.ends_with("_REFUSED");
  if (isRefused && !write.way.isOffered(*this)) write.way.open(*this);  // the notice has closed the window
  const bool isDone = isTold && !isRefused, isOffered = write.way.isOffered(*this);
  if (isOffered && isDone) ui::BackKey::instance()->PressBackKey();
  if (isOffered && !isDone) write.way.begin(*this);
  game.RunUntil([&] { return !ui::Waiting::isAny() && isQuiet(); });
  ReturnToMap();
  game.RunUntil(isQuiet);

  const auto& tables = game.state->tables;
  EXPECT_EQ(spent, write.product != nullptr ? tables.GetOpItemShopList(write.product)->purchasePrice : 0);
  Own brings = write.brings;
  // If the server refuses the picture, the note is saved without it.
  if (fate == Fate::Refused && std::string(write.service) == "MyNotes::PostImage") brings.erase("pictures");
  // If the server refuses the note, nothing is saved, but the player can copy the text.
  if (fate == Fate::Refused && std::string(write.service) == "MyNotes::Post") brings.clear();
  ExpectOnServer(before, brings);
}

std::string NameOfFate(const testing::TestParamInfo<LateAnswers::ParamType>& test) {
  constexpr const char* kFates[] = {"Late", "Lost", "Refused"};
  const auto& [write, fate] = test.param;
  return std::string(write.name) + kFates[static_cast<int>(fate)];
}

// Returns each change with each of the values. The sanitizers slow games down several times: there, every
// second change gets one of the values, beginning with number `first`.
template <class Value>
std::vector<std::tuple<Write, Value>> EachWith(const std::vector<Value>& values,
                                               [[maybe_unused]] std::size_t first) {
  std::vector<std::tuple<Write, Value>> pairs;
#ifdef WALKMAP_SANITIZED
  for (std::size_t i = first; i < std::size(kPlayed); i += 2)
    pairs.emplace_back(kPlayed[i], values[pairs.size() % values.size()]);
#else
  for (const Write& write : kPlayed) {
    for (const Value& value : values) pairs.emplace_back(write, value);
  }
#endif
  return pairs;
}

INSTANTIATE_TEST_SUITE_P(All, LateAnswers,
                         testing::ValuesIn(EachWith<Fate>({Fate::Late, Fate::Lost, Fate::Refused}, 0)),
                         NameOfFate);

// These requests aren't kept on the disk. After a restart, the game still offers what they were about.
const std::set<std::string> kAskedForAgain = {
    "MyPresentBoxes::ReceivePost",     "MyMessageBoxes::ReceivePost",   "MyMessageBoxes::ReceiveAllPost",
    "MyMessageBoxes::ReadPost",        "MyUnlockStatusesReceive::Post", "MyPlayer::PostRecoveryCode",
    "MyUnlockStatusesReceiveAll::Post"};

enum class Turn { AnotherWord, Maintenance, MaintenanceLater, Restart };

struct LastWords : Play, testing::WithParamInterface<std::tuple<Write, Turn>> {
  int Applied(const std::string& path) {
    int count = 0;
    ChangeOnServer([&](server::Call& call) {
      auto row = call.store.Query("SELECT count(*) FROM answers WHERE request LIKE ?", "%" + path + " %");
      count = row.Next() ? static_cast<int>(row.Number(0)) : 0;
    });
    return count;
  }
};

TEST_P(LastWords, Stand) {
  const auto& [write, turn] = GetParam();
  write.way.open(*this);
  const Own before = OnServer();
  const Fault lost{.kind = Fault::LoseAnswer, .path = write.path, .sparesReading = true},
      maintenance{.path = write.path, .status = 503, .code = 1800, .sparesReading = true};
  server.Misbehave(turn == Turn::Maintenance ? maintenance : lost);
  if (turn == Turn::MaintenanceLater) server.Misbehave(maintenance);
  if (turn == Turn::AnotherWord) words = "earlier";
  write.way.begin(*this);
  if (turn == Turn::AnotherWord || turn == Turn::Restart) {
    game.RunUntil([] { return ui::Waiting::isAny(); });
    for (int frame = 0; frame < 5; ++frame) game.engine.Step(game.kFrame);
  }
  Own brings = write.brings;
  if (turn == Turn::AnotherWord) {
    ui::Waiting::LeaveAll();
    words = kTitle;
    write.way.open(*this);
    const std::string service = write.service;
    const bool isWritten = service.starts_with("MyNotes::P") || service.starts_with("MyPlayer");
    const bool isOffered = write.way.isOffered(*this);
    if (isWritten && isOffered) write.way.begin(*this);
    if (!isWritten && isOffered) ui::BackKey::instance()->PressBackKey();  // closes the offer unused
    if (isWritten && !isOffered) brings.erase("changed notes");  // the note already has the new text
  } else if (turn == Turn::Restart) {
    Restart();
  } else {
    game.RunUntil([&] { return game.Press(), game.flow().sequenceName() == "Loading"; });
    RunUntilMap();
  }
  game.RunUntil([this] { return !ui::Waiting::isAny() && IsQuiet(); });
  if (turn != Turn::AnotherWord && kAskedForAgain.contains(write.service)) {
    note = nullptr;
    write.way.open(*this);
    if (write.way.isOffered(*this)) write.way.begin(*this);
    game.RunUntil([this] { return !ui::Waiting::isAny() && IsQuiet(); });
  }
  ReturnToMap();
  game.RunUntil([this] { return IsQuiet(); });
  AskForAll();
  if (write.product != nullptr) {
    EXPECT_EQ(Applied(write.path), 1) << "paid once";
  }
  ExpectOnServer(before, brings);
}

std::string NameOfTurn(const testing::TestParamInfo<LastWords::ParamType>& test) {
  constexpr const char* kTurns[] = {"AnotherWord", "Maintenance", "MaintenanceLater", "Restart"};
  const auto& [write, turn] = test.param;
  return std::string(write.name) + kTurns[static_cast<int>(turn)];
}
INSTANTIATE_TEST_SUITE_P(All, LastWords,
                         testing::ValuesIn(EachWith<Turn>({Turn::AnotherWord, Turn::Maintenance,
                                                           Turn::MaintenanceLater, Turn::Restart},
                                                          1)),
                         NameOfTurn);

// ---- Texts that are changed twice: players continue with their own text, not with that of the server.

struct Words {
  const char* name;
  Step first, second;
  std::function<std::string(server::Call&)> stands;
  const char* expected;
};
void PrintTo(const Words& words, std::ostream* out) { *out << words.name; }

server::json NoteOnServer(server::Call& call) { return call.All(server::kinds::kNote).at(0); }

Step WriteNote(std::function<void(screens::NoteEditWindow&)> write) {
  return [=](Play& play) {
    auto& form = OpenOldNote(play);
    write(form);
    form.OnClickSave();
  };
}
void ChoosePicture(Play& play) {
  auto& form = OpenOldNote(play);
  const auto bytes = engine::EncodePng(engine::Texture(4, 4));
  engine::WriteFile(play.folder / "cat.png", {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  form.OnClickImage();
  play.Open<ui::PictureWindow>([] {}).OnClickPicture(play.folder / "cat.png");
  play.game.RunUntil([&] { return form.m_NoteImage->m_RawImageIcon->enabled(); });
  form.OnClickSave();
}
Step ChooseOneMoreBadge(int icon) {
  return [=](Play& play) {
    play.Visit(screens::PlayerStatus());
    ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::StatusPage>()->m_ButtonAppeal->Click();
    auto& window = play.Open<screens::AppealEditWindow>([] {});
    window.OnClickIcon(icon);
    window.OnClickDecide();
  };
}
constexpr int kPrize = 500006005;
void WearPrize(Play& play) {
  play.ReturnToMap();
  play.game.state->work.announces().Enqueue(state::StampRallyCompleteAnnounce{"rally", kPrize});
  auto& offer = play.Open<ui::NewCostumeDialog>([] {});
  offer.OnClickYes();
}

const Words kWords[] = {
    {"NoteTextThenTitle", WriteNote([](auto& form) { form.m_InputMessage->Set("text"); }),
     WriteNote([](auto& form) { form.m_InputTitle->Set("title"); }),
     [](server::Call& call) {
       const auto note = NoteOnServer(call);
       return note["title"].get<std::string>() + " " + note["description"].get<std::string>();
     },
     "title text"},
    {"NotePictureThenTitle", ChoosePicture, WriteNote([](auto& form) {
       EXPECT_TRUE(form.m_NoteImage->imageSet());
       form.m_InputTitle->Set("title");
     }),
     [](server::Call& call) {
       const auto note = NoteOnServer(call);
       auto row = call.store.Query("SELECT count(*) FROM things WHERE kind = 'image' AND id = ?",
                                   note["imageId"].get<std::string>());
       return note["title"].get<std::string>() + (row.Next() && row.Number(0) == 1 ? " picture" : "");
     },
     "title picture"},
    {"Badges", ChooseOneMoreBadge(0), ChooseOneMoreBadge(1),
     [](server::Call& call) { return std::to_string(call.player().appeals.size()); }, "2"},
    {"NameThenPrize",
     [](Play& play) {
       play.Visit(screens::PlayerStatus());
       Rename(play);
     },
     WearPrize,
     [](server::Call& call) { return call.player().name + " " + std::to_string(call.player().skin); },
     "letter 12100050"},
};

enum class Outage { Lasts, LastsOverARestart, IsOver };

struct TwoSteps : Play, testing::WithParamInterface<std::tuple<Words, Outage>> {};

TEST_P(TwoSteps, BothStand) {
  const auto& [words, outage] = GetParam();
  ChangeOnServer([](server::Call& call) {
    call.Put(server::kinds::kAchievement, "6", call.now);
    GiveItem(call, kPrize, 1);
  });
  AskForAll();
  MakeOldNote(*this);
  const auto say = [this](const Step& step) {
    step(*this);
    game.RunUntil([] { return ui::Waiting::isAny(); });
    for (int frame = 0; frame < 5; ++frame) game.engine.Step(game.kFrame);
    ui::Waiting::LeaveAll();
  };
  server.Misbehave({.kind = Fault::Reset, .path = "/my/", .times = 1 << 30, .sparesReading = true});
  say(words.first);
  if (outage == Outage::IsOver) {
    server.Behave();
    game.RunUntil([this] { return IsQuiet(); });
  }
  if (outage == Outage::LastsOverARestart) Restart();
  say(words.second);
  server.Behave();
  game.RunUntil([this] { return IsQuiet(); });
  ReturnToMap();
  ChangeOnServer([&, &words = words](server::Call& call) { EXPECT_EQ(words.stands(call), words.expected); });
}

std::string NameOfOutage(const testing::TestParamInfo<TwoSteps::ParamType>& test) {
  constexpr const char* kOutages[] = {"OutageLasts", "OutageLastsOverARestart", "OutageIsOver"};
  const auto& [words, outage] = test.param;
  return std::string(words.name) + kOutages[static_cast<int>(outage)];
}
INSTANTIATE_TEST_SUITE_P(All, TwoSteps,
                         testing::Combine(testing::ValuesIn(kWords),
                                          testing::Values(Outage::Lasts, Outage::LastsOverARestart,
                                                          Outage::IsOver)),
                         NameOfOutage);

// ---- Two devices

// The player continues on another device, and returns to the first one, where texts were still waiting.
TEST(TwoDevices, TheOlderWordsGiveWayAndAreReturnedToThePlayer) {
  using network::services::MyNotes;
  using network::services::MyPlayer;
  engine::TempFolder folder;
  server::GameServer server{
      {.data = folder / "server.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  std::unique_ptr<WholeGame> game;
  std::string name, code, noteId;
  const auto ask = [&](auto send) {
    bool isThere = false;
    send([&] { isThere = true; });
    game->RunUntil([&] { return isThere; });
  };
  const auto start = [&](const char* device) {
    game.reset();
    game = std::make_unique<WholeGame>(server.address(), folder / device);
    if (!code.empty()) {
      RunUntilTitle(*game);
      EnterCode(*game, name, code);
      game->RunUntil([&] { return game->Press(), game->flow().sequenceName() != "Title"; });
    }
    game->RunUntilScreen("Home");
  };
  const auto getCode = [&] {
    ask([&](auto then) {
      std::make_shared<MyPlayer>()->GetRecoveryCode([&, then](const auto& reply) {
        code = reply.code;
        name = game->state->work.playerWork()->nameOnServer();
        then();
      });
    });
  };
  const auto change = [&](const std::string& title) {
    network::records::Notes::NoteEdit edit;
    edit._workId = noteId;
    edit.title = title;
    std::make_shared<MyNotes>()->Put(edit, nullptr);
  };
  const auto isSettled = [&] {
    const auto& connections = *framework::ConnectionManager::instance();
    return !connections.HasRetries() && !connections.IsAsking();
  };

  start("phone");
  game->RunUntilMap();
  network::records::Notes::NoteCreate note;
  const auto& place = game->map->centre->centerLocation();
  note.location = {place.latitude, place.longitude};
  ask([&](auto then) {
    std::make_shared<MyNotes>()->Post(note, [&, then](const auto& made) {
      noteId = made.note->id;
      then();
    });
  });
  getCode();
  server.Misbehave({.kind = Fault::Reset, .path = "/my/", .times = 1 << 30, .sparesReading = true});
  change("old");
  note.title = "new";
  std::make_shared<MyNotes>()->Post(note, nullptr);
  game->state->work.ChangePlayer("Ren", {}, nullptr, nullptr);
  for (int frame = 0; frame < 30; ++frame) game->engine.Step(game->kFrame);
  game.reset();
  server.Behave();

  start("tablet");
  change("newer");
  game->RunUntil(isSettled);
  getCode();

  start("phone");
  game->RunUntil([&] {
    if (!game->InWindows<screens::RefusedWordsWindow>().empty()) return true;
    game->Press();  // closes any other message
    return false;
  });
  EXPECT_THAT(game->Words(), testing::AllOf(testing::HasSubstr("old"), testing::HasSubstr("別のフォルダー")));
  game->RunUntilMap();
  game->RunUntil(isSettled);
  std::set<std::string> titles;
  ChangePlayer(folder / "server.db", game->save.account.playerId, [&](server::Call& call) {
    for (const auto& each : call.All(server::kinds::kNote)) titles.insert(each["title"].get<std::string>());
    EXPECT_EQ(call.player().name, "Ren") << "nobody has changed that since";
  });
  EXPECT_THAT(titles, testing::ElementsAre("new", "newer"));
}

}  // namespace
}  // namespace wiring
