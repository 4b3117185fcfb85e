#include "server/state_file.h"

#include <fmt/chrono.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <zlib.h>

#include <chrono>
#include <ctime>
#include <exception>
#include <fstream>
#include <stdexcept>
#include <vector>

#include "engine/files/files.h"
#include "server/routes/routes.h"
#include "server/upgrade.h"

namespace server {

namespace fs = std::filesystem;

namespace {

// Returns a checksum of a file that this program hasn't opened as a database: closing the file releases all
// of the program's locks on it, and other programs could then harm the database.
std::string SumOf(const fs::path& file) {
  std::ifstream bytes(file, std::ios::binary);
  std::vector<char> part(1 << 20);
  uLong sum = 0;
  while (bytes.read(part.data(), std::ssize(part)) || bytes.gcount() > 0)
    sum = crc32_z(sum, reinterpret_cast<const Bytef*>(part.data()), size_t(bytes.gcount()));
  return std::to_string(sum);
}

}  // namespace

// If the file has disappeared, or was emptied, the copy takes its place. An empty world would overwrite it.
StateFile::StateFile(fs::path file)
    : file_(std::move(file)), copy_(file_.string() + ".copy"), sum_(file_.string() + ".sum") {
  std::error_code none;
  const bool isGone = !fs::exists(file_, none) || fs::is_empty(file_, none);
  if (isGone && fs::exists(copy_, none)) {
    GoOnWithoutIt();
  } else {
    Open();
  }
}

StateFile::~StateFile() {
  copying_ = {};  // waits for it
  if (!store_) return;
  try {
    KeepCopy();
  } catch (const DamagedFile& damage) {
    Close(damage);  // the next start asks the player whether to go on
    return;
  }
  store_.reset();
  std::error_code none;
  if (IsOfNow(copy_) && engine::WriteFile(sum_, SumOf(file_)))
    fs::last_write_time(sum_, fs::last_write_time(file_, none), none);
}

void StateFile::Open() {
  const bool isCopied = IsOfNow(copy_) && IsOfNow(sum_);
  try {
    // A player may have put the copy back.
    if (isCopied && engine::ReadFile(sum_) != SumOf(file_) && SumOf(copy_) != SumOf(file_))
      throw DamagedFile("the disk has changed it");
    store_ = std::make_unique<Store>(file_);
    if (!isCopied) KeepCopy();  // first, because this detects unreadable data
    Upgrade(*store_);
    ForgetAnswers("*", kForGood);
    for (const Route& route : AllRoutes(true)) {
      if (route.kind == Route::ForgetsAnswers)
        ForgetAnswers(fmt::format("{} {} *", route.method, route.path), kDay);
    }
  } catch (const DamagedFile& damage) {
    Close(damage);
  }
}

void StateFile::ForgetAnswers(const std::string& requests, int64_t age) {
  store_->Run(
      "DELETE FROM answers WHERE request GLOB ? AND "
      "time < (SELECT max(time) FROM answers WHERE time <= unixepoch()) - ?",
      requests, age);
}

void StateFile::Close(const DamagedFile& damage) {
  spdlog::error("{} is damaged: {}", file_.string(), damage.what());
  store_.reset();
  copying_ = {};
}

// Whether a copy, or a checksum, was made of the file as it is now. Copying the photos of some years takes
// seconds, and the game waits for the server.
bool StateFile::IsOfNow(const fs::path& copy) const {
  std::error_code none;
  return fs::exists(copy, none) && !fs::exists(file_.string() + "-wal", none) &&
         fs::last_write_time(copy, none) == fs::last_write_time(file_, none);
}

void StateFile::KeepDailyCopy(std::chrono::system_clock::time_point now) {
  using namespace std::chrono_literals;
  if (copying_.valid() && copying_.wait_for(0s) == std::future_status::ready) copying_.get();
  if (!copied_) copied_ = now;
  if (copying_.valid() || std::chrono::abs(now - *copied_) < 24h) return;
  copied_ = now;
  copying_ = std::async(std::launch::async, [this] { KeepCopy(); });
}

// Uses a connection of its own, so that the players can go on meanwhile.
void StateFile::KeepCopy() const {
  if (file_.empty()) return;
  const fs::path part = copy_.string() + ".part";
  std::error_code none;
  fs::remove(sum_, none);
  // An incomplete copy would keep the disk full.
  const std::shared_ptr<void> tidy(nullptr, [&](void*) {
    for (const char* end : {"", "-journal"}) fs::remove(part.string() + end, none);
  });
  try {
    Store store(file_);
    store.Check();                                // even if there is no room for a copy
    constexpr std::uintmax_t kReserve = 8 << 20;  // bytes that the players may need meanwhile
    if (fs::space(file_).available < fs::file_size(file_) + kReserve)
      throw std::runtime_error("the disk has no room for it");
    store.WriteCopy(part);
    fs::last_write_time(part, fs::last_write_time(file_));
    fs::rename(part, copy_);
  } catch (const DamagedFile&) {
    throw;
  } catch (const std::exception& error) {  // for example a full disk; the old copy stays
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
