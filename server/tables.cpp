#include "server/tables.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "engine/files/files.h"
#include "framework/maths/random_pickup.h"
#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "server/town/chance.h"

namespace server {

namespace {

// Returns the rank that is used if the table has no rows.
rows::PlayerRank FirstRank() {
  rows::PlayerRank row;
  row.rank = 1;
  row.playerCircle = 30;
  row.maxQmp = 100;
  return row;
}

template <class Row, class Key>
const Row* Find(const std::vector<Row>& rows, Key Row::* column, const auto& key) {
  const auto found = std::ranges::find(rows, key, column);
  return found == rows.end() ? nullptr : &*found;
}

}  // namespace

Tables::Tables(std::filesystem::path folder) : folder_(std::move(folder)) {
  const auto read = [&]<class Row>(std::vector<Row>& rows) {
    const std::string name = masterdata::TableName<Row>();
    try {
      rows = masterdata::ReadMessage<Row>(Read(name));
    } catch (const masterdata::TableError& error) {
      spdlog::error("master data: {}: {}", name, error.what());
    }
  };
  read(ranks);
  read(fixtures);
  read(skins);
  read(harvests);
  read(goods);
  read(items);
  read(stones);
  read(achievements);
  read(rallies);
  read(efficacies);
  read(efficacyKinds);
  read(efficacyGroups);
  read(constants);
  read(appeals);
  read(boxes);
  read(monsters);
  read(banners);
  read(texts);
  read(terms);
  // Reads the tables that only the server uses, and the models of spots, which the game uses, too.
  const auto readOwn = [&]<class Row>(std::vector<Row>& rows) {
    if (const auto file = engine::ReadFile(folder_ / masterdata::ResourceName<Row>()))
      rows = masterdata::ReadLocal<Row>(*file);
  };
  readOwn(spots);
  readOwn(greetings);
}

std::string Tables::Read(const std::string& name) const {
  const auto named = [](char c) { return std::isalnum(static_cast<unsigned char>(c)); };
  if (!std::all_of(name.begin(), name.end(), named)) return "";
  return engine::ReadFile(folder_ / (name + ".pbf")).value_or("");
}

int Tables::Constant(rows::ConstantName name) const {
  const auto* row = Find(constants, &rows::Common::constantName, name.constant.name);
  return row ? row->parameter : name.constant.value;
}

const rows::PlayerRank& Tables::RankAt(int64_t experience) const {
  const rows::PlayerRank* rank = nullptr;
  for (const auto& row : ranks) {
    if (!rank || row.rankExp <= experience) rank = &row;
  }
  static const rows::PlayerRank first = FirstRank();
  return rank ? *rank : first;
}

const rows::OpItemShopList* Tables::ItemProduct(std::string_view productId) const {
  return Find(items, &rows::OpItemShopList::productId, productId);
}

int Tables::Fixture(rows::BlockFixtureType type, uint64_t draw) const {
  std::vector<double> weights;
  for (const auto& row : fixtures)
    weights.push_back(rows::BlockFixtureType(row.type) == type ? row.weight : 0);
  const size_t index = framework::RandomPickup::GetRandomIndex(weights, town::ShareOf(draw));
  return index < fixtures.size() ? fixtures[index].id : 1;
}

rows::BlockFixtureType Tables::FixtureType(int id) const {
  const auto* row = Find(fixtures, &rows::BlockFixtures::id, id);
  return rows::BlockFixtureType(row ? row->type : 0);
}

const rows::ItemData* Tables::Item(int id) const {
  return Find(goods, static_cast<int rows::ItemData::*>(&rows::ItemData::id), id);
}

town::Text Tables::TextOf(int id) const {
  const auto* text = Find(texts, static_cast<int rows::TextData::*>(&rows::TextData::id), id);
  return text ? town::Text{text->textJa, text->textEn} : town::Text();
}

town::Text Tables::TermsOfService() const {
  const auto* row = Find(terms, &rows::Term::type, static_cast<int>(rows::TermsType::TermsOfService));
  return row ? town::Text{row->textJa, row->textEn} : town::Text();
}

std::vector<int> Tables::EfficaciesOf(const rows::ItemData& item) const {
  const auto* group = Find(efficacyGroups, &rows::EfficacyGroup::id, item.efficacyGroupId);
  if (group == nullptr) return {};
  std::vector<int> ids{group->efficacyDataId1, group->efficacyDataId2, group->efficacyDataId3};
  std::erase(ids, 0);
  return ids;
}

const rows::FieldEfficacyData* Tables::Efficacy(int id) const {
  return Find(efficacies, &rows::FieldEfficacyData::id, id);
}

rows::EfficacyKind Tables::EfficacyKind(int efficacy) const {
  const auto* row = Efficacy(efficacy);
  const auto* kind = row ? Find(efficacyKinds, &rows::EfficacyDefine::id, row->efficacyDefineId) : nullptr;
  return rows::EfficacyKind(kind ? kind->efficacyKind : 0);
}

}  // namespace server
