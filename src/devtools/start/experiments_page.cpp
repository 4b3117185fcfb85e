#include "app/boot/app_manager.h"
#include "devtools/requests/request_keeper.h"
#include "devtools/start/pages.h"
#include "engine/services/sensors.h"
#include "engine/services/services.h"
#include "network/request/network_error.h"
#include "screens/destinations/inbox.h"

namespace devtools {

namespace {

// Updates the switch for a simulated refusal, which turns off once a request was refused.
class SwitchOfRefusal : public engine::Component {
 public:
  explicit SwitchOfRefusal(std::string path) : path_(std::move(path)) {}
  void OnEnable() override { object().Get<ui::Switch>()->Set(RequestKeeper::WillRefuse(path_), false); }

 private:
  std::string path_;
};

}  // namespace

// Adds controls for situations that are hard to reach: windows that open only after a refusal, by the server
// or by the player, and the sensors of a phone.
void AddExperimentsPage(const Tools& tools) {
  using namespace network::NetworkError;
  constexpr std::tuple<const char*, const char*, const char*> kRefusals[] = {
      {"The next random block fails", "/my/states/random", CONFLICT_STATES_RANDOM},
      {"The next purchase finds too few walk stones", "/my/billingItemsShop", BAD_REQUEST_NOT_ENOUGH_POINTS}};
  Page& page = tools.menu.page("Experiments");
  for (const auto& [words, path, code] : kRefusals) {
    ui::Switch& control =
        page.AddSwitch(words, false, [path = std::string(path), code = std::string(code)](bool isOn) {
          if (isOn) return RequestKeeper::RefuseNext(path, code);
          RequestKeeper::RefuseNoMore(path);
        });
    control.object().Add<SwitchOfRefusal>(path);
  }
  page.AddSwitch("The inbox opens with its messages", screens::opensMyMessages,
                 [](bool isOn) { screens::opensMyMessages = isOn; });
  page.AddSwitch("Positions aren't allowed", false, [](bool isOn) {
    using engine::PermissionAnswer;
    auto& device = dynamic_cast<engine::Desktop&>(*engine::Services::Current().device);
    device.location = isOn ? PermissionAnswer::Denied : PermissionAnswer::Granted;
    app::AppManager::instance()->permission().CheckPermission_LOCATION();
  });
  // Simulates how the player holds the phone, for the mode in which the map turns with the player.
  auto& phone = *engine::Services::Current().sensors;
  page.AddSlider("The phone lies back, degrees", {0, 90, phone.tilt},
                 [&phone](float degrees) { phone.tilt = degrees; });
  page.AddSlider("It points away from the way, degrees", {0, 360, phone.turn},
                 [&phone](float degrees) { phone.turn = degrees; });
}

}  // namespace devtools
