#include "save/data_versions.h"

#include "save/kept_rows.h"

namespace save {

std::span<const Row<DataVersions>> DataVersions::Rows() {
  using D = DataVersions;
  static const Row<DataVersions> rows[] = {
      {"LAST_MAP_DATA_VERSION", &D::lastMapDataVersion_, KeptByReset | KeptByClear},
      {"LAST_MASTER_DATA_VERSION", &D::lastMasterDataVersion_, KeptByReset | KeptByClear},
  };
  return rows;
}
template class Kept<DataVersions>;

void DataVersions::Clear() {
  Kept::Clear();
  assetBundleVersion.clear();
  soundVersion.clear();
  masterDataVersion = mapDataVersion = 0;
}

void DataVersions::UpdateCacheDataVersion() {
  lastMasterDataVersion_ = static_cast<std::int32_t>(masterDataVersion);
  lastMapDataVersion_ = static_cast<std::int32_t>(mapDataVersion);
  Save();
}

}  // namespace save
