#pragma once

#include <string>

namespace App {

// The help pages about the game, its news, and the form for questions, which tells who asks.
struct HelpDesk {
  // What a help button stands beside; the table HelpArticle has an article for each.
  enum class Placement {
    Terms,
    PrivacyPolicy,
    TradeLaw,
    PaymentLaw,
    Account,
    Achievement,
    BlockBonus,
    RemoteMode,
    Shop,
    ConvenientFunction,
    Option,
    StampRally,
    SpotDetail,
    PresentBox,
    PurchaseInfo,
    TakeOverAccount,
    PredecessorMigration,
    NoteList
  };
  enum class InquiryFrom { Title, Option, BanWindow, Logo };

  // Once, before anything is shown.
  static void Start(const std::string& url);

  static void ShowArticle(const std::string& id);
  static void ShowByPlacement(Placement placement);
  static void ShowHelp();  // the first page
  static void ShowNews();
  static void ShowInquiry(InquiryFrom from);
};

}  // namespace App
