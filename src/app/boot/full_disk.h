#pragma once

#include <optional>
#include <string>

#include "engine/files/full_folders.h"
#include "engine/scene/component.h"
#include "ui/dialogs/message_box.h"

namespace field {
struct Map;
}
namespace save {
struct PlayerSave;
}

namespace app {

// Shows a window when a disk has no space for the game's files, and asks the player before the game closes
// with unsaved data. Belongs to the first scene.
class FullDisk : public engine::Component {
 public:
  FullDisk(save::PlayerSave& save, const field::Map& map) : save_(save), map_(map) {}

  // Returns a message that names the full disk and the missing space; none while there is enough space.
  static std::optional<std::string> Text();
  static std::string TextOf(const engine::FullFolder& folder);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  bool IsAllWritten();
  void AskToClose();

  save::PlayerSave& save_;
  const field::Map& map_;
  bool isFull_ = false, isTold_ = false;
  engine::Ref<ui::AnyMessageBox> question_;
};

}  // namespace app
