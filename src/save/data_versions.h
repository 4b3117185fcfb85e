#pragma once

#include "save/kept.h"

namespace save {

// What the server offers now, against what the caches hold.
class DataVersions : public Kept<DataVersions> {
 public:
  void Clear();

  std::string assetBundleVersion, soundVersion;
  std::int64_t masterDataVersion = 0, mapDataVersion = 0;
  static constexpr const char* mapDataVersionString = "3";
  bool isMasterDataVersionChanged() const { return m_LastMasterDataVersion < masterDataVersion; }
  bool isMapDataVersionChanged() const { return m_LastMapDataVersion < mapDataVersion; }
  void UpdateCacheDataVersion();

 private:
  friend Kept<DataVersions>;
  friend Row<DataVersions>;
  static const std::vector<Row<DataVersions>>& Rows();

  std::int32_t m_LastMapDataVersion = 0, m_LastMasterDataVersion = 0;
};

}  // namespace save
