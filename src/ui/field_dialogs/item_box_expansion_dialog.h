#pragma once

#include "ui/field_dialogs/field_dialog.h"

namespace state {
class Game;
}

namespace ui {

// Offers to make the full item box larger with an item that does that, and tells how it went. Whoever opens
// it hears exactly one answer, once the player has read everything.
class ItemBoxExpansionDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("ItemBoxExpansionProduction", true);

  enum class FailureReason { Canceled, NoMoreExpansion };
  struct Answers {
    OnClick onSuccess{};
    std::function<void(FailureReason)> onFailure{};
    OnClick onUpdatedInventoryCount{};  // as soon as the box has grown
  };
  static void Open(Answers answers);
  // For a player whose box had no room for something. `onRoom`: now it may fit.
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
