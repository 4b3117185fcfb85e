#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "framework/records/shape.h"
#include "network/request/base_request.h"

namespace network {

// Addresses of the services, with the placeholders "$platform" and "$version".
struct EndpointTuple {
  std::string endpointPrefix;  // put before all other addresses
  std::string eApiEndpoint, blockStatesApiEndpoint, manageApiEndpoint, iApiEndpoint, masterDataEndpoint,
      bundleEndpoint, geoblocksEndpoint, soundDataEndpoint, mapsEndpoint, resourceEndpoint;
};
BOOST_DESCRIBE_STRUCT(EndpointTuple, (),
                      (endpointPrefix, eApiEndpoint, blockStatesApiEndpoint, manageApiEndpoint, iApiEndpoint,
                       masterDataEndpoint, bundleEndpoint, geoblocksEndpoint, soundDataEndpoint, mapsEndpoint,
                       resourceEndpoint))

// A release: the build of the client that it serves, and the versions of its data.
struct VersionTuple : EndpointTuple {
  std::int32_t ios = 0, android = 0;
  std::int32_t iosAssetBundle = 0, androidAssetBundle = 0, iosSoundData = 0, androidSoundData = 0;
  std::int32_t masterData = 0, game = 0, manage = 0, geoblocks = 0, maps = 0, resource = 0;

  std::int32_t clientVersion() const { return android; }
  std::int32_t assetBundleVersion() const { return androidAssetBundle; }
  std::int32_t soundDataVersion() const { return androidSoundData; }
};
BOOST_DESCRIBE_STRUCT(VersionTuple, (EndpointTuple),
                      (ios, android, iosAssetBundle, androidAssetBundle, iosSoundData, androidSoundData,
                       masterData, game, manage, geoblocks, maps, resource))

struct MetaData : EndpointTuple {
  std::int32_t version = 0;
  std::optional<VersionTuple> prev, curr, next;
};
BOOST_DESCRIBE_STRUCT(MetaData, (EndpointTuple), (version, prev, curr, next))

// Thrown when the client's build is older than all releases that are served.
struct OldBuild : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The addresses of all services, chosen from the meta file at every start. A service reads its address when
// it is created.
class NetworkConfig {
 public:
  // Settings of this deployment.
  static inline std::string metaEndpointPrefix;         // the server with the meta file
  static inline std::string productName = "yarrowind";  // sent in the User-Agent header
  static inline std::string storeEndpoint;              // the app's page in the store
  static inline std::string helpDeskApplicationId = "9e52c7a0d31f86b4e0a9c25d7713f8ec40b6a29d58e1c70f";
  static inline std::string helpDeskClientId = "3c9d17e0a4b58f20d6e1";

  // Selects the release for this build of the client, and returns it. Throws OldBuild, and changes nothing,
  // when the build is older than all releases.
  static VersionTuple SetEnvironment(const MetaData& meta, std::int32_t clientVersion);
  // Throws std::runtime_error if the meta file lacks an address that the game needs.
  static void RequireAddresses();

  static const std::string& GetEapiEndpoint() { return eApiEndpoint_; }
  static const std::string& GetIapiEndpoint() { return iApiEndpoint_; }
  static const std::string& GetManageEndpoint() { return manageEndpoint_; }
  static const std::string& GetMasterPbfEndpoint() { return masterDataEndpoint_; }
  static const std::string& GetAssetBundleEndpoint() { return assetBundleEndpoint_; }
  static const std::string& GetSoundDataEndpoint() { return soundDataEndpoint_; }
  static const std::string& GetBlocksEndpoint() { return geoblocksEndpoint_; }
  static const std::string& GetMapsJpEndpoint() { return mapsEndpoint_; }
  static const std::string& GetResourceEndpoint() { return resourceEndpoint_; }
  static const std::string& GetConnectSettings() { return endpointInformation_; }  // shown to testers

  // Whether an address belongs to one of the game's services. Only these may learn who the player is.
  static bool IsOurs(std::string_view url);

 private:
  static inline std::string eApiEndpoint_, manageEndpoint_, iApiEndpoint_, masterDataEndpoint_,
      assetBundleEndpoint_, geoblocksEndpoint_, soundDataEndpoint_, mapsEndpoint_, resourceEndpoint_,
      endpointInformation_;
};

// Downloads the meta file, which lists the releases that are served.
class Meta : public BaseRequest {
 public:
  Meta() : BaseRequest(NetworkConfig::metaEndpointPrefix, "/meta/data.json") {}
  // Retries until it has the file.
  void GetData(std::function<void(const MetaData&)> onSuccess);
};

}  // namespace network
