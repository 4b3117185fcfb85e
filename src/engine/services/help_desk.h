#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/services/device.h"

namespace engine {

// The game's help pages and the form for questions, in the browser. What the form should be filled with is
// not put into an address, where others could read it, but onto the clipboard and into a private file.
class HelpDesk {
 public:
  HelpDesk(std::shared_ptr<Device> device, std::filesystem::path folder)
      : device_(std::move(device)), folder_(std::move(folder)) {}

  void SetUserLocale(const std::string& language) { language_ = language; }
  // The ids are the app's at a help desk with pages of its own kind: a browser needs only the address.
  void Initialize(const std::string& url, const std::string& applicationId, const std::string& clientId);
  void ShowArticle(const std::string& id);
  void ShowHelpCenter() { Open(""); }
  void ShowCategory(std::int64_t id);
  // By the ids of the form's fields.
  void SetCustomFields(std::map<std::string, std::string> fields) { fields_ = std::move(fields); }
  void ShowRequestForm(const std::vector<std::string>& tags);
  // What the form should be filled with has been copied, and lies in a file, unless the disk is full. The
  // form opens with `then`.
  std::function<void(const std::filesystem::path& file, std::function<void()> then)> onDetails;

 private:
  void Open(const std::string& page);

  std::shared_ptr<Device> device_;
  std::filesystem::path folder_;
  std::string url_, language_ = "en";
  std::map<std::string, std::string> fields_;
};

}  // namespace engine
