// Downloads the sound packs: first the one with the configuration, which contains the number of the others.
#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>

#include "app/sound/sound_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/request/request_header.h"

namespace app {

using framework::ConnectionManager;
using framework::Connector;
using SoundPack::FileSystemManager;

struct PackConfig {
  std::int32_t packCount = 0;
};
BOOST_DESCRIBE_STRUCT(PackConfig, (), (packCount))

namespace {

constexpr char kPackConfig[] = "config.tar";
constexpr std::int32_t kMostPacks = 1000;
constexpr float kTimeout = 120;  // seconds that the download of one pack may take
constexpr int kDownloadFailed = 1007;

// Downloads a file. After each failure, the player is asked to try again.
void Download(const std::string& url, const std::filesystem::path& path,
              const std::function<void()>& onFinish) {
  const auto onError = [=](Connector*) {
    network::ErrorInfo errorInfo(url, network::Method::Get, kDownloadFailed);
    errorInfo.message = network::ClientText("ERROR_GET_11003");
    network::NetworkWindow::instance()->Entry(errorInfo, network::NetworkWindow::Type::Retry,
                                              [=] { Download(url, path, onFinish); });
  };
  ConnectionManager::instance()->Send({
      .url = url,
      .headers = network::RequestHeader::CreateCommonHeader,
      .path = path,
      .onFinish =
          [=](Connector* connector) {
            const bool whole = connector->status() == 200;
            if (whole && FileSystemManager::CheckPack(path)) return onFinish();
            onError(connector);
          },
      .onError = onError,
      .timeout = kTimeout,
  });
}

}  // namespace

void SoundManager::Install(const std::string& version, std::function<void()> onFinish) {
  FileSystemManager::ClearOldCache(version);
  binder_.UnbindAll();
  DownloadAndBind(version, {kPackConfig}, [this, version, onFinish = std::move(onFinish)] {
    std::vector<std::string> packs;
    const int count = ReadPackCount();
    if (count == 0) FileSystemManager::ClearCache();  // it is damaged, and the next start downloads it again
    for (int i = 1; i <= count; ++i) packs.push_back(fmt::format("pack{}.tar", i));
    DownloadAndBind(version, packs, [this, onFinish] {
      RegisterProject(false);
      framework::Call(onFinish);
    });
  });
}

void SoundManager::DownloadAndBind(const std::string& version, const std::vector<std::string>& names,
                                   std::function<void()> onFinish) {
  std::vector<std::filesystem::path> paths;
  for (const std::string& name : names) {
    paths.push_back(FileSystemManager::GenerateInstallPath(version, name));
  }
  std::vector<std::size_t> wanted;
  for (std::size_t i = 0; i < paths.size(); ++i) {
    if (!std::filesystem::exists(paths[i]) || !FileSystemManager::CheckPack(paths[i])) wanted.push_back(i);
  }
  const auto missing = std::make_shared<std::size_t>(wanted.size());
  const auto bind = [this, paths, onFinish = std::move(onFinish)] {
    for (const auto& path : paths) binder_.Bind(path);
    onFinish();
  };
  if (wanted.empty()) return bind();
  for (const std::size_t i : wanted) {
    Download(network::NetworkConfig::GetSoundDataEndpoint() + "/" + names[i], paths[i], [missing, bind] {
      if (--*missing == 0) bind();
    });
  }
}

// Reads the number of packs from the configuration; 0 if it can't be read.
int SoundManager::ReadPackCount() const {
  std::string text = binder_.packBinder().Read(PathOf("config.txt", false)).value_or("");
  // The file is UTF-16, but everything relevant in it is plain ASCII: it is enough to drop all other bytes.
  std::erase_if(text, [](char c) { return c <= 0; });
  try {
    const auto config = framework::Json<PackConfig>::Deserialize(text);
    return config ? std::min(config->packCount, kMostPacks) : 0;
  } catch (const framework::JsonError& e) {
    spdlog::warn("configuration of the sound packs: {}", e.what());
    return 0;
  }
}

void SoundManager::ClearCache(const std::function<void()>& onFinish) {
  binder_.UnbindAll();
  FileSystemManager::ClearCache();
  framework::Call(onFinish);
}

}  // namespace app
