// Measures a lookup in a cache of 50,000 files, and the first use after a start.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <random>

#include "framework/cache/file_cache.h"

namespace {

using framework::FileCache;
using Clock = std::chrono::steady_clock;
constexpr int kFiles = 50000;

// Puts 200 URLs in each folder: 12345 gives 15/61/145. Different numbers give different URLs, so a
// number stands for one cached file.
std::string Url(int i) { return fmt::format("https://tiles/blocks/15/{}/{}", i / 200, i % 200); }

// The one cache, "map", takes every URL that Url makes. 50 << 20 is 52,428,800, slightly more than
// the 50,000,000 bytes that FullCache writes.
void Start() {
  FileCache::Initialize(
      {{"map", {[](std::string_view url) { return url.starts_with("https://tiles"); }, 50 << 20, true}}});
}

struct FullCache {
  FullCache() {
    std::string name = std::filesystem::temp_directory_path() / "walkmap-bench-XXXXXX";
    // mkdtemp replaces the six X in place, so the name must be a writable string.
    directory = ::mkdtemp(name.data());
    FileCache::SetLocation({directory});
    Start();
    const auto expire = std::chrono::system_clock::now() + std::chrono::hours(1);
    for (int i = 0; i < kFiles; ++i) {
      const auto path = FileCache::GetCacheFilePath(Url(i));
      // The temporary stream closes at the end of this statement, so the file is complete before
      // its entry is added.
      std::ofstream(path) << std::string(1000, 'x');
      FileCache::AddCacheDBEntry(Url(i), path, expire);
    }
  }
  ~FullCache() {
    // The cache is closed before its folder disappears.
    FileCache::Finalize();
    std::filesystem::remove_all(directory);
  }
  std::filesystem::path directory;
};

// The first benchmark to call this fills the cache; later calls find it ready and do nothing. All
// benchmarks share it until the program ends, including the files that RecordAndEvict adds.
void Prepare() { static FullCache cache; }

void Lookup(benchmark::State& state) {
  Prepare();
  // The fixed seed gives each run the same order of lookups.
  std::mt19937 random(1);
  std::vector<double> times;
  int hits = 0;
  for (auto _ : state) {
    const std::string url = Url(static_cast<int>(random() % kFiles));
    // The clock starts after the URL is built, so median_us covers HasCache alone.
    const auto start = Clock::now();
    hits += FileCache::HasCache(url);
    times.push_back(std::chrono::duration<double, std::micro>(Clock::now() - start).count());
  }
  std::nth_element(times.begin(), times.begin() + times.size() / 2, times.end());
  state.counters["median_us"] = times[times.size() / 2];
  state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(times.size());
}
BENCHMARK(Lookup)->Iterations(100000);

// Adds files to a full cache, so that each new file evicts old ones.
void RecordAndEvict(benchmark::State& state) {
  Prepare();
  const auto expire = std::chrono::system_clock::now() + std::chrono::hours(1);
  // Starts after the last number used by FullCache, so each URL is new: the first is 15/250/0.
  int i = kFiles;
  for (auto _ : state) {
    const auto path = FileCache::GetCacheFilePath(Url(i));
    std::ofstream(path) << std::string(3000, 'x');
    FileCache::AddCacheDBEntry(Url(i), path, expire);
    ++i;
  }
}
BENCHMARK(RecordAndEvict)->Iterations(2000)->Unit(benchmark::kMicrosecond);

void StartWithFullCache(benchmark::State& state) {
  Prepare();
  for (auto _ : state) {
    // Each round times closing and opening together, and leaves the cache open for the next round
    // and for ~FullCache.
    FileCache::Finalize();
    Start();
  }
}
BENCHMARK(StartWithFullCache)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
