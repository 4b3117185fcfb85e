#include "engine/services/device.h"

#include <SDL.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <sys/utsname.h>

#include <algorithm>
#include <atomic>

#include "engine/files/files.h"
#include "engine/services/program.h"

namespace engine {

namespace {

std::string Plain(std::string text, const char* otherwise) {
  std::erase_if(text, [](char c) { return c < ' ' || c > '~'; });
  return text.empty() ? otherwise : text;
}

std::string SystemName() {
  const std::string release = ReadFile("/etc/os-release").value_or("");
  constexpr std::string_view kKey = "PRETTY_NAME=\"";
  const std::size_t at = release.find(kKey);
  std::string name = at == release.npos ? "Linux" : release.substr(at + kKey.size());
  name.resize(std::min(name.size(), name.find_first_of("\"\n")));
  utsname kernel{};
  uname(&kernel);
  return fmt::format("{} ({})", name, kernel.release);
}

std::string Language() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (value != nullptr && *value != '\0') return std::string_view(value).starts_with("ja") ? "ja" : "en";
  }
  return "en";
}

bool IsWebAddress(std::string_view url) {
  const bool web = url.starts_with("https://") || url.starts_with("http://");
  return web && std::ranges::all_of(url, [](char c) { return c > ' ' && c <= '~' && c != '"' && c != '\\'; });
}

}  // namespace

DeviceFacts ReadDeviceFacts(std::string version) {
  return {Language(), Plain(ReadFile("/sys/devices/virtual/dmi/id/product_name").value_or(""), "PC"),
          Plain(SystemName(), "Linux"), std::move(version)};
}

void Desktop::CheckPermission(Permission permission, std::function<void(PermissionAnswer)> answer) {
  answers_.Post([answer = std::move(answer), is = permission == Permission::Location
                                                      ? location
                                                      : PermissionAnswer::Granted] { answer(is); });
}

void Desktop::OpenSettings() { spdlog::info("this system has no settings page for the app"); }

void Desktop::Vibrate(std::int64_t milliseconds) { spdlog::debug("vibrates for {} ms", milliseconds); }

void Desktop::SetClipboard(const std::string& text) {
  if (SDL_SetClipboardText(text.c_str()) != 0)
    spdlog::warn("the clipboard can't be used: {}", SDL_GetError());
}

void Desktop::KeepAwake(bool on) {
  if (on) return SDL_DisableScreenSaver();
  SDL_EnableScreenSaver();
}

bool Desktop::OpenAddress(const std::string& url) {
  if (!IsWebAddress(url)) {
    spdlog::warn("not opened, as it is no web address: {}", Plain(url.substr(0, 100), "nothing"));
    return false;
  }
  const auto refused = std::make_shared<std::atomic<bool>>(false);
  if (!StartProgram({"xdg-open", url}, [refused] { *refused = true; })) {
    spdlog::warn("no browser: xdg-open is missing");
    if (onNoBrowser) onNoBrowser(url);
    return false;
  }
  // A browser that fails within this time has refused to start, as some do for root. A later failure has
  // other reasons.
  constexpr double kStart = 30;  // seconds
  opening_ =
      Engine::Current().At(Moment::Input, [this, url, refused, since = Engine::Current().clock().realtime] {
        if (!refused->exchange(false) || Engine::Current().clock().realtime - since > kStart) return;
        spdlog::warn("the browser has refused to start");
        if (onNoBrowser) onNoBrowser(url);
      });
  return true;
}

}  // namespace engine
