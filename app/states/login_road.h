#pragma once

#include <cstdint>
#include <string>

#include "app/handlers/listener.h"
#include "engine/core/ref.h"
#include "net/messages/account_records.h"
#include "net/messages/envelopes.h"

namespace game {

// From an account to a player: signs in at the lobby, lets the player choose a server, and asks for
// everything that the client has to know. The start screen raises "ACCOUNT_USER_LOGIN" with who it is, and
// "GAME_USER_LOGIN" when the player presses start. The same road is open in the hall, for players who have
// lost their session.
class LoginRoad : public engine::Referable, private Listener {
  public:
    enum class Place { Start, Hall };

    explicit LoginRoad(Place place) : place_(place) {}

    // While a state that uses it is current.
    void Open();
    void Close();
    // The next connection is no longer that of the player who was here.
    static void EndSession();

  private:
    enum class Wish { None, Account, Servers, Start };

    void AskAgain();
    void AccountUserLogin(std::string wechat_id);
    void SignIn();
    void UserLogin();
    void LoginFinish(const S2C_LoginFinish& data);
    void AfterLogin();
    bool IsKnown() const;
    void ListServers();
    void GetServerList();
    void GetedServerList(const S2C_ServerList& list);
    void GameLogin();
    void SendGameLogin();
    void GameLoginFinsh(const S2C_GameLogin& data);
    void GetUserInfo(const S2C_GetUserInfoVO& info);
    void IDCardVerify(const S2C_IDCardVerify& card);

    const Place place_;
    // Numbers of connections: the server doesn't know who speaks through the next one.
    int64_t asked_through_ = -1;
    int64_t signed_in_through_ = -1;
    Wish wish_ = Wish::None;    // what the player still waits for
    bool start_asked_ = false;  // as soon as the player is signed in again
    bool new_user_ = false;     // has no server yet: the list will tell which is the best one
};

}  // namespace game
