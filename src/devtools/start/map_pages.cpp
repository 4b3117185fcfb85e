/*
 * Fills two menu pages: one with switches for the map, the walk and the log of positions, and one
 * with a button for each place in a JSON asset. The places are read through described structs,
 * whose shape is instantiated at the end. A press on a place makes the walk's guide leap there,
 * gives the camera to the player's figure and closes the menu. The position log polls the location
 * service and writes only changes.
 */
#include <spdlog/spdlog.h>

#include <boost/describe.hpp>

#include "devtools/start/pages.h"
#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "engine/services/services.h"
#include "field/camera/gesture_input.h"
#include "field/entities/character_object_controller.h"
#include "field/entities/character_object_manager.h"
#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "ui/dialogs/speed_alert_window.h"

namespace devtools {

struct Location {
  std::string name;
  double x = 0, y = 0;  // latitude and longitude
};
// The description lists the members for code that walks over a struct's fields. A new member must
// be added here as well, or such code won't see it.
BOOST_DESCRIBE_STRUCT(Location, (), (name, x, y))

struct Locations {
  std::vector<Location> locations;
};
BOOST_DESCRIBE_STRUCT(Locations, (), (locations))

namespace {

using field::GestureInput;

std::vector<Location> ReadLocations() {
  const auto file = engine::Catalogue::Current().assets() / "devtools/locations.json";
  const auto text = engine::ReadFile(file);
  try {
    // An unreadable file is passed on as "null". An empty result and a JSON error both end in a
    // warning and an empty list, so the page of places then simply has no buttons.
    if (const auto read = framework::Json<Locations>::Deserialize(text.value_or("null")))
      return read->locations;
    spdlog::warn("There are no locations in {}", file.string());
  } catch (const framework::JsonError& error) {
    spdlog::warn("{}: {}", file.string(), error.what());
  }
  return {};
}

// Writes what the receiver of positions says, as soon as it says something new.
class FixLog : public engine::Component {
 public:
  void OnUpdate() override {
    constexpr const char* kStates[] = {"stopped", "starting", "running", "failed"};
    engine::Location& location = *engine::Services::Current().location;
    // The status is also the index into kStates, whose order must match the service's values.
    // Starting from -1 makes the first status count as a change.
    if (const int status = static_cast<int>(location.GetStatus()); std::exchange(m_Status, status) != status)
      spdlog::info("Positions: {}", kStates[status]);
    const engine::Fix fix = location.GetData();
    // A time of 0 stands for no position. Any other time is logged once, however many updates see
    // the same position.
    if (fix.time != 0 && std::exchange(m_Time, fix.time) != fix.time)
      spdlog::info("{}, {}, {}", fix.time, fix.place.latitude, fix.place.longitude);
  }

 private:
  int m_Status = -1;
  std::int64_t m_Time = 0;
};

}  // namespace

void AddMapPages(const Tools& tools) {
  MapView& view = tools.mapView;
  MapWalk& walk = tools.mapWalk;
  Page& map = tools.menu.page("Map");
  map.AddSwitch("Every click walks there", false, [&walk](bool isOn) { walk.everyClick = isOn; });
  // The slider shows km/h, the walk stores metres per second: 90 km/h become 25.
  map.AddSlider("Speed, km/h", {1, 200, walk.metresPerSecond * 3.6f},
                [&walk](float speed) { walk.metresPerSecond = speed / 3.6f; });
  map.AddSwitch("Camera, player and blocks in figures", false,
                [&view](bool isOn) { view.showsFigures = isOn; });
  map.AddSwitch("Names of the blocks", false, [&view](bool isOn) { view.showsBlockIds = isOn; });
  map.AddSwitch("States of the blocks", false, [&view](bool isOn) { view.showsBlockStates = isOn; });
  map.AddSwitch("What takes taps", false, [&view](bool isOn) { view.m_Wires->object().SetActive(isOn); });
  FixLog& fixes = tools.menu.object().Add<FixLog>();
  // The component begins disabled, as the switch below begins in the off position.
  fixes.SetEnabled(false);
  map.AddSwitch("Positions in the log", false, [&fixes](bool isOn) { fixes.SetEnabled(isOn); });
  map.AddButton("Warn of the speed", [] { ui::SpeedAlertWindow::Show(nullptr); });
  map.AddSwitch("Drags tilt the other way", true, [](bool isOn) { GestureInput::pitchingDirection = isOn; });

  Page& places = tools.menu.page("Places");
  for (const Location& location : ReadLocations()) {
    // The handler keeps its own copies, because the list of locations is a temporary that ends
    // with the loop. In the file, x is the latitude and y the longitude, the order in which the
    // point takes them.
    places.AddButton(location.name, [tools, place = engine::GeoPoint{location.x, location.y}] {
      tools.mapWalk.guide().GoTo(place, Guide::kLeap);
      // There may be no figure at the time of the press; the guide has moved all the same, and
      // only the camera is left alone.
      if (auto* character = field::PlayerFigure()) character->TakeCamera();
      tools.menu.Close();
    });
  }
}

}  // namespace devtools

namespace framework {
// Instantiates the template for this type here, after the descriptions it needs. It has to stand
// in the template's own namespace or one around it.
template const Shape& ShapeOf<devtools::Locations>();
}  // namespace framework
