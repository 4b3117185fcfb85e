#pragma once

#include "ui/field_dialogs/field_dialog.h"

namespace state {
class Game;
}

namespace ui {

// Offers to expand the full item box with an item that can do that, and reports the result. The caller gets
// exactly one answer, after the player has closed the last window.
class ItemBoxExpansionDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("ItemBoxExpansionProduction", true);

  enum class FailureReason { Canceled, NoMoreExpansion };
  struct Answers {
    OnClick onSuccess{};
    std::function<void(FailureReason)> onFailure{};
    OnClick onUpdatedInventoryCount{};  // called as soon as the box is larger
  };
  static void Open(Answers answers);
  // Offers to make room after something didn't fit into the box. `onRoom` is called when it may fit.
  static void OfferRoom(OnClick onRoom = nullptr);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextUsingItem{"m_TextUsingItem"}, m_TextCount{"m_TextCount"};
  void OnClickUseItem();
  void OnClickCancelUseItem();

  explicit ItemBoxExpansionDialog(state::Game& game) : FieldDialog(kKind), game_(game) {}

 private:
  void Setup(Answers answers);
  void OnBackKey() override { OnClickCancelUseItem(); }

  state::Game& game_;
  Answers answers_;
};

}  // namespace ui
