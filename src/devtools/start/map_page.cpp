/*
 * Fills the menu page for the map: how clicks move the player, what is drawn over the map, lists
 * of blocks for the clipboard, and a log of positions. Most controls write straight into the map
 * view or the walk, which must therefore outlive the page. The log is a component on the menu's
 * object; it polls the location service on each update and also listens to the steps of the
 * player's visitor.
 */
#include <spdlog/spdlog.h>

#include "devtools/map_view/block_lists.h"
#include "devtools/start/pages.h"
#include "engine/canvas/event_system.h"
#include "engine/services/services.h"
#include "field/camera/gesture_input.h"
#include "field/city/city_block_manager.h"
#include "field/player/city_block_visitor.h"
#include "field/world/map.h"
#include "ui/dialogs/speed_alert_window.h"

namespace devtools {

namespace {

// Logs the state of the position receiver whenever it changes, and the resulting position of the player.
class FixLog : public engine::Component {
 public:
  explicit FixLog(const field::Map& map) : map_(map) {}

  void OnUpdate() override {
    auto* visitor = map_.visitor.get();
    // The visitor may appear after this component, so each update looks for it until one is found.
    // Holding it in visitor_ keeps the handler from being added again on the next update.
    if (visitor != nullptr && !visitor_) {
      visitor_ = *visitor;
      visitor->onStep.Add(*this, [this](const auto& step) { Write(step); });
    }
    // The status is used as an index, so the words must keep the order of the service's values,
    // from 0 to 3.
    constexpr const char* kStates[] = {"stopped", "starting", "running", "failed"};
    engine::Location& location = *engine::Services::Current().location;
    // The exchange stores the new status and returns the old one. The initial -1 matches no
    // status, so the first one is logged too.
    if (const int status = static_cast<int>(location.GetStatus()); std::exchange(status_, status) != status)
      spdlog::info("Positions: {}", kStates[status]);
    const engine::Fix fix = location.GetData();
    // Time 0 means that there is no position yet. Times are in milliseconds, and one line per
    // second is enough: after 5200, a position at 5900 also gives 5 and is left out.
    if (fix.time != 0 && std::exchange(second_, fix.time / 1000) != fix.time / 1000)
      spdlog::info("{}, {}, {}", fix.time, fix.place.latitude, fix.place.longitude);
  }

 private:
  void Write(const field::CityBlockVisitor::Step& step) {
    // The handler stays registered while the switch is off, so it has to check for itself. Steps
    // that are skipped here don't raise the count either.
    if (!enabled()) return;
    // The names bind by position, so they must follow the order of the fields in Step.
    const auto& [centre, location, from, to, seconds] = step;
    spdlog::info(
        "GPS Count = {}\nCenter Location = {}, {}\nLocation = {}, {}\nPosition(Old) = {:.2f}, {:.2f}\n"
        "Position(New) = {:.2f}, {:.2f}\nDelta Second = {}",
        ++count_, centre.latitude, centre.longitude, location.latitude, location.longitude, from.x, from.z,
        to.x, to.z, seconds);
  }

  const field::Map& map_;
  engine::Ref<field::CityBlockVisitor> visitor_;
  int count_ = 0;
  int status_ = -1;
  std::int64_t second_ = 0;  // time of the last position in seconds
};

// Adds a button that copies the first part of a list; further presses copy the next ones.
void AddCopyOfBlocks(Page& page, const field::Map& map, const std::string& words,
                     std::vector<std::string> (*list)(const field::CityBlockManager&)) {
  // The counter lives in the handler, so each button has its own place in its list. With three
  // parts, the presses copy parts 1, 2, 3 and then 1 again.
  page.AddButton(words, [&map, list, next = std::size_t{0}]() mutable {
    // The list is made anew at each press and may have become shorter since the last one; the
    // check below then returns to the start.
    const auto parts = map.city ? list(*map.city) : std::vector<std::string>();
    if (parts.empty()) return spdlog::info("No block is loaded");
    if (next >= parts.size()) next = 0;
    engine::EventSystem::Current().keyboard->SetClipboard(parts[next]);
    spdlog::info("Part {} of {} is on the clipboard", ++next, parts.size());
  });
}

}  // namespace

void AddMapPage(const Tools& tools) {
  MapView& view = tools.mapView;
  MapWalk& walk = tools.mapWalk;
  Page& map = tools.menu.page("Map");
  map.AddSwitch("Every click walks there", false, [&walk](bool isOn) { walk.everyClick = isOn; });
  map.AddSwitch("Clicks lead there at once", false, [&walk](bool isOn) { walk.leaps = isOn; });
  // The walk counts in metres per second and the slider in km/h: 36 km/h are stored as 10.
  map.AddSlider("Speed, km/h", {1, 200, walk.metresPerSecond * 3.6f},
                [&walk](float speed) { walk.metresPerSecond = speed / 3.6f; });
  map.AddSwitch("Camera, player and blocks in figures", false,
                [&view](bool isOn) { view.showsFigures = isOn; });
  map.AddSwitch("Names of the blocks", false, [&view](bool isOn) { view.showsBlockIds = isOn; });
  map.AddSwitch("States of the blocks", false, [&view](bool isOn) { view.showsBlockStates = isOn; });
  AddCopyOfBlocks(map, tools.map, "Copy the ids of the blocks", ListBlocks);
  AddCopyOfBlocks(map, tools.map, "Copy those not painted yet", ListUnpaintedBlocks);
  map.AddSwitch("What takes taps", false, [&view](bool isOn) { view.m_Wires->object().SetActive(isOn); });
  FixLog& fixes = tools.menu.object().Add<FixLog>(tools.map);
  // Starts disabled to agree with the switch, which is off at first.
  fixes.SetEnabled(false);
  map.AddSwitch("Positions in the log", false, [&fixes](bool isOn) { fixes.SetEnabled(isOn); });
  map.AddButton("Warn of the speed", [] { ui::SpeedAlertWindow::Show(nullptr); });
  map.AddSwitch("Drags tilt the other way", true,
                [](bool isOn) { field::GestureInput::pitchingDirection = isOn; });
}

}  // namespace devtools
