#include "engine/audio/batch_installer.h"

#include <algorithm>

namespace engine {

struct BatchInstaller::State {
  struct Entry {
    Item item;
    std::shared_ptr<Progress> progress;  // while it is under way
  };
  int parallel;
  Fetch fetch;
  Status status = Status::Stop;
  std::vector<Entry> entries;
  bool failed = false;

  std::ptrdiff_t running() const {
    return std::ranges::count_if(entries, [](const Entry& e) { return e.progress != nullptr; });
  }
};

BatchInstaller::BatchInstaller(int parallel, Fetch fetch)
    : state_(
          std::make_shared<State>(State{std::max(parallel, 1), std::move(fetch), Status::Stop, {}, false})) {}
BatchInstaller::~BatchInstaller() = default;

void BatchInstaller::Add(const std::vector<Item>& items) {
  for (const Item& item : items) {
    const bool known = std::ranges::any_of(
        state_->entries, [&](const auto& e) { return e.item.destination == item.destination; });
    if (!known) state_->entries.push_back({item, nullptr});
  }
}

void BatchInstaller::Start() {
  state_->failed = false;
  state_->status = Status::Busy;
}

void BatchInstaller::Stop() {
  for (auto& entry : state_->entries) entry.progress.reset();
  state_->status = Status::Stop;
}

void BatchInstaller::Update() {
  if (state_->status != Status::Busy) return;
  if (state_->failed) {
    if (state_->running() == 0) state_->status = Status::ErrorOccured;
    return;
  }
  while (state_->status == Status::Busy && !state_->failed && state_->running() < state_->parallel) {
    const auto next = std::ranges::find(state_->entries, nullptr, &State::Entry::progress);
    if (next == state_->entries.end()) break;
    const auto progress = next->progress = std::make_shared<Progress>();
    // The answer may come inside this call, after Stop, or after the installer has gone.
    state_->fetch(Item(next->item), progress, [weak = std::weak_ptr(state_), progress](bool stands) {
      const auto state = weak.lock();
      if (!state) return;
      const auto entry = std::ranges::find(state->entries, progress, &State::Entry::progress);
      if (entry == state->entries.end()) return;
      if (stands) {
        state->entries.erase(entry);
      } else {
        entry->progress.reset();
        state->failed = true;
      }
    });
  }
  if (state_->entries.empty()) state_->status = Status::Complete;
}

BatchInstaller::Status BatchInstaller::status() const { return state_->status; }

std::size_t BatchInstaller::waiting() const {
  return state_->entries.size() - static_cast<std::size_t>(state_->running());
}

BatchInstaller::Progress BatchInstaller::context() const {
  for (const auto& entry : state_->entries) {
    if (entry.progress != nullptr) return *entry.progress;
  }
  return {};
}

}  // namespace engine
