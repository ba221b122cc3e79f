#include "ui/battle/raid/room_enemies.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;

FIELDS(RaidFindMapTeamItem, enemies, choose_button, name_text, enemy_num_text);
FIELDS(RoomEnemies, find_map_team_items, enemy_hp_items);

// ---- a room

void RaidFindMapTeamItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { enemies->ChooseRoomIndex(room_index_); });
}

void RaidFindMapTeamItem::SetRoomIndex(int32_t room) {
    room_index_ = room;
    Object().SetActive(true);
    RaidRooms::ShowName(name_text, room);
}

void RaidFindMapTeamItem::SetChoose(bool is_chosen) {
    choose_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
}

void RaidFindMapTeamItem::SetEnemyKillNum(int32_t killed, int32_t total) {
    enemy_num_text->SetValue(engine::Concat(killed, '/', total));
}

// ---- all of them

void RoomEnemies::OnShow() {
    BasicUIScreen::OnShow();
    DrawTabs();
}

void RoomEnemies::DrawTabs() {
    const std::vector<int32_t> rooms = RaidRooms::Fighting();
    for (size_t i = 0; i < find_map_team_items.size(); ++i) {
        const Widget<RaidFindMapTeamItem>& tab = find_map_team_items[i];
        tab.SetActive(i < rooms.size());
        if (i >= rooms.size()) continue;
        const Room& room = rooms_[rooms[i]];
        tab->SetRoomIndex(rooms[i]);
        tab->SetChoose(rooms[i] == chosen_);
        tab->SetEnemyKillNum(room.killed, static_cast<int32_t>(room.enemies.size()));
    }
}

void RoomEnemies::UpdateEnemyHp(int32_t room, int32_t smid, const BigInt& hp, const BigInt& total_hp) {
    std::vector<Enemy>& enemies = rooms_[room].enemies;
    const auto known = std::ranges::find(enemies, smid, &Enemy::smid);
    const auto place = static_cast<size_t>(known - enemies.begin());
    const bool is_new = known == enemies.end();
    if (is_new) {
        enemies.push_back({smid, hp, total_hp});
    } else if (known->is_dead) {
        return;  // somebody tells late
    } else {
        known->hp = hp;
        known->total_hp = total_hp;
    }
    Object().SetActive(true);
    if (chosen_ == -1) chosen_ = RaidRooms::Own();
    // Who comes late hears of those who have fallen, too.
    if (is_new && hp <= 0) return UpdateKillEnemy(room, smid);
    if (is_new) DrawTabs();
    if (room != chosen_ || place >= enemy_hp_items.size()) return;
    const Widget<RaidEnemyHpItem>& bar = enemy_hp_items[place];
    if (is_new) bar->Init(total_hp);
    bar->Open();
    bar->SetHp(hp, total_hp);
}

void RoomEnemies::UpdateKillEnemy(int32_t room, int32_t smid) {
    Room& known = rooms_[room];
    const auto enemy = std::ranges::find(known.enemies, smid, &Enemy::smid);
    // Several players may report the same death.
    if (enemy == known.enemies.end() || enemy->is_dead) return;
    enemy->is_dead = true;
    enemy->hp = 0;
    SetKilled(room, known.killed + 1);
    if (room == chosen_) ChooseRoomIndex(room);
}

void RoomEnemies::SetKilled(int32_t room, int32_t count) {
    rooms_[room].killed = count;
    DrawTabs();
}

void RoomEnemies::EnemyReset() {
    rooms_.clear();
    chosen_ = RaidRooms::Own();
    for (const Widget<RaidEnemyHpItem>& bar : enemy_hp_items) bar->Close();
    Object().SetActive(false);
}

void RoomEnemies::ChooseRoomIndex(int32_t room) {
    chosen_ = room;
    DrawTabs();
    const std::vector<Enemy>& enemies = rooms_[room].enemies;
    for (size_t place = 0; place < enemy_hp_items.size(); ++place) {
        const Widget<RaidEnemyHpItem>& bar = enemy_hp_items[place];
        const bool is_there = place < enemies.size();
        bar.SetActive(is_there);
        if (is_there) bar->SetCurrentHp(enemies[place].hp, enemies[place].total_hp);
    }
}

}  // namespace game
