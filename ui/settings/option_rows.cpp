#include "ui/settings/option_rows.h"

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settings/set_mp_bar_ui.h"

namespace game {

namespace {

constexpr OptionChoice qualities[] = {{0, "QUALITY_LOW"}, {1, "QUALITY_MIDDLE"}, {2, "QUALITY_HIGH"}};
constexpr OptionChoice levels[] = {{0, "LEVEL_LOW"}, {1, "LEVEL_MIDDLE"}, {2, "LEVEL_HIGH"}};
constexpr OptionChoice amounts[] = {{0, "AMOUNT_NONE"}, {1, "AMOUNT_LITTLE"}, {2, "AMOUNT_MUCH"}};
constexpr OptionChoice distances[] = {{0, "DISTANCE_FAR"}, {1, "DISTANCE_MIDDLE"}, {2, "DISTANCE_NEAR"}};

constexpr uint32_t basic = OptionRow::On(OptionPage::Basic), sound = OptionRow::On(OptionPage::Sound),
                   fighting = OptionRow::On(OptionPage::Fighting),
                   privacy = OptionRow::On(OptionPage::Privacy);

void OpenManaBars() {
    HallScreens::OpenAnywhere<SetMPBarPopUI>([](SetMPBarPopUI& screen) { screen.Open(); });
}
std::string HiddenManaBars() {
    const int count = SettingManager::Instance().GetHeroMpBarList().Count();
    return TextOf("OPTION_MANA_HEROES_HIDDEN", {std::to_string(count)});
}

constexpr OptionRow rows[] = {
    {.name = "OPTION_QUALITY",
     .hall = basic,
     .battle = basic,
     .option = Option::image_quality,
     .choices = qualities,
     .is_fixed_in_battle = true},
    {.name = "OPTION_SHARPNESS",
     .hall = basic,
     .battle = basic,
     .option = Option::resolution,
     .choices = levels,
     .is_fixed_in_battle = true},
    {.name = "OPTION_EFFECTS",
     .hall = basic,
     .battle = basic,
     .option = Option::effect_level,
     .choices = amounts,
     .is_fixed_in_battle = true},
    {.name = "OPTION_SHADOWS",
     .hall = basic,
     .battle = basic,
     .option = Option::is_requires_depth_texture,
     .is_fixed_in_battle = true},
    {.name = "OPTION_FPS",
     .hall = basic,
     .battle = basic,
     .option = Option::is_high_fps,
     .note = "OPTION_FPS_NOTE",
     .question = "OPTION_FPS_QUESTION"},
    {.name = "OPTION_MEMORY",
     .hall = basic,
     .option = Option::is_memory_optimize,
     .note = "OPTION_MEMORY_NOTE",
     .question = "OPTION_MEMORY_QUESTION"},

    {.name = "OPTION_MUSIC",
     .hall = basic | sound,
     .battle = sound,
     .option = Option::is_has_bg_sound,
     .volume = Volume::volume_bg_sound},
    {.name = "OPTION_SOUND",
     .hall = basic | sound,
     .battle = sound,
     .option = Option::is_has_sound,
     .volume = Volume::volume_sound},
    {.name = "OPTION_VOICE",
     .hall = sound,
     .battle = sound,
     .option = Option::is_has_voice,
     .volume = Volume::speaker_volume},
    {.name = "OPTION_MICROPHONE",
     .hall = sound,
     .battle = sound,
     .option = Option::is_has_voice_mic,
     .volume = Volume::mic_volume},

    {.name = "OPTION_CAMERA_DISTANCE",
     .hall = fighting,
     .battle = basic,
     .option = Option::camera_distance_type,
     .choices = distances,
     .modes = ~ModeFamily::bsyz},  // this mode has a row of its own
    {.name = "OPTION_CAMERA_MOVE",
     .battle = basic,
     .option = Option::is_camera_move,
     .note = "OPTION_CAMERA_MOVE_NOTE"},
    {.name = "OPTION_CAMERA_LOCK",
     .battle = basic,
     .option = Option::is_hero_camera_lock,
     .note = "OPTION_CAMERA_LOCK_NOTE"},

    {.name = "OPTION_NUMBERS",
     .hall = fighting,
     .battle = fighting,
     .option = Option::is_has_damage_tips,
     .choices = amounts,
     .note = "OPTION_NUMBERS_NOTE"},
    {.name = "OPTION_MANA",
     .hall = fighting,
     .battle = fighting,
     .option = Option::is_has_mp_bar,
     .note = "OPTION_MANA_NOTE"},
    {.name = "OPTION_MANA_HEROES",
     .hall = fighting,
     .battle = fighting,
     .open = &OpenManaBars,
     .state = &HiddenManaBars},
    {.name = "OPTION_TALK", .hall = fighting, .battle = fighting, .option = Option::is_alliance_message},
    {.name = "OPTION_AUTO_MERGE",
     .hall = fighting,
     .battle = fighting,
     .option = Option::is_card_auto_level_up,
     .note = "OPTION_AUTO_MERGE_NOTE",
     .modes = ModeFamily::with_cards},
    {.name = "OPTION_GOLD_BOSS",
     .battle = fighting,
     .option = Option::is_show_gold_boss_damage_tpye,
     .modes = ModeFamily::with_cards},
    {.name = "OPTION_PADS",
     .battle = fighting,
     .option = Option::is_pos_guide_type,
     .note = "OPTION_PADS_NOTE",
     .modes = ModeFamily::gve | ModeFamily::endless},  // where line-ups have places
    {.name = "OPTION_EQUIPMENT",
     .battle = fighting,
     .option = Option::is_equip_recommand,
     .note = "OPTION_EQUIPMENT_NOTE",
     .modes = ModeFamily::gve},

    {.name = "OPTION_STRANGERS",
     .hall = privacy,
     .option = Option::is_hide_chat_temp,
     .note = "OPTION_STRANGERS_NOTE"},
};

}  // namespace

std::span<const OptionRow> OptionRows() {
    return rows;
}

std::vector<const OptionRow*> OptionsOn(OptionPage page, OptionPlace place) {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    std::vector<const OptionRow*> shown;
    for (const OptionRow& row : rows) {
        const bool is_in_battle = place == OptionPlace::Battle;
        const uint32_t pages = is_in_battle ? row.battle : row.hall;
        const bool is_left_out = is_in_battle && IsMode(mode, ~row.modes);
        if ((pages & OptionRow::On(page)) != 0 && !is_left_out) shown.push_back(&row);
    }
    return shown;
}

}  // namespace game
