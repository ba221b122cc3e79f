#include "app/stores/server.h"

#include "app/stores/question.h"
#include "base/utils.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

int64_t ConnectionNow() {
    // Without a word of the server, this device knows the time best.
    const UDPNetManager& connection = UDPNetManager::Instance();
    if (connection.IsConnected()) return connection.server_time();
    return tolvi::Utils::GetCurrentMillisecond();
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
