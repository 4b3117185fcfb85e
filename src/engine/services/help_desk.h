#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/services/device.h"

namespace engine {

// HelpDesk opens the game's help pages and the form for questions in the browser. Details for the form aren't
// put into an address, where others could read them, but on the clipboard and into a private file.
class HelpDesk {
 public:
  HelpDesk(std::shared_ptr<Device> device, std::filesystem::path folder)
      : device_(std::move(device)), folder_(std::move(folder)) {}

  void SetUserLocale(const std::string& language) { language_ = language; }
  // Sets the address of the help desk. The ids are only for help desks that show their pages inside the app.
  void Initialize(const std::string& url, const std::string& applicationId, const std::string& clientId);
  void ShowArticle(const std::string& id);
  void ShowHelpCenter() { Open(""); }
  void ShowCategory(std::int64_t id);
  // Sets details for the form, by the ids of its fields.
  void SetCustomFields(std::map<std::string, std::string> fields) { fields_ = std::move(fields); }
  void ShowRequestForm(const std::vector<std::string>& tags);
  // Called when the details for the form have been copied to the clipboard and written to `file`, which is
  // empty if the disk is full. `then` opens the form.
  std::function<void(const std::filesystem::path& file, std::function<void()> then)> onDetails;

 private:
  void Open(const std::string& page);

  std::shared_ptr<Device> device_;
  std::filesystem::path folder_;
  std::string url_, language_ = "en";
  std::map<std::string, std::string> fields_;
};

}  // namespace engine
