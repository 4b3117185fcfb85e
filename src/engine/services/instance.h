#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace engine {

// The only game that writes in a data folder. A later one hands over the link that it was opened with, and
// goes.
class Instance {
 public:
  explicit Instance(std::filesystem::path folder);
  ~Instance();
  Instance(const Instance&) = delete;
  Instance& operator=(const Instance&) = delete;

  bool isFirst() const { return isFirst_; }
  void HandOver(const std::string& link) const;
  // The link that a later start of the app has handed over since; empty where it had none.
  std::optional<std::string> TakeLink() const;

 private:
  std::filesystem::path folder_;
  int lock_;
  bool isFirst_;
};

}  // namespace engine
