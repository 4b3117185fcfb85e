#include "masterdata/store/tables.h"

namespace masterdata {
namespace {

// Whether a row is valid now. Its start and end are inclusive; 0 means no limit.
template <class Row>
bool IsOpen(const Row& row, std::int32_t now) {
  return (row.start == 0 || row.start <= now) && (row.end == 0 || now <= row.end);
}

}  // namespace

const TableOf<Sound>& Database::soundDictionary() const { return All<Sound>(); }
const TableOf<TextColorDefine>& Database::textColorDefineDictionary() const { return All<TextColorDefine>(); }
const TableOf<BlockJapanBoundary>& Database::blockJapanBoundaryDictionary() const {
  return All<BlockJapanBoundary>();
}
const TableOf<CreditDataJp>& Database::creditDataJpDictionary() const { return All<CreditDataJp>(); }
const TableOf<ItemData>& Database::itemDataDictionary() const { return All<ItemData>(); }
const TableOf<OpItemShopList>& Database::opItemShopListDictionary() const { return All<OpItemShopList>(); }
const TableOf<OpWalkStoneShopList>& Database::opWalkStoneShopListDictionary() const {
  return All<OpWalkStoneShopList>();
}
const TableOf<PlayerRank>& Database::playerRankDictionary() const { return All<PlayerRank>(); }
const TableOf<Skin>& Database::skinDictionary() const { return All<Skin>(); }
const TableOf<StampRallies>& Database::stampRalliesDictionary() const { return All<StampRallies>(); }
const TableOf<MonsterData>& Database::monsterDataDictionary() const { return All<MonsterData>(); }
const TableOf<EventBanner>& Database::eventBannerDictionary() const { return All<EventBanner>(); }
const TableOf<FieldEfficacyData>& Database::fieldEfficacyDataDictionary() const {
  return All<FieldEfficacyData>();
}
const Table<std::string, SoundNonResident>& Database::soundNonResidentIdDictionary() const {
  return tables_->soundsNonResidentById;
}
const Table<std::string, Common>& Database::commonConstantDictionary() const {
  return tables_->constantsByName;
}

RowRef<Sound> Database::GetSound(std::string_view id) const { return All<Sound>().Find(id); }
RowRef<SpotFixtures> Database::GetSpotFixtures(int id) const { return All<SpotFixtures>().Find(id); }
RowRef<BlockFixtures> Database::GetBlockFixtures(int id) const { return All<BlockFixtures>().Find(id); }
RowRef<BlockPlace> Database::GetBlockPlace(int id) const { return All<BlockPlace>().Find(id); }
RowRef<BlockPlaceData> Database::GetBlockPlaceData(int id) const { return All<BlockPlaceData>().Find(id); }
RowRef<BlockPoi> Database::GetBlockPoi(int poiId) const { return All<BlockPoi>().Find(poiId); }
RowRef<BlockProps> Database::GetBlockProps(int id) const { return All<BlockProps>().Find(id); }
RowRef<CreditDataJp> Database::GetCreditDataJp(int id) const { return All<CreditDataJp>().Find(id); }
RowRef<CriterionBox> Database::GetCriterionBox(int id) const { return All<CriterionBox>().Find(id); }
RowRef<EfficacyDefine> Database::GetEfficacyDefine(int id) const { return All<EfficacyDefine>().Find(id); }
RowRef<EfficacyGroup> Database::GetEfficacyGroup(int id) const { return All<EfficacyGroup>().Find(id); }
RowRef<FieldEfficacyData> Database::GetFieldEfficacyData(int id) const {
  return All<FieldEfficacyData>().Find(id);
}
RowRef<ItemData> Database::GetItemData(int id) const { return All<ItemData>().Find(id); }
RowRef<ItemType> Database::GetItemType(int id) const { return All<ItemType>().Find(id); }
RowRef<TextData> Database::GetTextData(int id) const { return All<TextData>().Find(id); }
RowRef<Message> Database::GetMessage(int id) const { return All<Message>().Find(id); }
RowRef<OpItemShopGroupList> Database::GetOpItemShopGroupList(int id) const {
  return All<OpItemShopGroupList>().Find(id);
}
RowRef<OpItemShopList> Database::GetOpItemShopList(int id) const { return All<OpItemShopList>().Find(id); }
RowRef<OpWalkStoneShopList> Database::GetOpWalkStoneShopList(int id) const {
  return All<OpWalkStoneShopList>().Find(id);
}
RowRef<PlayerRank> Database::GetPlayerRank(int rank) const { return All<PlayerRank>().Find(rank); }
RowRef<Skin> Database::GetSkin(int id) const { return All<Skin>().Find(id); }

const std::vector<RowRef<AchievementUnlock>>& Database::GetAchievementUnlockData(int category) const {
  return tables_->achievementsByCategory.at(static_cast<std::size_t>(category));
}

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
  return All<EventBanner>().First([&, now = sources_.unixTime()](const auto& row) {
    return row.placement == placement && IsOpen(row, now);
  });
}

std::string Database::GetDebugBlockAttributeName(int id) const {
  const auto row = tables_->debugAttributesById.Find(id);
  return row ? row->name : "";
}

std::vector<RowRef<Message>> Database::GetMessage(int type, int rank) const {
  return All<Message>().Where([&, now = sources_.unixTime()](const Message& row) {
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

}  // namespace masterdata
