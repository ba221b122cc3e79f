#include "tools/local_server/tower/climb.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "tools/local_server/server_tables.h"

namespace game {

namespace {

// Kinds of rewards, costs and goods.
enum Kind { resource = 1, collection = 2, recruit = 3, equipment = 4, hero = 6 };
enum Resource { gold = 1, soul = 2, hp = 3, exp = 4 };
// Types of nodes.
enum NodeType { simple_battle = 1, normal_battle = 2, hard_battle = 3, shop = 5, gamble = 6 };

constexpr size_t offered_perks = 3, offered_rewards = 3;
constexpr int32_t usual_exp = 30;  // of a battle that an event leads to
// Battles of two players are harder. They have the same ids plus 1000.
constexpr int32_t of_two = 1000;

}  // namespace

Climb::Climb(TowerRecord& record, Player& player, const ServerTables& tables)
    : record_(record),
      climb_(record.climb),
      player_(player),
      table_(tables.Get<TowerConfigVO>()),
      home_(record, player, tables),
      team_(record, player, tables),
      map_(record, table_),
      luck_(record.luck) {
    if (record_.luck == 0) record_.luck = player.id;
}

bool Climb::HasRelic(int32_t relic) const {
    return std::ranges::count(climb_.collections, relic, &S2C_TowerCollectionInfo::collection_id) > 0;
}

bool Climb::BringsNothing(const std::vector<Row>& goods) const {
    int32_t highest = 0;
    for (const TowerBattleExp& level : table_.battle_exp) highest = std::max(highest, level.battle_level);
    const auto can_join = [&](int32_t hero, int32_t style) {
        return !climb_.choosed_heroes.Has(hero) && team_.HasStyle(hero, style);
    };
    return !goods.empty() && std::ranges::all_of(goods, [&](const Row& row) {
        const int32_t id = ItemAt(row, 1);
        switch (ItemAt(row, 0)) {
            case resource:
                return id == exp && climb_.level >= highest;
            case collection:
                return HasRelic(id);
            case recruit:
                return std::ranges::none_of(climb_.owned_heroes.Keys(),
                                            [&](int32_t hero) { return can_join(hero, id); });
            default:
                return false;
        }
    });
}

std::vector<const TowerRewardsPoolVO*> Climb::DrawRewards(int32_t pool, size_t count) {
    std::vector<const TowerRewardsPoolVO*> rows, drawn;
    std::vector<int32_t> weights;
    for (const auto& [id, row] : table_.rewards_pool) {
        if (row.rewards_pool_id != pool) continue;
        rows.push_back(&row);
        weights.push_back(BringsNothing(row.rewards) ? 0 : row.ratio);
    }
    for (const size_t place : luck_.DrawPlaces(std::move(weights), count)) drawn.push_back(rows[place]);
    return drawn;
}

// ---- before the first floor

Played<S2C_TowerInfo> Climb::Begin(const C2S_IntHolder& wanted) {
    if (record_.is_climbing) return climb_;
    const TowerDifficultyInfoVO* difficulty = table_.difficulty_info.Find(wanted.int_value);
    if (!difficulty || !home_.IsOpen(wanted.int_value)) return TowerRefusal::NotOpen;

    record_.is_climbing = true;
    record_.battles_won = record_.floors = record_.hard_battles = 0;
    record_.events_met.clear();
    record_.battle_uid.clear();
    record_.node_chapter = 1;
    climb_ = {.chapter = 1, .level = 1, .difficulty = wanted.int_value};
    climb_.current_event.passed = true;
    for (const Row& row : table_.init_resources) Apply(row);
    for (const Row& row : difficulty->replace) {
        if (row.size() > 1) climb_.hero_substitution_times[row[0]] = row[1];
    }
    team_.Meet();
    for (const Row& row : difficulty->initial_hero) {
        for (int32_t i = 0; row.size() > 1 && i < row[1]; ++i) {
            // The player's own heroes first, as guests are weaker.
            std::vector<int32_t> free = team_.FreeHeroes(row[0]), own;
            std::copy_if(free.begin(), free.end(), std::back_inserter(own),
                         [&](int32_t id) { return player_.heroes.gve_card_package.Has(id); });
            team_.Add(luck_.DrawId(own.empty() ? free : own));
        }
    }
    std::vector<int32_t> ids, weights;
    for (const TowerBuffConfigVO& perk : table_.buff_config) {
        ids.push_back(perk.id);
        weights.push_back(perk.weight);
    }
    for (const size_t place : luck_.DrawPlaces(std::move(weights), offered_perks))
        climb_.start_buffs.push_back(ids[place]);
    tolvi::OrderedMap<int32_t, int32_t> revealed;
    map_.Reveal(1, 1, revealed);
    return climb_;
}

Played<S2C_TowerInfo> Climb::Continue() {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    return climb_;
}

Played<Done> Climb::GiveUp() {
    record_.is_climbing = false;
    return Done();
}

Played<S2C_IntArrHolder> Climb::ChoosePerk(const C2S_IntHolder& perk) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    if (!climb_.start_buffs.empty()) {
        if (!Has(climb_.start_buffs, perk.int_value)) return TowerRefusal::NothingThere;
        climb_.buffs = {perk.int_value};
        climb_.start_buffs.clear();
    }
    return S2C_IntArrHolder{climb_.buffs};
}

Played<S2C_TowerStrategyStart> Climb::Start() {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    if (!climb_.start_buffs.empty()) return TowerRefusal::NotOpen;
    climb_.start_sign = true;
    return S2C_TowerStrategyStart{climb_.gold, climb_.start_sign};
}

// ---- the map

S2C_TowerChoosePathResult Climb::WhereItStands() const {
    S2C_TowerChoosePathResult result{.chapter = climb_.chapter,
                                     .chapter_level = climb_.chapter_level,
                                     .step_choose_history = climb_.step_choose_history,
                                     .current_event = climb_.current_event};
    if (const S2C_TowerChapterAllStepEvents* known = climb_.all_step_events.Find(climb_.chapter))
        result.next_step_events = known->chapter_all_step_events;
    return result;
}

Played<S2C_TowerChoosePathResult> Climb::ChoosePath(const C2S_IntHolder& wanted) {
    if (!record_.is_climbing || !climb_.start_sign) return TowerRefusal::NoClimb;
    const int32_t node = wanted.int_value;
    const S2C_IntArrHolder* history = climb_.step_choose_history.Find(record_.node_chapter);
    const bool is_there = history && !history->int_arr.empty() && history->int_arr.back() == node;
    if (is_there && !climb_.current_event.passed) return WhereItStands();
    if (!climb_.current_event.passed || !climb_.recruit_label_to_times.Empty() || !map_.LeadsTo(node))
        return TowerRefusal::NotOpen;

    const int32_t type = climb_.all_step_events[climb_.chapter].chapter_all_step_events[node];
    const TowerLevelTypeVO* row = map_.NodeOf(climb_.chapter, node, type);
    if (!row) return TowerRefusal::NothingThere;
    climb_.step_choose_history[climb_.chapter].int_arr.push_back(node);
    record_.node_chapter = climb_.chapter;
    ++climb_.chapter_level;
    tolvi::OrderedMap<int32_t, int32_t> revealed;
    if (map_.HasFloor(climb_.chapter, climb_.chapter_level + 1)) {
        map_.Reveal(climb_.chapter, climb_.chapter_level + 1, revealed);
    } else if (map_.HasFloor(climb_.chapter + 1, 1)) {
        ++climb_.chapter;
        climb_.chapter_level = 0;
        map_.Reveal(climb_.chapter, 1, revealed);
    }
    OpenEvent(*row);
    S2C_TowerChoosePathResult result = WhereItStands();
    result.next_step_events = revealed;
    return result;
}

void Climb::JoinBattleOfTwo(int32_t battle) {
    for (const auto& [node, type] : climb_.all_step_events[climb_.chapter].chapter_all_step_events) {
        const TowerLevelTypeVO* row = map_.NodeOf(climb_.chapter, node, type);
        const TowerBattlePoolVO* battles = type == hard_battle && row && !row->args.empty()
                                               ? table_.battle_pool.Find(row->args[0])
                                               : nullptr;
        if (!battles || !Has(battles->battle_id, battle - of_two) || !map_.LeadsTo(node)) continue;
        if (std::holds_alternative<S2C_TowerChoosePathResult>(ChoosePath({node})))
            climb_.current_event.battle_event.battle_id = battle;
        return;
    }
}

// ---- events

S2C_TowerBattleEvent Climb::OfferBattle(int32_t battle_level) {
    record_.is_fought = false;
    record_.battle_uid.clear();
    return {.battle_id = battle_level, .room_id = ++record_.rooms, .random_seed = record_.luck};
}

// None comes twice in a climb, unless the player has met all that can come.
int32_t Climb::DrawEvent(int32_t pool) {
    const TowerEventPoolVO* events = table_.event_pool.Find(pool);
    if (!events) return -1;
    std::vector<int32_t> weights = events->weight;
    weights.resize(events->event_id.size(), 1);
    for (size_t i = 0; i < weights.size(); ++i) {
        if (Has(record_.events_met, events->event_id[i])) weights[i] = 0;
    }
    int32_t drawn = luck_.DrawId(events->event_id, weights);
    if (drawn == -1) drawn = luck_.DrawId(events->event_id, events->weight);
    record_.events_met.push_back(drawn);
    return drawn;
}

void Climb::OpenEvent(const TowerLevelTypeVO& node) {
    const int32_t pool = node.args.empty() ? 0 : node.args[0];
    S2C_TowerCurrentEvent& event = climb_.current_event;
    event = {.event_type = node.level_type};
    if (node.level_type <= hard_battle) {
        const TowerBattlePoolVO* battles = table_.battle_pool.Find(pool);
        event.battle_event = OfferBattle(battles ? luck_.DrawId(battles->battle_id, battles->weight) : -1);
        event.battle_event.is_2p = record_.place != TowerRecord::alone && node.level_type == hard_battle;
        if (event.battle_event.is_2p) event.battle_event.battle_id += of_two;
    } else if (node.level_type == shop) {
        const TowerLevelShop* size = table_.level_shop.Find(climb_.chapter);
        std::vector<int32_t> weights;
        for (const auto& [id, goods] : table_.shop_config)
            weights.push_back(BringsNothing(goods.goods) ? 0 : goods.weight);
        const auto count = static_cast<size_t>(size ? std::max(size->number, 0) : 0);
        for (const size_t place : luck_.DrawPlaces(std::move(weights), count))
            event.shop_event.goods_ids.push_back(table_.shop_config.Keys()[place]);
    } else if (node.level_type == gamble) {
        event.gamble_event.gamble_id = pool;
    } else {
        const int32_t drawn = DrawEvent(pool);
        for (const auto& [id, option] : table_.event_info) {
            if (option.event_id == drawn) event.options_event.option_ids.push_back(id);
        }
    }
}

void Climb::PassNode() {
    if (std::exchange(climb_.current_event.passed, true)) return;
    ++record_.floors;
}

int32_t* Climb::Resource(int32_t id) {
    switch (id) {
        case gold:
            return &climb_.gold;
        case soul:
            return &climb_.soul;
        case hp:
            return &climb_.hp;
        default:
            return nullptr;
    }
}

bool Climb::CanPay(const std::vector<Row>& costs) const {
    return std::all_of(costs.begin(), costs.end(), [&](const Row& cost) {
        if (cost.size() < 3 || cost[0] != resource) return true;
        const int32_t* held = const_cast<Climb*>(this)->Resource(cost[1]);
        // The last point of health can't be used to pay.
        return !held || *held - (cost[1] == hp ? 1 : 0) >= cost[2];
    });
}

bool Climb::CanPay(const std::vector<Row>& costs, const std::vector<Row>& goods) const {
    std::vector<Row> together = costs;
    for (const Row& row : goods) {
        if (ItemAt(row, 0) != recruit) continue;
        const int32_t price = RecruitPrice(ItemAt(row, 1));
        const auto in_gold = std::ranges::find_if(together, [](const Row& cost) {
            return cost.size() > 2 && cost[0] == resource && cost[1] == gold;
        });
        if (in_gold == together.end()) {
            together.push_back({resource, gold, price});
        } else {
            (*in_gold)[2] += price;
        }
    }
    return CanPay(together);
}

int32_t Climb::RecruitPrice(int32_t colour) const {
    const TowerRecruitCostVO* row = table_.recruit_cost.Find(colour);
    return row ? ItemAt(row->cost, 1) : 0;
}

void Climb::AddExp(int32_t more) {
    climb_.exp += more;
    for (const TowerBattleExp& level : table_.battle_exp) {
        if (level.battle_exp <= climb_.exp) climb_.level = std::max(climb_.level, level.battle_level);
    }
    team_.SetStars();
}

void Climb::Apply(const Row& row) {
    if (row.size() < 3) return;
    const int32_t id = row[1], amount = row[2];
    switch (row[0]) {
        case resource:
            if (id == exp) AddExp(amount);
            if (int32_t* held = Resource(id)) *held = std::max(*held + amount, id == hp ? 1 : 0);
            break;
        case collection:
            if (!HasRelic(id)) climb_.collections.push_back({.collection_id = id});
            break;
        case recruit:
            climb_.recruit_label_to_times[id] += amount;
            break;
        case equipment:
            climb_.equips[id] += amount;
            break;
        case hero:
            if (!climb_.choosed_heroes.Has(id)) {
                if (!climb_.owned_heroes.Has(id)) climb_.owned_heroes[id] = {.id = id};
                team_.Add(id);
            } else if (const TowerHeroConvertVO* gold_for_it = table_.hero_convert.Find(team_.ColourOf(id))) {
                ApplyAll(gold_for_it->rewards);
            }
            break;
        default:
            break;
    }
}

void Climb::ApplyAll(const std::vector<Row>& rewards) {
    for (const Row& row : rewards) Apply(row);
}

S2C_TowerResources Climb::Resources() const {
    return {.gold = climb_.gold,
            .soul = climb_.soul,
            .hp = climb_.hp,
            .level = climb_.level,
            .exp = climb_.exp,
            .recruit_lable_to_times = climb_.recruit_label_to_times,
            .collections = climb_.collections,
            .choosed_heroes = climb_.choosed_heroes,
            .equips = climb_.equips};
}

Played<S2C_TowerOptionsEventResult> Climb::SelectOption(const C2S_IntHolder& wanted) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerOptionsEvent& event = climb_.current_event.options_event;
    const TowerEventInfoVO* option = table_.event_info.Find(wanted.int_value);
    if (!option || !Has(event.option_ids, wanted.int_value)) return TowerRefusal::NothingThere;
    const bool is_chosen = climb_.current_event.passed || event.battle_event.battle_id != 0 ||
                           !climb_.recruit_label_to_times.Empty();
    if (!is_chosen) {
        if (!CanPay(option->costs)) return TowerRefusal::TooDear;
        const bool is_battle = option->battle_id > 0;
        const int32_t luck = record_.luck;
        const auto drawn = DrawRewards(option->rewards_pool_id, is_battle ? 0 : 1);
        if (!is_battle && drawn.empty() && !option->costs.empty()) return TowerRefusal::NothingThere;
        for (const TowerRewardsPoolVO* reward : drawn) {
            if (option->costs.empty() || CanPay(option->costs, reward->rewards)) continue;
            record_.luck = luck;  // asked again, it draws the same
            return TowerRefusal::HeroTooDear;
        }
        for (Row cost : option->costs) {
            if (cost.size() > 2) cost[2] = -cost[2];
            Apply(cost);
        }
        if (is_battle) {
            event.battle_event = OfferBattle(option->battle_id);
        } else {
            for (const TowerRewardsPoolVO* reward : drawn) ApplyAll(reward->rewards);
            if (climb_.recruit_label_to_times.Empty()) PassNode();
        }
    }
    return S2C_TowerOptionsEventResult{event, Resources(), climb_.battle_array};
}

Played<S2C_GambleResult> Climb::Gamble() {
    enum State { fail = 1, success = 2, fail_all = 3 };
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerGambleEvent& event = climb_.current_event.gamble_event;
    const TowerGambleInfoVO* game = table_.gamble_info.Find(event.gamble_id);
    const auto round = static_cast<size_t>(event.current_index);
    if (climb_.current_event.event_type != gamble || climb_.current_event.passed || !game ||
        round >= game->successrate.size() || !climb_.recruit_label_to_times.Empty())
        return TowerRefusal::NothingThere;
    Row cost = round < game->cost.size() ? game->cost[round] : Row();
    cost.insert(cost.begin(), resource);  // the table has only which one, and how much
    if (!CanPay({cost})) return TowerRefusal::TooDear;
    if (cost.size() > 2) cost[2] = -cost[2];
    Apply(cost);
    const int32_t rate = game->successrate[round];
    int32_t state = fail;
    if (luck_.DrawPlace({rate, 100 - rate}) == 0) {
        state = success;
        ApplyAll(game->rewards);
        if (climb_.recruit_label_to_times.Empty()) PassNode();
    } else if (round + 1 >= game->successrate.size()) {
        state = fail_all;
        PassNode();
    } else {
        ++event.current_index;
    }
    return S2C_GambleResult{Resources(), state, event.current_index};
}

Played<S2C_TowerResources> Climb::Buy(const C2S_IntHolder& wanted) {
    constexpr int32_t shop_discount = 4;
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerShopEvent& event = climb_.current_event.shop_event;
    const TowerShopConfig* goods = table_.shop_config.Find(wanted.int_value);
    if (climb_.current_event.event_type != shop || !goods || goods->price.size() < 3 ||
        !Has(event.goods_ids, wanted.int_value))
        return TowerRefusal::NothingThere;
    if (!Has(event.bought_ids, wanted.int_value)) {
        if (climb_.current_event.passed) return TowerRefusal::NothingThere;
        int32_t discount = 0;
        for (const S2C_TowerCollectionInfo& held : climb_.collections) {
            const auto* row = table_.collections.Find(static_cast<size_t>(held.collection_id - 1));
            if (row && row->addition_type == shop_discount && !row->args.empty()) discount += row->args[0];
        }
        const int32_t price = goods->price[2] - goods->price[2] * discount / 100;
        const std::vector<Row> cost = {{resource, goods->price[1], price}};
        if (!CanPay(cost)) return TowerRefusal::TooDear;
        if (!CanPay(cost, goods->goods)) return TowerRefusal::HeroTooDear;
        Apply({resource, goods->price[1], -price});
        event.bought_ids.push_back(wanted.int_value);
        ApplyAll(goods->goods);
    }
    return Resources();
}

// Leaves a shop or a game. Heroes who could still join are lost.
Played<Done> Climb::Leave() {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    const int32_t type = climb_.current_event.event_type;
    if (type != shop && type != gamble) return TowerRefusal::NothingThere;
    climb_.recruit_label_to_times.Clear();
    PassNode();
    return Done();
}

S2C_RecruitResult Climb::RecruitState() const {
    return {climb_.gold, climb_.recruit_label_to_times, climb_.choosed_heroes, climb_.battle_array};
}

Played<S2C_RecruitResult> Climb::Recruit(const C2S_TowerRecruit& wanted) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    if (climb_.choosed_heroes.Has(wanted.hero_id)) return RecruitState();
    int32_t* left = climb_.recruit_label_to_times.Find(wanted.tag);
    if (!left || !climb_.owned_heroes.Has(wanted.hero_id) || !team_.HasStyle(wanted.hero_id, wanted.tag))
        return TowerRefusal::NothingThere;
    const int32_t price = RecruitPrice(team_.ColourOf(wanted.hero_id));
    if (price > climb_.gold) return TowerRefusal::TooDear;
    climb_.gold -= price;
    team_.Add(wanted.hero_id);
    if (--*left < 1) climb_.recruit_label_to_times.Remove(wanted.tag);
    if (climb_.recruit_label_to_times.Empty() && climb_.current_event.event_type != shop) PassNode();
    return RecruitState();
}

Played<Done> Climb::GiveUpRecruit() {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    if (!climb_.recruit_label_to_times.Empty() && climb_.current_event.event_type != shop) PassNode();
    climb_.recruit_label_to_times.Clear();
    return Done();
}

// ---- battles

const S2C_TowerBattleEvent* Climb::BattleHere() const {
    const S2C_TowerCurrentEvent& event = climb_.current_event;
    if (!record_.is_climbing || event.passed) return nullptr;
    const S2C_TowerBattleEvent& battle = event.event_type >= simple_battle && event.event_type <= hard_battle
                                             ? event.battle_event
                                             : event.options_event.battle_event;
    return battle.battle_id > 0 ? &battle : nullptr;
}

S2C_TowerEnterBattleNode Climb::EnterBattle() const {
    S2C_TowerEnterBattleNode node = Party();
    node.random_seed = BattleHere()->random_seed;
    node.battle_id = BattleHere()->battle_id;
    return node;
}

S2C_TowerEnterBattleNode Climb::Party() const {
    S2C_TowerEnterBattleNode node{.session_id = player_.id,
                                  .hp = climb_.hp,
                                  .buffs = climb_.buffs,
                                  .tower_level = climb_.level,
                                  .hero_soul_unlock = true,
                                  .season_heroes = climb_.battle_array};
    for (const S2C_TowerCollectionInfo& held : climb_.collections) node.collections[held.collection_id] = 1;
    int32_t seat = 0;
    for (const int32_t id : climb_.battle_array) {
        const S2C_TowerOwnedHeroInfo* known = climb_.owned_heroes.Find(id);
        const S2C_TowerHeroInfo* fighter = climb_.choosed_heroes.Find(id);
        if (!known || !fighter) continue;
        node.battle_array[seat++] = {.id = known->id,
                                     .max_level = known->max_level,
                                     .quality = known->quality,
                                     .soul_info = team_.SoulsOf(id, *known),
                                     .property_additions = team_.AccessoriesOf(*known),
                                     .star = fighter->star,
                                     .wearing_equips = fighter->wearing_equips,
                                     .element_card_triggers = team_.TriggersOf(*known)};
    }
    return node;
}

std::string Climb::BeginBattle() {
    if (!record_.is_fought)
        record_.battle_uid = engine::Concat("tower-", player_.id, '-', BattleHere()->room_id);
    return record_.battle_uid;
}

// Rewards name a hero by his colour, so one of that colour is drawn.
S2C_TowerReward Climb::ToReward(const Row& row) {
    if (row.size() < 3) return {};
    int32_t id = row[1];
    if (row[0] == hero && id < ClimbTeam::colours) {
        const int32_t drawn = luck_.DrawId(team_.FreeHeroes(id));
        if (drawn < 0) return {resource, gold, 20 * (id + 1)};
        id = drawn;
    }
    return {row[0], id, row[2]};
}

void Climb::OfferRewards(int32_t pool) {
    for (const TowerRewardsPoolVO* drawn : DrawRewards(pool, offered_rewards)) {
        S2C_TowerRewards& option = record_.rewards.rewards.emplace_back();
        for (const Row& row : drawn->rewards) option.rewards.push_back(ToReward(row));
    }
}

void Climb::ApplyChangeOfWeek() {
    constexpr int32_t pools_of_weeks = 200;
    const int32_t pool = pools_of_weeks + home_.ChangeOfWeek();
    for (const auto& [id, row] : table_.rewards_pool) {
        if (row.rewards_pool_id == pool) ApplyAll(row.rewards);
    }
}

const S2C_TowerBattleRewards& Climb::SettleBattle(const C2S_TowerBattleResult& result) {
    S2C_TowerBattleRewards& rewards = record_.rewards;
    if (std::exchange(record_.is_fought, true)) return rewards;
    const int32_t hp_before = climb_.hp;
    rewards = {.is_win = result.is_win && result.hp > 0, .archive_index = record_.place};
    if (rewards.is_win) {
        S2C_TowerCurrentEvent& event = climb_.current_event;
        const bool is_event = event.event_type > hard_battle;
        (is_event ? event.options_event.battle_event : event.battle_event).is_fighting_end = true;
        climb_.hp = std::clamp(result.hp, 1, hp_before);
        ++record_.battles_won;
        if (event.event_type == hard_battle) ++record_.hard_battles;
        if (event.event_type == normal_battle || event.event_type == hard_battle) ApplyChangeOfWeek();

        // The node's row contains the battles, the pool of rewards, the experience and the gold.
        int32_t pool = map_.Argument(1), gained = map_.Argument(2);
        if (is_event) {
            const int32_t battle = event.options_event.battle_event.battle_id;
            for (const auto& [id, option] : table_.event_info) {
                if (option.battle_id == battle) pool = option.rewards_pool_id;
            }
            gained = usual_exp;
        } else {
            climb_.gold += map_.Argument(3);
        }
        rewards.exp_reward = {resource, exp, gained};
        AddExp(gained);
        rewards.passed = !is_event && map_.IsLastNode();
        if (!rewards.passed) OfferRewards(pool);
        if (rewards.rewards.empty()) PassNode();
    }
    rewards.current_hp = climb_.hp;
    rewards.deduct_hp = rewards.is_win ? hp_before - climb_.hp : hp_before;
    rewards.current_level = climb_.level;
    rewards.current_exp = climb_.exp;
    rewards.buffs = climb_.buffs;
    rewards.battle_array = climb_.battle_array;
    rewards.equips = climb_.equips;
    rewards.choosed_heroes = climb_.choosed_heroes;
    rewards.owned_heroes = climb_.owned_heroes;
    rewards.collections = climb_.collections;
    rewards.gold = climb_.gold;
    rewards.soul = climb_.soul;
    if (!rewards.is_win || rewards.passed) home_.Settle(rewards.is_win);
    return rewards;
}

Played<S2C_TowerBattleRewards> Climb::TellRewards() {
    if (!record_.is_climbing || !record_.is_fought) return TowerRefusal::NothingThere;
    return record_.rewards;
}

Played<S2C_TowerResources> Climb::ChooseReward(const C2S_IntHolder& option) {
    if (!record_.is_climbing || !record_.is_fought) return TowerRefusal::NothingThere;
    // What an earlier battle has offered isn't there for the next event, too.
    if (BattleHere()) {
        const auto place = static_cast<size_t>(option.int_value);
        if (option.int_value < 0 || place >= record_.rewards.rewards.size())
            return TowerRefusal::NothingThere;
        for (const S2C_TowerReward& reward : record_.rewards.rewards[place].rewards)
            Apply({reward.resource_type, reward.resource_id, reward.num});
        PassNode();
    }
    return Resources();
}

}  // namespace game
