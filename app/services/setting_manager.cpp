#include "app/services/setting_manager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/platform/device_info.h"
#include "app/services/sound_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/save_queue.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/preferences.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "video/avpk_device_util.h"

namespace game {

namespace {

enum class Of { Player, Device };

struct OptionRow {
    Option option;
    const char* key;
    int32_t standard;
    Of owner = Of::Player;
};
constexpr OptionRow option_rows[] = {
    {Option::image_quality, "image_quality_key", 2},
    {Option::resolution, "resolution_key", 2},
    {Option::is_requires_depth_texture, "shadows_key", 1},
    {Option::is_has_sawtooth, "sawtooth_key", 1},
    {Option::is_has_later, "later_key", 1},
    {Option::ui_effect_state, "ui_effect_state_key", 1},
    {Option::is_high_fps, "fps_key", 0},
    {Option::is_high_render, "high_render_key", 1},
    {Option::is_memory_optimize, "memory_optimize_key", 0},
    {Option::is_has_hardwave_speed_up, "hard_wave_key", 1},
    {Option::is_has_sound, "is_has_sound", 1, Of::Device},
    {Option::is_has_bg_sound, "is_has_bg_sound", 1, Of::Device},
    {Option::is_has_voice, "is_has_voice", 1},
    {Option::is_has_voice_mic, "is_has_voice_mic", 1},
    {Option::is_vibrate, "is_vibrate", 1},
    {Option::effect_level, "is_has_effect", 2},
    {Option::is_has_damage_tips, "is_has_damage_tips", 1},
    {Option::is_alliance_message, "alliance_message_key", 1},
    {Option::is_has_mp_bar, "mp_bar_key", 1},
    {Option::is_camera_move, "camera_move_key", 0},
    {Option::camera_distance_type, "camera_distance_type_key", 1},
    {Option::is_hero_camera_lock, "hero_camera_lock_key", 0},
    {Option::is_show_card_effect, "card_effect_key", 0},
    {Option::is_card_auto_level_up, "card_auto_level_up_key", 0},
    {Option::is_equip_recommand, "equip_recommand_key", 1},
    {Option::is_show_gold_boss_damage_tpye, "is_show_gold_boss_damage", 1},
    {Option::is_pos_guide_type, "is_pos_guide", 1},
    {Option::can_show_battle_first_charge, "has_show_battle_first_charge", 1},
    {Option::is_auto_save_battle_replay, "auto_save_battle_replay", 1},
    {Option::is_hide_chat_temp, "chat_temp_key", 0},
    {Option::avpk_device_mode, "avpk_device_mode_key", 0, Of::Device},
    {Option::avpk_hardware_mode, "avpk_hardware_mode_key", 0, Of::Device},
};

struct VolumeRow {
    Volume volume;
    const char* key;
    float standard;
};
constexpr VolumeRow volume_rows[] = {
    {Volume::volume_bg_sound, "volume_bg_sound", 1},
    {Volume::volume_sound, "volum_sound", 1},
    {Volume::mic_volume, "mic_volume_key", 0.5},
    {Volume::speaker_volume, "speaker_volume_key", 0.5},
};

// A row is found by its place.
template <class Row, size_t count>
constexpr bool AreInOrder(const Row (&rows)[count], auto member) {
    for (size_t i = 0; i < count; ++i) {
        if (static_cast<size_t>(rows[i].*member) != i) return false;
    }
    return true;
}
static_assert(AreInOrder(option_rows, &OptionRow::option));
static_assert(std::size(option_rows) == static_cast<size_t>(Option::Count));
static_assert(AreInOrder(volume_rows, &VolumeRow::volume));
static_assert(std::size(volume_rows) == static_cast<size_t>(Volume::Count));

const OptionRow& RowOf(Option option) {
    return option_rows[static_cast<size_t>(option)];
}

engine::Preferences& Preferences() {
    return engine::Preferences::Shared();
}

bool CanBeChosen(Option option) {
    return option != Option::is_has_hardwave_speed_up || engine::Device().instancing;
}

}  // namespace

SettingManager::SettingManager() {
    Forget();
}

void SettingManager::Forget() {
    session_id_ = 0;
    hero_mp_bar_list_ = {};
    for (const OptionRow& row : option_rows) values_[static_cast<size_t>(row.option)] = row.standard;
    for (const VolumeRow& row : volume_rows) volumes_[static_cast<size_t>(row.volume)] = row.standard;
}

void SettingManager::Init() {
    const auto before = values_;
    session_id_ = Store<UserCurrentDBVO>().session_id;
    const bool is_first_login = !Preferences().Has(KeyOf(Option::image_quality));
    for (const OptionRow& row : option_rows) Read(row.option);
    if (is_first_login) DefaultSetBySystem();
    for (const OptionRow& row : option_rows) Apply(row.option);
    for (const VolumeRow& row : volume_rows) {
        Read(row.volume, KeyOf(row.volume));
        KeepForTitle(row.volume);
    }
    LoadHeroMPBar();
    for (const OptionRow& row : option_rows) {
        if (Get(row.option) != before[static_cast<size_t>(row.option)]) changed.Raise(row.option);
    }
}

void SettingManager::InitAvpkMode() {
    for (const Option option : {Option::avpk_device_mode, Option::avpk_hardware_mode}) {
        Read(option);
        Apply(option);
    }
}

void SettingManager::InitBgMusic() {
    for (const Option option : {Option::is_has_bg_sound, Option::is_has_sound}) {
        Read(option);
        Apply(option);
    }
    for (const VolumeRow& row : volume_rows) Read(row.volume, row.key);
}

void SettingManager::Change(Option option, int32_t value) {
    if (!CanBeChosen(option)) return;
    const int32_t before = std::exchange(values_[static_cast<size_t>(option)], value);
    Preferences().SetInt(KeyOf(option), value);
    Apply(option);
    if (option == Option::is_has_bg_sound && value > 0) SoundPlayManager::Instance().PlayBgChannel();
    if (value == before) return;
    // What strangers have said until now isn't shown later, either.
    if (option == Option::is_hide_chat_temp) ChatDataManager::Instance().SaveTempHideChatTime();
    changed.Raise(option);
}

void SettingManager::Change(Volume volume, float value) {
    volumes_[static_cast<size_t>(volume)] = value;
    Preferences().SetFloat(KeyOf(volume), value);
    KeepForTitle(volume);
    Apply(volume);
    volume_changed.Raise(volume);
}

void SettingManager::Read(Option option) {
    const int32_t value = Preferences().GetInt(KeyOf(option), RowOf(option).standard);
    values_[static_cast<size_t>(option)] = CanBeChosen(option) ? value : 0;
}

void SettingManager::Read(Volume volume, const std::string& key) {
    const VolumeRow& row = volume_rows[static_cast<size_t>(volume)];
    volumes_[static_cast<size_t>(volume)] = Preferences().GetFloat(key, row.standard);
    Apply(volume);
}

// Before the login nobody knows whose volumes they are: those of the latest player.
void SettingManager::KeepForTitle(Volume volume) const {
    Preferences().SetFloat(volume_rows[static_cast<size_t>(volume)].key, Get(volume));
}

void SettingManager::Apply(Option option) const {
    const int32_t value = Get(option);
    BattleSettingManager& battle = BattleSettingManager::Instance();
    switch (option) {
        case Option::is_high_fps: {
            const bool is_fast = value > 0 && DEFINE::isCanSetHighFrameRate;
            engine::Runtime::Current().LimitFrameRate(is_fast ? 60 : 30);
            break;
        }
        case Option::resolution: {
            constexpr float levels[] = {0.5f, 0.75f, 1};
            if (engine::Display::Exists())
                engine::Display::Current().SetWorldSharpness(levels[std::clamp(value, 0, 2)]);
            break;
        }
        case Option::is_has_sound:
            for (const int32_t channel : SoundManager::effect_channels) {
                SoundManager::Instance().SetMute(channel, value == 0);
            }
            break;
        case Option::is_has_bg_sound:
            if (value == 0) SoundPlayManager::Instance().StopBgMusic();
            SoundManager::Instance().SetMute(SoundManager::music_channel, value == 0);
            break;
        case Option::effect_level:
            battle.effect_level = value;
            break;
        case Option::is_has_damage_tips:
            battle.is_has_damage_tips = value;
            break;
        case Option::is_alliance_message:
            battle.is_alliance_message = value;
            break;
        // Modes that nobody knows change nothing.
        case Option::avpk_device_mode:
            if (value >= 0 && value <= 2) AvpkDeviceUtil::GammaOverride = static_cast<GammaMode>(value);
            break;
        case Option::avpk_hardware_mode:
            if (value >= 0 && value <= 2)
                AvpkDeviceUtil::HardwareAccel = static_cast<HardwareAccelMode>(value);
            break;
        default:
            // Whoever it concerns asks.
            break;
    }
}

void SettingManager::Apply(Volume volume) const {
    if (volume == Volume::volume_bg_sound) {
        SoundManager::Instance().SetVolume(SoundManager::music_channel, Get(volume));
    } else if (volume == Volume::volume_sound) {
        for (const int32_t channel : SoundManager::effect_channels) {
            SoundManager::Instance().SetVolume(channel, Get(volume));
        }
    }
}

// What a device of its age can do, until the player says otherwise.
void SettingManager::DefaultSetBySystem() {
    static constexpr struct {
        int32_t version;  // and later ones
        int32_t image_quality, resolution, smoothing, effects, depth_texture, damage_tips;
    } devices[] = {
        {12, 2, 2, 1, 2, 1, 2}, {11, 2, 1, 0, 2, 1, 2}, {10, 2, 1, 0, 1, 1, 2}, {0, 0, 0, 0, 0, 0, 0}};
    const auto* device = devices;
    while (device->version > DeviceInfo::AndroidVersion() && device != std::end(devices) - 1) ++device;

    const std::pair<Option, int32_t> choices[] = {
        {Option::is_high_fps, 0},
        {Option::image_quality, device->image_quality},
        {Option::resolution, device->resolution},
        {Option::is_has_later, device->smoothing},
        {Option::is_has_sawtooth, device->smoothing},
        {Option::effect_level, device->effects},
        {Option::is_requires_depth_texture, device->depth_texture},
        {Option::is_has_damage_tips, device->damage_tips},
        {Option::ui_effect_state, 0},
    };
    for (const auto& [option, value] : choices) {
        values_[static_cast<size_t>(option)] = value;
        Preferences().SetInt(KeyOf(option), value);
    }
}

bool SettingManager::IsLive(Option option) const {
    return Is(option) && !BattleSyncFrameManager::Instance().IsChaseFrame();
}

std::string SettingManager::KeyOf(Option option) const {
    const OptionRow& row = RowOf(option);
    return row.owner == Of::Device ? row.key : engine::Concat(session_id_, row.key);
}

std::string SettingManager::KeyOf(Volume volume) const {
    return engine::Concat(session_id_, volume_rows[static_cast<size_t>(volume)].key);
}

// ---- heroes without a bar: a file that holds their number and their ids

std::string SettingManager::HeroMPBarPath() const {
    return engine::Concat(DEFINE::HERO_MP_BAR_PATH(), session_id_, "hero_mp_bar_key");
}

void SettingManager::SetHeroMPBar(tolvi::OrderedSet<int32_t> heroes) {
    hero_mp_bar_list_ = std::move(heroes);
    tolvi::ByteBuf file(tolvi::ByteBuf::GET_BIT_SIZE(hero_mp_bar_list_));
    file.Write(hero_mp_bar_list_);
    const engine::ByteView bytes = file.GetRaw();
    tolvi::SaveQueue::Instance().SaveText(HeroMPBarPath(), std::string(bytes.begin(), bytes.end()));
}

void SettingManager::LoadHeroMPBar() {
    hero_mp_bar_list_ = {};
    const auto bytes = tolvi::SaveQueue::Instance().ReadText(HeroMPBarPath());
    if (!bytes) return;
    engine::Guard("heroes without a bar", [&] {
        tolvi::ByteBuf file(engine::ByteView(reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()),
                            tolvi::ByteBuf::Content::Borrowed);
        tolvi::OrderedSet<int32_t> heroes;
        file.Read(heroes);
        hero_mp_bar_list_ = std::move(heroes);
    });
}

}  // namespace game

INSTANCE(game::SettingManager)
