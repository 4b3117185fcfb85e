#include "ui/timeline/timeline_controller.h"

#include <algorithm>
#include <optional>

#include "framework/objects/call.h"

namespace ui {

namespace {

void MoveTo(std::vector<Track>& tracks, double time) {
  for (Track& track : tracks) {
    for (Clip& clip : track.clips) {
      const bool isInside = !track.muted && clip.start <= time && time < clip.end;
      if (isInside == std::exchange(clip.isInside, isInside)) continue;
      framework::Call(isInside ? clip.enter : clip.leave);
    }
    MoveTo(track.children, time);
  }
}

}  // namespace

void SetMute(Track& track, bool muted) {
  track.muted = muted;
  for (Track& child : track.children) SetMute(child, muted);
}

Track* FindTrack(std::vector<Track>& tracks, std::string_view path) {
  const std::size_t slash = path.find('/');
  const auto found = std::ranges::find(tracks, path.substr(0, slash), &Track::name);
  if (found == tracks.end()) return nullptr;
  return slash == path.npos ? &*found : FindTrack(found->children, path.substr(slash + 1));
}

void TimelineController::AddBlock(Block block) {
  std::erase_if(m_Blocks, [&](const Block& b) { return b.name == block.name; });
  m_Blocks.push_back(std::move(block));
  std::ranges::stable_sort(m_Blocks, {}, &Block::start);
}

void TimelineController::Stop() {
  Pause();
  SetTime(0);
}

void TimelineController::SetTime(double time) {
  m_Time = time;
  const Block* block = GetCurrentBlock();
  const std::string name = block != nullptr ? block->name : "";
  if (name != m_CurrentBlock) {
    m_CurrentBlock = name;
    if (block != nullptr && block->autoPause) Pause();
    framework::Call(std::exchange(m_OnFinish, nullptr));
  }
  MoveTo(tracks, m_Time);
}

void TimelineController::PlayBlock(std::string_view name, std::function<void()> onFinish) {
  const Block* current = GetCurrentBlock();
  const Block* block = name.empty() ? current : GetBlock(name);
  const std::optional<double> start = block != nullptr ? std::optional(block->start) : std::nullopt;
  if (current != nullptr && current != block) SkipBlock();
  if (!start) return;
  SetTime(*start);
  m_OnFinish = std::move(onFinish);
  Play();
}

void TimelineController::SkipBlock(std::string_view name) {
  const Block* current = GetCurrentBlock();
  if (current != nullptr && (name.empty() || name == current->name)) SetTime(current->end);
}

const Block* TimelineController::GetBlock(std::string_view name) const {
  const auto found = std::ranges::find(m_Blocks, name, &Block::name);
  return found != m_Blocks.end() ? &*found : nullptr;
}

const Block* TimelineController::GetCurrentBlock() const {
  const auto found =
      std::ranges::find_if(m_Blocks, [this](const Block& b) { return b.start <= m_Time && m_Time < b.end; });
  return found != m_Blocks.end() ? &*found : nullptr;
}

void TimelineController::OnUpdate() {
  if (m_Playing) SetTime(m_Time + engine::Engine::Current().clock().delta);
}

}  // namespace ui
