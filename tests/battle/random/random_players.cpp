/*
 * Makes up what random players own and what they do. Choose looks at the present state of a battle
 * and returns one command: a code, then numbers that small functions draw from what the player has
 * at that moment. The table of moves ties each code to its functions and says how often it comes
 * up, and the mode's own command table decides which moves are open. All chance goes through the
 * Dice that is passed in, so the same dice in the same battle give the same commands.
 */
#include "tests/battle/random/random_players.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_tables.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/jskp_players.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/battle/random/random_tables.h"

namespace game {

namespace {

using Code = FrameSyncActionType;

// A player who is about to do something, perhaps with this hero.
struct Mind {
    Dice& dice;
    const PlayerInGameVO& player;
    // Drawn once when the mind is made, so that all numbers of one command mean the same hero. It
    // has to stay below the two members that it is drawn from.
    const int32_t hero = dice.Pick(player.heroInBattleSMID.GetReadOnlyArray());
};

// The numbers behind the code of a command.
using Number = int32_t (*)(const Mind& mind);

// A small number for whatever counts from 0, such as places in a shop or on the field. It is often
// out of range, which is welcome here.
int32_t Few(const Mind& mind) {
    return mind.dice.Roll(0, 4);
}
int32_t YesOrNo(const Mind& mind) {
    return mind.dice.Roll(0, 1);
}
int32_t None(const Mind&) {
    return -1;
}
// Also serves as an amount of gold or soul and as content of raid messages, wherever a larger
// number will do.
int32_t Place(const Mind& mind) {
    return mind.dice.Roll(0, 700);
}
int32_t Hero(const Mind& mind) {
    return mind.hero;
}
// Drawn anew, so it can be the same hero as the one in mind.
int32_t OtherHero(const Mind& mind) {
    return mind.dice.Pick(mind.player.heroInBattleSMID.GetReadOnlyArray());
}
int32_t Item(const Mind& mind) {
    const Equipment item = mind.dice.Pick(mind.player.equipment_backpack.GetReadOnlyArray());
    // With nothing picked the number is -1 and the command keeps its length, so the numbers behind
    // it stay in their places. The functions below do likewise.
    return item ? item->smid : -1;
}
int32_t ItemOfHero(const Mind& mind) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(mind.hero);
    // The hero in mind may not be found. Then there is no pack to pick from, and the empty
    // Equipment leads to -1.
    const Equipment item = hero ? mind.dice.Pick(hero->equipment_backpack.GetReadOnlyArray()) : Equipment();
    return item ? item->smid : -1;
}
int32_t ItemOnOffer(const Mind& mind) {
    const Equipment item =
        mind.dice.Pick(PlayerInGameManager::Instance()->black_store.items.GetReadOnlyArray());
    return item ? item->smid : -1;
}
int32_t Formula(const Mind&) {
    // The id of the one formula that RandomBattle puts into equip_combine_list.
    return 7;
}
int32_t KindOfItem(const Mind& mind) {
    const Equipment item = mind.dice.Pick(mind.player.equipment_backpack.GetReadOnlyArray());
    // The number of the kind and not of the single item, for commands that ask for any item of
    // that kind.
    return item ? item->equipment_config_id : -1;
}
int32_t ItemOfPerk(const Mind& mind) {
    const Equipment item = mind.dice.Pick(mind.player.hykes_equip.GetReadOnlyArray());
    return item ? item->smid : -1;
}
int32_t KindOfAlchemy(const Mind& mind) {
    return mind.dice.Roll(1, 4);
}
int32_t Perk(const Mind& mind) {
    return mind.dice.Roll(1, 4);
}
int32_t Stone(const Mind& mind) {
    const Anima anima = mind.dice.Pick(mind.player.anima_backpack.GetReadOnlyArray());
    return anima ? anima->sm_id : -1;
}
const tolvi::ConcurrentList<Equipment>& Alchemy(const PlayerInGameVO& player) {
    // Returned by reference for players without alchemy, so it has to outlive the call.
    static const tolvi::ConcurrentList<Equipment> none;
    return player.alchemy ? player.alchemy->alchemy_equipment_backpack : none;
}
int32_t ItemOfAlchemy(const Mind& mind) {
    const Equipment item = mind.dice.Pick(Alchemy(mind.player).GetReadOnlyArray());
    return item ? item->smid : -1;
}
int32_t Formation(const Mind&) {
    // The id of the one formation that RandomBattle gives to the players.
    return 5;
}
int32_t SomePlayer(const Mind& mind) {
    // Battles here have one or two players, so this can mean the player himself or somebody who
    // isn't there.
    return mind.dice.Roll(1, 2);
}
int32_t SharedHero(const Mind& mind) {
    return mind.dice.Pick(PlayerInGameManager::Instance()->share_hero_list.GetReadOnlyArray()).share_herosmid;
}
int32_t SharedItem(const Mind& mind) {
    const auto shares = PlayerInGameManager::Instance()->share_equipment_list.GetReadOnlyArray();
    // Tested before the pick, because the pointer inside the picked entry is followed at once and
    // an empty pick would have none.
    return shares.Count() == 0 ? -1 : mind.dice.Pick(shares).playerInBattleEquipmentVO->smid;
}
int32_t MonsterCard(const Mind& mind) {
    // Only the players of one family of modes have such cards; for others the cast gives null and
    // the number is -1.
    const auto* leader = dynamic_cast<const JSKPPlayerInGameVO*>(&mind.player);
    return leader ? mind.dice.Pick(leader->enemy_backpack.GetReadOnlyArray()).smid : -1;
}
int32_t AnyHero(const Mind& mind) {
    return mind.dice.Pick(RandomTables::heroes);
}
int32_t SpecialHero(const Mind& mind) {
    return mind.dice.Pick(mind.player.special_hero_shop.GetReadOnlyArray());
}
int32_t HeroOnOffer(const Mind& mind) {
    return mind.dice.Pick(mind.player.hero_shop.GetReadOnlyArray()).hero_skin_id;
}
int32_t PerkOnOffer(const Mind& mind) {
    // The offer is kept by session id in the manager, not in the player's own record.
    return mind.dice.Pick(HykesInGameManager::Instance().GetCurrentSelectingHykes(mind.player.session_id));
}
int32_t VoteOnOffer(const Mind& mind) {
    const PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    const std::vector<int32_t> blessings = events.GetCurrentGodBlessList();
    // Serves both votes: while there are blessings it picks one of them, otherwise a card pool.
    return mind.dice.Pick(blessings.empty() ? events.GetCurrentCardPoolList() : blessings);
}
// Gives the index of a place that is taken and not what stands there: on a bench of {empty, hero,
// empty, hero} it picks 1 or 3.
int32_t BenchPlace(const Mind& mind) {
    const auto bench = mind.player.hero_backpack.GetReadOnlyArray();
    std::vector<int32_t> taken;
    for (int32_t place = 0; place < bench.Count(); ++place) {
        if (bench[place] != PlayerInGameVO::empty_place) taken.push_back(place);
    }
    return mind.dice.Pick(taken);
}
// Some modes ask for the hero, others for the place on the bench.
int32_t Card(const Mind& mind) {
    // Half of the numbers are places and half are what stands there, so either kind of mode gets
    // usable ones from the same move. The second half can also be the mark of an empty place.
    if (mind.dice.Percent(50)) return BenchPlace(mind);
    return mind.dice.Pick(mind.player.hero_backpack.GetReadOnlyArray());
}

// A room's result would end most raids at once.
int32_t RaidMessage(const Mind& mind) {
    return mind.dice.Roll(1, 30);
}
int32_t One(const Mind&) {
    return 1;
}

struct Move {
    Code code;
    int32_t weight;  // how often it comes to mind
    std::vector<Number> numbers;
};
// The functions of a row stand in the order in which the command expects its numbers. Moves of all
// modes are together, as Choose leaves out those that the mode at hand doesn't know. A code may
// have several rows if its numbers can mean different things, as player_use_skill does with a
// place on the bench or an item.
const Move moves[] = {
    {Code::refresh_hero_shop, 3, {Few, Few}},
    {Code::buy_hero_shop, 6, {HeroOnOffer}},
    {Code::buy_special_hero_shop, 2, {SpecialHero}},
    {Code::update_filter_full_star, 1, {YesOrNo}},
    {Code::hero_replace_select, 1, {BenchPlace, AnyHero}},
    {Code::sell_hero_from_backpack, 1, {BenchPlace}},
    {Code::sell_hero_from_battle, 1, {Hero}},
    {Code::shangzhen_from_backpack, 8, {Card, Few}},
    {Code::hero_in_battle_field_and_backpack_levelup, 2, {BenchPlace, Few}},
    {Code::hero_in_battle_field_and_battle_levelup, 1, {Hero, OtherHero}},
    {Code::change_hero_position_from_battle, 1, {Hero, Few}},
    {Code::update_hero_equip_max, 1, {Hero, Few}},
    {Code::population_level_up, 1, {}},
    {Code::pve_shangzhen_from_backpack, 1, {AnyHero, Few}},
    {Code::story_put_save_hero_to_battle, 1, {AnyHero, Few, Few, KindOfItem}},
    {Code::jskp_shangzhen_enemy_from_enemy_backpack, 4, {MonsterCard, Few}},
    {Code::pvp_population_level_up, 1, {}},
    {Code::buy_box, 2, {Few}},
    {Code::pvp_choose_drop_equipment, 1, {Few}},
    {Code::buy_equipment, 2, {ItemOnOffer}},
    {Code::sell_equipment, 1, {Item}},
    {Code::refresh_equipment_shop, 1, {}},
    {Code::receive_hykes_equip, 1, {ItemOfPerk}},
    {Code::equipment_load, 3, {Hero, Item, None}},
    {Code::equipment_load_by_equip_config_id, 1, {Hero, KindOfItem, None}},
    {Code::unload_equipment, 1, {Hero, ItemOfHero}},
    {Code::all_hero_unload_equipment, 1, {}},
    {Code::batch_sell_equipment, 1, {Item}},
    {Code::auto_synthesis_equipment, 1, {Item, Item, Item, Item, Item, Item, Item}},
    {Code::auto_synthesis_same_equipment, 1, {Item, Item, Item, Item, Item, Item, Item}},
    {Code::equipment_smelt, 1, {Formula, Item, None, Item, None}},
    {Code::auto_equipment_smelt, 1, {KindOfItem, Formula, None}},
    {Code::equip_recast_select, 1, {Item, Item}},
    {Code::auto_synthesis_anima, 1, {Stone, Stone, Stone}},
    {Code::put_anima_into_magic_formation, 2, {Stone, Formation, Few}},
    {Code::put_magic_formation_into_hero, 1, {Hero, Formation}},
    {Code::share_shop_hero, 1, {HeroOnOffer}},
    {Code::buy_share_shop_hero, 1, {SomePlayer, Few, AnyHero}},
    {Code::share_equipment, 1, {Item, Item}},
    {Code::recvive_share_equipment, 1, {SharedItem}},
    {Code::share_backpack_heroid, 1, {BenchPlace}},
    {Code::receive_share_backpack_heroid, 1, {SharedHero}},
    {Code::train_make_enemy, 3, {Few, None}},
    {Code::tutorial_gve_challenge, 6, {Few}},
    {Code::tutorial_set_gold, 1, {Place}},
    {Code::tutorial_set_soul, 1, {Place}},
    {Code::tutorial_set_population, 1, {Few}},
    {Code::tutorial_set_shop, 1, {SomePlayer, AnyHero, AnyHero}},
    {Code::guide_make_hero, 1, {AnyHero, Few, Few, Few}},
    {Code::guide_make_task_hero, 1, {AnyHero}},
    {Code::guide_receive_task_hero, 1, {Few}},
    {Code::pvp_train_make_enemy, 3, {Few}},
    {Code::train_add_gold, 1, {Place}},
    {Code::train_add_soul, 1, {Place}},
    {Code::train_buy_hero, 1, {AnyHero}},
    {Code::train_buy_equipment, 1, {KindOfItem}},
    {Code::train_buy_alchemy_equipment, 1, {KindOfAlchemy}},
    {Code::train_kill_all_enemy, 1, {}},
    {Code::train_clear_damage_record, 1, {}},
    {Code::train_sell_all_hero, 1, {}},
    {Code::train_select_hykes, 1, {Perk}},
    {Code::train_clear_hykes, 1, {}},
    {Code::train_put_save_hero_to_battle, 1, {AnyHero, Few, Few, KindOfItem}},
    {Code::soul_shop_level_up, 1, {}},
    {Code::refresh_soul_shop, 1, {}},
    {Code::buy_soul_buff, 2, {Few}},
    {Code::uninstall_soul_buff, 1, {Few}},
    {Code::challenge, 2, {Few}},
    {Code::skip_wave, 2, {Few}},
    {Code::load_alchemy_equipment, 1, {Hero, ItemOfAlchemy, None}},
    {Code::unload_alchemy_equipment, 1, {Hero, ItemOfHero}},
    {Code::synthesis_alchemy_equipment, 1, {ItemOfAlchemy, ItemOfAlchemy}},
    {Code::synthesis_alchemy_exclusive_equipment, 1, {ItemOfAlchemy, Item}},
    {Code::buy_gold_tower, 1, {Few}},
    {Code::player_use_skill, 2, {Few, BenchPlace, None}},
    {Code::player_use_skill, 1, {Few, Item, None}},
    {Code::buy_vip, 1, {Few, Few}},
    {Code::bought_vip, 1, {Few, Few}},
    {Code::receive_vip_hero, 1, {Few}},
    {Code::buy_first_charge, 1, {AnyHero}},
    {Code::final_reward_select, 1, {Few}},
    {Code::update_need_hero, 1, {HeroOnOffer}},
    {Code::hykes_select, 2, {PerkOnOffer}},
    {Code::god_bless_select, 2, {VoteOnOffer}},
    {Code::card_pool_select, 2, {VoteOnOffer}},
    {Code::pvp_normal_challenge, 1, {Few, Few}},
    {Code::angle_and_demon_normal_challenge, 1, {Few, Few}},
    {Code::set_use_skill_type, 2, {Hero, Few}},
    {Code::hand_use_skill, 2, {Hero, Place, None, Place}},
    {Code::hand_use_skill_to_hero, 1, {Hero, Few}},
    {Code::pet_emoji, 1, {Few, None}},
    {Code::quick_chat, 1, {Few}},
    {Code::raid_make_cannon_ready_enemy, 2, {}},
    {Code::agree_raid_make_cannon_ready_enemy, 4, {Few}},
    {Code::add_debuff_to_boss, 2, {}},
    {Code::raid_update_choose_symbol, 2, {Few}},
    {Code::raid_set_effective_damage_type, 1, {Few}},
    {Code::raid_set_choose_shield, 1, {}},
    {Code::raid_start_change_shield, 1, {}},
    {Code::raid_change_shield, 1, {Few}},
    {Code::accept_available_task, 2, {}},
    {Code::refresh_available_task, 1, {}},
    {Code::raid_l4_p3_vote, 3, {Few}},
    // From another room, or from nowhere.
    {Code::sync_message, 4, {RaidMessage, Place, Few, Few, One, Place, One, Place}},
};
// What nonsense is made of. It is drawn in every mode, and none of these turns to
// HykesInGameManager or PvpRandomEventsManager.
constexpr Number any_number[] = {Few, None, Place, Hero, OtherHero, Item, ItemOfHero, BenchPlace, Card};

}  // namespace

// Takes the common player by value and returns the changed copy, so players made from the same one
// don't affect each other. What isn't touched here stays common to all.
S2C_RoomPlayerState AnyPlayer(Dice& dice, S2C_RoomPlayerState player) {
    player.skill_info = {.id = dice.Pick(RandomTables::player_skills), .level = 1};
    player.hero_soul_unblock = dice.Percent(50);
    // Emptied first, so that the player owns just the heroes rolled below.
    player.gve_hero_list = {};
    for (const int32_t id : RandomTables::heroes) {
        const bool is_owned_by_all = id == RandomTables::heroes[0] || id == RandomTables::heroes[1];
        // The first two heroes are certain, which leaves nobody with an empty hand; each of the
        // others is missing in 30 of 100 cases. Whoever lacks a hero gets no soul buff for it
        // either.
        if (!is_owned_by_all && dice.Percent(30)) continue;
        S2C_BattleHeroInfo& hero = player.gve_hero_list[id];
        hero = {.id = id, .level = dice.Roll(0, 1)};
        if (dice.Percent(20)) hero.triggers = {dice.Roll(501, 502)};
        const int32_t soul = dice.Roll(1, 2);
        // Values run from 10,000 to 90,000 in steps of 10,000.
        player.hero_soul_map[id].buffs = {{.id = soul, .val = dice.Roll(1, 9) * 10'000}};
    }
    for (const int32_t talent : {1, 2}) {
        if (dice.Percent(40)) player.endless_talent_skill_map[talent] = 1;
    }
    return player;
}

// Has to be called inside the battle, as the player and the managers are looked up in the world at
// hand. An empty result means that there is nothing to do; InventBattle drops it before it gets
// into the script.
std::vector<int32_t> Choose(Dice& dice, GameMode mode, int32_t session_id) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    if (!player) return {};
    // Making the mind already uses the dice, for its hero, so this comes before the roll for
    // nonsense.
    const Mind mind{dice, *player};
    std::vector<int32_t> command;
    if (dice.Percent(4)) {  // nonsense
        // Any code from 0 to 130, whether or not the mode knows it, with up to four numbers that
        // needn't fit it. Such commands have to leave every client with the same battle as well.
        command = {dice.Roll(0, 130)};
        for (int32_t left = dice.Roll(0, 4); left > 0; --left) command.push_back(dice.Pick(any_number)(mind));
        return command;
    }
    const CommandTable commands = CommandsOf(mode);
    std::vector<const Move*> known;
    for (const Move& move : moves) {
        const Command* found = commands.Find(move.code);
        // A move goes in as many times as it weighs, so an even pick follows the weights. If a
        // mode knew only refresh_hero_shop with 3 and buy_hero_shop with 6, the list would have
        // nine entries and buying would come up in two of three picks.
        if (found) known.insert(known.end(), static_cast<size_t>(move.weight), &move);
    }
    const Move* move = dice.Pick(known);
    // Null when the mode knows none of the moves and the list is empty.
    if (!move) return {};
    command = {static_cast<int32_t>(move->code)};
    // One after the other in the order of the row: each call may move the dice on, so the order
    // decides the numbers.
    for (const Number number : move->numbers) command.push_back(number(mind));
    return command;
}

}  // namespace game
