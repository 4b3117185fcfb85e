#pragma once

#include <functional>

#include "devtools/actors/actor_work.h"
#include "devtools/menu/page.h"

namespace masterdata {
class Database;
}

namespace devtools {

// Controls to test efficacies on two actors: attributes that strengthen or weaken them, and the game's items.
class EfficacyTrial {
 public:
  std::function<EfficacyTarget()> target;                // returns the two actors
  std::function<void(const std::string& words)> onNews;  // gets each result; "" clears the earlier ones

  void AddTo(Page& page, const masterdata::Database& tables);

 private:
  void Use(const std::vector<EfficacyWork::Data>& efficacies);
  void EndAll();

  EfficacyWorkList running_;
  bool force_ = false;
};

}  // namespace devtools
