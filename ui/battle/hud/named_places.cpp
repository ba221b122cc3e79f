#include "ui/battle/hud/named_places.h"

#include "battle/commands/equipment/equipment_drops_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/player_skill_commands.h"
#include "battle/commands/sharing_commands.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/commands/tutorial_commands.h"
#include "battle/commands/vip_commands.h"
#include "battle/loop/time_utils.h"
#include "battle/players/room_players.h"
#include "ui/battle/hud/own_player.h"

namespace game {

namespace {

enum class List : uint8_t { bench, field, gifts, rewards, finds, soul_buffs };

struct NamedPlace {
    FrameSyncActionType code;
    size_t argument;
    List list;
};
constexpr NamedPlace named_places[] = {
    {command::sell_hero_from_backpack, 1, List::bench},
    {command::shangzhen_from_backpack, 1, List::bench},
    {command::share_backpack_heroid, 1, List::bench},
    {command::hero_in_battle_field_and_backpack_levelup, 1, List::bench},
    {command::player_use_skill, 2, List::bench},  // where it changes a card; other numbers are no places
    {command::hero_replace_select, 1, List::bench},
    {command::hero_in_battle_field_and_backpack_levelup, 2, List::field},
    {command::receive_vip_hero, 1, List::gifts},
    {command::guide_receive_task_hero, 1, List::rewards},
    {command::pvp_choose_drop_equipment, 1, List::finds},
    {command::buy_soul_buff, 1, List::soul_buffs},
};

// What lies behind it in the list has another place then.
constexpr struct {
    FrameSyncActionType code;
    List list;
} movers[] = {
    {command::sell_hero_from_battle, List::field},
    {command::hero_in_battle_field_and_battle_levelup, List::field},
    {command::receive_vip_hero, List::gifts},
    {command::guide_receive_task_hero, List::rewards},
    {command::pvp_choose_drop_equipment, List::finds},
    {command::refresh_soul_shop, List::soul_buffs},
};

constexpr int32_t nothing = -1;

FrameSyncActionType CodeOf(const D2D_CommondVO& command) {
    return static_cast<FrameSyncActionType>(command.args.front());
}

tolvi::FixedArray<int32_t> ThingsOf(List list) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return {};
    switch (list) {
        case List::bench:
            return me->hero_backpack.GetReadOnlyArray();
        case List::field:
            return me->heroInBattleSMID.GetReadOnlyArray();
        case List::gifts:
            return me->vip_add_heros.GetReadOnlyArray();
        case List::rewards: {
            const auto* pupil = dynamic_cast<const SingleProloguePlayerInGameVO*>(me);
            return pupil ? pupil->guide_add_heros.GetReadOnlyArray() : tolvi::FixedArray<int32_t>();
        }
        case List::finds:
            return me->equipment_key.GetReadOnlyArray();
        case List::soul_buffs:
            return me->soul_buff_shop.GetReadOnlyArray();
    }
    return {};
}

// Some modes name cards by their hero instead, who is in no place of this number.
int32_t ThingIn(List list, int32_t place) {
    const tolvi::FixedArray<int32_t> things = ThingsOf(list);
    return place >= 0 && place < things.Count() ? things[place] : nothing;
}

// Calls it with each place that the command names.
template <class Command, class Call>
void ForEachPlace(Command& command, const Call& call) {
    for (const NamedPlace& named : named_places) {
        if (named.code == CodeOf(command) && named.argument < command.args.size())
            call(named.list, command.args[named.argument]);
    }
}

}  // namespace

std::vector<int32_t> NamedPlaces::ThingsIn(const D2D_CommondVO& command) {
    std::vector<int32_t> things;
    ForEachPlace(command, [&](List list, int32_t place) { things.push_back(ThingIn(list, place)); });
    return things;
}

bool NamedPlaces::MayMove(const D2D_CommondVO& earlier, const D2D_CommondVO& later) {
    bool may = false;
    ForEachPlace(later, [&](List list, int32_t place) {
        for (const auto& mover : movers) may = may || (mover.code == CodeOf(earlier) && mover.list == list);
        // A card leaves its place free, for the next one that comes.
        if (list != List::bench) return;
        ForEachPlace(earlier, [&](List taken_from, int32_t taken) {
            may = may || (taken_from == List::bench && taken == place);
        });
    });
    return may;
}

// The offers of soul buffs change by themselves.
bool NamedPlaces::WillMove(const D2D_CommondVO& command) {
    constexpr int32_t way = 30;  // frames, over a bad line
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const int32_t left = me ? me->next_refresh_soul_shop_index - TimeUtils::GetCurrentTimeIndex() : -1;
    return CodeOf(command) == command::buy_soul_buff && left >= 0 && left < way;
}

bool NamedPlaces::Follow(D2D_CommondVO& command, const std::vector<int32_t>& things) {
    bool are_there = true;
    auto thing = things.begin();
    ForEachPlace(command, [&](List list, int32_t& place) {
        const int32_t meant = thing == things.end() ? nothing : *thing++;
        if (meant == nothing || ThingIn(list, place) == meant) return;
        place = list == List::bench ? nothing : ThingsOf(list).IndexOf(meant);
        are_there = are_there && place != nothing;
    });
    return are_there;
}

}  // namespace game
