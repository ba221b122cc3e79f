#include "ui/battle/heroes/hero_details.h"

#include <algorithm>
#include <cmath>

#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/buffs.h"
#include "config/records/heroes.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

using engine::Concat;
using engine::Fixed;
using tolvi::StringData;
using Buff = TriggerBuffType;

FIELDS(HeroDetailRow, detail_text, value_text);

namespace {

// The number with two decimal places at most.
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

// Whether a player reads of this buff: not if it's about prices in shops, or if the table hides it.
bool IsTold(Buff type) {
    static constexpr Buff others[] = {Buff::dizzy, Buff::store_props_discount, Buff::store_hero_level_up,
                                      Buff::population_level_up_discount, Buff::population_max_limit_up};
    const TriggerTypeInfo* info =
        HeroConfigManager::Instance().TryGetTriggerTypeInfo(static_cast<int32_t>(type));
    return FieldOr(info, &TriggerTypeInfo::show, 1) != 0 &&
           std::find(std::begin(others), std::end(others), type) == std::end(others);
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
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(hero.player_session_id);
    for (const int32_t source : {hero.player_session_id, hero.SMID()}) {
        TriggerGameManager::Pipelines pipelines;
        if (!TriggerGameManager::Instance().GetPipelines(source, pipelines)) continue;
        for (const auto& pipeline : pipelines) {
            // Both have those between them, and the player those for his other heroes.
            const bool is_for_player = pipeline->target == hero.player_session_id;
            if (is_for_player != (source == hero.player_session_id)) continue;
            // The buffs that all heroes have from the player's pet and skills are left out: other screens
            // tell of them.
            const bool is_of_all = player && source == hero.SMID() &&
                                   (pipeline->source == player->endless_skills_caster_id ||
                                    pipeline->source == player->pet_caster_id);
            if (pipeline->desc_key != "empty" && !is_of_all) handler(*pipeline, pipeline->target == source);
        }
    }
}

void Add(BuffManagerV2::AllBuffs& totals, const BuffManagerV2::AllBuffs& more) {
    for (const auto& [type, value] : more) totals[type] = totals[type] + value;
}

// The texts have the sign of what usually comes, as "+{0}%". Some buffs take away.
std::string TextOfBuff(const std::string& key, double value) {
    std::string text = TextOf(key, {Short(value)});
    const auto join = [&](std::string_view signs, std::string_view sign) {
        const size_t place = text.find(signs);
        if (place != std::string::npos) text.replace(place, signs.size(), sign);
    };
    join("+-", "-");
    join("--", "+");
    return text;
}

std::vector<HeroDetail> LinesOf(const BuffManagerV2::AllBuffs& buffs) {
    std::vector<HeroDetail> lines;
    const StringData& texts = StringData::Instance();
    for (const auto& [type, value] : buffs) {
        const std::string key = Concat("TRIGGER_", static_cast<int32_t>(type));
        if (value == 0 || !IsTold(type) || !texts.TryGetStringIndex(key)) continue;
        const bool is_time = type == Buff::add_summon_duartion_time || type == Buff::add_burn_damage_time;
        const double shown = value.ToFloat() / (is_time ? BATTLE_DEFINE::FRAME_RATE : 1);
        lines.push_back({TextOfBuff(key, shown)});
    }
    return lines;
}

}  // namespace

std::vector<HeroDetail> HeroDetails::Buffs(const BasicHero& hero) {
    BuffManagerV2::AllBuffs own, of_player;
    BuffManagerV2::Instance().GetAllBuff(hero.SMID(), own);
    BuffManagerV2::Instance().GetAllBuff(hero.player_session_id, hero.player_session_id, of_player);
    Add(own, of_player);
    std::vector<HeroDetail> lines = LinesOf(own);
    ForEachDescription(hero, [&](const TriggerPipelineEdge& pipeline, bool is_own) {
        if (is_own && !IsTask(pipeline.desc_key)) lines.push_back({TextOf(pipeline.desc_key)});
    });
    return lines;
}

std::vector<HeroDetail> HeroDetails::Tasks(const BasicHero& hero) {
    struct Task {
        std::string title;  // keys of texts
        std::string desc;
        std::string progress;
        int stones = 0;  // several may have the same task, which is told once
    };
    std::vector<Task> tasks;
    const auto add = [&](const TriggerPipelineEdge& pipeline, bool) {
        for (const int32_t code : counted) {
            Fixed now;
            const auto task = GameUtils::GetSpecialBuffDesc(std::to_string(code), pipeline.desc_key);
            if (!task || !TriggerGameManager::TryGetMemoryStorage(hero.player_session_id,
                                                                  pipeline.trigger_smid, code, now))
                continue;
            const bool is_of_stone = code == TriggerGameManager::STONE_BUFF_DESC_KEY;
            const auto same = std::find_if(tasks.begin(), tasks.end(), [&](const Task& known) {
                return known.stones > 0 && known.desc == task->desc_key;
            });
            if (is_of_stone && same != tasks.end()) {
                ++same->stones;
                return;
            }
            tasks.push_back({.title = task->title_key.empty() ? "TRIGGER_PROCESS" : task->title_key,
                             .desc = task->desc_key,
                             .progress = Concat(now.ToInt(), '/', task->target_value),
                             .stones = is_of_stone ? 1 : 0});
            return;
        }
    };
    ForEachDescription(hero, add);

    std::vector<HeroDetail> lines;
    const std::string* title = nullptr;
    for (const Task& task : tasks) {
        if (!title || *title != task.title) lines.push_back({.text = TextOf(task.title), .is_title = true});
        title = &task.title;
        std::string text = TextOf(task.desc);
        if (task.stones > 0) text += TextOf("STONE_EUQIPNUM", {std::to_string(task.stones)});
        lines.push_back({std::move(text), task.progress});
    }
    return lines;
}

namespace {

// What the stones on the hero's pad give to him and to the player.
BuffManagerV2::AllBuffs BuffsOfStones(const BasicHero& hero, const PlayerInGameVO& player) {
    const BuffManagerV2& buffs = BuffManagerV2::Instance();
    BuffManagerV2::AllBuffs totals;
    for (const int32_t stone : player.GetDiTaiAnimaList(hero.ditai_index)) {
        BuffManagerV2::AllBuffs own;
        buffs.GetAllBuff(stone, hero.SMID(), own);
        Add(totals, own);
        TriggerGameManager::Pipelines pipelines;
        if (!TriggerGameManager::Instance().GetPipelines(stone, pipelines)) continue;
        for (const auto& pipeline : pipelines) {
            BuffManagerV2::AllBuffs of_hero, of_player;
            buffs.GetAllBuff(pipeline->SMID, hero.SMID(), of_hero);
            totals.merge(of_hero);  // buffs that are counted already stay as they are
            buffs.GetAllBuff(pipeline->SMID, player.session_id, of_player);
            Add(totals, of_player);
        }
    }
    return totals;
}

}  // namespace

std::vector<HeroDetail> HeroDetails::Formations(const BasicHero& hero) {
    std::vector<HeroDetail> lines;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(hero.player_session_id);
    if (!player) return lines;
    for (const int32_t id : player->GetDiTaiFormationList(hero.ditai_index)) {
        const auto* own = player->magic_formation_backpack.TryGetRefValue(id);
        const MagicFormationVO* formation = own && *own ? (*own)->magic_formation_vo : nullptr;
        if (!formation || !(*own)->HasEffect()) continue;
        lines.push_back({.text = TextOf(formation->name), .is_title = true});
        if ((*own)->level >= 0) lines.push_back({TextOf(ItemAt(formation->effect_desc, (*own)->level))});
    }
    for (HeroDetail& line : LinesOf(BuffsOfStones(hero, *player))) lines.push_back(std::move(line));
    return lines;
}

std::vector<HeroDetail> HeroDetails::Properties(const BasicHero& hero) {
    constexpr int32_t physic = AttackCommondUtils::TYPE::PHYSIC, magic = AttackCommondUtils::TYPE::MAGIC;
    constexpr int32_t hit = AttackCommondUtils::ACTION_TYPE::NORMAL,
                      skill = AttackCommondUtils::ACTION_TYPE::SKILL;
    const engine::BigInt own = hero.attack.Get() - hero.GetBuffValue(Buff::add_attack).ToInt();
    const engine::BigInt more = hero.GetNormalAttackDamage(false) - own;
    const Fixed recovery =
        std::clamp(hero.GetBuffValue(Buff::add_mp_recovery) / 100, Fixed(0), Fixed(1)) / 20;
    std::vector<std::string> values = {
        own.ToText() + QualityColors::GetColorStr(engine::look::good, Concat(" (+ ", more.ToText(), ')')),
        Concat(hero.current_mp().ToInt(), '/', hero.mp_limit().ToInt()),
        Concat(hero.strength.Get().ToInt()),
        Concat(hero.agility.Get().ToInt()),
        Concat(hero.intelligence.Get().ToInt()),
        Short(static_cast<double>(hero.attack_speed) / BATTLE_DEFINE::FRAME_RATE),
        Concat((recovery * hero.mp_limit()).ToInt()),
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
            "秒"));
    }
    constexpr size_t mana_line = 1;  // or rage, or energy
    constexpr int32_t first_text = 2;
    std::vector<HeroDetail> lines;
    for (size_t i = 0; i < values.size(); ++i) {
        const std::string key =
            i == mana_line
                ? Concat("SYSTEM_TIPS_87", FieldOf(hero.heroConfigData, &HeroDataVO::mp_type) + first_text)
                : Concat("ATTRIBUTE_DETAILS_", i);
        lines.push_back({TextOf(key), std::move(values[i])});
    }
    return lines;
}

void HeroDetailRow::SetData(const HeroDetail& detail) {
    detail_text->SetValue(detail.text);
    detail_text->SetColor(detail.is_title ? engine::look::gold : engine::look::text);
    value_text->SetValue(detail.value);
}

}  // namespace game
