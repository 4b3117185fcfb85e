#include "engine/services/help_desk.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include "engine/address/address.h"
#include "engine/files/files.h"

namespace engine {

void HelpDesk::Initialize(const std::string& url, const std::string&, const std::string&) {
  url_ = url;
  while (url_.ends_with('/')) url_.pop_back();
}

void HelpDesk::Open(const std::string& page) {
  if (url_.empty()) {
    spdlog::info("there is no help desk for this game server");
  } else {
    device_->OpenAddress(url_ + "/" + Escaped(language_) + page);
  }
}

void HelpDesk::ShowArticle(const std::string& id) { Open("/articles/" + Escaped(id)); }

void HelpDesk::ShowCategory(std::int64_t id) { Open(fmt::format("/categories/{}", id)); }

void HelpDesk::ShowRequestForm(const std::vector<std::string>& tags) {
  std::string text = fmt::format("{}\n", fmt::join(tags, ", "));
  for (const auto& [id, value] : fields_) text += fmt::format("{}: {}\n", id, value);
  device_->SetClipboard(text);
  const std::filesystem::path file = folder_ / "request.txt";
  const auto open = [this] { Open("/requests/new"); };
  const bool isKept = WriteFile(file, text);
  if (onDetails) return onDetails(isKept ? file : "", open);
  open();
}

}  // namespace engine
