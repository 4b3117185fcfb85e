#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/scene/ref.h"

namespace field {

// Keeps scene components by id, in the order of their insertion. An entry added after a removal takes the
// place that was freed last.
template <class T>
class BlockDictionary {
 public:
  BlockDictionary() { places_.reserve(32); }

  std::size_t size() const { return places_.size(); }
  bool empty() const { return places_.empty(); }
  bool Contains(std::string_view uniqId) const { return places_.contains(uniqId); }

  // Returns null for an unknown id, and for a block that was destroyed.
  T* Find(std::string_view uniqId) const {
    const auto found = places_.find(uniqId);
    return found != places_.end() ? entries_[found->second].block.get() : nullptr;
  }
  // Adds a block, or replaces the one with the same id.
  void Set(std::string_view uniqId, T& block) {
    if (const auto found = places_.find(uniqId); found != places_.end()) {
      entries_[found->second].block = block;
      return;
    }
    std::size_t place = entries_.size();
    if (free_.empty()) {
      entries_.emplace_back();
    } else {
      place = free_.back();
      free_.pop_back();
    }
    entries_[place] = {std::string(uniqId), block, true};
    places_.emplace(uniqId, place);
  }
  // Removes an entry and returns its block.
  engine::Ref<T> Take(std::string_view uniqId) {
    const auto found = places_.find(uniqId);
    if (found == places_.end()) return nullptr;
    const std::size_t place = found->second;
    places_.erase(found);
    free_.push_back(place);
    entries_[place].used = false;
    return std::exchange(entries_[place].block, nullptr);
  }
  engine::Ref<T> TakeFirst() {
    for (const Entry& entry : entries_) {
      if (entry.used) return Take(entry.uniqId);
    }
    return nullptr;
  }
  void Clear() {
    places_.clear();
    entries_.clear();
    free_.clear();
  }

  // Calls visit(id, block) for each living block. The visitor may remove any block, including the one it is
  // called for. The id stays valid until the visitor adds a block.
  template <class F>
  void ForEach(F&& visit) const {
    for (std::size_t i = 0; i < entries_.size(); ++i) {
      const Entry& entry = entries_[i];
      if (T* block = entry.block.get()) visit(entry.uniqId, *block);
    }
  }

 private:
  struct Entry {
    std::string uniqId;
    engine::Ref<T> block;
    bool used = false;
  };
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  std::deque<Entry> entries_;  // a deque, because its elements don't move while it grows
  std::vector<std::size_t> free_;
  std::unordered_map<std::string, std::size_t, Hash, std::equal_to<>> places_;
};

}  // namespace field
