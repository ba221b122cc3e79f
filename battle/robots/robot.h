#pragma once

#include <cstdint>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/commands/command_code.h"
#include "engine/core/pool.h"
#include "engine/core/ref.h"

namespace game {

class PlayerInGameVO;

// Plays for one seat, by the commands that people give. Every client has its own, and all decide the same.
class Robot {
  public:
    Robot(const Robot&) = delete;
    Robot& operator=(const Robot&) = delete;

  protected:
    explicit Robot(int32_t session_id) : session_id_(session_id) {}
    ~Robot() = default;

    static int32_t Now();                   // the frame
    static constexpr int32_t nothing = -1;  // instead of a card, a hero, an item or a place
    void Send(D2D_CommondVO command) const;
    template <class... Parameters>
    void Send(CommandCode<void(Parameters...)> code, const CommandArgument<Parameters>&... arguments) const {
        Send(code(arguments...));
    }

    const int32_t session_id_;
};

// In the order in which commands count them.
using FieldHeroes = engine::PoolVector<engine::Shared<BasicHero>>;
FieldHeroes HeroesOnField(const PlayerInGameVO& player);

}  // namespace game
