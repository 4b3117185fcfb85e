#pragma once

#include <string>

#include "masterdata/tables/help.h"

namespace state {
class Game;
}

namespace app {

// Opens the help pages about the game, its news, and the form for questions, which includes facts about the
// player.
//   HelpDesk(game).ShowNews();
class HelpDesk {
 public:
  using Placement = masterdata::HelpPlacement;
  enum class InquiryFrom { Title, Option, BanWindow, Logo };

  explicit HelpDesk(const state::Game& game) : game_(game) {}

  // Called once, before any page is shown.
  static void Start(const std::string& url);

  static void ShowArticle(const std::string& id);
  static void ShowHelp();  // opens the first page of the help
  void ShowByPlacement(Placement placement) const;
  void ShowNews() const;
  void ShowInquiry(InquiryFrom from) const;

 private:
  const state::Game& game_;
};

}  // namespace app
