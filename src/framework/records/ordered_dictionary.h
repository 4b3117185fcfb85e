#pragma once

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace framework {

// A map for a few entries that keeps their order of insertion. It is also a list of pairs, for iteration and
// access by position; finding a key searches that list.
template <class Key, class Value, class Equal = std::equal_to<>>
class OrderedDictionary {
 public:
  using Pair = std::pair<Key, Value>;
  static constexpr std::size_t npos = -1;

  OrderedDictionary() = default;
  explicit OrderedDictionary(Equal keyComparer) : keyComparer_(std::move(keyComparer)) {}

  // Throws std::invalid_argument if the key exists already.
  void Add(Key key, Value value) { Insert(pairs_.size(), std::move(key), std::move(value)); }
  void Insert(std::size_t index, Key key, Value value) {
    if (ContainsKey(key)) throw std::invalid_argument("the item already exists; key = " + Text(key));
    pairs_.emplace(pairs_.begin() + index, std::move(key), std::move(value));
  }
  bool Remove(const Key& key) {
    return std::erase_if(pairs_, [&](const Pair& pair) { return keyComparer_(pair.first, key); }) > 0;
  }
  void RemoveAt(std::size_t index) { pairs_.erase(pairs_.begin() + index); }
  void Clear() { pairs_.clear(); }

  bool ContainsKey(const Key& key) const { return IndexOf(key) != npos; }
  std::size_t IndexOf(const Key& key) const {
    const auto found = std::find_if(pairs_.begin(), pairs_.end(),
                                    [&](const Pair& pair) { return keyComparer_(pair.first, key); });
    return found == pairs_.end() ? npos : found - pairs_.begin();
  }

  // Throws std::out_of_range for a missing key.
  const Value& at(const Key& key) const {
    const std::size_t index = IndexOf(key);
    if (index == npos) throw std::out_of_range("item not found; key = " + Text(key));
    return pairs_[index].second;
  }
  // Appends a missing key with an empty value.
  Value& operator[](const Key& key) {
    const std::size_t index = IndexOf(key);
    return index == npos ? pairs_.emplace_back(key, Value()).second : pairs_[index].second;
  }

  std::size_t size() const { return pairs_.size(); }
  const Pair& PairAt(std::size_t index) const { return pairs_[index]; }
  auto begin() const { return pairs_.begin(); }
  auto end() const { return pairs_.end(); }

 private:
  static std::string Text(const Key& key) {
    if constexpr (std::is_arithmetic_v<Key>) {
      return std::to_string(key);
    } else {
      return std::string(key);
    }
  }

  Equal keyComparer_;
  std::vector<Pair> pairs_;
};

}  // namespace framework
