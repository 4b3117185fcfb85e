#include "network/request/outbox.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/address/address.h"
#include "engine/files/full_folders.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/records/make_shape.h"
#include "framework/text/numbers.h"
#include "network/request/hooks.h"
#include "save/record_file.h"

namespace network {

namespace fs = std::filesystem;

BOOST_DESCRIBE_STRUCT(KeptChange, (),
                      (id, thing, path, signIn, method, body, toSign, place, time, asked, done, refused,
                       subject, field, fileName, mimeType, placeName, draft, refusal, countsByItself,
                       isRefused))

namespace {

fs::path FolderOf(const std::string& playerId) {
  return engine::Services::Current().folders.state / ("changes-" + engine::Escaped(playerId));
}

void RemoveDraft(const KeptChange& change) {
  std::error_code ignored;
  if (!change.draft.empty()) fs::remove(change.file.parent_path().parent_path() / change.draft, ignored);
}

std::vector<Outbox::ChangeRef> ReadAll(const fs::path& folder) {
  std::vector<fs::path> files;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    if (entry.path().extension() == ".change") files.push_back(entry.path());
  }
  std::ranges::sort(files);
  std::vector<Outbox::ChangeRef> changes;
  for (const fs::path& file : files) {
    auto read = save::ReadRecord<KeptChange>(file);
    if (!read) continue;
    changes.push_back(std::make_shared<KeptChange>(std::move(read->first)));
    changes.back()->picture = std::move(read->second);
    changes.back()->file = file;
    RemoveDraft(*changes.back());
  }
  return changes;
}

}  // namespace

bool KeptChange::IsWantedAgain(const std::string& later) const {
  const auto dayOf = [](const std::string& milliseconds) {
    const auto time = framework::ReadNumber<std::int64_t>(milliseconds, 0) / 1000;
    return std::chrono::floor<std::chrono::days>(framework::TimeManager::UnixTimeToDate(time));
  };
  return isFreeDeed() && dayOf(askedAt()) != dayOf(later);
}

// ---- Files

Outbox::Changes& Outbox::Mine() const { return Of(hooks.account->playerId); }

Outbox::Changes& Outbox::Of(const std::string& playerId) const {
  const auto [player, isNew] = players_.try_emplace(playerId);
  if (isNew) player->second = ReadAll(FolderOf(playerId));
  return player->second;
}

Outbox::ChangeRef Outbox::Keep(KeptChange change) {
  Changes& mine = Mine();
  const int last = mine.empty() ? 0 : std::atoi(mine.back()->file.stem().c_str());
  const auto kept = std::make_shared<KeptChange>(std::move(change));
  kept->file = FolderOf(hooks.account->playerId) / fmt::format("{:09}.change", last + 1);
  mine.push_back(kept);
  hasChanged_ = true;
  Write(*kept);
  // If the server has refused the creation of a thing, its later changes are refused too.
  const auto unmade = std::ranges::find_if(mine, [&](const ChangeRef& each) {
    return each->isRefused && each->makesThing() && each->thing == kept->thing;
  });
  if (unmade != mine.end() && *unmade != kept && !kept->body.empty())
    Refuse(ChangeRef(*unmade), (*unmade)->refusal);
  return kept;
}

// Changes that don't fit on the disk stay in memory until they do. The player is told how much space is
// missing.
void Outbox::Write(KeptChange& change) {
  change.isWritten = save::WriteRecord(change.file, change, change.picture);
  if (change.isWritten) return RemoveDraft(change);
  engine::FullFolders::Report(change.file.parent_path(), change.picture.size());
}

void Outbox::OnUpdate() {
  if (std::exchange(hasChanged_, false)) onChange.Raise();
  constexpr double kPause = 1;  // seconds between attempts to write changes to the disk
  if (engine::RealTime() < nextWriting_) return;
  nextWriting_ = engine::RealTime() + kPause;
  WriteRest();
}

void Outbox::OnQuit() { WriteRest(); }

void Outbox::WriteRest() {
  for (auto& [player, changes] : players_) {
    for (const ChangeRef& change : changes) {
      if (!change->isWritten && !engine::FullFolders::Has(change->file.parent_path())) Write(*change);
    }
  }
}

bool Outbox::isWritten() const {
  return std::ranges::all_of(players_, [](const auto& player) {
    return std::ranges::all_of(player.second, &KeptChange::isWritten);
  });
}

void Outbox::Forget(const ChangeRef& change) {
  for (auto& [player, changes] : players_) std::erase(changes, change);
  hasChanged_ = true;
  RemoveDraft(*change);
  std::error_code ignored;
  fs::remove(change->file, ignored);
}

// ---- Changes that the server hasn't answered

std::optional<std::string> Outbox::LastWord(const std::string& thing) const {
  std::optional<std::string> word;
  for (const ChangeRef& change : Mine()) {
    if (!change->isRefused && change->thing == thing && !change->body.empty()) word = change->body;
  }
  return word;
}

bool Outbox::IsOpen(const std::string& thing, std::optional<framework::Method> method) const {
  return std::ranges::any_of(Mine(), [&](const ChangeRef& change) {
    return !change->isRefused && change->thing == thing && method.value_or(change->verb()) == change->verb();
  });
}

Outbox::ChangeRef Outbox::Find(const std::string& id) const {
  const auto found =
      std::ranges::find_if(Mine(), [&](const ChangeRef& each) { return !each->isRefused && each->id == id; });
  return found != Mine().end() ? *found : nullptr;
}

std::vector<Outbox::ChangeRef> Outbox::All() const { return Mine(); }

// Calls `then` as soon as the thing has no unanswered change. Checks in every frame, as long as the session
// lasts.
void Outbox::Await(const std::string& thing, std::function<void()> then) {
  if (!IsOpen(thing)) return framework::Call(then);
  framework::ConnectionManager::instance()->ScheduleRetry(
      [this, thing, then = std::move(then)] { Await(thing, then); }, 0);
}

void Outbox::WhenSettled(const std::string& thing, std::function<void()> then) {
  if (IsOpen(thing)) framework::ConnectionManager::instance()->RetryNow();
  Await(thing, std::move(then));
}

// ---- Steps of a change

bool Outbox::IsItsTurn(const KeptChange& change) const {
  for (const ChangeRef& each : Mine()) {
    if (each.get() == &change) break;
    if (!each->isRefused && change.WaitsFor(*each)) return false;
  }
  return true;
}

bool Outbox::IsLastWord(const KeptChange& change) const {
  const auto last = std::find_if(Mine().rbegin(), Mine().rend(),
                                 [&](const ChangeRef& each) { return each->thing == change.thing; });
  return change.countsByItself || last == Mine().rend() || last->get() == &change;
}

// Keeps a refused text for the player to read, unless a later change has replaced it. If the creation of a
// thing is refused, its later changes are dropped too, and the refused change takes over their text.
void Outbox::Refuse(const ChangeRef& change, const std::string& reason) {
  for (const ChangeRef& later : Changes(Mine())) {
    if (!change->makesThing() || later == change || later->thing != change->thing) continue;
    change->body = later->body;
    Forget(later);
  }
  const bool hasWords = !change->countsByItself && !change->body.empty();
  if (!hasWords || !IsLastWord(*change)) return Forget(change);
  change->refusal = reason;
  change->isRefused = hasChanged_ = true;
  Write(*change);
}

Outbox::ChangeRef Outbox::FirstRefused() const {
  const auto found = std::ranges::find_if(Mine(), [](const ChangeRef& each) { return each->isRefused; });
  return found != Mine().end() ? *found : nullptr;
}

}  // namespace network
