/*
 * Lists the fields of TowerRecord for serialization; a field missing from the list isn't saved.
 */
#include "tools/local_server/tower/tower_record.h"

#include "base/serialization/own_records.h"

namespace game {

RECORD(TowerRecord, home, season, best, is_climbing, climb, node_chapter, luck, rooms, battles_won, floors,
       hard_battles, battle_uid, is_fought, rewards, end, place, events_met);

}  // namespace game
