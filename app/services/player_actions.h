#pragma once

#include <cstdint>
#include <deque>

#include "base/event.h"
#include "base/singleton.h"
#include "engine/core/ref.h"
#include "engine/core/signal.h"

namespace game {

struct PlayerCard;
struct S2C_NumHolder;

namespace EVENT_DEFINE {
EVENT(RADAR_CHOOSE_ITEM, int32_t)  // whom the player begins or ends to follow
// The player has answered somebody who wants to be his friend: whom, and what.
EVENT(AGREE_FRIEND_ID, int32_t)
EVENT(AGREE_REFUSE_FRIEND_ID, int32_t, bool)
}  // namespace EVENT_DEFINE

// What the player does about another one, wherever he meets him. He is told here what he has to know of it,
// and why the server refuses; screens only call, and hear what has become of it.
//
//     PlayerActions::Instance().Befriend(CardOf(visitor));
class PlayerActions : public tolvi::Singleton<PlayerActions>, public engine::Referable {
  public:
    // Whether the player follows him. Also when it's as before, since the server has refused or not answered.
    engine::Signal<int32_t, bool> followed;
    // How many likes he has now.
    engine::Signal<int32_t, int32_t> liked;

    void Follow(int32_t player, bool on);
    // Somebody whom he follows stands before the others, or is announced when he comes into the game.
    void FollowClosely(int32_t player, bool on);
    void RemindOf(int32_t player, bool on);
    // The first like of a player is free. Before he pays for others, he's asked.
    void Like(int32_t player);

    // Whether he could ask him.
    bool Befriend(const PlayerCard& card);
    // Where he has met him; the server is told.
    enum class Met : int32_t { Anywhere = 0, Battle = 1 };
    static void AskToBeFriend(int32_t player, Met met);
    void Unfriend(int32_t player);
    // Somebody who wants to be a friend. The server hears of it whatever happens to the connection.
    void Answer(int32_t player, bool agree);
    void Block(int32_t player, bool on);

    // For the handlers: answers don't say whom they are about, so each belongs to the oldest request.
    void TakeFollow(bool on, bool is_done);
    void TakeLike(const S2C_NumHolder& likes);
    void DropLike();
    // Somebody else plays, or no answers will come.
    void GiveUp();

  private:
    struct Wish {
        int32_t player = 0;
        bool on = false;
    };

    void SendLike(int32_t player);
    void WaitForAnswers();
    bool IsFollowAsked(int32_t player) const;

    std::deque<Wish> follows_;
    std::deque<int32_t> likes_;
};

}  // namespace game
