#include "ui/players/player_card.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"

namespace game {

PlayerCard OwnCard() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    PlayerCard card = CardOf(player);
    card.vip = player.noble_level;
    card.ornaments = Store<Backpack>().use_ornament_dict;
    return card;
}

}  // namespace game
