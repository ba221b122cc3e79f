#include "app/battles/local_battles.h"

#include <utility>

#include "app/game.h"
#include "app/scenes/scene_dialogs.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "battle/local_server/local_server_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "net/messages/rooms_records.h"
#include "net/messages/shared_records.h"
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
                              .formulas = BuildEquipCombineList(),
                              .pet_id = Store<PetCollection>().current_pet_id,
                              .pet_gear = GetPetBattleEquips(),
                              .formations = BuildFormationInfo(),
                              .hero_soul_unlock = ready.hero_soul_unlock,
                              .hero_souls = ready.hero_soul_battle_attributes_map,
                              .line_up = ready.lineup_hero_info_map,
                              .endless_talents = ready.endless_talent_skill_map,
                              .vip_actions = ready.vip_actions,
                              .alchemy = Store<CampaignProgress>().endlessInfo.alchemy_map,
                              .endless_data = ready.endless_data,
                              .gve_replay = ready.gve_replay_data,
                              .endless_replay = ready.endless_replay_data,
                              .jskp = ready.jskp_battle_info,
                              .raid = ready.raid_battle_info,
                              .raid_files = ready.raid_files};
    };
}

void StartLocalBattle(Request<C2S_StartBattle> request, int32_t room_id) {
    LocalServerManager::Instance().Init();
    LocalServerManager::Instance().Send(request, {.room_id = room_id});
}

void Preparation::AskById(int32_t request, Payload record) {
    Listen(RefusalOf(request), engine::Bind<&Preparation::BeRefused>(this));
    Server::SendById(request, std::move(record));
    BePatient();
}

void Preparation::BeRefused(const S2C_MessageVO& told) {
    const bool has_reason = told.data.Is<S2C_Lobby_Error>();
    const S2C_Lobby_Error reason = has_reason ? told.GetData<S2C_Lobby_Error>() : S2C_Lobby_Error();
    Forget();
    SceneDialogs::ShowRefusal(reason);
}

void Preparation::BePatient() {
    if (Game* game = Game::Instance()) routine_ = game->StartRoutine(GiveUp());
}

engine::Routine Preparation::GiveUp() {
    constexpr double patience = 8;
    co_await engine::Seconds(patience);
    routine_ = 0;
    Forget();
    SceneDialogs::ShowError("战斗无法开始，请重试");
}

void Preparation::Forget() {
    EndListening();
    asker_ = std::make_unique<Asker>();
    if (Game* game = Game::Instance()) game->StopRoutine(std::exchange(routine_, 0));
}

Preparation& NextBattle() {
    static Preparation next;
    next.Forget();
    return next;
}

void DeliverLocalMessages() {
    LocalServerManager::Instance().MainThreadUpdate(
        [](const S2C_MessageVO& message) { UDPNetManager::Instance().LocalServerMessageInvoke(message); });
}

namespace {

S2C_GveEquipBattle EquipmentInBattle(const PetEquipInfo& piece) {
    S2C_GveEquipBattle equip{.id = piece.id, .trigger_id = piece.trigger_id};
    for (const PetEquipBuffInfo& buff : piece.buff_list)
        equip.buffs.push_back({.type = buff.hero_type, .buf = buff.buff_id, .val = buff.buff_value});
    return equip;
}

// An accessory has no equipment behind it, only buffs: a share of what they begin with.
S2C_GveEquipBattle EquipmentInBattle(const PetAccessoriesLevel& accessory) {
    constexpr int32_t no_equipment = -1, everybody = -1;
    constexpr int64_t whole = 10'000;
    S2C_GveEquipBattle equip{.id = no_equipment};
    for (const int32_t buff : accessory.trigger_id) {
        const int64_t value =
            FieldOf(PetConfigManager::Instance().GetPetEquipBuffPoolVO(buff), &PetEquipBuffPoolVO::start_val);
        equip.buffs.push_back({.type = everybody,
                               .buf = buff,
                               .val = static_cast<int32_t>(value * accessory.trigger_ratio / whole)});
    }
    return equip;
}

}  // namespace

std::vector<S2C_GveEquipBattle> GetHeroBattleEquips(int32_t hero_id) {
    const PetCollection& store = Store<PetCollection>();
    const HeroEquipInfo* worn = store.GetHeroEquipInfo(hero_id);
    if (!worn) return {};
    std::vector<S2C_GveEquipBattle> equips;
    for (const auto& [position, smid] : worn->hero_equip_one) {
        if (const PetEquipInfo* piece = store.GetNewEquipInfo(smid))
            equips.push_back(EquipmentInBattle(*piece));
    }
    return equips;
}

std::vector<S2C_GveEquipBattle> GetPetBattleEquips() {
    constexpr int32_t worn_suit = 1;  // of the accessories
    const PetCollection& store = Store<PetCollection>();
    std::vector<S2C_GveEquipBattle> equips;
    if (const PetEquipSuitInfo* suit = store.GetPetEquipSuitInfo()) {
        for (const auto& [position, smid] : suit->equip_pos_map) {
            if (const PetEquipInfo* piece = store.GetPetEquipInfo(smid))
                equips.push_back(EquipmentInBattle(*piece));
        }
    }
    const PetAccessory& accessories = Store<Accessories>().petAccessory;
    const auto* suit = accessories.pet_suit_accessory.Find(worn_suit);
    if (!suit) return equips;
    for (const auto& [position, id] : suit->pos_to_accessory_map) {
        const PetAccessoryItem* owned = accessories.bag_map.Find(id);
        const PetAccessoriesLevel* level =
            owned ? PetConfigManager::Instance().GetPetAccessoriesLevel(id, owned->star) : nullptr;
        if (level) equips.push_back(EquipmentInBattle(*level));
    }
    return equips;
}

std::vector<S2C_EquipCombineInfo> BuildEquipCombineList() {
    std::vector<S2C_EquipCombineInfo> formulas;
    for (const auto& [id, level] : Store<PetCollection>().equip_formula_dict) {
        formulas.push_back({.id = id, .level = level});
    }
    return formulas;
}

S2C_FormationEquipCombineBattleInfo BuildFormationInfo() {
    constexpr int32_t level = 2;
    const MagicFormationConfigManager& config = MagicFormationConfigManager::Instance();
    S2C_FormationEquipCombineBattleInfo formations;
    for (const int32_t id : config.GetFormationList()) {
        if (const MagicFormationVO* formation = config.TryGetFormationVO(id)) {
            formations.formation_info.push_back(
                {.id = id, .level = level, .activated_formation_info = formation->anima_index});
        }
    }
    return formations;
}

}  // namespace game
