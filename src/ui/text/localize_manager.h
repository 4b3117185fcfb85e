#pragma once

#include <filesystem>

#include "engine/scene/event.h"
#include "framework/objects/singleton.h"
#include "masterdata/store/table.h"

namespace masterdata {
class Database;
struct MessageLocal;
}  // namespace masterdata

namespace ui {

// Provides all texts that the player reads, in the language of the game: client texts by name, from a table
// that the game ships, and server texts by number, from the master data. A missing text is logged as an error
// and reads "NO DATA".
class LocalizeManager : public framework::SingletonBehaviour<LocalizeManager> {
 public:
  std::string m_Language = "Japanese";               // any other value means English
  std::filesystem::path m_TableFolder;               // the game's own tables, with MasterData/MessageLocal
  engine::Ref<const masterdata::Database> m_Tables;  // server texts, and the rows that tags refer to
  std::function<std::string()> m_PlayerName = [] { return std::string(); };

  engine::Event<LocalizeManager&> onLocalize;  // raised by Setup

  std::string GetClientText(std::string_view id) const;
  bool HasClientText(std::string_view id) const;
  std::string GetServerText(int id) const;
  // Returns the text of a Message, a Term or any other row with both languages.
  template <class Row>
  std::string GetLanguageText(const Row& row) const {
    return TextOf(row, m_Language);
  }

  // Switches the client texts to a language.
  void Setup(const std::string& language);
  const std::string& language() const { return m_Language; }
  static std::string LanguageCode();  // "ja" or "en"

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override;

 private:
  template <class Row>
  static std::string TextOf(const Row& row, std::string_view language) {
    return language == "Japanese" ? row.textJa : row.textEn;
  }

  masterdata::Table<std::string, masterdata::MessageLocal> messages_;
  std::string clientLanguage_;
};

}  // namespace ui
