#include "engine/services/help_desk.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <cctype>

#include "engine/files/files.h"

namespace engine {

namespace {

// As one step of a path, whatever it holds.
std::string Escaped(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    escaped += std::isalnum(byte) || c == '-' || c == '_' ? std::string(1, c) : fmt::format("%{:02X}", byte);
  }
  return escaped;
}

}  // namespace

void BrowserHelpDesk::Initialize(const std::string& url, const std::string&, const std::string&) {
  url_ = url;
  while (url_.ends_with('/')) url_.pop_back();
}

void BrowserHelpDesk::Open(const std::string& page) {
  if (url_.empty()) {
    spdlog::info("there is no help desk for this game server");
  } else {
    device_->OpenAddress(url_ + "/" + Escaped(language_) + page);
  }
}

void BrowserHelpDesk::ShowArticle(const std::string& id) { Open("/articles/" + Escaped(id)); }

void BrowserHelpDesk::ShowHelpCenter(const std::vector<std::int64_t>& categories, bool) {
  Open(categories.size() == 1 ? fmt::format("/categories/{}", categories.front()) : "");
}

void BrowserHelpDesk::ShowRequestForm(const std::vector<std::string>& tags) {
  std::string text = fmt::format("{}\n", fmt::join(tags, ", "));
  for (const auto& [id, value] : fields_) text += fmt::format("{}: {}\n", id, value);
  const std::filesystem::path file = folder_ / "request.txt";
  if (WriteFile(file, text)) spdlog::info("details for the request form are in {}", file.string());
  Open("/requests/new");
}

}  // namespace engine
