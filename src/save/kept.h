#pragma once

#include <chrono>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace save {

using Ids = std::vector<std::int32_t>;

inline constexpr std::int32_t kSaveVersion = 1;
inline constexpr std::chrono::local_seconds kNoDate = std::chrono::local_days(std::chrono::year(1) / 1 / 1);

template <class Part>
struct Row;

// Base of the parts of the save, which the device keeps for the player. Changes to the public members stay in
// memory until Save is called. Each part lists its rows: a member, its key on the device, and how long it
// lasts. Secrets are in the platform's protected store, everything else in its preferences.
template <class Part>
class Kept {
 public:
  void Load();
  // Writes nothing before the first Load and after Close, because that would replace a good save by an empty
  // one.
  void Save();
  void Clear();  // resets the members, in memory only
  void Close();  // called when the game is torn down
  void Reset();  // deletes the part from the device, except rows that outlive the player

 protected:
  bool isOpen_ = false;

 private:
  Part& self() { return static_cast<Part&>(*this); }
};

}  // namespace save
