#include <algorithm>
#include <utility>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_pet_in_game_vo.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/constants/adorn_type.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"

// What makes a player's heroes stronger besides themselves: what lies on pads, titles, guild mates, pets, and
// buffs bought with souls.
namespace game {

using engine::Fixed;
using tolvi::LazyStateMachineGuidUtils;

namespace {

constexpr uint32_t modes_without_titles = ModeFamily::versus | ModeFamily::mgve | ModeFamily::pve |
                                          ModeFamily::tower | ModeFamily::story | ModeFamily::jskp |
                                          ModeFamily::bsyz | ModeFamily::stone;
constexpr uint32_t modes_with_guilds =
    ModeFamily::gve | ModeFamily::endless | ModeFamily::prologue | ModeFamily::raid;

void AddBuff(int32_t source, int32_t target, TriggerBuffType type, Fixed value) {
    BuffManagerV2::Instance().AddBuff(
        {.source = source, .target = target, .ppline_id = -1, .type = type, .BuffValue = value});
}

void AddAnimaBuffs(int32_t source, int32_t hero_smid,
                   const PlayerInBattleDiTaiBuffVO::PlayerInBattleAnimaBuffVO& anima) {
    for (const int32_t type : anima.trigger_type) {
        AddBuff(source, hero_smid, static_cast<TriggerBuffType>(type), anima.trigger_value);
    }
}

// Sources in rising order: it decides who gets which id.
template <class Value, class Use>
void ForEachSource(const tolvi::OrderedMap<int32_t, Value>& by_source, const Use& use) {
    std::vector<int32_t> sources = by_source.Keys();
    std::sort(sources.begin(), sources.end());
    for (const int32_t source : sources) use(source, by_source.At(source));
}

}  // namespace

// Pads.

template <class Changer>
void PlayerInGameVO::ChangePad(int32_t ditai_index, Changer&& changer) {
    const DiTaiBuff* present = ditai_has_buff_dict.TryGetRefValue(ditai_index);
    PlayerInBattleDiTaiBuffVO pad =
        present ? **present : PlayerInBattleDiTaiBuffVO{.ditai_index = ditai_index};
    std::forward<Changer>(changer)(pad);
    ditai_has_buff_dict.TrySet(ditai_index,
                               engine::MakeShared<const PlayerInBattleDiTaiBuffVO>(std::move(pad)));
}

void PlayerInGameVO::StartOnPad(int32_t ditai_index, int32_t trigger_id, int32_t source_id) {
    const tolvi::Cell<int32_t>* hero = heroInBattleDitaiIndex.TryGetRefValue(ditai_index);
    if (!hero) return;
    const int32_t smid = *hero;
    trigger_dispatch.AddTriggerRunTime(source_id == -1 ? smid : source_id, smid, trigger_id);
}

void PlayerInGameVO::AddDiTaiBuff(int32_t ditai_index, int32_t trigger_id, int32_t source_id) {
    if (trigger_id == -1) return;
    ChangePad(ditai_index, [&](PlayerInBattleDiTaiBuffVO& pad) { pad.buff_list[source_id] = trigger_id; });
    StartOnPad(ditai_index, trigger_id, source_id);
}

void PlayerInGameVO::AddMagicFormationDiTaiBuff(int32_t ditai_index, int32_t trigger_id,
                                                int32_t magic_formation_id, int32_t source_id) {
    if (trigger_id == -1) return;
    // Also without a formation: a pad that has nothing at all cannot be told to stop the trigger.
    ChangePad(ditai_index, [&](PlayerInBattleDiTaiBuffVO& pad) {
        if (magic_formation_id != -1) {
            pad.magic_formation_buff_list[source_id] = {trigger_id, magic_formation_id};
        }
    });
    StartOnPad(ditai_index, trigger_id, source_id);
}

void PlayerInGameVO::AddAnimaDiTaiBuff(int32_t ditai_index, const PlayerInBattleAnimaVO& anima,
                                       int32_t source_id) {
    const PlayerInBattleDiTaiBuffVO::PlayerInBattleAnimaBuffVO buff{anima.trigger_type, anima.trigger_value};
    ChangePad(ditai_index,
              [&](PlayerInBattleDiTaiBuffVO& pad) { pad.anima_buff_value_list[source_id] = buff; });
    const tolvi::Cell<int32_t>* hero = heroInBattleDitaiIndex.TryGetRefValue(ditai_index);
    if (hero) AddAnimaBuffs(source_id == -1 ? hero->Get() : source_id, *hero, buff);
}

void PlayerInGameVO::RemoveDiTaiBuff(int32_t ditai_index, int32_t source_id, bool is_magic_formation_buff) {
    if (!ditai_has_buff_dict.ContainsKey(ditai_index)) return;
    bool is_empty = false;
    ChangePad(ditai_index, [&](PlayerInBattleDiTaiBuffVO& pad) {
        if (is_magic_formation_buff) {
            pad.magic_formation_buff_list.Remove(source_id);
        } else {
            pad.anima_buff_value_list.Remove(source_id);
        }
        is_empty = pad.buff_list.Empty() && pad.magic_formation_buff_list.Empty() &&
                   pad.anima_buff_value_list.Empty();
    });
    if (is_empty) ditai_has_buff_dict.TryRemove(ditai_index);
    TriggerGameManager::Instance().RemoveSourceDB(source_id);
}

void PlayerInGameVO::AddHeroInBattleDitaiIndex(int32_t ditai_index, int32_t hero_smid) {
    heroInBattleDitaiIndex.TrySet(ditai_index, hero_smid);
    const DiTaiBuff* found = ditai_has_buff_dict.TryGetRefValue(ditai_index);
    if (!found) return;
    const DiTaiBuff pad = *found;
    ForEachSource(pad->buff_list, [&](int32_t source, int32_t trigger) {
        trigger_dispatch.AddTriggerRunTime(source, hero_smid, trigger);
    });
    ForEachSource(pad->magic_formation_buff_list, [&](int32_t source, const auto& formation) {
        trigger_dispatch.AddTriggerRunTime(source, hero_smid, formation.trigger_id);
    });
    ForEachSource(pad->anima_buff_value_list,
                  [&](int32_t source, const auto& anima) { AddAnimaBuffs(source, hero_smid, anima); });
}

std::vector<int32_t> PlayerInGameVO::GetDiTaiFormationList(int32_t ditai_index) const {
    std::vector<int32_t> formations;
    if (const DiTaiBuff* pad = ditai_has_buff_dict.TryGetRefValue(ditai_index)) {
        ForEachSource((*pad)->magic_formation_buff_list, [&](int32_t, const auto& formation) {
            formations.push_back(formation.magic_formation_id);
        });
    }
    return formations;
}

std::vector<int32_t> PlayerInGameVO::GetDiTaiAnimaList(int32_t ditai_index) const {
    const DiTaiBuff* pad = ditai_has_buff_dict.TryGetRefValue(ditai_index);
    return pad ? (*pad)->anima_buff_value_list.Keys() : std::vector<int32_t>();
}

void PlayerInGameVO::InitMagicFormation(const S2C_FormationEquipCombineBattleInfo& info) {
    for (const S2C_FormationEquipCombineInfo& formation : info.formation_info) {
        PlayerInBattleMagicFormationVO made{
            .sm_id = LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES),
            .config_id = formation.id,
            .level = formation.level,
            .actived_anima_list = formation.activated_formation_info,
            .magic_formation_vo = MagicFormationConfigManager::Instance().TryGetFormationVO(formation.id)};
        if (made.magic_formation_vo) made.animas.resize(made.magic_formation_vo->shape.size());
        magic_formation_backpack.TryAdd(
            formation.id, engine::MakeShared<const PlayerInBattleMagicFormationVO>(std::move(made)));
    }
}

// The title and the guild.

void PlayerInGameVO::SetTitleBuffData() {
    achivement_title_id = -1;
    const S2C_AccompanyOrnament* worn = ornament_map.Find(static_cast<int32_t>(ADORN_TYPE::ACHIEVE));
    if (!worn || IsMode(game_mode, modes_without_titles)) return;
    const AchievementTitleVO* title = PlayerConfigManager::Instance().GetTitleVO(worn->id);
    if (!title) return;
    achivement_title_id = title->id;
    const auto record_buff = [&] {
        if (title->buff_id != -1) basic_buff_list.push_back({title->buff_id, DrawSource()});
    };
    switch (static_cast<TitleEffectType>(title->effect_type)) {
        case TitleEffectType::addBuff:
            return record_buff();
        case TitleEffectType::soul_add:
            return AddRes(BattleCurrencyType::soul, title->addition);
        case TitleEffectType::gold_add:
            return AddRes(BattleCurrencyType::gold, title->addition);
        case TitleEffectType::player_count_add_final_damage_percentage:
            for (const auto& other : PlayerInGameManager::Instance()->player_info_list.GetReadOnlyArray()) {
                if (other->session_id != session_id) record_buff();
            }
            return;
        case TitleEffectType::enemy_dead_gold_addition:
        case TitleEffectType::gold_enemy_gold_addition:
            return;
    }
}

Fixed PlayerInGameVO::GetTitleEffectValue(TitleEffectType effect_type) const {
    if (achivement_title_id == -1) return 0;
    const AchievementTitleVO* title = PlayerConfigManager::Instance().GetTitleVO(achivement_title_id);
    return title && title->effect_type == static_cast<int32_t>(effect_type) ? title->addition : Fixed();
}

// Each mate brings the buff of the guild to all of them.
void PlayerInGameVO::SetGuildBuffData() {
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const auto infos = players.player_info_list.GetReadOnlyArray();
    const PlayerInGameManager::RoomInfo own = players.GetRoomPlayerInfo(session_id);
    guild_caster_ids.assign(infos.size(), -1);
    if (!own || own->guild_id == 0 || !IsMode(game_mode, modes_with_guilds)) return;
    const std::vector<PlayerInGameManager::RoomInfo> mates = infos.FindAll([&](const auto& info) {
        return info->is_blue_team == is_blue_team && info->guild_id == own->guild_id;
    });
    if (mates.size() < 2) return;
    auto caster = guild_caster_ids.begin();
    for (const PlayerInGameManager::RoomInfo& info : mates) {
        PlayerInGameVO* mate = players.GetPlayerInGameVO(info->session_id);
        if (!mate) continue;
        *caster = DrawSource();
        mate->trigger_dispatch.MakeGuildBuffPipeline(
            GuildConfigManager::Instance().GetGuildConfigVO().guild_team_buff_trigger_id, *caster++);
    }
}

// Pets.

void PlayerInGameVO::SetPetBuffData(int32_t pet_id) {
    const int32_t trigger = FieldOr(PetConfigManager::Instance().GetPet(pet_id), &PetDataVO::trigger_id, -1);
    if (trigger != -1) trigger_dispatch.MakePetPassiveBuffPipeline(trigger, pet_caster_id);
}

void PlayerInGameVO::SetPetBuffToHero(int32_t hero_smid, int32_t skin_id) {
    const PlayerPetInGameVO* pet = PlayerInGameManager::Instance()->GetPlayerPetInGameVO(session_id);
    if (!pet) return;
    const auto style = static_cast<uint32_t>(
        FieldOf(HeroConfigManager::Instance().GetHeroData(skin_id), &HeroDataVO::hero_style));
    const auto add = [&](int32_t key) {
        const auto buffs = pet->equip_custom_buff_dict.find(key);
        if (buffs == pet->equip_custom_buff_dict.end()) return;
        for (const HeroSoulBuffVO& buff : buffs->second) {
            AddBuff(pet_caster_id, hero_smid, buff.trigger_type, buff.buff_value);
        }
    };
    for (int32_t key = 0; key < hero_styles; ++key) {
        if ((style >> key & 1) != 0) add(key);
    }
    add(-1);
}

// Soul buffs. Each has as many sources as it was bought for.

void PlayerInGameVO::UpdateSoulBuffList() {
    TriggerGameManager& triggers = TriggerGameManager::Instance();
    for (const PlayerIngameBuffVO& buff : soul_buff_list.GetReadOnlyArray()) {
        triggers.RemoveSourceDB(buff.caster_smid);
    }
    soul_buff_list.Clear();
    for (const SoulBuffVO& bought : soul_buff.GetReadOnlyArray()) {
        const BuffShopVO* row = ShopConfigManager::Instance().GetBuffShopVOByID(bought.soul_buff_index);
        if (!row || row->trigger_id.empty()) continue;
        for (int32_t i = 0; i < bought.soul_buff_count; ++i) {
            soul_buff_list.Add({row->buff_id, DrawSource(), row->trigger_id[0]});
        }
    }
    for (const PlayerIngameBuffVO& buff : soul_buff_list.GetReadOnlyArray()) {
        triggers.AddSourceDB(buff.caster_smid);
        trigger_dispatch.MakeBuffShopPipeline(buff.trigger_config_id, buff.caster_smid);
    }
}

}  // namespace game
