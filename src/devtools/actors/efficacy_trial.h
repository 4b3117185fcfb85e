#pragma once

#include <functional>

#include "devtools/actors/actor_work.h"
#include "devtools/menu/page.h"

namespace masterdata {
class Database;
}

namespace devtools {

// Lets efficacies be tried on two actors: what strengthens and weakens them, and what the game's items do.
class EfficacyTrial {
 public:
  std::function<EfficacyTarget()> target;                // of now
  std::function<void(const std::string& words)> onNews;  // one after the other; "" before the first

  void AddTo(Page& page, const masterdata::Database& tables);

 private:
  void Use(const std::vector<EfficacyWork::Data>& efficacies);
  void EndAll();

  EfficacyWorkList running_;
  bool force_ = false;
};

}  // namespace devtools
