#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <stop_token>
#include <vector>

#include "battle/raid/room_files.h"
#include "battle/recordings/battle_replay.h"
#include "net/messages/battle_records.h"

namespace game {

struct BattleConfigVO;

// ---- for battles that the server fights itself, on any thread. Their files come from GameService::content

// Loads the tables that battles read. The whole process shares them, so in tests those that a client has
// already loaded stay.
void LoadBattleTables(const ContentFiles& content);
// The map and the waves of a level. Throws if a file is missing.
RaidFiles LevelFilesOf(const ContentFiles& content, const BattleConfigVO& level);

// The frame in which a player has left the battle; none if he has stayed.
std::optional<int32_t> LeftAt(const std::vector<D2D_SyncFrameAction>& frames, int32_t player);

// Fights a battle again as it was played, in a world of its own, through which `fight` steps. Only a few are
// fought at once; others wait, and aren't fought if they are stopped before their turn. All that the battle
// was told is forgotten with it.
void RepeatBattle(RecordedBattle battle, const S2C_FrameSupplement& played, const ContentFiles& content,
                  const std::stop_token& stop, const std::function<void(ReplayRun& run)>& fight);

}  // namespace game
