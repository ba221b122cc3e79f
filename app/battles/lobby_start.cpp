#include "app/battles/lobby_start.h"

#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/tower/tower_db_manager.h"
#include "base/string_data.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "net/messages/battle.h"
#include "net/messages/shared.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

std::vector<D2D_SyncFrameAction> Commands() {
    return LocalServerManager::Instance().GetAction();
}
const std::string& BattleId() {
    return BattleReadyManager::Instance().battle_uid;
}

const std::string& TextOf(const S2C_MessageVO& message) {
    return message.GetData<S2C_StrHolder>().value;
}

constexpr LobbyStart tower_start{
    .ask = [] { Server::Send(ask::TOWER_START_CHALLENGE, {.actions = Commands()}); },
    .answer = answer::TOWER_START_CHALLENGE,
    .refusal = answer::TOWER_START_CHALLENGE_ERROR,
    .battle_uid = TextOf,
    .skip =
        [] {
            Server::Send(ask::TOWER_SKIP_BATTLE, {.str_value = BattleId()});
            return true;
        },
    .skipped = answer::TOWER_SKIP_BATTLE};
constexpr LobbyStart activity_tower_start{
    .ask =
        [] {
            Server::Send(ask::ACTIVITY_TOWER_START_CHALLENGE,
                         {.activity_id = TowerDBManager::Instance().activity_id,
                          .before_data = {.actions = Commands()}});
        },
    .answer = answer::ACTIVITY_TOWER_START_CHALLENGE,
    .refusal = answer::ACTIVITY_TOWER_START_CHALLENGE_ERROR,
    .battle_uid = TextOf,
    .skip =
        [] {
            Server::Send(ask::ACTIVITY_TOWER_SKIP_BATTLE,
                         {.activity_id = TowerDBManager::Instance().activity_id, .str_value = BattleId()});
            return true;
        },
    .skipped = answer::ACTIVITY_TOWER_SKIP_BATTLE};
constexpr LobbyStart stone_start{
    .ask =
        [] {
            Server::Send(ask::STONE_STORY_BATTLE_START,
                         {.hero_id = BattleReadyManager::Instance().stone_hero_id, .actions = Commands()});
        },
    .answer = answer::STONE_STORY_BATTLE_START,
    .refusal = answer::STONE_STORY_BATTLE_START_ERROR,
    .battle_uid = [](const S2C_MessageVO& message) -> const std::string& {
        return message.GetData<S2C_TowerStartBattle>().battle_uid;
    },
    .skip =
        [] {
            Server::Send(ask::STONE_STORY_BATTLE_PASS,
                         {.hero_id = BattleReadyManager::Instance().stone_hero_id, .battle_uid = BattleId()});
            return true;
        },
    .skipped = answer::STONE_STORY_BATTLE_PASS};

// The battle goes on here, for those who may skip.
bool SkipStory() {
    const StoryDBManager& story = StoryDBManager::Instance();
    if (story.IsCanPassFight()) return true;
    UIUtils::ShowError(tolvi::StringData::Instance().GetString(
        "SYSTEM_TIPS_1003", {std::to_string(story.GetNoblelevelByPassFight())}));
    return false;
}
constexpr LobbyStart story_start{
    .ask =
        [] {
            const int32_t level = BattleUserDBManager::Instance().userDB.battle_level;
            const StoryLevelInfo* info = StoryLevelCampaignConfigManager::Instance().GetLevelInfo(level);
            Server::Send(
                ask::STORY_START_CHALLENGE,
                {.chapter = FieldOf(info, &StoryLevelInfo::chapter), .level = level, .actions = Commands()});
        },
    .answer = answer::STORY_START_CHALLENGE,
    .refusal = answer::STORY_START_CHALLENGE_ERROR,
    .battle_uid = TextOf,
    .skip = SkipStory};
constexpr LobbyStart boss_start{
    .ask = [] { Server::Send(ask::WORLD_BOSS_START_CHALLENGE, {.actions = Commands()}); },
    .answer = answer::WORLD_BOSS_START_CHALLENGE,
    .refusal = answer::WORLD_BOSS_START_CHALLENGE_ERROR,
    .battle_uid = TextOf,
    .begins_at = [] { return SettingOr(static_cast<SYSTEMCONFIG_ID>(10109), LobbyStart::never); }};

}  // namespace

const LobbyStart* LobbyStart::Of(GameMode mode) {
    // The tower of an activity is fought like the other, but the lobby counts it apart.
    if (IsMode(mode, ModeFamily::tower))
        return TowerDBManager::Instance().is_activity ? &activity_tower_start : &tower_start;
    if (IsMode(mode, ModeFamily::stone)) return &stone_start;
    if (IsMode(mode, ModeFamily::story)) return &story_start;
    if (IsMode(mode, ModeFamily::pve)) return &boss_start;
    return nullptr;
}

}  // namespace game
