#include "ui/battle/raid/player_faces.h"

#include <algorithm>

#include "engine/core/text.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

FIELDS(PlayerFaces, most, playerItem, more_text);

void PlayerFaces::Show(const std::vector<int32_t>& session_ids) {
    std::vector<const S2C_SimpleUserInfo*> players;
    for (const int32_t session_id : session_ids) {
        if (const S2C_SimpleUserInfo* player = RaidRooms::FindPlayer(session_id)) players.push_back(player);
    }
    const size_t count = players.size();
    const auto room = static_cast<size_t>(std::max(most, 1));
    // The number of those who aren't shown takes the place of a face.
    if (count > room) players.resize(room - 1);
    faces_.Show(playerItem, players, [](PlayerIconItem& face, const S2C_SimpleUserInfo* player) {
        face.SetData(CardOf(*player));
    });
    more_text.SetActive(count > players.size());
    more_text->SetValue(engine::Concat('+', count - players.size()));
}

}  // namespace game
