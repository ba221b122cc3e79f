#include "app/states/base_game_state.h"

#include <algorithm>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/game.h"
#include "app/scenes/scene_dialogs.h"
#include "app/states/current_state.h"
#include "app/states/private_chats_here.h"
#include "app/states/state_events.h"
#include "app/states/way_back.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/question.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "net/messages/account_records.h"
#include "net/messages/chat.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"
#include "ui/main/hall_mode.h"

namespace game {

namespace {

constexpr int32_t priority = 100;  // the same for all: any may follow any
constexpr std::string_view hall_state = "GAME_STATE_MAIN";
constexpr const char* page_of_player = "GAME_STATE_INDIVIDUAL_MAIN_PAGE";
const BaseGameState* takes_chats = nullptr;

}  // namespace

bool CanBeginChats() {
    return takes_chats != nullptr;
}

BaseGameState::BaseGameState(std::string name, tolvi::StateMachine& machine)
    : BasicState(std::move(name), machine, priority), game(static_cast<Game&>(machine)) {}

void BaseGameState::Exit() {
    EndListening();
    chat_page_.reset();
    if (takes_chats == this) takes_chats = nullptr;
    HallScreens::LeavePage();
    EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT(StateName()).Raise();
}

void BaseGameState::LoadUIResource(engine::Callback<void()> ready) {
    if (ready) ready();
    // Not the state before: that may have been left before its own screen came.
    auto* shown = self.GetState<BaseGameState>(CurrentState::Name());
    // If that fails, the next page comes all the same.
    if (shown && shown != this) engine::Guard(shown->StateName(), [&] { shown->CloseUI(); });
    CurrentState::Set(StateName());
    if (const HallMode* mode = HallMode::To(StateName())) mode->Visit();
    comes_back_ = WayBack::Arrive(StateName());
    EVENT_DEFINE::GAME_STATE_CHANAGED_ENTER(StateName()).Raise();
}

void BaseGameState::TellGuides() const {
    BasicUIScreen::UseTutorialSendState(StateName());
}

void BaseGameState::ShowRefusals(std::initializer_list<Reply<S2C_Lobby_Error>> refusals) {
    for (const Reply<S2C_Lobby_Error> refusal : refusals) Listen(refusal, &SceneDialogs::ShowRefusal);
}

void BaseGameState::TakeTempChats(ChatFromUI page) {
    using enum ChatFromUI;
    constexpr ChatFromUI without_private_chats[] = {MGVE_COMMON,  MGVE_ROOM,    TOWER_TEAM_ROOM,
                                                    TOWER_COMMON, TOWER_SINGLE, GUILD_WAR};
    takes_chats = std::ranges::count(without_private_chats, page) == 0 ? this : nullptr;
    if (std::exchange(chat_page_, page)) return;
    asked_before_ = Question::Latest();
    Listen(S2C_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL, Bind<&BaseGameState::CheckChatChannel>(this));
}

void BaseGameState::CheckChatChannel(const S2C_TempChatCheckChannelResult& result) {
    constexpr int32_t only_told = -1;  // that the other one has blocked the player, or does no longer
    ChatDataManager& chats = ChatDataManager::Instance();
    const int32_t other = result.target_session_id;
    if (result.type == only_told) return chats.SetBannedByUser(other, result.is_banned);
    // He has asked for the chat on another page, and gone on.
    if (Question::Answered() != 0 && Question::Answered() <= asked_before_) return;
    if (result.is_banned) return SceneDialogs::ShowTip("CHAT_BLACKLIST_ONESELF");
    if (result.sender == other) return;
    chats.SetTempChat(other, result.sender, ChatUI::IsOpen(), [page = *chat_page_, other] {
        ChatUI::OpenChatUIToPage(page, ChatChannelType::Chat_Channel_Null, other);
    });
}

void BaseGameState::LeadToPlayers() {
    Listen(EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI, Bind<&BaseGameState::OpenMainPage>(this));
}

void BaseGameState::BackToChoice(const tolvi::StateData& for_hall) {
    for_hall.Count() > 0 ? self.SetState(hall_state, for_hall) : self.SetState(hall_state);
}

void BaseGameState::OpenMainPage(int32_t player, bool) {
    const bool is_hall = StateName() == hall_state;
    if (std::string tip;
        is_hall && !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::pages_of_players, tip))
        return SceneDialogs::ShowTip(tip);
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise(page_of_player, player);
}

}  // namespace game
