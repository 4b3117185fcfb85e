#include "masterdata/store/database.h"

namespace App::Data {
namespace {

// Both limits belong to the time; 0 is none.
template <class Row>
bool IsOpen(const Row& row, std::int32_t now) {
  return (row.start == 0 || row.start <= now) && (row.end == 0 || now <= row.end);
}

}  // namespace

RowRef<OpItemShopList> Database::GetOpItemShopList(std::string_view productId) const {
  return All<OpItemShopList>().First([&](const auto& row) { return row.productId == productId; });
}

RowRef<PlayerRank> Database::CalculatePlayerRank(std::int64_t rankExp) const {
  const auto& ranks = All<PlayerRank>();
  const PlayerRank* next =
      std::find_if(ranks.begin(), ranks.end(), [&](const PlayerRank& row) { return row.rankExp > rankExp; });
  return next == ranks.begin() ? nullptr : ranks.Find((next - 1)->rank);
}

RowRef<HelpArticle> Database::GetHelpArticle(int placement) const {
  return All<HelpArticle>().First([&](const auto& row) { return row.placement == placement; });
}

RowRef<HarvestEarning> Database::GetHarvestEarning(int time) const {
  return All<HarvestEarning>().First(
      [&](const auto& row) { return row.startTime <= time && time < row.endTime; });
}

RowRef<EventBanner> Database::GetEventBanner(std::string_view placement) const {
  return All<EventBanner>().First([&, now = m_Sources.unixTime()](const auto& row) {
    return row.placement == placement && IsOpen(row, now);
  });
}

std::string Database::GetDebugBlockAttributeName(int id) const {
  const auto row = m_DebugBlockAttributeIdNameDictionary.Find(id);
  return row ? row->name : "";
}

std::vector<RowRef<Message>> Database::GetMessage(int type, int rank) const {
  return All<Message>().Where([&, now = m_Sources.unixTime()](const Message& row) {
    const auto platform = static_cast<MessagePlatform>(row.platform);
    return row.eventType == type &&
           (platform == MessagePlatform::Any || platform == MessagePlatform::Android) &&
           row.playerRankGte <= rank && rank <= row.playerRankLte && IsOpen(row, now);
  });
}

std::vector<RowRef<OpWalkStoneShopList>> Database::GetOpWalkStoneShopListByPlacement(
    std::string_view placement) const {
  return All<OpWalkStoneShopList>().Where([&](const auto& row) { return row.placement == placement; });
}

std::vector<RowRef<Term>> Database::GetTerm(int type) const {
  return All<Term>().Where([&](const Term& row) { return row.type == type; });
}

std::vector<RowRef<HelpField>> Database::GetHelpFields() const {
  return All<HelpField>().Where([](const auto&) { return true; });
}

std::vector<RowRef<Appeal>> Database::GetAppealData() const {
  return All<Appeal>().Where([](const auto&) { return true; });
}

}  // namespace App::Data
