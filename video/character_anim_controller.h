#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/math/vector.h"
#include "engine/scene/scene_object.h"
#include "engine/video/video_player.h"
#include "video/avpk_device_util.h"
#include "video/clip.h"
#include "video/film_picture.h"

namespace game {

// A figure that moves: it comes in, breathes, does one thing or another meanwhile, and strikes when it's told
// to. While one of its two players shows a clip, the other one opens the next, so that something is always
// seen. Made on an object with an Area; who wants to play clips of his own sets `useExternalConfig` before.
class CharacterAnimController : public engine::Component, public IAvpkSourceConsumer {
  public:
    enum class AnimState { PlayingEnter, Idle01, PlayingRandom, PlayingShoot };

    CharacterAnimController() = default;
    CharacterAnimController(const CharacterAnimController&) = delete;

    // ---- settings
    std::string basePath;            // searched before what came with the client
    bool useExternalConfig = false;  // nothing plays until UpdateClipConfig
    bool suppressAutoPlay = false;
    std::string enterClip;
    std::string idleClip = "CharacterAnims/动作01-呼吸.mp4";
    std::vector<std::string> randomClips = {"CharacterAnims/动作02-摸弓.mp4",
                                            "CharacterAnims/动作03-撩头发.mp4",
                                            "CharacterAnims/动作04-哈气撩头发.mp4"};
    std::string shotClip = "CharacterAnims/动作05-射箭01.mp4";
    float enterFadeDuration = 0.4f;  // out of the dark, in seconds
    int32_t IdleRepeatMax = 3;       // how often it breathes at most before it does something else

    // ---- what it's told
    void SetCustomSource(std::shared_ptr<IAvpkSource> source) override { custom_source_ = std::move(source); }
    void ClearCustomSource() override { custom_source_ = nullptr; }

    // Another figure, which begins with its idle clip.
    void UpdateClipConfig(const std::string& newEnter, const std::string& newIdle,
                          const std::vector<std::string>& newRandom, const std::string& newShot);
    void SwitchCharacter(const std::string& newEnter, const std::string& newIdle,
                         const std::vector<std::string>& newRandom, const std::string& newShot) {
        UpdateClipConfig(newEnter, newIdle, newRandom, newShot);
    }
    void Enter();
    void TriggerShoot();
    bool IsIdle() const { return current_state_ == AnimState::Idle01; }
    bool HasShotClip() const { return !shotClip.empty(); }
    bool HasEnterClip() const { return !enterClip.empty(); }
    std::vector<std::string> GetAllClipPaths() const;
    void CancelInFlightLoads();

    // One clip at a time, in the order of somebody else.
    bool IsTimelineMode() const { return timeline_mode_; }
    void EnterTimelineMode();
    void PlayClipForTimeline(const std::string& clipPath, engine::Callback<void()> onComplete);
    void ExitTimelineMode();

    // There is nothing to be seen, since its idle clip can't be played.
    engine::Signal<> lost;

    void OnCreate() override;
    void OnShow() override;
    void OnStart() override;
    void OnStep() override;
    void OnHide() override;

  private:
    struct Player {
        engine::Ref<engine::VideoPlayer> player;
        ClipLoad load;
        std::shared_ptr<Clip> clip;
        std::string path;       // "": it's closed
        bool is_ready = false;  // its first picture is there
    };

    Player& Active() { return players_[active_]; }
    Player& Standby() { return players_[1 - active_]; }

    void Open(Player& player, const std::string& path, bool plays);
    void Close(Player& player);
    void CloseBoth();
    // On the player that is seen; the other one is closed.
    void PlayAlone(const std::string& path);
    void PlayIdleAlone();
    void PreloadNext();
    void Preload(const std::string& path);
    const std::string& ClipOf(AnimState state) const;
    void ChooseRandomClip();

    void RequestSwitch(AnimState state);
    void DoSwap(AnimState state);
    void GiveUpSwitch();
    void GiveUp();

    void OnFirstFrame(Player& player);
    void OnEnded(Player& player);
    void OnFailed(Player& player);

    void ReadClipOffsets();
    void Place(const std::string& path);
    void EndFade();
    void ResetIdleRepeat();

    std::shared_ptr<IAvpkSource> custom_source_;
    engine::Ref<FilmPicture> display_;
    Player players_[2];
    int active_ = 0;
    AnimState current_state_ = AnimState::Idle01;
    std::optional<AnimState> pending_switch_;  // until the other player is ready
    std::map<std::string, int> failures_;      // of clips, since the latest command
    int last_random_index_ = -1;
    int32_t idle_repeat_target_ = 1, idle_repeat_count_ = 0;
    bool playback_started_ = false;
    bool timeline_mode_ = false;
    engine::Callback<void()> on_timeline_clip_complete_;
    std::map<std::string, engine::Vec2> clip_offsets_;  // by the names of their files
    bool knows_clip_offsets_ = false;
    bool fade_is_due_ = false;
    double fade_ = -1;  // seconds of it; below 0 there is none
};

}  // namespace game
