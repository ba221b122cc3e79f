/*
 * Carries out what steps of tutorials and guides do for a player: setting gold, soul or
 * population, offering and placing heroes, making enemies and calling challenges. A handler
 * typically looks up the player, tests the ids it was given, then changes the player or raises an
 * event and refreshes what is shown. Challenges, paid or given, end in CallChallenge, which keeps
 * their shared level. FillShop serves both ways of offering heroes, and FindOnField turns a skin
 * id into a hero on the field. Functions without a row in the table at the end are no commands and
 * are called directly.
 */
#include "battle/commands/tutorial.h"

#include <algorithm>
#include <span>

#include "base/string_data.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_place.h"
#include "battle/commands/tutorial_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_events.h"
#include "battle/players/room_players.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_guid_utils.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/records/shared.h"

// What tutorials and guides do for a player.
namespace game {

namespace {

bool IsHero(int32_t skin_id) {
    return HeroConfigManager::Instance().HasHero(skin_id);
}

// Places behind them keep what they have.
void FillShop(PlayerInGameVO& player, const std::vector<int32_t>& heroes) {
    // The shorter of the two decides. With five places and three heroes, places 0 to 2 are
    // replaced; with seven heroes, the last two are dropped.
    const int32_t places = std::min(player.hero_shop.Count(), static_cast<int32_t>(heroes.size()));
    for (int32_t place = 0; place < places; ++place) {
        player.hero_shop.Set(place, {.hero_skin_id = heroes[static_cast<size_t>(place)]});
    }
    player.shop_share_index = -1;
}

// Null without one.
template <class List>
engine::Shared<BasicHero> FindOnField(const List& smids, int32_t skin_id) {
    // The first match wins, so the caller picks between several heroes of one kind by the order of
    // the list: selling passes the field as it is, equipping passes it reversed.
    for (const int32_t smid : smids) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        // A smid may have no hero behind it any more; such entries are passed over.
        if (hero && hero->skin_id == skin_id) return hero;
    }
    return nullptr;
}

// By type: what is told of a challenge, and whether it's news for the mates.
struct ChallengeTip {
    // A key for StringData, looked up only when the tip is shown.
    std::string_view text;
    bool is_news;
};
// The type is the index, so the order of entries matters and a new type belongs at the end. This
// table is for challenges that cost nothing; with six entries, it covers types 0 to 5.
constexpr ChallengeTip given[] = {{"GOLD_CHALLENGE", true}, {"ALCHEMY_CHALLENGE", true},
                                  {"SOUL_CHALLENGE", true}, {"EQI_CHALLENGE", true},
                                  {"GOLD_CHALLENGE", true}, {"EQI_CHALLENGE", true}};
// Reaches two types further than the other tables. Type 6 gets a tip here, but would get none from
// a table of six.
constexpr ChallengeTip paid[] = {{"GOLD_CHALLENGE", false}, {"ALCHEMY_CHALLENGE", false},
                                 {"SOUL_CHALLENGE", true},  {"EQI_CHALLENGE", true},
                                 {"GOLD_CHALLENGE", false}, {"EQI_CHALLENGE", true},
                                 {"GOLD_CHALLENGE", false}, {"EQI_CHALLENGE", true}};
constexpr ChallengeTip paid_in_duel[] = {{"GOLD_CHALLENGE", true}, {"ALCHEMY_CHALLENGE", false},
                                         {"SOUL_CHALLENGE", true}, {"EQI_CHALLENGE", true},
                                         {"GOLD_CHALLENGE", true}, {"EQI_CHALLENGE", true}};

// Besides testing, this takes the payment, so it must be the last test before the challenge is
// made: a refusal after it would leave the player without the money and without the challenge. A
// type that is unknown or has no cost is not on offer, which keeps the free ones out of the paid
// path.
Refusal WhyNotPay(const Actor& actor, int32_t type) {
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(type);
    if (!actor) return Refusal::no_such_player;
    if (!challenge || !challenge->cost) return Refusal::not_on_offer;
    const bool has_paid = actor.vo->Pay(challenge->cost->type, challenge->cost->count);
    return has_paid ? Refusal::none : TooPoor(challenge->cost->type);
}

// All types share one level, and none has to cool down. `make` gets the level before this one.
template <class Make>
Refusal CallChallenge(const Actor& actor, int32_t type, int32_t more_levels,
                      std::span<const ChallengeTip> tips, const Make& make) {
    // Only told to the player as the frame at which the wait ends, for example 1060 when called at
    // frame 1000. Nothing here refuses a call that comes sooner.
    constexpr int32_t cooldown_shown = 60;  // frames
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // Read before the new level is written, as the enemies are made with the old one. At level 3
    // with one more level, 4 is stored and make gets 3. Slot 0 stands for every type.
    const int32_t level = actor.vo->challengeLevels[0].level;
    // The frame is written even when no level is added, so a given challenge still renews the time
    // of the last call.
    actor.vo->challengeLevels.Set(0, {level + more_levels, now});
    make(level);
    actor.Refresh();
    // A type beyond the table still makes its enemies and only goes without a tip. A negative one
    // turns into a huge number in the cast and fails this test too.
    if (static_cast<size_t>(type) < tips.size()) {
        const ChallengeTip& tip = tips[static_cast<size_t>(type)];
        Show(EVENT_DEFINE::BATTLE_TIP_CHALLENGE, actor.session_id,
             tolvi::StringData::Instance().GetString(tip.text), tip.is_news ? 1 : 0);
    }
    actor.Tell(EVENT_DEFINE::GVE_CHALLENGE_CD, now + cooldown_shown);
    return Refusal::none;
}

Refusal CallCoopChallenge(const Actor& actor, int32_t type, int32_t more_levels,
                          std::span<const ChallengeTip> tips) {
    // In the coop path the level travels with the event and sets it apart from the duel path,
    // which sends a wave index instead.
    return CallChallenge(actor, type, more_levels, tips, [&](int32_t level) {
        EVENT_DEFINE::MAKE_SP_ENEMY_GROUP.Raise(
            {.session_id = actor.session_id, .type = type, .level = level});
    });
}

// Shared frame of the simple setters: find the player, let the caller change it, refresh. The
// change runs only when there is a player, so it needs no test of its own.
template <class Change>
Refusal ChangePlayer(int32_t session_id, const Change& change) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    change(*actor.vo);
    actor.Refresh();
    return Refusal::none;
}

}  // namespace

// Replaces the amount instead of adding to it: a player with 500 gold and a count of 200 ends up
// asking for 200, not 700.
Refusal InGameShopManager::TutorialSetGold(int32_t session_id, int32_t count) {
    return ChangePlayer(session_id, [&](PlayerInGameVO& player) { player.SetGold(count); });
}

Refusal InGameShopManager::TutorialSetSoul(int32_t session_id, int32_t count) {
    return ChangePlayer(session_id, [&](PlayerInGameVO& player) { player.SetSoul(count); });
}

Refusal InGameShopManager::TutorialSetPopulation(int32_t session_id, int32_t count) {
    // Level 0 and the highest level are both allowed.
    const bool is_level = count >= 0 && count <= BattleConfigManager::Instance().GetPopulationMaxLevel();
    // The cast gives null for a player of another kind as well as for none, so both get the same
    // refusal.
    auto* player = dynamic_cast<CoopPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
    if (!player) return Refusal::no_such_player;
    if (!is_level) return Refusal::no_such_thing;
    // The setter belongs to the coop player, so the lambda uses the cast pointer and leaves its
    // argument alone; ChangePlayer adds the lookup and the refresh.
    return ChangePlayer(session_id, [&](PlayerInGameVO&) { player->TutorialSetPopulationLevel(count); });
}

Refusal InGameShopManager::TutorialGveChanllenge(int32_t session_id, int32_t type) {
    const Actor actor(session_id);
    const Refusal refusal = WhyNotPay(actor, type);
    // One more level for each paid call, so the next challenge of whatever type is made a level
    // higher.
    return refusal == Refusal::none ? CallCoopChallenge(actor, type, 1, paid) : refusal;
}

Refusal InGameShopManager::TutorialPvpNormalChanllenge(int32_t session_id, int32_t type,
                                                       int32_t wave_enemy_index) {
    const Actor actor(session_id);
    const Refusal refusal = WhyNotPay(actor, type);
    if (refusal != Refusal::none) return refusal;
    // The level still rises, but the enemies follow the wave the caller names, so the lambda
    // ignores the level it gets.
    return CallChallenge(actor, type, 1, paid_in_duel, [&](int32_t) {
        EVENT_DEFINE::PVP_MAKE_SP_ENEMY_GROUP.Raise({.session_id = session_id,
                                                     .type = type,
                                                     .wave_index = wave_enemy_index,
                                                     .is_blue = actor.vo->is_blue_team});
    });
}

Refusal InGameShopManager::TutorialMakeHeroShop(int32_t session_id, int32_t target_session_id,
                                                const std::vector<int32_t>& heros_id) {
    const Actor actor(session_id), target(target_session_id);
    if (!actor || !target) return Refusal::no_such_player;
    // Besides the sender's own id, only ids from first_companion upwards pass, which keeps the
    // shops of other players out of reach.
    if (target_session_id != session_id && target_session_id < first_companion) return Refusal::not_yours;
    // Tested before the payment, so a list with one unknown hero costs nothing and leaves the
    // whole offer as it was.
    if (!std::all_of(heros_id.begin(), heros_id.end(), IsHero)) return Refusal::no_such_thing;
    // The row for the target's population level names the currency; the amount comes from the
    // target itself.
    const PopulationShop* row =
        BattleConfigManager::Instance().GetPopulationShopDataByLevel(target.vo->population_level());
    if (!row) return Refusal::not_allowed_in_level;
    const int32_t price = target.vo->GetRefreshShopPrice();
    StatisticsManager::Instance().AddRefreshShopCostGold(session_id, price);
    // A free draw never reaches Pay, since && stops at the first false. Otherwise the target pays,
    // not the sender: a companion's shop is filled from the companion's own means. If those fall
    // short, the offer stays as it was.
    if (!target.vo->refresh_shop_is_free && !target.vo->Pay(row->type, price)) return TooPoor(row->type);
    FillShop(*target.vo, heros_id);
    // Comes after the shop is filled, so whatever reacts to the refresh finds the new heroes.
    target.vo->trigger_dispatch.DoPlayerHeroShopRefresh();
    actor.Tell(EVENT_DEFINE::REFRESH_PLAYER_SHOP);
    actor.Refresh();
    return Refusal::none;
}

// The hero comes however full the field is.
Refusal InGameShopManager::GuideMakeHero(int32_t session_id, int32_t skin_id, int32_t star,
                                         const std::vector<int32_t>& ditailist) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!IsHero(skin_id) || star < 0 || star > BATTLE_DEFINE::HERO_MAX_STAR) return Refusal::no_such_thing;
    // The order of the list is the order of preference: with pads 4, 7 and 9 and only 4 taken, the
    // hero goes on 7. An empty list ends like one where nothing is free.
    const auto pad = std::find_if(ditailist.begin(), ditailist.end(), [](int32_t index) {
        return PlayerInGameManager::Instance()->ThisDitaiCanPut(index);
    });
    if (pad == ditailist.end()) return Refusal::pad_taken;
    // Only the pad just found is tested. If it doesn't exist, the step is refused and the later
    // ones aren't tried.
    if (!DitaiManager::Instance().Has(*pad)) return Refusal::no_such_thing;
    // The list of permitted heroes counts only for players who have such a condition; for others
    // the hero passes unasked.
    if (actor.vo->HasHeroCondition() && !actor.vo->IsHeroCanPut(skin_id))
        return Refusal::not_allowed_in_level;
    const int32_t smid = MakeHeroGoBattle(session_id, {.skin_id = skin_id,
                                                       .star = star,
                                                       .level = actor.vo->GetHeroLevel(skin_id),
                                                       .quality = actor.vo->GetHeroQuality(skin_id),
                                                       .ditai_index = *pad});
    // Can be dereferenced because IsHero has already refused unknown skins above.
    const HeroDataVO& config = *HeroConfigManager::Instance().GetHeroData(skin_id);
    ShowPlaced(actor, smid, config, *pad);
    actor.Tell(EVENT_DEFINE::REFRESH_HERO_GROUND);
    actor.Refresh();
    StatisticsManager::Instance().AddUseHeroCount(session_id, config.colour);
    return Refusal::none;
}

Refusal InGameShopManager::GuideMakeTaskHero(int32_t session_id, int32_t hero_id) {
    const Actor actor(session_id);
    // A cast of null gives null, so this one test covers a missing player and one who isn't in the
    // prologue.
    auto* player = dynamic_cast<SingleProloguePlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    if (!IsHero(hero_id)) return Refusal::no_such_thing;
    player->guide_add_heros.Add(hero_id);
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::GuideReceiveTaskHero(int32_t session_id, int32_t hero_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<SingleProloguePlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    const auto waiting = player->guide_add_heros.GetReadOnlyArray();
    if (hero_index < 0 || hero_index >= waiting.Count()) return Refusal::not_on_offer;
    // The hero leaves the waiting list only after the bench has taken him. With a full bench he
    // keeps waiting and can be received later.
    if (!player->AddToHeroBackpack(waiting[hero_index])) return Refusal::bench_full;
    player->guide_add_heros.RemoveAt(hero_index);
    actor.Refresh();
    return Refusal::none;
}

// What is no command.

Refusal InGameShopManager::TutotialMakeEnemy(int32_t session_id, const WaveSVO& wave) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    // An unknown enemy is refused here, before the wave maker of the player's mode gets the wave.
    if (!BattleConfigManager::Instance().GetEnemyDataByID(wave.enemy_id)) return Refusal::no_such_thing;
    WaveMaker::Of(actor.vo->game_mode)->TutotialCommondDoMakeEnemy(session_id, wave);
    return Refusal::none;
}

Refusal InGameShopManager::TutotialWaveMakeEnemy(int32_t session_id, const WaveSVO& wave,
                                                 int32_t time_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!BattleConfigManager::Instance().GetEnemyDataByID(wave.enemy_id)) return Refusal::no_such_thing;
    WaveMaker::Of(actor.vo->game_mode)->TutotialWaveDoMakeEnemy(session_id, wave, time_index);
    return Refusal::none;
}

Refusal InGameShopManager::TutotialChanllengeMakeEnemy(int32_t session_id, int32_t type) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!BattleConfigManager::Instance().GetChanllengeConfigVO(type)) return Refusal::not_on_offer;
    // Adding 0 levels keeps a gift from making the next paid challenge harder. No payment is taken
    // on this path, so the type only has to exist.
    return CallCoopChallenge(actor, type, 0, given);
}

Refusal InGameShopManager::PVPTutotialChanllengeMakeEnemy(int32_t session_id, int32_t type) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!BattleConfigManager::Instance().GetChanllengeConfigVO(type)) return Refusal::not_on_offer;
    // As in the paid duel, the level is not used for the enemies; here the wave is fixed at 1.
    return CallChallenge(actor, type, 0, given, [&](int32_t) {
        EVENT_DEFINE::PVP_MAKE_SP_ENEMY_GROUP.Raise(
            {.session_id = session_id, .type = type, .wave_index = 1, .is_blue = actor.IsLocal()});
    });
}

Refusal InGameShopManager::TutotialGoToBattle(int32_t session_id, int32_t skin_id, int32_t level,
                                              int32_t quality_level, int32_t ditai_index) {
    constexpr int32_t qualities_a_star = 2;
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!IsHero(skin_id) || !DitaiManager::Instance().Has(ditai_index)) return Refusal::no_such_thing;
    // Two qualities make one star, in whole numbers: 1 and 2 give star 0, 3 and 4 give star 1, 5
    // gives star 2. Quality 0 would give -1, which the clamp below lifts to 0, and high qualities
    // stop at HERO_MAX_STAR.
    const int32_t star = (quality_level + 1) / qualities_a_star - 1;
    const int32_t smid =
        MakeHeroGoBattle(session_id, {.skin_id = skin_id,
                                      .star = std::clamp(star, 0, BATTLE_DEFINE::HERO_MAX_STAR),
                                      .level = level,
                                      .quality = quality_level,
                                      .ditai_index = ditai_index});
    ShowLive(EVENT_DEFINE::HERO_MODE_ADD, smid);
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

Refusal InGameShopManager::PVPTutotialGoToBattle(int32_t session_id, int32_t skin_id, int32_t level,
                                                 int32_t quality_level, int32_t ditai_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    // The hero needs at least his own population to be left: with 2 left, one who takes 3 is
    // refused and one who takes 2 comes. An unknown hero skips this test and is refused by the
    // call below.
    if (hero && actor.vo->population < hero->population) return Refusal::population_full;
    return TutotialGoToBattle(session_id, skin_id, level, quality_level, ditai_index);
}

Refusal InGameShopManager::TutorialSellHeroFromBattle(int32_t session_id, int32_t hero_config) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    // Takes the match nearest the front of the field. If heroes 11 and 13 are of this kind, 11 is
    // sold, while TutorialLoadEquipment would dress 13.
    const auto hero = FindOnField(actor.vo->heroInBattleSMID.GetReadOnlyArray(), hero_config);
    return hero ? SellHeroFromBattle(session_id, hero->SMID()) : Refusal::no_such_thing;
}

// The latest hero of this kind wears it.
Refusal InGameShopManager::TutorialLoadEquipment(int32_t session_id, int32_t hero_config,
                                                 int32_t equip_config_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const Equipment item = CreatEqipment(equip_config_id, TutorialGuidUtils::GetGUID);
    if (!item) return Refusal::no_such_thing;
    // The item is added before a hero is looked for, so it stays with the player even when the
    // answer is a refusal.
    actor.vo->equipment_backpack.Add(item);
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    // The list is copied back to front so that FindOnField meets the last hero first. The
    // parentheses matter: with braces, the vector would hold the two iterators instead of the
    // smids between them.
    const auto hero = FindOnField(
        std::vector(std::make_reverse_iterator(field.end()), std::make_reverse_iterator(field.begin())),
        hero_config);
    if (!hero) return Refusal::no_such_thing;
    return usual_wardrobe.Load(actor, hero->SMID(), item->smid, -1);
}

Refusal InGameShopManager::TutorialChangeHero(int32_t session_id, const std::vector<int32_t>& hero_ids) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    // One unknown id refuses the whole list before the map is touched. An empty list passes and
    // changes nothing.
    if (!std::all_of(hero_ids.begin(), hero_ids.end(), IsHero)) return Refusal::no_such_thing;
    actor.vo->gve_hero_map.Change([&](PlayerInGameVO::GrownHeroes& heroes) {
        for (const int32_t id : hero_ids) {
            // The key is the original hero, not the skin, so of two skins of one hero the later in
            // the list replaces the earlier.
            heroes[HeroUtils::GetHeroOriginalId(id)] = std::make_shared<const HeroInfoVO>(id, 0, 0);
        }
    });
    return Refusal::none;
}

Refusal InGameShopManager::TutorialGVELoadBuyHeroCard(int32_t session_id,
                                                      const std::vector<int32_t>& heros_id) {
    if (!std::all_of(heros_id.begin(), heros_id.end(), IsHero)) return Refusal::no_such_thing;
    // Fills the same places as TutorialMakeHeroShop, but takes no payment and doesn't set off the
    // triggers for a refreshed shop.
    return ChangePlayer(session_id, [&](PlayerInGameVO& player) { FillShop(player, heros_id); });
}

namespace command_rows {

// The modes differ by row: the setters work in the prologue and the coop tutorial, the challenge
// only in the latter, and the shop and guide steps only in the prologue.
constexpr CommandRow tutorial_rows[] = {
    {command::tutorial_gve_challenge, gve_tutorial, cmd<&InGameShopManager::TutorialGveChanllenge>},
    {command::tutorial_set_gold, prologue | gve_tutorial, cmd<&InGameShopManager::TutorialSetGold>},
    {command::tutorial_set_soul, prologue | gve_tutorial, cmd<&InGameShopManager::TutorialSetSoul>},
    {command::tutorial_set_population, prologue | gve_tutorial,
     cmd<&InGameShopManager::TutorialSetPopulation>},
    {command::tutorial_set_shop, prologue, cmd<&InGameShopManager::TutorialMakeHeroShop>},
    {command::guide_make_hero, prologue, cmd<&InGameShopManager::GuideMakeHero>},
    {command::guide_make_task_hero, prologue, cmd<&InGameShopManager::GuideMakeTaskHero>},
    {command::guide_receive_task_hero, prologue, cmd<&InGameShopManager::GuideReceiveTaskHero>},
};
// Needs extern, as a const here would otherwise stay private to this file.
extern const CommandRows tutorial = tutorial_rows;

}  // namespace command_rows

}  // namespace game
