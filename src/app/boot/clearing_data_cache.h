#pragma once

#include <functional>

#include "engine/scene/object.h"

namespace app {

// Asks whether to delete all downloaded files, deletes them, and reports the result. The caller then restarts
// the game, which downloads what it needs.
class ClearingDataCache : public engine::Component {
 public:
  // `onFinish` receives whether the files were deleted.
  static void Execute(std::function<void(bool cleared)> onFinish);

  engine::Wired<engine::Object> m_Root{"m_Root"};  // visible while the files are being deleted

 private:
  void Ask(std::function<void(bool cleared)> onFinish);
  engine::Steps Clear(std::function<void()> onDone);
};

}  // namespace app
