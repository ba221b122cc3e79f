#include "app/stores/server.h"

#include <atomic>

#include "app/stores/question.h"
#include "base/utils.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

// While the connection is lost, this device's clock goes on from the time that the server has told last.
int64_t ConnectionNow() {
    static std::atomic<int64_t> ahead = 0;  // of this device, in ms
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    const UDPNetManager& connection = UDPNetManager::Instance();
    const int64_t told = connection.server_time();
    if (!connection.IsConnected()) return now + ahead;
    if (told != 0) ahead = told - now;
    return told;
}

INetManager* replaced_net = nullptr;
int64_t (*now)() = ConnectionNow;

INetManager& Net() {
    return replaced_net ? *replaced_net : UDPNetManager::Instance();
}

}  // namespace

void Server::Send(Request<C2S_EmptyVO> request) {
    Question::NoteSent(request);
    Net().Send(request);
}

void Server::Send(Request<> request) {
    Question::NoteSent(request);
    Net().Send(request);
}

void Server::SendById(int32_t type, Payload data) {
    Question::NoteSent(type);
    Net().SendById(type, std::move(data));
}

bool Server::IsConnected() {
    return replaced_net || UDPNetManager::Instance().IsConnected();
}

int64_t Server::Now() {
    return now();
}

void Server::ReplaceForTest(INetManager* net, int64_t (*clock)()) {
    replaced_net = net;
    now = clock ? clock : ConnectionNow;
}

}  // namespace game
