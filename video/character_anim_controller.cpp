#include "video/character_anim_controller.h"

#include <algorithm>
#include <random>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "engine/ui/widget.h"

namespace game {

using engine::Callback;
using engine::Concat;
using engine::LogError;
using engine::LogWarning;

namespace {

constexpr int most_failures = 2;

// CharacterAnims/anim_config.json
struct AnimConfigClip {
    std::string file;
    float offsetX = 0, offsetY = 0;
    static const tolvi::RecordType Type;
};
RECORD(AnimConfigClip, file, offsetX, offsetY);

struct AnimConfig {
    std::vector<AnimConfigClip> clips;
    static const tolvi::RecordType Type;
};
RECORD(AnimConfig, clips);

std::string FileName(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

// 0 to count - 1.
int Draw(int count) {
    static std::mt19937 generator{std::random_device()()};
    return static_cast<int>(generator() % static_cast<unsigned>(count));
}

std::string_view NameOf(CharacterAnimController::AnimState state) {
    constexpr std::string_view names[] = {"PlayingEnter", "Idle01", "PlayingRandom", "PlayingShoot"};
    return names[static_cast<size_t>(state)];
}

}  // namespace

// ---- its life

void CharacterAnimController::OnCreate() {
    Component::OnCreate();
    display_ = engine::AddWidget<FilmPicture>(Object(), "film", engine::AreaLayout::Fill());
    for (Player& player : players_) {
        auto& films = engine::SceneObject::Make("player", Object()).Add<engine::VideoPlayer>();
        films.first_frame.Add(Callback<void()>([this, &player] { OnFirstFrame(player); }));
        films.ended.Add(Callback<void()>([this, &player] { OnEnded(player); }));
        films.failed.Add(Callback<void(const std::string&)>([this, &player](auto&) { OnFailed(player); }));
        player.player = films;
    }
    ResetIdleRepeat();
}

void CharacterAnimController::OnShow() {
    Component::OnShow();
    if (playback_started_ && !timeline_mode_) PlayIdleAlone();
}

void CharacterAnimController::OnStart() {
    Component::OnStart();
    if (useExternalConfig || suppressAutoPlay || playback_started_) return;
    if (idleClip.empty()) return LogError("[CharacterAnimController] Idle clip not set!");
    playback_started_ = true;
    PlayIdleAlone();
}

void CharacterAnimController::OnHide() {
    EndFade();
    CloseBoth();
    Component::OnHide();
}

void CharacterAnimController::OnStep() {
    if (fade_ < 0) return;
    fade_ += engine::Runtime::Current().Clock().real_delta;
    const float light = std::min(1.0f, static_cast<float>(fade_) / enterFadeDuration);
    display_->SetTint({light, light, light});
    if (light >= 1) EndFade();
}

void CharacterAnimController::EndFade() {
    fade_is_due_ = false;
    fade_ = -1;
    display_->SetTint({});
}

void CharacterAnimController::ReadClipOffsets() {
    knows_clip_offsets_ = true;
    const std::string file = Clip::FileOf(basePath, "CharacterAnims/anim_config.json");
    if (!engine::FileExists(file)) return;
    const auto config = tolvi::JsonManager::ReadVO<AnimConfig>(file, engine::ReadTextFile(file).value_or(""));
    if (!config) return;
    for (const AnimConfigClip& clip : config->clips) {
        if (!clip.file.empty()) clip_offsets_[clip.file] = {clip.offsetX, clip.offsetY};
    }
}

void CharacterAnimController::Place(const std::string& path) {
    if (!knows_clip_offsets_) ReadClipOffsets();
    const auto offset = clip_offsets_.find(FileName(path));
    display_->Object().GetOrAdd<engine::Area>().SetPosition(offset == clip_offsets_.end() ? engine::Vec2()
                                                                                          : offset->second);
}

void CharacterAnimController::ResetIdleRepeat() {
    idle_repeat_count_ = 0;
    idle_repeat_target_ = 1 + Draw(std::max(1, IdleRepeatMax));
}

// ---- its players

void CharacterAnimController::Open(Player& player, const std::string& path, bool plays) {
    Close(player);
    if (path.empty()) return;
    player.path = path;
    player.load.Begin(
        {.path = path, .custom_source = custom_source_, .base_path = basePath},
        [this, &player, plays](std::shared_ptr<Clip> clip) {
            if (!clip) {
                LogError("[CharacterAnimController] there is no such clip: '", player.path, "'");
                failures_[player.path] = most_failures;
                return OnFailed(player);
            }
            static int sequence = 0;
            player.clip = std::move(clip);
            player.clip->PutOn(*player.player, Concat(WithEnding(FileName(player.path), ""), "_",
                                                      player.player->Object().Id(), "_", ++sequence));
            player.player->looping = false;
            plays ? player.player->Play() : player.player->Prepare();
        });
}

void CharacterAnimController::Close(Player& player) {
    player.load.Cancel();
    if (player.player) player.player->Stop();
    player.clip = nullptr;
    player.path.clear();
    player.is_ready = false;
}

void CharacterAnimController::CloseBoth() {
    for (Player& player : players_) Close(player);
    pending_switch_.reset();
}

void CharacterAnimController::CancelInFlightLoads() {
    for (Player& player : players_) player.load.Cancel();
}

void CharacterAnimController::PlayAlone(const std::string& path) {
    CloseBoth();
    ResetIdleRepeat();
    Place(path);
    Open(Active(), path, true);
}

void CharacterAnimController::PlayIdleAlone() {
    EndFade();
    current_state_ = AnimState::Idle01;
    PlayAlone(idleClip);
}

const std::string& CharacterAnimController::ClipOf(AnimState state) const {
    static const std::string none;
    switch (state) {
        case AnimState::PlayingEnter:
            return enterClip;
        case AnimState::Idle01:
            return idleClip;
        case AnimState::PlayingShoot:
            return shotClip;
        default:
            return last_random_index_ < 0 ? none : randomClips[static_cast<size_t>(last_random_index_)];
    }
}

// Never the same one twice, if there are several.
void CharacterAnimController::ChooseRandomClip() {
    const int count = static_cast<int>(randomClips.size());
    const int before = std::exchange(last_random_index_, Draw(count));
    while (count > 1 && last_random_index_ == before) last_random_index_ = Draw(count);
}

void CharacterAnimController::PreloadNext() {
    if (timeline_mode_) return;
    if (!IsIdle()) return Preload(idleClip);
    if (randomClips.empty()) return;
    ChooseRandomClip();
    Preload(ClipOf(AnimState::PlayingRandom));
}

void CharacterAnimController::Preload(const std::string& path) {
    Close(Standby());
    if (path.empty() || failures_[path] >= most_failures) return GiveUpSwitch();
    Open(Standby(), path, false);
}

// ---- from one clip to the next

void CharacterAnimController::RequestSwitch(AnimState state) {
    if (Standby().is_ready) return DoSwap(state);
    pending_switch_ = state;
    if (Standby().path.empty()) Preload(ClipOf(state));
}

void CharacterAnimController::DoSwap(AnimState state) {
    const std::string& path = ClipOf(state);
    if (Standby().path != path) {
        pending_switch_ = state;
        return Preload(path);
    }
    pending_switch_.reset();
    EndFade();
    Place(path);
    display_->SetTexture(Standby().player->target);
    Standby().player->Play();
    Close(Active());
    active_ = 1 - active_;
    current_state_ = state;
    PreloadNext();
}

// What it was to switch to can't be played.
void CharacterAnimController::GiveUpSwitch() {
    const std::optional<AnimState> wanted = std::exchange(pending_switch_, std::nullopt);
    if (!wanted) return;
    if (wanted == AnimState::Idle01) return GiveUp();
    Active().player->looping = false;
    if (!Active().player->IsPlaying()) Active().player->Play();
}

void CharacterAnimController::GiveUp() {
    CloseBoth();
    EndFade();
    current_state_ = AnimState::Idle01;
    playback_started_ = false;
    display_->SetTexture(nullptr);
    lost.Raise();
}

void CharacterAnimController::OnFirstFrame(Player& player) {
    player.is_ready = true;
    if (&player == &Standby()) {
        if (pending_switch_) DoSwap(*pending_switch_);
        return;
    }
    display_->SetTexture(player.player->target);
    if (std::exchange(fade_is_due_, false)) fade_ = 0;
    if (Standby().path.empty()) PreloadNext();
}

void CharacterAnimController::OnEnded(Player& player) {
    if (&player != &Active() || player.player->looping) return;
    failures_.erase(player.path);  // it can be played to its end
    if (timeline_mode_) {
        if (const auto then = std::exchange(on_timeline_clip_complete_, {})) then();
        return;
    }
    if (!IsIdle()) return RequestSwitch(AnimState::Idle01);
    if (!randomClips.empty() && ++idle_repeat_count_ >= idle_repeat_target_) {
        ResetIdleRepeat();
        if (!Standby().path.empty()) return RequestSwitch(AnimState::PlayingRandom);
        PreloadNext();
    }
    player.player->Play();
}

void CharacterAnimController::OnFailed(Player& player) {
    const std::string path = player.path;
    const bool is_hopeless = ++failures_[path] >= most_failures;
    if (&player == &Standby()) {
        Close(player);
        return is_hopeless ? GiveUpSwitch() : Preload(path);
    }
    if (timeline_mode_) return OnEnded(player);
    if (path == idleClip && is_hopeless) return GiveUp();
    PlayIdleAlone();
}

// ---- what it's told

void CharacterAnimController::UpdateClipConfig(const std::string& newEnter, const std::string& newIdle,
                                               const std::vector<std::string>& newRandom,
                                               const std::string& newShot) {
    enterClip = newEnter;
    idleClip = newIdle;
    randomClips = newRandom;
    shotClip = newShot;
    last_random_index_ = -1;
    timeline_mode_ = false;
    on_timeline_clip_complete_ = {};
    failures_.clear();
    playback_started_ = true;
    if (!display_) return;  // it begins when it's first seen
    display_->SetTexture(nullptr);
    PlayIdleAlone();
}

void CharacterAnimController::Enter() {
    constexpr std::string_view ignored = "[CharacterAnimController] Enter() ignored: ";
    if (!display_) return LogWarning(ignored, "nobody has seen it yet.");
    if (enterClip.empty()) return LogWarning(ignored, "enterClip is empty.");
    if (!IsIdle())
        return LogWarning(ignored, "currentState=", NameOf(current_state_), ", only valid in Idle01.");
    failures_.clear();
    EndFade();
    current_state_ = AnimState::PlayingEnter;
    playback_started_ = true;
    PlayAlone(enterClip);
    if (enterFadeDuration <= 0) return;
    fade_is_due_ = true;
    display_->SetTint({0, 0, 0});
}

void CharacterAnimController::TriggerShoot() {
    if (!display_ || !IsIdle() || !HasShotClip() || timeline_mode_) return;
    EndFade();
    failures_.clear();
    ResetIdleRepeat();
    playback_started_ = true;
    // The figure breathes on until the clip is ready.
    Active().player->looping = true;
    pending_switch_ = AnimState::PlayingShoot;
    Preload(shotClip);
}

std::vector<std::string> CharacterAnimController::GetAllClipPaths() const {
    std::vector<std::string> paths = {enterClip, idleClip};
    paths.insert(paths.end(), randomClips.begin(), randomClips.end());
    paths.push_back(shotClip);
    std::erase(paths, "");
    return paths;
}

void CharacterAnimController::EnterTimelineMode() {
    EndFade();
    timeline_mode_ = true;
    CloseBoth();
}

void CharacterAnimController::PlayClipForTimeline(const std::string& clipPath, Callback<void()> onComplete) {
    if (!timeline_mode_)
        return LogWarning("[CharacterAnimController] PlayClipForTimeline called outside timeline mode");
    on_timeline_clip_complete_ = std::move(onComplete);
    PlayAlone(clipPath);
}

void CharacterAnimController::ExitTimelineMode() {
    on_timeline_clip_complete_ = {};
    timeline_mode_ = false;
    PlayIdleAlone();
}

}  // namespace game
