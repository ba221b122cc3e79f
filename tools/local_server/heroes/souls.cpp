#include "tools/local_server/heroes/souls.h"

#include <algorithm>

#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "engine/math/random.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/system_settings.h"
#include "tools/local_server/tower/luck.h"

namespace game {

namespace {

using Random = engine::SeededRandom;

constexpr int32_t best_score = 1000;

bool IsSet(int32_t mask, int32_t place) {
    return place >= 0 && place < 32 && (static_cast<uint32_t>(mask) >> place & 1) != 0;
}

// The value of a buff grows with its score. It's rounded down to whole percents.
int32_t ValueAt(const HeroSoulBuffPool& pool, int32_t score) {
    if (pool.value_range.empty()) return 0;
    constexpr int64_t step = 100;
    const int64_t least = pool.value_range.front(), most = pool.value_range.back();
    const int64_t way = std::max(pool.end_score - pool.start_score, 1);
    return static_cast<int32_t>((least + (most - least) * (score - pool.start_score) / way) / step * step);
}

S2C_HeroSoulBuff Draw(const CardConfigVO& cards, int32_t group, const std::vector<int32_t>& odds,
                      Random& random) {
    int32_t seed = random.Range(1, 1'000'000'000);
    const int32_t colour = Luck(seed).DrawPlace(odds);
    const auto kinds = AllWhere(cards.hero_soul_buff_pool, &HeroSoulBuffPool::group_id, group,
                                &HeroSoulBuffPool::colour, colour);
    if (kinds.empty()) return {};
    const HeroSoulBuffPool& pool =
        *kinds[static_cast<size_t>(random.Range(0, static_cast<int32_t>(kinds.size())))];
    const int32_t score = random.Range(pool.start_score, std::max(pool.end_score, pool.start_score) + 1);
    return {.id = pool.id, .val = ValueAt(pool, score), .score = score};
}

int32_t ScoreOfSoul(const S2C_HeroSoulInfoItem& soul) {
    int32_t score = 0;
    for (const S2C_HeroSoulBuff& buff : soul.buffs) score += buff.score;
    return score;
}

const std::vector<int32_t>& SoulsOfHero(const ServerTables& tables, int32_t hero) {
    return FieldOf(tables.Get<HeroConfigVO>().hero.Find(hero), &HeroDataVO::hero_soul);
}

// The souls of a sample player's hero: two, if he has come far enough, with all places open.
S2C_HeroSoulInfo SoulsOfSample(const ServerTables& tables, const Player& player, int32_t hero) {
    constexpr int32_t slots = 2;
    const std::vector<int32_t> odds = {5, 15, 30, 35, 15};
    const CardConfigVO& cards = tables.Get<CardConfigVO>();
    const std::vector<int32_t>& souls = SoulsOfHero(tables, hero);
    Random random(static_cast<uint32_t>(player.id) * 31 + static_cast<uint32_t>(hero));
    S2C_HeroSoulInfo info;
    const S2C_GveHeroInfo* const owned = player.heroes.gve_card_package.Find(hero);
    if (!owned) return info;
    for (int32_t slot = 0; slot < std::min(slots, static_cast<int32_t>(souls.size())); ++slot) {
        const HeroSoulVO* soul = cards.hero_soul.Find(ItemAt(souls, slot));
        if (!soul || owned->level + 1 < soul->unlock_hero_lv) continue;
        info.slot_unlock |= 1 << slot;
        S2C_HeroSoulInfoItem& item = info.pos_map[slot];
        item.unlock = (1 << soul->trigger_num) - 1;
        for (int32_t place = 0; place < soul->trigger_num; ++place)
            item.buffs.push_back(Draw(cards, ItemAt(soul->group_id, place), odds, random));
    }
    return info;
}

}  // namespace

// ---- a soul

OwnSoul::OwnSoul(const ServerTables& tables, const Player& player, S2C_HeroSoul& all, int32_t hero,
                 int32_t slot)
    : tables_(tables), all_(all), hero_(hero), slot_(slot) {
    const S2C_GveHeroInfo* const known = player.heroes.gve_card_package.Find(hero);
    if (!known || known->count != -1) return;  // only on trial
    level_ = known->level;
    soul_ = tables.Get<CardConfigVO>().hero_soul.Find(ItemAt(SoulsOfHero(tables, hero), slot));
}

bool OwnSoul::IsOpen() const {
    const S2C_HeroSoulInfo* hero = all_.soul_map.Find(hero_);
    return IsThere() && (level_ + 1 >= soul_->unlock_hero_lv || (hero && IsSet(hero->slot_unlock, slot_)));
}

OwnSoul OwnSoul::Before() const {
    OwnSoul before = *this;
    before.soul_ =
        tables_.Get<CardConfigVO>().hero_soul.Find(ItemAt(SoulsOfHero(tables_, hero_), --before.slot_));
    return before;
}

S2C_HeroSoulInfoItem& OwnSoul::State() const {
    S2C_HeroSoulInfoItem& state = OfHero().pos_map[slot_];
    if (state.unlock == 0) OpenByScore(state);
    return state;
}

int32_t OwnSoul::KeptOf(const std::vector<int32_t>& places) const {
    const S2C_HeroSoulInfoItem& state = State();
    int32_t kept = 0;
    for (const int32_t place : places) {
        if (IsSet(state.unlock, place) && ItemAt(state.buffs, place).id != 0) kept |= 1 << place;
    }
    return kept;
}

int32_t OwnSoul::Refine(int32_t kept, const std::vector<int32_t>& odds, int32_t seed) const {
    S2C_HeroSoulInfoItem& state = State();
    state.lock_info = kept;
    Random random(static_cast<uint32_t>(seed));
    int32_t best = -1;
    for (int32_t place = 0; place < soul_->trigger_num; ++place) {
        if (!IsSet(state.unlock, place) || IsSet(kept, place)) continue;
        // Clients find buffs by their place, so places before it may have to be empty.
        if (std::ssize(state.buffs) <= place) state.buffs.resize(static_cast<size_t>(place) + 1);
        S2C_HeroSoulBuff& buff = state.buffs[static_cast<size_t>(place)];
        buff = Draw(tables_.Get<CardConfigVO>(), ItemAt(soul_->group_id, place), odds, random);
        if (best < 0 || buff.score > ItemAt(state.buffs, best).score) best = place;
    }
    OpenByScore(state);
    return best;
}

void OwnSoul::OpenPlace(int32_t place) const {
    State().unlock |= 1 << place;
}

void OwnSoul::Purify(int32_t place, int32_t seed) const {
    constexpr int32_t least = 5, most = 40;
    S2C_HeroSoulBuff& buff = State().buffs[static_cast<size_t>(place)];
    const HeroSoulBuffPool* pool =
        FirstWhere(tables_.Get<CardConfigVO>().hero_soul_buff_pool, &HeroSoulBuffPool::id, buff.id);
    if (!pool) return;
    const int32_t more = Random(static_cast<uint32_t>(seed)).Range(least, most + 1);
    buff.score = std::min(buff.score + more, best_score);
    buff.val = ValueAt(*pool, buff.score);
    OpenByScore(State());
}

// Opens the places for which the score is high enough. They stay open if it falls again.
void OwnSoul::OpenByScore(S2C_HeroSoulInfoItem& state) const {
    const int32_t score = ScoreOfSoul(state);
    for (int32_t place = 0; place < soul_->trigger_num; ++place) {
        if (score >= ItemAt(soul_->unlock_score, place)) state.unlock |= 1 << place;
    }
}

// ---- all of them

int32_t Souls::ScoreOf(const S2C_HeroSoulInfo& hero) {
    int32_t score = 0;
    for (const S2C_HeroSoulInfoItem& soul : hero.pos_map.Values()) score += ScoreOfSoul(soul);
    return score;
}

S2C_HeroSoulInfo Souls::Of(const Asked& asked, int32_t player, int32_t hero) {
    const auto sample =
        std::ranges::find(People(), player, [](const Person& person) { return person.player.id; });
    if (sample != People().end()) return SoulsOfSample(asked.service.tables, sample->player, hero);
    const S2C_HeroSoul all = asked.players.Find(player, souls_of_heroes);
    const S2C_HeroSoulInfo* known = all.soul_map.Find(hero);
    return known ? *known : S2C_HeroSoulInfo();
}

const SystemVO* Souls::SettingOf(const ServerTables& tables, int32_t place) {
    constexpr SYSTEMCONFIG_ID settings[] = {SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_0,
                                            SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_1,
                                            SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_2};
    if (place < 1 || place > std::ssize(settings)) return nullptr;
    return Setting(tables, settings[place - 1]);
}

int32_t Souls::ExtraOf(const ServerTables& tables, int32_t place, int32_t base_buff) {
    const std::vector<int32_t>& extras = FieldOf(SettingOf(tables, place), &SystemVO::param);
    for (size_t at = 0; at + 1 < extras.size(); at += 2) {
        if (extras[at] == base_buff) return extras[at + 1];
    }
    return 0;
}

// Only the buffs of the places: battles add what a soul gives by itself.
S2C_HeroSoulBattleItem Souls::BuffsOf(const ServerTables& tables, const Player& player, int32_t hero,
                                      const S2C_HeroSoulInfo& souls) {
    S2C_HeroSoul all{.soul_map = {{hero, souls}}};
    S2C_HeroSoulBattleItem told{.slot_unlock = souls.slot_unlock};
    for (const auto& [slot, state] : souls.pos_map) {
        const OwnSoul soul(tables, player, all, hero, slot);
        if (!soul.IsOpen()) continue;
        for (int32_t place = 0; place < std::ssize(state.buffs); ++place) {
            const S2C_HeroSoulBuff& buff = state.buffs[static_cast<size_t>(place)];
            if (!IsSet(state.unlock, place) || buff.id == 0) continue;
            told.buffs.push_back({.id = buff.id, .val = buff.val});
            const int32_t base = soul.Row().base_trigger_id;
            if (const int32_t extra = ExtraOf(tables, place, base))
                told.buffs.push_back({.id = base, .val = extra});
        }
    }
    return told;
}

tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> Souls::InBattle(const Asked& asked) {
    tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> heroes;
    const Player self = asked.Self();
    for (const auto& [hero, souls] : asked.players.Find(asked.player, souls_of_heroes).soul_map)
        heroes[hero] = BuffsOf(asked.service.tables, self, hero, souls);
    return heroes;
}

}  // namespace game
