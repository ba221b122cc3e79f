/*
 * Holds the players of the running battle, with their pets, room data and shared items, and drives
 * them frame by frame. CreatInstance clears the old manager and makes the one for the mode
 * current; AddPlayer and AddPet fill it, StartPlayers follows, and Clear takes it all down again.
 * Static lookups such as GetPlayer go through the current manager and give null when there is
 * none. FrameUpdate and UpdateNewWave pass time and waves on to the players, and the rules decide
 * which steps a mode has.
 */
#include "battle/players/player_in_game_manager.h"

#include <algorithm>
#include <atomic>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/soul_shop.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/time_utils.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/type_name.h"
#include "engine/core/world.h"

namespace game {

namespace {

struct CurrentManager {
    std::atomic<PlayerInGameManager*> manager{nullptr};
};

std::atomic<PlayerInGameManager*>& Current() {
    return engine::World::Own<CurrentManager>().manager;
}

// The first that fits leaves the list.
template <class Share, class Fits>
std::optional<Share> TakeOut(tolvi::ConcurrentList<Share>& shares, const Fits& fits) {
    // Searches, copies and only then removes: after RemoveAt the index no longer stands for this
    // share.
    const int32_t place = shares.GetReadOnlyArray().FindIndex(fits);
    if (place == -1) return std::nullopt;
    const Share share = shares[place];
    shares.RemoveAt(place);
    return share;
}

// A new wave gives heroes a part of their mp back; those with rage or energy have to earn theirs.
void RecoverMp(const PlayerInGameVO& player, engine::Fixed part) {
    // Type of mp in the hero's config that is refilled here. A hero without config counts as -1
    // and is left out.
    constexpr int32_t mp = 0;
    // `part` is a fraction of each hero's limit, the buff a percentage. A wave giving 0.25 and a
    // buff of 25 make 0.5, so a hero with a limit of 200 gets 100.
    part += player.GetBuffValue(TriggerBuffType::wave_recover_hero_mp) / 100;
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero || FieldOr(hero->heroConfigData, &HeroDataVO::mp_type, -1) != mp) continue;
        hero->SetCurrentMp(hero->current_mp() + part * hero->mp_limit());
    }
}

}  // namespace

void PlayerInGameManager::CreatInstance(GameMode game_mode) {
    // Has to come before Current() is set below, since it finds the old manager through that
    // pointer.
    ClearCurrent();
    StatisticsManager::Instance().Clear();
    const BattleParts* parts = FindBattleParts(game_mode);
    if (!parts) engine::LogError("no players for battles of mode ", static_cast<int32_t>(game_mode));
    // A mode without parts leaves no current manager, so Instance and GetPlayer return null from
    // then on.
    Current() = parts ? &parts->players() : nullptr;
}

PlayerInGameManager* PlayerInGameManager::Instance() {
    return Current();
}

PlayerInGameVO* PlayerInGameManager::GetPlayer(int32_t session_id) {
    const PlayerInGameManager* current = Current();
    return current ? current->GetPlayerInGameVO(session_id) : nullptr;
}

// Sites with a session of 0 or less are passed over: sites 0, -1, 7 give the player of session 7.
// The result is null when no site qualifies or the manager does not know that player.
PlayerInGameVO* PlayerInGameManager::GetFirstPlayer() {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto first = std::find_if(sites.begin(), sites.end(), [](int32_t session) { return session > 0; });
    return first == sites.end() ? nullptr : GetPlayer(*first);
}

void PlayerInGameManager::ClearCurrent() {
    if (PlayerInGameManager* current = Current()) current->Clear();
}

void PlayerInGameManager::LogWrongManager(const std::type_info& wanted) {
    engine::LogError("the players of this battle belong to no ", engine::TypeName(wanted));
}

void PlayerInGameManager::AddPlayer(engine::Shared<PlayerInGameVO> player, PlayerRoomInfoVO room_info) {
    const int32_t session_id = player->session_id;
    // The player is entered here before its id joins player_session_ids. IsOtherNeedHero uses the
    // lookup by such an id without a check for null, so an id in that list must have its player in
    // players_.
    players_.TrySet(session_id, player);
    everybody_.push_back(player);
    player_session_ids.Add(session_id);
    player_info_list.Add(engine::MakeShared<const PlayerRoomInfoVO>(std::move(room_info)));
}

void PlayerInGameManager::AddPet(const S2C_RoomPlayerState& player) {
    // Where the rules leave pets undressed, the pet gets an empty list in place of the player's
    // equipment.
    pets_.TrySet(player.session_id,
                 engine::MakeShared<const PlayerPetInGameVO>(
                     player.pet, rules_.pets_are_dressed ? player.equips : std::vector<S2C_GveEquipBattle>(),
                     player.session_id));
}

// Call it once the players have been added, as it goes over those present. Clear takes the
// listener off again with the same binding.
void PlayerInGameManager::StartPlayers() {
    EVENT_DEFINE::DROP_EQUIP_BY_HYKES.Listen(engine::Bind<&PlayerInGameManager::DropEquipsByHykes>(this));
    ForEachPlayer([](PlayerInGameVO& player) { player.OtherPlayerAddBuff(); });
}

void PlayerInGameManager::FrameUpdate() {
    if (!is_init_) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    ForEachPlayer([&](PlayerInGameVO& player) {
        engine::Guard("player", [&] {
            // Compared for equality, so the shop is refreshed in exactly that frame; an index that
            // has already passed triggers nothing.
            if (rules_.refreshes_soul_shop && now == player.next_refresh_soul_shop_index) {
                InGameShopManager::RefreshSoulShop(player);
            }
            if (rules_.updates_soul) player.UpdateSoul();
            if (rules_.updates_special_hero_shop) player.UpdateSpecialHeroShop();
            if (rules_.has_timed_pay) player.UpdateDoPay();
            player.UpdateTriggertDisplatch();
        });
    });
    // Runs once per frame, after the players, and not once for each of them.
    black_store.FrameUpdate(BattleUserDBManager::Instance().userDB.current_game_mode);
}

void PlayerInGameManager::Clear() {
    // Comes first, so that FrameUpdate, RefreshPopulationData and PlayerQuitGame do nothing from
    // here on.
    is_init_ = false;
    // Players are cleared while players_ is still filled, so they can be looked up by id until the
    // last of them is done.
    for (const auto& player : everybody_) engine::Guard("player", [&] { player->Clear(); });
    everybody_.clear();
    players_.Clear();
    pets_.Clear();
    black_store.Clear();
    EVENT_DEFINE::DROP_EQUIP_BY_HYKES.Ignore(engine::Bind<&PlayerInGameManager::DropEquipsByHykes>(this));
    jump_target_ditai_list.Clear();
    player_info_list.Clear();
    player_session_ids.Clear();
    share_equipment_list.Clear();
    share_hero_list.Clear();
    drop_equip_random_value.Clear();
    PlayerInGameManager* self = this;
    // Resets the pointer only if this manager is still the current one; another that has taken its
    // place stays. On a mismatch the call writes into its first argument, hence the local copy of
    // `this`.
    Current().compare_exchange_strong(self, nullptr);
}

// The order of the steps is part of the result, so it must stay the same wherever digests are
// compared. Shared equipment goes in by its smid, not by its pointer.
void PlayerInGameManager::AddTo(StateDigest& digest) const {
    digest.AddList(player_session_ids.GetReadOnlyArray());
    ForEachPlayer([&](const PlayerInGameVO& player) { player.AddTo(digest); });
    digest.AddList(jump_target_ditai_list.GetReadOnlyArray());
    digest.AddList(share_equipment_list.GetReadOnlyArray(), [&](const SharePlayerInBattleEquipmentVO& share) {
        digest.AddAll(share.share_player_session_id, share.playerInBattleEquipmentVO->smid);
    });
    digest.AddList(share_hero_list.GetReadOnlyArray(), [&](const ShareHeroVO& share) {
        digest.AddAll(share.share_player_session_id, share.share_hero_id, share.share_herosmid);
    });
    black_store.AddTo(digest);
}

PlayerInGameVO* PlayerInGameManager::GetPlayerInGameVO(int32_t session_id) const {
    const engine::Shared<PlayerInGameVO>* player = players_.TryGetRefValue(session_id);
    return player ? player->Get() : nullptr;
}

const PlayerPetInGameVO* PlayerInGameManager::GetPlayerPetInGameVO(int32_t session_id) const {
    const auto* pet = pets_.TryGetRefValue(session_id);
    return pet ? pet->Get() : nullptr;
}

PlayerInGameVO* PlayerInGameManager::GetCurrentPlayerVO() const {
    return GetPlayerInGameVO(BattleUserDBManager::Instance().current_session_id);
}

bool PlayerInGameManager::IsBuleTeam(int32_t session_id) const {
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    return player && player->is_blue_team;
}

PlayerInGameManager::RoomInfo PlayerInGameManager::GetRoomPlayerInfo(int32_t session_id) const {
    for (const RoomInfo& info : player_info_list.GetReadOnlyArray()) {
        if (info->session_id == session_id) return info;
    }
    return nullptr;
}

// Asks the players in player_session_ids one after another and returns the first hero found on the
// place, or -1. A player who has quit is no longer asked.
int32_t PlayerInGameManager::GetHeroInBattleSMID(int32_t ditai_index) const {
    for (const int32_t session_id : player_session_ids.GetReadOnlyArray()) {
        const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
        const auto* hero = player ? player->heroInBattleDitaiIndex.TryGetRefValue(ditai_index) : nullptr;
        if (hero) return *hero;
    }
    return -1;
}

// A place can be closed in two ways: listed in jump_target_ditai_list, or held by a hero.
bool PlayerInGameManager::ThisDitaiCanPut(int32_t ditai_index) const {
    return !jump_target_ditai_list.Contains(ditai_index) && GetHeroInBattleSMID(ditai_index) == -1;
}

// Looks at heroes of the same player only, and a hero on the field finds itself too, at distance
// 0.
std::vector<int32_t> PlayerInGameManager::GetAroundHeroList(const BasicHero& hero,
                                                            engine::Fixed range) const {
    const PlayerInGameVO* player = GetPlayerInGameVO(hero.player_session_id);
    if (!player) return {};
    const engine::FixedVec2 centre = hero.hero_2dpos();
    return player->heroInBattleSMID.GetReadOnlyArray().FindAll([&](int32_t smid) {
        const engine::Shared<BasicHero> other = BasicHeroManager::Instance().GetHero(smid);
        if (!other) return false;
        const engine::FixedVec2 way = other->hero_2dpos() - centre;
        // A range of -1 means no limit. Squares are compared to do without a root: a hero 3 and 4
        // away gives 9 + 16 = 25, which is just within a range of 5.
        return range == -1 || way.x * way.x + way.y * way.y <= range * range;
    });
}

Equipment PlayerInGameManager::GetPlayerBackPackEquipmentVO(int32_t session_id,
                                                            int32_t equipment_smid) const {
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    if (!player) return nullptr;
    return player->equipment_backpack.GetReadOnlyArray().Find(
        [&](const Equipment& item) { return item->smid == equipment_smid; });
}

// Shares.

std::vector<SharePlayerInBattleEquipmentVO> PlayerInGameManager::GetShareEquipemntList(
    bool is_blue_team) const {
    // A share belongs to the side of the player who offered it, not to that of a receiver.
    return share_equipment_list.GetReadOnlyArray().FindAll(
        [&](const auto& share) { return IsOnSide(share.share_player_session_id, is_blue_team); });
}

std::vector<ShareHeroVO> PlayerInGameManager::GetShareHeroList(bool is_blue_team) const {
    return share_hero_list.GetReadOnlyArray().FindAll(
        [&](const auto& share) { return IsOnSide(share.share_player_session_id, is_blue_team); });
}

// Taking a share removes it, so a second call with the same smid gets nullopt unless it was shared
// again.
std::optional<SharePlayerInBattleEquipmentVO> PlayerInGameManager::ReceiveShareEquipment(
    int32_t equipment_smid) {
    return TakeOut(share_equipment_list, [&](const auto& share) {
        return share.playerInBattleEquipmentVO->smid == equipment_smid;
    });
}

std::optional<ShareHeroVO> PlayerInGameManager::ReceiveShareHero(int32_t share_hero_smid) {
    return TakeOut(share_hero_list,
                   [&](const auto& share) { return share.share_herosmid == share_hero_smid; });
}

void PlayerInGameManager::AddShareHero(int32_t share_hero_id, int32_t share_player_session_id) {
    // Each share gets an smid of its own, because the same hero id may be offered several times.
    // ReceiveShareHero and GetShareHeroSkinId go by this smid, not by the hero id.
    const int32_t smid = tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_PLAYER);
    share_hero_list.Add({share_player_session_id, share_hero_id, smid});
}

// Leaves the share in the list, unlike ReceiveShareHero; -1 means that it is no longer there.
int32_t PlayerInGameManager::GetShareHeroSkinId(int32_t share_hero_smid) const {
    const auto shares = share_hero_list.GetReadOnlyArray();
    const int32_t place =
        shares.FindIndex([&](const ShareHeroVO& share) { return share.share_herosmid == share_hero_smid; });
    return place == -1 ? -1 : shares[place].share_hero_id;
}

// Asks only the other players on the same side. The player itself is left out, even if it needs
// the hero.
bool PlayerInGameManager::IsOtherNeedHero(int32_t session_id, int32_t skin_id) const {
    const bool is_blue_team = IsBuleTeam(session_id);
    return player_session_ids.GetReadOnlyArray().FindIndex([&](int32_t other) {
        return other != session_id && IsOnSide(other, is_blue_team) &&
               GetPlayerInGameVO(other)->IsNeedHero(skin_id);
    }) != -1;
}

int32_t PlayerInGameManager::GetSoulBuffLevel(int32_t session_id, int32_t soul_shop_index) const {
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    if (!player) return 0;
    return player->soul_buff.GetReadOnlyArray()
        .Find([&](const SoulBuffVO& buff) { return buff.soul_buff_index == soul_shop_index; })
        .soul_buff_level;
}

// Perks may offer equipment.
void PlayerInGameManager::DropEquipsByHykes(int32_t session_id, int32_t count) {
    for (int32_t i = 0; i < count; ++i) InGameShopManager::DropEquipByHykes(session_id);
}

// Works out every limit at once instead of waiting two frames as UpdatePopulationData does.
void PlayerInGameManager::RefreshPopulationData() {
    if (!is_init_) return;
    ForEachPlayer([](PlayerInGameVO& player) {
        player.SetPopulationData();
        player.RefreshScreen();
    });
}

void PlayerInGameManager::RefreshScreens() const {
    ForEachPlayer([](const PlayerInGameVO& player) { player.RefreshScreen(); });
}

// Takes the player out of the lists of ids and room data only. The player object stays in players_
// and everybody_ until Clear, so lookups by its id still succeed.
void PlayerInGameManager::PlayerQuitGame(int32_t session_id) {
    if (!is_init_) return;
    player_session_ids.Remove(session_id);
    if (const RoomInfo info = GetRoomPlayerInfo(session_id)) player_info_list.Remove(info);
}

void PlayerInGameManager::UpdateNewWave(int32_t current_wave) {
    // Read once, since the amount depends on the wave and not on the player.
    const engine::Fixed more_mp = BattleConfigManager::Instance().GetWaveMp(current_wave);
    ForEachPlayer([&](PlayerInGameVO& player) {
        player.UpdateWave(current_wave);
        player.AddResByWave(current_wave);
        // The buff in RecoverMp adds to what the wave gives; in a wave that gives nothing it is
        // not asked for.
        if (more_mp > 0) RecoverMp(player, more_mp);
    });
}

}  // namespace game
