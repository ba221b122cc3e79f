#pragma once

#include <cstdint>
#include <type_traits>

#include "net/messages/message_ids.h"
#include "net/messages/payload.h"
#include "net/messages/shared_records.h"
#include "net/messages/tower.h"

// What a player does in a climb of the tower. Each action has ids and records of its own for who climbs
// alone, for a team, whose climb is kept in one of the player's archives, and for the tower of an activity.
//
//     TowerRequests::Send(tower::choose_path, node);        // the one of the climb that is played
//     Listen(tower::choose_path, Bind<&TowerMapUI::...>(this));  // all three
namespace game::tower {

struct Nothing {};

// An action in one kind of climb.
template <class Argument>
struct Form {
    int32_t id = 0;  // 0: there is none, and the one of who climbs alone serves
    Payload (*pack)(const Argument& argument, int32_t climb) = nullptr;
};

template <class Argument, class Record>
struct Action {
    using Answer = std::conditional_t<std::is_same_v<Record, Nothing>, Reply<>, Reply<Record>>;

    Form<Argument> alone, team, activity;

    // Calls see(Answer) for each id by which it is answered.
    template <class See>
    constexpr void ForEachAnswer(const See& see) const {
        for (const int32_t id : {alone.id, team.id, activity.id}) {
            if (id != 0) see(Answer{id});
        }
    }
};

namespace detail {

// Where a record has the argument, and where the climb; null for what it doesn't say.
template <auto argument, auto climb, class Argument, class Record>
constexpr Form<Argument> MakeForm(Request<Record> request) {
    return {request.id, [](const Argument& value, int32_t id) -> Payload {
                Record record;
                if constexpr (std::is_same_v<Argument, Record>) {
                    record = value;
                } else if constexpr (!std::is_null_pointer_v<decltype(argument)>) {
                    record.*argument = value;
                }
                if constexpr (!std::is_null_pointer_v<decltype(climb)>) record.*climb = id;
                return record;
            }};
}
template <class Argument, class Record>
constexpr Form<Argument> Alone(Request<Record> request) {
    if constexpr (std::is_same_v<Argument, int32_t>) {
        return MakeForm<&C2S_IntHolder::int_value, nullptr, Argument>(request);
    } else {
        return MakeForm<nullptr, nullptr, Argument>(request);
    }
}
template <class Argument, auto argument, class Record>
constexpr Form<Argument> Team(Request<Record> request) {
    if constexpr (std::is_same_v<Argument, Nothing>) {
        return MakeForm<nullptr, &C2S_IntHolder::int_value, Argument>(request);
    } else {
        return MakeForm<argument, &Record::archive_index, Argument>(request);
    }
}
template <class Argument, class Record>
constexpr Form<Argument> Activity(Request<Record> request) {
    if constexpr (std::is_same_v<Argument, Nothing>) {
        return MakeForm<nullptr, &C2S_IntHolder::int_value, Argument>(request);
    } else if constexpr (std::is_same_v<Argument, int32_t>) {
        return MakeForm<&Record::int_value, &Record::activity_id, Argument>(request);
    } else {
        return MakeForm<&Record::before_data, &Record::activity_id, Argument>(request);
    }
}

}  // namespace detail

// The ids alone, in a team and in an activity; the argument stands in the record of the team.
template <class Argument, class Record, auto in_team = nullptr, class A, class B, class C>
constexpr Action<Argument, Record> MakeAction(Request<A> alone, Request<B> team, Request<C> activity) {
    return {detail::Alone<Argument>(alone), detail::Team<Argument, in_team>(team),
            detail::Activity<Argument>(activity)};
}

using namespace C2S_MESSAGE_TYPE;

// ---- before the first floor
inline constexpr auto choose_start_buff =
    MakeAction<int32_t, S2C_IntArrHolder, &C2S_TowerTeamChooseStartBuff::buff_id>(
        TOWER_CHOOSE_START_BUFF, TOWER_TEAM_CHOOSE_START_BUFF, ACTIVITY_TOWER_CHOOSE_START_BUFF);
inline constexpr auto substitution = MakeAction<C2S_TowerHeroSubstitution, S2C_TowerHeroSubstitution,
                                                &C2S_TowerTeamHeroSubstitution::hero_substitution>(
    TOWER_HERO_SUBSTITUTION, TOWER_TEAM_HERO_SUBSTITUTION, ACTIVITY_TOWER_HERO_SUBSTITUTION);
inline constexpr auto start = MakeAction<Nothing, S2C_TowerStrategyStart>(
    TOWER_STRATEGY_START, TOWER_TEAM_STRATEGY_START, ACTIVITY_TOWER_STRATEGY_START);

// ---- on the map
inline constexpr auto choose_path =
    MakeAction<int32_t, S2C_TowerChoosePathResult, &C2S_TowerTeamChoosePath::path_id>(
        TOWER_CHOOSE_PATH, TOWER_TEAM_CHOOSE_PATH, ACTIVITY_TOWER_CHOOSE_PATH);
inline constexpr auto select_option =
    MakeAction<int32_t, S2C_TowerOptionsEventResult, &C2S_TowerTeamOptionsSelect::option_id>(
        TOWER_OPTIONS_SELECT, TOWER_TEAM_OPTIONS_SELECT, ACTIVITY_TOWER_OPTIONS_SELECT);
inline constexpr auto leave =
    MakeAction<Nothing, Nothing>(TOWER_LEAVE, TOWER_TEAM_LEAVE, ACTIVITY_TOWER_LEAVE);
inline constexpr auto gamble =
    MakeAction<Nothing, S2C_GambleResult>(TOWER_GAMBLE, TOWER_TEAM_GAMBLE, ACTIVITY_TOWER_GAMBLE);
inline constexpr auto buy = MakeAction<int32_t, S2C_TowerResources, &C2S_TowerTeamShopBuy::goods_id>(
    TOWER_SHOP_BUY, TOWER_TEAM_SHOP_BUY, ACTIVITY_TOWER_SHOP_BUY);
inline constexpr auto recruit =
    MakeAction<C2S_TowerRecruit, S2C_RecruitResult, &C2S_TowerTeamRecruit::recruit_info>(
        TOWER_RECRUIT, TOWER_TEAM_RECRUIT, ACTIVITY_TOWER_RECRUIT);
inline constexpr auto give_up_recruit = MakeAction<Nothing, Nothing>(
    TOWER_RECRUIT_GIVE_UP, TOWER_TEAM_RECRUIT_GIVE_UP, ACTIVITY_TOWER_RECRUIT_GIVE_UP);

// ---- battles. Who climbs in a team asks for them as if alone.
inline constexpr Action<Nothing, S2C_TowerEnterBattleNode> enter_battle{
    .alone = detail::Alone<Nothing>(TOWER_GET_BATTLE_INFO),
    .team = {},
    .activity = detail::Activity<Nothing>(ACTIVITY_TOWER_GET_BATTLE_INFO)};
// What a finished battle has brought, by its room.
inline constexpr Action<int32_t, S2C_TowerBattleRewards> ask_for_rewards{
    .alone = detail::Alone<int32_t>(TOWER_BATTLE_RESULT),
    .team = {},
    .activity = detail::Activity<int32_t>(ACTIVITY_TOWER_BATTLE_RESULT)};
inline constexpr auto choose_reward =
    MakeAction<int32_t, S2C_TowerResources, &C2S_TowerTeamSelectionEventRewards::rewards_index>(
        TOWER_BATTLE_CHOOSE_REWARD, TOWER_TEAM_BATTLE_CHOOSE_REWARD, ACTIVITY_TOWER_BATTLE_CHOOSE_REWARD);

// ---- heroes and what they wear
inline constexpr auto wear = MakeAction<C2S_TowerWear, S2C_TowerEquipsSync, &C2S_TowerTeamWear::wear_info>(
    TOWER_EQUIP_WEAR, TOWER_TEAM_EQUIP_WEAR, ACTIVITY_TOWER_EQUIP_WEAR);
inline constexpr auto take_off =
    MakeAction<C2S_TowerUnwear, S2C_TowerEquipsSync, &C2S_TowerTeamUnwear::unwear_info>(
        TOWER_EQUIP_UNWEAR, TOWER_TEAM_EQUIP_UNWEAR, ACTIVITY_TOWER_EQUIP_UNWEAR);
inline constexpr auto move_piece =
    MakeAction<C2S_TowerTransformEquip, S2C_TowerEquipsSync, &C2S_TowerTeamTransformEquip::transform_info>(
        TOWER_TRANSFORM_EQUIP, TOWER_TEAM_TRANSFORM_EQUIP, ACTIVITY_TOWER_TRANSFORM_EQUIP);
inline constexpr auto synthesis =
    MakeAction<C2S_TowerEquipSynthesis, S2C_TowerEquipsSync, &C2S_TowerTeamEquipSynthesis::equip_synthesis>(
        TOWER_EQUIP_SYNTHESIS, TOWER_TEAM_EQUIP_SYNTHESIS, ACTIVITY_TOWER_EQUIP_SYNTHESIS);
inline constexpr auto set_line_up = MakeAction<C2S_TowerBattleArraySetting, S2C_IntArrHolder,
                                               &C2S_TowerTeamBattleArraySetting::battle_array_setting>(
    TOWER_BATTLE_ARRAY_SETTING, TOWER_TEAM_BATTLE_ARRAY_SETTING, ACTIVITY_TOWER_BATTLE_ARRAY_SETTING);

}  // namespace game::tower
