#include "screens/home/view/remote_prices.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <vector>

#include "engine/render/camera.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/labels/label_layout.h"
#include "field/world/map.h"
#include "screens/home/view/view_parts.h"
#include "state/game/session/walking_points.h"
#include "ui/theme/parts.h"

namespace screens {

using namespace engine;
using field::CityBlock;
using field::CityBlockManager;
namespace theme = ui::theme;

namespace {

constexpr glm::vec2 kSize(76, 32);
constexpr float kWide = kSize.x / 2, kHigh = kSize.y / 2;
constexpr float kFree = 4;   // below the block's middle, where a mark or a box may stand
constexpr float kAids = 90;  // the column of buttons at the right side
constexpr Sides kEdges{kWide, kHigh, kAids + kWide, kHigh};

// The status, and the way back to the walk: no price slides under them.
std::array<field::LabelBox, 2> Controls(glm::vec2 screen) {
  constexpr glm::vec2 kStatus(460, 214), kWayBack(300, 170);
  return {{{{(kStatus.x - screen.x) / 2, (screen.y - kStatus.y) / 2}, kStatus},
           {{0, (kWayBack.y - screen.y) / 2}, kWayBack}}};
}

}  // namespace

void RemotePrices::OnUpdate() {
  constexpr float kPause = .2f;
  const Engine& engine = Engine::Current();
  if (!m_Map.city || Camera::Main() == nullptr) return;
  m_Wait -= engine.clock().delta;
  if (m_Wait <= 0) {
    m_Wait = kPause;
    Choose();
  }
  const glm::vec2 screen = RectOf(object()).size();
  const Area room = RoomBetween(kEdges, screen);
  const auto controls = Controls(screen);
  std::vector<const Tag*> tags;
  std::vector<field::LabelBox> boxes;  // the nearer ones have the right of way
  for (const Tag& tag : m_Tags) {
    const glm::vec3 at = Camera::Main()->WorldToViewport(tag.place);
    const glm::vec2 place = (glm::vec2(at) - .5f) * screen - glm::vec2(0, kFree + kHigh);
    field::LabelBox box{place, kSize};
    for (const auto& control : controls) StepAside(box, control);
    const glm::vec2 free = glm::clamp(box.centre, room.min, room.max);
    tag.paper->SetAnchoredPosition(free);
    if (tag.isUsed && at.z > 0 && glm::distance(place, free) < kWide) {
      boxes.push_back({free, kSize, -static_cast<float>(tags.size()), tag.paper->object().activeSelf()});
      tags.push_back(&tag);
    } else {
      tag.paper->object().SetActive(false);
    }
  }
  field::Arrange(boxes, controls);
  for (std::size_t i = 0; i < tags.size(); ++i) tags[i]->paper->object().SetActive(boxes[i].shown);
}

void RemotePrices::Choose() {
  struct Found {
    const CityBlock* block;
    float distance;
  };
  std::vector<Found> found;
  m_Map.city->ForEachBlock([&](const CityBlock& block) {
    if (!block.selected() || !block.isCanCommunicate() || block.remoteRequired.walkingPoints <= 0) return;
    const glm::vec3 at = Camera::Main()->WorldToViewport(block.position());
    const glm::vec2 way = glm::abs(glm::vec2(at) - .5f);
    if (at.z > 0 && std::max(way.x, way.y) < .5f) found.push_back({&block, glm::length(way)});
  });
  std::ranges::sort(found, {}, &Found::distance);
  const auto points = m_Work.walkingPoints().current();
  for (std::size_t i = 0; i < m_Tags.size(); ++i) {
    Tag& tag = m_Tags[i];
    tag.isUsed = i < found.size();
    if (!tag.isUsed) continue;
    const int price = found[i].block->remoteRequired.walkingPoints;
    tag.place = found[i].block->position();
    tag.price->SetText(std::to_string(price));
    tag.price->SetColour(price > points ? theme::kDanger : theme::kInk);
  }
}

RemotePrices& AddRemotePrices(Object& parent, const field::Map& map, const state::GameWork& work) {
  Object& holder = Object::Create("RemotePrices", &parent);
  RectOf(holder).Fill();
  auto& prices = holder.Add<RemotePrices>(map, work);
  for (RemotePrices::Tag& tag : prices.m_Tags) {
    Image& paper = theme::AddArea(holder, "Price", kSize, theme::kGlass, kSize.y / 2);
    paper.SetTakesHits(false);
    theme::AddIcon(paper.object(), theme::Icon::Walk, theme::kPrimary)
        .rect()
        .Place({0, .5f}, {18, 0}, {24, 24});
    tag.price = theme::AddText(paper.object(), "Text", "", 18);
    tag.price->rect().Fill(30, 0, 6, 0);
    tag.paper = paper.rect();
    paper.object().SetActive(false);
  }
  holder.SetActive(false);
  return prices;
}

}  // namespace screens
