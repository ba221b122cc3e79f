#include "app/services/sound_play_manager.h"

#include <utility>

#include "app/assets/asset_bundles.h"
#include "app/services/setting_manager.h"
#include "app/services/sound_manager.h"
#include "app/text/game_utils.h"
#include "base/utils.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/runtime.h"

namespace game {

using engine::Bind;

namespace {

constexpr int32_t none = -1;

// How long a sound of a burst is not started again.
constexpr int64_t attack_hit_ms = 3'000;
constexpr int64_t enemy_born_ms = 20'000;
constexpr int64_t enemy_dead_ms = 3'000;

bool IsOnDevice(const std::string& address) {
    std::deque<AssetBundleVO> missing;
    return AssetBundles::Instance().GetNeedDownLoadAssetBundle({address}, missing) == 0;
}

// An opening may be missing.
bool HasFile(const SoundPlayManager::Music& music) {
    const SoundVO* sound = SoundConfigManager::Instance().GetSoundVO(music.back());
    return sound && engine::Assets::Current().HasFile<engine::AudioClip>(sound->sound_name);
}

}  // namespace

const SoundPlayManager::Music SoundPlayManager::main_music_id = {390, 234};
const SoundPlayManager::Music SoundPlayManager::music_shhengli_id = {391, 233};

void SoundPlayManager::PlaySound(int32_t sound_id, float delay) {
    if (sound_id != none) SoundManager::Instance().PlaySound(sound_id, delay);
}

void SoundPlayManager::PlayFunctionSound(int32_t sound_id) {
    SoundManager::Instance().StopChannel(SoundManager::function_channel);
    PlaySound(sound_id);
}

void SoundPlayManager::PlayHeroSound(int32_t sound_id) {
    const SoundVO* sound = SoundConfigManager::Instance().GetSoundVO(sound_id);
    if (!sound || !IsOnDevice(sound->sound_name)) return;
    SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    PlaySound(sound_id);
}

void SoundPlayManager::PlayBgMusic(int32_t sound_id) {
    if (sound_id != none) PlayBgMusics({sound_id});
}

void SoundPlayManager::PlayBgMusics(const Music& sound_ids, Follow follow) {
    if (!SettingManager::Instance().GetSettingIsHasBgSound()) return;
    if (sound_ids.empty() || (!current_music_.empty() && sound_ids[0] == current_music_[0])) return;
    SoundManager& sounds = SoundManager::Instance();
    current_music_ = sound_ids;
    current_follow_ = follow;
    is_music_there_ = HasFile(sound_ids);
    engine::Signal<>& new_files = engine::Assets::Current().new_files;
    new_files.Remove(Bind<&SoundPlayManager::OnNewFiles>(this));
    new_files.Add(Bind<&SoundPlayManager::OnNewFiles>(this));
    sounds.StopChannel(SoundManager::music_channel);
    sounds.SoundCache(sound_ids);
    if (sound_ids.size() < 2) return sounds.PlaySound(sound_ids[0]);
    const int32_t lead_ms = follow == Follow::Early ? 70 : 50;
    sounds.PlaySound(
        sound_ids[0], 0, [next = sound_ids[1]] { SoundManager::Instance().PlaySound(next); }, lead_ms);
}

void SoundPlayManager::OnNewFiles() {
    if (current_music_.empty() || is_music_there_ || !HasFile(current_music_)) return;
    const Music music = current_music_;
    StopBgMusic();
    PlayBgMusics(music, current_follow_);
}

void SoundPlayManager::PlayBgChannel() {
    const bool is_hall = BattleUserDBManager::Instance().userDB.current_game_mode == GameMode::no_in_game;
    PlayBgMusics(is_hall ? main_music_id : BattleConfigManager::Instance().GetBackgroundMusic(),
                 Follow::Early);
}

void SoundPlayManager::StopBgMusic() {
    SoundManager::Instance().StopChannel(SoundManager::music_channel);
    current_music_.clear();
}

// ---- battles

void SoundPlayManager::Init() {
    Clear();
    EVENT_DEFINE::EVENT_SOUND_PLAY_SFX.Listen(Bind<&SoundPlayManager::PlayBattleSound>(this));
    EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND.Listen(Bind<&SoundPlayManager::AddAttackHitSound>(this));
    EVENT_DEFINE::EVENT_ENEMY_BORN_SOUND.Listen(Bind<&SoundPlayManager::AddEnemyBornSound>(this));
    EVENT_DEFINE::EVENT_ENEMY_DEAD_SOUND.Listen(Bind<&SoundPlayManager::AddEnemyDeadSound>(this));
}

void SoundPlayManager::Clear() {
    EVENT_DEFINE::EVENT_SOUND_PLAY_SFX.Ignore(Bind<&SoundPlayManager::PlayBattleSound>(this));
    EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND.Ignore(Bind<&SoundPlayManager::AddAttackHitSound>(this));
    EVENT_DEFINE::EVENT_ENEMY_BORN_SOUND.Ignore(Bind<&SoundPlayManager::AddEnemyBornSound>(this));
    EVENT_DEFINE::EVENT_ENEMY_DEAD_SOUND.Ignore(Bind<&SoundPlayManager::AddEnemyDeadSound>(this));
    blocked_.clear();
    begun_.clear();
}

void SoundPlayManager::PlayBattleSound(int32_t sound_id) {
    const int64_t frame = engine::Runtime::Current().Clock().frame;
    const auto [last, is_first] = begun_.try_emplace(sound_id, frame);
    if (is_first || std::exchange(last->second, frame) != frame) PlaySound(sound_id);
}

void SoundPlayManager::AddAttackHitSound(int32_t sound_id) {
    PlayRarely(sound_id, attack_hit_ms);
}

void SoundPlayManager::AddEnemyBornSound(const std::string& template_name) {
    const EnemyPrefabVO* enemy = EnemyConfigManager::Instance().GetEnemyPrefabVO(template_name);
    if (enemy) PlayRarely(enemy->born_sound, enemy_born_ms);
}

void SoundPlayManager::AddEnemyDeadSound(const std::string& template_name) {
    const EnemyPrefabVO* enemy = EnemyConfigManager::Instance().GetEnemyPrefabVO(template_name);
    if (enemy) PlayRarely(GameUtils::GetRandomValue(enemy->dead_sound, none), enemy_dead_ms);
}

void SoundPlayManager::PlayRarely(int32_t sound_id, int64_t pause_ms) {
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    if (sound_id == none || now < blocked_[sound_id]) return;
    blocked_[sound_id] = now + pause_ms;
    PlaySound(sound_id);
}

}  // namespace game

INSTANCE(game::SoundPlayManager)
