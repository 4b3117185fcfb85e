#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/scene/catalogue.h"
#include "framework/objects/singleton.h"

namespace app {

// Loads built-in resources, a few in each frame within a time limit. A resource is loaded once for all its
// users, and stays loaded while it has one. One object of the first scene owns the loader.
class ResourceLoader : public framework::SingletonBehaviour<ResourceLoader> {
 public:
  static constexpr int kMostAtOnce = 4;

  template <class T>
  using OnFinish = std::function<void(std::shared_ptr<T> asset)>;

  // Calls back at the end of a frame, or immediately if the resource is loaded already; with null if it
  // doesn't exist.
  template <class T>
  void Load(const std::string& filepath, OnFinish<T> onFinish) {
    Load(
        {typeid(T), filepath}, [filepath] { return engine::Catalogue::Current().Load<T>(filepath); },
        [onFinish = std::move(onFinish)](Asset asset) { onFinish(std::static_pointer_cast<T>(asset)); });
  }
  bool isLoading() const { return !requests_.empty(); }
  // Releases all resources and drops the pending requests.
  void UnloadAll();

 private:
  using Asset = std::shared_ptr<void>;
  using Key = std::pair<std::type_index, std::string>;
  struct Request {
    Key key;
    std::function<Asset()> load;
    std::vector<std::function<void(Asset)>> users;
  };

  void Load(Key key, std::function<Asset()> load, std::function<void(Asset)> user);
  engine::Steps LoadAll();

  std::map<Key, std::weak_ptr<void>> assets_;
  std::deque<Request> requests_;
  engine::Routine loader_;
};

}  // namespace app
