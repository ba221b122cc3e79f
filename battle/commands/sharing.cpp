#include "battle/commands/sharing.h"

#include <algorithm>

#include "base/string_data.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/sharing_commands.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/sharing_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/constants/hero_colour.h"
#include "config/constants/shared_events.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/lobby/system_config_manager.h"

// What team mates leave to each other.
namespace game {

namespace {

constexpr int32_t most_shared = 4;  // heroes, and as many items, of a team

// Where red heroes have to be earned before a team mate can give them away, or sell them.
constexpr uint32_t guarded_gifts = ModeFamily::coop & ~ModeFamily::jskp;
constexpr uint32_t guarded_sales = guarded_gifts | ModeFamily::versus;

// Some rooms bar other heroes, too.
Refusal WhyNotFromMate(const PlayerInGameVO& player, int32_t skin_id, uint32_t guarded_modes) {
    const GameMode mode = player.game_mode;
    const BaseGameDataInBattleManager* rules =
        IsMode(mode, guarded_modes) ? BaseGameDataInBattleManager::Of(mode) : nullptr;
    const bool is_red = HeroUtils::ColourOf(skin_id) == HeroColour::red;
    if (rules && is_red && !rules->Cards().IsCardInPlayerPool(player.session_id, skin_id)) {
        return Refusal::not_earned;
    }
    return player.MayTakeFromMates(skin_id) ? Refusal::none : Refusal::not_allowed_in_level;
}

void TellLocal(const Actor& actor, std::string_view text) {
    if (actor.IsLocal()) Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString(text));
}

void CountSharedHero(const Actor& buyer, const Actor& seller, int32_t skin_id, int32_t price) {
    StatisticsManager& statistics = StatisticsManager::Instance();
    const int32_t hero = HeroUtils::GetHeroConfigId(skin_id);
    const int32_t colour = HeroUtils::ColourOf(skin_id);
    statistics.BuyHeroCostGold(buyer.session_id, price);
    statistics.AddBuyTeammateHeroTimes(buyer.session_id);
    if (colour == HeroColour::orange) statistics.AddTeammateBuyYourOrangeHeroNum(seller.session_id);
    statistics.AddShareHeroBought(seller.session_id, hero);
    statistics.AddBuyShareHero(buyer.session_id, hero);
}

// What mates can take then.
void PutUp(const Actor& actor, int32_t skin_id) {
    PlayerInGameManager::Instance()->AddShareHero(skin_id, actor.session_id);
    Show(EVENT_DEFINE::REFRESH_SHARE_EQUIPMENT_AND_HERO);
    actor.Refresh();
    Show(EVENT_DEFINE::BATTLE_TIP_SHARE_BACK_HERO, actor.session_id, skin_id);
}
void PutUp(const Actor& actor, const Equipment& item) {
    PlayerInGameManager::Instance()->share_equipment_list.Add({item, actor.session_id});
    Show(EVENT_DEFINE::REFRESH_SHARE_EQUIPMENT_AND_HERO);
    Show(item->IsAlchemyEquip() ? EVENT_DEFINE::BATTLE_TIP_SHARE_ALCHEMY_EQUIPMENT
                                : EVENT_DEFINE::BATTLE_TIP_SHARE_EQUIPMENT,
         "EQUI_01", actor.session_id, item->equipment_config_id);
}

int32_t RoomForHeroes(const PlayerInGameVO& player) {
    const auto shared = PlayerInGameManager::Instance()->GetShareHeroList(player.is_blue_team).size();
    return most_shared - static_cast<int32_t>(shared);
}
int32_t RoomForItems(const PlayerInGameVO& player) {
    const auto shared = PlayerInGameManager::Instance()->GetShareEquipemntList(player.is_blue_team).size();
    return most_shared - static_cast<int32_t>(shared);
}

}  // namespace

Refusal InGameShopManager::ShopShareHero(int32_t session_id, int32_t hero_config_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto shop = actor.vo->hero_shop.GetReadOnlyArray();
    int32_t place = shop.Count() - 1;
    while (place >= 0 && shop[place].hero_skin_id != hero_config_id) --place;
    if (place < 0) return Refusal::not_on_offer;
    actor.vo->shop_share_index = place;
    PlayerInGameManager::Instance()->RefreshScreens();
    if (hero_config_id != -1) {
        ShowLive(EVENT_DEFINE::BATTLE_TIP_SHOP_SHARE_HERO_TIPS, actor.vo->name, hero_config_id,
                 actor.vo->is_blue_team, session_id);
    }
    return Refusal::none;
}

InGameShopManager::SharedPrice InGameShopManager::PriceOfShared(const PlayerInGameVO& buyer,
                                                                const PlayerInGameVO& seller,
                                                                const HeroDataVO& hero) {
    const int32_t full_price = HeroPrices::Listed(buyer, hero);
    const int32_t price =
        full_price - (full_price * seller.GetGuildSkillLevelEffect("guild_skill_5")).ToInt();
    const SystemVO* percent =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::SHARE_HERO_MORE_THAN_PERCENTAGE);
    return {price, static_cast<int32_t>(int64_t{price} * FieldOf(percent, &SystemVO::intvalue) / 100)};
}

namespace {

// A tutorial lets players buy what they have not earned, for whatever they have.
enum class Terms { Usual, OfTutorial };

// The offer ends for the seller, too. Each player gets the skin that he has of the hero.
Refusal BuyFromMate(const Actor& buyer, const Actor& seller, int32_t hero_shop_index,
                    int32_t want_buy_skin_id, Terms terms) {
    if (!buyer || !seller) return Refusal::no_such_player;
    const auto shop = seller.vo->hero_shop.GetReadOnlyArray();
    if (hero_shop_index < 0 || hero_shop_index >= shop.Count()) return Refusal::no_such_thing;
    const int32_t offer = shop[hero_shop_index].hero_skin_id;
    const bool is_hero = HeroConfigManager::Instance().HasHero(want_buy_skin_id);
    if (offer == -1 || !is_hero || !HeroUtils::IsSameHero(want_buy_skin_id, offer)) {
        return Refusal::not_on_offer;
    }
    const int32_t skin_id = buyer.vo->GetCurrentHeroIDBySkinID(want_buy_skin_id);
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!hero) return Refusal::no_such_thing;
    const bool is_usual = terms == Terms::Usual;
    const Refusal refusal = WhyNotFromMate(*buyer.vo, offer, guarded_sales);
    if (is_usual && refusal != Refusal::none) return refusal;
    if (buyer.vo->HeroBackpackIsFull()) return Refusal::bench_full;

    const auto [price, part] = InGameShopManager::PriceOfShared(*buyer.vo, *seller.vo, *hero);
    const engine::Fixed left = buyer.vo->gold() - (price + part);
    if (is_usual && left < 0) {
        ShowLive(EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT_EX, buyer.session_id, offer, price + part);
        return Refusal::no_gold;
    }
    buyer.vo->SetGold(std::max<engine::Fixed>(left, 0));
    buyer.vo->AddToHeroBackpack(skin_id);
    EmptyShop(*seller.vo, offer);
    seller.vo->SetGold(seller.vo->gold() + part);

    buyer.Refresh();
    seller.Refresh();
    seller.Tell(EVENT_DEFINE::BUY_SHARE_HERO);
    Show(EVENT_DEFINE::BATTLE_TIP_BUY_SHARE_HERO_TIPS, buyer.vo->name, seller.vo->name, offer,
         buyer.vo->is_blue_team);
    Show(EVENT_DEFINE::BATTLE_TIP_BUY_SHARE_POOL_HERO, offer, buyer.session_id);
    TellLocal(buyer, "GVE_WARNING_23");
    if (!buyer.IsLocal()) TellLocal(seller, "GVE_WARNING_24");
    TellTutorial(buyer.session_id, EVENT_DEFINE::TUTORIAL_BACKPACK_HERO, buyer.vo->HeroesOnBench());
    CountSharedHero(buyer, seller, skin_id, price + part);
    return Refusal::none;
}

}  // namespace

Refusal InGameShopManager::BuyShareHero(int32_t buy_session_id, int32_t shared_player_session_id,
                                        int32_t hero_shop_index, int32_t want_buy_skin_id) {
    return BuyFromMate(Actor(buy_session_id), Actor(shared_player_session_id), hero_shop_index,
                       want_buy_skin_id, Terms::Usual);
}
Refusal InGameShopManager::TutorialBuyShopShareHero(int32_t buy_session_id, int32_t shared_player_session_id,
                                                    int32_t hero_shop_index, int32_t want_buy_skin_id) {
    return BuyFromMate(Actor(buy_session_id), Actor(shared_player_session_id), hero_shop_index,
                       want_buy_skin_id, Terms::OfTutorial);
}

Refusal InGameShopManager::ShareBackPackHero(int32_t session_id, int32_t index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto bench = actor.vo->hero_backpack.GetReadOnlyArray();
    const bool is_card = index >= 0 && index < bench.Count() && bench[index] != PlayerInGameVO::empty_place;
    if (!is_card) return Refusal::no_such_thing;
    if (RoomForHeroes(*actor.vo) <= 0) return Refusal::shares_full;
    actor.vo->hero_backpack.Set(index, PlayerInGameVO::empty_place);
    PutUp(actor, bench[index]);
    TellTutorial(session_id, EVENT_DEFINE::TUTORIAL_SHARE_HERO, bench[index]);
    return Refusal::none;
}

Refusal InGameShopManager::TutorialShareBackPackHero(int32_t session_id, int32_t skin_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!HeroConfigManager::Instance().HasHero(skin_id)) return Refusal::no_such_thing;
    if (RoomForHeroes(*actor.vo) <= 0) return Refusal::shares_full;
    PutUp(actor, skin_id);
    return Refusal::none;
}

Refusal InGameShopManager::WhyNotTake(const PlayerInGameVO& player, int32_t skin_id) {
    return WhyNotFromMate(player, skin_id, guarded_gifts);
}

// A hero that the player may not have is gone all the same, as all clients agree.
Refusal InGameShopManager::ReceiveShareHero(int32_t session_id, int32_t share_hero_sm_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->HeroBackpackIsFull()) return Refusal::bench_full;
    const auto share = PlayerInGameManager::Instance()->ReceiveShareHero(share_hero_sm_id);
    if (!share) return Refusal::not_on_offer;
    const Actor giver(share->share_player_session_id);
    if (!giver) return Refusal::no_such_player;
    const Refusal refusal = WhyNotTake(*actor.vo, share->share_hero_id);
    if (refusal != Refusal::none) return refusal;
    const int32_t skin_id = actor.vo->GetCurrentHeroIDBySkinID(share->share_hero_id);
    actor.vo->AddToHeroBackpack(skin_id);
    Show(EVENT_DEFINE::REFRESH_SHARE_EQUIPMENT_AND_HERO);
    actor.Refresh();
    Show(EVENT_DEFINE::BATTLE_TIP_RECEIVE_SHARE_HERO, skin_id, session_id, giver.vo->name);
    return Refusal::none;
}

Refusal InGameShopManager::RaidReceiveShareHero(int32_t session_id, int32_t share_hero_smid) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const auto share = players->share_hero_list.GetReadOnlyArray().Find(
        [&](const ShareHeroVO& offer) { return offer.share_herosmid == share_hero_smid; });
    const Refusal refusal = ReceiveShareHero(session_id, share_hero_smid);
    if (refusal == Refusal::none) {
        StatisticsManager::Instance().AddShareHeroBackpack(share.share_player_session_id,
                                                           HeroUtils::GetHeroConfigId(share.share_hero_id));
    }
    return refusal;
}

Refusal InGameShopManager::ShareEquipment(int32_t session_id, const std::vector<int32_t>& equip_smids) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const int32_t room = RoomForItems(*actor.vo);
    if (room <= 0) return Refusal::shares_full;
    for (size_t i = 0; i < std::min(equip_smids.size(), static_cast<size_t>(room)); ++i) {
        for (const Wardrobe* wardrobe : wardrobes) {
            Wardrobe::Items* own = wardrobe->owned(*actor.vo);
            const Equipment item = own ? Wardrobe::Find(*own, equip_smids[i]) : nullptr;
            if (!item) continue;
            own->Remove(item);
            PutUp(actor, item);
        }
    }
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

Refusal InGameShopManager::TutorialShareEquip(int32_t session_id, int32_t equip_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (RoomForItems(*actor.vo) <= 0) return Refusal::shares_full;
    const Equipment item = CreatEqipment(equip_id);
    if (!item) return Refusal::no_such_thing;
    PutUp(actor, item);
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::ReceiveShareEquipment(int32_t session_id, int32_t equip_smid) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->EquipmentIsFull()) return Refusal::backpack_full;
    const auto share = PlayerInGameManager::Instance()->ReceiveShareEquipment(equip_smid);
    if (!share) return Refusal::not_on_offer;
    const Equipment item = share->playerInBattleEquipmentVO;
    Wardrobe::Items* alchemy = item->IsAlchemyEquip() ? alchemy_wardrobe.owned(*actor.vo) : nullptr;
    (alchemy ? *alchemy : actor.vo->equipment_backpack).Add(item);
    StatisticsManager::Instance().ShareEquipSuccess(share->share_player_session_id,
                                                    item->equipment_config_id);
    StatisticsManager::Instance().AddObtainEquip(session_id, item->equipment_config_id);
    CelebrateExclusive(session_id, item->level);
    Show(EVENT_DEFINE::REFRESH_SHARE_EQUIPMENT_AND_HERO);
    actor.vo->RefreshEquipment();
    Show(alchemy ? EVENT_DEFINE::BATTLE_TIP_RECEIVE_SHARE_ALCHEMY_EQUIPMENT
                 : EVENT_DEFINE::BATTLE_TIP_RECEIVE_SHARE_EQUIPMENT,
         "EQUI_02", session_id, item->equipment_config_id);
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow sharing_rows[] = {
    {command::share_shop_hero, (coop | versus) & ~jskp, cmd<&InGameShopManager::ShopShareHero>},
    {command::buy_share_shop_hero, coop & ~jskp, cmd<&InGameShopManager::BuyShareHero>},
    {command::share_equipment, (coop | versus) & ~jskp, cmd<&InGameShopManager::ShareEquipment>},
    {command::recvive_share_equipment, (coop | versus) & ~jskp,
     cmd<&InGameShopManager::ReceiveShareEquipment>},
    {command::share_backpack_heroid, (coop | versus) & ~jskp, cmd<&InGameShopManager::ShareBackPackHero>},
    {command::receive_share_backpack_heroid, (coop | versus) & ~(raid | jskp),
     cmd<&InGameShopManager::ReceiveShareHero>},
    {command::receive_share_backpack_heroid, raid, cmd<&InGameShopManager::RaidReceiveShareHero>},
};
extern const CommandRows sharing = sharing_rows;

}  // namespace command_rows

}  // namespace game
