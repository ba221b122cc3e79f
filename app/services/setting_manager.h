#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "base/ordered_set.h"
#include "base/singleton.h"
#include "engine/core/signal.h"

namespace game {

// What players choose on their device. Each has a row in the source file: its key, and what holds without it.
// Those without a remark are 0 or 1; levels are 0 low, 1 middle, 2 high.
enum class Option : uint8_t {
    // How it looks.
    image_quality,  // level, of models
    resolution,     // level, of the world
    is_requires_depth_texture,
    is_has_sawtooth,  // smooth edges
    is_has_later,     // post-processing
    ui_effect_state,
    is_high_fps,
    is_high_render,
    is_memory_optimize,
    is_has_hardwave_speed_up,
    // What is heard.
    is_has_sound,
    is_has_bg_sound,
    is_has_voice,
    is_has_voice_mic,
    is_vibrate,
    // What battles show and do.
    effect_level,         // level; 0 none
    is_has_damage_tips,   // level
    is_alliance_message,  // heroes talk
    is_has_mp_bar,
    is_camera_move,
    camera_distance_type,  // 0 far, 1 middle, 2 near
    is_hero_camera_lock,
    is_show_card_effect,
    is_card_auto_level_up,
    is_equip_recommand,
    is_show_gold_boss_damage_tpye,
    is_pos_guide_type,
    can_show_battle_first_charge,  // an offer that is made once
    is_auto_save_battle_replay,
    // Others.
    is_hide_chat_temp,
    avpk_device_mode,    // of packed videos: 0 by itself, 1 on, 2 off
    avpk_hardware_mode,  // 0 by itself, 1 without textures of the system, 2 by software
    Count,
};
enum class Volume : uint8_t { volume_bg_sound, volume_sound, mic_volume, speaker_volume, Count };

// The player's settings: screens change them, all others ask. Main thread only; what battles ask for is in
// BattleSettingManager.
class SettingManager : public tolvi::Singleton<SettingManager> {
  public:
    SettingManager();

    // As before the first login: nobody has chosen anything. It takes effect with the next Init.
    void Forget();
    // At each login: reads the player's settings, and puts them into effect.
    void Init();
    void InitAvpkMode();  // at start
    void InitBgMusic();   // before the login: all that is heard

    int32_t Get(Option option) const { return values_[static_cast<size_t>(option)]; }
    bool Is(Option option) const { return Get(option) > 0; }
    float Get(Volume volume) const { return volumes_[static_cast<size_t>(volume)]; }
    // Takes effect at once, and is kept.
    void Change(Option option, int32_t value);
    void Flip(Option option) { Change(option, !Is(option)); }
    void Change(Volume volume, float value);
    // An option has another value: the player has changed it, or signed in.
    engine::Signal<Option> changed;
    engine::Signal<Volume> volume_changed;

    // What others ask most.
    int32_t GetEffectType() const { return Get(Option::effect_level); }
    int32_t GetImageQualityType() const { return Get(Option::image_quality); }
    bool GetSettingIsHasBgSound() const { return Is(Option::is_has_bg_sound); }
    // False while a battle catches up.
    bool GetIsHasBgSound() const { return IsLive(Option::is_has_bg_sound); }
    bool GetIsHasVibrate() const { return IsLive(Option::is_vibrate); }
    bool GetIsHasMpBar() const { return IsLive(Option::is_has_mp_bar); }

    // Heroes whose bar is hidden.
    const tolvi::OrderedSet<int32_t>& GetHeroMpBarList() const { return hero_mp_bar_list_; }
    bool GetIsHideHeroMPBar(int32_t hero_id) const { return hero_mp_bar_list_.Has(hero_id); }
    void SetHeroMPBar(tolvi::OrderedSet<int32_t> heroes);

  private:
    bool IsLive(Option option) const;
    std::string KeyOf(Option option) const;
    std::string KeyOf(Volume volume) const;
    void Read(Option option);
    void Read(Volume volume, const std::string& key);
    void KeepForTitle(Volume volume) const;
    void Apply(Option option) const;
    void Apply(Volume volume) const;
    void DefaultSetBySystem();
    std::string HeroMPBarPath() const;
    void LoadHeroMPBar();

    std::array<int32_t, static_cast<size_t>(Option::Count)> values_{};
    std::array<float, static_cast<size_t>(Volume::Count)> volumes_{};
    tolvi::OrderedSet<int32_t> hero_mp_bar_list_;
    int32_t session_id_ = 0;
};

}  // namespace game
