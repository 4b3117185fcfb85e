// Measures the time that the start of the game spends on master data, and the memory of the tables: all 32
// tables from cached files to a usable store, with 20,000 texts and 1,000 rows in each other table.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <filesystem>
#include <fstream>

#include "masterdata/forms/message.h"
#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"

using namespace masterdata;

namespace {

constexpr int kTexts = 20000, kOtherRows = 1000;

// Creates rows with ids of eight digits, small other numbers, and texts as long as a description.
template <class Row>
std::vector<Row> MakeRows(int count) {
  std::vector<Row> rows(static_cast<std::size_t>(count));
  int number = 0;
  for (Row& row : rows) {
    ++number;
    ForEachField(row, [&]<class Value>(const char* name, Value& value) {
      // As a `string_view`, the name is compared by its characters; `==` on two `const char*`
      // would compare addresses.
      const std::string_view column = name;
      if constexpr (std::is_same_v<Value, std::string>) {
        value = column == "textJa"   ? "歩いた道がそのまま地図になる、今日だけの特別なスキンです。"
                : column == "textEn" ? "A look for today only: the streets you walk become your map."
                                     : "name_" + std::to_string(number);
      } else if constexpr (sizeof(Value) < 4) {
        // Keeps values within 0 to 5 so that they fit fields of one or two bytes: rows 5, 6 and 7
        // get 5, 0 and 1.
        value = static_cast<Value>(number % 6);
      } else {
        // Any wider number whose column name ends in "d" counts as an id. The first row gets
        // 10000001, and `LookUpById` relies on ids running on from there without gaps.
        value = static_cast<Value>(column.ends_with("d") ? 10000000 + number : number);
      }
    });
  }
  return rows;
}

// Owns the folder: the constructor fills it, and the destructor deletes it with everything inside.
struct Files {
  Files() : folder(std::filesystem::temp_directory_path() / "masterdata_bench") {
    std::filesystem::create_directories(folder / "MasterData");
    // `type_identity` carries the row type as an argument, so the lambda can deduce `Row` without
    // a row object.
    ForEachTable<LiveRows>([&]<class Row>(std::type_identity<Row>) {
      const int count = std::is_same_v<Row, TextData> ? kTexts : kOtherRows;
      const std::string bytes = WriteMessage(MakeRows<Row>(count));
      // The temporary stream is destroyed at the end of the statement, which flushes and closes
      // the file before anything reads it.
      std::ofstream(folder / (TableName<Row>() + ".pbf"), std::ios::binary) << bytes;
      size += bytes.size();
    });
    // These files go into the subfolder and aren't added to `size`.
    for (const char* local : {"Sound", "DebugBlockAttribute", "TextColorDefine"}) {
      std::ofstream(folder / "MasterData" / local, std::ios::binary) << std::string(4, '\0');
    }
  }
  ~Files() { std::filesystem::remove_all(folder); }

  std::filesystem::path folder;
  std::size_t size = 0;
};

// The files are written at the first call and shared by later ones, because Google Benchmark may
// run a function several times. They are removed when the program exits.
Files& TheFiles() {
  static Files files;
  return files;
}

std::size_t HeapInUse() {
  const auto info = mallinfo2();
  // Large blocks that malloc maps directly are counted in `hblkhd`, not in `uordblks`, so the sum
  // is needed for big tables.
  return info.uordblks + info.hblkhd;
}

void FromCachedFilesToReady(benchmark::State& state) {
  FolderSource source(TheFiles().folder);
  std::size_t taken = 0;
  for (auto _ : state) {
    const std::size_t before = HeapInUse();
    Database tables({source, source, [] { return 0; }});
    tables.LoadLocal();
    tables.LoadMasterData();
    // A failed load ends the benchmark with an error instead of passing for a fast one.
    if (!tables.ready()) return state.SkipWithError("the store is not ready");
    state.PauseTiming();
    // Has to be read while `tables` is alive, as its memory is freed at the end of the iteration.
    // The pause keeps the reading of the heap out of the time.
    taken = HeapInUse() - before;
    state.ResumeTiming();
  }
  state.counters["files_MB"] = static_cast<double>(TheFiles().size) / 1e6;
  state.counters["memory_MB"] = static_cast<double>(taken) / 1e6;
}
BENCHMARK(FromCachedFilesToReady)->Unit(benchmark::kMillisecond);

void LookUpById(benchmark::State& state) {
  const Table<std::int32_t, TextData> table(MakeRows<TextData>(static_cast<int>(state.range(0))),
                                            &TextData::id);
  int number = 0;
  for (auto _ : state) {
    // 7919 is prime and divides none of the table sizes, so the steps jump around and reach every
    // row before one repeats. With 200 rows, `number` runs 119, 38, 157 and so on. It stays below
    // the row count, so each id looked up exists.
    number = (number + 7919) % static_cast<int>(state.range(0));
    benchmark::DoNotOptimize(table.Find(10000001 + number));
  }
}
BENCHMARK(LookUpById)->Arg(200)->Arg(2000)->Arg(20000);

}  // namespace

BENCHMARK_MAIN();
