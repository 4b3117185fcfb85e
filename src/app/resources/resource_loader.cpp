#include "app/resources/resource_loader.h"

#include <algorithm>
#include <chrono>

#include "engine/log/exceptions.h"

namespace app {

void ResourceLoader::Load(Key key, std::function<Asset()> load, std::function<void(Asset)> user) {
  if (const auto loaded = assets_.find(key); loaded != assets_.end()) {
    if (Asset asset = loaded->second.lock()) return user(std::move(asset));
  }
  auto request = std::ranges::find(requests_, key, &Request::key);
  if (request == requests_.end()) {
    request = requests_.insert(request, {std::move(key), std::move(load), {}});
  }
  request->users.push_back(std::move(user));
  if (loader_.ended()) loader_ = Run(LoadAll());
}

engine::Steps ResourceLoader::LoadAll() {
  while (!requests_.empty()) {
    co_await engine::EndOfFrame{};
    const auto late = std::chrono::steady_clock::now() + std::chrono::milliseconds(4);  // time per frame
    const auto hasTime = [late](int loaded) {
      return loaded == 0 || std::chrono::steady_clock::now() < late;
    };
    for (int i = 0; i < kMostAtOnce && !requests_.empty() && hasTime(i); ++i) {
      const Request request = std::move(requests_.front());
      requests_.pop_front();
      const Asset asset = request.load();
      if (asset != nullptr) assets_[request.key] = asset;
      for (const auto& user : request.users) engine::Try(request.key.second, [&] { user(asset); });
    }
  }
}

void ResourceLoader::UnloadAll() {
  requests_.clear();
  assets_.clear();
}

}  // namespace app
