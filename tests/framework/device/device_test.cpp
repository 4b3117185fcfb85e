#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/scene/object.h"
#include "framework/device/clipboard.h"
#include "framework/device/permission_object.h"
#include "framework/device/vibrate.h"
#include "tests/engine/services/temp_folder.h"

namespace framework {
namespace {

using engine::Permission;
using engine::PermissionAnswer;
using testing::ElementsAre;
using testing::IsEmpty;

// A phone whose player answers what the test says.
struct Phone : engine::Device {
  const engine::DeviceFacts& facts() const override { return deviceFacts; }
  void CheckPermission(Permission, std::function<void(PermissionAnswer)> reply) override {
    engine::Engine::Current().Post([reply, answer = answer] { reply(answer); });
  }
  void Vibrate(std::int64_t milliseconds) override { vibrations.push_back(milliseconds); }
  void OpenSettings() override {}
  void SetClipboard(const std::string& text) override { clipboard = text; }
  void KeepAwake(bool) override {}
  bool OpenAddress(const std::string&) override { return false; }

  engine::DeviceFacts deviceFacts;
  PermissionAnswer answer = PermissionAnswer::Granted;
  std::string clipboard;
  std::vector<std::int64_t> vibrations;
};

struct DeviceTest : testing::Test {
  DeviceTest() { services.device = phone; }
  engine::TempFolder folder;
  engine::Engine engine;
  engine::Services services{engine, {.app = "walkmap", .version = "1.1.1.374", .dataDir = folder.path}};
  std::shared_ptr<Phone> phone = std::make_shared<Phone>();
};

TEST_F(DeviceTest, EveryPermissionAnswerHasItsCallback) {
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

TEST_F(DeviceTest, VibratesAtPaintingWhereThePlayerWantsIt) {
  Vibrate::SetEnableMode(false);
  Vibrate::VibratePaint();
  EXPECT_THAT(phone->vibrations, IsEmpty());
  Vibrate::SetEnableMode(true);
  Vibrate::VibratePaint();
  Vibrate::Play(300);
  EXPECT_THAT(phone->vibrations, ElementsAre(20, 300));
  Vibrate::SetEnableMode(false);
}

TEST_F(DeviceTest, CopiesToTheClipboard) {
  Clipboard::SetText("ABC-123");
  EXPECT_EQ(phone->clipboard, "ABC-123");
}

}  // namespace
}  // namespace framework
