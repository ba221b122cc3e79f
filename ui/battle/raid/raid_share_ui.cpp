#include "ui/battle/raid/raid_share_ui.h"

#include <algorithm>
#include <cmath>

#include "app/text/number_texts.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/core/text.h"
#include "ui/base/player_name.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(RaidShareItem, me_obj, player_icon, name_text, damage_text, bar, share_text);
FIELDS(RaidShareRoom, room_text, total_text, player_item);
FIELDS(RaidShareUI, rooms);

void RaidShareItem::SetData(const StatisVO& entry, float share, float of_most) {
    const S2C_SimpleUserInfo* player = RaidRooms::FindPlayer(entry.value);
    Object().SetActive(player != nullptr);
    if (!player) return;
    me_obj.SetActive(entry.value == BattleUserDBManager::Instance().current_session_id);
    player_icon->SetData(CardOf(*player));
    ShowPlayerName(name_text, player->name);
    damage_text->SetValue(NumberTexts::GetSimpleValue(entry.key));
    share_text->SetValue(Concat(std::lround(share * 100), '%'));
    bar->SetValue(0);
    SlideBar::On(bar)->SlideTo(of_most);
}

void RaidShareUI::Open(const Damage& damage) {
    Object().SetActive(true);
    BigInt total, most = 1;
    for (const std::vector<StatisVO>& room : damage) {
        for (const StatisVO& entry : room) {
            total += entry.key;
            most = std::max(most, entry.key);
        }
    }
    const double all = std::max(total.ToDouble(), 1.0);
    size_t shown = 0;
    for (size_t room = 0; room < damage.size() && shown < rooms.size(); ++room) {
        if (damage[room].empty()) continue;
        RaidShareRoom& column = *rooms[shown++];
        column.Object().SetActive(true);
        RaidRooms::ShowName(column.room_text, static_cast<int32_t>(room));
        BigInt sum;
        for (const StatisVO& entry : damage[room]) sum += entry.key;
        column.total_text->SetValue(Concat(std::lround(sum.ToDouble() / all * 100), '%'));
        column.players.Show(column.player_item, damage[room], [&](RaidShareItem& row, const StatisVO& entry) {
            const double done = entry.key.ToDouble();
            row.SetData(entry, static_cast<float>(done / all), static_cast<float>(done / most.ToDouble()));
        });
    }
    for (; shown < rooms.size(); ++shown) rooms[shown].SetActive(false);
}

}  // namespace game
