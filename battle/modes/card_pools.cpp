#include "battle/modes/card_pools.h"

#include <algorithm>
#include <utility>

#include "battle/players/player_in_game_manager.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

namespace {

constexpr size_t colours = 4;

// The list of its colour in a battle; null for an unknown skin.
std::vector<int32_t>* TierOf(CardPools::Tiers& tiers, int32_t skin_id) {
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    const auto colour = static_cast<size_t>(FieldOr(skin, &SkinDataVO::battle_colour, -1));
    return colour < tiers.size() ? &tiers[colour] : nullptr;
}

}  // namespace

void CardPools::Init(const tolvi::FixedArray<engine::Shared<const PlayerRoomInfoVO>>& players,
                     RedCards red_cards, const std::vector<int32_t>& without, Bans bans) {
    Clear();
    const std::vector<std::vector<int32_t>>& heroes = ShopConfigManager::Instance().GetHeroIDs();
    std::map<int32_t, Tiers> pools;
    std::set<int32_t> brought;
    for (const auto& player : players) {
        Tiers& tiers = pools[player->session_id];
        tiers.resize(colours);
        for (size_t colour = 0; colour < std::min(colours, heroes.size()); ++colour) {
            for (const int32_t hero : heroes[colour]) {
                const int32_t* skin_id = player->hero_map.Find(hero);
                const bool is_banned =
                    bans != Bans::Lifted && Has(player->ban_pool_card_list, hero) == (bans == Bans::Hold);
                if (!skin_id || is_banned || Has(without, hero)) continue;
                if (colour == HeroColour::red && red_cards == RedCards::ByTask) {
                    red_tasks_.InitRedCard(player->session_id, *skin_id);
                    continue;
                }
                tiers[colour].push_back(*skin_id);
                if (colour != HeroColour::red) brought.insert(hero);
            }
        }
    }
    pools_.Set(std::move(pools));
    heroes_.Set(std::move(brought));
}

void CardPools::InitWithAll(int32_t session_id) {
    Clear();
    Tiers heroes = ShopConfigManager::Instance().GetHeroIDs();
    heroes.resize(colours);
    std::set<int32_t> all;
    for (const std::vector<int32_t>& tier : heroes) all.insert(tier.begin(), tier.end());
    pools_.Set({{session_id, std::move(heroes)}});
    heroes_.Set(std::move(all));
}

void CardPools::FrameUpdate(int32_t current_wave) {
    for (const RedCardUnlockInBattleManager::UnlockedRedCardInfo& card :
         red_tasks_.FrameUpdate(current_wave)) {
        pools_.Change([&](auto& pools) { pools[card.session_id][HeroColour::red].push_back(card.skin_id); });
        if (PlayerInGameVO* player = PlayerInGameManager::GetPlayer(card.session_id)) {
            player->red_card_reserve_pool.Add(card.skin_id);
        }
    }
}

void CardPools::Clear() {
    pools_.Set({});
    heroes_.Set({});
    red_tasks_.Clear();
}

CardPools::Tiers CardPools::GetCardPool(int32_t session_id) const {
    const auto pools = pools_.Get();
    const auto found = pools->find(session_id);
    if (found == pools->end()) return {};
    Tiers tiers = found->second;
    for (std::vector<int32_t>& tier : tiers) std::sort(tier.begin(), tier.end());
    return tiers;
}

bool CardPools::IsCardInPlayerPool(int32_t session_id, int32_t skin_id) const {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    return hero && Has(ItemAt(GetCardPool(session_id), hero->colour), skin_id);
}

bool CardPools::HasHeroCard(int32_t skin_id) const {
    return heroes_.Get()->contains(HeroUtils::GetHeroOriginalId(skin_id));
}

int32_t CardPools::GetCardConfigID(int32_t session_id, int32_t skin_id) const {
    const auto pools = pools_.Get();
    const auto found = pools->find(session_id);
    if (found == pools->end()) return -1;
    for (const std::vector<int32_t>& tier : found->second) {
        for (const int32_t card : tier) {
            if (HeroUtils::IsSameHero(skin_id, card)) return card;
        }
    }
    return -1;
}

void CardPools::AddHeroToCardPool(int32_t session_id, int32_t new_skin_id) {
    pools_.Change([&](auto& pools) {
        const auto found = pools.find(session_id);
        std::vector<int32_t>* tier = found == pools.end() ? nullptr : TierOf(found->second, new_skin_id);
        if (tier && !Has(*tier, new_skin_id)) tier->push_back(new_skin_id);
    });
}

void CardPools::ChangeCardPool(int32_t session_id, int32_t remove_skin_id, int32_t new_skin_id) {
    pools_.Change([&](auto& pools) {
        const auto found = pools.find(session_id);
        if (found == pools.end()) return;
        std::vector<int32_t>* from = TierOf(found->second, remove_skin_id);
        std::vector<int32_t>* to = TierOf(found->second, new_skin_id);
        if (!from || !to) return;
        const auto card = std::find(from->begin(), from->end(), remove_skin_id);
        if (card == from->end()) return;
        from->erase(card);
        if (!Has(*to, new_skin_id)) to->push_back(new_skin_id);
    });
}

// Red cards that are still to be earned join the battle all the same.
void CardPools::KeepStyles(int32_t styles) {
    const auto is_gone = [styles](int32_t card) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(card);
        return (FieldOf(hero, &HeroDataVO::hero_style) & styles) == 0;
    };
    pools_.Change([&](auto& pools) {
        for (auto& [session_id, tiers] : pools) {
            for (std::vector<int32_t>& tier : tiers) std::erase_if(tier, is_gone);
        }
    });
}

void CardPools::AddTo(StateDigest& digest) const {
    for (const auto& [session_id, tiers] : *pools_.Get()) {
        digest.Add(session_id);
        for (const std::vector<int32_t>& tier : tiers) digest.AddList(tier);
    }
    red_tasks_.AddTo(digest);
}

}  // namespace game
