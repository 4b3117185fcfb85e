#pragma once

#include "save/kept.h"

namespace save {

// The versions of the data that the server offers, compared with those in the caches.
class DataVersions : public Kept<DataVersions> {
 public:
  void Clear();

  std::string assetBundleVersion, soundVersion;
  std::int64_t masterDataVersion = 0, mapDataVersion = 0;
  bool isMasterDataVersionChanged() const { return lastMasterDataVersion_ < masterDataVersion; }
  bool isMapDataVersionChanged() const { return lastMapDataVersion_ < mapDataVersion; }
  void UpdateCacheDataVersion();

 private:
  friend Kept<DataVersions>;
  friend Row<DataVersions>;
  static std::span<const Row<DataVersions>> Rows();

  std::int32_t lastMapDataVersion_ = 0, lastMasterDataVersion_ = 0;
};

}  // namespace save
