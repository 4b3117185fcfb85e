#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

namespace save {

using Ids = std::vector<std::int32_t>;

inline constexpr std::int32_t kSaveVersion = 1;
inline constexpr std::chrono::local_seconds kNoDate = std::chrono::local_days(std::chrono::year(1) / 1 / 1);

template <class Part>
struct Row;

// Base of the parts of what the device keeps for the player. Their plain members change in memory only;
// whoever changes one calls Save. Each part lists its rows: a member, its key on the device, and how long it
// lasts. Secrets lie in the platform's protected store, everything else in its preferences.
template <class Part>
class Kept {
 public:
  void Load();
  // Writes nothing before the first Load and after Close: it could only replace a good save by an empty one.
  void Save();
  void Clear();  // in memory only
  void Close();  // the game is torn down
  void Reset();  // deletes it from the device, but for what outlives the player

 protected:
  bool isOpen_ = false;

 private:
  Part& self() { return static_cast<Part&>(*this); }
};

}  // namespace save
