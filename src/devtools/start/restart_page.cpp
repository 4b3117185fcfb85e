/*
 * Fills the menu page that restarts the game with another account, place or source of tables. The
 * controls only note their choices in one shared record; nothing takes effect until the start
 * button is pressed. That button applies the choices, closes the menu, resets the game and then
 * builds the page again.
 */
#include "app/boot/app_manager.h"
#include "devtools/start/locations.h"
#include "devtools/start/pages.h"
#include "framework/location/gps_manager.h"
#include "network/services/sign_in.h"
#include "save/player_save.h"
#include "state/game/game.h"

namespace devtools {

namespace {

enum Who { PlayerOfNow, NewGuest, MachinesOwn };

// Selects the account for the restart. Any account but the current one starts with an empty save.
void ChangePlayer(Who who, save::PlayerSave& save) {
  if (who == PlayerOfNow) return;
  // True selects the machine's own account, false a guest. For the current player the function has
  // returned already, so neither the login type nor the save is touched.
  network::AccountProvider::Factory::loginType = who == MachinesOwn;
  save.Reset();
}

// The first entries in the list of places. The fixed locations follow them.
enum Where { PlaceOfNow, PlaceOfDevice, FirstLocation };

struct Wishes {
  Who who = PlayerOfNow;
  int place = PlaceOfNow;
  bool localTables = false;
};

void ChangePlace(int place, const std::vector<Location>& locations, Guide& guide) {
  if (place == PlaceOfNow) return;
  if (place == PlaceOfDevice) {
    guide.Leave();
  } else {
    // The choice counts the two fixed entries first, so 4 stands for locations[2].
    guide.StandAt(locations[place - FirstLocation].place);
  }
  auto& positions = *framework::GPSManager::instance();
  // Switching the permission off and on restarts the location service, now at the new place.
  for (const bool isFollowed : {false, true}) positions.SetPermission(isFollowed);
}

void Fill(Page& page, const Tools& tools, const std::shared_ptr<Wishes>& wishes) {
  page.Clear();
  const std::vector<Location> locations = ReadLocations();
  // The handler keeps the list from which the choices were built, so an index still fits if the
  // file changes afterwards.
  page.AddButton("Start the game anew", [&page, tools, wishes, locations] {
    masterdata::Database::DebugSetting::useLocalMasterData = wishes->localTables;
    // The exchange puts the choice back to its default, so the next restart doesn't repeat a
    // change of place or player. The choice of tables stays as it is. All of this comes before
    // HotReset, so that the new start finds it in place.
    ChangePlace(std::exchange(wishes->place, PlaceOfNow), locations, tools.mapWalk.guide());
    ChangePlayer(std::exchange(wishes->who, PlayerOfNow), tools.game.save);
    tools.menu.Close();
    app::AppManager::instance()->HotReset();
    Fill(page, tools, wishes);
  });
  page.AddSwitch("With the tables of this device", wishes->localTables,
                 [wishes](bool isOn) { wishes->localTables = isOn; });
  page.AddText("Who plays");
  // The position in the list is cast to Who, so the texts must keep the order of the enum.
  page.AddChoice(
      {"The player of now", "A new guest, who isn't this machine's account", "This machine's account"},
      wishes->who, [wishes](int who) { wishes->who = static_cast<Who>(who); });
  page.AddText("Where the player is");
  // These two names must match the first two values of Where, as the locations are counted from
  // FirstLocation.
  std::vector<std::string> names{"Where they are now", "Where the device says"};
  for (const Location& location : locations) names.push_back("Stand still at " + location.name);
  page.AddChoice(names, wishes->place, [wishes](int place) { wishes->place = place; });
}

}  // namespace

void AddRestartPage(const Tools& tools) {
  Fill(tools.menu.page("Restart"), tools, std::make_shared<Wishes>());
}

}  // namespace devtools
