#include "ui/battle/heroes/hero_details.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "app/text/game_utils.h"
#include "base/string_data.h"
#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/lookup.h"
#include "config/records/buffs.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

using engine::Concat;
using engine::Fixed;
using tolvi::StringData;
using Buff = TriggerBuffType;

FIELDS(HeroDetailRow, detail_text, value_text);

namespace {

// Two places at most.
std::string Short(double value) {
    const auto hundredths = std::llround(value * 100);
    std::string text = Concat(hundredths / 100);
    if (hundredths % 100 == 0) return text;
    const auto rest = std::abs(hundredths % 100);
    if (hundredths < 0 && hundredths > -100) text = "-0";
    return rest % 10 == 0 ? Concat(text, '.', rest / 10) : Concat(text, rest < 10 ? ".0" : ".", rest);
}

std::string Percent(Fixed value) {
    return Concat(Short(value.ToFloat() * 100), '%');
}

// Screens of a player tell nothing of what he pays in shops.
bool IsAboutHeroes(Buff type) {
    static constexpr Buff others[] = {Buff::dizzy, Buff::store_props_discount, Buff::store_hero_level_up,
                                      Buff::population_level_up_discount, Buff::population_max_limit_up};
    return std::find(std::begin(others), std::end(others), type) == std::end(others);
}

// "VALUE#CODE#TEXT#TITLE": what a trigger counts, under one of these codes.
constexpr int32_t counted[] = {
    TriggerGameManager::BUFF_SPECIAL_DESC_KEY, TriggerGameManager::BUFF_TASK_DESC_KEY,
    TriggerGameManager::STONE_BUFF_DESC_KEY, TriggerGameManager::STONE_SKILL_DESC_KEY};

bool IsTask(const std::string& desc) {
    return desc.find('#') != std::string::npos;
}

template <class Handler>
void ForEachDescription(const BasicHero& hero, const Handler& handler) {
    for (const int32_t source : {hero.player_session_id, hero.SMID()}) {
        TriggerGameManager::Pipelines pipelines;
        if (!TriggerGameManager::Instance().GetPipelines(source, pipelines)) continue;
        for (const auto& pipeline : pipelines) {
            if (pipeline->desc_key != "empty") handler(*pipeline, pipeline->target == source);
        }
    }
}

}  // namespace

std::vector<HeroDetail> HeroDetails::Buffs(const BasicHero& hero) {
    BuffManagerV2::AllBuffs own, of_player;
    BuffManagerV2::Instance().GetAllBuff(hero.SMID(), own);
    BuffManagerV2::Instance().GetAllBuff(hero.player_session_id, hero.player_session_id, of_player);
    for (const auto& [type, value] : of_player) own[type] = own[type] + value;

    std::vector<HeroDetail> lines;
    const StringData& texts = StringData::Instance();
    for (const auto& [type, value] : own) {
        const std::string key = Concat("TRIGGER_", static_cast<int32_t>(type));
        if (value == 0 || !IsAboutHeroes(type) || !texts.TryGetStringIndex(key)) continue;
        const bool is_time = type == Buff::add_summon_duartion_time || type == Buff::add_burn_damage_time;
        const double shown = value.ToFloat() / (is_time ? BATTLE_DEFINE::FRAME_RATE : 1);
        lines.push_back({texts.GetString(key, {Short(shown)}), ""});
    }
    ForEachDescription(hero, [&](const TriggerPipelineEdge& pipeline, bool is_own) {
        if (is_own && !IsTask(pipeline.desc_key)) lines.push_back({texts.GetString(pipeline.desc_key), ""});
    });
    return lines;
}

std::vector<HeroDetail> HeroDetails::Tasks(const BasicHero& hero) {
    std::vector<HeroDetail> lines;
    // Several stones may have the same task, which is told once.
    struct Stones {
        size_t line;
        int count = 0;
    };
    std::map<std::string, Stones> stones;
    ForEachDescription(hero, [&](const TriggerPipelineEdge& pipeline, bool) {
        for (const int32_t code : counted) {
            Fixed now;
            const auto task = GameUtils::GetSpecialBuffDesc(std::to_string(code), pipeline.desc_key);
            if (!task || !TriggerGameManager::TryGetMemoryStorage(hero.player_session_id,
                                                                  pipeline.trigger_smid, code, now))
                continue;
            if (code == TriggerGameManager::STONE_BUFF_DESC_KEY) {
                const auto [known, is_new] = stones.try_emplace(task->desc_key, Stones{lines.size()});
                ++known->second.count;
                if (!is_new) return;
            }
            lines.push_back({StringData::Instance().GetString(task->desc_key),
                             Concat(now.ToInt(), '/', task->target_value)});
            return;
        }
    });
    for (const auto& [desc, stone] : stones) {
        lines[stone.line].text +=
            StringData::Instance().GetString("STONE_EUQIPNUM", {std::to_string(stone.count)});
    }
    return lines;
}

std::vector<HeroDetail> HeroDetails::Formations(const BasicHero& hero) {
    std::vector<HeroDetail> lines;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(hero.player_session_id);
    if (!player) return lines;
    const StringData& texts = StringData::Instance();
    for (const int32_t id : player->GetDiTaiFormationList(hero.ditai_index)) {
        const auto* own = player->magic_formation_backpack.TryGetRefValue(id);
        const MagicFormationVO* formation = own && *own ? (*own)->magic_formation_vo : nullptr;
        if (!formation) continue;
        const std::string effect =
            texts.GetString(ItemAt(formation->effect_desc, std::max((*own)->level, 0)));
        lines.push_back({Concat(texts.GetString(formation->name), " ", effect), ""});
    }
    return lines;
}

std::vector<HeroDetail> HeroDetails::Properties(const BasicHero& hero) {
    constexpr int32_t physic = AttackCommondUtils::TYPE::PHYSIC, magic = AttackCommondUtils::TYPE::MAGIC;
    constexpr int32_t hit = AttackCommondUtils::ACTION_TYPE::NORMAL,
                      skill = AttackCommondUtils::ACTION_TYPE::SKILL;
    const engine::BigInt with_buffs = hero.GetNormalAttackDamage(false);
    const Fixed mana = std::clamp(hero.GetBuffValue(Buff::add_mp_recovery) / 100, Fixed(0), Fixed(1)) / 20;
    std::vector<std::string> values = {
        GameUtils::GetDamageSimpleValue(with_buffs),
        Concat(hero.current_mp().ToInt(), '/', hero.mp_limit().ToInt()),
        Concat(hero.strength.Get().ToInt()),
        Concat(hero.agility.Get().ToInt()),
        Concat(hero.intelligence.Get().ToInt()),
        Concat(Short(static_cast<double>(hero.attack_speed) / BATTLE_DEFINE::FRAME_RATE), 's'),
        Concat((mana * hero.mp_limit()).ToInt()),
    };
    for (const int32_t by : {hit, skill}) {
        for (const int32_t kind : {physic, magic}) values.push_back(Percent(hero.GetCriticalRate(by | kind)));
        for (const int32_t kind : {physic, magic})
            values.push_back(Percent(hero.GetCriticalDamagePercentage(by | kind)));
    }
    if (hero.GetSummonLimit() != 0) {
        for (const Buff buff : {Buff::add_summon_attack_percent, Buff::add_summon_critical_hit,
                                Buff::add_summon_attack_speed, Buff::add_summon_move_speed})
            values.push_back(Percent(hero.GetBuffValue(buff) / 100));
        values.push_back(Concat(hero.GetSummonLimit()));
        values.push_back(Concat(
            Short(hero.GetBuffValue(Buff::add_summon_duartion_time).ToFloat() / BATTLE_DEFINE::FRAME_RATE),
            's'));
    }
    std::vector<HeroDetail> lines;
    for (size_t i = 0; i < values.size(); ++i) {
        lines.push_back(
            {StringData::Instance().GetString(Concat("ATTRIBUTE_DETAILS_", i)), std::move(values[i])});
    }
    return lines;
}

void HeroDetailRow::SetData(const HeroDetail& detail) {
    detail_text->SetValue(detail.text);
    value_text->SetValue(detail.value);
}

}  // namespace game
