#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/services/answers.h"

namespace engine {

// Facts about the machine that the app sends to the server. They are plain ASCII, as they go into request
// headers.
struct DeviceFacts {
  std::string language;  // "ja" or "en"
  std::string model;
  std::string system;
  std::string version;  // version of the app: "a.b.c.build"
};
DeviceFacts ReadDeviceFacts(std::string version);

enum class Permission { None, Camera, Location, Storage };
enum class PermissionAnswer { Granted, Restricted, Denied, Reduced };

// The small things a phone can do for an app.
class Device {
 public:
  virtual ~Device() = default;
  virtual const DeviceFacts& facts() const = 0;
  virtual void CheckPermission(Permission permission, std::function<void(PermissionAnswer)> answer) = 0;
  virtual void OpenSettings() = 0;  // the system's page about this app
  virtual void Vibrate(std::int64_t milliseconds) = 0;
  virtual void SetClipboard(const std::string& text) = 0;
  virtual void KeepAwake(bool on) = 0;                   // the screen doesn't go dark by itself
  virtual bool OpenAddress(const std::string& url) = 0;  // http and https only
  std::function<void(const std::string& url)> onNoBrowser;
};

class Desktop final : public Device {
 public:
  explicit Desktop(DeviceFacts facts) : facts_(std::move(facts)) {}
  // The answer for Permission::Location. A desktop allows everything; tools can test other answers.
  PermissionAnswer location = PermissionAnswer::Granted;

  const DeviceFacts& facts() const override { return facts_; }
  void CheckPermission(Permission permission, std::function<void(PermissionAnswer)> answer) override;
  void OpenSettings() override;
  void Vibrate(std::int64_t milliseconds) override;
  void SetClipboard(const std::string& text) override;
  void KeepAwake(bool on) override;
  bool OpenAddress(const std::string& url) override;

 private:
  DeviceFacts facts_;
  Answers answers_;
  std::shared_ptr<void> opening_;  // watches for a browser that refuses to start
};

}  // namespace engine
