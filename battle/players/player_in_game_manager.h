#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "battle/loop/state_digest.h"
#include "battle/players/black_store.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/player_pet_in_game_vo.h"
#include "config/constants/game_mode.h"

namespace game {

class BasicHero;

// What differs between the players of the modes.
struct PlayerRules {
    enum class Card { BenchIndex, Skin };

    // Done for each player in every frame, in this order; their triggers come last.
    bool refreshes_soul_shop = false;
    bool updates_soul = false;
    bool updates_special_hero_shop = false;
    bool has_timed_pay = false;
    // Whether a hero may be put on a pad.
    Card card = Card::BenchIndex;  // what says which hero
    bool tests_pad_side = false;
    bool tests_condition = false;
    // At the start.
    bool has_pets = false;
    bool pets_are_dressed = true;
    bool has_black_store = false;
    bool fills_soul_shop = true;
};

// The players of a battle. Each family of modes has a manager of its own, and one of them is current: from
// the battle's preparation on the main thread to its last pass.
//
//     if (PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id)) ...
class PlayerInGameManager {
  public:
    using RoomInfo = engine::Shared<const PlayerRoomInfoVO>;

    virtual ~PlayerInGameManager() = default;
    PlayerInGameManager(const PlayerInGameManager&) = delete;
    PlayerInGameManager& operator=(const PlayerInGameManager&) = delete;

    // Makes the one of the mode current and empty. A mode without players leaves none.
    static void CreatInstance(GameMode game_mode);
    // Null between battles. A manager lives as long as the battle's world, so screens may hold it for a
    // while.
    static PlayerInGameManager* Instance();
    // Null also when another one is current; the log tells.
    template <class Manager>
    static Manager* GetInstance() {
        PlayerInGameManager* current = Instance();
        Manager* wanted = dynamic_cast<Manager*>(current);
        if (current && !wanted) LogWrongManager(typeid(Manager));
        return wanted;
    }
    // A player of the current battle, or null.
    static PlayerInGameVO* GetPlayer(int32_t session_id);
    // The player on the first seat, whose buffs count for everybody in some modes. Null without anybody.
    static PlayerInGameVO* GetFirstPlayer();
    // The last step of a battle that was prepared and never entered.
    static void ClearCurrent();

    bool PaysSouls() const { return rules_.updates_soul; }  // by itself, every ten seconds

    tolvi::ConcurrentList<RoomInfo> player_info_list;
    tolvi::ConcurrentList<int32_t> player_session_ids;  // of those who have not left
    tolvi::ConcurrentList<SharePlayerInBattleEquipmentVO> share_equipment_list;
    tolvi::ConcurrentList<ShareHeroVO> share_hero_list;
    // One draw for all that a boss drops, by the frame in which it came.
    tolvi::ConcurrentRefDictionary<int32_t, tolvi::Cell<int32_t>> drop_equip_random_value;
    tolvi::ConcurrentList<int32_t> jump_target_ditai_list;  // pads on which heroes are about to land
    BlackStore black_store;

    virtual void FrameUpdate();
    virtual void Clear();
    void AddTo(StateDigest& digest) const;

    // Null for an unknown player, and when it is of another kind. One who has left is still there.
    PlayerInGameVO* GetPlayerInGameVO(int32_t session_id) const;
    template <class Player>
    Player* GetPlayerInGameVO(int32_t session_id) const {
        return dynamic_cast<Player*>(GetPlayerInGameVO(session_id));
    }
    // Null in modes without pets.
    const PlayerPetInGameVO* GetPlayerPetInGameVO(int32_t session_id) const;
    // The own player.
    PlayerInGameVO* GetCurrentPlayerVO() const;
    bool IsBePlayer(int32_t session_id) const { return GetPlayerInGameVO(session_id) != nullptr; }
    bool IsBuleTeam(int32_t session_id) const;
    RoomInfo GetRoomPlayerInfo(int32_t session_id) const;  // null for an unknown one
    int32_t GetInGamePlayerCount() const { return player_session_ids.Count(); }

    // Null when the player has no such item.
    Equipment GetPlayerBackPackEquipmentVO(int32_t session_id, int32_t equipment_smid) const;

    // What team mates have put up for each other. Whoever receives something takes it out; null without it.
    std::vector<SharePlayerInBattleEquipmentVO> GetShareEquipemntList(bool is_blue_team) const;
    std::vector<ShareHeroVO> GetShareHeroList(bool is_blue_team) const;
    std::optional<SharePlayerInBattleEquipmentVO> ReceiveShareEquipment(int32_t equipment_smid);
    std::optional<ShareHeroVO> ReceiveShareHero(int32_t share_hero_smid);
    void AddShareHero(int32_t share_hero_id, int32_t share_player_session_id);
    int32_t GetShareHeroSkinId(int32_t share_hero_smid) const;  // -1 when it is gone

    // For the shops.
    bool IsOtherNeedHero(int32_t session_id, int32_t skin_id) const;              // a team mate
    int32_t GetSoulBuffLevel(int32_t session_id, int32_t soul_shop_index) const;  // 0 without it

    // -1 for an empty pad.
    int32_t GetHeroInBattleSMID(int32_t ditai_index) const;
    // Whether the pad is free, and nobody is about to take it.
    bool ThisDitaiCanPut(int32_t ditai_index) const;
    // `card` is what the mode's rules say.
    bool IsCanGotoBattle(int32_t session_id, int32_t card, int32_t ditai_index, bool is_show_tips) const;
    bool IsCanLevelUp(int32_t session_id, int32_t hero_battle_index) const;
    // Whether the player's hero may go to another pad.
    bool IsCanChangePos(int32_t session_id, int32_t hero_smid, int32_t ditai_index) const;
    // Heroes of the same player around this one, which is among them. A range of -1 is the whole field.
    std::vector<int32_t> GetAroundHeroList(const BasicHero& hero, engine::Fixed range) const;

    void RefreshPopulationData();
    void RefreshScreens() const;
    // Nobody waits for this player any more. What belongs to the player stays.
    void PlayerQuitGame(int32_t session_id);
    // When a wave starts.
    void UpdateNewWave(int32_t current_wave);

  protected:
    explicit PlayerInGameManager(const PlayerRules& rules) : rules_(rules) {}

    // In the order of the battle's start, which decides who gets which ids.
    void AddPlayer(engine::Shared<PlayerInGameVO> player, PlayerRoomInfoVO room_info);
    void AddPet(const S2C_RoomPlayerState& player);  // after its player
    // Once all are there.
    void StartPlayers();
    // Calls it with each player who has not left.
    template <class Call>
    void ForEachPlayer(Call&& call) const {
        for (const int32_t session_id : player_session_ids.GetReadOnlyArray()) {
            if (PlayerInGameVO* player = GetPlayerInGameVO(session_id)) call(*player);
        }
    }

    const PlayerRules& rules() const { return rules_; }

    bool is_init_ = false;

  private:
    static void LogWrongManager(const std::type_info& wanted);
    bool IsOnSide(int32_t session_id, bool is_blue_team) const {
        const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
        return player && player->is_blue_team == is_blue_team;
    }
    void DropEquipsByHykes(int32_t session_id, int32_t count);

    const PlayerRules& rules_;
    tolvi::ConcurrentRefDictionary<int32_t, engine::Shared<PlayerInGameVO>> players_;
    std::vector<engine::Shared<PlayerInGameVO>> everybody_;  // also those who have left
    tolvi::ConcurrentRefDictionary<int32_t, engine::Shared<const PlayerPetInGameVO>> pets_;
};

}  // namespace game
