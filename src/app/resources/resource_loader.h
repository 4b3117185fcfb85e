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

// Loads what is built into the game, a few resources a frame and no more than that has time for, each once
// for all who want it. A resource stays loaded as long as somebody has it. One object of the first scene owns
// it.
class ResourceLoader : public framework::SingletonBehaviour<ResourceLoader> {
 public:
  static constexpr int kMostAtOnce = 4;

  template <class T>
  using OnFinish = std::function<void(std::shared_ptr<T> asset)>;

  // Calls back at the end of a frame, or at once for what is loaded already. With null where there is no such
  // resource.
  template <class T>
  void Load(const std::string& filepath, OnFinish<T> onFinish) {
    Load(
        {typeid(T), filepath}, [filepath] { return engine::Catalogue::Current().Load<T>(filepath); },
        [onFinish = std::move(onFinish)](Asset asset) { onFinish(std::static_pointer_cast<T>(asset)); });
  }
  // Forgets what is waited for, too.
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
