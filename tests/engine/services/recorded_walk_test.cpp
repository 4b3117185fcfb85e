#include <fmt/chrono.h>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <glm/geometric.hpp>

#include "engine/services/fixes.h"
#include "tests/engine/services/home_town.h"

namespace engine {
namespace {

using Flaw = RecordedWalk::Flaw;
using testing::SizeIs;

constexpr std::int64_t kMorning = 1'714'550'400'000;  // 2024-05-01, eight in the morning

std::string Point(const GeoPoint& place, std::int64_t milliseconds) {
  return fmt::format(R"(<trkpt lat="{}" lon="{}"><ele>3</ele><time>{:%Y-%m-%dT%H:%M:%S}Z</time></trkpt>)",
                     place.latitude, place.longitude, fmt::gmtime(milliseconds / 1000));
}
std::string Gpx(const std::string& points) {
  return R"(<gpx xmlns="http://www.topografix.com/GPX/1/1"><trk><trkseg>)" + points + "</trkseg></trk></gpx>";
}
double Metres(const std::vector<Fix>& way) {
  double metres = 0;
  for (std::size_t i = 1; i < way.size(); ++i) metres += glm::length(Way(way[i - 1].place, way[i].place));
  return metres;
}

TEST(RecordedWalk, SaysWhatIsWrongWithAFile) {
  const std::string noTime = R"(<gpx><trk><trkpt lat="34.6" lon="133.7"/></trk></gpx>)";
  const std::string bomb = R"(<!DOCTYPE x [<!ENTITY a "ha"><!ENTITY b "&a;&a;&a;&a;">]><gpx>&b;</gpx>)";
  const std::string secret = R"(<!DOCTYPE x [<!ENTITY a SYSTEM "file:///etc/passwd">]><gpx>&a;</gpx>)";
  std::string deep;
  for (int i = 0; i < 200'000; ++i) deep += "<trk>";
  const struct {
    const char* what;
    std::string text;
    Flaw flaw;
  } cases[] = {
      {"nothing", "", Flaw::NoTrack},
      {"FIT", std::string("\x0e\x10\xd9\x07\0\0\0\0.FIT", 12), Flaw::NoTrack},
      {"TCX", "<TrainingCenterDatabase><Trackpoint><Time>2024-05-01T08:00:00Z</Time></Trackpoint>",
       Flaw::NoTrack},
      {"entities", bomb, Flaw::NoTrack},
      {"another file in it", secret, Flaw::NoTrack},
      {"without an end", deep, Flaw::NoTrack},
      {"nowhere", Gpx(Point({95, 10}, kMorning)), Flaw::NoTrack},
      {"a drawn route", noTime, Flaw::NoTimes},
      {"cut short", Gpx(Point(kHomeTown, kMorning)).substr(0, 170), Flaw::None},
  };
  for (const auto& c : cases) EXPECT_EQ(RecordedWalk::Read(c.text).flaw, c.flaw) << c.what;
  for (const char* file : {"/dev/zero", "/tmp"})
    EXPECT_EQ(RecordedWalk::Load(file).flaw, Flaw::NoTrack) << file;
  EXPECT_EQ(RecordedWalk::Load("no/such/file.gpx").flaw, Flaw::NoFile);
}

TEST(RecordedWalk, ReadsFilesAsDevicesWriteThem) {
  const auto with = [](const char* time) {
    return fmt::format("<gpx><trkpt lat=\"34.596\" lon=\"133.7716\"><time>{}</time></trkpt></gpx>", time);
  };
  const std::string plain = with("2024-05-01T08:00:00Z");
  std::string wide = "\xff\xfe";
  for (const char c : plain) wide += {c, '\0'};
  const struct {
    const char* what;
    std::string text;
  } cases[] = {
      {"universal time", plain},
      {"milliseconds", with("2024-05-01T08:00:00.000Z")},
      {"a zone", with("2024-05-01T17:00:00.000+09:00")},
      {"a zone without a colon", with("2024-05-01T17:00:00+0900")},
      {"a zone of hours", with("2024-05-01T17:00:00+09")},
      {"a zone in the west", with("2024-05-01T04:30:00-0330")},
      {"no seconds", with("2024-05-01T08:00Z")},
      {"no seconds, and a zone", with("2024-05-01T17:00+09:00")},
      {"no zone", with("2024-05-01T05:00:00")},
      {"a blank", with("2024-05-01 05:00:00")},
      {"lines of its own", with("\r\n  2024-05-01T08:00:00Z\r\n")},
      {"a prefix", R"(<gpx:gpx xmlns:gpx="http://www.topografix.com/GPX/1/1"><gpx:trk><gpx:trkseg>
                      <gpx:trkpt lon='133.7716' lat='34.596'><gpx:time>2024-05-01T08:00:00Z</gpx:time></gpx:trkpt>)"},
      {"two bytes a letter", wide},
      {"a mark at the start", "\xef\xbb\xbf" + plain},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const RecordedWalk walk = RecordedWalk::Read(c.text, std::chrono::hours(-3));
    ASSERT_THAT(walk.fixes, SizeIs(1));
    EXPECT_EQ(walk.fixes[0].time, kMorning);
    EXPECT_EQ(walk.fixes[0].place, kHomeTown);
  }
}

// A recorder may stop anywhere. What it has written must have the same times as in the finished file;
// otherwise that would count as another walk.
TEST(RecordedWalk, OfAnUnfinishedFileIsTheBeginningOfTheWhole) {
  std::string file = "<gpx><trk><trkseg>";
  for (const char* time : {"2024-05-01T08:11:12Z", "2024-05-01 17:13:14.567", "2024-05-01T18:15:16+10:00"})
    file += fmt::format(R"(<trkpt lat="34.596" lon="133.7716"><ele>3</ele><time>{}</time></trkpt>)", time);
  std::string wide;
  for (const char c : file) wide += {c, '\0'};
  for (const std::string& whole : {file, "\xff\xfe" + wide}) {
    const auto read = [&](std::size_t size) {
      return RecordedWalk::Read(whole.substr(0, size), std::chrono::hours(9)).fixes;
    };
    const std::vector<Fix> all = read(whole.size());
    ASSERT_THAT(all, SizeIs(3));
    for (std::size_t size = 0; size < whole.size(); ++size) {
      const std::vector<Fix> fixes = read(size);
      ASSERT_LE(fixes.size(), all.size());
      for (std::size_t i = 0; i < fixes.size(); ++i) {
        EXPECT_EQ(fixes[i].time, all[i].time) << whole.substr(0, size);
        EXPECT_EQ(fixes[i].place, all[i].place) << whole.substr(0, size);
      }
    }
  }
}

// The file has the parts before and after a pause in the wrong order.
TEST(RecordedWalk, HoldsAllItsPartsInTheOrderOfTheirTimes) {
  std::string parts[2];
  for (int second = 0; second < 600; ++second)
    parts[second / 300] += Point(kHomeTown + GeoPoint{second * 1.4 / 110'925, 0}, kMorning + second * 1000);
  const RecordedWalk walk = RecordedWalk::Read(Gpx(parts[1] + "</trkseg><trkseg>" + parts[0]));
  EXPECT_EQ(walk.fixes.front().time, kMorning);
  EXPECT_TRUE(std::ranges::is_sorted(walk.fixes, std::less_equal<>(), &Fix::time));
  EXPECT_NEAR(Metres(walk.fixes), 600 * 1.4, 15);
}

}  // namespace
}  // namespace engine
