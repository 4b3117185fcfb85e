#include <fmt/format.h>
#include <gmock/gmock.h>

#include "app/analytics/analytics.h"
#include "tests/engine/services/temp_folder.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Analytics = Analytics;

// Records the events as text, with quotes around strings but not around numbers.
struct Record : engine::Analytics {
  void Start(std::function<void(bool)>) override {}
  void LogEvent(const std::string& event, const std::vector<Parameter>& parameters) override {
    std::string line = event;
    for (const auto& [name, value] : parameters) {
      const auto* text = std::get_if<std::string>(&value);
      line += text ? fmt::format(" {}=\"{}\"", name, *text)
                   : fmt::format(" {}={}", name, std::get<std::int64_t>(value));
    }
    lines.push_back(line);
  }
  void SetCurrentScreen(const std::string& name, const std::string& className) override {
    lines.push_back("screen " + name + " " + className);
  }
  void SetUserProperty(const std::string& name, const std::string& value) override {
    lines.push_back(name + ": " + value);
  }
  void SetUserId(const std::string&) override {}
  void ReportException(const std::string&) override {}
  void CatchExceptions() override {}
  std::vector<std::string> lines;
};

TEST(Analytics, ReportsOnceTheServiceIsReady) {
  engine::TempFolder folder;
  engine::Engine engine;
  engine::Services services{engine, {.app = "walkmap", .version = "1.1.1.374", .dataDir = folder.path}};
  const auto record = std::make_shared<Record>();
  services.analytics = record;
  const auto play = [] {
    Analytics::SetCurrentScreen("Home", "Map");
    Analytics::SetUserPropertyPlayerRank(12);
    Analytics::LogLogin("Google");
    Analytics::LogRankup(12);
    Analytics::LogCheckinSpot("77", 3);
    Analytics::LogEarnVirtualCurrency(Analytics::EarnType::Harvest, 5'000'000'000);
    Analytics::LogSpendVirtualCurrency("10_notes", 10);
  };
  play();
  EXPECT_THAT(record->lines, IsEmpty());
  Analytics::ready = true;
  play();
  Analytics::ready = false;
  EXPECT_THAT(
      record->lines,
      ElementsAre("screen Home Map", "player_rank: 12", "login method=\"Google\"", "level_up level=12",
                  "qmr_checkin_spot spot_id=\"77\" sum_checkin_count=3",
                  "earn_virtual_currency virtual_currency_name=\"walk_stone\" earn_type=\"harvest\" "
                  "value=5000000000",
                  "spend_virtual_currency virtual_currency_name=\"walk_stone\" spend_type=\"10_notes\" "
                  "value=10"));
}

}  // namespace
}  // namespace app
