#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace engine {

// Makes sure that only one game writes to a data folder. A later one hands the link that it was opened with
// to the first one, and quits.
class Instance {
 public:
  explicit Instance(std::filesystem::path folder);
  ~Instance();
  Instance(const Instance&) = delete;
  Instance& operator=(const Instance&) = delete;

  bool isFirst() const { return isFirst_; }
  bool HandOver(const std::string& link) const;  // false if the link can't be written
  // Returns the link that a later start of the app has handed over, or an empty one if that had no link.
  // Nullopt if there was no such start.
  std::optional<std::string> TakeLink() const;

 private:
  std::filesystem::path folder_;
  int lock_;
  bool isFirst_;
};

}  // namespace engine
