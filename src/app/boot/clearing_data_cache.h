#pragma once

#include <functional>

#include "engine/scene/object.h"

namespace app {

// Asks whether all downloaded files may go, deletes them, and says so. Whoever asked for it starts the game
// anew then, which downloads what it needs.
class ClearingDataCache : public engine::Component {
 public:
  // Calls back with whether the files were deleted.
  static void Execute(std::function<void(bool cleared)> onFinish);

  engine::Wired<engine::Object> m_Root{"m_Root"};  // seen while the files are being deleted

 private:
  void Ask(std::function<void(bool cleared)> onFinish);
  engine::Steps Clear(std::function<void()> onDone);
};

}  // namespace app
