#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "ui/battle/raid/raid_hp_items.h"

namespace game {

class RoomEnemies;

// A room, and how many of its enemies have fallen.
class RaidFindMapTeamItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetRoomIndex(int32_t room);
    void SetChoose(bool is_chosen);
    void SetEnemyKillNum(int32_t killed, int32_t total);

    Widget<RoomEnemies> enemies;  // around it
    Widget<Button> choose_button;
    Widget<Text> name_text, enemy_num_text;

  private:
    int32_t room_index_ = -1;
};

// The enemies that all rooms have to beat. The player looks at one room at a time, at first at his own.
class RoomEnemies : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Updates an enemy; a new one gets the next place of its room.
    void UpdateEnemyHp(int32_t room, int32_t smid, const engine::BigInt& hp, const engine::BigInt& total_hp);
    void UpdateKillEnemy(int32_t room, int32_t smid);
    // Sets the number of fallen enemies, where the battle tells no more than that.
    void SetKilled(int32_t room, int32_t count);
    // Removes all enemies.
    void EnemyReset();
    void ChooseRoomIndex(int32_t room);
    int32_t choose_room_index() const { return chosen_; }

    std::array<Widget<RaidFindMapTeamItem>, 3> find_map_team_items;
    std::array<Widget<RaidEnemyHpItem>, 4> enemy_hp_items;

  private:
    struct Enemy {
        int32_t smid;
        engine::BigInt hp, total_hp;
        bool is_dead = false;
    };
    struct Room {
        std::vector<Enemy> enemies;
        int32_t killed = 0;
    };
    void DrawTabs();

    std::map<int32_t, Room> rooms_;
    int32_t chosen_ = -1;
};

}  // namespace game
