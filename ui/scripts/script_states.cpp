#include "ui/scripts/script_states.h"

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/constants/chat_from_ui.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms_records.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/gacha_preview_manager.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/scripts/script_view.h"

namespace game {

using engine::Bind;

void ScriptState::Enter() {
    if (ScriptView::Open(StateName())) {
        BaseGameState::Enter();
        Listen(EVENT_DEFINE::YVK_STATE_BACK, Bind<&ScriptState::Back>(this));
        Open();
    } else {
        UIUtils::ShowTip("SYSTEM_TIPS_13");
        self.SetState("GAME_STATE_MAIN");
    }
}

void ScriptState::CloseUI() {
    ScriptView::Close(StateName());
}

void GameStateAchieve::Open() {
    YVKBridgeManager::Instance().OpenAchieve();
}

void GameStateSeason::Back() {
    const bool from_ranks = self.LastStateName() == "GAME_STATE_RANK_PVP_PREPAER";
    self.SetState(from_ranks ? "GAME_STATE_RANK_PVP_PREPAER" : "GAME_STATE_MAIN");
}

void GameStateChat::InitWith(const tolvi::StateData& data) {
    if (data.Count() > 0) session_id_ = data.Get<int32_t>(0);
    if (data.Count() > 1) chat_page_ = data.Get<int32_t>(1);
}

void GameStatePet::InitWith(const tolvi::StateData& data) {
    if (data.Count() > 0) page_index_ = data.Get<int32_t>(0);
}

void GameStatePet::Open() {
    HallScreens::OpenPage<GachaPreviewManager>([this](GachaPreviewManager& stage) {
        stage.Object().SetActive(true);
        constexpr int32_t page_of_draws = 10;
        const bool draws = page_index_ == page_of_draws;
        stage.ShowGachaModel(draws);
        stage.ShowGachaEffect(false, GachaSceneType::Pet, false, 0, false);
        stage.ShowGachaTai(draws);
    });
}

// ---- draws

void GameStateUpGacha::Open() {
    HallScreens::OpenPage<GachaPreviewManager>([](GachaPreviewManager& stage) {
        stage.Object().SetActive(true);
        YVKBridgeManager::Instance().OpenGacha();
    });
}

void GameStateUpGacha::Exit() {
    ScriptState::Exit();
    HallScreens::Held<GachaPreviewManager>()->ShowGachaModel(false);
}

void GameStateUpGacha::Back() {
    const bool from_heroes = self.LastStateName() == "GAME_STATE_HAND_BOOK";
    self.SetState(from_heroes ? "GAME_STATE_HAND_BOOK" : "GAME_STATE_MAIN");
}

void GameStateRecommendBattle::InitWith(const tolvi::StateData& data) {
    int index = 0;
    for (int32_t* value : {&level_, &hero_id_, &session_id_, &server_type_}) {
        if (index < data.Count()) *value = data.Get<int32_t>(index++);
    }
}

void GameStateRecommendBattle::Open() {
    YVKBridgeManager::Instance().OpenRecommendbattle(level_, hero_id_, session_id_, server_type_, 0);
}

// ---- world duels

void GameStateWPVPPrepare::InitWith(const tolvi::StateData& data) {
    room_info_ = data.Get<S2C_PVPRoomInfo>(0);
}

void GameStateWPVPPrepare::Open() {
    ShowRefusals({S2C_MESSAGE_TYPE::WPVP_CREATOR_ROOM_ERROR});
    Listen(S2C_MESSAGE_TYPE::WPVP_ROOM_INFO, Bind<&GameStateWPVPPrepare::SetWPvpRoomInfo>(this));
    Listen(S2C_MESSAGE_TYPE::WPVP_MATCH_SUCCESS,
           [](const S2C_MatchSuccess& match) { PvpMatchSuccessUI::Show(match, true, false); });
    Listen(S2C_MESSAGE_TYPE::PVP_CONFIRM_FAILED, &PvpMatchSuccessUI::End);
    EVENT_DEFINE::WPVP_CREAT_ROOM_SUCCESS.Raise();
}

void GameStateWPVPPrepare::SetWPvpRoomInfo(const S2C_PVPRoomInfo& room) {
    room_info_ = room;
    BattleReadyManager::Instance().room_id = room.room_id;
    for (const S2C_RoomPlayerInfo& player : room.player_state_list) {
        if (player.session_id == Store<UserCurrentDBVO>().session_id)
            Store<PetCollection>().pvp_player_skill_id = player.skill_info.id;
    }
    EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Raise(room.is_match);
}

void GameStateWPVPPrepare::Exit() {
    PvpMatchSuccessUI::End();
    ScriptState::Exit();
}

void GameStateWPVPPrepare::Back() {
    ScriptState::Back();
    Server::Send(C2S_MESSAGE_TYPE::WPVP_QUIT_ROOM);
}

}  // namespace game
