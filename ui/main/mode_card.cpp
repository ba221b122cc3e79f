#include "ui/main/mode_card.h"

#include <algorithm>

#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/number_texts.h"
#include "base/string_data.h"
#include "config/constants/game_mode.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/story.h"

namespace game {

FIELDS(ModeCard, landscape_gob, mode_icon, name_text, note_text, new_gob, mode_button);

namespace {

using engine::Hex;

std::string TextOf(std::string_view key, const std::vector<std::string>& values = {}) {
    return tolvi::StringData::Instance().GetString(key, values);
}

bool IsPrologueLeft() {
    return Store<CampaignProgress>().GetNextPrologueLevel() != 0;
}
std::string PrologueProgress() {
    const int32_t level = Store<CampaignProgress>().GetNextPrologueLevel();
    const PrologueLevelInfo* info = SinglePrologueLevelCampaignConfigManager::Instance().GetLevelInfo(level);
    return TextOf("HALL_LEVEL", {std::to_string(level), TextOf(FieldOf(info, &PrologueLevelInfo::name))});
}

std::string StoryProgress() {
    const int32_t level = StoryDBManager::Instance().GetStoryMaxLevel();
    if (level <= 0) return {};
    return StoryLevelCampaignConfigManager::Instance().GetLevelInfo(level)
               ? TextOf("HALL_STORY_LEVEL", {std::to_string(level)})
               : TextOf("HALL_STORY_DONE");
}
std::string TowerProgress() {
    return TowerDBManager::Instance().has_single_progress ? TextOf("HALL_TOWER_GOES_ON") : std::string();
}
std::string BossProgress() {
    const engine::BigInt& best =
        BattleReadyManager::Instance().LoadBossDamage(Store<UserCurrentDBVO>().session_id);
    return best > 0 ? TextOf("HALL_BOSS_BEST", {NumberTexts::GetSimpleValue(best)})
                    : TextOf("HALL_BOSS_NEW_DAY");
}

constexpr HallMode modes[] = {
    {.battle = "single_prologue",
     .answer = S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK,
     .name = "PROLOGUE_CHAPTER_NAME",
     .progress = PrologueProgress,
     .is_left = IsPrologueLeft,
     .landscape = "backdrop/loading",
     .icon = "stone-tower",
     .color = Hex(0x4fbf7a)},
    {.state = "GAME_STATE_TOWER_MAIN",
     .function = 24,
     .name = "FUNCTION_24_NAME",
     .note = "HALL_TOWER_NOTE",
     .progress = TowerProgress,
     .ask_progress = [] { Server::Send(C2S_MESSAGE_TYPE::TOWER_CHALLENGE_INFO); },
     .landscape = "backdrop/tower",
     .icon = "white-tower",
     .color = Hex(0x1bc9ff)},
    {.state = "GAME_STATE_STORY_PREPAER",
     .function = 7,
     .name = "FUNCTION_7_NAME",
     .note = "HALL_STORY_NOTE",
     .progress = StoryProgress,
     .landscape = "backdrop/story",
     .icon = "black-book",
     .color = Hex(0xffcf54)},
    {.state = "GAME_STATE_STONE_PREPARE",
     .function = static_cast<int32_t>(GameMode::stone),
     .name = "FUNCTION_100401_NAME",
     .note = "HALL_STONE_NOTE",
     .landscape = "backdrop/quests",
     .icon = "rune-stone",
     .color = Hex(0xff57ff)},
    {.state = "GAME_STATE_WORLD_BOSS_PREPAER",
     .function = 22,
     .name = "FUNCTION_22_NAME",
     .progress = BossProgress,
     .landscape = "backdrop/raid",
     .icon = "spiked-dragon-head",
     .color = Hex(0xff4b3e)},
    {.state = "GAME_STATE_JSKP_PREPAER",
     .function = static_cast<int32_t>(GameMode::jskp),
     .name = "FUNCTION_701_NAME",
     .note = "HALL_JSKP_NOTE",
     .landscape = "backdrop/defeat",
     .icon = "siege-tower",
     .color = Hex(0x4fbf7a)},
    {.state = "GAME_STATE_GVE_CREATROOM",
     .name = "HALL_GVE",
     .note = "HALL_GVE_NOTE",
     .landscape = "backdrop/gve",
     .icon = "tower-flag",
     .color = Hex(0xffcf54)},
    {.state = "GAME_STATE_ENDLESS_MAIN",
     .name = "HALL_ENDLESS",
     .note = "HALL_ENDLESS_NOTE",
     .landscape = "backdrop/endless",
     .icon = "infinity",
     .color = Hex(0xff57ff)},
    {.state = "GAME_STATE_RANK_PVP_PREPAER",
     .name = "HALL_PVP",
     .note = "HALL_PVP_NOTE",
     .landscape = "backdrop/pvp",
     .icon = "crossed-swords",
     .color = Hex(0xff4b3e)},
};

bool IsOpenAt(int32_t function, int32_t level) {
    const PlayerConfigManager& players = PlayerConfigManager::Instance();
    return Store<CampaignProgress>().IsOpenSpecialChannel ? players.GetIsChannelOpenFunction(function, level)
                                                          : players.GetIsOpenFunction(function, level);
}

}  // namespace

std::vector<const HallMode*> HallMode::Open() {
    std::vector<const HallMode*> open;
    for (const HallMode& mode : modes) {
        const bool is_there = HasState(mode.state) || FindBattle(mode.battle);
        if (is_there && IsOpenAt(mode.function, Store<UserCurrentDBVO>().level) &&
            (!mode.is_left || mode.is_left()))
            open.push_back(&mode);
    }
    return open;
}

bool HallMode::IsClosed(std::string_view state) {
    return HasState(state) && std::ranges::any_of(modes, [&](const HallMode& mode) {
               return mode.state == state && !IsOpenAt(mode.function, Store<UserCurrentDBVO>().level);
           });
}

std::string HallMode::Name() const {
    return TextOf(name);
}

std::string HallMode::Progress() const {
    const std::string reached = progress ? progress() : std::string();
    return reached.empty() ? TextOf(note) : reached;
}

void HallMode::AskProgress() {
    for (const HallMode* mode : Open()) {
        if (mode->ask_progress) mode->ask_progress();
    }
}

namespace {

std::string VisitKey(const HallMode& mode) {
    return engine::Concat("hall_visited_", Store<UserCurrentDBVO>().session_id, '_', mode.function);
}

}  // namespace

// Whoever comes back on another device, levels later, knows it.
bool HallMode::IsNew() const {
    constexpr int32_t levels = 3;
    const int32_t level = Store<UserCurrentDBVO>().level;
    return IsOpenAt(function, level) && !IsOpenAt(function, level - levels) &&
           !engine::Preferences::Shared().Has(VisitKey(*this));
}

void ModeCard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(mode_button, [this] {
        if (mode) Enter(*mode, mode_button);
    });
}

void ModeCard::SetData(const HallMode* shown) {
    using engine::PaintedPicture;
    mode = shown;
    if (landscape_gob) {
        PaintedPicture& landscape = PaintedPicture::On(*landscape_gob, PaintedPicture::Style::Card);
        landscape.SetRadius(12);
        landscape.SetAddress(std::string(mode->landscape));
    }
    mode_icon->SetSprite({.name = std::string(mode->icon)});
    mode_icon->SetTint(mode->color);
    name_text->SetValue(mode->Name());
    note_text->SetValue(mode->Progress());
    new_gob.SetActive(mode->IsNew());
}

void ModeCard::Enter(const HallMode& mode, const Widget<Button>& button) {
    engine::Preferences::Shared().SetInt(VisitKey(mode), 1);
    engine::Preferences::Shared().Save();
    if (HasState(mode.state)) return EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(mode.state));
    LockUntilAnswer(button, {mode.answer});
    FindBattle(mode.battle)->start(0);
}

}  // namespace game
