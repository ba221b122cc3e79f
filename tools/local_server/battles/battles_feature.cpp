#include <algorithm>
#include <functional>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "base/number_set.h"
#include "config/constants/define.h"
#include "config/records/battle_levels.h"
#include "config/records/campaign.h"
#include "config/records/heroes.h"
#include "config/records/mode_campaigns.h"
#include "config/records/player.h"
#include "engine/core/text.h"
#include "net/messages/battle.h"
#include "net/messages/shared.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/battles/training_floor.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// ---- battles that clients fight on their own: each has an id, under which it counts once

struct FoughtBattle {
    std::string uid;
    int32_t level = 0;  // of the way through the prologue; 0: of another mode
    bool is_settled = false;
    bool is_won = false;
    bool is_first = false;  // victory on its level
    // What the player had won of them that week.
    int64_t silver_before = 0, experience_before = 0;

    static const tolvi::RecordType Type;
};
RECORD(FoughtBattle, uid, level, is_settled, is_won, is_first, silver_before, experience_before);
struct FoughtBattles {
    int32_t begun = 0;
    int64_t week = 0;  // of Player::character.weekly_limit_info
    std::vector<FoughtBattle> latest;

    static const tolvi::RecordType Type;
};
RECORD(FoughtBattles, begun, week, latest);
constexpr Kept<FoughtBattles> battles{"battles"};

constexpr int32_t silver = 0, experience = 19;

// Battles bring only so much of them in a week.
constexpr struct {
    int32_t resource;
    int32_t kind;  // in weekly_limit_info
    int32_t PlayerConfigVO::*most;
    int64_t FoughtBattle::*before;
} weekly_limits[] = {
    {silver, 1, &PlayerConfigVO::weekly_limit_gold_num, &FoughtBattle::silver_before},
    {experience, 2, &PlayerConfigVO::weekly_limit_exp_num, &FoughtBattle::experience_before},
};

void BeginWeek(FoughtBattles& fought, Player& player) {
    const int64_t week = Calendar::ThisWeek();
    if (std::exchange(fought.week, week) != week) player.character.weekly_limit_info.Clear();
}

// The same each time that the battle is told of.
void KeepToLimits(const PlayerConfigVO& limits, const FoughtBattle& battle, Goods& goods) {
    for (const auto& row : weekly_limits) {
        int64_t left = std::max<int64_t>(limits.*row.most - battle.*row.before, 0);
        for (S2C_UserResourcesVO& resource : goods.resources) {
            if (resource.type != row.resource || limits.*row.most == 0) continue;
            resource.count = std::min(resource.count, left);
            left -= resource.count;
        }
    }
    std::erase_if(goods.resources, [](const S2C_UserResourcesVO& resource) { return resource.count == 0; });
}

// What a battle brings: most of them nothing when they are lost.
using Bring = std::function<Goods(const FoughtBattle&)>;

Settled SettleBattle(const Asked& asked, const std::string& uid, bool is_won, const Bring& bring) {
    Settled settled;
    asked.players.Change(asked.player, battles, [&](FoughtBattles& fought, Player& player) {
        const auto battle = std::find_if(fought.latest.begin(), fought.latest.end(),
                                         [&](const FoughtBattle& battle) { return battle.uid == uid; });
        if (battle == fought.latest.end()) return;
        std::vector<int32_t>& passed = player.character.passed_gve_level;
        const bool is_new = !std::exchange(battle->is_settled, true);
        tolvi::OrderedMap<int32_t, int64_t>& won = player.character.weekly_limit_info;
        if (is_new) {
            BeginWeek(fought, player);
            for (const auto& row : weekly_limits) (*battle).*row.before = won[row.kind];
            battle->is_won = is_won;
            battle->is_first = is_won && !tolvi::HasNumber(passed, battle->level - 1);
        }
        settled.is_won = battle->is_won;
        if (settled.is_won) tolvi::AddNumber(passed, battle->level - 1);
        settled.goods = bring(*battle);
        if (!settled.is_won && settled.goods.resources.empty() && settled.goods.items.empty()) return;
        KeepToLimits(asked.service.tables.Get<PlayerConfigVO>(), *battle, settled.goods);
        if (!is_new) return;
        for (const auto& row : weekly_limits) {
            for (const S2C_UserResourcesVO& resource : settled.goods.resources) {
                if (resource.type == row.resource) won[row.kind] += resource.count;
            }
        }
        settled.messages = Players::Give(player, settled.goods.resources, settled.goods.items);
    });
    CorrectLog(asked, uid, settled.is_won);
    return settled;
}

// Last week's battles don't count any more.
Messages TellOfNewWeek(const Asked& asked) {
    if (asked.players.Find(asked.player, battles).week == Calendar::ThisWeek()) return {};
    asked.players.Change(asked.player, battles, BeginWeek);
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
}

}  // namespace

std::vector<S2C_EquipCombineInfo> FormulasOf(const Asked& asked) {
    return asked.players.Start().Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC).equip_combine_list;
}

std::vector<S2C_FormationEquipCombineInfo> FormationsOf(const Asked& asked) {
    return asked.players.Start().Of(S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC).formation_info;
}

namespace {

void Remember(FoughtBattles& fought, const std::string& uid, int32_t level) {
    constexpr size_t remembered = 30;
    fought.latest.push_back({.uid = uid, .level = level});
    if (fought.latest.size() > remembered) fought.latest.erase(fought.latest.begin());
}

}  // namespace

std::string BeginBattle(const Asked& asked, int32_t level) {
    std::string uid;
    asked.players.Change(asked.player, battles, [&](FoughtBattles& fought, Player&) {
        uid = engine::Concat(asked.player, '-', ++fought.begun);
        Remember(fought, uid, level);
    });
    NoteStart(asked, uid);
    return uid;
}
void TakePart(const Asked& asked, const std::string& uid, int32_t level) {
    asked.players.Change(asked.player, battles,
                         [&](FoughtBattles& fought, Player&) { Remember(fought, uid, level); });
}

bool HasBegun(const Asked& asked, const std::string& uid) {
    const std::vector<FoughtBattle> latest = asked.players.Find(asked.player, battles).latest;
    return std::ranges::count(latest, uid, &FoughtBattle::uid) > 0;
}

Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize) {
    return SettleBattle(asked, uid, is_won,
                        [&](const FoughtBattle& battle) { return battle.is_won ? prize : Goods(); });
}
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Prize& prize) {
    const Goods goods{.resources = {{experience, prize.experience}, {silver, prize.silver}}};
    return Settle(asked, uid, is_won, goods);
}

Settled SettleLevel(const Asked& asked, const std::string& uid, bool is_won, const Goods& each,
                    const Goods& first, const Goods& defeat) {
    return SettleBattle(asked, uid, is_won, [&](const FoughtBattle& battle) {
        if (!battle.is_won) return defeat;
        Goods goods = each;
        if (!battle.is_first) return goods;
        goods.resources.insert(goods.resources.end(), first.resources.begin(), first.resources.end());
        goods.items.insert(goods.items.end(), first.items.begin(), first.items.end());
        return goods;
    });
}

Settled SettleDaily(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize,
                    const Kept<Purchases>& paid, int32_t most) {
    const bool is_paid = asked.players.Find(asked.player, paid).Today() < most;
    Settled settled = Settle(asked, uid, is_won, is_paid ? prize : Goods());
    const bool is_new = !settled.messages.empty();
    if (is_new && is_paid)
        asked.players.Change(asked.player, paid, [](Purchases& today, Player&) { today.Count(); });
    return settled;
}

S2C_GVEBattleResult ReportOf(const Asked& asked, const Settled& settled, const std::string& uid,
                             int32_t wave_index) {
    const std::vector<S2C_UserResourcesVO>& resources = settled.goods.resources;
    const auto gained = std::find_if(resources.begin(), resources.end(),
                                     [](const S2C_UserResourcesVO& one) { return one.type == experience; });
    S2C_UserReward reward = settled.more;
    reward.session_id = asked.player;
    reward.resources = resources;
    reward.items = settled.goods.items;
    return {.is_win = settled.is_won,
            .users_reward = {std::move(reward)},
            .wave_index = wave_index,
            .players = {asked.player},
            .room_uuid = uid,
            .exp = gained == resources.end() ? 0 : static_cast<int32_t>(gained->count),
            // For a client of another version the result would not count.
            .game_params = {.client_version = {DEFINE::CLIENT_VERSION}, .res_version = -1}};
}

namespace {

// ---- the tower, and stones

constexpr Prize floor_prize{.experience = 40, .silver = 120};
constexpr int32_t first_hp = 20;

// His team, as it is on the first floor.
S2C_TowerEnterBattleNode EnterFloor(const Asked& asked) {
    constexpr size_t most_heroes = 6;
    constexpr int32_t stars = 3;
    S2C_TowerEnterBattleNode node{.random_seed = asked.service.NextSeed(),
                                  .session_id = asked.player,
                                  .hp = first_hp,
                                  .tower_level = 1,
                                  .battle_id = 1};
    const std::vector<BattleSetup::Hero> heroes =
        BattleSetup::Of(asked, GameMode::stone).Fighters(most_heroes);
    for (size_t seat = 0; seat < heroes.size(); ++seat) {
        node.battle_array[static_cast<int32_t>(seat)] = {.id = heroes[seat].skin,
                                                         .max_level = heroes[seat].level,
                                                         .quality = heroes[seat].quality,
                                                         .property_additions = heroes[seat].accessories,
                                                         .star = stars};
    }
    return node;
}

// The rarer a hero, the harder it is to win his stone, and the fewer of his cards it brings.
struct Stone {
    int32_t level, cards;
};
const Stone& StoneOf(const Asked& asked, int32_t hero_id) {
    static constexpr Stone stones[] = {{2, 10}, {3, 5}, {4, 3}, {4, 1}};
    const HeroDataVO* hero = asked.service.tables.Get<HeroConfigVO>().hero.Find(hero_id);
    const int32_t colour = hero ? hero->colour : 0;
    return stones[std::clamp(colour, 0, static_cast<int32_t>(std::size(stones)) - 1)];
}
constexpr Kept<Purchases> stones_today{"stones"};
constexpr int32_t paid_stones = 3;
Messages TellStone(const Asked& asked, const C2S_IntHolder& hero) {
    S2C_TowerEnterBattleNode node = EnterFloor(asked);
    node.battle_id = StoneOf(asked, hero.int_value).level;
    return {Say(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, node)};
}
Messages BeginStone(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_START, {.battle_uid = BeginBattle(asked)})};
}

// Experience for all heroes, what breaks can be paid with, and cards of this one.
Messages SettleStone(const Asked& asked, const C2S_StoneTowerBattleResult& result) {
    constexpr int32_t hero_experience = 100133, spirit_stone = 100004;
    Goods prize{.resources = {{experience, floor_prize.experience}, {silver, 180}},
                .items = {{.id = hero_experience, .count = 150}, {.id = spirit_stone, .count = 1}}};
    if (asked.Self().heroes.gve_card_package.Has(result.hero_id))
        prize.items.push_back({.id = result.hero_id, .count = StoneOf(asked, result.hero_id).cards});
    Settled settled = SettleDaily(asked, result.battle_result.battle_uid, result.battle_result.is_win, prize,
                                  stones_today, paid_stones);
    const int32_t level = StoneOf(asked, result.hero_id).level;
    MeetEnemies<StoneBattleConfigVO>(asked, level);
    LogBattle(asked, result.battle_result.battle_uid,
              {.mode = GameMode::stone,
               .level = level,
               .is_won = settled.is_won,
               .heroes = HeroesOf(EnterFloor(asked).battle_array)});
    settled.messages.push_back(Say(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_RESULT));
    return settled.messages;
}

// ---- the prologue

Goods PrologueGoods(const Asked& asked, const FoughtBattle& battle) {
    const auto& campaign = asked.service.tables.Get<PrologueLevelCampaignConfigVO>();
    const StageReward* level = campaign.stage_map_reward_list.Find(battle.level);
    if (!level) return {};
    const StageRewardInfo* reward =
        campaign.stage_reward_info.Find(battle.is_first ? level->reward_first_win_id : level->reward_win_id);
    return reward ? GoodsOf(reward->resource_rewards, reward->item_rewards) : Goods{};
}

Messages TellPrologue(const Asked& asked, const C2S_IntHolder& level) {
    auto start = BattleSetup::Of(asked, GameMode::single_prologue).Start<S2C_PrologueStartMqCheck>();
    start.prologue_battle_level = level.int_value;
    start.prologue_random_seed = asked.service.NextSeed();
    return {Say(S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK, start)};
}

Messages BeginPrologue(const Asked& asked, const C2S_PrologueStartChallenge& fought) {
    if (!asked.service.tables.Get<PrologueBattleConfigVO>().level_info.Has(fought.level))
        return {};  // nobody asks for one
    return {
        Say(S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE, {.value = BeginBattle(asked, fought.level)})};
}

Messages SettlePrologue(const Asked& asked, const C2S_PrologueChallengeResult& told) {
    int32_t level = 0;
    Settled settled =
        SettleBattle(asked, told.battle_uid, told.result.is_win, [&](const FoughtBattle& battle) {
            level = battle.level;
            return battle.is_won ? PrologueGoods(asked, battle) : Goods();
        });
    MeetEnemies<PrologueBattleConfigVO>(asked, level, told.result.wave_index + 1);
    LogBattle(asked, told.battle_uid,
              {.mode = GameMode::single_prologue,
               .level = level,
               .is_won = settled.is_won,
               .wave = told.result.wave_index,
               .heroes = DeedsOf(told.result, asked.player)});
    settled.messages.push_back(Say(S2C_MESSAGE_TYPE::GET_BATTLE_RESULT,
                                   ReportOf(asked, settled, told.battle_uid, told.result.wave_index)));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::STONE_STORY_BATTLE_INFO, TellStone>(),
    On<ask::STONE_STORY_BATTLE_START, BeginStone>(),
    On<ask::STONE_STORY_BATTLE_RESULT, SettleStone>(),
    On<ask::SINGLE_PROLOGUE_START_MQ_CHECK, TellPrologue>(),
    On<ask::SINGLE_PROLOGUE_START_CHALLENGE, BeginPrologue>(),
    On<ask::SINGLE_PROLOGUE_CHALLENGE_RESULT, SettlePrologue>(),
};

}  // namespace

Messages TellTrainingFloor(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO, EnterFloor(asked))};
}
Messages BeginTrainingFloor(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::TOWER_START_CHALLENGE, {.value = BeginBattle(asked)})};
}
Messages SettleTrainingFloor(const Asked& asked, const C2S_TowerBattleResult& result) {
    Settled settled = Settle(asked, result.battle_uid, result.is_win, floor_prize);
    MeetEnemies<TowerBattleConfigVO>(asked, 1);
    LogBattle(asked, result.battle_uid,
              {.mode = GameMode::tower,
               .level = 1,
               .is_won = settled.is_won,
               .heroes = HeroesOf(EnterFloor(asked).battle_array)});
    settled.messages.push_back(
        Say(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT_2, {.is_win = settled.is_won,
                                                         .current_hp = result.hp,
                                                         .deduct_hp = std::max(first_hp - result.hp, 0),
                                                         .archive_index = -1}));
    return settled.messages;
}

namespace server_features {
extern const ServerFeature battles{.answers = answers, .after_login = TellOfNewWeek};
}

}  // namespace game
