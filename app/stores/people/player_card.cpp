#include "app/stores/people/player_card.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"

namespace game {

int32_t Worn(const Ornaments& ornaments, int32_t kind) {
    const S2C_AccompanyOrnament* worn = ornaments.Find(kind);
    const bool is_over = worn && worn->expire_time >= 1 && worn->expire_time < Server::Now();
    return worn && !is_over ? worn->id : 0;
}

PlayerCard OwnCard() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    PlayerCard card = CardOf(player);
    card.vip = player.peerage_hide ? 0 : player.noble_level;
    card.ornaments = Store<Backpack>().use_ornament_dict;
    const UserGuildVO& guild = Store<Guild>().guild_info;
    card.guild_name = guild.guild_name;
    card.guild_icon = guild.icon;
    return card;
}

}  // namespace game
