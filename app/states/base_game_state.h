#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>

#include "app/handlers/listener.h"
#include "base/state_machine.h"
#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "net/messages/message_ids.h"

namespace game {

class Game;
struct S2C_Lobby_Error;
struct S2C_TempChatCheckChannelResult;
enum class ChatFromUI : int32_t;

// Base of all states of the game. The screens of the state before stay until this one's are there: a state
// that loads its screen calls LoadUIResource when it's ready, others have nothing to do. What it listens to
// ends with it.
class BaseGameState : public tolvi::BasicState, public engine::Referable, protected Listener {
  public:
    BaseGameState(std::string name, tolvi::StateMachine& machine);

    // Closes the screens of this state.
    virtual void CloseUI() {}
    // Whether it's a place in the hall, to which the player can come back.
    virtual bool IsPage() const { return false; }

  protected:
    void Enter() override { LoadUIResource(); }
    // Ends the windows over its page, and raises GAME_STATE_CHANAGED_EXIT with the name of the state.
    void Exit() override;
    // Closes the screens of the state before, and raises GAME_STATE_CHANAGED_ENTER with the name.
    virtual void LoadUIResource(engine::Callback<void()> ready = {});

    // Tutorials and guides hear that this state has come.
    void TellGuides() const;
    // The player reads why, until the state is left.
    void ShowRefusals(std::initializer_list<Reply<S2C_Lobby_Error>> refusals);
    // Somebody to chat with, for whom a screen of this state has asked (C2S_ChatCheck), until it is left. All
    // states of the hall do so from MAIN; those with a chat of their own say which.
    void TakeTempChats(ChatFromUI page);
    // Leads to the pages of players that a screen of this state wants to see.
    void LeadToPlayers();
    // Whether the player has come back to this page, and finds it as he has left it.
    bool ComesBack() const { return comes_back_; }
    // Closes the page: to the hall, with what that is told.
    void BackToChoice(const tolvi::StateData& for_hall = {});

    Game& game;

  private:
    void CheckChatChannel(const S2C_TempChatCheckChannelResult& result);
    void OpenMainPage(int32_t player, bool);

    std::optional<ChatFromUI> chat_page_;
    int64_t asked_before_ = 0;  // the latest request of the pages before
    bool comes_back_ = false;
};

}  // namespace game
