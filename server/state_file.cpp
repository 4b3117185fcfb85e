#include "server/state_file.h"

#include <fmt/chrono.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <chrono>
#include <ctime>
#include <exception>
#include <fstream>

#include "engine/files/files.h"
#include "framework/text/sha256.h"
#include "server/clock.h"
#include "server/ladder.h"

namespace server {

namespace fs = std::filesystem;

namespace {

// In the head of its files, SQLite counts the changes that are made while nobody plays, and leaves room for
// two numbers of ours: a file at rest carries a sum of itself, and the count for which that holds. So it is
// known wherever it is copied to, and whoever changes it by SQLite breaks nothing.
constexpr size_t kChanges = 24, kSum = 60, kSealed = 68, kSize = 4;
const std::string kNone(kSize, '\0');

bool IsSealed(const std::string& bytes) {
  return bytes.size() > kSealed + kSize && bytes.compare(kSealed, kSize, bytes, kChanges, kSize) == 0;
}

std::string SumOf(std::string bytes) {
  for (const size_t own : {kSum, kSealed}) bytes.replace(own, kSize, kNone);
  return framework::Sha256(bytes).substr(0, kSize);
}

void Write(const fs::path& file, size_t place, const std::string& number) {
  std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(std::streamoff(place)) << number;
}

// Somebody who still reads the file may write the last changes into it later: then it isn't at rest.
void Seal(const fs::path& file) {
  const auto bytes = engine::ReadFile(file);
  if (!bytes || fs::exists(file.string() + "-wal")) return;
  Write(file, kSum, SumOf(*bytes));
  Write(file, kSealed, bytes->substr(kChanges, kSize));
}

// From then on the file may change.
void BreakSeal(const fs::path& file) {
  const auto bytes = engine::ReadFile(file);
  if (!bytes || !IsSealed(*bytes)) return;
  if (bytes->substr(kSum, kSize) != SumOf(*bytes)) throw DamagedFile("it isn't what it was at the end");
  // What lies beside a file at rest is left of another, in whose place it was put.
  for (const char* part : {"-wal", "-shm"}) fs::remove(file.string() + part);
  Write(file, kSealed, kNone);
}

}  // namespace

StateFile::StateFile(fs::path file) : file_(std::move(file)), copy_(file_.string() + ".copy") { Open(); }

StateFile::~StateFile() {
  try {
    if (!store_ || file_.empty()) return;
    KeepCopy();
    store_->Run("PRAGMA journal_mode = DELETE");
    store_.reset();
    Seal(file_);
  } catch (const DamagedFile& damage) {
    Close(damage);                         // the next start asks
  } catch (const std::exception& error) {  // a full disk: the next start finishes what is left
    spdlog::error("{} isn't at rest: {}", file_.string(), error.what());
  }
}

void StateFile::Open() {
  // Seconds before the last time when anybody played. A player may come back after long with something that
  // was never answered. What the game does by itself is only repeated while it runs, and is many times as
  // much.
  constexpr int64_t kDay = 86400, kYear = 365 * kDay;
  try {
    BreakSeal(file_);
    store_ = std::make_unique<Store>(file_);
    KeepCopy();  // first of all, as this finds what can't be read
    FollowClock(*store_, std::time(nullptr));
    MoveToLadder(*store_);
    store_->Run(
        "DELETE FROM answers WHERE time < (SELECT max(time) FROM answers) - "
        "CASE WHEN request GLOB 'PUT /my/states/[vtr]*' AND request NOT GLOB '*/random *' THEN ? ELSE ? END",
        kDay, kYear);
  } catch (const DamagedFile& damage) {
    Close(damage);
  }
}

void StateFile::Close(const DamagedFile& damage) {
  spdlog::error("{} is damaged: {}", file_.string(), damage.what());
  store_.reset();
}

void StateFile::KeepCopy() {
  if (file_.empty()) return;
  const fs::path part = copy_.string() + ".part";
  try {
    store_->WriteCopy(part);
    fs::rename(part, copy_);
  } catch (const DamagedFile&) {
    throw;
  } catch (const std::exception& error) {  // a full disk, say: the old copy stays
    spdlog::error("no copy of {}: {}", file_.string(), error.what());
  }
}

std::string StateFile::Question(bool english) const {
  std::error_code error;
  const auto time = fs::last_write_time(copy_, error);
  const std::tm date =
      error ? std::tm()
            : fmt::localtime(std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(time)));
  if (english) {
    const std::string way = error ? "begin anew"
                                  : fmt::format("go on from the copy of {} {:%b %Y}, {}:{:%M}", date.tm_mday,
                                                date, date.tm_hour, date);
    return fmt::format("The server's file is damaged:\n{}\nYou can {}.\nThe damaged file is kept.",
                       file_.string(), way);
  }
  const std::string way =
      error ? "最初から始められます"
            : fmt::format("{}年{}月{}日 {}:{:%M}の状態から続けられます", date.tm_year + 1900, date.tm_mon + 1,
                          date.tm_mday, date.tm_hour, date);
  return fmt::format("サーバーのファイルが壊れています。\n{}\n{}。\n壊れたファイルは残ります。",
                     file_.string(), way);
}

void StateFile::GoOnWithoutIt() {
  for (const char* part : {"-wal", "-shm", ""}) {
    const fs::path file = file_.string() + part;
    if (fs::exists(file)) engine::SetAside(file);
  }
  std::error_code none;
  fs::rename(copy_, file_, none);
  Open();
}

}  // namespace server
