#pragma once

#include <cstdint>
#include <deque>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/battles/battle_end.h"
#include "app/feature.h"
#include "app/services/lobby_reports.h"
#include "app/states/base_game_state.h"
#include "app/states/way_back.h"
#include "engine/scene/routine.h"
#include "engine/templates/painting.h"
#include "engine/ui/control.h"

namespace game {

class SettlementState;
class SettlementUI;
struct S2C_GameParams;
struct BattleGain;

// How the battles of a mode are settled. A row stands with the feature of its mode:
//
//     constexpr SettlementRow tower{.report = ReportTower, .leave = BackToTower};
//     constexpr StateRow states[] = {SettledBy<tower>("GAME_STATE_TOWER_SETTLEMENT")};
struct SettlementRow {
    // The players who read whether they have won, and then the result. The others are led back at once.
    enum class Shown { ToAll, ToWhoStayed, ToWinners, ToNobody };

    Shown shown = Shown::ToAll;
    // The banner alone, and not for long where there's no server to tell.
    bool is_brief = false;
    // Whether winners first read who did how much to the last boss.
    bool ranks_final_damage = false;
    // Where one only has to hold out, everybody is told that he has won, however far he came.
    bool always_won = false;
    // What the field shows before that. Answers whether there's anything to wait for.
    bool (*finale)(const BattleEnd& end) = nullptr;
    // Behind the banner, shows something else that is worth it, for some seconds. Answers the button that
    // goes on; null when there is nothing.
    engine::Ref<engine::Button> (*notice)(const BattleEnd& end) = nullptr;
    // Tells the server, with SendDamageToServer, and hears its answer, which ends with GettedResult. Null:
    // the player goes on without.
    void (*report)(SettlementState& settlement) = nullptr;
    // A battle that others have sent the frames of: first this tells them how it ended. The lobby knows the
    // result from them, and only has to be asked, so many times, and after so many seconds again.
    void (*finish)(const BattleEnd& end) = nullptr;
    void (*ask)() = nullptr;
    int asks = 5;
    double ask_again_after = 3;
    // How the mode's battles on this machine are settled, as practice or who fights alone. Null: like all.
    const SettlementRow* practice = nullptr;
    // When a winner has seen the result, on the field, asks whether he wants to go on there, and ends with
    // TakeOffer.
    void (*offer_next)(SettlementState& settlement) = nullptr;
    // Where it was fought.
    std::string (*level_name)(const BattleEnd& end) = nullptr;
    // Tells the end's headline, with which banner and result begin in place of victory or defeat: where
    // winning isn't the point, also whether it is a record, or where others have lost the battle. Null:
    // these.
    void (*headline)(BattleEnd& end) = nullptr;
    // What the answer says that the player has got. Null: the server tells it by itself.
    BattleGain (*gain)(const Payload& result) = nullptr;
    // Shows that in a window of its own, with the heroes who have learned something. Null: the panel does.
    void (*open_rewards)(const Payload& result, GameMode mode) = nullptr;
    // Why somebody may get nothing but experience, by its key; empty when there's nothing to explain. Null:
    // the same.
    std::string_view (*why_nothing)(const BattleEnd& end) = nullptr;
    // How the players compare. Null: there's no more.
    void (*open_result)(SettlementUI& screen, const SettlementState& settlement) = nullptr;
    // What helps those who have lost, by its key; empty when nothing does. Null: the same.
    std::string_view (*advice)(const BattleEnd& end) = nullptr;
    // Where the player goes from here, as a rule with LeadTo. Null: into the hall.
    void (*leave)(SettlementState& settlement) = nullptr;
};

// How far a settlement has come, from its beginning.
struct SettlementCourse {
    enum class Screen { Loads, Stands, IsMissing };
    enum class Offer { None, Open, Taken, Declined };

    Payload result_;
    bool has_result_ = false;
    bool is_result_open_ = false;  // the result, with or without an answer
    bool goes_on_ = false;
    bool is_banner_in_ = false;
    bool is_outdated_ = false;  // this client
    std::string refusal_;       // of the server, until the player can read it
    bool has_seen_rewards_ = false;
    bool is_told_ = false;       // what the battle has opened to him, or raised
    bool is_forgotten_ = false;  // that the player has fought
    bool stands_in_hall_ = false;
    bool has_room_ = true;     // that the player could come back to
    int32_t room_ = 0;         // in which he sat when the battle ended; 0: none
    bool is_end_told_ = true;  // the battle's server, if there is one, has heard of it
    Screen screen_ = Screen::Loads;
    Offer offer_ = Offer::None;
};

// From the end of a battle back to the hall or to wherever its mode begins: the banner over the field, the
// way through the scenes, and the result. It's entered with a BattleEnd. Nothing on this way waits for ever:
// a server that says nothing leaves the player a button, and hears of the battle later.
class SettlementState : public BaseGameState, private SettlementCourse {
  public:
    SettlementState(std::string name, tolvi::StateMachine& machine, const SettlementRow& row)
        : BaseGameState(std::move(name), machine), mode_row_(row), row_(&row) {}
    void CloseUI() override;

    // For the rows.
    using BaseGameState::Listen;
    const BattleEnd& End() const { return end_; }
    // Where that was, or will be, fought.
    std::string NameOf(const BattleEnd& end) const;
    // What the server has answered. Empty when it has not.
    const Payload& Result() const { return result_; }
    void GettedResult(Payload result);
    // Keeps telling the server, by LobbyReports, and hears when it refuses.
    template <class Record>
    void SendDamageToServer(Request<Record> request, const std::type_identity_t<Record>& record,
                            std::initializer_list<int32_t> answers) {
        HearRefusal(request);
        LobbyReports::Instance().Send(request, record, answers);
    }
    // When the server refuses this, the player reads why, and goes on without a result.
    void HearRefusal(int32_t request);
    // Whether the player goes on to another battle on the same field, which is cleared for it.
    void TakeOffer(bool goes_on);
    // For a client of another version the result doesn't count: the player reads that with it.
    void GetedGameVersion(const S2C_GameParams& params);
    // Into a state; as long as that doesn't exist, into the hall.
    void LeadTo(std::string_view state, const tolvi::StateData& data = {});
    // Into the room that the player has come from, whose record the server tells. When that's closed, or the
    // server silent, to where its mode begins.
    template <class Room>
    void BackToRoom(Reply<Room> told, std::string_view state) {
        Listen(told, [this, state](const Room& room) {
            if (IsCalledAway(state)) return;
            if (room.room_id > 0) {
                LeadTo(state, {room});
            } else {
                WayBack::To(self, state);
            }
        });
        WaitForRoom(state);
    }
    // Asks for that record. Whoever isn't told of it is led here.
    void WaitForRoom(std::string_view state);
    // Whether he has agreed to an invitation just before he went on, and is in that room instead. Those of
    // several modes are told by the same message. WaitForRoom leads him there.
    bool IsCalledAway(std::string_view state) const;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Enter() override;
    void Exit() override;

  private:
    // On this machine, practice has one of its own.
    const SettlementRow& RowOfBattle() const;
    void TellOthers() const;
    bool IsShown() const;
    // One after the other: what is seen on the field, the way back, and the result.
    engine::Routine StayOnField();
    engine::Routine Return(bool has_panel);
    engine::Routine ReadResult();
    void GoOnWith(engine::Routine next);
    void ShowResult(SettlementUI& screen);
    void ShowGain();
    // What the server refuses, and that the client is too old for its result.
    void TellProblems();
    void AskForUpdate();
    // Until the player wants to, or so many seconds have passed.
    engine::Routine::Wait GoesOn(double seconds = 1e9);
    void GoOn() { goes_on_ = true; }
    engine::Routine::Wait HasResult(double seconds);
    double StaysOnField(bool is_shown) const;
    void UnlockBanner();
    void FetchPictures();
    void TeachInHall() const;
    void OpenScreen();
    void RecreateRoomError();
    bool FollowsInvitation() const;
    engine::Routine HearOfRoom(std::string_view state, int64_t asked_on);
    void ForgetMode();

    const SettlementRow& mode_row_;
    const SettlementRow* row_;  // of this battle
    BattleEnd end_;
    std::deque<engine::Painting> pictures_;  // of the result
    int64_t routine_ = 0;
};

template <const SettlementRow& row>
constexpr StateRow SettledBy(std::string_view name) {
    return {name, [](std::string name, tolvi::StateMachine& machine) -> std::unique_ptr<tolvi::BasicState> {
                return std::make_unique<SettlementState>(std::move(name), machine, row);
            }};
}

}  // namespace game
