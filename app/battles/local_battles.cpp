#include "app/battles/local_battles.h"

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "battle/local_server/local_server_manager.h"
#include "net/messages/rooms.h"
#include "net/udp_net_manager.h"

namespace game {

void ConnectLocalServer() {
    LocalServerManager::Instance().prepared_battle = [] {
        const UserCurrentDBVO& user = Store<UserCurrentDBVO>();
        const BattleReady& ready = BattleReadyManager::Instance();
        return PreparedBattle{.session_id = user.session_id,
                              .name = user.name,
                              .image = user.image,
                              .level = user.level,
                              .battle_level = ready.battle_level,
                              .random_seed = ready.random_seed,
                              .season_heroes = ready.season_heroes,
                              .tower = ready.tower_battle_info,
                              .room_id = ready.room_id,
                              .hero_infos = ready.hero_infos,
                              .total_quality = ready.total_quality,
                              .pet_equips = ready.pet_equip_list,
                              .combined_equips = ready.combine_equip_list,
                              .hero_soul_unlock = ready.hero_soul_unlock,
                              .hero_souls = ready.hero_soul_battle_attributes_map,
                              .vip_actions = ready.vip_actions,
                              .jskp = ready.jskp_battle_info};
    };
}

void StartLocalBattle(Request<C2S_StartBattle> request, int32_t room_id) {
    LocalServerManager::Instance().Init();
    LocalServerManager::Instance().Send(request, {.room_id = room_id});
}

Preparation& NextBattle() {
    static Preparation next;
    next.EndListening();
    return next;
}

void DeliverLocalMessages() {
    LocalServerManager::Instance().MainThreadUpdate(
        [](const S2C_MessageVO& message) { UDPNetManager::Instance().LocalServerMessageInvoke(message); });
}

std::vector<S2C_GveEquipBattle> GetHeroBattleEquips(int32_t hero_id) {
    const PetCollection& store = Store<PetCollection>();
    const HeroEquipInfo* worn = store.GetHeroEquipInfo(hero_id);
    if (!worn) return {};
    std::vector<S2C_GveEquipBattle> equips;
    for (const auto& [position, smid] : worn->hero_equip_one) {
        const PetEquipInfo* piece = store.GetNewEquipInfo(smid);
        if (!piece) continue;
        S2C_GveEquipBattle& equip = equips.emplace_back();
        equip.id = piece->id;
        equip.trigger_id = piece->trigger_id;
        for (const PetEquipBuffInfo& buff : piece->buff_list) {
            equip.buffs.push_back({.type = buff.hero_type, .buf = buff.buff_id, .val = buff.buff_value});
        }
    }
    return equips;
}

}  // namespace game
