#include "battle/commands/heroes/hero_shop.h"

#include <algorithm>
#include <set>
#include <utility>

#include "base/fake_random.h"
#include "base/string_data.h"
#include "battle/combat/effect_events.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/tower_players.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/constants/battle_game_utils.h"
#include "config/constants/hero_colour.h"
#include "config/constants/shared_events.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"

// The hero shop, and the bench that its heroes come to.
namespace game {

using tolvi::FakeRandom;

namespace {

// Players and triggers may name what does not exist.
bool IsHero(int32_t skin_id) {
    return HeroConfigManager::Instance().HasHero(skin_id);
}

constexpr int32_t sell_sound = SOUND_DEFINE::function_maichuwujiang;

void ShowBought(const Actor& actor, const HeroDataVO& hero, int32_t skin_id) {
    if (!actor.IsLocal()) return;
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    std::string name(texts.GetString(FieldOf(skin, &SkinDataVO::name)));
    // Red heroes have none.
    const std::string_view color = BattleGameUtils::GetHeroColor(hero.colour);
    if (!color.empty()) name = BattleGameUtils::GetColorStr(color, name);
    Show(EVENT_DEFINE::TIPS, name + texts.GetString("GVE_WARNING_02"));
    TellTutorial(actor.session_id, EVENT_DEFINE::TUTORIAL_BACKPACK_HERO, actor.vo->HeroesOnBench());
}

// New heroes for all places, each of them once, and none of those that are left out. Red heroes that were
// earned meanwhile come first.
void DrawHeroes(PlayerInGameVO& player, int32_t level, const std::set<int32_t>& left_out = {}) {
    BaseGameDataInBattleManager* pool = BaseGameDataInBattleManager::Of(player.game_mode);
    const auto take_from_pool = [&](int32_t skin_id) {
        if (pool) pool->RemoveHeroInPool(skin_id);
    };
    EmptyShop(player);
    const int32_t lucky = player.UpdateLucky(level);
    BaseGameDataInBattleManager::CardTiers cards = player.GetCardPool(ModeFamily::with_cards);
    for (std::vector<int32_t>& tier : cards) {
        std::erase_if(tier, [&](int32_t card) { return card == lucky || left_out.contains(card); });
    }
    const std::vector<int32_t> odds = player.GetProbabilityCorrection(
        level,
        static_cast<int32_t>(cards.size() > HeroColour::orange ? cards[HeroColour::orange].size() : 0));
    const int32_t places = player.hero_shop.Count();
    bool has_red = false;
    for (int32_t place = lucky == -1 ? 0 : 1; place < places; ++place) {
        const int32_t colour = DrawPlace(odds);
        std::vector<int32_t>* of_colour = CardsUpTo(cards, colour);
        if (!of_colour) {
            player.hero_shop.Set(place, {});
            continue;
        }
        const auto card = of_colour->begin() + FakeRandom::Range(0, static_cast<int32_t>(of_colour->size()));
        player.hero_shop.Set(place, {.hero_skin_id = *card});
        take_from_pool(*card);
        of_colour->erase(card);
        has_red = has_red || of_colour == &cards[HeroColour::red];
    }
    const auto reserve = player.red_card_reserve_pool.GetReadOnlyArray();
    if (ItemAt(odds, HeroColour::red) <= 0 || !player.enable_red_card_reserve_refresh || reserve.Count() == 0)
        return;
    if (!has_red && places > 0) {
        const int32_t card = FakeRandom::Range(0, reserve.Count());
        const int32_t place = FakeRandom::Range(0, places);
        player.hero_shop.Set(place, {.hero_skin_id = reserve[card]});
        take_from_pool(reserve[card]);
    }
    player.red_card_reserve_pool.Clear();
}

// Guild skills may add to the offers of a duel: to one a hero from its bonds, and to one the same hero again.
// Both look at the offers as they were drawn, so on the same one only the second counts.
void AddGifts(PlayerInGameVO& player) {
    const auto offers = player.hero_shop.GetReadOnlyArray();
    BaseGameDataInBattleManager* pool = BaseGameDataInBattleManager::Of(player.game_mode);
    if (!pool || offers.Count() == 0) return;
    // An empty place without luck.
    const auto draw = [&](std::string_view guild_skill, int32_t& place) -> HeroShopVO {
        const engine::Fixed chance = player.GetGuildSkillLevelEffect(guild_skill);
        if (chance <= 0 || !FakeRandom::IsInRandom0_100(chance * 100)) return {};
        place = FakeRandom::Range(0, offers.Count());
        return offers[place];
    };
    int32_t place = 0;
    if (HeroShopVO offer = draw("guild_skill_8", place); !offer.IsEmpty()) {
        const HeroConfigManager& heroes = HeroConfigManager::Instance();
        const std::string* bond =
            DrawOne(FieldOf(heroes.GetHeroData(offer.hero_skin_id), &HeroDataVO::fetters_id));
        std::vector<int32_t> partners =
            FieldOf(bond ? heroes.GetFettersData(*bond) : nullptr, &FettersDataVO::hero_compose);
        std::erase_if(partners,
                      [&](int32_t hero) { return HeroUtils::IsSameHero(hero, offer.hero_skin_id); });
        if (const int32_t* partner = bond ? DrawOne(partners) : nullptr) {
            pool->RemoveHeroInPool(*partner);
            offer.skill_add_fettrs_hero_id = *partner;
            player.hero_shop.Set(place, offer);
        }
    }
    if (HeroShopVO offer = draw("guild_skill_9", place); !offer.IsEmpty()) {
        pool->RemoveHeroInPool(offer.hero_skin_id);
        offer.skill_add_hero_id = offer.hero_skin_id;
        player.hero_shop.Set(place, offer);
    }
}

int32_t ShopLevel(const PlayerInGameVO& player) {
    return player.population_level() + player.GetBuffValue(TriggerBuffType::store_hero_level_up).ToInt();
}

// The original ids of all on the field who have all their stars.
std::set<int32_t> FinishedHeroes(const PlayerInGameVO& player) {
    std::set<int32_t> finished;
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->star >= BATTLE_DEFINE::HERO_MAX_STAR) finished.insert(hero->hero_original_id);
    }
    return finished;
}

// Whether a hero is offered that the player waits for, also where only a card lets him buy. In duels nobody
// wishes for heroes.
bool HasWanted(const PlayerInGameVO& player) {
    const bool has_wishes = !IsMode(player.game_mode, ModeFamily::versus);
    return std::ranges::any_of(player.hero_shop.GetReadOnlyArray(), [&](const HeroShopVO& offer) {
        const int32_t skin_id = offer.hero_skin_id;
        return !offer.IsEmpty() &&
               (player.lineup_hero_info_map.Has(HeroUtils::GetHeroOriginalId(skin_id)) ||
                (has_wishes && player.IsNeedHero(skin_id))) &&
               !IsPassedOver(player, skin_id);
    });
}

// Whether a lesson decides what the player may buy. That of the prologue leaves him free.
bool IsTaught(const PlayerInGameVO& player) {
    return BattleTutorialManager::Instance().isRuning && !IsMode(player.game_mode, ModeFamily::prologue);
}

}  // namespace

bool IsPassedOver(const PlayerInGameVO& player, int32_t skin_id) {
    return (player.is_filter || IsMode(player.game_mode, ModeFamily::versus)) &&
           FinishedHeroes(player).contains(HeroUtils::GetHeroOriginalId(skin_id));
}

void EmptyShop(PlayerInGameVO& player, int32_t bought_skin_id) {
    BaseGameDataInBattleManager* pool = BaseGameDataInBattleManager::Of(player.game_mode);
    const int32_t places = player.hero_shop.Count();
    for (int32_t place = 0; place < places; ++place) {
        const HeroShopVO offer = player.hero_shop[place];
        player.hero_shop.Set(place, {});
        if (!pool || offer.IsEmpty() || offer.hero_skin_id == bought_skin_id) continue;
        for (const int32_t skin_id :
             {offer.hero_skin_id, offer.skill_add_fettrs_hero_id, offer.skill_add_hero_id}) {
            if (skin_id != -1) pool->AddHeroInPool(skin_id, 1);
        }
    }
    player.shop_share_index = -1;
}

std::vector<int32_t>* CardsUpTo(BaseGameDataInBattleManager::CardTiers& cards, int32_t colour) {
    for (int32_t tier = std::min(colour, static_cast<int32_t>(cards.size()) - 1); tier >= 0; --tier) {
        if (!cards[static_cast<size_t>(tier)].empty()) return &cards[static_cast<size_t>(tier)];
    }
    return nullptr;
}

std::vector<int32_t> ChancesWith(const BaseGameDataInBattleManager::CardTiers& cards,
                                 std::vector<int32_t> chances) {
    for (size_t colour = std::min(cards.size(), chances.size()); colour-- > 1;) {
        if (cards[colour].empty()) chances[colour - 1] += std::exchange(chances[colour], 0);
    }
    return chances;
}

// Whoever cannot pay gets nothing, though the price is counted.
Refusal InGameShopManager::RefreshHeroShop(int32_t session_id, bool is_auto, bool /*is_free*/) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    PlayerInGameVO& player = *actor.vo;
    if (IsTaught(player) && !BattleTutorialManager::Instance().isCanRefreshShop) return Refusal::none;
    const PopulationShop* row =
        BattleConfigManager::Instance().GetPopulationShopDataByLevel(player.population_level());
    if (!row) return Refusal::not_allowed_in_level;
    const int32_t price = player.GetRefreshShopPrice();
    StatisticsManager::Instance().AddRefreshShopCostGold(session_id, price);
    if (!player.refresh_shop_is_free && !player.Pay(row->type, price)) return Refusal::none;

    const int32_t level = ShopLevel(player);
    DrawHeroes(player, level);
    if (IsMode(player.game_mode, ModeFamily::versus)) AddGifts(player);
    player.shop_share_index = -1;
    if (!IsMode(player.game_mode, ModeFamily::mgve)) player.trigger_dispatch.DoPlayerHeroShopRefresh();
    if (is_auto) {
        const float answer = HasWanted(player) ? -1.0F : 0.5F;  // seconds until the next one
        Show(EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(session_id, level), answer);
        Show(EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(session_id), answer);
    }
    actor.Tell(EVENT_DEFINE::REFRESH_PLAYER_SHOP);
    actor.Refresh();
    return Refusal::none;
}

// Free, and without those who have all their stars already.
Refusal InGameShopManager::JSKPRefreshHeroShop(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    PlayerInGameVO& player = *actor.vo;
    if (!BattleConfigManager::Instance().GetPopulationShopDataByLevel(player.population_level()))
        return Refusal::not_allowed_in_level;
    DrawHeroes(player, ShopLevel(player), FinishedHeroes(player));
    player.trigger_dispatch.DoPlayerHeroShopRefresh();
    actor.Tell(EVENT_DEFINE::REFRESH_PLAYER_SHOP);
    actor.Refresh();
    return Refusal::none;
}

// One purchase empties the shop.
Refusal InGameShopManager::BuyHero(int32_t session_id, int32_t skin_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->HeroBackpackIsFull()) return Refusal::bench_full;
    const HeroShopVO offer = actor.vo->GetHeroShopVO(skin_id);
    const HeroDataVO* hero = offer.IsEmpty() ? nullptr : HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!hero) return Refusal::not_on_offer;
    const int32_t full_price = HeroPrices::Purchase(*actor.vo, *hero);
    const int32_t price = offer.half_fare ? full_price / 2 : full_price;
    if (!actor.vo->Pay(static_cast<int32_t>(BattleCurrencyType::gold), price)) return Refusal::no_gold;
    StatisticsManager::Instance().BuyHeroCostGold(session_id, price);
    actor.vo->AddToHeroBackpack(skin_id);
    EmptyShop(*actor.vo, skin_id);
    if (offer.IsTianXuanZhiRen()) {
        const HeroDataVO* partner = HeroConfigManager::Instance().GetHeroData(offer.skill_add_fettrs_hero_id);
        if (partner) actor.vo->AddToHeroBackpack(partner->hero_config_id);
    }
    if (offer.IsZaiLaiYIPing()) actor.vo->AddToHeroBackpack(skin_id);
    actor.Refresh();
    ShowBought(actor, *hero, skin_id);
    return Refusal::none;
}

Refusal InGameShopManager::JSKPBuyHero(int32_t session_id, int32_t skin_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const HeroDataVO* hero = actor.vo->GetHeroShopVO(skin_id).IsEmpty()
                                 ? nullptr
                                 : HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!hero) return Refusal::not_on_offer;
    actor.vo->AddToHeroBackpack(skin_id);
    EmptyShop(*actor.vo, skin_id);
    actor.Refresh();
    ShowBought(actor, *hero, skin_id);
    return Refusal::none;
}

Refusal InGameShopManager::BuySpecialHeroShop(int32_t session_id, int32_t skin_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->HeroBackpackIsFull()) return Refusal::bench_full;
    const HeroDataVO* hero = actor.vo->special_hero_shop.Contains(skin_id)
                                 ? HeroConfigManager::Instance().GetHeroData(skin_id)
                                 : nullptr;
    if (!hero) return Refusal::not_on_offer;
    const int32_t price = HeroPrices::SpecialPurchase(*actor.vo, *hero);
    if (!actor.vo->Pay(static_cast<int32_t>(BattleCurrencyType::gold), price)) return Refusal::no_gold;
    StatisticsManager::Instance().BuyHeroCostGold(session_id, price);
    actor.vo->AddToHeroBackpack(skin_id);
    actor.vo->special_hero_shop.Clear();
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::SellHeroFromBackPack(int32_t session_id, int32_t backpack_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto bench = actor.vo->hero_backpack.GetReadOnlyArray();
    if (backpack_index < 0 || backpack_index >= bench.Count()) return Refusal::no_such_thing;
    const int32_t skin_id = bench[backpack_index];
    const HeroDataVO* hero =
        skin_id == PlayerInGameVO::empty_place ? nullptr : HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!hero) return Refusal::no_such_thing;
    actor.vo->SetGold(actor.vo->gold() + HeroPrices::Sale(*actor.vo, *hero, 1));
    if (BaseGameDataInBattleManager* pool = BaseGameDataInBattleManager::Of(actor.vo->game_mode))
        pool->AddHeroInPool(skin_id, 1);
    actor.vo->hero_backpack.Set(backpack_index, PlayerInGameVO::empty_place);
    const bool is_duel = IsMode(actor.vo->game_mode, ModeFamily::versus);
    if (!is_duel) EVENT_DEFINE::SELL_HERO(session_id).Raise(0);
    actor.Refresh();
    if (!is_duel && actor.IsLocal()) ShowLive(EVENT_DEFINE::EVENT_SOUND_PLAY_SFX, sell_sound);
    return Refusal::none;
}

Refusal InGameShopManager::UpdateNeedHero(int32_t session_id, int32_t hero_config_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!IsHero(hero_config_id)) return Refusal::no_such_thing;
    const bool was_wanted = actor.vo->IsNeedHero(hero_config_id);
    if (was_wanted) {
        actor.vo->RemoveNeedHero(hero_config_id);
    } else {
        actor.vo->AddNeedHero(hero_config_id);
    }
    const bool is_last = actor.vo->need_heros.Get()->size() >= PlayerInGameVO::most_wishes;
    if (was_wanted || !is_last) {
        Show(EVENT_DEFINE::BATTLE_TIP_WISH_HERO_TIPS, session_id, hero_config_id, was_wanted ? 0 : 1);
    }
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::UpdateFilterFullStar(int32_t session_id, bool is_filter) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    actor.vo->is_filter = is_filter;
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::UpdateHeroReplace(int32_t session_id, int32_t hero_backpack_index,
                                             int32_t hero_replace_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    HeroReplacement& offer = actor.vo->hero_replacement;
    const bool is_offered = offer.place == hero_backpack_index &&
                            std::ranges::find(offer.heroes, hero_replace_id) != offer.heroes.end();
    // The card may have been sold or put onto the field meanwhile.
    if (!is_offered || actor.vo->hero_backpack[offer.place] != offer.card) return Refusal::not_on_offer;
    offer = {};
    actor.vo->hero_backpack.Set(hero_backpack_index, hero_replace_id);
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::LevelUpPopulation(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const int32_t level = actor.vo->population_level();
    constexpr int32_t limit_of_tutorials = 10;
    const int32_t limit = IsTaught(*actor.vo)
                              ? limit_of_tutorials
                              : FieldOf(config.GetBattleConfigVO(), &BattleConfigVO::population_limit);
    if (level >= limit || config.PoplationIsHighestLevel(level)) return Refusal::highest_level;
    return actor.vo->PopLevelUp();
}

// What triggers do with cards.

int32_t InGameShopManager::PutHeroCardInHand(int32_t session_id, int32_t hero_config_id) {
    const Actor actor(session_id);
    if (!actor || !IsHero(hero_config_id)) return 0;
    if (!actor.vo->AddToHeroBackpack(actor.vo->GetCurrentHeroIDBySkinID(hero_config_id))) {
        if (actor.IsLocal())
            Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("GVE_WARNING_06"));
        return 0;
    }
    actor.Refresh();
    return 1;
}

int32_t InGameShopManager::PutHeroCardInHandByColor(int32_t session_id, int32_t color) {
    const Actor actor(session_id);
    if (!actor) return 0;
    BaseGameDataInBattleManager::CardTiers cards =
        actor.vo->GetCardPool(ModeFamily::with_cards & ~ModeFamily::bsyz);
    const std::vector<int32_t>* of_colour = CardsUpTo(cards, color);
    const bool is_colour = color <= HeroColour::red;
    return is_colour && of_colour ? PutHeroCardInHand(session_id, *DrawOne(*of_colour)) : 0;
}

int32_t InGameShopManager::ChangeCardPool(int32_t session_id, int32_t remove_hero_config_id,
                                          int32_t new_hero_config_id) {
    const Actor actor(session_id);
    if (!actor) return 0;
    if (auto* climber = dynamic_cast<TowerPlayerInGameVO*>(actor.vo)) {
        climber->ChangeCardPool(remove_hero_config_id, new_hero_config_id);
        actor.Refresh();
        return 1;
    }
    BaseGameDataInBattleManager* rules = IsMode(actor.vo->game_mode, ModeFamily::with_cards)
                                             ? BaseGameDataInBattleManager::Of(actor.vo->game_mode)
                                             : nullptr;
    if (!rules) return 0;
    rules->Cards().ChangeCardPool(session_id, remove_hero_config_id, new_hero_config_id);
    return 1;
}

namespace command_rows {

constexpr CommandRow hero_shop_rows[] = {
    {command::refresh_hero_shop, coop & ~jskp, cmd<&InGameShopManager::RefreshHeroShop>},
    {command::jskp_refresh_hero_shop, jskp, cmd<&InGameShopManager::JSKPRefreshHeroShop>},
    {command::buy_hero_shop, coop & ~jskp, cmd<&InGameShopManager::BuyHero>},
    {command::buy_hero_shop, jskp, cmd<&InGameShopManager::JSKPBuyHero>},
    {command::buy_special_hero_shop, versus | gve | endless | mgve | raid,
     cmd<&InGameShopManager::BuySpecialHeroShop>},
    {command::sell_hero_from_backpack, coop, cmd<&InGameShopManager::SellHeroFromBackPack>},
    {command::update_need_hero, coop | versus, cmd<&InGameShopManager::UpdateNeedHero>},
    {command::update_filter_full_star, coop | versus, cmd<&InGameShopManager::UpdateFilterFullStar>},
    {command::hero_replace_select, coop | versus | pve, cmd<&InGameShopManager::UpdateHeroReplace>},
    {command::population_level_up, gve | endless | mgve | raid | prologue | jskp,
     cmd<&InGameShopManager::LevelUpPopulation>},
};
extern const CommandRows hero_shop = hero_shop_rows;

}  // namespace command_rows

}  // namespace game
