// Shows how much of each kind of way is recognised as walking, with one column for each kind of recorder. The
// limits in server/legs.cpp depend on each other: a change that improves one way may halve another, or the
// same way with another recorder.
//
// To compare two versions, save the table of the first one in a file and pass its name to the second one,
// which then prints the differences.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <string>
#include <vector>

#include "bench/length.h"
#include "server/legs.h"
#include "tests/support/ways.h"

namespace {

using ways::Kind;
using ways::Way;

struct Row {
  const char *name, *way;
};
const struct {
  const char* title;
  std::vector<Row> rows;
} kGroups[] = {{"On foot: counted, in % of the distance",
                {{"walk", "walk"},
                 {"short streets", "walk through short streets"},
                 {"with a dog", "with a dog: 40 s, 60 s rest"},
                 {"with a child", "with a child: 10 s, 20 s rest"},
                 {"shopping", "sights: 1 minute, 5 rest"},
                 {"100 m and back", "to the next corner and back, one a minute"},
                 {"hike", "hike, by its bends"},
                 {"run", "run, 3.5 m/s, short streets"},
                 {"fast run", "run, 5.2 m/s"},
                 {"runs of 200 m", "runs of 200 m with rests, by its bends"},
                 {"running track", "running track, 3.5 m/s"}}},
               {"On foot before, between and after rides: the same",
                {{"train", "walk, train, walk, one every 2 minutes"},
                 {"express", "walk, express, walk, by its bends"},
                 {"two trains", "two trains, one every 2 minutes"},
                 {"car, walk, car", "there and back by car, one a minute"},
                 {"car, run, car", "by car to a run and back, one every 10 s"}}},
               {"Rides: counted as a walk by mistake, in % of the distance",
                {{"night train", "night train, one every 5 minutes"},
                 {"city bus", "city bus, 25 km/h"},
                 {"bus with stops", "bus with stops"},
                 {"car, red lights", "car between red lights"},
                 {"bicycle", "bicycle, 7 m/s"}}},
               {"At rest: counted by mistake, in metres an hour",
                {{"office", "at a desk in town"},
                 {"home, 10 m off", "at home, 10 m off"},
                 {"home, 20 m off", "at home, 20 m off"}}}};

constexpr struct {
  const char* name;
  void (*record)(Way&);
} kRecorders[] = {{"1", [](Way&) {}},
                  {"10", [](Way& way) { way.every = 10; }},
                  {"30", [](Way& way) { way.every = 30; }},
                  {"60", [](Way& way) { way.every = 60; }},
                  {"120", [](Way& way) { way.every = 120; }},
                  {"300", [](Way& way) { way.every = 300; }},
                  {"mix", [](Way& way) { way.every = 20, way.upTo = 60; }},
                  {"20", [](Way& way) { way.apart = 20; }},
                  {"30", [](Way& way) { way.apart = 30; }},
                  {"50", [](Way& way) { way.apart = 50; }},
                  {"2", [](Way& way) { way.bends = 2; }},
                  {"3", [](Way& way) { way.bends = 3; }},
                  {"5", [](Way& way) { way.bends = 5; }},
                  {"8", [](Way& way) { way.bends = 8; }},
                  {"nap", [](Way& way) { way.awake = 20; }}};
constexpr const char* kHead =
    "A position             every ... seconds         ... metres   off a line by ... m\n";
constexpr const char* kLegend = "mix: every 20 to 60 seconds. nap: every second, but for 100 of each 120.\n";
constexpr int kName = 17, kWidth = 4;  // widths of the table's columns in characters

Way Recorded(Way way, void (*record)(Way&)) {
  way.every = 1;
  way.apart = way.bends = 0;
  if (way.kind != Kind::Rest) {  // gives all recorders the same error
    way.wanders = 4;
    way.stays = .98;
    way.trembles = 1;
  }
  record(way);
  return way;
}

double Walked(const Way& way, unsigned seed) {
  constexpr double kFastestRun = 8;
  std::vector<server::WayPoint> points;
  for (const auto& [second, lat, lng] : way.Positions(seed)) points.push_back({second, {lat, lng}, 20});
  double metres = 0;
  for (const server::Leg& leg : server::FindLegs(points, kFastestRun))
    if (leg.kind == server::Leg::Walk) metres += leg.metres;
  return metres;
}

int Figure(const Way& way) {
  const int seeds = Length(6, 1);
  double metres = 0;
  for (int seed = 0; seed < seeds; ++seed) metres += Walked(way, unsigned(seed)) / seeds;
  return int(std::lround(way.kind == Kind::Rest ? metres * 3600 / way.seconds : metres * 100 / way.metres));
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> earlier;
  if (count > 1) {
    std::ifstream file(arguments[1]);
    for (std::string line; std::getline(file, line);) earlier.push_back(line);
  }
  fmt::print("{}{:{}}", kHead, "", kName);
  for (const auto& recorder : kRecorders) fmt::print("{:>{}}", recorder.name, kWidth);
  fmt::print("\n");
  for (const auto& [title, rows] : kGroups) {
    fmt::print("{}\n", title);
    for (const Row& row : rows) {
      const std::string name = fmt::format("  {:{}}", row.name, kName - 2);
      const auto before = std::ranges::find_if(earlier, [&](auto& line) { return line.starts_with(name); });
      fmt::print("{}", name);
      for (size_t i = 0; i < std::size(kRecorders); ++i) {
        const int now = Figure(Recorded(ways::Named(row.way), kRecorders[i].record));
        if (before == earlier.end()) {
          fmt::print("{:{}}", now, kWidth);
        } else {
          fmt::print("{:+{}}", now - std::stoi(before->substr(kName + kWidth * i, kWidth)), kWidth);
        }
      }
      fmt::print("\n");
    }
  }
  fmt::print("{}", kLegend);
}
