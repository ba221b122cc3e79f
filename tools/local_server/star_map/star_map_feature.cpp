#include <algorithm>
#include <chrono>
#include <map>
#include <string>
#include <vector>

#include "config/constants/privileges.h"
#include "config/managers/levels/talent_effects.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "net/messages/account.h"
#include "net/messages/endless.h"
#include "net/messages/gve_records.h"
#include "net/messages/items.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/names.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/recharge/privileges.h"
#include "tools/local_server/red_dots.h"
#include "tools/local_server/star_map/refusals.h"
#include "tools/local_server/star_map/star_map.h"
#include "tools/local_server/system_settings.h"

// The star map. A player can spend all his points on each page.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using Levels = tolvi::OrderedMap<int32_t, int32_t>;

// The names of the pages and their lit stars. All else is worked out from these.
constexpr Kept<S2C_UserKnowledgeInfo> star_pages{"star_map"};
constexpr size_t page_count = 3;

std::vector<S2C_EndlessEsotericaInfo>& PagesOf(S2C_UserKnowledgeInfo& own) {
    own.knowledge_info_array.resize(page_count, {.name = "empty"});
    return own.knowledge_info_array;
}
int32_t PageInUse(const Asked& asked, GameMode mode = GameMode::endless) {
    return std::clamp(PresetInUse(asked, mode, PRESET_TYPE::ENDDLESS), 0, int32_t{page_count} - 1);
}
bool IsOpen(const Asked& asked, int32_t page) {
    const int32_t open = std::max(1, Privilege(asked, asked.Self(), ForNobles::star_map_pages));
    return page >= 0 && page < std::min(open, int32_t{page_count});
}

const LevelCampaignConfigVO& Table(const Asked& asked) {
    return asked.service.tables.Get<LevelCampaignConfigVO>();
}
const SecretDictionTalentUp* Talent(const Asked& asked, int32_t id) {
    return FirstWhere(Table(asked).secret_diction_talent_up, &SecretDictionTalentUp::skill_id, id);
}
// The price of this level of a star, and what it leads to.
const EndlessSecretDictionaryTalentUpLevelVO* Step(const Asked& asked, int32_t talent, int32_t level) {
    using Row = EndlessSecretDictionaryTalentUpLevelVO;
    return FirstWhere(Table(asked).talent_skill_uplevel, &Row::skill_id, talent, &Row::level, level);
}
int32_t PointsFor(const Asked& asked, int32_t talent, int32_t level) {
    const auto* step = Step(asked, talent, level);
    return step ? ItemAt(step->need_point, 0) : 0;
}
int32_t Spent(const Asked& asked, const Levels& lit) {
    int32_t points = 0;
    for (const auto& [talent, level] : lit) {
        for (int32_t reached = 1; reached <= level; ++reached) points += PointsFor(asked, talent, reached);
    }
    return points;
}

// Adds the stars that can be lit next, with level 0.
Levels WithOpenOnes(const Asked& asked, const Levels& lit) {
    Levels all = lit;
    for (const auto& [type, start] : Table(asked).talent_type_init) {
        for (const int32_t talent : start.talent_skill_ids) all.Add(talent, 0);
    }
    for (const auto& [talent, level] : lit) {
        for (int32_t reached = 1; reached <= level; ++reached) {
            const auto* step = Step(asked, talent, reached);
            if (!step) continue;
            for (const int32_t next : step->unlock_next_skill) all.Add(next, 0);
        }
    }
    return all;
}

// The tasks that earn points, with the player's progress.
std::vector<S2C_TaskInfoHolder> TasksOf(const Asked& asked) {
    const Player self = asked.Self();
    const BattleCounts counts = CountsOf(asked, asked.player);
    int32_t wave = 0;
    for (const S2C_BattleStatisticsSummary& level : counts.endless.Values())
        wave = std::max(wave, level.max_wave);
    // The player's progress, by type of task.
    const std::vector<int32_t> reached = {0, self.character.level, wave,
                                          static_cast<int32_t>(self.heroes.gve_card_package.Count()),
                                          static_cast<int32_t>(counts.Wins())};
    std::vector<S2C_TaskInfoHolder> tasks;
    for (const auto& [id, task] : Table(asked).talent_task) {
        const int32_t done = std::min(ItemAt(reached, task.type), task.value);
        tasks.push_back({.id = id, .num = done, .state = done >= task.value ? 1 : 0});
    }
    return tasks;
}
// What tasks have earned, and what the player has been given besides: that stays in his bag, as each page can
// use all of it.
int32_t Earned(const Asked& asked) {
    constexpr int32_t starlight = 100425;
    int32_t points = 0;
    for (const S2C_Item& item : asked.Self().items.item_package) {
        if (item.pid == starlight) points += item.num;
    }
    for (const S2C_TaskInfoHolder& task : TasksOf(asked)) {
        if (task.state != 1) continue;
        for (const ItemRewardConfigVO& reward : Table(asked).talent_task[task.id].item_rewards)
            points += reward.count;
    }
    return points;
}

S2C_UserKnowledgeInfo InfoOf(const Asked& asked) {
    S2C_UserKnowledgeInfo info = asked.players.Find(asked.player, star_pages);
    const int32_t earned = Earned(asked);
    for (S2C_EndlessEsotericaInfo& page : PagesOf(info)) {
        page.talent_skill_point = std::max(0, earned - Spent(asked, page.talent_info_map));
        page.talent_info_map = WithOpenOnes(asked, page.talent_info_map);
    }
    info.used_knowledge_index = PageInUse(asked);
    info.talent_task_list = TasksOf(asked);
    return info;
}

Messages TellPages(const Asked& asked) {
    return {Say(answer::GET_ENDLESS_ESOTERICA_INFO, InfoOf(asked))};
}
Messages TellEffects(const Asked& asked) {
    return {LitStars::Of(asked).Tell()};
}

Refused WhyNotLight(const Asked& asked, const Levels& lit, int32_t talent, int32_t earned) {
    if (!Talent(asked, talent)) return refused::NoSuchTalent;
    const int32_t* level = lit.Find(talent);
    if (!WithOpenOnes(asked, lit).Has(talent)) return refused::TalentIsClosed;
    const int32_t next = level ? *level + 1 : 1;
    if (!Step(asked, talent, next)) return refused::TalentIsLit;
    return earned - Spent(asked, lit) < PointsFor(asked, talent, next) ? refused::NoStarlight : Refused::No;
}

Messages Light(const Asked& asked, const C2S_EndlessEsotericaTalentUplevel& wanted) {
    Refused why_not = refused::StarPageIsClosed;
    if (IsOpen(asked, wanted.current_knowledge_index)) {
        const int32_t earned = Earned(asked);
        asked.players.Change(asked.player, star_pages, [&](S2C_UserKnowledgeInfo& own, Player&) {
            Levels& lit = PagesOf(own)[static_cast<size_t>(wanted.current_knowledge_index)].talent_info_map;
            why_not = WhyNotLight(asked, lit, wanted.skill_id, earned);
            if (why_not == Refused::No) ++lit[wanted.skill_id];
        });
    }
    if (why_not != Refused::No) return {Refuse(answer::ENDLESS_ESOTERICA_TALENT_UPLEVEL_ERROR, why_not)};
    return {LitStars::Of(asked).Tell(), Say(answer::ENDLESS_ESOTERICA_TALENT_UPLEVEL, InfoOf(asked))};
}

// ---- the mark that leads there, as long as a star of the page in use can be lit

bool CanLight(const Asked& asked) {
    S2C_UserKnowledgeInfo own = asked.players.Find(asked.player, star_pages);
    const Levels& lit = PagesOf(own)[static_cast<size_t>(PageInUse(asked))].talent_info_map;
    const int32_t earned = Earned(asked);
    for (const auto& [star, level] : WithOpenOnes(asked, lit)) {
        if (WhyNotLight(asked, lit, star, earned) == Refused::No) return true;
    }
    return false;
}

struct StarMarks {
    std::map<int32_t, bool> told;  // by player
};

Said TellStarMark(const Asked& asked, bool is_red) {
    asked.service.Remember<StarMarks>().told[asked.player] = is_red;
    return TellRedDots({{RedDotType::STAR_MAP, is_red}});
}

Messages GreetWithStars(const Asked& asked) {
    return {TellStarMark(asked, CanLight(asked))};
}

// Looks for new points, as these can come from anything that players do.
void LookForStars(const Asked& asked) {
    const bool is_red = CanLight(asked);
    if (asked.service.Remember<StarMarks>().told[asked.player] != is_red)
        asked.service.Tell(asked.player, TellStarMark(asked, is_red));
}

// Takes all points of a page back for a price. An empty page costs nothing.
Messages Reset(const Asked& asked, const C2S_IntHolder& wanted) {
    Refused why_not = refused::StarPageIsClosed;
    Messages messages;
    if (IsOpen(asked, wanted.int_value)) {
        const SystemVO* setting = Setting(asked.service.tables, SYSTEMCONFIG_ID::ENDLESS_POINT);
        const Price price = setting ? Price::Of({}, setting->item_rewards) : Price();
        asked.players.Change(asked.player, star_pages, [&](S2C_UserKnowledgeInfo& own, Player& player) {
            Levels& lit = PagesOf(own)[static_cast<size_t>(wanted.int_value)].talent_info_map;
            why_not = lit.Empty() || price.TakeFrom(player) ? Refused::No : refused::TooDear;
            if (why_not != Refused::No) return;
            lit = {};
            messages = {Say(answer::PACKAGE_BASE_SYNC, player.items)};
        });
    }
    if (why_not != Refused::No) return {Refuse(answer::ENDLESS_ESOTERICA_TALENT_RESET_ERROR, why_not)};
    messages.push_back(LitStars::Of(asked).Tell());
    messages.push_back(Say(answer::ENDLESS_ESOTERICA_TALENT_RESET, InfoOf(asked)));
    return messages;
}

// Turns to another page. The list follows the answer, as the screens are drawn from it.
Messages ChangePage(const Asked& asked, const C2S_SetAncientKnowledge& wanted) {
    enum : int32_t { use = 1, rename = 2 };
    constexpr size_t longest_name = 12;  // characters
    if (!IsOpen(asked, wanted.current_knowledge_index))
        return {Refuse(answer::GLOBAL_ERROR_MESSAGE, refused::StarPageIsClosed)};
    Messages messages;
    if (wanted.set_type == use) {
        messages = UseInPreset(asked, PRESET_TYPE::ENDDLESS, wanted.current_knowledge_index);
    } else if (wanted.set_type == rename) {
        const std::string name = NameIn(wanted.name, longest_name);
        if (name.empty()) return {Refuse(answer::GLOBAL_ERROR_MESSAGE, refused::BadName)};
        asked.players.Change(asked.player, star_pages, [&](S2C_UserKnowledgeInfo& own, Player&) {
            PagesOf(own)[static_cast<size_t>(wanted.current_knowledge_index)].name = name;
        });
    }
    messages.push_back(
        Say(answer::ENDLESS_ESOTERICA_RENAME, {.name = wanted.name,
                                               .current_knowledge_index = wanted.current_knowledge_index,
                                               .set_type = wanted.set_type}));
    messages.push_back(Say(answer::GET_ENDLESS_ESOTERICA_INFO, InfoOf(asked)));
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::GET_ENDLESS_ESOTERICA_INFO, TellPages>(),   On<ask::STAR_MAP_ACTIVATE_LIST, TellEffects>(),
    On<ask::ENDLESS_ESOTERICA_TALENT_UPLEVEL, Light>(), On<ask::ENDLESS_ESOTERICA_TALENT_RESET, Reset>(),
    On<ask::ENDLESS_ESOTERICA_RENAME, ChangePage>(),
};

}  // namespace

LitStars LitStars::Of(const Asked& asked, GameMode mode) {
    LitStars stars(asked);
    S2C_UserKnowledgeInfo own = asked.players.Find(asked.player, star_pages);
    stars.levels_ = PagesOf(own)[static_cast<size_t>(PageInUse(asked, mode))].talent_info_map;
    for (const auto& [id, level] : stars.levels_) {
        const SecretDictionTalentUp* talent = level > 0 ? Talent(asked, id) : nullptr;
        if (!talent) continue;
        for (const int32_t effect : talent->effect_type) ++stars.effects_[effect];
    }
    return stars;
}

int64_t LitStars::Less(int64_t price, int32_t effect) const {
    const int32_t* stars = effects_.Find(effect);
    return stars ? price - TalentEffects::PartOf(price, Table(asked_).talent_effect.Find(effect), *stars)
                 : price;
}

Price LitStars::Less(Price price, int32_t effect) const {
    for (S2C_UserResourcesVO& resource : price.resources) resource.count = Less(resource.count, effect);
    return price;
}

Goods LitStars::More(Goods goods, int32_t effect) const {
    const int32_t* stars = effects_.Find(effect);
    const TalentEffectVO* row = Table(asked_).talent_effect.Find(effect);
    if (!stars || !row) return goods;
    for (S2C_ItemReward& item : goods.items) {
        if (Has(row->limit_param, item.id))
            item.count += static_cast<int32_t>(TalentEffects::PartOf(item.count, row, *stars));
    }
    return goods;
}

Said LitStars::Tell() const {
    return Say(answer::STAR_MAP_ACTIVATE_LIST, {.map = effects_});
}

namespace server_features {
extern const ServerFeature star_map{.answers = answers,
                                    .after_login = GreetWithStars,
                                    .after_return = GreetWithStars,
                                    .look_after = LookForStars};
}

}  // namespace game
