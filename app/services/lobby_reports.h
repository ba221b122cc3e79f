#pragma once

#include <cstdint>
#include <initializer_list>
#include <set>
#include <string>
#include <type_traits>
#include <vector>

#include "app/stores/server.h"
#include "base/singleton.h"
#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "net/messages/envelopes.h"

namespace game {

struct S2C_StrHolder;

// What the game server has to hear whatever happens to the connection, such as how a battle on this machine
// went. A report is kept, also on the device, until it's answered, and is sent again on each new connection
// and after each sign-in. So it may come twice: the server knows it by what it says, and answers the same.
// Main thread only.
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
        Keep({request, record, answers});
    }
    // The same for what is only sent later, as the story tells of it first. Until then it's for a new start
    // alone: the real one takes its place.
    template <class Record>
    void Hold(Request<Record> request, const std::type_identity_t<Record>& record,
              std::initializer_list<int32_t> answers) {
        HoldBack({request, record, answers});
    }
    // For a battle that the server only numbers when it's over: first goes out the question for the number,
    // and then, once, the result with that as its battle_uid. From the beginning both are kept. `hear_number`
    // is called unless the client was started anew meanwhile.
    using HearNumber = engine::Callback<void(const std::string& battle_uid)>;
    template <class Battle, class Result>
    requires requires(Result result, std::string number) { result.battle_uid = number; }
    void SendNumbered(Request<Battle> question, const std::type_identity_t<Battle>& battle,
                      Reply<S2C_StrHolder> number, Request<Result> request,
                      const std::type_identity_t<Result>& result, std::initializer_list<int32_t> answers,
                      const HearNumber& hear_number) {
        KeepNumbered({question, battle, {number}}, {request, result, answers}, hear_number);
    }
    // Once more, all that nobody has answered. Also those that an earlier run of the client has left behind.
    void SendAgain();

  private:
    struct Report;
    // As it is handed over.
    struct News {
        int32_t request;
        Payload record;
        std::vector<int32_t> answers;
    };

    void Keep(News news);
    void HoldBack(News news);
    void KeepNumbered(News question, News result, const HearNumber& hear_number);
    static Report ReportOf(News news);
    void SendFirst(Report report);
    void TakeNumber(std::vector<Report>::iterator question, const std::string& number);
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
    std::vector<Report> held_;    // one at most: only saved
    std::set<std::string> used_;  // numbers: a question that was asked twice is also answered twice
};

}  // namespace game
