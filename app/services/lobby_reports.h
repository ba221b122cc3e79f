#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <vector>

#include "app/stores/server.h"
#include "base/singleton.h"
#include "engine/core/ref.h"
#include "net/messages/envelopes.h"

namespace game {

// What the game server has to hear whatever happens to the connection, such as how a battle on this machine
// went. A report is kept, also on the device, until it's answered, and is sent again on each new connection.
// So it may come twice: the server knows it by what it says, and answers the same. Main thread only.
//
//     LobbyReports::Instance().Send(C2S_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT, result,
//                                   {S2C_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT_2});
class LobbyReports : public tolvi::Singleton<LobbyReports>, public engine::Referable {
  public:
    LobbyReports();
    ~LobbyReports();

    // A refusal of the request is an answer, too. One that servers never answer is kept until there is a
    // connection.
    template <class Record>
    void Send(Request<Record> request, const std::type_identity_t<Record>& record,
              std::initializer_list<int32_t> answers) {
        Keep(request, record, answers);
    }
    // Once more, all that nobody has answered. Also those that an earlier run of the client has left behind.
    void SendAgain();

  private:
    struct Report;

    void Keep(int32_t request, Payload record, std::vector<int32_t> answers);
    void Add(Report report);
    std::vector<Report>::iterator Drop(std::vector<Report>::iterator report);
    bool IsAwaited(int32_t answer) const;
    void TakeAnswer(const S2C_MessageVO& answer);
    void DropUnanswered();
    void OnConnection(std::string host, int32_t port);
    // Loads the reports of whoever has signed in.
    void LoadOwn();
    void Save() const;

    int32_t player_ = 0;  // whose they are
    std::vector<Report> reports_;
};

}  // namespace game
