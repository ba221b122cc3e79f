#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/vector.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "net/messages/shared_records.h"

namespace game {
class RaidSyncQueries;
}

// The rooms of a raid, as its screens need them. Each room has a field of its own.
namespace game::RaidRooms {

int32_t Own();
int32_t OwnPlayer();  // session id
// The rooms that fight in this phase, by their index.
std::vector<int32_t> Fighting();
// The name of a room: "战场1".
std::string NameOf(int32_t room);
// The colour of a room; the own one is green.
engine::Color ColorOf(int32_t room);
void ShowName(const engine::Widget<engine::Text>& text, int32_t room);

// A player of any room; null for an unknown id.
const S2C_SimpleUserInfo* FindPlayer(int32_t session_id);
// The number of players in all rooms, without those who have left.
int32_t PlayerCount();

// The state that all rooms share. Never null.
std::shared_ptr<const RaidSyncQueries> Decisions();
// Sends something to all rooms, which all carry it out in the same frame. False when the battle doesn't take
// it.
bool SendRaidSync(int32_t type, const std::vector<int32_t>& values = {});
// Whether the last one of this type that the own player has sent is still to be carried out. Most would count
// twice.
bool IsOnItsWay(int32_t type);

}  // namespace game::RaidRooms
