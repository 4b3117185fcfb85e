// Measures the cost of a request in the frame that sends it: its body and the text for its signature.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "framework/records/signing.h"
#include "framework/text/sha256.h"

namespace {

using namespace framework;

enum class Wow { Wow, WalkStone };
// Boost.Describe knows just the names listed here, so a new enumerator has to be added to this
// line too. The same holds for the members in the struct macros below.
BOOST_DESCRIBE_ENUM(Wow, Wow, WalkStone)

struct Visit {
  std::vector<std::string> blockIds;
  std::optional<Wow> useWowType;
};
BOOST_DESCRIBE_STRUCT(Visit, (), (blockIds, useWowType))

struct Point {
  // `std::vector<Point>(1000)` takes these defaults, so the measured walk consists of a thousand
  // equal points.
  double lng = 139.767125, lat = 35.681236;
  std::uint64_t timestamp = 1650000000000;
  float radius = 30;
  bool foreground = false;
};
BOOST_DESCRIBE_STRUCT(Point, (), (lng, lat, timestamp, radius, foreground))

Visit MakeVisit(int blocks) {
  Visit visit;
  // Pads the number to seven digits, so every id has twelve characters: `i` = 2 gives 15838 and
  // thus "131010015838". The width holds up to `i` = 1262; `useWowType` stays empty.
  for (int i = 0; i < blocks; ++i) visit.blockIds.push_back(fmt::format("13101{:07}", i * 7919));
  return visit;
}

template <class T>
void WriteAndSign(benchmark::State& state, const T& record) {
  for (auto _ : state) {
    const std::string body = Json<T>::Serialize(record);
    // `StringToSign` takes the record, not `body`, so each iteration goes through the record
    // twice. `DoNotOptimize` keeps the compiler from dropping the unused hash.
    benchmark::DoNotOptimize(Sha256(StringToSign(record)));
    state.counters["bytes"] = static_cast<double>(body.size());
  }
}

template <class T>
void Read(benchmark::State& state, const T& record) {
  // Serialized once ahead of the loop, so the time covers parsing alone.
  const std::string text = Json<T>::Serialize(record);
  for (auto _ : state) benchmark::DoNotOptimize(Json<T>::Deserialize(text));
}

BENCHMARK_CAPTURE(WriteAndSign, visit_of_100_blocks, MakeVisit(100))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(WriteAndSign, walk_of_1000_points, std::vector<Point>(1000))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Read, visit_of_100_blocks, MakeVisit(100))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Read, walk_of_1000_points, std::vector<Point>(1000))->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
