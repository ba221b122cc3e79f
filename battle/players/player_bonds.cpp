#include "battle/players/player_bonds.h"

#include <algorithm>
#include <utility>

#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/heroes/hero_utils.h"

namespace game {

using engine::Shared;

namespace {

const std::vector<std::string>& BondsOf(const BasicHero& hero) {
    return FieldOf(hero.heroConfigData, &HeroDataVO::fetters_id);
}

const FettersDataVO* BondOf(const std::string& id) {
    return HeroConfigManager::Instance().GetFettersData(id);
}

// Whether all who belong to it may appear in this battle.
bool CanBeComposed(const FettersDataVO& bond, GameMode mode) {
    const BaseGameDataInBattleManager* rules =
        mode == GameMode::tower ? nullptr : BaseGameDataInBattleManager::Of(mode);
    return !rules || std::all_of(bond.hero_compose.begin(), bond.hero_compose.end(),
                                 [&](int32_t member) { return rules->HasSeasonHeroes(member); });
}

template <class Call>
void ForEachHero(const tolvi::FixedArray<int32_t>& field, const Call& call) {
    for (const int32_t smid : field) {
        if (const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid)) call(*hero);
    }
}

}  // namespace

void PlayerBonds::RefreshFetter(bool is_in_ground, const std::vector<std::string>& fetters_id,
                                int32_t hero_id) {
    refresh_fetter_vos_.push_back({is_in_ground, fetters_id, hero_id});
}

void PlayerBonds::FrameUpdate() {
    if (refresh_fetter_vos_.empty()) return;
    bool has_new = false;
    while (!refresh_fetter_vos_.empty()) {
        const RefreshFetterVO change = std::move(refresh_fetter_vos_.front());
        refresh_fetter_vos_.pop_front();
        has_new = Refresh(change);
    }
    player_.RefreshScreen();  // which was told of the heroes before their bonds were known
    ShowBonds();
    if (has_new) ShowLive(EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(player_.session_id), 2);
}

// Answers whether a bond has begun.
bool PlayerBonds::Refresh(const RefreshFetterVO& change) {
    const Bonds possible = PossibleBonds();
    Bonds ready;
    for (const std::string& id : possible) {
        if (!IsReady(*BondOf(id))) continue;
        ready.insert(id);
        StatisticsManager::Instance().AddFetter(player_.session_id, BondOf(id)->index);
    }
    const auto before = player_.all_ready_fetter_list.Get();
    player_.has_compose_fetter_list.Set(possible);
    player_.all_ready_fetter_list.Set(ready);
    const int32_t hero = HeroUtils::GetHeroOriginalId(change.hero_id);
    for (const std::string& id : ready) {
        if (change.is_in_ground && Has(BondOf(id)->hero_compose, hero)) play_effect_fetters_list_.insert(id);
    }

    const Field field = player_.heroInBattleSMID.GetReadOnlyArray();  // whomever triggers make meanwhile
    // Bonds of the hero that go on begin anew, for whoever belongs to them now.
    for (const std::string& id : change.fetters_id) {
        if (!before->contains(id) || !ready.contains(id)) continue;
        End(*BondOf(id));
        Start(*BondOf(id), field);
    }
    bool has_new = false;
    for (const std::string& id : ready) {
        if (before->contains(id)) continue;
        const FettersDataVO& bond = *BondOf(id);
        Start(bond, field);
        player_.trigger_dispatch.DoFetterOnActive(bond.index, bond.hero_compose, true);
        has_new = true;
    }
    for (const std::string& id : *before) {
        if (ready.contains(id)) continue;
        const FettersDataVO& bond = *BondOf(id);
        End(bond);
        player_.trigger_dispatch.DoFetterOnActive(bond.index, bond.hero_compose, false);
    }
    return has_new;
}

PlayerBonds::Bonds PlayerBonds::PossibleBonds() const {
    Bonds possible;
    ForEachHero(player_.heroInBattleSMID.GetReadOnlyArray(), [&](const BasicHero& hero) {
        for (const std::string& id : BondsOf(hero)) {
            const FettersDataVO* bond = BondOf(id);
            if (bond && CanBeComposed(*bond, player_.game_mode)) possible.insert(id);
        }
    });
    return possible;
}

// Some heroes bring a bond all by themselves.
bool PlayerBonds::IsReady(const FettersDataVO& bond) const {
    bool is_brought = false;
    ForEachHero(player_.heroInBattleSMID.GetReadOnlyArray(), [&](const BasicHero& hero) {
        is_brought |= hero.heroInfoVO && Has(hero.heroInfoVO->active_fetter, bond.id) &&
                      std::any_of(bond.hero_compose.begin(), bond.hero_compose.end(), [&](int32_t member) {
                          return HeroUtils::HasSameHeroInBattle(hero.hero_original_id, member);
                      });
    });
    return is_brought || std::all_of(bond.hero_compose.begin(), bond.hero_compose.end(),
                                     [&](int32_t member) { return player_.HasHeroInBattleFiled(member); });
}

void PlayerBonds::Start(const FettersDataVO& bond, const Field& field) {
    const int32_t caster = ItemAt(player_.fetter_catser_ids, bond.index);
    for (const int32_t member : bond.hero_compose) {
        ForEachHero(field, [&](BasicHero& hero) {
            if (!HeroUtils::HasSameHeroInBattle(hero.hero_original_id, member)) return;
            const std::vector<std::string>& bonds = BondsOf(hero);
            const auto place = std::find(bonds.begin(), bonds.end(), bond.id);
            if (place == bonds.end()) return;
            const int32_t trigger = hero.GetFetterTriggerId(static_cast<int32_t>(place - bonds.begin()));
            if (trigger == -1) return;
            const int32_t pipeline =
                player_.trigger_dispatch.MakeHeroFetterTriggerPipeline(trigger, caster, hero.SMID());
            hero.fetter_trigger_smid.TrySet(trigger, pipeline);
        });
    }
}

void PlayerBonds::End(const FettersDataVO& bond) {
    TriggerGameManager::Instance().RemoveSourceDB(ItemAt(player_.fetter_catser_ids, bond.index));
}

void PlayerBonds::ShowBonds() {
    const Bonds bonds = std::exchange(play_effect_fetters_list_, {});
    if (bonds.empty() || !IsShownLive() || !BattleSettingManager::Instance().GetIsHasEffect()) return;
    ForEachHero(player_.heroInBattleSMID.GetReadOnlyArray(), [&](const BasicHero& hero) {
        for (const std::string& id : BondsOf(hero)) {
            if (!bonds.contains(id)) continue;
            ShowLive(EVENT_DEFINE::BATTLE_PLAY_FETTER_EFFECT, BondOf(id)->fetters_colour,
                     hero.hero_pos.Get());
        }
    });
}

}  // namespace game
