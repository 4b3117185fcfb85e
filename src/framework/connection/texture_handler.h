#pragma once

#include <memory>

#include "engine/render/picture.h"
#include "framework/http/download_handler.h"
#include "framework/http/web_request_bridge.h"

namespace Fwk::Network {

// Receives a picture through the file cache. One that can't be read is dropped from there.
class DownloadHandlerTexture : public CacheableDownloadHandler {
 public:
  explicit DownloadHandlerTexture(WebRequestBridge& parent)
      : CacheableDownloadHandler(parent), parent_(parent) {}

  // Decoded on first use; none for a broken picture.
  std::shared_ptr<engine::Texture> texture() {
    if (texture_ == nullptr && data() != nullptr) {
      texture_ = engine::DecodePicture(
          {reinterpret_cast<const std::uint8_t*>(data()->data()), data()->size()}, parent_.url());
      if (texture_ == nullptr) parent_.RejectCachedFile();
    }
    return texture_;
  }

 private:
  WebRequestBridge& parent_;
  std::shared_ptr<engine::Texture> texture_;
};

}  // namespace Fwk::Network
