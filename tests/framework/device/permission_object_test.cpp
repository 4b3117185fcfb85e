#include "framework/device/permission_object.h"

#include <gmock/gmock.h>

#include "engine/scene/object.h"
#include "engine/services/services.h"
#include "tests/engine/services/phone.h"
#include "tests/engine/services/temp_folder.h"

namespace framework {
namespace {

using engine::PermissionAnswer;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(PermissionObject, EveryAnswerHasItsCallback) {
  const engine::TempFolder folder;
  engine::Engine engine;
  engine::Services services{engine, {.app = "walkmap", .version = "1.1.1.374", .dataDir = folder.path}};
  const auto phone = std::make_shared<engine::Phone>();
  services.device = phone;
  auto& permissions = engine::Object::Create("permissions").Add<PermissionObject>();
  std::vector<std::string> heard;
  const auto note = [&](const char* what) { return [&heard, what] { heard.push_back(what); }; };
  permissions.onCameraPermissionGranted = note("camera granted");
  permissions.onCameraPermissionRestricted = note("camera restricted");
  permissions.onCameraPermissionDenied = note("camera denied");
  permissions.onLocationPermissionGranted = note("location granted");
  permissions.onLocationPermissionRestricted = note("location restricted");
  permissions.onLocationPermissionReduced = note("location reduced");
  for (const auto answer : {PermissionAnswer::Granted, PermissionAnswer::Restricted, PermissionAnswer::Denied,
                            PermissionAnswer::Reduced}) {
    phone->answer = answer;
    permissions.CheckPermission_CAMERA();
    permissions.CheckPermission_LOCATION();
  }
  EXPECT_THAT(heard, IsEmpty()) << "answers come later";
  engine.Step(.03f);
  EXPECT_THAT(heard, ElementsAre("camera granted", "location granted", "camera restricted",
                                 "location restricted", "camera denied", "location reduced"));

  permissions.CheckPermission_CAMERA();
  engine::Destroy(permissions.object());
  engine.Step(.03f);
  engine.Step(.03f);
  EXPECT_EQ(heard.size(), 6u) << "nobody is left to hear it";
}

}  // namespace
}  // namespace framework
