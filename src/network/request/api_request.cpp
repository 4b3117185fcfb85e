/*
 * Holds the parts of ApiRequest that don't depend on the reply type: the endpoint, the headers and
 * the JSON step behind ParseJson.
 */
#include "network/request/api_request.h"

#include "network/request/network_config.h"
#include "network/request/request_header.h"

namespace network {

ApiRequest::ApiRequest(std::string path) : ApiRequest(NetworkConfig::GetEapiEndpoint(), std::move(path)) {}

ApiRequest::ApiRequest(std::string baseUri, std::string path)
    : BaseRequest(std::move(baseUri), std::move(path)) {
  // Replaces the common headers that the BaseRequest constructor has set; Send copies this member
  // into each order.
  headers = RequestHeader::CreateApiHeader;
}

bool ApiRequest::Read(Connector& connector, const framework::Shape& shape, void* reply) {
  try {
    return framework::ReadJson(shape, reply, connector.body());
  } catch (const framework::JsonError&) {
    // Makes ParseJson discard the partly filled reply, skip onReply and pass an empty optional on.
    return false;
  }
}

}  // namespace network
