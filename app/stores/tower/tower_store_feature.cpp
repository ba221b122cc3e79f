#include "app/feature.h"
#include "app/stores/tower/tower_db_manager.h"
#include "net/messages/tower.h"

namespace game {

namespace {

TowerDBManager& Tower() {
    return TowerDBManager::Instance();
}

// What a message changes in the climb that is played.
template <class Record, void (TowerInfo::*update)(const Record&)>
void Change(const Record& record) {
    (Tower().towerInfo.*update)(record);
}
void TakePerks(const S2C_IntArrHolder& perks) {
    Tower().towerInfo.UpdateBuffs(perks.int_arr);
    Tower().towerInfo.UpdateStartBuffs({});
}
void TakeStart(const S2C_TowerStrategyStart& start) {
    Tower().towerInfo.gold = start.gold;
    Tower().towerInfo.start_sign = start.start_sign;
}
void TakeFirstHeroes(const S2C_TowerChoosedHeroes& heroes) {
    TowerInfo& climb = Tower().towerInfo;
    climb.gold = heroes.gold;
    climb.UpdateChooseHeros(heroes.choosed_heroes);
    climb.UpdateBattleArray(heroes.battle_array);
    climb.UpdateInitRecruit({});
}
void TakeLineUp(const S2C_IntArrHolder& heroes) {
    Tower().towerInfo.UpdateBattleArray(heroes.int_arr);
}
void EndRecruiting() {
    Tower().towerInfo.recruit_label_to_times.Clear();
}
void TakeHomelessClimb() {
    Tower().has_single_progress = false;
    if (Tower().team_archive_index == TowerDBManager::alone) Tower().ForgetClimb();
}
// Of the one that isn't played yet: the other is refreshed by its screen.
void TowerTeamArchive(const S2C_TeamTowerInfo& info) {
    if (Tower().team_archive_index == -1) Tower().UpdateTeamTowerInfo(info);
    EVENT_DEFINE::TOWER_TEAM_CLIMB.Raise(info);
}

constexpr auto path = Change<S2C_TowerChoosePathResult, &TowerInfo::UpdatePath>;
constexpr auto options = Change<S2C_TowerOptionsEventResult, &TowerInfo::UpdateOptions>;
constexpr auto played = Change<S2C_GambleResult, &TowerInfo::UpdateGamble>;
constexpr auto recruited = Change<S2C_RecruitResult, &TowerInfo::UpdateRecruit>;
constexpr auto resources = Change<S2C_TowerResources, &TowerInfo::UpdateTowerResource>;
constexpr auto exchanged = Change<S2C_TowerHeroSubstitution, &TowerInfo::UpdateSubstitution>;
constexpr auto equipment = Change<S2C_TowerEquipsSync, &TowerInfo::UpdateEquipWear>;

// The three ids of an action are one after the other: alone, in a team, in an activity.
namespace answer = S2C_MESSAGE_TYPE;
constexpr MessageHandler handlers[] = {
    On<answer::TOWER_CHALLENGE_INFO, &TowerDBManager::UpdateChallengeInfo>(),
    On<answer::TOWER_CREATE_SINGLE_ROOM, &TowerDBManager::UpdateTowerInfo>(),
    On<answer::ACTIVITY_TOWER_CREATE_SINGLE_ROOM, &TowerDBManager::UpdateTowerInfo>(),
    On<answer::TOWER_CONTINUE_ARCHIVE, &TowerDBManager::UpdateTowerInfo>(),
    On<answer::ACTIVITY_TOWER_CONTINUE_ARCHIVE, &TowerDBManager::UpdateTowerInfo>(),
    On<answer::TOWER_TEAM_CONTINUE_ARCHIVE, TowerTeamArchive>(),
    On<answer::TOWER_DELEVE_ARCHIVE, TakeHomelessClimb>(),
    On<answer::TOWER_BUY_GOODS, &TowerDBManager::UpdateBought>(),
    On<answer::TOWER_RECEIVE_SCORE_REWARDS, &TowerDBManager::UpdateTowerReceivedScoreRewards>(),
    On<answer::TOWER_TEAMMATE_PROGRESS_SYNC, &TowerDBManager::UpdateTowerTeammateInfo>(
        EVENT_DEFINE::TOWER_UPDATE_TEAMMATE),
    On<answer::TOWER_CHALLENGE_RESULT, &TowerDBManager::UpdateChallengeResultInfo>(),
    On<answer::ACTIVITY_TOWER_CHALLENGE_RESULT, &TowerDBManager::UpdateActivityChallengeResultInfo>(),

    On<answer::TOWER_CHOOSE_START_BUFF, TakePerks>(),
    On<answer::TOWER_TEAM_CHOOSE_START_BUFF, TakePerks>(),
    On<answer::ACTIVITY_TOWER_CHOOSE_START_BUFF, TakePerks>(),
    On<answer::TOWER_INIT_RECRUIT, TakeFirstHeroes>(),
    On<answer::TOWER_TEAM_INIT_RECRUIT, TakeFirstHeroes>(),
    On<answer::TOWER_HERO_SUBSTITUTION, exchanged>(),
    On<answer::TOWER_TEAM_HERO_SUBSTITUTION, exchanged>(),
    On<answer::ACTIVITY_TOWER_HERO_SUBSTITUTION, exchanged>(),
    On<answer::TOWER_STRATEGY_START, TakeStart>(),
    On<answer::TOWER_TEAM_STRATEGY_START, TakeStart>(),
    On<answer::ACTIVITY_TOWER_STRATEGY_START, TakeStart>(),

    On<answer::TOWER_CHOOSE_PATH, path>(),
    On<answer::TOWER_TEAM_CHOOSE_PATH, path>(),
    On<answer::ACTIVITY_TOWER_CHOOSE_PATH, path>(),
    On<answer::TOWER_OPTIONS_SELECT, options>(),
    On<answer::TOWER_TEAM_OPTIONS_SELECT, options>(),
    On<answer::ACTIVITY_TOWER_OPTIONS_SELECT, options>(),
    On<answer::TOWER_GAMBLE, played>(),
    On<answer::TOWER_TEAM_GAMBLE, played>(),
    On<answer::ACTIVITY_TOWER_GAMBLE, played>(),
    On<answer::TOWER_RECRUIT, recruited>(),
    On<answer::TOWER_TEAM_RECRUIT, recruited>(),
    On<answer::ACTIVITY_TOWER_RECRUIT, recruited>(),
    On<answer::TOWER_RECRUIT_GIVE_UP, EndRecruiting>(),
    On<answer::TOWER_TEAM_RECRUIT_GIVE_UP, EndRecruiting>(),
    On<answer::ACTIVITY_TOWER_RECRUIT_GIVE_UP, EndRecruiting>(),
    On<answer::TOWER_SHOP_BUY, resources>(),
    On<answer::TOWER_TEAM_SHOP_BUY, resources>(),
    On<answer::ACTIVITY_TOWER_SHOP_BUY, resources>(),
    On<answer::TOWER_BATTLE_CHOOSE_REWARD, resources>(),
    On<answer::TOWER_TEAM_BATTLE_CHOOSE_REWARD, resources>(),
    On<answer::ACTIVITY_TOWER_BATTLE_CHOOSE_REWARD, resources>(),

    On<answer::TOWER_BATTLE_ARRAY_SETTING, TakeLineUp>(),
    On<answer::TOWER_TEAM_BATTLE_ARRAY_SETTING, TakeLineUp>(),
    On<answer::ACTIVITY_TOWER_BATTLE_ARRAY_SETTING, TakeLineUp>(),
    On<answer::TOWER_EQUIP_WEAR, equipment>(),
    On<answer::TOWER_TEAM_EQUIP_WEAR, equipment>(),
    On<answer::ACTIVITY_TOWER_EQUIP_WEAR, equipment>(),
    On<answer::TOWER_EQUIP_UNWEAR, equipment>(),
    On<answer::TOWER_TEAM_EQUIP_UNWEAR, equipment>(),
    On<answer::ACTIVITY_TOWER_EQUIP_UNWEAR, equipment>(),
    On<answer::TOWER_TRANSFORM_EQUIP, equipment>(),
    On<answer::TOWER_TEAM_TRANSFORM_EQUIP, equipment>(),
    On<answer::ACTIVITY_TOWER_TRANSFORM_EQUIP, equipment>(),
    On<answer::TOWER_EQUIP_SYNTHESIS, equipment>(),
    On<answer::TOWER_TEAM_EQUIP_SYNTHESIS, equipment>(),
    On<answer::ACTIVITY_TOWER_EQUIP_SYNTHESIS, equipment>(),
};

// With each login the server tells which climb goes on, if one does.
constexpr StoreRow stores[] = {StoreOf<TowerDBManager>(), {.each_login = [] { Tower() = {}; }}};

}  // namespace

namespace features {
extern const Feature tower_store{.handlers = handlers, .stores = stores};
}

}  // namespace game
