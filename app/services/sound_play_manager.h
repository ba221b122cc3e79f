#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/singleton.h"

namespace game {

// Plays what the game wants to be heard, by the places of SOUND_DEFINE. What is unknown is silent. Main
// thread only: battles ask with events.
class SoundPlayManager : public tolvi::Singleton<SoundPlayManager> {
  public:
    // Music: an opening, and what follows it.
    using Music = std::vector<int32_t>;
    static const Music main_music_id;      // of the hall
    static const Music music_shhengli_id;  // when it gets tight

    void PlaySound(int32_t sound_id) { PlaySound(sound_id, 0); }
    void PlaySound(int32_t sound_id, float delay);  // seconds
    void PlayFunctionSound(int32_t sound_id);       // of the interface; ends the one before
    // Ends the voice that speaks. One that is still to be downloaded isn't heard.
    void PlayHeroSound(int32_t sound_id);

    // Music doesn't begin when the player wants none, or when it plays already.
    void PlayBgMusic(int32_t sound_id);
    enum class Follow { Early, Late };  // how long before its end the opening makes room
    void PlayBgMusics(const Music& sound_ids, Follow follow = Follow::Late);
    void PlayBgChannel();  // what belongs to this place
    void StopBgMusic();

    // From the start of a battle's view to its end: hears what the battle wants to be heard. Those sounds
    // come in bursts, and are not started again for a while.
    void Init();
    void Clear();
    // Once in a frame: twice would only be louder, and after a hitch a battle wants dozens at a time.
    void PlayBattleSound(int32_t sound_id);

  private:
    void AddAttackHitSound(int32_t sound_id);
    void AddEnemyBornSound(const std::string& template_name);
    void AddEnemyDeadSound(const std::string& template_name);
    void PlayRarely(int32_t sound_id, int64_t pause_ms);
    void OnNewFiles();

    std::map<int32_t, int64_t> blocked_;  // until when, in ms
    std::map<int32_t, int64_t> begun_;    // in which frame of the screen
    Music current_music_;
    Follow current_follow_ = Follow::Late;
    bool is_music_there_ = false;  // else it begins once it's downloaded
};

}  // namespace game
