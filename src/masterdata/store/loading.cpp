#include <spdlog/spdlog.h>

#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "masterdata/store/tables.h"

namespace masterdata {

Database::Database(DatabaseSources sources)
    : sources_(std::move(sources)), tables_(std::make_unique<Tables>()), session_(std::make_shared<int>()) {}
Database::~Database() = default;

void Database::LoadLocal() { Load(LocalRequests<LocalRows>(), &Database::readyLocal_); }

void Database::LoadMasterData() {
  Load(DebugSetting::useLocalMasterData ? LocalRequests<LiveRows>() : ServerRequests(), &Database::ready_);
}

void Database::Unload() {
  *tables_ = {};
  failed_.clear();
  failures_.clear();
  loadedCount_ = requestCount_ = 0;
  ready_ = readyLocal_ = false;
  session_ = std::make_shared<int>();
}

template <class Rows>
std::vector<Database::Request> Database::LocalRequests() {
  std::vector<Request> requests;
  ForEachTable<Rows>([&]<class Row>(std::type_identity<Row>) {
    requests.push_back({&sources_.local, ResourceName<Row>(), &Database::AcceptLocal<Row>});
  });
  return requests;
}

std::vector<Database::Request> Database::ServerRequests() {
  std::vector<Request> requests;
  ForEachTable<LiveRows>([&]<class Row>(std::type_identity<Row>) {
    requests.push_back({&sources_.server, TableName<Row>() + ".pbf", &Database::AcceptMessage<Row>});
  });
  return requests;
}

void Database::Load(const std::vector<Request>& requests, bool Database::* done) {
  loading_ = done;
  loadedCount_ = 0;
  requestCount_ = static_cast<int>(requests.size());
  for (const Request& request : requests) Send(request);
}

void Database::Retry() {
  failures_.clear();
  for (const Request& request : std::exchange(failed_, {})) Send(request);
}

void Database::Send(const Request& request, bool secondTry) {
  const std::weak_ptr<void> session = session_;
  request.source->Fetch(
      request.file,
      [=, this](const std::string& bytes) {
        if (!session.expired()) OnBytes(request, bytes, secondTry);
      },
      [=, this](int code, std::string reason) {
        if (!session.expired()) OnFailure(request, code, std::move(reason));
      });
}

void Database::OnBytes(const Request& request, std::string_view bytes, bool secondTry) {
  try {
    (this->*request.accept)(bytes);
  } catch (const TableError& error) {
    request.source->Forget(request.file);
    if (secondTry) return OnFailure(request, LoadFailure::kUnreadable, error.what());
    spdlog::warn("master table {} is damaged and fetched again: {}", request.file, error.what());
    return Send(request, true);
  }
  if (++loadedCount_ == requestCount_) this->*loading_ = true;
}

void Database::OnFailure(const Request& request, int code, std::string reason) {
  spdlog::error("master table {} failed with {}: {}", request.file, code, reason);
  failed_.push_back(request);
  failures_.push_back({request.file, code, std::move(reason)});
}

template <class Row>
void Database::AcceptMessage(std::string_view bytes) {
  tables_->Accept(ReadMessage<Row>(bytes));
}

template <class Row>
void Database::AcceptLocal(std::string_view bytes) {
  tables_->Accept(ReadLocal<Row>(bytes));
}

void Database::Tables::Index(TableOf<AchievementUnlock>& table) {
  for (const AchievementUnlock& row : table) {
    if (row.category < 0 || row.category >= kAchievementCategories) {
      throw TableError(fmt::format("achievement {} has the category {}", row.id, row.category));
    }
  }
  for (int category = 0; category < kAchievementCategories; ++category) {
    achievementsByCategory[static_cast<std::size_t>(category)] =
        table.Where([&](const AchievementUnlock& row) { return row.category == category; });
  }
}

}  // namespace masterdata
