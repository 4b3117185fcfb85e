#pragma once

#include <string>
#include <vector>

#include "engine/scene/engine.h"
#include "engine/services/device.h"

namespace engine {

// Records what the app asks of it, and gives the answers that the test has set.
struct Phone : Device {
  const DeviceFacts& facts() const override { return own; }
  void CheckPermission(Permission, std::function<void(PermissionAnswer)> reply) override {
    Engine::Current().Post([reply, answer = answer] { reply(answer); });
  }
  void OpenSettings() override {}
  void Vibrate(std::int64_t milliseconds) override { vibrations.push_back(milliseconds); }
  void SetClipboard(const std::string& text) override { copied = text; }
  void KeepAwake(bool) override {}
  bool OpenAddress(const std::string& url) override {
    opened.push_back(url);
    return true;
  }

  DeviceFacts own;
  PermissionAnswer answer = PermissionAnswer::Granted;
  std::vector<std::int64_t> vibrations;  // milliseconds
  std::vector<std::string> opened;       // web addresses
  std::string copied;
};

}  // namespace engine
