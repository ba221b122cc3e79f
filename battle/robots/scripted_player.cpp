#include "battle/robots/scripted_player.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/equipment/equipment_drops_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/heroes/pool_shop_commands.h"
#include "battle/commands/quitting_commands.h"
#include "battle/commands/tutorial_commands.h"
#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/modes/jskp/jskp_waves.h"
#include "battle/players/jskp_players.h"
#include "battle/players/open_offers.h"
#include "battle/players/wearing.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

namespace {

constexpr int32_t most_stars = 4;
constexpr int32_t nobody = -1;

const HeroDataVO& HeroOf(int32_t card) {
    static const HeroDataVO unknown;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(card);
    return hero ? *hero : unknown;
}

double DamageASecond(int32_t card, int32_t star) {
    const GveHeroLevelProperty* hero = CardConfigManager::Instance().GetHeroProperty(card);
    const double seconds = ItemAt(FieldOf(hero, &GveHeroLevelProperty::attack_speed), star).ToDouble();
    return seconds > 0 ? ItemAt(FieldOf(hero, &GveHeroLevelProperty::base_damage), star) / seconds : 0;
}

}  // namespace

// What the player sees.
struct ScriptedPlayer::Field {
    explicit Field(PlayerInGameVO& player) : me(player) {
        for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray())
            heroes.push_back(BasicHeroManager::Instance().GetHero(smid));
    }
    // The place of the hero whom this card makes stronger.
    int32_t Partner(int32_t card) const {
        for (size_t i = 0; i < heroes.size(); ++i) {
            if (FieldOf(heroes[i]->heroConfigData, &HeroDataVO::index) == HeroOf(card).index)
                return static_cast<int32_t>(i);
        }
        return nobody;
    }
    bool CanMerge(int32_t card) const {
        const int32_t partner = Partner(card);
        return partner != nobody && heroes[static_cast<size_t>(partner)]->star < most_stars;
    }

    PlayerInGameVO& me;
    std::vector<engine::Shared<BasicHero>> heroes;
    std::vector<int32_t> free_pads;
};

ScriptedPlayer::ScriptedPlayer(const Style& style, int32_t seed, std::vector<int32_t> pads,
                               int32_t session_id)
    : style_(style),
      pads_(std::move(pads)),
      session_id_(session_id),
      random_(static_cast<uint32_t>(seed) * 7919u + 13u),
      next_(style.first_action) {}

double ScriptedPlayer::Hurts(int32_t card) const {
    return style_.hurts ? style_.hurts(HeroOf(card)) : 1;
}

double ScriptedPlayer::Worth(int32_t card, int32_t star) const {
    return DamageASecond(card, star) * Hurts(card);
}

int32_t ScriptedPlayer::Strongest(const std::vector<int32_t>& cards) const {
    return *std::max_element(cards.begin(), cards.end(),
                             [&](int32_t a, int32_t b) { return Worth(a) < Worth(b); });
}

D2D_CommondVO ScriptedPlayer::Next(double now) {
    PlayerInGameVO* me = PlayerInGameManager::GetPlayer(session_id_);
    if (!me) return {};
    // Before monsters come, heroes stand on the walls.
    if (!std::exchange(has_begun_, true) && IsMode(me->game_mode, ModeFamily::jskp))
        return command::jskp_shangzhen_from_backpack();
    if (now < next_ || actions_ >= style_.most_actions) return {};
    if (is_idle_) idle_seconds += now - decided_;
    decided_ = now;
    Action action = Decide(*me);
    next_ = now + action.seconds * style_.slowness;
    is_idle_ = action.IsNone();
    if (is_idle_) return {};
    if (++actions_ % std::max(style_.pause_after, 1) == 0 && style_.pause_after > 0) next_ += style_.pause;
    return std::move(action.command);
}

// A few cards, and then a higher level. Meanwhile the hand fills up, and the best of it goes next.
ScriptedPlayer::Action ScriptedPlayer::SendMonsters(const JSKPPlayerInGameVO& me) {
    constexpr int cards_a_level = 4;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const bool wants_level = style_.merges && sent_monsters_ >= cards_a_level &&
                             !config.PoplationIsHighestLevel(me.population_level());
    if (wants_level && Chance(style_.sees_merge)) {
        if (me.gold() < config.GetPopulationShopDataByLevel(me.population_level())->exp) return {{}, 1};
        sent_monsters_ = 0;
        return {command::population_level_up(), 2};
    }
    std::vector<int32_t> lanes;
    const auto waiting = JSKPMakeEnemyManager::Instance().waiting_enemies.Get();
    for (const int32_t lane : pads_) {
        if (ItemAt(*waiting, lane).empty()) lanes.push_back(lane);
    }
    const auto price = [](const EnemyCard& card) {
        return FieldOf(JSKPBattleConfigManager::Instance().GetBattleEnemyVO(card.enemy_id),
                       &JSKPEnemyBattleVO::cost);
    };
    const auto hand = me.enemy_backpack.GetReadOnlyArray();
    const std::vector<EnemyCard> cards(hand.begin(), hand.end());
    if (cards.empty() || lanes.empty()) return {{}, 1};
    const auto best = std::max_element(cards.begin(), cards.end(),
                                       [&](const auto& a, const auto& b) { return price(a) < price(b); });
    const EnemyCard& card = Chance(style_.sees_strength) ? *best : AnyOf(cards);
    if (me.gold() < price(card)) return {{}, 1};
    ++sent_monsters_;
    const int32_t lane = Chance(style_.sees_pad) ? lanes[0] : AnyOf(lanes);
    return {command::jskp_shangzhen_enemy_from_enemy_backpack(card.smid, lane), 2.5};
}

ScriptedPlayer::Action ScriptedPlayer::Decide(PlayerInGameVO& me) {
    if (const auto* leader = dynamic_cast<JSKPPlayerInGameVO*>(&me)) return SendMonsters(*leader);
    Field field(me);
    for (const int32_t pad : pads_) {
        if (PlayerInGameManager::Instance()->ThisDitaiCanPut(pad)) field.free_pads.push_back(pad);
    }
    if (Action action = CallThieves(field); !action.IsNone()) return action;
    const int32_t wave = BaseGameDataInBattleManager::Of(field.me.game_mode)->current_wave();
    if (sold_ < style_.sold_heroes && wave >= 5 + 4 * sold_ && field.heroes.size() > 1) {
        ++sold_;
        return {command::sell_hero_from_battle(field.heroes[0]->SMID()), 6};
    }
    if (Has(EndlessSkipWaveManager::Instance().GetCurrentSkipWaveList(), style_.skips))
        return {command::skip_wave(style_.skips), 2};
    if (Action action = Equip(field); !action.IsNone()) return action;
    const auto bench = field.me.hero_backpack.GetReadOnlyArray();
    // Merging first: it makes room.
    for (const bool merging : {true, false}) {
        for (int32_t slot = 0; slot < bench.Count(); ++slot) {
            const int32_t card = bench[slot];
            if (card == nobody || (style_.merges && field.CanMerge(card)) != merging) continue;
            if (merging) {
                ++merges;
                return {command::hero_in_battle_field_and_backpack_levelup(slot, field.Partner(card)), 2};
            }
            if (Action action = UseCard(field, slot, card); !action.IsNone()) return action;
        }
    }
    return Buy(field);
}

ScriptedPlayer::Action ScriptedPlayer::CallThieves(const Field& field) {
    constexpr int enough = 12;  // groups
    const bool is_lesson = field.me.game_mode == GameMode::tutorial;
    if (!is_lesson || field.heroes.empty() || GVESoldierSystem::Instance().AliveEnemyCount(true) > 0)
        return {};
    if (called_thieves_ == enough) return {command::quit_game(), 1};
    ++called_thieves_;
    return {command::tutorial_gve_challenge(0), 4};  // until they are there
}

ScriptedPlayer::Action ScriptedPlayer::Equip(const Field& field) {
    if (!style_.equips) return {};
    if (field.me.equipment_key.Count() > 0) return {command::pvp_choose_drop_equipment(0), 4};
    for (const Equipment& item : field.me.equipment_backpack.GetReadOnlyArray()) {
        for (const engine::Shared<BasicHero>& hero : field.heroes) {
            const bool has_slot = hero->equipment_backpack.Count() < Wearing::PlacesOf(*hero).open;
            if (has_slot && !hero->HasEquipmentByConfigId(item->equipment_config_id))
                return {command::equipment_load(hero->SMID(), item->smid, -1), 3};
        }
    }
    return {};
}

ScriptedPlayer::Action ScriptedPlayer::UseCard(const Field& field, int32_t slot, int32_t card) {
    if (field.Partner(card) != nobody)
        return style_.merges ? Action{command::sell_hero_from_backpack(slot), 2} : Action{};
    if (!field.free_pads.empty() && field.me.population >= HeroOf(card).population) {
        const int32_t pad = Chance(style_.sees_pad) ? field.free_pads[0] : AnyOf(field.free_pads);
        return {command::shangzhen_from_backpack(slot, pad), 2.5};
    }
    if (!style_.swaps || field.heroes.empty()) return {};
    const auto worth = [&](const engine::Shared<BasicHero>& hero) {
        return Worth(hero->skin_id, hero->star);
    };
    const auto weakest = std::min_element(field.heroes.begin(), field.heroes.end(),
                                          [&](const auto& a, const auto& b) { return worth(a) < worth(b); });
    return worth(*weakest) < Worth(card) ? Action{command::sell_hero_from_battle((*weakest)->SMID()), 2}
                                         : Action{};
}

ScriptedPlayer::Action ScriptedPlayer::Buy(const Field& field) {
    constexpr int32_t enough_gold = 12;  // for a draw and the cheapest card
    constexpr int32_t plenty = 60;
    const auto bench = field.me.hero_backpack.GetReadOnlyArray();
    const bool is_free = IsMode(field.me.game_mode, ModeFamily::bsyz);  // whoever comes
    if (std::count(bench.begin(), bench.end(), nobody) == 0)
        return is_free ? Action{command::sell_hero_from_backpack(0), 2} : Action{{}, 2};
    std::vector<int32_t> payable, merging, fitting;
    for (const auto& offer : OpenOffers(field.me)) {
        const int32_t card = offer.hero_skin_id;
        constexpr double hardly = 0.6;
        if (card == nobody || (Hurts(card) < hardly && field.me.gold() < plenty)) continue;
        if (field.me.gold() < HeroPrices::Purchase(field.me, HeroOf(card))) continue;
        payable.push_back(card);
        if (field.CanMerge(card)) merging.push_back(card);
        const bool is_new = field.Partner(card) == nobody && !field.free_pads.empty();
        if (is_new && field.me.population >= HeroOf(card).population) fitting.push_back(card);
    }
    if (style_.merges && !merging.empty() && Chance(style_.sees_merge))
        return {command::buy_hero_shop(Strongest(merging)), 3};
    // In a duel, whoever has too much money makes room for others.
    constexpr int32_t hardly_room = 2;
    const bool has_room = field.me.population >= hardly_room;
    if (style_.merges && IsMode(field.me.game_mode, ModeFamily::versus) && !has_room &&
        field.me.gold() >= plenty &&
        !BattleConfigManager::Instance().PoplationIsHighestLevel(field.me.population_level()))
        return {command::pvp_population_level_up(), 2};
    if (!fitting.empty())
        return {command::buy_hero_shop(Chance(style_.sees_strength) ? Strongest(fitting) : AnyOf(fitting)),
                3};
    if (!payable.empty() && !Chance(style_.sees_merge)) return {command::buy_hero_shop(AnyOf(payable)), 3};
    if (is_free ? field.me.HasEnoughRes() : field.me.gold() >= enough_gold)
        return {command::refresh_hero_shop(false, false), 3};
    return {};
}

}  // namespace game
