#pragma once

#include <cstdint>

namespace game {

// Functions of the game, which the server opens to a player as he gets on, and can switch off for everybody.
namespace GameFunction {
inline constexpr int32_t shop = 1;
inline constexpr int32_t activities = 2;
inline constexpr int32_t backpack = 3;
inline constexpr int32_t preparing = 5;
inline constexpr int32_t friends = 10;
inline constexpr int32_t pages_of_players = 11;
inline constexpr int32_t player_skills = 13;
inline constexpr int32_t illustrated_book = 14;
inline constexpr int32_t achievements = 15;
inline constexpr int32_t hero_souls = 23;
inline constexpr int32_t tower = 24;
inline constexpr int32_t guild_war = 25;
inline constexpr int32_t raids = 28;
inline constexpr int32_t annals = 30;
inline constexpr int32_t hero_stones = 31;
inline constexpr int32_t room_calls = 32;
inline constexpr int32_t pets = 33;
inline constexpr int32_t star_map = 35;
inline constexpr int32_t dispatch = 37;
inline constexpr int32_t pet_accessories = 38;
inline constexpr int32_t recommended_battles = 60;
inline constexpr int32_t bonds = 63;
inline constexpr int32_t loft = 65;
inline constexpr int32_t solar_terms = 66;
inline constexpr int32_t FORMATION = 72;
inline constexpr int32_t chat = 100;  // with strangers
inline constexpr int32_t ENDLESS_USE_STONE = 103;
inline constexpr int32_t wings = 104;
inline constexpr int32_t gods = 105;
inline constexpr int32_t resonance = 107;
}  // namespace GameFunction

}  // namespace game
