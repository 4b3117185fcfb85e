#include "app/resources/resource_loader.h"

#include <algorithm>
#include <chrono>

#include "engine/scene/event.h"

namespace app {

void ResourceLoader::Load(Key key, std::function<Asset()> load, std::function<void(Asset)> user) {
  if (const auto loaded = m_LoadedAssetDictionary.find(key); loaded != m_LoadedAssetDictionary.end()) {
    if (Asset asset = loaded->second.lock()) return user(std::move(asset));
  }
  auto request = std::ranges::find(m_RequestList, key, &Request::key);
  if (request == m_RequestList.end()) {
    request = m_RequestList.insert(request, {std::move(key), std::move(load), {}});
  }
  request->users.push_back(std::move(user));
  if (m_Loader.ended()) m_Loader = Run(LoadAll());
}

engine::Steps ResourceLoader::LoadAll() {
  while (!m_RequestList.empty()) {
    co_await engine::EndOfFrame{};
    const auto late = std::chrono::steady_clock::now() + std::chrono::milliseconds(4);  // for this frame
    const auto hasTime = [late](int loaded) {
      return loaded == 0 || std::chrono::steady_clock::now() < late;
    };
    for (int i = 0; i < PARALLEL_LOAD_MAX && !m_RequestList.empty() && hasTime(i); ++i) {
      const Request request = std::move(m_RequestList.front());
      m_RequestList.pop_front();
      const Asset asset = request.load();
      if (asset != nullptr) m_LoadedAssetDictionary[request.key] = asset;
      for (const auto& user : request.users) engine::Try(request.key.second, [&] { user(asset); });
    }
  }
}

void ResourceLoader::UnloadAll() {
  m_RequestList.clear();
  m_LoadedAssetDictionary.clear();
}

}  // namespace app
