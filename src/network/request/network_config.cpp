#include "network/request/network_config.h"

#include <fmt/format.h>

#include "framework/records/make_shape.h"
#include "framework/text/placeholders.h"

namespace network {
namespace {

const VersionTuple& ChooseLine(const MetaData& meta, std::int32_t client) {
  if (meta.curr && client == meta.curr->android) return *meta.curr;
  if (meta.next && client >= meta.next->android) return *meta.next;
  if (meta.prev && client >= meta.prev->android) return *meta.prev;
  throw OldBuild(fmt::format("deprecated app version:{}", client));
}

}  // namespace

VersionTuple NetworkConfig::SetEnvironment(const MetaData& meta, std::int32_t clientVersion) {
  const VersionTuple& line = ChooseLine(meta, clientVersion);
  const EndpointTuple& places = line.endpointPrefix.empty() ? static_cast<const EndpointTuple&>(meta) : line;
  const auto format = [&](const std::string& place, std::int32_t version) {
    return places.endpointPrefix + framework::ReplaceAll(framework::ReplaceAll(place, "$platform", "android"),
                                                         "$version", std::to_string(version));
  };
  eApiEndpoint_ = format(places.eApiEndpoint, line.game);
  manageEndpoint_ = format(places.manageApiEndpoint, line.manage);
  iApiEndpoint_ = format(places.iApiEndpoint, line.manage);
  masterDataEndpoint_ = format(places.masterDataEndpoint, line.masterData);
  assetBundleEndpoint_ = format(places.bundleEndpoint, line.androidAssetBundle);
  geoblocksEndpoint_ = format(places.geoblocksEndpoint, line.geoblocks);
  soundDataEndpoint_ = format(places.soundDataEndpoint, line.androidSoundData);
  mapsEndpoint_ = format(places.mapsEndpoint, line.maps);
  resourceEndpoint_ =
      format(places.resourceEndpoint.empty() ? "resource/$version" : places.resourceEndpoint, line.resource);
  endpointInformation_ = fmt::format(
      "env:prod\neApi:{}\ngeoblocks:{}\nmasterData:{}\nmaps:{}\nassetBundle:{}\nsoundData:{}\nresource:{}\n",
      line.game, line.geoblocks, line.masterData, line.maps, line.androidAssetBundle, line.androidSoundData,
      line.resource);
  return line;
}

void NetworkConfig::RequireAddresses() {
  for (const std::string* address : {&eApiEndpoint_, &masterDataEndpoint_, &assetBundleEndpoint_,
                                     &geoblocksEndpoint_, &soundDataEndpoint_, &mapsEndpoint_}) {
    if (!address->starts_with("http") || address->ends_with('/'))
      throw std::runtime_error("no address of a service: " + *address);
  }
}

bool NetworkConfig::IsOurs(std::string_view url) {
  for (const std::string* endpoint :
       {&eApiEndpoint_, &geoblocksEndpoint_, &mapsEndpoint_, &resourceEndpoint_, &manageEndpoint_,
        &iApiEndpoint_, &masterDataEndpoint_, &assetBundleEndpoint_, &soundDataEndpoint_}) {
    if (endpoint->empty() || !url.starts_with(*endpoint)) continue;
    const std::string_view rest = url.substr(endpoint->size());
    if (rest.empty() || rest[0] == '/' || rest[0] == '?') return true;
  }
  return false;
}

void Meta::GetData(std::function<void(const MetaData&)> onSuccess) {
  Clear();
  GetJson<MetaData>([onSuccess = std::move(onSuccess)](const MetaData& meta) {
    if (!meta.prev && !meta.curr && !meta.next) throw framework::JsonError("no release is served");
    onSuccess(meta);
  });
}

}  // namespace network
