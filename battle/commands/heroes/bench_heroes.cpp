#include "battle/commands/heroes/bench_heroes.h"

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_place.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_utils.h"

// What players do with the heroes from their bench: place and merge them, move them, and sell them again.
namespace game {

using engine::Shared;

namespace {

constexpr int32_t all_stars_emoji = 4;

// Where heroes get their stars two at a time.
constexpr uint32_t quick_modes = ModeFamily::prologue | ModeFamily::bsyz;

// Where the rest of the battle doesn't hear of heroes that are sold.
constexpr uint32_t modes_without_sales = ModeFamily::prologue | ModeFamily::endless | ModeFamily::versus;

// Nobody waits for such a hero any more.
void CelebrateAllStars(const Actor& actor, const BasicHero& hero) {
    if (hero.star != BATTLE_DEFINE::HERO_MAX_STAR) return;
    if (actor.vo->IsNeedHero(hero.skin_id)) {
        actor.vo->RemoveNeedHero(hero.skin_id);
        Show(EVENT_DEFINE::BATTLE_TIP_WISH_HERO_TIPS, actor.session_id, hero.skin_id, 0);
    }
    ShowLive(EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(actor.session_id), all_stars_emoji);
}

void ShowMerged(const Actor& actor, const BasicHero& hero) {
    if (!actor.IsLocal()) return;
    ShowLive(EVENT_DEFINE::BATTLE_TIP_LEVEL_UP_IN_BATTLE_AND_BACK_PACK, hero.skin_id, hero.SMID(),
             hero.star.Get(), hero.is_blue_team, hero.hero_pos->x, hero.hero_pos->z);
}

// The better of two items of a kind is worn.
void HandDownEquipment(int32_t session_id, const BasicHero& from, const BasicHero& to) {
    const auto worn = to.equipment_backpack.GetReadOnlyArray();
    const auto items = from.equipment_backpack.GetReadOnlyArray();
    for (int32_t i = items.Count() - 1; i >= 0; --i) {
        const Equipment item = items[i];
        InGameShopManager::UnLoadEquipment(session_id, from.SMID(), item->smid);
        const Equipment same =
            worn.Find([&](const Equipment& other) { return other->equip_index == item->equip_index; });
        if (!same) {
            InGameShopManager::LoadEquipment(session_id, to.SMID(), item->smid, -1);
        } else if (same->level < item->level) {
            InGameShopManager::LoadEquipment(session_id, to.SMID(), item->smid, same->smid);
        }
    }
}

// The hero is made anew where it comes down, unless it has gone meanwhile.
void Land(int32_t session_id, int32_t hero_smid, int32_t ditai_index) {
    const Actor actor(session_id);
    PlayerInGameManager::Instance()->jump_target_ditai_list.Remove(ditai_index);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return;
    const Outfit outfit(*hero);
    InGameShopManager::ClearHeroFromBattle(session_id, hero_smid, true);
    const auto dress = [&](BasicHero& landed) { outfit.PutOn(session_id, landed.SMID()); };
    const int32_t smid =
        InGameShopManager::MakeHeroGoBattle(session_id, {.skin_id = hero->skin_id,
                                                         .star = hero->star,
                                                         .level = actor.vo->GetHeroLevel(hero->skin_id),
                                                         .quality = actor.vo->GetHeroQuality(hero->skin_id),
                                                         .ditai_index = ditai_index,
                                                         .onGotoBattle = dress});
    ShowLive(EVENT_DEFINE::HERO_MODE_ADD, smid);
    actor.vo->RefreshEquipment();
}

}  // namespace

Refusal InGameShopManager::GoBattleFromBackPack(int32_t session_id, int32_t backpack_index,
                                                int32_t ditai_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto bench = actor.vo->hero_backpack.GetReadOnlyArray();
    if (backpack_index < 0 || backpack_index >= bench.Count()) return Refusal::no_such_thing;
    const int32_t skin_id = bench[backpack_index];
    if (const Refusal refusal = WhyNotPlace(actor, skin_id, ditai_index); refusal != Refusal::none)
        return refusal;
    if (!actor.vo->IsHeroCanPut(skin_id)) return Refusal::not_allowed_in_level;
    actor.vo->hero_backpack.Set(backpack_index, PlayerInGameVO::empty_place);
    const int32_t smid = MakeHeroGoBattle(session_id, {.skin_id = skin_id,
                                                       .level = actor.vo->GetHeroLevel(skin_id),
                                                       .quality = actor.vo->GetHeroQuality(skin_id),
                                                       .ditai_index = ditai_index});
    const HeroDataVO& config = *HeroConfigManager::Instance().GetHeroData(skin_id);
    ShowPlaced(actor, smid, config, ditai_index);
    actor.Tell(EVENT_DEFINE::REFRESH_HERO_GROUND);
    actor.Refresh();
    StatisticsManager::Instance().AddUseHeroCount(session_id, config.colour);
    return Refusal::none;
}

// Each star is worth another hero.
Refusal InGameShopManager::SellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_in_battle_sm_id) : nullptr;
    if (!hero || !hero->heroConfigData) return actor.WhyNotOwn(hero_in_battle_sm_id);
    const int32_t star = hero->star;
    actor.vo->SetGold(actor.vo->gold() + HeroPrices::FieldSale(*actor.vo, *hero));
    if (BaseGameDataInBattleManager* pool = BaseGameDataInBattleManager::Of(actor.vo->game_mode)) {
        pool->AddHeroInPool(hero->skin_id, hero->star + 1);
    }
    ClearHeroFromBattle(session_id, hero_in_battle_sm_id);
    if (!IsMode(actor.vo->game_mode, modes_without_sales)) EVENT_DEFINE::SELL_HERO(session_id).Raise(star);
    actor.Tell(EVENT_DEFINE::REFRESH_HERO_GROUND);
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::SellAllHero(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    for (int32_t i = field.Count() - 1; i >= 0; --i) SellHeroFromBattle(session_id, field[i]);
    actor.Refresh();
    return Refusal::none;
}

int32_t InGameShopManager::StarsOfCard(GameMode mode) {
    return IsMode(mode, quick_modes) ? 2 : 1;
}

Refusal InGameShopManager::LevelUpInBattleAndBackPack(int32_t session_id, int32_t backpack_index,
                                                      int32_t hero_in_battle_field_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto bench = actor.vo->hero_backpack.GetReadOnlyArray();
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    if (backpack_index < 0 || backpack_index >= bench.Count()) return Refusal::no_such_thing;
    if (hero_in_battle_field_index < 0 || hero_in_battle_field_index >= field.Count())
        return Refusal::no_such_thing;
    const Shared<BasicHero> hero = actor.OwnHero(field[hero_in_battle_field_index]);
    if (!hero || !hero->heroConfigData) return Refusal::no_such_thing;
    if (!HeroUtils::HeroCanLevelUp(hero->heroConfigData->index, bench[backpack_index]))
        return Refusal::not_alike;

    actor.vo->hero_backpack.Set(backpack_index, PlayerInGameVO::empty_place);
    hero->SetStar(hero->star + StarsOfCard(actor.vo->game_mode));
    if (!IsMode(actor.vo->game_mode, quick_modes)) {
        EVENT_DEFINE::ENDLESS_HERO_STAR_UP.Raise(session_id);
    }
    CelebrateAllStars(actor, *hero);
    StarsChanged(actor, *hero);
    ShowMerged(actor, *hero);
    return Refusal::none;
}

Refusal InGameShopManager::LevelUpBattleAndBattle(int32_t session_id, int32_t level_up_hero_smid,
                                                  int32_t destory_hero_smid) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const Shared<BasicHero> kept = actor.OwnHero(level_up_hero_smid);
    const Shared<BasicHero> consumed = actor.OwnHero(destory_hero_smid);
    if (!kept || !kept->heroConfigData) return actor.WhyNotOwn(level_up_hero_smid);
    if (!consumed || !consumed->heroConfigData) return actor.WhyNotOwn(destory_hero_smid);
    const bool are_alike = kept->heroConfigData->index == consumed->heroConfigData->index;
    if (!are_alike || kept == consumed) return Refusal::not_alike;

    kept->SetStar(kept->star + consumed->star + 1);
    CelebrateAllStars(actor, *kept);
    actor.vo->population += kept->heroConfigData->population;
    HandDownEquipment(session_id, *consumed, *kept);
    actor.Raise(EVENT_DEFINE::HERO_OUT_GROUND_CALL_BACK, *consumed);
    ClearHeroInBattleVO(actor, *consumed);
    ShowRoomLeft(actor, *consumed);
    StarsChanged(actor, *kept);
    ShowMerged(actor, *kept);
    return Refusal::none;
}

Refusal InGameShopManager::ChangeHeroPositionInBattle(int32_t session_id, int32_t hero_smid,
                                                      int32_t ditai_index) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    if (!DitaiManager::Instance().Has(ditai_index)) return Refusal::no_such_thing;
    if (const Refusal refusal = actor.vo->WhyNotChangePos(); refusal != Refusal::none) return refusal;
    PlayerInGameManager& players = *PlayerInGameManager::Instance();
    if (!players.ThisDitaiCanPut(ditai_index)) return Refusal::pad_taken;
    players.jump_target_ditai_list.Add(ditai_index);
    actor.vo->UseChangePos();
    hero->SetState(BasicHero::HERO_STATE_JUMP, {ditai_index});
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + BasicHero::JUMP_FINISH_TIME,
                                            [=] { Land(session_id, hero_smid, ditai_index); });
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow bench_heroes_rows[] = {
    {command::sell_hero_from_battle, coop & ~jskp, cmd<&InGameShopManager::SellHeroFromBattle>},
    {command::shangzhen_from_backpack, coop | versus, cmd<&InGameShopManager::GoBattleFromBackPack>},
    {command::hero_in_battle_field_and_backpack_levelup, coop | versus,
     cmd<&InGameShopManager::LevelUpInBattleAndBackPack>},
    {command::hero_in_battle_field_and_battle_levelup, versus | gve | endless | mgve | raid | prologue,
     cmd<&InGameShopManager::LevelUpBattleAndBattle>},
    {command::change_hero_position_from_battle, gve | endless | raid | prologue,
     cmd<&InGameShopManager::ChangeHeroPositionInBattle>},
};
extern const CommandRows bench_heroes = bench_heroes_rows;

}  // namespace command_rows

}  // namespace game
