#include "ui/battle/raid/raid_rooms.h"

#include <map>

#include "app/text/text_of.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_sync.h"
#include "engine/core/text.h"
#include "ui/battle/hud/own_player.h"

namespace game::RaidRooms {

namespace {

const BattleUserDB& Raid() {
    return BattleUserDBManager::Instance().userDB;
}

std::map<int32_t, D2D_CommondVO> latest_sent;  // by type

}  // namespace

int32_t Own() {
    return Raid().room_index;
}

int32_t OwnPlayer() {
    return BattleUserDBManager::Instance().current_session_id;
}

std::vector<int32_t> Fighting() {
    constexpr int32_t fights = 1;
    std::vector<int32_t> rooms;
    int32_t room = 0;
    for (const int32_t state : Raid().room_states) {
        if (state == fights) rooms.push_back(room);
        ++room;
    }
    return rooms;
}

std::string NameOf(int32_t room) {
    return engine::Concat(TextOf("SYSTEM_TIPS_1122"), room + 1);
}

engine::Color ColorOf(int32_t room) {
    return engine::Hex(room == Own() ? 0x7bff00 : 0x8998ac);
}

void ShowName(const engine::Widget<engine::Text>& text, int32_t room) {
    text->SetValue(NameOf(room));
    text->SetColor(ColorOf(room));
}

const S2C_SimpleUserInfo* FindPlayer(int32_t session_id) {
    return Raid().raid_all_players.Find(session_id);
}

int32_t PlayerCount() {
    const auto decisions = Decisions();
    const auto* raid = dynamic_cast<const RaidSyncBasicVO*>(decisions.get());
    return raid ? raid->players.Count() : static_cast<int32_t>(Raid().raid_all_players.Count());
}

std::shared_ptr<const RaidSyncQueries> Decisions() {
    return RaidSyncMeaasgeManager::Instance().Now();
}

bool SendRaidSync(int32_t type, const std::vector<int32_t>& values) {
    const D2D_CommondVO message =
        command::sync_message(type, TimeUtils::GetCurrentTimeIndex(), Own(), values);
    if (!SendCommand(message)) return false;
    latest_sent[type] = message;
    return true;
}

bool IsOnItsWay(int32_t type) {
    const auto sent = latest_sent.find(type);
    return sent != latest_sent.end() && game::OwnPlayer::Current().IsOnItsWay(sent->second);
}

}  // namespace game::RaidRooms
