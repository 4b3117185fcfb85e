#include "app/system_ui/system_ui.h"

#include <gmock/gmock.h>

#include "app/resources/resource_loader.h"
#include "engine/canvas/canvas.h"
#include "engine/input/input.h"
#include "engine/services/services.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/support/log_guard.h"
#include "ui/roots/back_key.h"

namespace App::UI {
namespace {

using engine::Object;
using Fwk::Scene::BackKey;
using testing::ElementsAre;

// The player's choice is up to the test.
struct FakePickers : engine::Pickers {
  void PickDate(const std::string& date, const std::string&, const std::string& latest, Answer a) override {
    asked = date + " to " + latest;
    answer = std::move(a);
  }
  void PickTime(const std::string& date, Answer a) override {
    asked = date;
    answer = std::move(a);
  }
  void PickImage(Answer a) override { answer = std::move(a); }
  std::string PickedImageData() const override { return image; }

  std::string asked, image;
  Answer answer;
};

struct SystemUITest : testing::Test {
  SystemUITest() {
    services.pickers = pickers;
    root.Add<engine::Canvas>();
    auto& catalogue = engine::Catalogue::Current();
    catalogue.AddTemplate("Prefabs/UI/Icon", [](Object&) {});
    ui.m_ConnectingIconPrefab = catalogue.Load<engine::Template>("Prefabs/UI/Icon");
    ui.m_FindRoot = [this] { return &root; };
    ui.m_PlaySound = [this](bool decided) { log.push_back(decided ? "decide" : "cancel"); };
    engine.Step(0);
  }
  bool icon() const { return root.children()[0]->activeSelf(); }

  engine::TempFolder folder;
  engine::Engine engine;
  engine::Input input{engine};
  engine::Services services{engine, {.app = "test", .version = "1.0.0.1", .dataDir = folder.path}};
  std::shared_ptr<FakePickers> pickers = std::make_shared<FakePickers>();
  Object& root = Object::Create("Root System");
  BackKey& backKey = Object::Create("back key").Add<BackKey>();
  Fwk::Network::ConnectionManager& connections =
      Object::Create("connections").Add<Fwk::Network::ConnectionManager>();
  Fwk::Core::ResourceLoader& resources = Object::Create("resources").Add<Fwk::Core::ResourceLoader>();
  SystemUI& ui = Object::Create("ui").Add<SystemUI>();
  std::vector<std::string> log;
};

TEST_F(SystemUITest, SignShowsWhileAnybodyConnects) {
  EXPECT_FALSE(icon());
  auto one = SystemUI::AddConnecting(), another = SystemUI::AddConnecting();
  one = nullptr;
  EXPECT_TRUE(icon());
  ui.SetVisibleConnectingIcon(false);
  EXPECT_FALSE(icon());
  ui.SetVisibleConnectingIcon(true);
  another = nullptr;
  EXPECT_FALSE(icon());
  for (int i = 0; i < 2; ++i) connections.Send({.url = "http://127.0.0.1:1/"});
  EXPECT_TRUE(icon());
  ui.ClearAll();
  EXPECT_FALSE(icon());
}

TEST_F(SystemUITest, PickersHoldTheBackKeyUntilTheirAnswer) {
  using namespace std::chrono;
  const auto noon = local_days(2024y / 2 / 29) + 12h;
  std::optional<local_seconds> date;
  const auto set = [&](local_seconds value) {
    EXPECT_FALSE(backKey.isLocked());
    date = value;
  };
  ui.NativeDatePickerDialog(noon, set);
  EXPECT_EQ(pickers->asked, "2024-02-29 12:00 to 2038-01-19 12:14");
  EXPECT_TRUE(backKey.isLocked());
  pickers->answer.yes("2024-03-01 12:00");
  EXPECT_EQ(date, local_days(2024y / 3 / 1) + 12h);

  ui.NativeTimePickerDialog(noon, set);
  EXPECT_TRUE(backKey.isLocked());
  date.reset();
  pickers->answer.no();
  EXPECT_FALSE(backKey.isLocked());
  EXPECT_EQ(date, std::nullopt);
  EXPECT_THAT(log, ElementsAre("decide", "cancel"));

  Object::Create("clock").Add<General::TimeManager>();
  EXPECT_EQ(SystemUI::RoundToMinMax(noon), noon);
  EXPECT_EQ(SystemUI::RoundToMinMax(local_days(2040y / 1 / 1)),
            General::TimeManager::UnixTimeToDate(2'147'483'647));
  EXPECT_EQ(SystemUI::RoundToMinMax(local_days(1960y / 1 / 1)), General::TimeManager::UnixTimeToDate(0));
}

TEST_F(SystemUITest, EveryPickedPictureIsAnswered) {
  const struct {
    const char *chosen, *bytes, *result;
  } kCases[] = {
      {"cat.png", "bytes", "cat.png: bytes"}, {"gone.png", "", "gone.png: none"}, {nullptr, "", ": none"}};
  for (const auto& c : kCases) {
    std::string result;
    ui.NativeImagePickerDialog([&](const std::string& name, const std::optional<std::string>& data) {
      result = name + ": " + data.value_or("none");
    });
    EXPECT_TRUE(backKey.isLocked());
    pickers->image = c.bytes;
    c.chosen != nullptr ? pickers->answer.yes(c.chosen) : pickers->answer.no();
    EXPECT_EQ(result, c.result);
    EXPECT_FALSE(backKey.isLocked());
  }
}

}  // namespace
}  // namespace App::UI
