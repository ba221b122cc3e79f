#include "battle/commands/equipment/magic_formations.h"

#include <algorithm>
#include <utility>

#include "base/lazy_state_machine_guid_utils.h"
#include "base/string_data.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/equipment/magic_formations_commands.h"
#include "battle/commands/equipment/merging.h"
#include "battle/loop/draws.h"
#include "battle/players/formation_events.h"
#include "battle/players/formation_pads.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/heroes/magic_formation_config_manager.h"

// Anima stones, and the magic formations that they fill.
namespace game {

using engine::Fixed;
using engine::Shared;

namespace {

constexpr size_t animas_merged_at_once = 2;
constexpr int32_t highest_quality = 2;
constexpr int32_t no_pad = FormationPads::none;
constexpr int32_t no_trigger = -1;

enum LoadState : int32_t { FILLING = 0, FULL = 1, WORN = 2 };

const MagicFormationConfigManager& FormationTable() {
    return MagicFormationConfigManager::Instance();
}

// Players' lists hold what never changes: whoever changes something puts a copy in its place.
MagicFormation Keep(const Actor& actor, PlayerInBattleMagicFormationVO changed) {
    const int32_t id = changed.config_id;
    const auto formation = engine::MakeShared<const PlayerInBattleMagicFormationVO>(std::move(changed));
    actor.vo->magic_formation_backpack.TrySet(id, formation);
    actor.Tell(EVENT_DEFINE::REFRESH_MAGIC_FORMATION_BACKPACK);
    return formation;
}

int32_t TriggerOfLevel(const MagicFormationVO& formation, int32_t level) {
    const bool has_level = level >= 0 && static_cast<size_t>(level) < formation.trigger_id.size();
    return has_level ? formation.trigger_id[static_cast<size_t>(level)] : no_trigger;
}

// Merging.

std::vector<Anima> Named(const PlayerInGameVO& player, const std::vector<int32_t>& sm_ids) {
    return player.anima_backpack.GetReadOnlyArray().FindAll(
        [&](const Anima& anima) { return Has(sm_ids, anima->sm_id); });
}

Anima MergeSameAnima(const PlayerInBattleAnimaVO& anima) {
    return anima.level < highest_quality ? InGameShopManager::CreatAnima(anima.config_id + 1)
                                         : InGameShopManager::CreatAnimaByQuality(highest_quality);
}
Anima MergeAnimaLevel(const PlayerInBattleAnimaVO& anima) {
    return InGameShopManager::CreatAnimaByQuality(std::min(anima.level + 1, highest_quality));
}

// Filling.

// Once every place has a stone. Only if each is of the kind that its place asks for, the formation has a
// trigger, of the level of the weakest.
void Complete(const Actor& actor, PlayerInBattleMagicFormationVO& formation) {
    if (Has(formation.animas, Anima())) return;
    const MagicFormationVO& config = *formation.magic_formation_vo;
    int32_t level = formation.level;
    bool fits = TriggerOfLevel(config, level) != no_trigger;
    for (size_t place = 0; place < formation.animas.size(); ++place) {
        const PlayerInBattleAnimaVO& anima = *formation.animas[place];
        fits = fits && anima.index == ItemAt(config.anima_index, static_cast<int32_t>(place));
        level = std::min(level, anima.level);
    }
    formation.load_state = FULL;
    if (fits) {
        formation.level = level;
        formation.trigger_id = TriggerOfLevel(config, level);
    }
    if (!actor.IsLocal()) return;
    if (fits) Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("SYSTEM_TIPS_1617"));
    actor.Tell(EVENT_DEFINE::SHOW_ANIMA_ACTIVATE_EFFECT, fits ? 1 : 0);
}

// Wearing.

void ShowOnPad(const Actor& actor, int32_t pad, bool works) {
    if (actor.IsLocal()) Show(EVENT_DEFINE::MAGIC_FORMATION_DITAI_EFFECT, pad, works);
}

}  // namespace

Anima InGameShopManager::CreatAnima(int32_t anima_config_id) {
    const MagicAnimaVO* config = FormationTable().TryGetAnimaVO(anima_config_id);
    if (!config) return nullptr;
    constexpr int32_t whole = 10000;
    return engine::MakeShared<const PlayerInBattleAnimaVO>(PlayerInBattleAnimaVO{
        .sm_id = tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES),
        .config_id = config->id,
        .level = config->lv,
        .index = config->index,
        .trigger_type = config->type,
        .trigger_value = config->val_type != 0 ? Fixed(config->value) : Fixed(config->value) / whole});
}

Anima InGameShopManager::CreatAnimaByQuality(int32_t quality) {
    const int32_t* config_id = DrawOne(FormationTable().GetAnimaListByQuality(quality));
    return config_id ? CreatAnima(*config_id) : nullptr;
}

void InGameShopManager::AlchemyEquipBossDropAnima(int32_t enemy_owner_session_id,
                                                  const std::string& enemy_config_id, engine::FixedVec3 pos) {
    const Actor owner(enemy_owner_session_id);
    const int32_t* quality = owner ? DropArgsOf(enemy_config_id) : nullptr;
    const Anima anima = quality ? CreatAnimaByQuality(*quality) : nullptr;
    if (!anima) return;
    AfterLanding([session_id = owner.session_id, anima] {
        const Actor player(session_id);
        if (!player) return;
        player.vo->anima_backpack.Add(anima);
        StatisticsManager::Instance().AddActivatedAnima(session_id, anima->config_id);
        player.Tell(EVENT_DEFINE::REFRESH_ANIMA_BACKPACK);
        player.Tell(EVENT_DEFINE::REFRESH_ANIMA_REDDOT);
    });
    if (!owner.IsLocal()) return;
    ShowLive(EVENT_DEFINE::SHOW_DROP_ANIMA, owner.session_id, DropEquipVO{anima->level, {anima->sm_id}}, pos);
}

Refusal InGameShopManager::AutoSynthesisAnima(int32_t session_id, const std::vector<int32_t>& sell_ids) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    std::vector<Anima> made;
    const auto merge_all = [&](int32_t PlayerInBattleAnimaVO::*alike, const auto& merge) {
        ForEachAlike<animas_merged_at_once>(
            Named(*actor.vo, sell_ids), alike, [&](std::span<const Anima> pair) {
                for (const Anima& anima : pair) actor.vo->anima_backpack.Remove(anima);
                const Anima anima = merge(*pair[0]);
                if (!anima) return;
                made.push_back(anima);
                StatisticsManager::Instance().AddActivatedAnima(session_id, anima->config_id);
            });
    };
    merge_all(&PlayerInBattleAnimaVO::config_id, MergeSameAnima);
    merge_all(&PlayerInBattleAnimaVO::level, MergeAnimaLevel);
    actor.vo->anima_backpack.AddRange(made);
    actor.Tell(EVENT_DEFINE::REFRESH_ANIMA_BACKPACK);
    PlayMergeSound(actor);
    return Refusal::none;
}

Refusal InGameShopManager::PutAnimaIntoMagicFormation(int32_t session_id, int32_t sm_id,
                                                      int32_t magic_formation_id, int32_t index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const Anima anima = actor.vo->anima_backpack.GetReadOnlyArray().Find(
        [&](const Anima& stone) { return stone->sm_id == sm_id; });
    const MagicFormation* found = actor.vo->magic_formation_backpack.TryGetRefValue(magic_formation_id);
    if (!anima || !found || !(*found)->magic_formation_vo) return Refusal::no_such_thing;
    PlayerInBattleMagicFormationVO formation = **found;
    const auto place = static_cast<size_t>(index);
    if (index < 0 || place >= formation.animas.size()) return Refusal::no_such_thing;
    if (formation.load_state != FILLING || formation.animas[place]) return Refusal::already_there;

    actor.vo->anima_backpack.Remove(anima);
    formation.animas[place] = anima;
    const bool fits = anima->index == ItemAt(formation.magic_formation_vo->anima_index, index);
    if (fits && !Has(formation.actived_anima_list, index)) {
        formation.actived_anima_list.push_back(index);
        StatisticsManager::Instance().AddActivatedFormation(session_id, magic_formation_id, index);
    }
    Complete(actor, formation);
    Keep(actor, std::move(formation));
    actor.Tell(EVENT_DEFINE::REFRESH_ANIMA_BACKPACK);
    PlayMergeSound(actor);
    return Refusal::none;
}

Refusal InGameShopManager::LoadMagicFormationToHero(int32_t session_id, int32_t hero_sm_id,
                                                    int32_t magic_formation_id) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_sm_id) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_sm_id);
    const MagicFormation* found = actor.vo->magic_formation_backpack.TryGetRefValue(magic_formation_id);
    if (!found || !(*found)->magic_formation_vo) return Refusal::no_such_thing;
    if (*hero->magic_formation.Get()) return Refusal::already_there;
    if ((*found)->load_state != FULL) return Refusal::not_on_offer;

    PlayerInBattleMagicFormationVO formation = **found;
    const std::vector<int32_t> pads =
        FormationPads::GetMagicFormationDitais(*formation.magic_formation_vo, hero->ditai_index, session_id);
    const bool has_trigger = formation.HasEffect();
    TriggerGameManager& triggers = TriggerGameManager::Instance();
    if (has_trigger) triggers.AddSourceDB(formation.sm_id);
    for (size_t place = 0; place < formation.animas.size(); ++place) {
        PlayerInBattleAnimaVO anima = *formation.animas[place];
        anima.ditai_index = place < pads.size() ? pads[place] : no_pad;
        formation.animas[place] = engine::MakeShared<const PlayerInBattleAnimaVO>(anima);
        if (anima.ditai_index == no_pad) continue;
        triggers.AddSourceDB(anima.sm_id);
        actor.vo->AddAnimaDiTaiBuff(anima.ditai_index, anima, anima.sm_id);
        if (!has_trigger) continue;
        actor.vo->AddMagicFormationDiTaiBuff(anima.ditai_index, formation.trigger_id, formation.config_id,
                                             formation.sm_id);
        ShowOnPad(actor, anima.ditai_index, true);
    }
    formation.load_state = WORN;
    const MagicFormation worn = Keep(actor, std::move(formation));
    hero->magic_formation.Set(worn);
    if (actor.IsLocal()) Show(EVENT_DEFINE::MAGIC_FORMATION_PLAY_EFFECT, worn);
    StatisticsManager::Instance().AddUseFormation(session_id, magic_formation_id, worn->trigger_id);
    return Refusal::none;
}

void TakeOffMagicFormation(const Actor& actor, BasicHero& hero) {
    const MagicFormation worn = *hero.magic_formation.Get();
    if (!worn) return;
    hero.magic_formation.Set(nullptr);
    PlayerInBattleMagicFormationVO formation = *worn;
    TriggerGameManager& triggers = TriggerGameManager::Instance();
    triggers.RemoveSourceDB(formation.sm_id);
    for (const Anima& anima : formation.animas) {
        triggers.RemoveSourceDB(anima->sm_id);
        if (anima->ditai_index == no_pad) continue;
        actor.vo->RemoveDiTaiBuff(anima->ditai_index, anima->sm_id, false);
        if (!formation.HasEffect()) continue;
        actor.vo->RemoveDiTaiBuff(anima->ditai_index, formation.sm_id, true);
        ShowOnPad(actor, anima->ditai_index, false);
    }
    formation.load_state = FULL;
    Keep(actor, std::move(formation));
}

namespace command_rows {

constexpr CommandRow magic_formations_rows[] = {
    {command::auto_synthesis_anima, gve, cmd<&InGameShopManager::AutoSynthesisAnima>},
    {command::put_anima_into_magic_formation, gve, cmd<&InGameShopManager::PutAnimaIntoMagicFormation>},
    {command::put_magic_formation_into_hero, gve, cmd<&InGameShopManager::LoadMagicFormationToHero>},
};
extern const CommandRows magic_formations = magic_formations_rows;

}  // namespace command_rows

}  // namespace game
