#pragma once

#include <string>

#include "masterdata/tables/help.h"

namespace app {

// The help pages about the game, its news, and the form for questions, which tells who asks.
struct HelpDesk {
  using Placement = masterdata::HelpPlacement;
  enum class InquiryFrom { Title, Option, BanWindow, Logo };

  // Once, before anything is shown.
  static void Start(const std::string& url);

  static void ShowArticle(const std::string& id);
  static void ShowByPlacement(Placement placement);
  static void ShowHelp();  // the first page
  static void ShowNews();
  static void ShowInquiry(InquiryFrom from);
};

}  // namespace app
