#pragma once

#include "engine/services/store.h"
#include "ui/dialogs/dialog.h"

namespace masterdata {
class Database;
}

namespace app {

// The payment window of the desktop's store. It takes no real money: the player pays with one of several test
// cards, each of which leads to another result.
class TestPurse : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{
      .name = "TestPurse", .answersDespiteLocks = true, .locksWhileMoving = true};
  using OnAnswer = std::function<void(engine::Store::Payment)>;

  static void Show(const engine::StoreProduct& product, OnAnswer onAnswer);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextPrice{"m_TextPrice"}, m_TextCard{"m_TextCard"};
  void OnClickCard();  // selects the next card
  void OnClickPay();
  void OnClickCancel();

  TestPurse() : Dialog(kKind) {}
  void OnDestroy() override;

 private:
  void Answer(engine::Store::Payment payment);
  void ShowCard();
  void OnBackKey() override { OnClickCancel(); }

  OnAnswer onAnswer_;
  std::size_t card_ = 0;
};

void AddTestPurse();

// Creates a store that sells the products of the master data and takes payments through this window.
engine::Store::Shop DesktopShop(const masterdata::Database& tables);

}  // namespace app
