#include <algorithm>
#include <set>
#include <vector>

#include "config/constants/hero_colour.h"
#include "config/managers/levels/talent_effects.h"
#include "config/managers/lookup.h"
#include "config/records/cards.h"
#include "config/records/heroes.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "net/messages/pvp.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/learning.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/heroes/refusals.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/star_map/star_map.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- which heroes there are

// The heroes of the season: all that the table shows.
std::vector<int32_t> SeasonHeroes(const Asked& asked) {
    std::vector<int32_t> heroes;
    for (const auto& [id, hero] : asked.service.tables.Get<HeroConfigVO>().hero) {
        if (hero.is_show_card == 1) heroes.push_back(id);
    }
    return heroes;
}
Messages ListSeasonHeroes(const Asked& asked) {
    return {Say(answer::PVP_GET_SEASON_HEROES, {.heroes = SeasonHeroes(asked)})};
}
Messages TellNewHeroes(const Asked& asked) {
    return {Say(answer::NEW_HERO_STATE, {.ordinary_heroes = SeasonHeroes(asked)})};
}

// ---- how they grow

// The row for the next step of a hero. Both tables list the steps of each colour in order.
template <class Row>
const Row* StepFrom(const tolvi::Rows<Row>& table, int32_t colour, int32_t reached) {
    return ItemAt(AllWhere(table, &Row::colour, colour), reached);
}

// A player's hero with the price of his next level and quality.
struct Growth {
    Growth(const Asked& asked, Player& player, int32_t id)
        : table(asked.service.tables.Get<CardConfigVO>()),
          player(player),
          hero(player.heroes.gve_card_package.Find(id)),
          id(id) {
        if (hero && hero->count != -1) hero = nullptr;  // on trial
        if (!hero) return;
        const HeroDataVO* data = asked.service.tables.Get<HeroConfigVO>().hero.Find(id);
        colour = FieldOf(data, &HeroDataVO::colour);
        quality = StepFrom(table.hero_quality_up, colour, hero->quality);
        is_best_quality = !StepFrom(table.hero_quality_up, colour, hero->quality + 1);
        level = StepFrom(table.hero_level_up, colour, hero->level);
    }

    // A level costs experience, which all heroes share. A break also costs one of two kinds of items.
    Refused RaiseLevel(int32_t which_item, const LitStars& stars) {
        if (!hero) return refused::NoSuchHero;
        if (!HasNextLevel()) return refused::NotBetterYet;
        const bool is_break = level->is_break == 1;
        // Below 0 a star has made the level cheaper than what he has learned for it: the pool gets the rest.
        const int64_t experience = Needed(stars) - hero->exp;
        if (player.heroes.exp_pool < experience) return refused::TooDear;
        if (is_break) {
            const bool takes_other = which_item == 1 && !level->cost_item_replace.Empty();
            const Price price =
                Price::Of(level->cost_resource, takes_other ? level->cost_item_replace : level->cost_item);
            if (!stars.Less(price, TalentEffects::cheaper_break).TakeFrom(player)) return refused::TooDear;
        }
        player.heroes.exp_pool -= experience;
        hero->exp = 0;
        Rise();
        return Refused::No;
    }
    // He rises by himself, but not beyond a break. Returns what he could use of the experience.
    int64_t Learn(int64_t experience, const LitStars& stars) {
        player.heroes.exp_pool += TakeSurplus(stars);
        hero->exp += experience;
        while (HasNextLevel() && level->is_break != 1 && hero->exp >= Needed(stars)) {
            hero->exp -= Needed(stars);
            Rise();
        }
        return experience - TakeSurplus(stars);
    }
    Refused RaiseQuality() {
        if (!hero) return refused::NoSuchHero;
        if (!quality || is_best_quality) return refused::NotBetterYet;
        const bool has_cards = hero->hero_card_num >= quality->cost_card_num;
        if (!has_cards || !Price::Of(quality->cost_resource, quality->cost_item).TakeFrom(player))
            return refused::TooDear;
        hero->hero_card_num -= quality->cost_card_num;
        ++hero->quality;
        return Refused::No;
    }

    // Raises the quality for a single item instead of the hero's cards.
    Refused RaiseQualityAtOnce(const HeroDataVO* data) {
        if (!hero) return refused::NoSuchHero;
        const ItemRewardConfigVO* cost = data ? RowAt(data->cost_items, 0) : nullptr;
        if (!cost || data->colour < HeroColour::orange || is_best_quality) return refused::NotBetterYet;
        if (!Price{.items = {{.id = cost->id, .count = cost->count}}}.TakeFrom(player))
            return refused::TooDear;
        ++hero->quality;
        return Refused::No;
    }

    bool HasNextLevel() const { return quality && level && hero->level + 1 < quality->level_limit; }
    int64_t Needed(const LitStars& stars) const {
        return level->is_break == 1 ? level->need_exp
                                    : stars.Less(level->need_exp, TalentEffects::cheaper_level);
    }
    void Rise() { level = StepFrom(table.hero_level_up, colour, ++hero->level); }
    // Leaves him with less than his next level costs, and with nothing where his quality ends: the others can
    // use it.
    int64_t TakeSurplus(const LitStars& stars) {
        const int64_t most = HasNextLevel() ? std::max<int64_t>(Needed(stars) - 1, 0) : 0;
        const int64_t surplus = std::max<int64_t>(hero->exp - most, 0);
        hero->exp -= surplus;
        return surplus;
    }

    const CardConfigVO& table;
    Player& player;
    S2C_GveHeroInfo* hero;
    int32_t id, colour = 0;
    const HeroQualityUpVO* quality = nullptr;
    const HeroLevelUpVO* level = nullptr;
    bool is_best_quality = false;
};

// Changes a hero. The new data is sent before the answer, as the screens read it then.
template <class Raise>
Messages Grow(const Asked& asked, int32_t id, Reply<> done, Reply<S2C_Lobby_Error> refused,
              const Raise& raise) {
    Messages messages;
    Refused why_not = refused::NoSuchHero;
    asked.players.Change(asked.player, [&](Player& player) {
        Growth growth(asked, player, id);
        why_not = raise(growth);
        if (why_not != Refused::No) return;
        messages = {Say(answer::UPDATE_USER_DATA, player.character),
                    Say(answer::PACKAGE_BASE_SYNC, player.items),
                    Say(answer::PACKAGE_GVE_HERO_SYNC, player.heroes), Say(done)};
    });
    if (why_not != Refused::No) return {Refuse(refused, why_not)};
    messages.insert(messages.begin(), TellSoulMarks(asked).front());  // levels open souls
    return messages;
}

Messages RaiseLevel(const Asked& asked, const C2S_HeroLevelUp& wanted) {
    const LitStars stars = LitStars::Of(asked);
    return Grow(asked, wanted.hero_id, answer::GVE_HERO_LEVEL_UP, answer::GVE_HERO_LEVEL_UP_ERROR,
                [&](Growth& growth) { return growth.RaiseLevel(wanted.use_which_item, stars); });
}
Messages RaiseQuality(const Asked& asked, const C2S_GVEHeroLevelup& wanted) {
    return Grow(asked, wanted.hero_id, answer::GVE_HERO_QUALITY_UP, answer::GVE_HERO_QUALITY_UP_ERROR,
                [](Growth& growth) { return growth.RaiseQuality(); });
}

Messages RaiseQualityAtOnce(const Asked& asked, const C2S_GVEHeroLevelup& wanted) {
    return Grow(asked, wanted.hero_id, answer::HERO_QUICK_QUALITY_UP, answer::HERO_QUICK_QUALITY_UP_ERROR,
                [&](Growth& growth) {
                    return growth.RaiseQualityAtOnce(
                        asked.service.tables.Get<HeroConfigVO>().hero.Find(wanted.hero_id));
                });
}

// ---- what they learn in battles

template <class Result>
void AddFighters(const Asked& asked, std::set<int32_t>& heroes) {
    const auto& skins = asked.service.tables.Get<HeroConfigVO>().skin_list;
    const Payload& told = asked.message.data;
    if (!told.Is<Result>()) return;
    const D2D_BattleEndUsingHeroes* own = told.Get<Result>().heroes.Find(asked.player);
    for (const D2D_BattleEndUsingHero& hero : FieldOf(own, &D2D_BattleEndUsingHeroes::heroes)) {
        const SkinDataVO* skin = FirstWhere(skins, &SkinDataVO::skin_id, hero.hero_id);
        heroes.insert(FieldOf(skin, &SkinDataVO::hero_original_id));
    }
}

}  // namespace

Lesson::Lesson(const Asked& asked, int64_t most) : asked_(asked), most_(most), stars_(LitStars::Of(asked)) {
    AddFighters<C2S_SendGVEBattleResult>(asked, fighters_);
    AddFighters<C2S_SendEndlessGVEBattleResult>(asked, fighters_);
}

std::vector<S2C_HeroLevelUpInfo> Lesson::Teach(Player& player, int64_t pool) const {
    std::vector<Growth> heroes;
    for (const int32_t id : player.heroes.gve_card_package.Keys()) {
        const Growth growth(asked_, player, id);
        if (growth.hero && fighters_.contains(id)) heroes.push_back(growth);
    }
    std::vector<S2C_HeroLevelUpInfo> learned;
    for (Growth& growth : heroes) {
        const int64_t gained = growth.Learn(std::min(most_, pool / 2 / std::ssize(heroes)), stars_);
        const S2C_GveHeroInfo& hero = *growth.hero;
        if (gained == 0) continue;
        learned.push_back({.hero_id = SkinOn(growth.id, hero),
                           .hero_level = hero.level,
                           .hero_exp = hero.exp,
                           .use_exp = gained});
    }
    return learned;
}

namespace {

// ---- what they wear

Messages WearSkin(const Asked& asked, const C2S_SkinIdHolder& wanted) {
    Messages messages;
    asked.players.Change(asked.player, [&](Player& player) {
        for (const int32_t id : player.heroes.gve_card_package.Keys()) {
            S2C_GveHeroInfo& hero = player.heroes.gve_card_package[id];
            if (!hero.have_skin_map.Has(wanted.skin_id)) continue;
            hero.wear_skin_id = wanted.skin_id;
            messages = {Say(answer::PACKAGE_GVE_HERO_SYNC, player.heroes), Say(answer::SKIN_WEAR)};
        }
    });
    if (messages.empty()) return {Refuse(answer::SKIN_WEAR_ERROR, refused::NoSuchItem)};
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::PVP_GET_SEASON_HEROES, ListSeasonHeroes>(), On<ask::NEW_HERO_STATE, TellNewHeroes>(),
    On<ask::GVE_HERO_LEVEL_UP, RaiseLevel>(),           On<ask::GVE_HERO_QUALITY_UP, RaiseQuality>(),
    On<ask::HERO_QUALITY_UP, RaiseQualityAtOnce>(),     On<ask::SKIN_WEAR, WearSkin>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature heroes{.answers = answers};
}

}  // namespace game
