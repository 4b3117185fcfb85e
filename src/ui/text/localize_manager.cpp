#include "ui/text/localize_manager.h"

#include <spdlog/spdlog.h>

#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "masterdata/tables/texts.h"

namespace ui {

namespace {

constexpr const char* kNoData = "NO DATA";

template <class Id>
std::string Missing(Id id) {
  spdlog::error("there is no text {}", id);
  return kNoData;
}

}  // namespace

void LocalizeManager::OnCreateSingleton() {
  const auto table = masterdata::LoadFile<masterdata::MessageLocal>(masterdata::FolderSource(m_TableFolder));
  if (!table) spdlog::error("no texts of the game in {}", m_TableFolder.string());
  messages_ = table.value_or(masterdata::TableOf<masterdata::MessageLocal>());
  Setup(m_Language);
}

void LocalizeManager::OnDestroySingleton() {
  onLocalize.RemoveAll();
  messages_ = {};
}

void LocalizeManager::Setup(const std::string& language) {
  clientLanguage_ = language;
  onLocalize.Raise(*this);
}

std::string LocalizeManager::LanguageCode() {
  const LocalizeManager* texts = instance();
  return texts == nullptr || texts->m_Language == "Japanese" ? "ja" : "en";
}

std::string LocalizeManager::GetClientText(std::string_view id) const {
  const auto row = messages_.Find(id);
  return row != nullptr ? TextOf(*row, clientLanguage_) : Missing(id);
}

bool LocalizeManager::HasClientText(std::string_view id) const { return messages_.Find(id) != nullptr; }

std::string LocalizeManager::GetServerText(int id) const {
  if (!m_Tables) return kNoData;
  const auto row = m_Tables->GetTextData(id);
  return row != nullptr ? GetLanguageText(*row) : Missing(id);
}

}  // namespace ui
