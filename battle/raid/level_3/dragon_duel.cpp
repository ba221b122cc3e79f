/*
 * Holds the score of the duel and draws its chances from the frame number. Start has to come
 * first, since it sets both healths and the charges a blow takes; after that rooms gain or pass
 * shields, Charge wears down one dragon and Strike the other. DragonStrike::At and RolesAt keep no
 * state, so equal arguments give equal draws.
 */
#include "battle/raid/level_3/dragon_duel.h"

#include <algorithm>
#include <vector>

namespace game {

void DragonDuel::Start(int32_t black_hp, int32_t blue_hp, int32_t charge_num) {
    shields_.fill(0);
    black_current_hp_ = black_hp;
    blue_current_hp_ = blue_hp;
    current_charge_ = 0;
    charge_num_ = std::max(charge_num, 1);
}

bool DragonDuel::AddShield(int32_t room) {
    if (!IsRoom(room) || Shields() >= most_shields) return false;
    shields_[static_cast<size_t>(room)] += 1;
    return true;
}

bool DragonDuel::MoveShield(int32_t from, int32_t to) {
    if (from == to || !IsRoom(to) || ShieldsOf(from) < 1) return false;
    shields_[static_cast<size_t>(from)] -= 1;
    shields_[static_cast<size_t>(to)] += 1;
    return true;
}

bool DragonDuel::Charge() {
    current_charge_ += 1;
    if (current_charge_ < charge_num_) return false;
    current_charge_ = 0;
    black_current_hp_ = std::max(black_current_hp_ - 1, 0);
    return true;
}

// With 2 shields against strength 3, rest is -1: the shields go to 0 and blue loses 1. With 3
// against 2, one shield stays and blue loses nothing.
bool DragonDuel::Strike(int32_t room, int32_t strength) {
    const int32_t rest = ShieldsOf(room) - strength;
    if (IsRoom(room)) shields_[static_cast<size_t>(room)] = std::max(rest, 0);
    if (rest < 0) blue_current_hp_ = std::max(blue_current_hp_ + rest, 0);
    return rest >= 0;
}

int32_t DragonDuel::ShieldsOf(int32_t room) const {
    return IsRoom(room) ? shields_[static_cast<size_t>(room)].Get() : 0;
}

int32_t DragonDuel::Shields() const {
    int32_t sum = 0;
    for (const auto& shields : shields_) sum += shields;
    return sum;
}

void DragonDuel::AddTo(StateDigest& digest) const {
    for (const auto& shields : shields_) digest.Add(shields);
    digest.AddAll(black_current_hp_, blue_current_hp_, current_charge_);
}

// For frame 250, id 5 and most 3, drawn is 5 + 2 = 7: room 1, strength 2.
DragonStrike DragonStrike::At(int32_t frame, int32_t min_player_id, int32_t most) {
    const int64_t drawn = int64_t{min_player_id} + frame / 100;
    return {.room = static_cast<int32_t>(drawn % DragonDuel::rooms),
            .strength = static_cast<int32_t>(drawn % std::max(most, 1)) + 1};
}

// Each digit from the hundreds up picks one of the rooms left. Frame 1234 gives 2, then 1 out of
// {0, 1}, then the 0 that remains.
std::array<int32_t, DragonDuel::rooms> RolesAt(int32_t frame) {
    std::vector<int32_t> left = {0, 1, 2};
    std::array<int32_t, DragonDuel::rooms> roles{};
    int32_t divisor = 100;
    for (int32_t& role : roles) {
        const auto place = left.begin() + frame / divisor % 10 % static_cast<int32_t>(left.size());
        role = *place;
        left.erase(place);
        divisor *= 10;
    }
    return roles;
}

}  // namespace game
