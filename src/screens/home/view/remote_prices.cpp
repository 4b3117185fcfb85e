#include "screens/home/view/remote_prices.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <vector>

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/tile_lattice.h"
#include "field/labels/label_layout.h"
#include "field/world/map.h"
#include "field/world/world_ground.h"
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
constexpr float kFree = 4;   // gap below the block's middle, for a mark or a box
constexpr float kAids = 90;  // width of the column of buttons on the right
constexpr Sides kEdges{kWide, kHigh, kAids + kWide, kHigh};

// Returns the areas that no price may cover: the player's status, and the button that ends remote mode with
// the countdown above it.
std::array<field::LabelBox, 2> Controls(glm::vec2 screen) {
  constexpr glm::vec2 kStatus(460, 214), kWayBack(300, 202);
  return {{{{(kStatus.x - screen.x) / 2, (screen.y - kStatus.y) / 2}, kStatus},
           {{0, (kWayBack.y - screen.y) / 2}, kWayBack}}};
}

// Whether the block is at this point of the screen. A large block shows its price even if its middle isn't
// visible.
bool IsSeenAt(const CityBlock& block, glm::vec2 viewport) {
  const auto ground = field::WorldGround::GetWorldPosition(viewport * glm::vec2(Screen::size()));
  return ground && IsInCircle(block, *ground, 0);
}

}  // namespace

void RemotePrices::OnUpdate() {
  constexpr float kPause = .2f;
  const Engine& engine = Engine::Current();
  if (!map_.city || Camera::Main() == nullptr) return;
  wait_ -= engine.clock().delta;
  if (wait_ <= 0) {
    wait_ = kPause;
    Choose();
  }
  const glm::vec2 screen = RectOf(object()).size();
  const Area room = RoomBetween(kEdges, screen);
  const auto controls = Controls(screen);
  std::vector<const Tag*> tags;
  std::vector<field::LabelBox> boxes;  // places of prices; those of nearer blocks have priority
  for (const Tag& tag : m_Tags) {
    const CityBlock* block = map_.city->GetBlock(tag.blockId);
    if (block == nullptr) {
      tag.paper->object().SetActive(false);
      continue;
    }
    const glm::vec2 middle(Camera::Main()->WorldToViewport(block->position()));
    const glm::vec2 place = (middle - .5f) * screen - glm::vec2(0, kFree + kHigh);
    field::LabelBox box{place, kSize};
    for (const auto& control : controls) StepAside(box, control);
    const glm::vec2 free = glm::clamp(box.centre, room.min, room.max);
    tag.paper->SetAnchoredPosition(free);
    if (glm::distance(place, free) < kWide || IsSeenAt(*block, free / screen + .5f)) {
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
  std::vector<std::pair<float, const CityBlock*>> found;
  map_.city->ForEachBlock([&](const CityBlock& block) {
    if (!block.selected() || !block.canCommunicate() || block.remoteRequired.walkingPoints <= 0) return;
    if (block.visited()) return;  // free for whoever has passed it
    const glm::vec3 at = Camera::Main()->WorldToViewport(block.position());
    if (at.z > 0) found.emplace_back(glm::distance(glm::vec2(at), glm::vec2(.5f)), &block);
  });
  std::ranges::sort(found);
  const auto points = work_.walkingPoints().current();
  for (std::size_t i = 0; i < m_Tags.size(); ++i) {
    Tag& tag = m_Tags[i];
    tag.blockId = i < found.size() ? found[i].second->uniqId() : "";
    if (tag.blockId.empty()) continue;
    const int price = found[i].second->remoteRequired.walkingPoints;
    tag.price->SetText(std::to_string(price));
    tag.price->SetColour(price > points ? theme::kDanger : theme::kInk);
  }
}

bool RemotePrices::IsShownOn(const std::string& blockId) const {
  return std::ranges::any_of(m_Tags, [&](const Tag& tag) {
    return tag.blockId == blockId && tag.paper->object().activeInHierarchy();
  });
}

std::string RemotePrices::BlockAt(glm::vec2 screen) const {
  const auto tag = std::ranges::find_if(m_Tags, [&](const Tag& tag) {
    return tag.paper->object().activeInHierarchy() && tag.paper->ContainsScreenPoint(screen);
  });
  return tag == m_Tags.end() ? "" : tag->blockId;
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
