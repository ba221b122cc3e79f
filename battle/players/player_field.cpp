#include <algorithm>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/battle_data.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/hero_utils.h"

// The heroes that a player has, those on the field, and the bonds between them.
namespace game {

using engine::Shared;

namespace {

Shared<BasicHero> HeroOf(int32_t smid) {
    return BasicHeroManager::Instance().GetHero(smid);
}

const std::vector<std::string>& BondsOf(const BasicHero& hero) {
    return FieldOf(hero.heroConfigData, &HeroDataVO::fetters_id);
}

const FettersDataVO* BondOf(const std::string& id) {
    return HeroConfigManager::Instance().GetFettersData(id);
}

// Whether all who belong to it may appear in this battle.
bool CanBeComposed(const FettersDataVO& bond, GameMode mode) {
    const BattleData* rules = mode == GameMode::tower ? nullptr : BattleData::Of(mode);
    return !rules || std::all_of(bond.hero_compose.begin(), bond.hero_compose.end(),
                                 [&](int32_t member) { return rules->HasSeasonHeroes(member); });
}

}  // namespace

const HeroInfoVO* PlayerInGameVO::FindGrownHero(int32_t skin_id) const {
    const auto* hero = gve_hero_map.Find(HeroUtils::GetHeroOriginalId(skin_id));
    return hero ? hero->get() : nullptr;
}

std::shared_ptr<const HeroInfoVO> PlayerInGameVO::GetHeroInfoVO(int32_t skin_id) const {
    const auto* hero = gve_hero_map.Find(HeroUtils::GetHeroConfigId(skin_id));
    return hero ? *hero : nullptr;
}

int32_t PlayerInGameVO::GetHeroLevel(int32_t skin_id) const {
    const HeroInfoVO* hero = FindGrownHero(skin_id);
    return hero ? hero->level : 0;
}

int32_t PlayerInGameVO::GetHeroQuality(int32_t skin_id) const {
    const HeroInfoVO* hero = FindGrownHero(skin_id);
    return hero ? hero->quality : 0;
}

void PlayerInGameVO::RemoveHeroInBattleDitaiIndex(int32_t ditai_index, int32_t hero_smid) {
    const tolvi::Cell<int32_t>* hero = heroInBattleDitaiIndex.TryGetRefValue(ditai_index);
    if (hero && *hero == hero_smid) heroInBattleDitaiIndex.TryRemove(ditai_index);
}

int32_t PlayerInGameVO::GetHeroSmidInBattle(int32_t skin_id) const {
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = HeroOf(smid);
        if (hero && HeroUtils::HasSameHeroInBattle(hero->hero_original_id, skin_id)) return smid;
    }
    return -1;
}

int32_t PlayerInGameVO::power() const {
    int32_t sum = 0;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        if (const Shared<BasicHero> hero = HeroOf(smid)) sum += hero->GetPower();
    }
    return sum;
}

int32_t PlayerInGameVO::equipment_count() const {
    int32_t count = 0;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        if (const Shared<BasicHero> hero = HeroOf(smid)) count += hero->equipment_backpack.Count();
    }
    return count;
}

int32_t PlayerInGameVO::GetCurrentHeroIDBySkinID(int32_t skin_id) const {
    const HeroInfoVO* hero = FindGrownHero(skin_id);
    return hero ? hero->skin_id : HeroUtils::GetHeroOriginalId(skin_id);
}

bool PlayerInGameVO::HasFetterByIndex(int32_t index) const {
    const auto ready = all_ready_fetter_list.Get();
    return std::any_of(ready->begin(), ready->end(), [&](const std::string& id) {
        const FettersDataVO* bond = BondOf(id);
        return bond && bond->index == index;
    });
}

void PlayerInGameVO::RefreshFetter(bool is_in_ground, const std::vector<std::string>& fetters_id,
                                   int32_t hero_id) {
    refresh_fetter_vos_.push_back({is_in_ground, fetters_id, hero_id});
}

void PlayerInGameVO::DoRefreshFetter() {
    bool has_new = false;
    while (!refresh_fetter_vos_.empty()) {
        const RefreshFetterVO change = std::move(refresh_fetter_vos_.front());
        refresh_fetter_vos_.pop_front();
        has_new = RefreshBonds(change);
    }
    ShowBonds();
    if (has_new) ShowLive(engine::Concat("BATTLE_SEND_EMOJI_ID", session_id), 2);
}

// Answers whether a bond has begun.
bool PlayerInGameVO::RefreshBonds(const RefreshFetterVO& change) {
    std::set<std::string> can_be, ready;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = HeroOf(smid);
        if (!hero) continue;
        for (const std::string& id : BondsOf(*hero)) {
            const FettersDataVO* bond = BondOf(id);
            if (bond && CanBeComposed(*bond, game_mode)) can_be.insert(id);
        }
    }
    for (const std::string& id : can_be) {
        if (!IsBondReady(*BondOf(id))) continue;
        ready.insert(id);
        StatisticsManager::Instance().AddFetter(session_id, BondOf(id)->index);
    }
    const auto before = all_ready_fetter_list.Get();
    has_compose_fetter_list.Set(can_be);
    all_ready_fetter_list.Set(ready);
    if (change.is_in_ground) {
        const int32_t hero = HeroUtils::GetHeroOriginalId(change.hero_id);
        for (const std::string& id : ready) {
            if (Has(BondOf(id)->hero_compose, hero)) play_effect_fetters_list_.insert(id);
        }
    }

    // Those of the hero that go on begin anew, for whoever belongs to them now.
    for (const std::string& id : change.fetters_id) {
        if (!before->contains(id) || !ready.contains(id)) continue;
        EndBond(*BondOf(id));
        StartBond(*BondOf(id));
    }
    bool has_new = false;
    for (const std::string& id : ready) {
        if (before->contains(id)) continue;
        const FettersDataVO& bond = *BondOf(id);
        StartBond(bond);
        trigger_dispatch.DoFetterOnActive(bond.index, bond.hero_compose, true);
        has_new = true;
    }
    for (const std::string& id : *before) {
        const FettersDataVO* bond = ready.contains(id) ? nullptr : BondOf(id);
        if (!bond) continue;
        EndBond(*bond);
        trigger_dispatch.DoFetterOnActive(bond->index, bond->hero_compose, false);
    }
    return has_new;
}

// Some heroes bring a bond all by themselves.
bool PlayerInGameVO::IsBondReady(const FettersDataVO& bond) const {
    const auto brings_it = [&](int32_t member) {
        return heroInBattleSMID.GetReadOnlyArray().FindIndex([&](int32_t smid) {
            const Shared<BasicHero> hero = HeroOf(smid);
            return hero && hero->heroInfoVO && Has(hero->heroInfoVO->active_fetter, bond.id) &&
                   HeroUtils::HasSameHeroInBattle(hero->hero_original_id, member);
        }) != -1;
    };
    if (std::any_of(bond.hero_compose.begin(), bond.hero_compose.end(), brings_it)) return true;
    return std::all_of(bond.hero_compose.begin(), bond.hero_compose.end(),
                       [&](int32_t member) { return HasHeroInBattleFiled(member); });
}

void PlayerInGameVO::StartBond(const FettersDataVO& bond) {
    const int32_t caster = ItemAt(fetter_catser_ids, bond.index);
    const auto field = heroInBattleSMID.GetReadOnlyArray();
    for (const int32_t member : bond.hero_compose) {
        for (const int32_t smid : field) {
            const Shared<BasicHero> hero = HeroOf(smid);
            if (!hero || !HeroUtils::HasSameHeroInBattle(hero->hero_original_id, member)) continue;
            const std::vector<std::string>& bonds = BondsOf(*hero);
            const auto place = std::find(bonds.begin(), bonds.end(), bond.id);
            if (place == bonds.end()) continue;
            const int32_t trigger = hero->GetFetterTriggerId(static_cast<int32_t>(place - bonds.begin()));
            if (trigger == -1) continue;
            const int32_t pipeline = trigger_dispatch.MakeHeroFetterTriggerPipeline(trigger, caster, smid);
            hero->fetter_trigger_smid.TrySet(trigger, pipeline);
        }
    }
}

void PlayerInGameVO::EndBond(const FettersDataVO& bond) {
    TriggerGameManager::Instance().RemoveSourceDB(ItemAt(fetter_catser_ids, bond.index));
}

void PlayerInGameVO::ShowBonds() {
    const std::set<std::string> bonds = std::exchange(play_effect_fetters_list_, {});
    if (bonds.empty() || !IsShownLive() || !BattleSettingManager::Instance().GetIsHasEffect()) return;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = HeroOf(smid);
        if (!hero) continue;
        for (const std::string& id : BondsOf(*hero)) {
            if (!bonds.contains(id)) continue;
            Show("BATTLE_PLAY_FETTER_EFFECT", BondOf(id)->fetters_colour, hero->hero_pos.Get());
        }
    }
}

}  // namespace game
