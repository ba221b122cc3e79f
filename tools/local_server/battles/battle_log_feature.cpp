#include <algorithm>
#include <array>
#include <chrono>
#include <functional>
#include <map>
#include <type_traits>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "battle/loop/mode_family.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/shop.h"
#include "engine/core/text.h"
#include "net/messages/endless_records.h"
#include "net/messages/honours.h"
#include "net/messages/pvp_records.h"
#include "net/messages/win_or_die_records.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"

namespace game {

RECORD(LoggedBattle, uid, time, mode, level, is_won, wave, length, power, fighters);

namespace {

using engine::BigInt;
using Detail = D2D_BattleArrayDetail;
using Fighter = S2C_BattleRecordDetailPlayer;
using Clock = GameService::Clock;

struct BattleLog {
    std::vector<LoggedBattle> battles;  // the latest first

    static const tolvi::RecordType Type;
};
RECORD(BattleLog, battles);
constexpr Kept<BattleLog> battle_log{"battle_log"};

// ---- what results tell

// Limits the lists, as clients could send any number.
void Shorten(std::vector<Detail>& heroes) {
    constexpr size_t most_heroes = 20, most_equipment = 6;
    std::ranges::stable_sort(heroes, std::greater(), &Detail::damage);
    heroes.resize(std::min(heroes.size(), most_heroes));
    for (Detail& hero : heroes) hero.equips.resize(std::min(hero.equips.size(), most_equipment));
}

Fighter FighterOf(const auto& player) {
    Fighter fighter{.target_session_id = player.session_id, .target_name = player.name};
    fighter.image = player.image;
    return fighter;
}

enum Team : int32_t { together, blue, red };

// The player among those who fought; null if he didn't.
const Fighter* FindFighter(const LoggedBattle& battle, int32_t player) {
    const auto fighter = std::ranges::find(battle.fighters, player, &Fighter::target_session_id);
    return fighter == battle.fighters.end() ? nullptr : &*fighter;
}

// Adds the players with their sides, from the record with which the battle began.
template <class Battle>
void AddFighters(const Payload& begun, std::vector<Fighter>& fighters) {
    if (!begun.Is<Battle>()) return;
    for (const auto& one : begun.Get<Battle>().players) {
        if constexpr (requires { one.player; }) {
            fighters.push_back(FighterOf(one.player));
        } else {
            fighters.push_back(FighterOf(one));
        }
        if constexpr (std::is_same_v<Battle, S2C_PVPReadyFinishData>)
            fighters.back().team_type = one.is_blue_team ? blue : red;
    }
}

void AddDeeds(Fighter& fighter, const C2S_BattleRecord& record) {
    fighter.total_gold = record.total_gold;
    fighter.total_soul_num = record.total_soul_num;
    fighter.details = record.details;
}
void AddDeeds(Fighter& fighter, const C2S_FightStatistics& statistics) {
    fighter.total_gold = statistics.gold;
    fighter.total_soul_num = statistics.total_soul_num;
    for (const C2S_HeroStatistics& hero : statistics.heros_statistics) {
        Detail& detail = fighter.details.emplace_back(Detail{.hero_id = hero.hero_id,
                                                             .star = hero.star,
                                                             .damage = hero.damage,
                                                             .kills = hero.kill,
                                                             .second_damage = hero.dps,
                                                             .control_time = hero.control});
        for (const C2S_EquipmentStaisVO& worn : hero.equipmentStaisVOs)
            detail.equips.push_back({.equip_id = worn.equipment_config_id, .level = worn.level});
    }
}

// Takes the length of the battle from any result message, and what each player did from those that tell it.
template <class Result>
void AddResult(const Result& result, int32_t player, LoggedBattle& battle) {
    constexpr int64_t frames = 30;  // a second
    battle.length = std::max<int64_t>(result.end_frame, 0) * 1000 / frames;
    for (Fighter& fighter : battle.fighters) {
        if constexpr (requires { result.battle_records; }) {
            const C2S_BattleRecordInfo* record = result.battle_records.Find(fighter.target_session_id);
            if (!record) continue;
            AddDeeds(fighter, record->battle_record);
            if (fighter.target_session_id == player) battle.power = record->battle_record.total_fight_power;
        } else if constexpr (requires { result.statistics; }) {
            const C2S_FightStatistics* statistics = result.statistics.Find(fighter.target_session_id);
            if (statistics) AddDeeds(fighter, *statistics);
        }
    }
    if constexpr (requires { result.is_blue_win_team; }) {
        const Fighter* self = FindFighter(battle, player);
        battle.is_won = self && (self->team_type == blue) == result.is_blue_win_team;
        battle.wave = result.honor_statistics.wave;
    }
}
template <class Result>
void AddIfTold(const Payload& told, int32_t player, LoggedBattle& battle) {
    if (told.Is<Result>()) AddResult(told.Get<Result>(), player, battle);
}

// ---- keeping them

struct Starts {
    struct Start {
        std::string uid;
        Clock::time_point time;
    };
    std::map<int32_t, Start> latest;  // by player
};

// Who was away at its end tells of a battle later than the others.
int64_t EndOf(const Asked& asked, const LoggedBattle& battle) {
    int64_t end = tolvi::Utils::GetCurrentMillisecond();
    for (const Fighter& fighter : battle.fighters) {
        const std::vector<LoggedBattle> known =
            asked.players.Find(fighter.target_session_id, battle_log).battles;
        const auto same = std::ranges::find(known, battle.uid, &LoggedBattle::uid);
        if (same != known.end()) end = std::min(end, same->time);
    }
    return end;
}

void Keep(const Asked& asked, LoggedBattle battle) {
    constexpr size_t most_battles = 40;
    battle.time = EndOf(asked, battle);
    const int32_t season = PresentSeason(asked.service.tables);
    int32_t robots = 0;
    for (Fighter& fighter : battle.fighters) {
        Shorten(fighter.details);
        // Clients open no page for ids below 0, as robots have none.
        if (!asked.players.Find(fighter.target_session_id)) fighter.target_session_id = -++robots;
    }
    bool has_crowns = false;
    asked.players.Change([&](Changes& all) {
        BattleLog& log = all.Of(asked.player, battle_log);
        if (std::ranges::count(log.battles, battle.uid, &LoggedBattle::uid) > 0) return;
        all.Of(asked.player, battle_counts).Add(battle, asked.player, season);
        has_crowns = BringCrowns(asked, all);
        log.battles.insert(log.battles.begin(), std::move(battle));
        log.battles.resize(std::min(log.battles.size(), most_battles));
    });
    if (has_crowns) TellCrowns(asked);
}

// ---- those of the sample players

std::vector<Detail> SampleHeroes(const Asked& asked, const Player& player, int64_t strength) {
    const auto& equipment = asked.service.tables.Get<ShopConfigVO>().equipment_config;
    const std::vector<int32_t>& known = equipment.Keys();
    std::vector<Detail> heroes;
    for (const int32_t hero : player.heroes.gve_card_package.Keys()) {
        const auto place = static_cast<int64_t>(heroes.size());
        Detail& detail = heroes.emplace_back(Detail{.hero_id = hero,
                                                    .star = static_cast<int32_t>(4 - place / 2),
                                                    .damage = BigInt(strength * (7 - place) * (hero % 7 + 9)),
                                                    .kills = strength / 40 + (hero / 100 + strength) % 23,
                                                    .second_damage = BigInt(strength * (hero % 11 + 1)),
                                                    .control_time = hero / 100 % 3 * strength});
        for (int64_t worn = 0; worn < 3 - place / 2 && !known.empty(); ++worn) {
            const int32_t id = known[static_cast<size_t>(hero / 100 + worn * 7) % known.size()];
            detail.equips.push_back({.equip_id = id, .level = equipment.Find(id)->lv});
        }
    }
    return heroes;
}

// Made-up battles of a sample player, a few a day. They are the same at each call.
std::vector<LoggedBattle> SampleBattles(const Asked& asked, const Person& person) {
    constexpr GameMode modes[] = {GameMode::gve,     GameMode::pvp_1v1_rank, GameMode::gve,
                                  GameMode::endless, GameMode::pvp_fair,     GameMode::pvp_1v1_friend};
    constexpr int32_t count = 25, first_level = 3, levels_of_level = 8;
    constexpr int64_t hour = 3'600'000, minute = 60'000;
    const int32_t id = person.player.id;
    const int64_t now = tolvi::Utils::GetCurrentMillisecond() / hour * hour - person.minutes_away * minute;
    std::vector<LoggedBattle> battles;
    for (int32_t i = 0; i < count; ++i) {
        const int32_t draw = id * 7 + i * 13;
        LoggedBattle& battle = battles.emplace_back(
            LoggedBattle{.uid = engine::Concat("sample-", id, '-', i),
                         .time = now - i * 5 * hour - draw % 50 * minute,
                         .mode = static_cast<int32_t>(modes[static_cast<size_t>(draw) % std::size(modes)]),
                         .level = first_level + person.player.character.level / levels_of_level,
                         .is_won = draw % 5 < 3,
                         .wave = 12 + draw % 19,
                         .length = (9 + draw % 11) * minute + draw % 60 * 1000,
                         .power = person.player.character.level * 900 + draw % 700});
        if (battle.mode != static_cast<int32_t>(GameMode::gve)) battle.level = 1;
        const bool is_duel = IsMode(static_cast<GameMode>(battle.mode), ModeFamily::versus);
        for (int32_t seat = 0; seat < (is_duel ? 2 : 1 + draw % 4); ++seat) {
            const size_t next = static_cast<size_t>(id - People()[0].player.id + seat * (1 + i % 3));
            const Player& player = People()[next % People().size()].player;
            Fighter& fighter = battle.fighters.emplace_back(FighterOf(player.character));
            fighter.team_type = is_duel ? blue + seat : int32_t{together};
            fighter.total_gold = 900 + draw % 700 + seat * 110;
            fighter.total_soul_num = draw % 60 + seat;
            fighter.details = SampleHeroes(asked, player, battle.wave * 10 + seat);
        }
    }
    return battles;
}

// ---- what pages show of them

// The kind of battle, as clients number it. Modes without a kind of their own use the mode's number.
int32_t KindOf(GameMode mode) {
    switch (mode) {
        case GameMode::gve:
            return 1;
        case GameMode::endless:
            return 10;
        case GameMode::wpvp:
            return 5;
        case GameMode::pvp_nvn:
            return 8;
        case GameMode::pvp_1v1:
        case GameMode::pvp_1v1_friend:
            return 9;
        case GameMode::pvp_fair:
            return 19;
        case GameMode::pvp_1v1_rank:
            return 3;
        default:
            return static_cast<int32_t>(mode);
    }
}

S2C_BattleRecord RecordOf(const LoggedBattle& battle, const S2C_UserInfo& owner) {
    S2C_BattleRecord record{.room_id = battle.uid,
                            .time = battle.time,
                            .type = KindOf(static_cast<GameMode>(battle.mode)),
                            .result = battle.is_won ? 0 : 1,
                            .wave_index = battle.wave,
                            .use_time = battle.length,
                            .name = owner.name,
                            .image = owner.image,
                            .level = owner.level,
                            .level_id = battle.level};
    const Fighter* self = FindFighter(battle, owner.session_id);
    if (!self) return record;
    record.details = self->details;
    for (Detail& hero : record.details) {
        record.heros.push_back({.hero_id = hero.hero_id, .star = hero.star, .hero_skin_id = hero.hero_id});
        hero.equips.clear();  // seen in the details alone
    }
    return record;
}

Messages ListBattles(const Asked& asked, const C2S_BattleRecords& wanted) {
    constexpr size_t rows = 10;  // of a page
    S2C_BattleRecords page{.target_session_id = wanted.session_id};
    const FoundPlayer owner = asked.players.Find(wanted.session_id);
    const std::vector<LoggedBattle> battles =
        owner ? BattlesOf(asked, wanted.session_id) : std::vector<LoggedBattle>();
    page.all_page = static_cast<int32_t>((battles.size() + rows - 1) / rows);
    const size_t first = std::min(static_cast<size_t>(std::max(wanted.page, 1) - 1) * rows, battles.size());
    for (size_t i = first; i < std::min(first + rows, battles.size()); ++i)
        page.records.push_back(RecordOf(battles[i], owner->character));
    return {Say(S2C_MESSAGE_TYPE::BATTLE_RECORDS, page)};
}

Messages TellBattle(const Asked& asked, const C2S_BattleRecordDetail& wanted) {
    S2C_BattleRecordDetail detail;
    for (LoggedBattle& battle : BattlesOf(asked, wanted.session_id)) {
        if (battle.uid == wanted.room_uuid) detail.battle_record_list = std::move(battle.fighters);
    }
    // Whether it may be seen can have changed since.
    for (Fighter& fighter : detail.battle_record_list) {
        if (const FoundPlayer player = asked.players.Find(fighter.target_session_id))
            fighter.peerage_info = player->ShownPeerage();
    }
    return {Say(S2C_MESSAGE_TYPE::BATTLE_RECORD_DETAIL, detail)};
}

constexpr ServerAnswer log_answers[] = {
    On<C2S_MESSAGE_TYPE::BATTLE_RECORDS, ListBattles>(),
    On<C2S_MESSAGE_TYPE::BATTLE_RECORD_DETAIL, TellBattle>(),
};

}  // namespace

std::vector<LoggedBattle> BattlesOf(const Asked& asked, int32_t player) {
    const Person* sample = FindPerson(player);
    return sample ? SampleBattles(asked, *sample) : asked.players.Find(player, battle_log).battles;
}

void NoteStart(const Asked& asked, const std::string& uid) {
    asked.service.Remember<Starts>().latest[asked.player] = {uid, asked.service.Now()};
}

void LogBattle(const Asked& asked, const std::string& uid, LoneBattle battle) {
    using std::chrono::milliseconds, std::chrono::duration_cast;
    const Starts::Start& start = asked.service.Remember<Starts>().latest[asked.player];
    if (start.uid != uid && !HasBegun(asked, uid)) return;
    const auto length =
        start.uid == uid ? duration_cast<milliseconds>(asked.service.Now() - start.time) : milliseconds();
    LoggedBattle logged{.uid = uid,
                        .mode = static_cast<int32_t>(battle.mode),
                        .level = battle.level,
                        .is_won = battle.is_won,
                        .wave = battle.wave,
                        .length = length.count(),
                        .fighters = {FighterOf(asked.Self().character)}};
    logged.fighters[0].details = std::move(battle.heroes);
    if (battle.report) AddResult(*battle.report, asked.player, logged);
    for (auto& [mate, heroes] : battle.mates) {
        logged.fighters.push_back(FighterOf(asked.service.For(mate).Self().character));
        logged.fighters.back().details = std::move(heroes);
    }
    Keep(asked, std::move(logged));
}

void LogBattle(const Asked& asked, const Room& room, bool is_won, int32_t wave) {
    LoggedBattle battle{.uid = room.battle_uid,
                        .mode = static_cast<int32_t>(room.mode),
                        .level = room.level,
                        .is_won = is_won,
                        .wave = wave};
    AddFighters<S2C_ReadyFinishData>(room.players, battle.fighters);
    AddFighters<S2C_EndlessGVEReadyFinishData>(room.players, battle.fighters);
    AddFighters<S2C_WinOrDieReadyFinishData>(room.players, battle.fighters);
    AddFighters<S2C_PVPReadyFinishData>(room.players, battle.fighters);
    AddIfTold<C2S_SendGVEBattleResult>(asked.message.data, asked.player, battle);
    AddIfTold<C2S_SendEndlessGVEBattleResult>(asked.message.data, asked.player, battle);
    AddIfTold<C2S_WinOrDieBattleResult>(asked.message.data, asked.player, battle);
    AddIfTold<C2S_PVPBattleStatistics>(asked.message.data, asked.player, battle);
    Keep(asked, std::move(battle));
}

void CorrectLog(const Asked& asked, const std::string& uid, bool is_won) {
    const std::vector<LoggedBattle> known = asked.players.Find(asked.player, battle_log).battles;
    const auto battle = std::ranges::find(known, uid, &LoggedBattle::uid);
    if (battle == known.end() || battle->is_won == is_won) return;
    const int32_t season = PresentSeason(asked.service.tables);
    bool has_crowns = false;
    asked.players.Change([&](Changes& all) {
        std::ranges::find(all.Of(asked.player, battle_log).battles, uid, &LoggedBattle::uid)->is_won = is_won;
        all.Of(asked.player, battle_counts).Correct(*battle, is_won, season);
        has_crowns = BringCrowns(asked, all);
    });
    if (has_crowns) TellCrowns(asked);
}

namespace server_features {
extern const ServerFeature battle_log{.answers = log_answers};
}

}  // namespace game
