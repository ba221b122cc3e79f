#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "app/scenes/scene_switcher.h"
#include "app/startup/start_up_documents.h"
#include "base/state_machine.h"
#include "net/messages/account_records.h"

namespace game {

struct StateRow;

// The application: the state that the player is in, the main loop, and what holds for the whole run. One
// object from the first scene to the end.
class Game final : public tolvi::StateMachine {
  public:
    Game() : scenes(*this), documents(*this) {}
    // Null before the start.
    static Game* Instance() { return instance_.Get(); }

    void OnCreate() override;
    void OnStep() override;
    void OnFixedStep() override;
    void OnQuit() override;
    void OnDestroy() override;

    void AddState(const StateRow& row);
    // Ends the program, which then starts again.
    static void Restart();
    static bool RestartAsked() { return restart_asked_; }
    // Asks for an answer that only a person can give, when the server wants one.
    void CheckCaptcha();
    // The server has ended the session, and the player reads why. The only way on is a new start.
    void EndSession(const std::string& why);
    // The hall is there again: shows what has come while there was none to show it in.
    void ShowWhatWaited();
    // Back at the lobby: what was kept for the server goes out, and rooms close. That of a player who still
    // has his place opens again.
    void ReConnectSuccess();
    // From the server of a battle, if there was one.
    void BackToLobby();
    // In a battle on this machine, of which no server knows.
    bool IsInOwnBattle() const;
    // He has signed in, but isn't in the hall yet, which asks for his room and for a battle that has begun.
    bool IsBeforeHall() const;

    SceneSwitcher scenes;
    StartUpDocuments documents;

    // Since the last run.
    bool update_client_version = false;
    std::string old_ab_version;

    bool battle_data_exception = false;  // a battle went another way than the server's: the hall starts anew
    bool is_connect_lobby_server = false;  // again, after a battle
    // Of the present battle, until it ends. Empty for one on this machine, whose player stays with the lobby.
    std::string battle_server_ip_address;
    int32_t battle_server_port = 0;
    S2C_CaptchaInfo s2c_captcha_info;

  protected:
    void OnInit() override;
    void OnRegister() override;

  private:
    void CheckPermission();
    void RegisterEvents();
    void ReConnect();
    void CheckDisk();

    // Events.
    // Whoever has pressed something reads why nothing happens.
    bool IsThere(std::string_view state) const;
    void SetGameState(std::string state);
    void SetGameStateParam(std::string state, int32_t parameter);
    // 0 leads to the hall, 1 to the ranks.
    void LevelUp_Goto(int32_t type);
    void SocketEventNetWorkError(std::string problem);
    void SocketEventNetWorkReconnect(int32_t attempt, int32_t limit);
    void ShowReconnect();
    void TellWhyItEnded();
    void SocketReconnectOver();
    void SendMessagLoadCacheMessages(std::string host, int32_t port);
    void LoadCacheMessages(const std::string& host, int32_t port) const;

    // The network's thread sets them, the next frame acts.
    std::atomic<bool> need_show_net_error_{false};
    std::atomic<int32_t> need_show_net_reconnect_{-1};  // the attempt
    std::atomic<int32_t> can_net_reconnect_count_{8};
    std::string why_ended_;  // the session; empty while it lasts

    static inline engine::Ref<Game> instance_;
    static inline bool restart_asked_ = false;
};

}  // namespace game
