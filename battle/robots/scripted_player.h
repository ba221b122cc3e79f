#pragma once

#include <cstdint>
#include <random>
#include <vector>

#include "net/messages/battle_records.h"

namespace game {

class JSKPPlayerInGameVO;
class PlayerInGameVO;
struct HeroDataVO;

// Plays a battle in which heroes are bought, or monsters sent, as people do: it looks at its cards, thinks,
// makes mistakes. Tests of levels let several kinds play, and a client without a display one of the good.
class ScriptedPlayer {
  public:
    struct Style {
        double slowness = 1;  // factor on all times
        // Chances to see a card that merges, the best free pad, and the strongest card.
        double sees_merge = 1;
        double sees_pad = 1;
        double sees_strength = 1;
        int pause_after = 0;  // so many actions, for `pause` seconds; 0: never
        double pause = 0;
        double first_action = 5;  // seconds
        int most_actions = 1 << 30;
        bool merges = true;   // grows stronger; with monsters, by its level
        bool swaps = false;   // sells a weak hero for a better one
        int sold_heroes = 0;  // by mistake
        bool equips = false;  // takes what bosses leave, and has it worn
        int skips = -1;       // so many waves, where that is offered; -1: lets others choose
        // Which part of a hero's hits these enemies feel, for who has read the level's page. He takes
        // those who hardly hurt them only when he has gold to spare.
        double (*hurts)(const HeroDataVO& hero) = nullptr;
    };

    // Pads in the order of their worth, or the lanes of monsters.
    ScriptedPlayer(const Style& style, int32_t seed, std::vector<int32_t> pads, int32_t session_id = 1);

    // The command that he gives at this second of the battle, or none.
    D2D_CommondVO Next(double now);

    int merges = 0;
    double idle_seconds = 0;  // in which he could do nothing of use, or pay nothing

  private:
    struct Action {
        D2D_CommondVO command;
        double seconds = 1;  // until the next one
        bool IsNone() const { return command.args.empty(); }
    };
    struct Field;

    bool Chance(double chance) { return std::uniform_real_distribution<double>(0, 1)(random_) < chance; }
    template <class Item>
    const Item& AnyOf(const std::vector<Item>& items) {
        return items[std::uniform_int_distribution<size_t>(0, items.size() - 1)(random_)];
    }
    double Hurts(int32_t card) const;
    double Worth(int32_t card, int32_t star = 0) const;
    int32_t Strongest(const std::vector<int32_t>& cards) const;
    Action Decide(PlayerInGameVO& me);
    Action SendMonsters(const JSKPPlayerInGameVO& me);
    Action Equip(const Field& field);
    Action UseCard(const Field& field, int32_t slot, int32_t card);
    Action Buy(const Field& field);
    // In a tutorial nobody comes unless he is called.
    Action CallThieves(const Field& field);

    const Style style_;
    const std::vector<int32_t> pads_;
    const int32_t session_id_;
    std::mt19937 random_;
    double next_;         // seconds
    double decided_ = 0;  // seconds
    bool has_begun_ = false;
    bool is_idle_ = false;
    int actions_ = 0;
    int sold_ = 0;
    int sent_monsters_ = 0;   // cards, since the last level
    int called_thieves_ = 0;  // groups
};

namespace players {

inline constexpr ScriptedPlayer::Style good{.slowness = 0.8, .swaps = true, .equips = true, .skips = 1};

}  // namespace players
}  // namespace game
