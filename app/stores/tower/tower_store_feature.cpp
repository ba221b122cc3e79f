#include "app/feature.h"
#include "app/stores/tower/tower_db_manager.h"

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
}
// Of the one that isn't played yet: the other is refreshed by its screen.
void TakeTeamClimb(const S2C_TeamTowerInfo& info) {
    if (Tower().team_archive_index == -1) Tower().UpdateTeamTowerInfo(info);
}

constexpr auto path = Change<S2C_TowerChoosePathResult, &TowerInfo::UpdatePath>;
constexpr auto options = Change<S2C_TowerOptionsEventResult, &TowerInfo::UpdateOptions>;
constexpr auto played = Change<S2C_GambleResult, &TowerInfo::UpdateGamble>;
constexpr auto recruited = Change<S2C_RecruitResult, &TowerInfo::UpdateRecruit>;
constexpr auto resources = Change<S2C_TowerResources, &TowerInfo::UpdateTowerResource>;
constexpr auto exchanged = Change<S2C_TowerHeroSubstitution, &TowerInfo::UpdateSubstitution>;
constexpr auto equipment = Change<S2C_TowerEquipsSync, &TowerInfo::UpdateEquipWear>;

// The three ids of an action are one after the other: alone, in a team, in an activity.
using namespace S2C_MESSAGE_TYPE;
constexpr MessageHandler handlers[] = {
    On<TOWER_CHALLENGE_INFO, &TowerDBManager::UpdateChallengeInfo>(),
    On<TOWER_CREATE_SINGLE_ROOM, &TowerDBManager::UpdateTowerInfo>(),
    On<ACTIVITY_TOWER_CREATE_SINGLE_ROOM, &TowerDBManager::UpdateTowerInfo>(),
    On<TOWER_CONTINUE_ARCHIVE, &TowerDBManager::UpdateTowerInfo>(),
    On<ACTIVITY_TOWER_CONTINUE_ARCHIVE, &TowerDBManager::UpdateTowerInfo>(),
    On<TOWER_TEAM_CONTINUE_ARCHIVE, TakeTeamClimb>(),
    On<TOWER_DELEVE_ARCHIVE, TakeHomelessClimb>(),
    On<TOWER_BUY_GOODS, &TowerDBManager::UpdateBought>(),
    On<TOWER_RECEIVE_SCORE_REWARDS, &TowerDBManager::UpdateTowerReceivedScoreRewards>(),
    On<TOWER_TEAMMATE_PROGRESS_SYNC, &TowerDBManager::UpdateTowerTeammateInfo>(
        EVENT_DEFINE::TOWER_UPDATE_TEAMMATE),
    On<TOWER_CHALLENGE_RESULT, &TowerDBManager::UpdateChallengeResultInfo>(),
    On<ACTIVITY_TOWER_CHALLENGE_RESULT, &TowerDBManager::UpdateActivityChallengeResultInfo>(),

    On<TOWER_CHOOSE_START_BUFF, TakePerks>(),
    On<TOWER_TEAM_CHOOSE_START_BUFF, TakePerks>(),
    On<ACTIVITY_TOWER_CHOOSE_START_BUFF, TakePerks>(),
    On<TOWER_INIT_RECRUIT, TakeFirstHeroes>(),
    On<TOWER_TEAM_INIT_RECRUIT, TakeFirstHeroes>(),
    On<TOWER_HERO_SUBSTITUTION, exchanged>(),
    On<TOWER_TEAM_HERO_SUBSTITUTION, exchanged>(),
    On<ACTIVITY_TOWER_HERO_SUBSTITUTION, exchanged>(),
    On<TOWER_STRATEGY_START, TakeStart>(),
    On<TOWER_TEAM_STRATEGY_START, TakeStart>(),
    On<ACTIVITY_TOWER_STRATEGY_START, TakeStart>(),

    On<TOWER_CHOOSE_PATH, path>(),
    On<TOWER_TEAM_CHOOSE_PATH, path>(),
    On<ACTIVITY_TOWER_CHOOSE_PATH, path>(),
    On<TOWER_OPTIONS_SELECT, options>(),
    On<TOWER_TEAM_OPTIONS_SELECT, options>(),
    On<ACTIVITY_TOWER_OPTIONS_SELECT, options>(),
    On<TOWER_GAMBLE, played>(),
    On<TOWER_TEAM_GAMBLE, played>(),
    On<ACTIVITY_TOWER_GAMBLE, played>(),
    On<TOWER_RECRUIT, recruited>(),
    On<TOWER_TEAM_RECRUIT, recruited>(),
    On<ACTIVITY_TOWER_RECRUIT, recruited>(),
    On<TOWER_RECRUIT_GIVE_UP, EndRecruiting>(),
    On<TOWER_TEAM_RECRUIT_GIVE_UP, EndRecruiting>(),
    On<ACTIVITY_TOWER_RECRUIT_GIVE_UP, EndRecruiting>(),
    On<TOWER_SHOP_BUY, resources>(),
    On<TOWER_TEAM_SHOP_BUY, resources>(),
    On<ACTIVITY_TOWER_SHOP_BUY, resources>(),
    On<TOWER_BATTLE_CHOOSE_REWARD, resources>(),
    On<TOWER_TEAM_BATTLE_CHOOSE_REWARD, resources>(),
    On<ACTIVITY_TOWER_BATTLE_CHOOSE_REWARD, resources>(),

    On<TOWER_BATTLE_ARRAY_SETTING, TakeLineUp>(),
    On<TOWER_TEAM_BATTLE_ARRAY_SETTING, TakeLineUp>(),
    On<ACTIVITY_TOWER_BATTLE_ARRAY_SETTING, TakeLineUp>(),
    On<TOWER_EQUIP_WEAR, equipment>(),
    On<TOWER_TEAM_EQUIP_WEAR, equipment>(),
    On<ACTIVITY_TOWER_EQUIP_WEAR, equipment>(),
    On<TOWER_EQUIP_UNWEAR, equipment>(),
    On<TOWER_TEAM_EQUIP_UNWEAR, equipment>(),
    On<ACTIVITY_TOWER_EQUIP_UNWEAR, equipment>(),
    On<TOWER_TRANSFORM_EQUIP, equipment>(),
    On<TOWER_TEAM_TRANSFORM_EQUIP, equipment>(),
    On<ACTIVITY_TOWER_TRANSFORM_EQUIP, equipment>(),
    On<TOWER_EQUIP_SYNTHESIS, equipment>(),
    On<TOWER_TEAM_EQUIP_SYNTHESIS, equipment>(),
    On<ACTIVITY_TOWER_EQUIP_SYNTHESIS, equipment>(),
};

constexpr StoreRow stores[] = {StoreOf<TowerDBManager>()};

}  // namespace

namespace features {
extern const Feature tower_store{.handlers = handlers, .stores = stores};
}

}  // namespace game
