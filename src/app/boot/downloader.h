#pragma once

#include "framework/objects/singleton.h"
#include "save/data_versions.h"

namespace masterdata {
class Database;
}

namespace app {

// Brings up all that the game needs before its first screen: master data, bundles and sound. The loading
// screen calls its stages in order and shows how far it has come. One object of the first scene owns it.
class Downloader : public framework::SingletonBehaviour<Downloader> {
 public:
  Downloader(masterdata::Database& tables, const save::DataVersions& versions)
      : tables_(tables), versions_(versions) {}

  engine::Steps Create();
  engine::Steps WaitCache();  // clears all caches where that was asked for
  void LoadFirst();           // the list of bundles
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
  bool showsFailure_ = false;  // of a table
};

}  // namespace app
