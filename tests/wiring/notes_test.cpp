#include "engine/canvas/input_field.h"
#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/scene/closing.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/thing_names.h"
#include "field/loading/zoom_level_observer.h"
#include "network/request/outbox.h"
#include "network/services/players.h"
#include "save/account.h"
#include "screens/destinations/note_list.h"
#include "screens/home/home_camera.h"
#include "screens/home/home_notes.h"
#include "screens/home/view/note_menu.h"
#include "screens/notes/note_changes.h"
#include "screens/notes/note_editor.h"
#include "state/game/session/found_boxes.h"
#include "state/game/session/wallet.h"
#include "tests/support/log_guard.h"
#include "tests/wiring/on_the_map.h"
#include "tests/wiring/take_over.h"
#include "ui/dialogs/message_box.h"
#include "ui/lists/list_view.h"
#include "ui/pickers/picture_window.h"
#include "ui/roots/waiting.h"
#include "ui/widgets/hooks.h"

namespace wiring {
namespace {

using field::NoteObjectManager;
using screens::NoteInputWindow;
using screens::NoteRow;
using testing::HasSubstr;

struct Notes : OnTheMap {
  // Returns a note next to the player, where the map shows it.
  nlohmann::json NoteOf(const std::string& id, const std::string& title, int date) {
    const engine::GeoPoint& at = game.map->centre->centerLocation();
    const glm::ivec3 tile = tiles::TileAt(at, 14);
    return {{"id", id},
            {"title", title},
            {"mapTitle", title},
            {"description", ""},
            {"imageId", ""},
            {"userDate", date},
            {"created", date},
            {"updated", date},
            {"noteLocation",
             {{"location", {{"lat", at.latitude}, {"lng", at.longitude}}},
              {"viewName", "町"},
              {"tiles", {{{"z", 14}, {"x", tile.x}, {"y", tile.y}}}}}}};
  }
  screens::NoteRef PutOnMap(const std::string& id) {
    const engine::GeoPoint& at = game.map->centre->centerLocation();
    const glm::ivec3 tile = tiles::TileAt(at, 14);
    network::records::Note note;
    note.id = id;
    note.noteLocation = {{{at.latitude, at.longitude}}, "町", {{tile.z, tile.x, tile.y}}};
    return screens::PutNoteOnMap(*game.map, note);
  }
  void Write(int count, int date = 1'700'000'000) {
    ChangeOnServer([&](server::Call& call) {
      for (int i = 0; i < count; ++i) {
        const std::string id = std::to_string(date + i);
        call.Put(server::kinds::kNote, id, NoteOf(id, "note " + std::to_string(1000 - i), date + i));
      }
    });
  }
  void OpenList() {
    game.flow().RequestChange(screens::NoteList(), true, false);
    game.RunUntil([&] { return game.IsOpen("NoteList") && IsFree(); });
  }
  // Opens the form of a new note at the next place, or at that of an unfinished note.
  NoteInputWindow& WriteNew() {
    game.RunUntil([&] { return game.InWindows<NoteInputWindow>().empty(); });
    auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
    notes.OnClickNote();
    // A player sees the map from above before choosing a place on it.
    game.RunUntil([&] { return game.map->rig->turning().GetPivotAngle().x > 89; });
    notes.OnClickPut();
    if (game.InWindows<NoteInputWindow>().empty()) notes.OnClickPutDecide();
    game.RunUntil([&] { return !game.InWindows<NoteInputWindow>().empty() && IsFree(); });
    return *game.InWindows<NoteInputWindow>()[0];
  }
  // Prevents the outbox from saving anything on the disk.
  std::filesystem::path FillOutbox() {
    engine::FullFolders::tryEvery = std::chrono::milliseconds(0);
    const auto outbox = engine::Services::Current().folders.state / ("changes-" + game.save.account.playerId);
    std::filesystem::remove_all(outbox);
    engine::WriteFile(outbox, "in the way");
    return outbox;
  }
  static bool IsFree() { return !ui::BackKey::instance()->isLocked(); }
  static ui::ListView& List() { return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<ui::ListView>(); }
  static int Count() { return List().count(); }
  // Returns the titles of all visible notes, once their pages have loaded.
  std::vector<std::string> Titles() {
    std::vector<std::string> titles;
    game.RunUntil([&] {
      titles.clear();
      for (auto* row : List().object().GetAllInChildren<NoteRow>()) {
        if (!row->object().parent()->activeSelf()) continue;
        if (!row->object().activeSelf()) return false;
        titles.push_back(row->m_TextTitle->text());
      }
      return !titles.empty() && IsFree();
    });
    std::ranges::sort(titles);
    return titles;
  }
  void ScrollTo(float place) {
    List().m_ScrollRect->SetNormalizedPosition(place, 1);
    for (int i = 0; i < 5; ++i) game.engine.Step(game.kFrame);
  }
  // Presses a button of the newest window once that has opened.
  void PressInWindow(const std::string& label) {
    game.RunUntil([&] {
      auto buttons = game.InWindows<engine::Button>();
      std::ranges::reverse(buttons);
      const auto found = std::ranges::find_if(buttons, [&](auto* button) {
        const auto* text = button->object().template GetInChildren<engine::Text>();
        return IsFree() && text != nullptr && text->text() == label;
      });
      if (found != buttons.end()) (*found)->Click();
      return found != buttons.end();
    });
  }
  static NoteRow& FirstRow() { return *List().object().GetAllInChildren<NoteRow>().front(); }
};

TEST_F(Notes, PagesFollowWhileTheListGrows) {
  Write(70);
  OpenList();
  ASSERT_EQ(Count(), 70);
  Write(1, 1'800'000'000);
  for (const float place : {.5f, 0.f, .7f, 1.f}) {
    ScrollTo(place);
    Titles();
  }
  EXPECT_EQ(Count(), 71);
  EXPECT_THAT(Titles(), testing::IsSupersetOf({"note 1000", "note 931"})) << "the new one, then the others";
}

// A page that was requested in the previous order must not appear in the new one.
TEST_F(Notes, LatePagesOfAnotherOrderAreDropped) {
  Write(70);
  OpenList();
  server.Misbehave(
      {.kind = server::Fault::Delay, .path = "/my/notes", .delay = std::chrono::milliseconds(300)});
  ScrollTo(.45f);
  for (const char* order : {"場所順", "タイトル順"}) {
    ButtonOfScreen("ButtonSort").Click();
    Titles();
    EXPECT_EQ(ButtonOfScreen("ButtonSort").object().GetInChildren<engine::Text>()->text(), order);
  }
  EXPECT_EQ(Titles().front(), "note 1000");
  ScrollTo(0);
  EXPECT_EQ(Titles().back(), "note 999") << "the last by title";
}

TEST_F(Notes, AreOnlyCalledMissingOnceTheServerHasSaidSo) {
  game.flow().object().GetInChildren<screens::HomeNotes>()->OnClickNote();
  const auto& menu = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::NoteMenu>(true);
  EXPECT_FALSE(menu.m_NewNoteEmptyBase->activeSelf());
  game.RunUntil([&] { return menu.m_NewNoteEmptyBase->activeSelf(); });
}

// The tiles of the map only list the newest notes of a place.
TEST_F(Notes, OldOnesHaveAPinOnceTheListLeadsThere) {
  Write(6);
  OpenList();
  ASSERT_EQ(Titles().back(), "note 999");
  const auto rows = List().object().GetAllInChildren<NoteRow>();
  const auto oldest =
      std::ranges::find(rows, "note 1000", [](const NoteRow* row) { return row->m_TextTitle->text(); });
  ASSERT_NE(oldest, rows.end());
  const std::string id = (*oldest)->note()->id;
  EXPECT_EQ(game.map->noteObjects->Get(id), nullptr);
  (*oldest)->onClick((*oldest)->note());
  PressInWindow("地図で見る");
  game.RunUntil([&] {
    game.Press();  // closes the guide of a new player
    return game.IsOpen("Home") && IsFree();
  });
  EXPECT_NE(game.map->noteObjects->Get(id), nullptr);
}

// All notes are at the same place.
TEST_F(Notes, TheMapNamesTheOneThatWasChosen) {
  Write(3);
  for (const std::string title : {"note 999", "note 1000", "note 998"}) {
    OpenList();
    Titles();
    const auto rows = List().object().GetAllInChildren<NoteRow>();
    const auto row = std::ranges::find(rows, title, [](const NoteRow* r) { return r->m_TextTitle->text(); });
    ASSERT_NE(row, rows.end());
    (*row)->onClick((*row)->note());
    PressInWindow("地図で見る");
    game.RunUntil([&] {
      game.Press();  // closes the guide of a new player
      return game.IsOpen("Home") && IsFree();
    });
    for (int frame = 0; frame < 10; ++frame) game.engine.Step(game.kFrame);
    std::vector<std::string> names;
    game.map->thingNames->live().ForEach([&](const auto&, const field::ThingNameRenderer& name) {
      if (name.isShown()) names.push_back(name.m_TextName->text());
    });
    std::erase_if(names, [](const std::string& name) { return !name.starts_with("note"); });
    EXPECT_THAT(names, testing::ElementsAre(title));
  }
}

// The player asks for more a second time, while the first purchase is still on its way.
TEST_F(Notes, WhoStopsWaitingForMoreCanUseTheMap) {
  ChangeOnServer([](server::Call& call) { call.player().free_stones = 500; });
  game.state->work.GetWalkStone(nullptr);
  game.RunUntil([&] { return game.state->work.wallet().walkStone() >= 500; });
  server.Misbehave({.path = "/my/billingItemsShop", .times = 1 << 30, .sparesReading = true});
  auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
  const auto* home = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  for (int i = 0; i < 2; ++i) {
    notes.OnClickBuy();
    game.RunUntil([&] {
      game.Press();
      return ui::Waiting::isAny();
    });
    ui::Waiting::LeaveAll();
    EXPECT_NO_THROW(game.RunUntil([&] { return !home->isInputLocked(); }));
  }
  server.Behave();
}

TEST_F(Notes, AreChangedFoundOnTheMapAndDeleted) {
  using namespace screens;
  Write(1);
  OpenList();
  Titles();
  const std::string id = FirstRow().note()->id;
  FirstRow().onEdit(FirstRow().note());
  game.RunUntil([&] { return !game.InWindows<screens::NoteEditWindow>().empty(); });
  game.InWindows<screens::NoteEditWindow>()[0]->m_InputTitle->Set("桜");
  PressInWindow("保存する");
  game.RunUntil([&] { return Titles().front() == "桜"; });
  EXPECT_NE(game.map->noteObjects->Get(id), nullptr);

  FirstRow().onClick(FirstRow().note());
  PressInWindow("地図で見る");
  NoteMenu* menu = nullptr;
  game.RunUntil([&] {
    game.Press();  // closes the guide of a new player
    menu = game.IsOpen("Home") ? ui::UIRoot::FindRoot("Root Main")->GetInChildren<NoteMenu>() : nullptr;
    return menu != nullptr && menu->mode() == NoteMenuMode::DetailNoteFromList && IsFree();
  });
  EXPECT_EQ(menu->m_TextTitle->text(), "桜");

  ui::BackKey::instance()->PressBackKey();
  game.RunUntil([&] { return game.IsOpen("NoteList") && IsFree(); });
  Titles();
  FirstRow().onEdit(FirstRow().note());
  PressInWindow("削除する");
  PressInWindow("削除する");
  game.RunUntil([&] { return Count() == 0; });
  EXPECT_EQ(game.map->noteObjects->Get(id), nullptr);
}

TEST_F(Notes, WhoTapsOneOnTheStreetComesBackToIt) {
  const std::string id = "on the street";
  PutOnMap(id);
  const field::CameraController& camera = *game.map->rig;
  const float street = camera.zoom().idealAmountZ();
  game.RunUntil([&] { return game.map->noteObjects->Get(id) != nullptr; });
  game.map->noteObjects->Get(id)->onPointerClick(id);
  auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
  game.RunUntil([&] { return !camera.target().isLookAtMode() && !camera.target().stagedMode(); });
  EXPECT_LT(camera.zoom().idealAmountZ(), 2 * street) << "from above";
  notes.OnClickClose();
  for (int frame = 0; frame < 10; ++frame) game.engine.Step(game.kFrame);
  EXPECT_FLOAT_EQ(camera.zoom().idealAmountZ(), street);
  EXPECT_TRUE(camera.target().isLookAtMode()) << "with the player";
}

// The map of the notes fades in over the last picture of the street.
TEST_F(Notes, ThePlayerFadesWithTheStreet) {
  const auto& fade = *game.map->crossFade->object().Get<engine::Camera>();
  const auto& levels = *game.map->levels;
  const auto street = field::ZoomLevelObserver::VisualLevel::BlocksObject3d;
  auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
  auto tap = game.engine.At(engine::Moment::Input, [&] { notes.OnClickNote(); });  // taps during a frame
  game.engine.Step(game.kFrame);
  tap.reset();
  EXPECT_TRUE(fade.enabled());
  EXPECT_EQ(levels.visualLevel(), street) << "the picture is taken without the player";
  game.engine.Step(game.kFrame);
  EXPECT_TRUE(fade.enabled());
  EXPECT_NE(levels.visualLevel(), street);
}

TEST_F(Notes, WhicheverWayLeadsOutOfThemTheWalkIsSeenAsBefore) {
  Write(1);
  const field::CameraController& camera = *game.map->rig;
  const float street = camera.zoom().idealAmountZ();
  const auto notes = [this] { return game.flow().object().GetInChildren<screens::HomeNotes>(); };
  const auto view = []() -> screens::HomeView& {
    return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  };
  const auto openList = [&] {
    notes()->OnClickList();
    RunUntilCalm("NoteList");
  };
  const std::function<void()> ways[] = {[&] { notes()->OnClickClose(); }, [this] { GoBack(); },
                                        [&] {
                                          openList();
                                          GoBack();
                                        },
                                        [&] {
                                          openList();
                                          Titles();
                                          FirstRow().onClick(FirstRow().note());
                                          PressInWindow("地図で見る");
                                          RunUntilMap();
                                          game.RunUntil([&] { return !view().isInputLocked(); });
                                          GoBack();
                                          RunUntilCalm("NoteList");
                                          GoBack();
                                        }};
  for (const auto& leave : ways) {
    notes()->OnClickNote();
    game.RunUntil([&] { return camera.zoom().idealAmountZ() < street && !view().isInputLocked(); });
    leave();
    RunUntilMap();
    EXPECT_EQ(game.flow().object().GetInChildren<screens::HomeScreen>()->fieldMode(),
              screens::FieldMode::Normal);
    EXPECT_FLOAT_EQ(camera.zoom().idealAmountZ(), street) << "way " << &leave - ways;
    EXPECT_TRUE(camera.target().isLookAtMode()) << "way " << &leave - ways;
  }
}

// The first press leads from the place of a new note to the latest notes, and the second one to the street.
TEST_F(Notes, TwoQuickPressesOfEscapeSkipNoStep) {
  const auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  auto& notes = *home.object().Get<screens::HomeNotes>();
  const auto pressTwice = [&] {
    game.RunUntil([&] { return IsFree() && !home.m_Home->isInputLocked(); });
    for (int press = 0; press < 2; ++press) {
      for (const bool down : {true, false}) game.input.Inject(engine::KeyEvent{engine::Key::Escape, down});
      game.engine.Step(game.kFrame);
    }
  };
  notes.OnClickNote();
  notes.OnClickPut();
  pressTwice();
  EXPECT_EQ(home.m_Home->notes().mode(), screens::NoteMenuMode::NewNote);
  EXPECT_EQ(home.fieldMode(), screens::FieldMode::Note);
  pressTwice();
  EXPECT_EQ(home.fieldMode(), screens::FieldMode::Normal);
  EXPECT_EQ(game.Words(), "") << "nobody has asked for the title";
}

// Opening a box would close the note, so the box has to wait.
TEST_F(Notes, ABoxOnTheWayWaitsWhileOneIsReadOrHasNoPlaceYet) {
  auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
  const auto expectNothing = [this] {
    for (int frame = 0; frame < 60; ++frame) game.engine.Step(game.kFrame);
    EXPECT_TRUE(game.IsOpen("Home"));
  };
  notes.OnClickNote();
  notes.OnClickHistoryView(PutOnMap("a note"));
  game.RunUntil(IsFree);
  game.state->work.boxes().Add({{"a block", {1, {}, 3}}});
  expectNothing();
  notes.OnClickBack();
  notes.OnClickPut();
  expectNothing();
  notes.OnClickPutCancel();
  game.RunUntilScreen("TreasureBoxOpening");
}

// A player may look for a place, open another screen on the way, and then continue the text.
TEST_F(Notes, ADraftWaitsWhileThePlayerIsElsewhere) {
  NoteInputWindow& window = WriteNew();
  window.m_InputTitle->Set("桜");
  window.OnClickNo();
  game.RunUntil([&] { return game.InWindows<NoteInputWindow>().empty() && IsFree(); });
  OpenList();
  ui::BackKey::instance()->PressBackKey();
  RunUntilMap();
  EXPECT_EQ(WriteNew().m_InputTitle->text(), "桜");
}

TEST_F(Notes, WhoStopsIsAskedWhereSomethingIsWritten) {
  for (const char* title : {"", "桜"}) {
    engine::InputField& field = *WriteNew().m_InputTitle;
    EXPECT_EQ(field.text(), "");
    game.input.Inject(engine::TextEvent{title});  // the field has the focus without a tap
    game.engine.Step(game.kFrame);
    EXPECT_EQ(field.text(), title);
    for (const bool down : {true, false}) game.input.Inject(engine::KeyEvent{engine::Key::Escape, down});
    game.RunUntil([&] { return game.InWindows<NoteInputWindow>().empty() && IsFree(); });
    game.flow().object().GetInChildren<screens::HomeNotes>()->OnClickPutCancel();
    if (*title != '\0') PressInWindow("はい");
    game.RunUntil([&] { return game.InWindows<engine::Button>().empty() && IsFree(); });
    EXPECT_THAT(screens::NoteDraft::Left(), testing::IsEmpty());
  }
}

TEST_F(Notes, OneWithoutAnythingInItIsBegunAnew) {
  for (const bool isLater : {false, true}) {
    auto& window = WriteNew();
    window.m_InputTitle->Set("桜");
    game.RunUntil([] { return !screens::NoteDraft::Left().empty(); });
    window.m_InputTitle->Set("");
    window.OnClickNo();
    game.RunUntil([&] { return game.InWindows<NoteInputWindow>().empty() && IsFree(); });
    if (isLater) Restart();
    auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
    notes.OnClickNote();
    notes.OnClickPut();
    EXPECT_THAT(game.InWindows<NoteInputWindow>(), testing::IsEmpty()) << "its place comes first";
    EXPECT_THAT(screens::NoteDraft::Left(), testing::IsEmpty());
  }
}

// The player begins to write as soon as the place is chosen, and the server answers later.
TEST_F(Notes, WhoWritesIsNotInterruptedWhenTheServerRefusesThePlace) {
  const std::string path = "/my/notes/validate";
  const auto window = [this] { return game.InWindows<NoteInputWindow>(); };
  const auto place = [&] { return window()[0]->m_TextPosition->text(); };
  auto& notes = *game.flow().object().GetInChildren<screens::HomeNotes>();
  notes.OnClickNote();
  notes.OnClickPut();
  for (const bool isSaving : {false, true}) {
    server.Misbehave({.path = path, .status = 400, .code = 1054});
    notes.OnClickPutDecide();
    if (isSaving) window()[0]->OnClickYes();
    game.RunUntil([&] { return place() == "ここには置けません" && IsFree(); });
    if (!isSaving) {
      game.input.Inject(engine::TextEvent{"桜"});
      game.RunUntil([&] { return window()[0]->m_InputTitle->text() == "桜"; });
      window()[0]->OnClickYes();
    }
    if (isSaving) PressInWindow("保存する");
    PressInWindow("OK");
    game.RunUntil([&] { return window().empty() && IsFree(); });
  }
  server.Misbehave({.kind = server::Fault::Delay, .path = path, .delay = std::chrono::milliseconds(300)});
  notes.OnClickPutDecide();
  EXPECT_EQ(window()[0]->m_InputTitle->text(), "桜") << "for another place";
  EXPECT_THAT(place(), testing::StartsWith("("));
  game.RunUntil([&] { return !place().starts_with("("); });
}

// An unfinished note must be there again if the game ends or is killed while the form is open.
TEST_F(Notes, AHalfWrittenOneOutlivesTheGame) {
  WriteNew().m_InputMessage->Set("cherry");
  game.RunUntil([] {
    const auto left = screens::NoteDraft::Left();
    return !left.empty() && left[0]->note.description == "cherry";
  });
  Restart();
  NoteInputWindow& window = WriteNew();
  EXPECT_EQ(window.m_InputMessage->text(), "cherry");
  window.OnClickYes();
  PressInWindow("保存する");
  game.RunUntil([&] { return game.InWindows<engine::Button>().empty() && IsFree(); });
  Restart();
  EXPECT_EQ(WriteNew().m_InputMessage->text(), "") << "it was saved";
}

// The notes are written while the server can't be reached, or refuses them.
struct NewNotes : Notes {
  void BreakConnection() {
    server.Misbehave({.kind = server::Fault::Reset, .path = "/my/", .times = 1 << 30, .sparesReading = true});
  }
  void Refuse() {  // the server replies that the player has no notes left
    server.Behave();
    server.Misbehave(
        {.path = "/my/notes", .times = 1 << 30, .status = 403, .code = 1055, .sparesReading = true});
  }
  void Save(const std::string& title) {
    NoteInputWindow& window = WriteNew();
    EXPECT_EQ(window.m_InputTitle->text(), "") << "nothing of another note";
    window.m_InputTitle->Set(title);
    window.OnClickYes();
    PressInWindow("保存する");
  }
  // Saves a note without waiting for the reply.
  void SaveAndGoOn(const std::string& title) {
    Save(title);
    game.RunUntil([] { return ui::Waiting::isAny(); });
    ui::Waiting::LeaveAll();
  }
  void RunUntilAnswered() {
    game.RunUntil([] { return network::Outbox::instance()->All().empty(); });
  }
  // Moves the map to the north.
  void LookAt(double north) {
    engine::GeoPoint place = game.map->centre->centerLocation();
    place.latitude += north;
    game.flow().object().GetInChildren<screens::HomeScreen>()->camera().Stage(place, {});
    game.engine.Step(game.kFrame);
  }
  std::map<std::string, double> OnServer() {  // returns titles and latitudes
    std::map<std::string, double> notes;
    ChangeOnServer([&](server::Call& call) {
      for (const auto& note : call.All(server::kinds::kNote))
        notes[note["title"]] = note["noteLocation"]["location"]["lat"];
    });
    return notes;
  }
};

// The game ends as soon as the player has chosen another place for the words.
TEST_F(NewNotes, AHalfWrittenOneStaysAtItsLastPlace) {
  NoteInputWindow& window = WriteNew();
  window.m_InputTitle->Set("桜");
  window.OnClickNo();
  game.RunUntil([&] { return game.InWindows<NoteInputWindow>().empty() && IsFree(); });
  const double first = screens::NoteDraft::Left().at(0)->note.location.lat;
  LookAt(.0005);
  game.flow().object().GetInChildren<screens::HomeNotes>()->OnClickPutDecide();
  Restart();
  WriteNew().OnClickYes();
  PressInWindow("保存する");
  game.RunUntil([&] { return OnServer().contains("桜"); });
  EXPECT_GT(OnServer()["桜"] - first, .0002);
}

TEST_F(NewNotes, TwoDuringAnOutageBothArriveAtTheirPlaces) {
  BreakConnection();
  SaveAndGoOn("桜");
  LookAt(.0005);
  SaveAndGoOn("橋");
  const auto& last = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::NoteMenu>()->m_History;
  game.RunUntil([&] { return last[0]->m_TextTitle->text() == "橋"; });
  EXPECT_EQ(last[1]->m_TextTitle->text(), "桜");
  Restart();
  WriteNew().m_InputTitle->Set("川");
  server.Behave();
  RunUntilAnswered();
  EXPECT_EQ(game.InWindows<NoteInputWindow>()[0]->m_InputTitle->text(), "川") << "is still being written";
  auto notes = OnServer();
  EXPECT_EQ(notes.size(), 2);
  EXPECT_GT(notes["橋"] - notes["桜"], .0002);
}

// The old device shows the texts that were never sent, and then lets the player begin anew. It also shows
// those of the new player, who is given up for the old one.
TEST_F(NewNotes, AreSentWhenAPlayerWhoHasMovedComesBack) {
  const std::string moved = game.save.account.playerId, name = game.state->work.playerWork()->name();
  std::string code;
  const auto takeCode = [&](WholeGame& from) {
    code.clear();
    std::make_shared<network::services::MyPlayer>()->GetRecoveryCode(
        [&](const auto& reply) { code = reply.code; });
    from.RunUntil([&] { return !code.empty(); });
  };
  const auto takeOver = [&](WholeGame& to) {
    RunUntilTitle(to);
    EnterCode(to, name, code);
    to.RunUntil([&] { return to.Press(), to.IsOpen("Home") && to.save.account.playerId == moved; });
  };
  takeCode(game);
  BreakConnection();
  SaveAndGoOn("桜");
  WriteNew().m_InputTitle->Set("橋");
  game.RunUntil([] {
    const auto left = screens::NoteDraft::Left();
    return !left.empty() && left[0]->note.title == "橋";
  });
  std::destroy_at(&game);
  server.Behave();
  {
    WholeGame other(server.address(), folder / "other");
    takeOver(other);
    takeCode(other);
  }
  const auto runUntilShown = [&](const std::string& one, const std::string& other = "") {
    game.RunUntil([&] {
      const std::string words = game.Words();
      if (words.find(one) != words.npos && words.find(other) != words.npos) return true;
      game.Press();
      return false;
    });
  };
  std::construct_at(&game, server.address(), folder.path);
  runUntilShown("桜", "橋");
  PressInWindow("OK");
  runUntilShown("引っ越しました", "新しく始める");
  PressInWindow("新しく始める");
  RunUntilMap();
  EXPECT_NE(game.save.account.playerId, moved);
  WriteNew().m_InputTitle->Set("丘");
  game.RunUntil([] { return !screens::NoteDraft::Left().empty(); });
  std::destroy_at(&game);
  std::construct_at(&game, server.address(), folder.path);
  RunUntilTitle(game);
  EnterCode(game, name, code);
  runUntilShown("丘");
  RunUntilMap();
  EXPECT_EQ(game.save.account.playerId, moved);
  RunUntilAnswered();
  EXPECT_TRUE(OnServer().contains("桜"));
  EXPECT_EQ(WriteNew().m_InputTitle->text(), "橋");
}

TEST_F(NewNotes, OneThatArrivesFromAFullDiskLeavesTheNextAlone) {
  const ExpectError expected("can't save");
  FillOutbox();
  BreakConnection();
  SaveAndGoOn("桜");
  WriteNew().m_InputTitle->Set("橋");
  game.RunUntil([] { return !screens::NoteDraft::Left().empty(); });
  EXPECT_THAT(screens::NoteDraft::Left(), testing::SizeIs(1)) << "the other is saved";
  server.Behave();
  RunUntilAnswered();
  Restart();
  EXPECT_EQ(WriteNew().m_InputTitle->text(), "橋");
  EXPECT_THAT(screens::NoteDraft::Left(), testing::SizeIs(1));
  EXPECT_THAT(OnServer(), testing::ElementsAre(testing::Key("桜")));
}

// The game was killed before the disk had room. Each note keeps its own place.
TEST_F(NewNotes, AllThatWereSavedOnAFullDiskComeBackOneAfterTheOther) {
  const ExpectError expected("can't save");
  const auto full = FillOutbox();
  BreakConnection();
  SaveAndGoOn("桜");
  LookAt(.0005);
  SaveAndGoOn("橋");
  std::destroy_at(&game);
  std::filesystem::remove(full);
  server.Behave();
  std::construct_at(&game, server.address(), folder.path);
  RunUntilMap();
  std::set<std::string> titles{WriteNew().m_InputTitle->text()};
  game.InWindows<NoteInputWindow>()[0]->OnClickYes();
  PressInWindow("保存する");
  game.RunUntil([&] {
    const auto windows = game.InWindows<NoteInputWindow>();
    return !windows.empty() && IsFree() && !titles.contains(windows[0]->m_InputTitle->text());
  });
  game.InWindows<NoteInputWindow>()[0]->OnClickYes();
  PressInWindow("保存する");
  RunUntilAnswered();
  auto notes = OnServer();
  EXPECT_EQ(notes.size(), 2);
  EXPECT_GT(notes["橋"] - notes["桜"], .0002);
}

// The reply about a new note comes while the player adds words to it. The game ends before they are saved.
TEST_F(NewNotes, OneOnItsWayIsChangedOnTheMap) {
  BreakConnection();
  SaveAndGoOn("桜");
  const std::string id = network::services::MyNotes::OnTheirWay().at(0).id;
  const auto open = [&]() -> screens::NoteEditWindow& {
    game.RunUntil([&] { return game.map->noteObjects->Get(id) != nullptr && IsFree(); });
    game.map->noteObjects->Get(id)->onPointerClick(id);
    auto& home = *game.flow().object().GetInChildren<screens::HomeNotes>();
    const screens::NoteMenu* menu = nullptr;
    game.RunUntil([&] {
      menu = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::NoteMenu>();
      return menu != nullptr && menu->mode() == screens::NoteMenuMode::DetailNote && IsFree();
    });
    EXPECT_EQ(menu->m_TextTitle->text(), "桜");
    home.OnClickHistoryEdit(menu->note());
    game.RunUntil([&] { return !game.InWindows<screens::NoteEditWindow>().empty() && IsFree(); });
    return *game.InWindows<screens::NoteEditWindow>()[0];
  };
  screens::NoteEditWindow& window = open();
  window.m_InputMessage->Set("川");
  server.Behave();
  RunUntilAnswered();
  EXPECT_EQ(window.m_InputMessage->text(), "川");
  Restart();
  EXPECT_EQ(open().m_InputMessage->text(), "川");
  PressInWindow("保存する");
  RunUntilAnswered();
  ChangeOnServer([](server::Call& call) {
    ASSERT_EQ(call.All(server::kinds::kNote).size(), 1);
    EXPECT_EQ(call.All(server::kinds::kNote)[0]["description"], "川");
  });
}

TEST_F(NewNotes, OneThatIsRefusedLeavesTheNextAlone) {
  BreakConnection();
  SaveAndGoOn("桜");
  const std::string id = network::services::MyNotes::OnTheirWay().at(0).id;
  game.RunUntil([&] { return game.map->noteObjects->Get(id) != nullptr; });
  NoteInputWindow& window = WriteNew();
  window.m_InputTitle->Set("橋");
  Refuse();
  game.RunUntil([] { return network::Outbox::instance()->FirstRefused() != nullptr; });
  EXPECT_EQ(window.m_InputTitle->text(), "橋");
  server.Behave();
  window.OnClickYes();
  PressInWindow("保存する");
  game.RunUntil([&] { return game.Words().find("桜") != std::string::npos; });
  EXPECT_EQ(game.map->noteObjects->Get(id), nullptr);
  EXPECT_THAT(OnServer(), testing::ElementsAre(testing::Key("橋")));
}

// A player who waits for the reply reads why the note was refused, and can try again.
TEST_F(NewNotes, WhoWaitsForARefusalHasTheNoteBack) {
  Refuse();
  Save("桜");
  game.RunUntil([&] { return game.Words().find("残せるメモが、もうありません。") != std::string::npos; });
  Restart();
  server.Behave();
  NoteInputWindow& window = WriteNew();
  EXPECT_EQ(window.m_InputTitle->text(), "桜");
  window.OnClickYes();
  PressInWindow("保存する");
  game.RunUntil([&] { return OnServer().contains("桜"); });
}

TEST_F(Notes, TheGameDoesNotCloseUnaskedBeforeTheyAreOnTheDisk) {
  const ExpectError expected("can't save");
  FillOutbox();
  server.Misbehave(
      {.kind = server::Fault::Reset, .path = "/my/notes", .times = 1 << 30, .sparesReading = true});
  WriteNew().OnClickYes();
  PressInWindow("保存する");
  game.RunUntil([] { return ui::Waiting::isAny(); });
  ui::Waiting::LeaveAll();
  for (const char* answer : {"戻る", "終了する"}) {
    EXPECT_FALSE(game.engine.quitRequested());
    engine::Closing::Begin();
    engine::Closing::Begin();  // closing may be reported twice
    game.RunUntil([&] { return game.Words().find("まだ保存されていません") != std::string::npos; });
    PressInWindow(answer);
  }
  EXPECT_TRUE(game.engine.quitRequested());
}

// Tests with an older note, which the player was changing when the game ended.
struct ChangedNotes : Notes {
  screens::NoteEditWindow& Edit() {
    OpenList();
    Titles();
    FirstRow().onEdit(FirstRow().note());
    game.RunUntil([&] { return game.CanPress() && IsFree(); });
    const auto windows = game.InWindows<screens::NoteEditWindow>();
    if (windows.empty()) throw std::runtime_error("instead of the note: " + game.Words());
    return *windows[0];
  }
  void ChangeAndDie() {
    Write(1);
    Edit().m_InputTitle->Set("桜");
    Restart();
  }
  void ChangeElsewhere(const std::string& title) {
    ChangeOnServer([&](server::Call& call) {
      auto note = call.All(server::kinds::kNote).at(0);
      note["title"] = note["mapTitle"] = title;
      call.Put(server::kinds::kNote, note["id"].get<std::string>(), note);
    });
  }
};

TEST_F(ChangedNotes, OutliveTheGameUntilTheyAreSavedOrGivenUp) {
  ChangeAndDie();
  EXPECT_EQ(Edit().m_InputTitle->text(), "桜");
  PressInWindow("保存する");
  game.RunUntil([&] { return Titles().front() == "桜"; });
  ChangeElsewhere("橋");
  Restart();
  auto& window = Edit();
  EXPECT_EQ(window.m_InputTitle->text(), "橋") << "it was saved";
  window.m_InputTitle->Set("川");
  PressInWindow("戻る");
  PressInWindow("はい");
  Restart();
  EXPECT_EQ(Edit().m_InputTitle->text(), "橋") << "it was given up";
}

TEST_F(ChangedNotes, TakeThePlaceOfNewerWordsOnlyWhereThePlayerSaysSo) {
  ChangeAndDie();
  ChangeElsewhere("橋");
  EXPECT_THROW(Edit(), std::runtime_error);
  ui::BackKey::instance()->PressBackKey();
  game.RunUntil([&] { return game.InWindows<ui::Dialog>().empty() && IsFree(); });
  for (const auto& [answer, title] : {std::pair("続きを書く", "桜"), std::pair("いまのメモを残す", "橋")}) {
    EXPECT_THROW(Edit(), std::runtime_error);
    EXPECT_THAT(game.Words(), HasSubstr("桜"));
    PressInWindow(answer);
    game.RunUntil([&] { return !game.InWindows<screens::NoteEditWindow>().empty() && IsFree(); });
    EXPECT_EQ(game.InWindows<screens::NoteEditWindow>()[0]->m_InputTitle->text(), title);
    Restart();
  }
  EXPECT_EQ(Edit().m_InputTitle->text(), "橋") << "asked once";
}

// The notes were deleted while the game was closed, or while it saved the changes. The player is offered the
// texts until they have been read.
TEST_F(ChangedNotes, OfNotesThatAreGoneAreReturned) {
  const auto remove = [this] {
    ChangeOnServer([](server::Call& call) {
      for (const auto& note : call.All(server::kinds::kNote))
        call.Remove(server::kinds::kNote, note["id"].get<std::string>());
    });
  };
  const auto isOffered = [this] {
    return game.Words().find("桜") != std::string::npos &&
           game.Words().find("もうありません") != std::string::npos;
  };
  const auto restart = [&] {
    std::destroy_at(&game);
    std::construct_at(&game, server.address(), folder.path);
    game.RunUntil([&] { return isOffered() || (game.Press(), false); });
  };
  ChangeAndDie();
  remove();
  restart();
  RunUntilMap();
  EXPECT_EQ(network::Outbox::instance()->FirstRefused(), nullptr) << "read";
  EXPECT_TRUE(screens::NoteDraft::Left().empty());

  Write(1);
  Edit().m_InputTitle->Set("桜");
  remove();
  PressInWindow("保存する");
  game.RunUntil(isOffered);
  restart();
}

// The picture is sent before the text.
TEST_F(ChangedNotes, KeepAPictureThatArrivesWithoutThem) {
  constexpr int kNote = 1'700'000'000;
  Write(1, kNote);
  server.Misbehave({.kind = server::Fault::Reset,
                    .path = "/my/notes/" + std::to_string(kNote),
                    .times = 1 << 30,
                    .sparesReading = true});
  screens::NoteEditWindow& window = Edit();
  const auto file = folder.path / "cat.png";
  const auto bytes = engine::EncodePng(engine::Texture(4, 4));
  engine::WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  window.OnClickImage();
  game.RunUntil([&] { return !game.InWindows<ui::PictureWindow>().empty() && IsFree(); });
  game.InWindows<ui::PictureWindow>()[0]->OnClickPicture(file);
  game.RunUntil([&] { return window.m_NoteImage->m_RawImageIcon->enabled(); });
  PressInWindow("保存する");
  const std::string thing = network::services::MyNotes::ThingOf(std::to_string(kNote));
  const auto isOpen = [&](auto method) { return network::Outbox::instance()->IsOpen(thing, method); };
  game.RunUntil([&] { return isOpen(framework::Method::Put) && !isOpen(framework::Method::Post); });
  ui::Waiting::LeaveAll();
  game.RunUntil([&] { return game.InWindows<engine::Button>().empty() && IsFree(); });
  for (int frame = 0; frame < 5; ++frame) game.engine.Step(game.kFrame);
  EXPECT_TRUE(FirstRow().m_NoteImage->imageSet());
}

TEST_F(Notes, APictureThatDidNotComeIsRequestedAgain) {
  Write(1);
  OpenList();
  Titles();
  int requests = 0;
  ui::hooks.loadWebPicture = [&](const auto&, const auto& onLoaded) { ++requests, onLoaded(nullptr); };
  for (const int look : {1, 2}) {
    FirstRow().m_NoteImage->Set("cat", "http://cats/1");
    EXPECT_EQ(requests, look);
  }
}

TEST_F(Notes, OneThatIsGoneSaysSoAndLeavesTheList) {
  Write(2);
  OpenList();
  Titles();
  ChangeOnServer([](server::Call& call) { call.Remove(server::kinds::kNote, FirstRow().note()->id); });
  FirstRow().onEdit(FirstRow().note());
  PressInWindow("保存する");
  game.RunUntil([&] { return game.Words().find("このメモは、もうありません。") != std::string::npos; });
  PressInWindow("OK");
  game.RunUntil([&] { return game.InWindows<engine::Button>().empty() && IsFree(); });
  game.RunUntil([&] { return Count() == 1; });
  ButtonOfScreen("ButtonSort").Click();
  EXPECT_THAT(Titles(), testing::SizeIs(1)) << "the screen is free again";
}

}  // namespace
}  // namespace wiring
