#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "screens/notes/note_picture.h"

namespace screens {

// The picture of a note in its frame: one from the server, or one that the player has just chosen. Pictures
// that arrive after another one was set are ignored.
class NoteImage : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::RawImage> m_RawImageIcon{"m_RawImageIcon"};
  engine::Wired<engine::Object> m_NoImageBase{"m_NoImageBase"}, m_ConnectingIcon{"m_ConnectingIcon"};

  // Shows the picture from the server, or from the device while it is still being sent.
  void Set(const std::string& imageId, const std::string& imageUrl);
  void Set(const NotePicture& picture);
  void Clear();
  void SetConnecting();  // shows the waiting icon, and ignores pictures that are still being loaded
  bool imageSet() const { return !key_.empty(); }

 private:
  void Show(std::shared_ptr<engine::Texture> texture);
  void ShowWaiting(bool isWaiting);

  std::string key_;  // picture that is shown or being loaded; empty: none
};

// Adds a picture as large as the parent. Without a picture, it shows the client text, or plain paper if there
// is no text.
NoteImage& AddNoteImage(engine::Object& parent, const char* emptyTextId = nullptr);

}  // namespace screens
