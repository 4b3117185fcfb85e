#pragma once

#include "framework/objects/singleton.h"
#include "save/data_versions.h"

namespace masterdata {
class Database;
}

namespace app {

// Loads everything that the game needs before its first screen: master data, bundles and sound. The loading
// screen calls the stages in order and shows their progress. One object of the first scene owns it.
class Downloader : public framework::SingletonBehaviour<Downloader> {
 public:
  Downloader(masterdata::Database& tables, const save::DataVersions& versions)
      : tables_(tables), versions_(versions) {}

  engine::Steps Create();
  engine::Steps WaitCache();  // clears all caches if the player has requested it
  void LoadFirst();           // loads the list of bundles
  bool IsFirstLoaded() const;
  void StartLoadingData();
  bool IsDataLoaded() const;
  int loadedCount() const;
  int totalCount() const { return totalCount_; }
  void Destroy();

  void OnUpdate() override;

 private:
  struct Part {
    int requested = 0, loaded = 0;
    bool isWhole() const { return loaded >= requested; }
  };

  masterdata::Database& tables_;
  const save::DataVersions& versions_;
  Part assetBundles_, sound_;
  int totalCount_ = 0;
  bool showsFailure_ = false;  // whether the window about an unreadable table is open
};

}  // namespace app
