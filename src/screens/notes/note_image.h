#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "screens/notes/note_picture.h"

namespace screens {

// The picture of a note in its frame: one from the server, or one that the player has just chosen. An answer
// for a picture that isn't wanted any more goes by.
class NoteImage : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::RawImage> m_RawImageIcon{"m_RawImageIcon"};
  engine::Wired<engine::Object> m_NoImageBase{"m_NoImageBase"}, m_ConnectingIcon{"m_ConnectingIcon"};

  // As the server has it, or from the device as long as it is on its way there.
  void Set(const std::string& imageId, const std::string& imageUrl);
  void Set(const NotePicture& picture);
  void Clear();
  void SetConnecting();  // nothing that is still on its way will be shown
  bool imageSet() const { return !key_.empty(); }

 private:
  void Show(std::shared_ptr<engine::Texture> texture);
  void ShowWaiting(bool isWaiting);

  std::string key_;  // what is shown or awaited; empty: nothing
};

// As large as the parent. Without a hint, an empty one shows a sheet of paper.
NoteImage& AddNoteImage(engine::Object& parent, const char* emptyTextId = nullptr);

}  // namespace screens
