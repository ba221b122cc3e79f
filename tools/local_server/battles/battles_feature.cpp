#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/number_set.h"
#include "base/serialization/byte_buf.h"
#include "config/constants/define.h"
#include "config/constants/resources.h"
#include "config/records/player.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/battle_records.h"
#include "net/messages/items.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/learning.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/recharge/stakes.h"

namespace game {

namespace {

// ---- battles that clients fight on their own: each has an id, under which it counts once

struct FoughtBattle {
    std::string uid;
    int32_t level = 0;  // of the way through the prologue; 0: of another mode
    int32_t played_level = 0;
    int64_t played_since = 0;  // both as in PlayedBattle
    bool is_settled = false;
    bool is_won = false;
    bool is_first = false;  // victory on its level
    // What the player had won in that week before this battle.
    int64_t silver_before = 0, experience_before = 0;
    std::vector<S2C_HeroLevelUpInfo> learned;  // by his heroes, out of the experience for all

    static const tolvi::RecordType Type;
};
RECORD(FoughtBattle, uid, level, played_level, played_since, is_settled, is_won, is_first, silver_before,
       experience_before, learned);
struct FoughtBattles {
    int32_t begun = 0;
    int64_t week = 0;  // of Player::character.weekly_limit_info
    std::vector<FoughtBattle> latest;

    static const tolvi::RecordType Type;
};
RECORD(FoughtBattles, begun, week, latest);
constexpr Kept<FoughtBattles> battles{"battles"};

// Resources that battles only bring up to a weekly limit.
constexpr struct {
    int32_t resource;
    int32_t kind;  // in weekly_limit_info
    int32_t PlayerConfigVO::*most;
    int64_t FoughtBattle::*before;
} weekly_limits[] = {
    {Resource::silver, 1, &PlayerConfigVO::weekly_limit_gold_num, &FoughtBattle::silver_before},
    {Resource::experience, 2, &PlayerConfigVO::weekly_limit_exp_num, &FoughtBattle::experience_before},
};

void BeginWeek(FoughtBattles& fought, Player& player) {
    const int64_t week = Calendar::ThisWeek();
    if (std::exchange(fought.week, week) != week) player.character.weekly_limit_info.Clear();
}

// Cuts the rewards down to the weekly limits. The result is the same each time that the client asks for it.
void KeepToLimits(const PlayerConfigVO& limits, const FoughtBattle& battle, Goods& goods) {
    for (const auto& row : weekly_limits) {
        int64_t left = std::max<int64_t>(limits.*row.most - battle.*row.before, 0);
        for (S2C_UserResourcesVO& resource : goods.resources) {
            if (resource.type != row.resource || limits.*row.most == 0) continue;
            resource.count = std::min(resource.count, left);
            left -= resource.count;
        }
    }
    std::erase_if(goods.resources, [](const S2C_UserResourcesVO& resource) { return resource.count == 0; });
}

// Works out the rewards of a battle. Most battles bring nothing when they are lost.
using Bring = std::function<Goods(const FoughtBattle&)>;

Settled SettleBattle(const Asked& asked, Changes& all, const std::string& uid, bool is_won,
                     const Bring& bring, const Lesson* lesson = nullptr) {
    Settled settled;
    if (!all.Has(asked.player)) return settled;
    if (Stake& own = all.Of(asked.player, stake); own.battle_uid == uid) own = {};
    FoughtBattles& fought = all.Of(asked.player, battles);
    Player& player = all.Of(asked.player);
    const auto battle = std::ranges::find(fought.latest, uid, &FoughtBattle::uid);
    if (battle == fought.latest.end()) return settled;
    std::vector<int32_t>& passed = player.character.passed_gve_level;
    settled.is_new = !std::exchange(battle->is_settled, true);
    tolvi::OrderedMap<int32_t, int64_t>& won = player.character.weekly_limit_info;
    if (settled.is_new) {
        BeginWeek(fought, player);
        for (const auto& row : weekly_limits) (*battle).*row.before = won[row.kind];
        battle->is_won = is_won;
        battle->is_first = is_won && !tolvi::HasNumber(passed, battle->level - 1);
    }
    settled.is_won = battle->is_won;
    if (settled.is_won) tolvi::AddNumber(passed, battle->level - 1);
    settled.goods = bring(*battle);
    if (!settled.is_won && settled.goods.resources.empty() && settled.goods.items.empty()) return settled;
    KeepToLimits(asked.service.tables.Get<PlayerConfigVO>(), *battle, settled.goods);
    const auto pool = std::ranges::find(settled.goods.items, Players::hero_experience, &S2C_ItemReward::id);
    if (lesson && pool != settled.goods.items.end()) {
        if (settled.is_new) battle->learned = lesson->Teach(player, pool->count);
        for (const S2C_HeroLevelUpInfo& hero : battle->learned)
            pool->count -= static_cast<int32_t>(hero.use_exp);
        settled.learned = battle->learned;
    }
    if (!settled.is_new) {
        // The first answer may have gone to a connection that he had given up.
        settled.messages = Players::TellAgain(player);
        return settled;
    }
    for (const auto& row : weekly_limits) {
        for (const S2C_UserResourcesVO& resource : settled.goods.resources) {
            if (resource.type == row.resource) won[row.kind] += resource.count;
        }
    }
    settled.messages = Players::Give(player, settled.goods.resources, settled.goods.items);
    return settled;
}

}  // namespace

Messages TellOfNewWeek(const Asked& asked) {
    if (asked.players.Find(asked.player, battles).week == Calendar::ThisWeek()) return {};
    asked.players.Change(asked.player, battles, BeginWeek);
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
}

namespace {

// Returns its id. One that the player has begun gets it here.
std::string Remember(FoughtBattles& fought, int32_t player, FoughtBattle battle) {
    constexpr size_t remembered = 30;
    if (battle.uid.empty()) battle.uid = engine::Concat(player, '-', ++fought.begun);
    fought.latest.push_back(std::move(battle));
    if (fought.latest.size() > remembered) fought.latest.erase(fought.latest.begin());
    return fought.latest.back().uid;
}

std::string FindPlayed(const Asked& asked, const PlayedBattle& played) {
    if (played.start_time == 0) return {};
    for (const FoughtBattle& battle : asked.players.Find(asked.player, battles).latest) {
        if (battle.played_level == played.level && battle.played_since == played.start_time)
            return battle.uid;
    }
    return {};
}

}  // namespace

std::string BeginBattle(const Asked& asked, int32_t level, const PlayedBattle& played) {
    std::string uid = FindPlayed(asked, played);
    if (!uid.empty()) return uid;
    asked.players.Change(asked.player, battles, [&](FoughtBattles& fought, Player&) {
        uid = Remember(fought, asked.player,
                       {.level = level, .played_level = played.level, .played_since = played.start_time});
    });
    NoteStart(asked, uid);
    return uid;
}
void TakePart(const Asked& asked, const std::string& uid, int32_t level) {
    asked.players.Change(asked.player, battles, [&](FoughtBattles& fought, Player&) {
        Remember(fought, asked.player, {.uid = uid, .level = level});
    });
    NoteStart(asked, uid);
}

bool HasBegun(const Asked& asked, const std::string& uid) {
    const std::vector<FoughtBattle> latest = asked.players.Find(asked.player, battles).latest;
    return std::ranges::count(latest, uid, &FoughtBattle::uid) > 0;
}

Settled SettleWith(const Asked& asked, const std::string& uid,
                   const std::function<Settled(Changes& all)>& settle) {
    Settled settled;
    asked.players.Change([&](Changes& all) { settled = settle(all); });
    if (!settled.learned.empty())
        settled.messages.push_back(TellSoulMarks(asked).front());  // levels open souls
    CorrectLog(asked, uid, settled.is_won);
    return settled;
}

Settled Settle(const Asked& asked, Changes& all, const std::string& uid, bool is_won, const Goods& prize) {
    return SettleBattle(asked, all, uid, is_won,
                        [&](const FoughtBattle& battle) { return battle.is_won ? prize : Goods(); });
}
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize) {
    return SettleWith(asked, uid, [&](Changes& all) { return Settle(asked, all, uid, is_won, prize); });
}
Goods GoodsOf(const Prize& prize) {
    return {.resources = {{Resource::experience, prize.experience}, {Resource::silver, prize.silver}}};
}
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Prize& prize) {
    return Settle(asked, uid, is_won, GoodsOf(prize));
}

Settled SettleLevel(const Asked& asked, Changes& all, const std::string& uid, bool is_won,
                    const GoodsOfLevel& level, const Lesson& lesson) {
    const auto bring = [&](const FoughtBattle& battle) {
        if (!battle.is_won) return level.defeat;
        Goods goods = level.each;
        if (battle.is_first) AddUp(goods, level.first);
        return goods;
    };
    return SettleBattle(asked, all, uid, is_won, bring, &lesson);
}

Settled SettleLevel(const Asked& asked, const std::string& uid, bool is_won, const PrizeOfLevel& prize) {
    return SettleWith(asked, uid, [&](Changes& all) {
        return SettleBattle(asked, all, uid, is_won, [&](const FoughtBattle& battle) {
            const Goods goods = prize(battle.level, battle.is_first);
            return battle.is_won ? goods : Goods();
        });
    });
}

Settled ToldByResult(Settled settled) {
    std::erase_if(settled.messages, [](const Said& message) {
        int32_t type = 0;
        tolvi::ByteBuf(message, tolvi::ByteBuf::Content::Borrowed).Read(type);
        return type == S2C_MESSAGE_TYPE::RESOURCES_CHANGE;
    });
    return settled;
}

Settled SettleSwept(const Asked& asked, Changes& all, const Goods& prize) {
    const std::string uid = Remember(all.Of(asked.player, battles), asked.player, {});
    return Settle(asked, all, uid, true, prize);
}

Settled SettleDaily(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize,
                    const Kept<Purchases>& paid, int32_t most) {
    return SettleWith(asked, uid, [&](Changes& all) {
        Purchases& today = all.Of(asked.player, paid);
        const bool is_paid = today.Today() < most;
        Settled settled = Settle(asked, all, uid, is_won, is_paid ? prize : Goods());
        if (settled.is_new && settled.is_won && is_paid) today.Count();
        return settled;
    });
}

S2C_GVEBattleResult ReportOf(const Asked& asked, const Settled& settled, const std::string& uid,
                             int32_t wave_index) {
    const std::vector<S2C_UserResourcesVO>& resources = settled.goods.resources;
    const auto gained = std::find_if(resources.begin(), resources.end(), [](const S2C_UserResourcesVO& one) {
        return one.type == Resource::experience;
    });
    S2C_UserReward reward = settled.more;
    reward.session_id = asked.player;
    reward.resources = resources;
    reward.items = settled.goods.items;
    return {.is_win = settled.is_won,
            .users_reward = {std::move(reward)},
            .wave_index = wave_index,
            .players = {asked.player},
            .room_uuid = uid,
            .exp = gained == resources.end() ? 0 : static_cast<int32_t>(gained->count),
            // Clients ignore the result if this isn't their own version.
            .game_params = {.client_version = {DEFINE::CLIENT_VERSION}, .res_version = -1},
            .hero_level_up_info = settled.learned};
}

namespace server_features {
extern const ServerFeature battles{.after_login = TellOfNewWeek};
}

}  // namespace game
