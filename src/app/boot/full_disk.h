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

// What the player learns of a disk that takes none of the game's files: a window, once. Who closes the game
// while something isn't written yet is asked first. Belongs to the first scene.
class FullDisk : public engine::Component {
 public:
  FullDisk(save::PlayerSave& save, const field::Map& map) : save_(save), map_(map) {}

  // Which disk it is, and how much is missing; none while there is room.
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
