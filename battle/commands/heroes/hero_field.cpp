#include "battle/commands/heroes/hero_field.h"

#include <algorithm>
#include <string>

#include "base/string_data.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/actor.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/commands/hand_cast.h"
#include "battle/commands/heroes/hero_place.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/log.h"

// How heroes come to the field, change there, and leave.
namespace game {

using engine::Shared;

namespace {

constexpr int32_t most_hand_cast = 3;  // heroes of a player whose skills wait for a hand

// A skill waits for the player when it is for a hero or a pad, and with some heroes from the start.
void ChooseSkillMode(const Actor& actor, BasicHero& hero) {
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(hero.GetSkillID());
    if (!skill) return;
    if (IsForHeroOrPad(*skill)) {
        hero.is_auto_use_skill = false;
        actor.vo->hand_use_spell_skill_hero_list.Add(hero.SMID());
        actor.Tell(EVENT_DEFINE::HERO_SPELLKILL_UPDATE);
        return;
    }
    const std::vector<int32_t>& hand_cast =
        FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::OPEN_USE_SKILL_HEROES),
                &SystemVO::param);
    auto& list = actor.vo->hand_use_skill_hero_list;
    if (list.Count() < most_hand_cast && Has(hand_cast, hero.hero_original_id)) {
        hero.is_auto_use_skill = false;
        list.Add(hero.SMID());
    }
}

// The first time that a player places an orange skin, it casts its own skill.
bool BringsSkinSkill(PlayerInGameVO& player, const HeroDataVO& hero, int32_t skin_id) {
    return hero.colour == HeroColour::orange && HeroUtils::IsSkinHero(skin_id) &&
           player.orange_hero_spell_skill_list.insert(hero.hero_config_id).second;
}

// The player's heroes whose skills are aimed at this hero or its pad.
std::vector<int32_t> CastersAimingAt(const PlayerInGameVO& player, const BasicHero& hero) {
    const auto is_aimed = [](const PlayerInGameVO::IntMap& aims, int32_t caster, int32_t at) {
        const tolvi::Cell<int32_t>* aim = aims.TryGetRefValue(caster);
        return aim && *aim == at;
    };
    std::vector<int32_t> casters;
    for (const int32_t caster : player.heroInBattleSMID.GetReadOnlyArray()) {
        if (is_aimed(player.hero_spell_skill_to_ground, caster, hero.SMID()) ||
            is_aimed(player.hero_spell_skill_to_ditai_ground, caster, hero.ditai_index)) {
            casters.push_back(caster);
        }
    }
    std::sort(casters.begin(), casters.end());
    return casters;
}

void TellLoss(const Actor& actor, const BasicHero& hero, std::string_view text) {
    if (!actor.IsLocal()) return;
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const std::string name = texts.GetString(FieldOf(hero.heroSkinData, &SkinDataVO::name));
    Show(EVENT_DEFINE::BATTLE_TIP_INFO, texts.GetString(text, {name, std::to_string(hero.star + 1)}),
         hero.is_blue_team, 0);
}

}  // namespace

int32_t InGameShopManager::MakeHeroGoBattle(int32_t session_id, const HeroPlacing& placing) {
    const Actor actor(session_id);
    const HeroDataVO* config = HeroConfigManager::Instance().GetHeroData(placing.skin_id);
    const int32_t pad = placing.ditai_index;
    if (!actor || !config || !DitaiManager::Instance().Has(pad)) return -1;

    PlayerInGameVO& player = *actor.vo;
    player.population -= config->population;
    const Shared<BasicHero> hero =
        BasicHero::MakeHero({.game_mode = player.game_mode,
                             .player_session_id = session_id,
                             .hero_id = placing.skin_id,
                             .star = placing.star,
                             .level = placing.level,
                             .quality_level = placing.quality,
                             .ditai_index = pad,
                             .is_blue_team = player.is_blue_team,
                             .spell_orange_skin_skill = BringsSkinSkill(player, *config, placing.skin_id),
                             .playerTriggerDispatch = &player.trigger_dispatch});
    const int32_t smid = hero->SMID();
    BasicHeroManager::Instance().RegisterSM(hero);
    player.heroInBattleSMID.Add(smid);
    player.AddHeroInBattleDitaiIndex(pad, smid);
    player.bonds.RefreshFetter(true, config->fetters_id, placing.skin_id);
    UpdateBuffByHeroPassiveSkill(*hero);
    ChooseSkillMode(actor, *hero);
    if (placing.onGotoBattle) placing.onGotoBattle(*hero);
    hero->InitBornBuff();
    player.SetPetBuffToHero(smid, placing.skin_id);
    player.trigger_dispatch.DoTriggerHeroOnGround(smid);
    actor.Raise(EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK, *hero);
    return smid;
}

// The best trigger up to the hero's level in place of the one before.
void InGameShopManager::UpdateBuffByHeroPassiveSkill(BasicHero& hero) {
    const int32_t level = hero.passive_skill_level();
    const std::vector<int32_t>& triggers =
        FieldOf(hero.QualityRow(), &GveHeroDataPropertyVO::passive_skill_trigger_id);
    if (level < 0 || static_cast<size_t>(level) >= triggers.size()) return;
    TriggerGameManager::Instance().RemoveSourceDB(hero.passive_buff_caster_id);
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(hero.player_session_id);
    const auto last = std::find_if(triggers.rend() - level - 1, triggers.rend(),
                                   [](int32_t trigger) { return trigger != -1; });
    if (!player || last == triggers.rend()) return;
    hero.passive_skill_trigger_smid.TrySet(*last, player->trigger_dispatch.MakeHeroPassiveSkillPipeline(
                                                      *last, hero.passive_buff_caster_id, hero.SMID()));
}

void StarsChanged(const Actor& actor, BasicHero& hero) {
    InGameShopManager::UpdateBuffByHeroPassiveSkill(hero);
    actor.vo->trigger_dispatch.DoHeroUpLevel(hero.SMID());
    actor.Raise(EVENT_DEFINE::REFRESH_HERO_STAR, hero);
    TellTutorial(actor.session_id, EVENT_DEFINE::TUTORIAL_HERO_STAR, hero.skin_id, hero.star);
    actor.Refresh();
    StatisticsManager::Instance().AddHeroStarupCount(actor.session_id, hero.star);
}

void ShowRoomLeft(const Actor& actor, const BasicHero& hero) {
    if (!actor.IsLocal()) return;
    Show(EVENT_DEFINE::HERO_POPULATION_TIP, -FieldOf(hero.heroConfigData, &HeroDataVO::population),
         hero.hero_pos.Get());
}

void InGameShopManager::ClearHeroInBattleVO(const Actor& actor, BasicHero& hero) {
    PlayerInGameVO& player = *actor.vo;
    const int32_t smid = hero.SMID();
    player.heroInBattleSMID.Remove(smid);
    player.RemoveHeroInBattleDitaiIndex(hero.ditai_index, smid);
    TriggerGameManager& triggers = TriggerGameManager::Instance();
    triggers.RemoveSourceDB(smid);
    triggers.RemoveSourceDB(hero.passive_buff_caster_id);
    for (const Wardrobe* wardrobe : wardrobes) {
        for (const Equipment& item : (hero.*wardrobe->worn).GetReadOnlyArray()) {
            triggers.RemoveSourceDB(item->smid);
        }
    }
    TakeOffMagicFormation(actor, hero);
    for (const Wardrobe* wardrobe : wardrobes) {
        for (const Equipment& item : (hero.*wardrobe->worn).GetReadOnlyArray()) {
            wardrobe->owned(player)->Add(item);
        }
    }
    player.hand_use_skill_hero_list.Remove(smid);
    player.hand_use_spell_skill_hero_list.Remove(smid);
    player.trigger_dispatch.DoTriggerHeroOutGround(smid);
    BasicHeroManager::Instance().UnRegisterSM(smid);

    actor.Tell(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK);
    actor.Tell(EVENT_DEFINE::SET_USE_HERO_SKILL_TYPE, smid, true);
    actor.Tell(EVENT_DEFINE::HERO_SPELLKILL_UPDATE);
    if (!actor.IsLocal()) return;
    Show(EVENT_DEFINE::HERO_ALLIANCE_MESSAGE, hero.skin_id, static_cast<int32_t>(DIALOG_TYPE::CLEAR_HERO));
}

void InGameShopManager::ClearHeroFromBattle(int32_t session_id, int32_t hero_smid, bool is_made_anew) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!actor || !hero) return;
    actor.Raise(EVENT_DEFINE::HERO_OUT_GROUND_CALL_BACK, *hero);
    ClearHeroInBattleVO(actor, *hero);
    if (!is_made_anew) ShowRoomLeft(actor, *hero);
    if (!hero->heroConfigData) return;
    actor.vo->population += hero->heroConfigData->population;
    actor.vo->bonds.RefreshFetter(false, hero->heroConfigData->fetters_id, hero->skin_id);
}

int32_t InGameShopManager::DoMakeHero(int32_t session_id, int32_t hero_config_id, int32_t star, int32_t level,
                                      int32_t quality, int32_t ditai_index) {
    const int32_t smid = MakeHeroGoBattle(session_id, {.skin_id = hero_config_id,
                                                       .star = star,
                                                       .level = level,
                                                       .quality = quality,
                                                       .ditai_index = ditai_index});
    if (smid == -1) return -1;
    const Actor actor(session_id);
    ShowLive(EVENT_DEFINE::HERO_MODE_ADD, smid);
    actor.Refresh();
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK);
    return smid;
}

int32_t InGameShopManager::DeleteHero(int32_t session_id, int32_t hero_smid) {
    const Actor actor(session_id);
    if (!actor || !BasicHeroManager::Instance().GetHero(hero_smid)) return 0;
    ClearHeroFromBattle(session_id, hero_smid);
    actor.Refresh();
    return 1;
}

int32_t InGameShopManager::LevelDownHeroInBattle(int32_t session_id, int32_t hero_smid, int32_t reduce_star) {
    engine::LogInfo("LevelDownHeroInBattle === ", hero_smid);
    const Actor actor(session_id);
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!actor || !hero) return 0;
    if (hero->star == 0) {
        ClearHeroFromBattle(session_id, hero_smid);
        return 1;
    }
    hero->SetStar(hero->star - reduce_star);
    StarsChanged(actor, *hero);
    TellLoss(actor, *hero, "HERO_LEVEL_DOWN");
    engine::LogInfo("SetStar === ", hero_smid);
    return 1;
}

void InGameShopManager::LevelDownHeroInBattleByDitais(int32_t session_id,
                                                      const std::vector<int32_t>& ditais) {
    const Actor actor(session_id);
    if (!actor) return;
    for (const int32_t pad : ditais) {
        const tolvi::Cell<int32_t>* hero = actor.vo->heroInBattleDitaiIndex.TryGetRefValue(pad);
        if (hero) LevelDownHeroInBattle(session_id, *hero, 1);
    }
}

int32_t InGameShopManager::DoSwapHero(int32_t hero_smid, int32_t new_hero_skin_id, int32_t new_hero_star) {
    const Shared<BasicHero> old = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!old || old->IsState(BasicHero::HERO_STATE_JUMP)) return 0;
    const Actor owner(old->player_session_id);
    if (!owner || !HeroConfigManager::Instance().GetHeroData(new_hero_skin_id)) return 0;

    const int32_t pad = old->ditai_index;
    const std::vector<int32_t> casters = CastersAimingAt(*owner.vo, *old);
    const SkillDataVO* old_skill = HeroConfigManager::Instance().GetSkillDataVOByID(old->GetSkillID());
    const bool is_spell = old_skill && IsForHeroOrPad(*old_skill);
    auto& hand_list =
        is_spell ? owner.vo->hand_use_spell_skill_hero_list : owner.vo->hand_use_skill_hero_list;
    const bool was_hand_cast = hand_list.Contains(hero_smid);
    const Outfit outfit(*old);
    ClearHeroFromBattle(owner.session_id, hero_smid, true);

    const auto take_over = [&](BasicHero& hero) {
        const int32_t smid = hero.SMID();
        if (was_hand_cast) {
            if (!hand_list.Contains(smid)) hand_list.Add(smid);
            hero.is_auto_use_skill = false;
            owner.Tell(EVENT_DEFINE::SET_USE_HERO_SKILL_TYPE, hero_smid, false);
            if (is_spell) owner.Tell(EVENT_DEFINE::HERO_SPELLKILL_UPDATE);
        }
        outfit.PutOn(owner.session_id, smid);
        for (const int32_t caster : casters) {
            const Shared<BasicHero> other = BasicHeroManager::Instance().GetHero(caster);
            if (!other) continue;
            owner.vo->trigger_dispatch.DoHeroOnSpellSkillToGround(caster, pad, true, smid);
            RememberAim(*owner.vo, *other, pad, smid);
        }
    };
    const int32_t smid =
        MakeHeroGoBattle(owner.session_id, {.skin_id = new_hero_skin_id,
                                            .star = new_hero_star,
                                            .level = owner.vo->GetHeroLevel(new_hero_skin_id),
                                            .quality = owner.vo->GetHeroQuality(new_hero_skin_id),
                                            .ditai_index = pad,
                                            .onGotoBattle = take_over});
    ShowLive(EVENT_DEFINE::HERO_MODE_ADD, smid);
    owner.Refresh();
    owner.Tell(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK);
    return 1;
}

}  // namespace game
