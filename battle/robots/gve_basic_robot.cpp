/*
 * Plays for one player by a fixed plan, and acts only by sending commands. Update gives each check
 * its own frame within every 30, with a fresh View of the player, his heroes and the wave. Most
 * checks also keep a time of their own in next_. Some work in a chain: CheckEquipBackpack fills
 * equips_, CheckLoadEquip empties it, and that lets CheckEquipSynthesis merge; CheckShareHero sets
 * share_wait_, which holds back the next draw of the shop until CheckRefreshHeroShop clears it.
 */
#include "battle/robots/gve_basic_robot.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/challenges_commands.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/commands/equipment/equipment_purchase_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/perks_commands.h"
#include "battle/commands/sharing_commands.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/robot_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

using engine::Shared;
using tolvi::FakeRandom;

namespace {

constexpr int32_t second = 30;  // frames

int32_t Setting(SYSTEMCONFIG_ID id) {
    return FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(id), &SystemVO::intvalue);
}

bool HasAllStars(const Shared<BasicHero>& hero) {
    return hero->star >= BATTLE_DEFINE::HERO_MAX_STAR;
}

// Items of a kind are one after the other, by level.
int32_t KindOf(int32_t equipment_config_id) {
    // The division drops the level: 1203 and 1207 are both of kind 1200.
    constexpr int32_t levels = 100;
    return equipment_config_id / levels * levels;
}

}  // namespace

// What a single check looks at. It refers to the player and the plan without owning them, so it
// must not be kept for a later tick. The wave is initialized from me, which therefore has to be
// declared before it.
struct GveBasicRobot::View {
    View(const PlayerInGameVO& player, const GveBotConfigVO& the_plan)
        : me(player), plan(the_plan), heroes(HeroesOnField(player)) {}

    const GveBotHeroConfigVO* Planned(int32_t hero_config_id) const {
        return LastWhere(plan.gve_bot_hero_config,
                         [&](const GveBotHeroConfigVO& row) { return row.hero_config_id == hero_config_id; });
    }
    bool HasFullPopulationLevel() const {
        return BattleConfigManager::Instance().PoplationIsHighestLevel(me.population_level());
    }
    // Calls it with all others, until it answers true.
    template <class Call>
    void ForEachMate(const Call& call) const {
        for (const int32_t session_id :
             PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
            // Ids without a player are passed over, and so is the robot's own.
            const PlayerInGameVO* mate = PlayerInGameManager::GetPlayer(session_id);
            if (mate && session_id != me.session_id && call(*mate)) return;
        }
    }

    const PlayerInGameVO& me;
    const GveBotConfigVO& plan;
    const FieldHeroes heroes;
    const int32_t wave = BaseGameDataInBattleManager::Of(me.game_mode)->current_wave();
};

GveBasicRobot::GveBasicRobot(const PlayerInGameVO& player, const GveBotConfigVO& plan, int32_t first_pad)
    : Robot(player.session_id),
      plan_(plan),
      first_pad_(first_pad),
      special_hero_(plan.special_hero_config_id) {
    constexpr int32_t first_perk = 10 * second;
    next_[draw_heroes] = plan.refresh_shop_time;
    next_[raise_population] = plan.pop_level_up_time;
    next_[sort_equipment] = plan.load_equip_time;
    next_[choose_perk] = first_perk;
    next_[buy_shared_hero] = plan.buy_share_hero_time;
    next_[wish_heroes] = plan.set_need_hero_time;
    next_[raise_soul_shop] = plan.soul_level_up_time;
    next_[challenge_gold] = ItemAt(plan.gold_chanllenge, 0);
    next_[challenge_soul] = ItemAt(plan.soul_chanllenge, 0);
    next_[challenge_equipment] = ItemAt(plan.equip_chanllenge, 0);
    next_[buy_soul_buff] = plan.buy_soul_buff_time;
    next_[buy_box] = ItemAt(plan.equip_box, 0);
    next_[buy_gold_tower] = ItemAt(plan.gold_tower, 0);
    // Up to here the entries are delays. This makes frames of them: a delay of 300 for a robot
    // that is created in frame 1000 comes due in frame 1300.
    for (int32_t& frame : next_) frame += Now();
}

void GveBasicRobot::Update() {
    static constexpr void (GveBasicRobot::*round[])(const View&) = {
        &GveBasicRobot::CheckPopLevelUp,     &GveBasicRobot::CheckRefreshHeroShop,
        &GveBasicRobot::CheckEquipBackpack,  &GveBasicRobot::CheckHykes,
        &GveBasicRobot::CheckBuyShareHero,   &GveBasicRobot::CheckNeedHero,
        &GveBasicRobot::CheckSoulLevelUp,    &GveBasicRobot::CheckChanllenge,
        &GveBasicRobot::CheckSoulBuff,       &GveBasicRobot::CheckBuyEquipBox,
        &GveBasicRobot::CheckBuyGoldTower,   &GveBasicRobot::CheckBuyHero,
        &GveBasicRobot::CheckBackpackHero,   &GveBasicRobot::CheckLoadEquip,
        &GveBasicRobot::CheckEquipSynthesis, &GveBasicRobot::CheckShareHero,
        &GveBasicRobot::CheckShareEquip};
    // Frame 65 gives turn 5, which is CheckNeedHero; turns 17 to 29 are idle. A check has one turn
    // in 30 frames, so an interval of 40 is in effect one of 60. The order of the table decides
    // who goes first within a round.
    const auto turn = static_cast<size_t>(Now() % second);
    if (turn >= std::size(round)) return;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (player) (this->*round[turn])(View(*player, plan_));
}

// A true answer also starts the next interval, so the caller uses up its turn even if it then
// finds that it can't act. The interval counts from now, not from when it was due, so a late turn
// isn't caught up. Conditions that are tested before this call leave the time alone, those after
// it don't.
bool GveBasicRobot::IsTimeFor(Habit habit, int32_t interval) {
    if (next_[habit] == never || Now() < next_[habit]) return false;
    next_[habit] = Now() + interval;
    return true;
}

void GveBasicRobot::CheckPopLevelUp(const View& view) {
    if (!IsTimeFor(raise_population, plan_.pop_level_up_time)) return;
    // With too few heroes on the field nothing is sent, and the next try comes a whole interval
    // later.
    if (view.me.heroInBattleSMID.Count() >= plan_.init_hero_num) Send(command::population_level_up);
}

// Once all heroes of the plan have all stars, there is nobody left to look for.
void GveBasicRobot::CheckRefreshHeroShop(const View& view) {
    if (next_[draw_heroes] == never) return;
    const bool has_all =
        view.me.heroInBattleSMID.Count() == static_cast<int32_t>(plan_.gve_bot_hero_config.Count());
    // The count has to match the plan exactly. Setting never here is final, and it stops
    // CheckBuyHero as well, which looks at the same entry.
    if (has_all && std::all_of(view.heroes.begin(), view.heroes.end(), HasAllStars)) {
        next_[draw_heroes] = never;
        return;
    }
    // A shared card puts the draw off: due in frame 900 with a wait of 400, it comes in frame
    // 1300. Clearing the wait afterwards allows CheckShareHero to share again.
    if (Now() < next_[draw_heroes] + share_wait_) return;
    share_wait_ = 0;
    next_[draw_heroes] = Now() + plan_.refresh_shop_time;
    const auto bench = view.me.hero_backpack.GetReadOnlyArray();
    const bool is_empty =
        std::all_of(bench.begin(), bench.end(), [](int32_t card) { return card == nothing; });
    // A single card on the bench is enough to skip this draw, and the time for it has been used up
    // by then.
    if (is_empty) Send(command::refresh_hero_shop, false, false);
}

void GveBasicRobot::CheckEquipBackpack(const View& view) {
    if (!IsTimeFor(sort_equipment, plan_.load_equip_time)) return;
    for (const Equipment& item : view.me.equipment_backpack.GetReadOnlyArray()) {
        // Only config ids are noted, to be handled one per turn by CheckLoadEquip. What is left
        // from the last time stays in the list.
        equips_.push_back(item->equipment_config_id);
    }
}

void GveBasicRobot::CheckHykes(const View&) {
    if (!IsTimeFor(choose_perk, 10 * second)) return;
    for (const int32_t perk : HykesInGameManager::Instance().GetCurrentSelectingHykes(session_id_)) {
        // The order of the offers decides, not that of the plan, and one perk is chosen per turn.
        if (Has(plan_.hykes, perk)) return Send(command::hykes_select, perk);
    }
}

void GveBasicRobot::CheckBuyShareHero(const View& view) {
    if (!IsTimeFor(buy_shared_hero, plan_.buy_share_hero_time)) return;
    view.ForEachMate([&](const PlayerInGameVO& mate) {
        const auto shop = mate.hero_shop.GetReadOnlyArray();
        const int32_t place = mate.shop_share_index;
        // An index outside the shop means that this mate has nothing on offer, and the search goes
        // on with the next one.
        if (place < 0 || place >= shop.Count()) return false;
        const int32_t skin_id = shop[place].hero_skin_id;
        const HeroDataVO* offer = HeroConfigManager::Instance().GetHeroData(skin_id);
        if (!offer || !view.Planned(offer->hero_config_id)) return false;
        bool has_one = false, can_merge = false;
        for (const Shared<BasicHero>& hero : view.heroes) {
            if (hero->heroConfigData->hero_config_id != offer->hero_config_id) continue;
            has_one = true;
            can_merge |= !HasAllStars(hero);
        }
        // A hero of the plan is bought when none stands on the field, or when at least one of his
        // kind still lacks stars. With one full and one not, the offer is taken.
        if (has_one && !can_merge) return false;
        Send(command::buy_share_shop_hero, mate.session_id, place, skin_id);
        // Ends the search, so at most one shared hero is bought per turn.
        return true;
    });
}

// Once.
void GveBasicRobot::CheckNeedHero(const View&) {
    // The interval of 0 doesn't matter, as the entry is set to never right after.
    if (!IsTimeFor(wish_heroes, 0)) return;
    next_[wish_heroes] = never;
    for (const int32_t hero : plan_.need_heros) Send(command::update_need_hero, hero);
}

void GveBasicRobot::CheckSoulLevelUp(const View& view) {
    if (!IsTimeFor(raise_soul_shop, plan_.soul_level_up_time)) return;
    if (view.me.gold() >= plan_.soul_level_up_need_gold) Send(command::soul_shop_level_up);
}

void GveBasicRobot::CheckChanllenge(const View& view) {
    constexpr int32_t gold = 0, soul = 2, equipment = 3;  // types
    // The plan's list holds an interval, the wave after which to begin and the last wave: with
    // {900, 5, 20} challenges are sent in waves 6 to 20, at least 900 frames apart. The interval
    // runs on in other waves too.
    const auto check = [&](Habit habit, const std::vector<int32_t>& waves, int32_t type) {
        if (!IsTimeFor(habit, ItemAt(waves, 0))) return;
        if (ItemAt(waves, 1) < view.wave && view.wave <= ItemAt(waves, 2)) Send(command::challenge, type);
    };
    check(challenge_gold, plan_.gold_chanllenge, gold);
    check(challenge_soul, plan_.soul_chanllenge, soul);
    check(challenge_equipment, plan_.equip_chanllenge, equipment);
}

void GveBasicRobot::CheckSoulBuff(const View& view) {
    // The time is asked first, so a turn below the full population level is used up as well.
    if (!IsTimeFor(buy_soul_buff, plan_.buy_soul_buff_time) || !view.HasFullPopulationLevel()) return;
    const auto offers = view.me.soul_buff_shop.GetReadOnlyArray();
    for (int32_t place = 0; place < offers.Count(); ++place) {
        if (Has(plan_.soul_buff, offers[place])) Send(command::buy_soul_buff, place);
    }
}

// The plan's list holds the interval, the least gold, how many boxes and which one. {600, 200, 3,
// 1} sends three commands for box 1 once there is gold of 200; the gold is looked at once, before
// the first of them.
void GveBasicRobot::CheckBuyEquipBox(const View& view) {
    if (!IsTimeFor(buy_box, ItemAt(plan_.equip_box, 0)) || view.me.gold() < ItemAt(plan_.equip_box, 1))
        return;
    for (int32_t count = ItemAt(plan_.equip_box, 2); count > 0; --count) {
        Send(command::buy_box, ItemAt(plan_.equip_box, 3));
    }
}

void GveBasicRobot::CheckBuyGoldTower(const View& view) {
    constexpr int32_t best_tower = 3;
    if (!IsTimeFor(buy_gold_tower, ItemAt(plan_.gold_tower, 0))) return;
    // Without a tower only: once the player has one of any level, no more commands follow.
    if (view.me.gold_tower_level == nothing && view.me.gold() >= ItemAt(plan_.gold_tower, 1)) {
        Send(command::buy_gold_tower, best_tower);
    }
}

// A hero that it has already only merges, so it comes once the first ones stand.
void GveBasicRobot::CheckBuyHero(const View& view) {
    if (next_[draw_heroes] == never) return;
    const bool waits = special_hero_ != nothing;
    const bool has_special =
        waits && std::any_of(view.heroes.begin(), view.heroes.end(), [&](const auto& hero) {
            const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero->skin_id);
            // The special hero counts as present when a hero on the field wears a skin whose
            // change_heros begins with the special hero and then that same skin.
            return skin && skin->change_heros.size() >= 2 && skin->change_heros[0] == special_hero_ &&
                   skin->change_heros[1] == hero->skin_id;
        });
    if (has_special) {
        // From the next turn on the ordinary rules for buying hold, and the search for him doesn't
        // start again.
        special_hero_ = nothing;
        return;
    }
    const bool merges = view.me.heroInBattleSMID.Count() >= plan_.init_hero_num;
    const auto wants = [&](int32_t skin_id) {
        // While the special hero is awaited, every other offer is refused.
        if (waits) return skin_id == special_hero_ && view.Planned(skin_id);
        if (!view.Planned(HeroUtils::GetHeroOriginalId(skin_id))) return false;
        bool has_one = false, can_merge = false;
        for (const Shared<BasicHero>& hero : view.heroes) {
            if (hero->skin_id != skin_id) continue;
            has_one = true;
            can_merge |= !HasAllStars(hero);
        }
        // A skin that isn't on the field yet is always welcome. A second one of it has to wait
        // until init_hero_num heroes stand, and needs one with stars to gain.
        return !has_one || (merges && can_merge);
    };
    for (const HeroShopVO& offer : view.me.hero_shop.GetReadOnlyArray()) {
        // The first empty offer ends the search, so cards behind it are not looked at.
        if (offer.IsEmpty()) return;
        if (wants(offer.hero_skin_id)) return Send(command::buy_hero_shop, offer.hero_skin_id);
    }
}

// Sends at most one command per turn, for the first slot where something can be done. A card
// outside the plan is sold, one that fits a hero on the field merges with him or is sold if he has
// all stars, and another one goes to the field.
void GveBasicRobot::CheckBackpackHero(const View& view) {
    const auto bench = view.me.hero_backpack.GetReadOnlyArray();
    for (int32_t slot = 0; slot < bench.Count(); ++slot) {
        const int32_t card = bench[slot];
        if (card == nothing) continue;
        const GveBotHeroConfigVO* planned = view.Planned(card);
        if (!planned) return Send(command::sell_hero_from_backpack, slot);
        const auto alike = std::find_if(view.heroes.begin(), view.heroes.end(), [&](const auto& hero) {
            return HeroUtils::HeroCanLevelUp(hero->heroConfigData->index, card);
        });
        if (alike != view.heroes.end()) {
            if (HasAllStars(*alike)) return Send(command::sell_hero_from_backpack, slot);
            // The command names the hero by his place among those on the field, so this index
            // depends on the order that HeroesOnField gives.
            const auto place = static_cast<int32_t>(alike - view.heroes.begin());
            return Send(command::hero_in_battle_field_and_backpack_levelup, slot, place);
        }
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(card);
        // Too little room for this hero doesn't end the turn: a later slot may hold one who needs
        // less, or one to merge.
        if (!hero || view.me.population < hero->population) continue;
        return Send(command::shangzhen_from_backpack, slot, PadFor(view, *planned));
    }
}

// Where the plan wants him. In a raid, and where all share one field, he doesn't wait until somebody else
// leaves his pad, but takes the next free one.
int32_t GveBasicRobot::PadFor(const View& view, const GveBotHeroConfigVO& planned) const {
    const int32_t wanted = first_pad_ + planned.ditai_index;
    const bool takes_next =
        view.me.game_mode == GameMode::raid || BattleConfigManager::Instance().GetBattleSubSceneCount() <= 1;
    // Zero pads skip the loop, and with it the division by their number.
    const int32_t pads = takes_next ? DitaiManager::Instance().GetDitaiLength() : 0;
    for (int32_t step = 0; step < pads; ++step) {
        // Goes round past the end: with 10 pads and 8 wanted it tries 8, 9, 0 and so on. If none
        // is free, the wanted one is returned all the same.
        const int32_t pad = (wanted + step) % pads;
        if (PlayerInGameManager::Instance()->ThisDitaiCanPut(pad)) return pad;
    }
    return wanted;
}

void GveBasicRobot::CheckLoadEquip(const View& view) {
    if (equips_.empty()) return;
    const int32_t config_id = equips_.back(), kind = KindOf(config_id);
    equips_.pop_back();
    // Set with the last noted item, whether or not a hero takes it, so that merging comes after
    // all have been offered around.
    merges_equips_ |= equips_.empty();
    const auto& wanted = RobotConfigManager::Instance().GetGveBotEquipConfigVO();
    for (const Shared<BasicHero>& hero : view.heroes) {
        bool has_kind = false;
        for (const Equipment& worn : hero->equipment_backpack.GetReadOnlyArray()) {
            if (KindOf(worn->equipment_config_id) != kind) continue;
            has_kind = true;
            // Within a kind the higher id is the higher level: 1203 replaces 1201, but not 1203 or
            // 1205. The smid tells which worn item has to go.
            if (worn->equipment_config_id >= config_id) continue;
            return Send(command::equipment_load_by_equip_config_id, hero->SMID(), config_id, worn->smid);
        }
        // A hero who already wears this kind at the same level or above gets no second one.
        if (has_kind) continue;
        const GveBotEquipVO* row = wanted.Find(HeroUtils::GetHeroOriginalId(hero->skin_id));
        if (row && Has(row->equips, kind)) {
            return Send(command::equipment_load_by_equip_config_id, hero->SMID(), config_id, nothing);
        }
    }
}

void GveBasicRobot::CheckEquipSynthesis(const View& view) {
    const auto items = view.me.equipment_backpack.GetReadOnlyArray();
    // With too few items the flag stays set, so this is tried again each round until there are
    // enough.
    if (!merges_equips_ || items.Count() < plan_.equip_synthesis_num) return;
    merges_equips_ = false;
    std::vector<int32_t> smids;
    for (const Equipment& item : items) {
        if (ShopConfigManager::Instance().TryGetEquipmentVOByID(item->equipment_config_id)) {
            smids.push_back(item->smid);
        }
    }
    if (!smids.empty()) Send(command::auto_synthesis_equipment, smids);
}

bool GveBasicRobot::IsShareStoppedByWave(const View& view) const {
    // A stop wave below 1 means that sharing never stops; with 10 it stops from wave 10 on.
    return plan_.share_stop_wave >= 1 && view.wave >= plan_.share_stop_wave;
}

// Beginners get nothing, and nobody else does before them.
void GveBasicRobot::CheckShareHero(const View& view) {
    // A wait other than 0 means that a card has been shared since the last draw of the shop.
    if (IsShareStoppedByWave(view) || share_wait_ != 0) return;
    const int32_t least_population = Setting(SYSTEMCONFIG_ID::SHARE_HERO_POPULATION_LEVEL);
    for (const HeroShopVO& offer : view.me.hero_shop.GetReadOnlyArray()) {
        if (offer.IsEmpty()) return;
        bool is_over = false;
        view.ForEachMate([&](const PlayerInGameVO& mate) {
            // Ends both loops, not just this mate's turn: the mates after him get nothing from any
            // card either.
            is_over = mate.population_limit < least_population;
            if (is_over) return true;
            const std::optional<int32_t> shared = OfferFor(view, mate, offer.hero_skin_id);
            if (!shared) return false;
            is_over = true;
            const int32_t least = ItemAt(plan_.hero_share_time_range, 0) * second;
            const int32_t most = ItemAt(plan_.hero_share_time_range, 1) * second + second;
            // With a range of {5, 10} the draw is from 150 to 330 frames, and the plan's own wait
            // comes on top. The shop isn't drawn anew for that long, which gives the mate time to
            // buy.
            share_wait_ += FakeRandom::Range(least, most) + plan_.share_wait_time;
            Send(command::share_shop_hero, *shared);
            return true;
        });
        if (is_over) return;
    }
}

// What he wishes for; else somebody for a bond, or, once he has no room left, somebody to merge.
std::optional<int32_t> GveBasicRobot::OfferFor(const View& view, const PlayerInGameVO& mate,
                                               int32_t offer) const {
    if (mate.IsNeedHero(offer)) return offer;
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    const bool can_grow = view.me.population_level() < FieldOf(level, &BattleConfigVO::population_limit) &&
                          !view.HasFullPopulationLevel();
    const bool has_room = mate.population != 0;
    // Goes on in two cases only: the robot can still grow and the mate has room, which leads to
    // the bonds, or neither is so, which leads to merging. In the mixed cases only a wished hero
    // is shared.
    if (can_grow != has_room) return std::nullopt;

    const auto shop = view.me.hero_shop.GetReadOnlyArray();
    const FieldHeroes heroes = HeroesOnField(mate);
    const auto is_there = [&](int32_t original_id) {
        return std::any_of(heroes.begin(), heroes.end(),
                           [&](const auto& hero) { return hero->hero_original_id == original_id; });
    };
    if (!has_room) {
        std::optional<int32_t> best;
        // Below colour 0, so that a card of that colour can win. Among equal colours the first
        // card stays.
        int32_t best_colour = -1;
        for (const HeroShopVO& card : shop) {
            const HeroDataVO* hero =
                card.IsEmpty() ? nullptr : HeroConfigManager::Instance().GetHeroData(card.hero_skin_id);
            const int32_t original_id = HeroUtils::GetHeroOriginalId(card.hero_skin_id);
            const bool merges = std::any_of(heroes.begin(), heroes.end(), [&](const auto& mine) {
                return !HasAllStars(mine) && mine->hero_original_id == original_id;
            });
            if (!hero || !merges || hero->colour <= best_colour) continue;
            best = card.hero_skin_id;
            best_colour = hero->colour;
        }
        return best;
    }
    // Looks for a missing member of a bond that one of the mate's heroes belongs to. If a bond
    // needs 11, 12 and 13 and he has 11 and 13, a card of 12 in the shop is the answer. The card
    // that was asked about plays no part here, nor in the merging above.
    for (const Shared<BasicHero>& hero : heroes) {
        for (const std::string& bond : hero->heroConfigData->fetters_id) {
            const FettersDataVO* row = HeroConfigManager::Instance().GetFettersData(bond);
            if (!row) continue;
            for (const int32_t original_id : row->hero_compose) {
                if (is_there(original_id)) continue;
                for (const HeroShopVO& card : shop) {
                    if (card.IsEmpty() || HeroUtils::GetHeroOriginalId(card.hero_skin_id) != original_id)
                        continue;
                    return card.hero_skin_id;
                }
            }
        }
    }
    return std::nullopt;
}

void GveBasicRobot::CheckShareEquip(const View& view) {
    if (IsShareStoppedByWave(view)) return;
    // Zero or less means that no time has been set yet. Then the wave decides, and reaching it
    // only sets the first time; sharing starts when that is over.
    const bool shares = next_share_ > 0;
    if (shares ? Now() < next_share_ : view.wave < Setting(SYSTEMCONFIG_ID::SHARE_EQUIP_MONSTER_NUMBER))
        return;
    if (shares) TryShareEquipmentForPlayer(view);
    next_share_ = Now() + FakeRandom::Range(ItemAt(plan_.equip_share_time_range, 0) * second,
                                            ItemAt(plan_.equip_share_time_range, 1) * second);
}

// The best that nobody wears, or else something from a box for next time.
void GveBasicRobot::TryShareEquipmentForPlayer(const View& view) const {
    constexpr int32_t price_of_box = 10, box = 1;
    const auto items = view.me.equipment_backpack.GetReadOnlyArray();
    const auto best =
        std::max_element(items.begin(), items.end(),
                         [](const Equipment& a, const Equipment& b) { return a->level < b->level; });
    // With an empty backpack the search gives the end. Among items of the same level the first one
    // is shared.
    if (best != items.end()) {
        Send(command::share_equipment, {(*best)->smid});
    } else if (view.me.gold() >= price_of_box) {
        Send(command::buy_box, box);
    }
}

void GveBasicRobot::AddTo(StateDigest& digest) const {
    // These fields change during the battle and decide what is sent next, so two runs that differ
    // in them differ in their digests. A new field of that sort has to be added here too.
    digest.AddList(next_);
    digest.AddList(equips_);
    digest.AddAll(session_id_, special_hero_, merges_equips_, share_wait_, next_share_);
}

}  // namespace game
