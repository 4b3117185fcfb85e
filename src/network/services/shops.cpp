#include "network/services/shops.h"

namespace network::services {

using namespace network::NetworkError;
namespace WalkStoneShop = network::records::WalkStoneShop;
namespace BillingItemShop = network::records::BillingItemShop;

void MyWalkStonesShop::Get(std::int32_t age, OnValues<WalkStoneShop::WalkStoneProduct> onSuccess) {
  Clear();
  query_ = fmt::format("age={}", age);
  GetJson(WithValues(std::move(onSuccess)));
}

void MyWalkStonesShop::Post(const WalkStoneShop::PurchaseProduct& purchaseProduct,
                            OnData<WalkStoneShop::PurchaseResult> onSuccess, OnDone onRefused) {
  Clear();
  const auto onFailure = [onRefused = std::move(onRefused)](const ErrorInfo& error) {
    if (error.isRefusal()) framework::Call(onRefused);
    return error.isRefusal();
  };
  PostJson(Repeat::Harmless, purchaseProduct, WithData(std::move(onSuccess)), {.onFailure = onFailure});
}

void MyBillingItemsShop::Get(OnValues<BillingItemShop::Product> onSuccess) {
  Clear();
  GetJson(WithValues(std::move(onSuccess)));
}

void MyBillingItemsShop::Post(const BillingItemShop::PurchaseProduct& purchaseProduct,
                              OnData<BillingItemShop::PurchaseResult> onSuccess,
                              std::function<void(PurchaseFailure)> onFailure) {
  Clear();
  PostJson(Repeat::KeptDeed, purchaseProduct, WithData(std::move(onSuccess)),
           {.onFailure = Refusals(
                onFailure, {{{BAD_REQUEST_NO_INVENTORY_SPACE, 400}, PurchaseFailure::NoInventorySpace},
                            {{BAD_REQUEST_NO_ITEM_SPACE, 400}, PurchaseFailure::NoItemSpace},
                            {{BAD_REQUEST_OUT_OF_SALE_TERM, 400}, PurchaseFailure::OutOfSaleTerm},
                            {{BAD_REQUEST_NOT_ENOUGH_POINTS, 400}, PurchaseFailure::NotEnoughWalkStone}}),
            .thing = kPurse});
}

void MyWalkStones::Get(OnData<WalkStoneShop::PurchaseResult> onSuccess) {
  Clear();
  GetJson(WithData(std::move(onSuccess)));
}

}  // namespace network::services
