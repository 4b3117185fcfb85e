#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/services/device.h"

namespace engine {

// The game's help pages and the form for questions.
class HelpDesk {
 public:
  virtual ~HelpDesk() = default;
  virtual void SetUserLocale(const std::string& language) = 0;
  virtual void Initialize(const std::string& url, const std::string& appId, const std::string& clientId) = 0;
  virtual void AuthenticateAnonymousIdentity() = 0;
  virtual void ShowArticle(const std::string& id) = 0;
  // All of it, or only some categories.
  virtual void ShowHelpCenter(const std::vector<std::int64_t>& categories = {},
                              bool contactButton = true) = 0;
  // By the ids of the form's fields.
  virtual void SetCustomFields(std::map<std::string, std::string> fields) = 0;
  virtual void ShowRequestForm(const std::vector<std::string>& tags) = 0;
  // What the form should be filled with has been copied, and lies in a file, unless the disk is full. The
  // form opens with `then`.
  std::function<void(const std::filesystem::path& file, std::function<void()> then)> onDetails;
};

// Opens the pages in the browser. What the form should be filled with is not put into an address, where
// others could read it, but onto the clipboard and into a private file.
class BrowserHelpDesk final : public HelpDesk {
 public:
  BrowserHelpDesk(std::shared_ptr<Device> device, std::filesystem::path folder)
      : device_(std::move(device)), folder_(std::move(folder)) {}
  void SetUserLocale(const std::string& language) override { language_ = language; }
  void Initialize(const std::string& url, const std::string& appId, const std::string& clientId) override;
  void AuthenticateAnonymousIdentity() override {}
  void ShowArticle(const std::string& id) override;
  void ShowHelpCenter(const std::vector<std::int64_t>& categories, bool contactButton) override;
  void SetCustomFields(std::map<std::string, std::string> fields) override { fields_ = std::move(fields); }
  void ShowRequestForm(const std::vector<std::string>& tags) override;

 private:
  void Open(const std::string& page);

  std::shared_ptr<Device> device_;
  std::filesystem::path folder_;
  std::string url_, language_ = "en";
  std::map<std::string, std::string> fields_;
};

}  // namespace engine
