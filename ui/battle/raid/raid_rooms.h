#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/vector.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "net/messages/shared.h"

namespace game {
class RaidSyncQueries;
}

// The rooms of a raid, each with a field of its own, as its screens speak of them.
namespace game::RaidRooms {

int32_t Own();
int32_t OwnPlayer();  // session id
// Those that fight in this phase, by their index.
std::vector<int32_t> Fighting();
// "战场1".
std::string NameOf(int32_t room);
// The own one is green.
engine::Color ColorOf(int32_t room);
void ShowName(const engine::Widget<engine::Text>& text, int32_t room);

// Of any room; null for nobody's id.
const S2C_SimpleUserInfo* FindPlayer(int32_t session_id);
// In all rooms, without those who have left.
int32_t PlayerCount();

// What all rooms have decided together. Never null.
std::shared_ptr<const RaidSyncQueries> Decisions();
// Tells all rooms something; what becomes of it, they hear in the same frame. False when nobody takes it.
bool SendRaidSync(int32_t type, const std::vector<int32_t>& values = {});

}  // namespace game::RaidRooms
