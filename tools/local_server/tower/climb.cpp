#include "tools/local_server/tower/climb.h"

#include <algorithm>
#include <cstddef>
#include <map>
#include <utility>

#include "base/utils.h"
#include "config/constants/system_config_id.h"
#include "config/records/heroes.h"
#include "config/records/shared.h"
#include "config/records/shop.h"
#include "config/records/system.h"
#include "engine/core/text.h"
#include "engine/math/random.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/server_tables.h"

namespace game {

namespace {

using Rewards = std::vector<std::vector<int32_t>>;

// Kinds of rewards, costs and goods, and the resources among them.
enum Kind { resource = 1, collection = 2, recruit = 3, equipment = 4, hero = 6 };
enum Resource { gold = 1, soul = 2, hp = 3, exp = 4 };
// What a node can be.
enum NodeType { simple_battle = 1, normal_battle = 2, hard_battle = 3, shop = 5, gamble = 6 };
// What a climb is judged by.
enum Project { floors = 1, battles = 2, hard_battles = 3, collections = 4, hp_left = 5 };

constexpr int32_t most_stars = 4;
constexpr int32_t colours = 4;
// With guests there are at least so many heroes of each colour to meet.
constexpr size_t least_heroes[colours] = {6, 6, 5, 3};
constexpr size_t offered_perks = 3, offered_rewards = 3;
constexpr int32_t usual_exp = 30;  // of a battle that an event leads to
constexpr int32_t score_of_a_coin = 5;

bool Has(const std::vector<int32_t>& list, int32_t id) {
    return std::find(list.begin(), list.end(), id) != list.end();
}
template <class Records>
const auto* At(const Records& lists, int32_t difficulty) {
    const auto place = static_cast<size_t>(difficulty - 1);
    return difficulty >= 1 && place < lists.size() ? &lists[place] : nullptr;
}

constexpr tolvi::Field fields[] = {
    {"home", offsetof(TowerRecord, home), tolvi::value_type<S2C_TowerChallengeInfo>},
    {"best", offsetof(TowerRecord, best), tolvi::value_type<std::vector<S2C_TowerRankPlayerInfo>>},
    {"is_climbing", offsetof(TowerRecord, is_climbing), tolvi::value_type<bool>},
    {"climb", offsetof(TowerRecord, climb), tolvi::value_type<S2C_TowerInfo>},
    {"node_chapter", offsetof(TowerRecord, node_chapter), tolvi::value_type<int32_t>},
    {"luck", offsetof(TowerRecord, luck), tolvi::value_type<int32_t>},
    {"rooms", offsetof(TowerRecord, rooms), tolvi::value_type<int32_t>},
    {"battles_won", offsetof(TowerRecord, battles_won), tolvi::value_type<int32_t>},
    {"floors", offsetof(TowerRecord, floors), tolvi::value_type<int32_t>},
    {"hard_battles", offsetof(TowerRecord, hard_battles), tolvi::value_type<int32_t>},
    {"battle_uid", offsetof(TowerRecord, battle_uid), tolvi::value_type<std::string>},
    {"is_fought", offsetof(TowerRecord, is_fought), tolvi::value_type<bool>},
    {"rewards", offsetof(TowerRecord, rewards), tolvi::value_type<S2C_TowerBattleRewards>},
    {"end", offsetof(TowerRecord, end), tolvi::value_type<S2C_TowerChallengeResult>},
};

}  // namespace

const tolvi::RecordType TowerRecord::Type = tolvi::MakeRecordType<TowerRecord>("TowerRecord", fields);

Climb::Climb(TowerRecord& record, Player& player, const ServerTables& tables)
    : record_(record),
      climb_(record.climb),
      player_(player),
      tables_(tables),
      table_(tables.Get<TowerConfigVO>()) {
    if (record_.luck == 0) record_.luck = player.id;
    // What is open from the start.
    for (const auto& [id, difficulty] : table_.difficulty_info) {
        if (difficulty.unlock_condition.empty() && !Has(record_.home.unlock_difficultys, id))
            record_.home.unlock_difficultys.push_back(id);
    }
}

// ---- drawing

int32_t Climb::DrawPlace(const std::vector<int32_t>& weights) {
    int32_t all = 0;
    for (const int32_t weight : weights) all += weight;
    if (all < 1) return -1;
    engine::SeededRandom random(static_cast<uint32_t>(record_.luck));
    int32_t drawn = random.Range(0, all);
    record_.luck = random.Range(1, 1'000'000'000);
    for (size_t i = 0; i < weights.size(); ++i) {
        drawn -= weights[i];
        if (drawn < 0) return static_cast<int32_t>(i);
    }
    return -1;
}

int32_t Climb::DrawId(const std::vector<int32_t>& ids, const std::vector<int32_t>& weights) {
    std::vector<int32_t> usual(ids.size(), 1);
    const int32_t place = DrawPlace(weights.size() == ids.size() ? weights : usual);
    return place < 0 ? -1 : ids[static_cast<size_t>(place)];
}

std::vector<const TowerRewardsPoolVO*> Climb::DrawRewards(int32_t pool, size_t count) {
    std::vector<const TowerRewardsPoolVO*> rows, drawn;
    std::vector<int32_t> weights;
    for (const auto& [id, row] : table_.rewards_pool) {
        if (row.rewards_pool_id != pool) continue;
        rows.push_back(&row);
        weights.push_back(row.ratio);
    }
    while (drawn.size() < count) {
        const int32_t place = DrawPlace(weights);
        if (place < 0) break;
        drawn.push_back(rows[static_cast<size_t>(place)]);
        weights[static_cast<size_t>(place)] = 0;
    }
    return drawn;
}

// ---- at home

Played<S2C_TowerChallengeInfo> Climb::TellHome() {
    constexpr int64_t week = 7LL * 24 * 3600 * 1000;
    const std::vector<int32_t>& buffs = table_.rotate_buff.Keys();
    record_.home.has_single_progress = record_.is_climbing;
    if (!buffs.empty()) {
        const auto weeks = static_cast<size_t>(tolvi::Utils::GetCurrentMillisecond() / week);
        record_.home.rotate_buff_id = buffs[weeks % buffs.size()];
    }
    return record_.home;
}

Played<S2C_TowerInfo> Climb::Begin(const C2S_IntHolder& wanted) {
    if (record_.is_climbing) return climb_;
    const TowerDifficultyInfoVO* difficulty = table_.difficulty_info.Find(wanted.int_value);
    if (!difficulty || !Has(record_.home.unlock_difficultys, wanted.int_value)) return TowerRefusal::NotOpen;

    record_.is_climbing = true;
    record_.battles_won = record_.floors = record_.hard_battles = 0;
    record_.battle_uid.clear();
    record_.node_chapter = 1;
    climb_ = {.chapter = 1, .level = 1, .difficulty = wanted.int_value};
    climb_.current_event.passed = true;
    for (const Row& row : table_.init_resources) Apply(row);
    for (const Row& row : difficulty->replace) {
        if (row.size() > 1) climb_.hero_substitution_times[row[0]] = row[1];
    }
    MeetHeroes();
    for (const Row& row : difficulty->initial_hero) {
        for (int32_t i = 0; row.size() > 1 && i < row[1]; ++i) {
            // His own ones first: a guest is weaker.
            std::vector<int32_t> free = FreeHeroes(row[0]), own;
            std::copy_if(free.begin(), free.end(), std::back_inserter(own),
                         [&](int32_t id) { return player_.heroes.gve_card_package.Has(id); });
            AddHero(DrawId(own.empty() ? free : own, {}));
        }
    }
    std::vector<int32_t> ids, weights;
    for (const TowerBuffConfigVO& perk : table_.buff_config) {
        ids.push_back(perk.id);
        weights.push_back(perk.weight);
    }
    while (climb_.start_buffs.size() < offered_perks) {
        const int32_t place = DrawPlace(weights);
        if (place < 0) break;
        climb_.start_buffs.push_back(ids[static_cast<size_t>(place)]);
        weights[static_cast<size_t>(place)] = 0;
    }
    tolvi::OrderedMap<int32_t, int32_t> revealed;
    Reveal(1, 1, revealed);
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

Played<S2C_IntArrHolder> Climb::TakeScoreReward(const C2S_IntHolder& wanted) {
    std::vector<int32_t>& taken = record_.home.received_score_rewards_ids;
    for (const TowerScoreRewardVO& reward : table_.score_reward) {
        if (reward.id != wanted.int_value || Has(taken, reward.id)) continue;
        if (record_.home.score < reward.type) return TowerRefusal::NotOpen;
        taken.push_back(reward.id);
        const Goods goods = GoodsOf(reward.resource, reward.item_rewards);
        messages = Players::Give(player_, goods.resources, goods.items);
    }
    return S2C_IntArrHolder{taken};
}

Played<S2C_BoughtGoodsResult> Climb::Exchange(const C2S_TowerBuyGoods& wanted) {
    const TowerExchangeShopVO* goods = table_.exchange_shop.Find(wanted.goods_id);
    if (!goods || wanted.num < 1) return TowerRefusal::NothingThere;
    int32_t& bought = record_.home.bought_goods_id_to_times[wanted.goods_id];
    if (goods->num != -1 && wanted.num > goods->num - bought) return TowerRefusal::NothingThere;
    const int64_t cost = int64_t{goods->cost} * wanted.num;
    if (cost > record_.home.coin) return TowerRefusal::TooDear;
    record_.home.coin -= static_cast<int32_t>(cost);
    bought += wanted.num;
    const Goods bought_goods = GoodsOf(goods->resource_rewards, goods->item_rewards, wanted.num);
    messages = Players::Give(player_, bought_goods.resources, bought_goods.items);
    return S2C_BoughtGoodsResult{record_.home.coin, record_.home.bought_goods_id_to_times};
}

// ---- heroes

int32_t Climb::ColourOf(int32_t hero) const {
    const HeroDataVO* row = tables_.Get<HeroConfigVO>().hero.Find(hero);
    return row ? row->colour : -1;
}

bool Climb::HasStyle(int32_t hero, int32_t style) const {
    const HeroDataVO* row = tables_.Get<HeroConfigVO>().hero.Find(hero);
    return row && (row->hero_style >> (style & 31) & 1) != 0;
}

std::vector<int32_t> Climb::FreeHeroes(int32_t colour) const {
    std::vector<int32_t> free;
    for (const int32_t id : climb_.owned_heroes.Keys()) {
        if (ColourOf(id) == colour && !climb_.choosed_heroes.Has(id)) free.push_back(id);
    }
    return free;
}

// Those who never climb.
bool Climb::StaysAway(int32_t hero) const {
    constexpr auto excluded = static_cast<int32_t>(SYSTEMCONFIG_ID::TOWER_EXCLUDE_HEROES);
    for (const SystemVO& setting : tables_.Get<SystemConfigVO>().system) {
        if (setting.index == excluded) return Has(setting.param, hero);
    }
    return false;
}

// The player's own heroes as they are now, and guests for this climb.
void Climb::MeetHeroes() {
    std::array<size_t, colours> met = {};
    for (const auto& [id, hero] : player_.heroes.gve_card_package) {
        if (StaysAway(id)) continue;
        climb_.owned_heroes[id] = {.id = id, .max_level = hero.level, .quality = hero.quality};
        const int32_t colour = ColourOf(id);
        if (colour >= 0 && colour < colours) ++met[static_cast<size_t>(colour)];
    }
    const auto& known = tables_.Get<ShopConfigVO>().hero_shop_list;
    for (size_t colour = 0; colour < std::min<size_t>(colours, known.size()); ++colour) {
        std::vector<int32_t> guests;
        for (const int32_t id : known[colour]) {
            if (!climb_.owned_heroes.Has(id) && !StaysAway(id)) guests.push_back(id);
        }
        for (; met[colour] < least_heroes[colour] && !guests.empty(); ++met[colour]) {
            const int32_t guest = DrawId(guests, {});
            std::erase(guests, guest);
            climb_.owned_heroes[guest] = {.id = guest};
        }
    }
}

void Climb::AddHero(int32_t hero) {
    if (hero < 0 || climb_.choosed_heroes.Has(hero)) return;
    climb_.choosed_heroes[hero] = {};
    climb_.battle_array.push_back(hero);
    SetStars();
}

// All heroes of a climb grow with its level.
void Climb::SetStars() {
    for (const int32_t id : climb_.choosed_heroes.Keys())
        climb_.choosed_heroes[id].star = std::min(climb_.level - 1, most_stars);
}

// ---- before the first floor

Played<S2C_IntArrHolder> Climb::ChoosePerk(const C2S_IntHolder& perk) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    if (!climb_.start_buffs.empty()) {
        if (!Has(climb_.start_buffs, perk.int_value)) return TowerRefusal::NothingThere;
        climb_.buffs = {perk.int_value};
        climb_.start_buffs.clear();
    }
    return S2C_IntArrHolder{climb_.buffs};
}

Played<S2C_TowerHeroSubstitution> Climb::Substitute(const C2S_TowerHeroSubstitution& heroes) {
    if (!record_.is_climbing || climb_.start_sign) return TowerRefusal::NoClimb;
    const int32_t from = heroes.hero_id, to = heroes.substitution_hero_id;
    if (climb_.choosed_heroes.Has(from)) {
        const int32_t colour = ColourOf(from);
        int32_t& left = climb_.hero_substitution_times[colour];
        if (!Has(FreeHeroes(colour), to) || left < 1) return TowerRefusal::NotOpen;
        --left;
        climb_.choosed_heroes.Remove(from);
        std::erase(climb_.battle_array, from);
        AddHero(to);
    }
    return S2C_TowerHeroSubstitution{climb_.hero_substitution_times, climb_.choosed_heroes,
                                     climb_.battle_array};
}

Played<S2C_TowerStrategyStart> Climb::Start() {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    if (!climb_.start_buffs.empty()) return TowerRefusal::NotOpen;
    climb_.start_sign = true;
    return S2C_TowerStrategyStart{climb_.gold, climb_.start_sign};
}

// ---- the map

const TowerNextStepPathVO* Climb::NodeAt(int32_t chapter, int32_t node) const {
    const auto* nodes = At(table_.next_step_path, climb_.difficulty);
    if (!nodes) return nullptr;
    for (const TowerNextStepPathVO& row : *nodes) {
        if (row.chapter == chapter && row.choose_id == node) return &row;
    }
    return nullptr;
}

bool Climb::HasFloor(int32_t chapter, int32_t floor) const {
    const auto* nodes = At(table_.next_step_path, climb_.difficulty);
    if (!nodes) return false;
    for (const TowerNextStepPathVO& row : *nodes) {
        if (row.chapter == chapter && row.level == floor) return true;
    }
    return false;
}

const TowerLevelTypeVO* Climb::TypeRow(int32_t chapter, int32_t node, int32_t type) const {
    const auto* rows = At(table_.level_type, climb_.difficulty);
    if (!rows) return nullptr;
    for (const TowerLevelTypeVO& row : *rows) {
        if (row.chapter == chapter && row.choose_id == node && row.level_type == type) return &row;
    }
    return nullptr;
}

int32_t Climb::NodeArgument(size_t place) const {
    const S2C_IntArrHolder* history = climb_.step_choose_history.Find(record_.node_chapter);
    if (!history || history->int_arr.empty()) return 0;
    const TowerLevelTypeVO* row =
        TypeRow(record_.node_chapter, history->int_arr.back(), climb_.current_event.event_type);
    return row && place < row->args.size() ? row->args[place] : 0;
}

// Draws what waits on a floor and on the one above it, and who guards the end of the chapter: enough to
// choose a way by.
void Climb::Reveal(int32_t chapter, int32_t floor, tolvi::OrderedMap<int32_t, int32_t>& revealed) {
    const auto* rows = At(table_.level_type, climb_.difficulty);
    const auto* nodes = At(table_.next_step_path, climb_.difficulty);
    if (!rows || !nodes) return;
    tolvi::OrderedMap<int32_t, int32_t>& known = climb_.all_step_events[chapter].chapter_all_step_events;
    for (const TowerNextStepPathVO& node : *nodes) {
        const bool is_near = node.level == floor || node.level == floor + 1;
        const bool is_last = !HasFloor(chapter, node.level + 1);
        if (node.chapter != chapter || !(is_near || is_last) || known.Has(node.choose_id)) continue;
        std::vector<int32_t> types, weights;
        for (const TowerLevelTypeVO& row : *rows) {
            if (row.chapter != chapter || row.choose_id != node.choose_id) continue;
            types.push_back(row.level_type);
            weights.push_back(row.type_weight);
        }
        const int32_t type = DrawId(types, weights);
        if (type < 0) continue;
        revealed[node.choose_id] = type;
        known[node.choose_id] = type;
    }
}

bool Climb::LeadsTo(int32_t node) const {
    const TowerNextStepPathVO* next = NodeAt(climb_.chapter, node);
    if (!next || next->level != climb_.chapter_level + 1) return false;
    if (climb_.chapter_level == 0) return true;
    const S2C_IntArrHolder* history = climb_.step_choose_history.Find(climb_.chapter);
    const TowerNextStepPathVO* here =
        history && !history->int_arr.empty() ? NodeAt(climb_.chapter, history->int_arr.back()) : nullptr;
    return here && Has(here->next_step_path, node);
}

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
    if (!climb_.current_event.passed || !climb_.recruit_label_to_times.Empty() || !LeadsTo(node))
        return TowerRefusal::NotOpen;

    const int32_t type = climb_.all_step_events[climb_.chapter].chapter_all_step_events[node];
    const TowerLevelTypeVO* row = TypeRow(climb_.chapter, node, type);
    if (!row) return TowerRefusal::NothingThere;
    climb_.step_choose_history[climb_.chapter].int_arr.push_back(node);
    record_.node_chapter = climb_.chapter;
    ++climb_.chapter_level;
    tolvi::OrderedMap<int32_t, int32_t> revealed;
    if (HasFloor(climb_.chapter, climb_.chapter_level + 1)) {
        Reveal(climb_.chapter, climb_.chapter_level + 1, revealed);
    } else if (HasFloor(climb_.chapter + 1, 1)) {
        ++climb_.chapter;
        climb_.chapter_level = 0;
        Reveal(climb_.chapter, 1, revealed);
    }
    OpenEvent(*row);
    S2C_TowerChoosePathResult result = WhereItStands();
    result.next_step_events = revealed;
    return result;
}

// ---- events

S2C_TowerBattleEvent Climb::OfferBattle(int32_t battle_level) {
    record_.is_fought = false;
    record_.battle_uid.clear();
    return {.battle_id = battle_level, .room_id = ++record_.rooms, .random_seed = record_.luck};
}

void Climb::OpenEvent(const TowerLevelTypeVO& node) {
    const int32_t pool = node.args.empty() ? 0 : node.args[0];
    S2C_TowerCurrentEvent& event = climb_.current_event;
    event = {.event_type = node.level_type};
    if (node.level_type <= hard_battle) {
        const TowerBattlePoolVO* battles = table_.battle_pool.Find(pool);
        event.battle_event = OfferBattle(battles ? DrawId(battles->battle_id, battles->weight) : -1);
    } else if (node.level_type == shop) {
        const TowerLevelShop* size = table_.level_shop.Find(climb_.chapter);
        std::vector<int32_t> weights;
        for (const auto& [id, goods] : table_.shop_config) weights.push_back(goods.weight);
        for (int32_t i = 0; size && i < size->number; ++i) {
            const int32_t place = DrawPlace(weights);
            if (place < 0) break;
            event.shop_event.goods_ids.push_back(table_.shop_config.Keys()[static_cast<size_t>(place)]);
            weights[static_cast<size_t>(place)] = 0;
        }
    } else if (node.level_type == gamble) {
        event.gamble_event.gamble_id = pool;
    } else {
        const TowerEventPoolVO* events = table_.event_pool.Find(pool);
        const int32_t drawn = events ? DrawId(events->event_id, events->weight) : -1;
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
        // Nobody can pay with his life.
        return !held || *held - (cost[1] == hp ? 1 : 0) >= cost[2];
    });
}

void Climb::AddExp(int32_t more) {
    climb_.exp += more;
    for (const TowerBattleExp& level : table_.battle_exp) {
        if (level.battle_exp <= climb_.exp) climb_.level = std::max(climb_.level, level.battle_level);
    }
    SetStars();
}

void Climb::Apply(const Row& row) {
    if (row.size() < 3) return;
    const int32_t id = row[1], amount = row[2];
    switch (row[0]) {
        case resource:
            if (id == exp) AddExp(amount);
            if (int32_t* held = Resource(id)) *held = std::max(*held + amount, id == hp ? 1 : 0);
            break;
        case collection: {
            const bool is_there =
                std::any_of(climb_.collections.begin(), climb_.collections.end(),
                            [&](const S2C_TowerCollectionInfo& held) { return held.collection_id == id; });
            if (!is_there) climb_.collections.push_back({.collection_id = id});
            break;
        }
        case recruit:
            climb_.recruit_label_to_times[id] += amount;
            break;
        case equipment:
            climb_.equips[id] += amount;
            break;
        case hero:
            if (!climb_.choosed_heroes.Has(id)) {
                if (!climb_.owned_heroes.Has(id)) climb_.owned_heroes[id] = {.id = id};
                AddHero(id);
            } else if (const TowerHeroConvertVO* gold_for_it = table_.hero_convert.Find(ColourOf(id))) {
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
        for (Row cost : option->costs) {
            if (cost.size() > 2) cost[2] = -cost[2];
            Apply(cost);
        }
        if (option->battle_id > 0) {
            event.battle_event = OfferBattle(option->battle_id);
        } else {
            for (const TowerRewardsPoolVO* drawn : DrawRewards(option->rewards_pool_id, 1))
                ApplyAll(drawn->rewards);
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
    if (DrawPlace({rate, 100 - rate}) == 0) {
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
        int32_t discount = 0;
        for (const S2C_TowerCollectionInfo& held : climb_.collections) {
            const auto* row = table_.collections.Find(static_cast<size_t>(held.collection_id - 1));
            if (row && row->addition_type == shop_discount && !row->args.empty()) discount += row->args[0];
        }
        const int32_t price = goods->price[2] - goods->price[2] * discount / 100;
        if (!CanPay({{resource, goods->price[1], price}})) return TowerRefusal::TooDear;
        Apply({resource, goods->price[1], -price});
        event.bought_ids.push_back(wanted.int_value);
        ApplyAll(goods->goods);
    }
    return Resources();
}

// A shop or a game; whoever goes recruits nobody any more.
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
    if (!left || !climb_.owned_heroes.Has(wanted.hero_id) || !HasStyle(wanted.hero_id, wanted.tag))
        return TowerRefusal::NothingThere;
    const TowerRecruitCostVO* row = table_.recruit_cost.Find(ColourOf(wanted.hero_id));
    const int32_t price = row && row->cost.size() > 1 ? row->cost[1] : 0;
    if (price > climb_.gold) return TowerRefusal::TooDear;
    climb_.gold -= price;
    AddHero(wanted.hero_id);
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

Played<S2C_IntArrHolder> Climb::SetLineUp(const C2S_TowerBattleArraySetting& wanted) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    std::vector<int32_t> line_up;
    for (const int32_t hero : wanted.battle_array) {
        const bool is_new = std::find(line_up.begin(), line_up.end(), hero) == line_up.end();
        if (is_new && climb_.choosed_heroes.Has(hero)) line_up.push_back(hero);
    }
    if (line_up.empty()) return TowerRefusal::NothingThere;
    climb_.battle_array = line_up;
    return S2C_IntArrHolder{line_up};
}

S2C_TowerEnterBattleNode Climb::EnterBattle() const {
    const S2C_TowerBattleEvent& battle = *BattleHere();
    S2C_TowerEnterBattleNode node{.random_seed = battle.random_seed,
                                  .session_id = player_.id,
                                  .hp = climb_.hp,
                                  .buffs = climb_.buffs,
                                  .tower_level = climb_.level,
                                  .battle_id = battle.battle_id,
                                  .season_heroes = climb_.battle_array};
    for (const S2C_TowerCollectionInfo& held : climb_.collections) node.collections[held.collection_id] = 1;
    int32_t seat = 0;
    for (const int32_t id : climb_.battle_array) {
        const S2C_TowerOwnedHeroInfo* known = climb_.owned_heroes.Find(id);
        const S2C_TowerHeroInfo* fighter = climb_.choosed_heroes.Find(id);
        if (!known || !fighter) continue;
        node.battle_array[seat++] = {.id = id,
                                     .max_level = known->max_level,
                                     .quality = known->quality,
                                     .star = fighter->star,
                                     .wearing_equips = fighter->wearing_equips};
    }
    return node;
}

std::string Climb::BeginBattle() {
    if (!record_.is_fought)
        record_.battle_uid = engine::Concat("tower-", player_.id, '-', BattleHere()->room_id);
    return record_.battle_uid;
}

bool Climb::IsLastNode() const {
    return record_.node_chapter == climb_.chapter && !HasFloor(climb_.chapter, climb_.chapter_level + 1);
}

// A hero is named by his colour: who comes is drawn.
S2C_TowerReward Climb::ToReward(const Row& row) {
    if (row.size() < 3) return {};
    int32_t id = row[1];
    if (row[0] == hero && id < colours) {
        const int32_t drawn = DrawId(FreeHeroes(id), {});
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

const S2C_TowerBattleRewards& Climb::SettleBattle(const C2S_TowerBattleResult& result) {
    S2C_TowerBattleRewards& rewards = record_.rewards;
    if (std::exchange(record_.is_fought, true)) return rewards;
    const int32_t hp_before = climb_.hp;
    rewards = {.is_win = result.is_win && result.hp > 0, .archive_index = -1};
    if (rewards.is_win) {
        S2C_TowerCurrentEvent& event = climb_.current_event;
        const bool is_event = event.event_type > hard_battle;
        (is_event ? event.options_event.battle_event : event.battle_event).is_fighting_end = true;
        climb_.hp = std::clamp(result.hp, 1, hp_before);
        ++record_.battles_won;
        if (event.event_type == hard_battle) ++record_.hard_battles;

        // What the node's row says: the battles, the rewards, experience, gold.
        int32_t pool = NodeArgument(1), gained = NodeArgument(2);
        if (is_event) {
            const int32_t battle = event.options_event.battle_event.battle_id;
            for (const auto& [id, option] : table_.event_info) {
                if (option.battle_id == battle) pool = option.rewards_pool_id;
            }
            gained = usual_exp;
        } else {
            climb_.gold += NodeArgument(3);
        }
        rewards.exp_reward = {resource, exp, gained};
        AddExp(gained);
        rewards.passed = !is_event && IsLastNode();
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
    if (!rewards.is_win || rewards.passed) End(rewards.is_win);
    return rewards;
}

Played<S2C_TowerBattleRewards> Climb::TellRewards() {
    if (!record_.is_climbing || !record_.is_fought) return TowerRefusal::NothingThere;
    return record_.rewards;
}

Played<S2C_TowerResources> Climb::ChooseReward(const C2S_IntHolder& option) {
    if (!record_.is_climbing || !record_.is_fought) return TowerRefusal::NothingThere;
    if (!climb_.current_event.passed) {
        const auto place = static_cast<size_t>(option.int_value);
        if (option.int_value < 0 || place >= record_.rewards.rewards.size())
            return TowerRefusal::NothingThere;
        for (const S2C_TowerReward& reward : record_.rewards.rewards[place].rewards)
            Apply({reward.resource_type, reward.resource_id, reward.num});
        PassNode();
    }
    return Resources();
}

void Climb::End(bool is_won) {
    const auto count = [](size_t size) { return static_cast<int32_t>(size); };
    const std::pair<int32_t, int32_t> achieved[] = {
        {floors, record_.floors}, {battles, record_.battles_won},
        {hard_battles, record_.hard_battles},        {collections, count(climb_.collections.size())},
        {hp_left, is_won ? climb_.hp : 0},
    };
    const TowerDifficultyInfoVO* difficulty = table_.difficulty_info.Find(climb_.difficulty);
    S2C_TowerChallengeResult& end = record_.end;
    end = {.difficulty = climb_.difficulty};
    for (const auto& [project, times] : achieved) {
        const TowerScoreInfoVO* worth = table_.score_info.Find(project);
        if (!worth || times < 1) continue;
        end.achivements[project] = times;
        end.score_addition += worth->point * times;
    }
    if (difficulty) end.score_addition = end.score_addition * difficulty->score_coefficient / 100;
    end.coin_addition = end.score_addition / score_of_a_coin;

    S2C_TowerChallengeInfo& home = record_.home;
    home.score += end.score_addition;
    home.coin += end.coin_addition;
    for (const auto& [id, next] : table_.difficulty_info) {
        const std::vector<int32_t> by_winning = {1, climb_.difficulty};
        if (is_won && next.unlock_condition == by_winning && !Has(home.unlock_difficultys, id))
            home.unlock_difficultys.push_back(id);
    }
    record_.is_climbing = home.has_single_progress = false;
    end.challenge_info = home;

    auto best = std::find_if(record_.best.begin(), record_.best.end(),
                             [&](const auto& climb) { return climb.difficulty == climb_.difficulty; });
    if (best == record_.best.end())
        best = record_.best.insert(best, S2C_TowerRankPlayerInfo{.difficulty = climb_.difficulty});
    if (end.score_addition < best->score) return;
    best->chapter = climb_.chapter;
    best->score = end.score_addition;
    best->result_time = tolvi::Utils::GetCurrentMillisecond();
    best->is_win = is_won;
}

// ---- equipment

Played<S2C_TowerEquipsSync> Climb::Wear(const C2S_TowerWear& piece) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerHeroInfo* wearer = climb_.choosed_heroes.Find(piece.hero_id);
    const HeroDataVO* hero = tables_.Get<HeroConfigVO>().hero.Find(piece.hero_id);
    int32_t* held = climb_.equips.Find(piece.equip_id);
    if (!wearer || !hero || piece.position < 0 || piece.position >= hero->equip_max || !held || *held < 1)
        return TowerRefusal::NothingThere;
    if (--*held < 1) climb_.equips.Remove(piece.equip_id);
    if (const int32_t* worn = wearer->wearing_equips.Find(piece.position)) ++climb_.equips[int32_t{*worn}];
    wearer->wearing_equips[piece.position] = piece.equip_id;
    return Equipment();
}

Played<S2C_TowerEquipsSync> Climb::TakeOff(const C2S_TowerUnwear& piece) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerHeroInfo* wearer = climb_.choosed_heroes.Find(piece.hero_id);
    if (!wearer) return TowerRefusal::NothingThere;
    if (const int32_t* worn = wearer->wearing_equips.Find(piece.position)) {
        ++climb_.equips[int32_t{*worn}];
        wearer->wearing_equips.Remove(piece.position);
    }
    return Equipment();
}

Played<S2C_TowerEquipsSync> Climb::MovePiece(const C2S_TowerTransformEquip& piece) {
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    S2C_TowerHeroInfo* from = climb_.choosed_heroes.Find(piece.from_hero);
    S2C_TowerHeroInfo* to = climb_.choosed_heroes.Find(piece.to_hero);
    const HeroDataVO* hero = tables_.Get<HeroConfigVO>().hero.Find(piece.to_hero);
    if (!from || !to || !hero || piece.to_position < 0 || piece.to_position >= hero->equip_max)
        return TowerRefusal::NothingThere;
    const int32_t* moved = from->wearing_equips.Find(piece.from_position);
    if (!moved) return Equipment();
    const int32_t id = *moved;
    from->wearing_equips.Remove(piece.from_position);
    if (const int32_t* other = to->wearing_equips.Find(piece.to_position))
        from->wearing_equips[piece.from_position] = int32_t{*other};
    to->wearing_equips[piece.to_position] = id;
    return Equipment();
}

// Three of one level become one of the next, of the first one's kind. What doesn't make three stays.
Played<S2C_TowerEquipsSync> Climb::Synthesise(const C2S_TowerEquipSynthesis& pieces) {
    constexpr size_t needed = 3;
    if (!record_.is_climbing) return TowerRefusal::NoClimb;
    // Each piece can be named once: it's gone when it's taken.
    auto equips = climb_.equips;
    auto heroes = climb_.choosed_heroes;
    std::map<int32_t, std::vector<int32_t>> by_level;
    const auto& table = tables_.Get<ShopConfigVO>().equipment_config;
    const auto take = [&](int32_t id) {
        if (const auto* row = table.Find(id)) by_level[row->lv].push_back(id);
    };
    for (const int32_t id : pieces.equip_ids) {
        int32_t* held = equips.Find(id);
        if (!held || *held < 1) return TowerRefusal::NothingThere;
        if (--*held < 1) equips.Remove(id);
        take(id);
    }
    for (const C2S_TowerWear& worn : pieces.tower_wears) {
        S2C_TowerHeroInfo* wearer = heroes.Find(worn.hero_id);
        const int32_t* id = wearer ? wearer->wearing_equips.Find(worn.position) : nullptr;
        if (!id || *id != worn.equip_id) return TowerRefusal::NothingThere;
        wearer->wearing_equips.Remove(worn.position);
        take(worn.equip_id);
    }
    for (const auto& [level, ids] : by_level) {
        size_t at = 0;
        for (; at + needed <= ids.size() && table.Has(ids[at] + 1); at += needed) ++equips[ids[at] + 1];
        for (; at < ids.size(); ++at) ++equips[int32_t{ids[at]}];
    }
    climb_.equips = std::move(equips);
    climb_.choosed_heroes = std::move(heroes);
    return Equipment();
}

}  // namespace game
