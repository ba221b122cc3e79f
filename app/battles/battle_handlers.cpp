#include "app/battles/battle_handlers.h"

#include <algorithm>

#include "app/scenes/sub_scenes.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "net/messages/battle_records.h"

namespace game::detail {

void StartBattleBy(std::span<const BattleStartRow> rows, const S2C_MessageVO& message) {
    // Some of these messages carry a record only when they come from this machine.
    if (!message.data.Is<S2C_StartBattleInfo>()) return;
    const auto& info = message.GetData<S2C_StartBattleInfo>();
    const auto row = std::ranges::find_if(rows, [&](const BattleStartRow& row) {
        return row.room_id == 0 || row.room_id == info.battle_room_id;
    });
    if (row != rows.end()) BattleEntry::Instance().Start(*row, info);
}

int32_t OwnSessionId() {
    return Store<UserCurrentDBVO>().session_id;
}

void EnterBattle(const std::vector<int32_t>& season_heroes,
                 const tolvi::OrderedMap<int32_t, int32_t>& map_skins) {
    SubScenes::Instance().LoadSubScene(map_skins);
    BattleEntry::Instance().Enter(season_heroes);
}

}  // namespace game::detail
