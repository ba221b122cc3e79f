#pragma once

#include <cstdint>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/show.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/refusal.h"

namespace game {

// Who gives a command. Every operation begins with one, and refuses when there is no such player.
struct Actor {
    explicit Actor(int32_t session_id)
        : session_id(session_id), vo(PlayerInGameManager::GetPlayer(session_id)) {}
    explicit operator bool() const { return vo != nullptr; }

    const int32_t session_id;
    PlayerInGameVO* const vo;

    // Whether it is the player of this client.
    bool IsLocal() const { return BattleUserDBManager::Instance().current_session_id == session_id; }
    // Null also for a hero of somebody else.
    engine::Shared<BasicHero> OwnHero(int32_t hero_smid) const {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
        return hero && hero->player_session_id == session_id ? hero : nullptr;
    }
    // When there is none.
    Refusal WhyNotOwn(int32_t hero_smid) const {
        if (!vo) return Refusal::no_such_player;
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
        return hero && hero->player_session_id != session_id ? Refusal::not_yours : Refusal::no_such_thing;
    }

    // The player's screens.
    template <class... Parameters, class... Arguments>
    void Tell(const tolvi::EventFamily<Parameters...>& event, const Arguments&... arguments) const {
        Show(event(session_id), arguments...);
    }
    void Refresh() const { vo->RefreshScreen(); }
    // Other parts of the battle, at once.
    void Raise(const tolvi::EventFamily<engine::Ref<BasicHero>>& event, BasicHero& hero) const {
        event(session_id).Raise(engine::Ref<BasicHero>(hero));
    }
};

}  // namespace game
