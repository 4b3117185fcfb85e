#pragma once

#include <string>

#include "engine/canvas/names.h"
#include "ui/dialogs/dialog.h"

namespace network {
struct KeptChange;
}

namespace screens {

// Shows a text of the player that the server has refused, with the reason, so that the player can copy it.
class RefusedWordsWindow : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "RefusedWordsWindow", .locksWhileMoving = true};
  static void Show(const std::string& reason, const std::string& words, std::function<void()> onRead);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextReason{"m_TextReason"}, m_TextWords{"m_TextWords"},
      m_TextCopy{"m_TextCopy"};
  void OnClickCopy();
  void OnClickOk() { Decide(onRead_); }

  RefusedWordsWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override {}  // only the button deletes the text

  std::function<void()> onRead_;
};

void AddRefusedWordsWindow();

// Returns the text in a change: that of a note, or a player's name. Empty if the player has written none.
std::string WordsOf(const network::KeptChange& change);
std::string WordsOfNote(const std::string& title, const std::string& description);

}  // namespace screens
