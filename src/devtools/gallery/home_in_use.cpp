/*
 * Shows the home view in different modes with an invented player, and defines the FillPlayer and
 * RunEfficacies that exhibits.h offers to other exhibits. Each home exhibit is a Scene. Show turns
 * it into a picture by filling the game's state, building the view, setting it up, opening it and
 * running the scene's extra step, in this order. All of this reads the time from the TimeManager,
 * which must exist beforehand; WithPlayer in AllExhibits sees to that.
 */
#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/scene/catalogue.h"
#include "field/entities/works/note_work.h"
#include "field/world/map.h"
#include "framework/clock/time_manager.h"
#include "framework/location/gps_manager.h"
#include "network/request/shared_records.h"
#include "screens/destinations/note_list.h"
#include "screens/home/view/home_view.h"
#include "screens/notes/note_row.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/notes.h"
#include "state/game/session/range_paint.h"
#include "ui/dialogs/client_text.h"
#include "ui/lists/list_view.h"
#include "ui/roots/ui_root.h"

namespace devtools {

using namespace engine;
using namespace screens;

namespace {

constexpr float kNear = 17, kFar = 13;  // zoom levels of the map
constexpr int kBeginner = 120;          // experience of a new player

network::records::Note SampleNote(const char* japanese, const char* english) {
  network::records::Note note;
  note.title = Say(japanese, english);
  note.description = Say("夕方になると、川ぞいの道に明かりがともる。\nまた来たい。",
                         "In the evening the lamps along the river go on.\nI want to come back.");
  // A fixed date keeps the pictures alike from day to day.
  note.userDate = kSampleTime;
  return note;
}

// The defaults describe an experienced player with the menu open and the map close by, so an
// exhibit names only what differs.
struct Scene {
  FieldMode mode = FieldMode::Normal;
  bool isMenuOpen = true;
  float mapLevel = kNear;
  int rankExp = kExperienced;
  std::function<void(HomeView& view)> then = nullptr;
};

const field::Map kNoMap;  // stays empty: a picture of a map is shown instead

void Show(state::Game& game, const Scene& scene) {
  // The state comes before the view, which can then read the right rank and counts while it is
  // built and set up.
  FillPlayer(game.work, scene.rankExp);
  HomeView* view = nullptr;
  Instantiate("Home", ui::UIRoot::FindRoot("Root Main"), [&](Object& room) {
    RectOf(room).Fill();
    // The pointer is set inside the builder and used right after Instantiate, which therefore has
    // to run the builder before it returns.
    view = &AddHomeView(room, game, kNoMap);
  });
  view->SetUp({});
  view->SetMapLevel(scene.mapLevel);
  view->Open(scene.mode, scene.isMenuOpen);
  // Runs last, because steps such as ShowNewNote work on a view that is already open.
  if (scene.then) scene.then(*view);
}

NoteRef Note() {
  auto note = std::make_shared<field::NoteWork>();
  note->Setup(SampleNote("川ぞいの明かり", "Lamps by the river"));
  // The sample record contains no place, so its name is set by hand.
  note->viewName = Say("足立区竹ノ塚", "Takenotsuka, Adachi");
  return note;
}

// Does the work of the screen, which isn't running here: it labels the sort button and fills the
// list with three equal notes. The path must match the names of the objects in the view.
void FillNotes(Object& view) {
  view.Find("SafeArea/Room/ButtonSort")
      ->GetInChildren<Text>()
      ->SetText(ui::ClientText("NOTE_LIST_SORT_USER_DATE_DESC"));
  view.GetInChildren<ui::ListView>()->Show<NoteRow>(3, [](NoteRow& row, int) { row.Setup(Note()); });
}

// Activates all efficacies and aids at the same time.
void UseEverything(HomeView& view) {
  RunEfficacies(view.game.work);
  // This changes only the game's state; the view shows the efficacies after the call of
  // SetEfficacies that follows.
  view.SetEfficacies();
  view.aids().SetZoomLevel(true, false, 2);
  view.aids().SetZoomLevel(true, false, 3);
  view.aids().SetMapTarget(true);
}

}  // namespace

void RunEfficacies(state::GameWork& work) {
  const auto now = static_cast<std::int32_t>(framework::TimeManager::instance()->GetUnixTime());
  // Both efficacies began 600 seconds ago, so 1200 of 1800 and 3000 of 3600 seconds are left,
  // which is 20 and 50 minutes.
  work.efficacies().Reflect(
      state::FieldEfficacies::Efficacies{{.fieldEfficacyDataId = 1, .applied = now - 600, .expire = 1800},
                                         {.fieldEfficacyDataId = 3, .applied = now - 600, .expire = 3600}});
}

void FillPlayer(state::GameWork& work, int rankExp) {
  // Only the first call creates the manager. It is kept alive, and later calls find it through
  // instance().
  if (framework::GPSManager::instance() == nullptr) {
    engine::Object& managers = engine::Object::Create("Managers");
    managers.KeepAlive();
    managers.Add<framework::GPSManager>();
  }
  // Prepares the work that the Reflect calls below fill, so it has to come before them.
  work.InitializeWork();
  const auto now = static_cast<std::int32_t>(framework::TimeManager::instance()->GetUnixTime());
  network::records::Player player;
  player.id = player.name = "sakura";
  player.rankExp = std::to_string(rankExp);
  player.maxBlockArea = player.totalBlockArea = player.totalMoveDistance = "0";
  player.skinId = 12100010;
  player.qmp = {.qmp = 360, .updated = now};
  // Last updated 2400 seconds, or 40 minutes, ago.
  player.wow = {.updated = now - 60 * 40};
  player.noteRemain = {.count = 8};
  player.harvest.emplace();
  work.ReflectPlayer(player);
  work.badges().Reflect(network::records::BadgeCountResult{
      .presentBox = 3, .achievementUnlock = 2, .limitedAchievementUnlock = 0});
  // The 8 notes that remain repeat the count in the player's record above; change both together.
  work.notes().Reflect(network::records::NoteRemain{8},
                       std::vector{SampleNote("川ぞいの明かり", "Lamps by the river"),
                                   SampleNote("おいしいパン屋さん", "A very good bakery")});
}

std::vector<Exhibit> HomeInUse(state::Game& game) {
  // Each function keeps its own copy of the scene but refers to the game, which must outlive the
  // exhibits.
  const auto with = [&game](Scene scene) { return [&game, scene] { Show(game, scene); }; };
  // The first word of each name keeps AllExhibits from adding a plain entry with sample text for a
  // screen called Home or NoteList.
  return {
      {"Home open", with({})},
      {"Home busy", with({.then = UseEverything})},
      {"Home closed", with({.isMenuOpen = false})},
      {"Home from afar", with({.mapLevel = kFar})},
      {"Home of a beginner", with({.rankExp = kBeginner,
                                   .then =
                                       [](HomeView& view) {
                                         view.ShowTutorialMessage(state::TutorialGuideKind::Rank0, nullptr);
                                       }})},
      {"Home remote", with({.mode = FieldMode::Remote, .mapLevel = kFar})},
      {"Home rally",
       with({.mode = FieldMode::StampRally, .then = [](HomeView& view) { view.SetStampRallySpots(false); }})},
      {"Home new note",
       with({.mode = FieldMode::Note, .then = [](HomeView& view) { view.notes().ShowNewNote(); }})},
      {"Home note",
       with({.mode = FieldMode::Note,
             .then = [](HomeView& view) { view.notes().ShowDetailNote(Note(), NoteMenuMode::DetailNote); }})},
      {"Home put note",
       with({.mode = FieldMode::Note, .then = [](HomeView& view) { view.notes().ShowPutNote(); }})},
      ViewOf(NoteList::kName, "NoteList in use", FillNotes),
  };
}

}  // namespace devtools
