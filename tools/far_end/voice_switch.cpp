#include "tools/far_end/voice_switch.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <set>

namespace far_end {

namespace {

enum Kind : uint8_t { here = 1, voice = 2, bye = 3 };
constexpr size_t head_size = 9, tag_size = 16, longest = 500;
constexpr int64_t patience = 5000;  // ms
constexpr double pace = 60;         // datagrams a second

uint32_t Read(const uint8_t* at) {
    return uint32_t{at[0]} << 24 | uint32_t{at[1]} << 16 | uint32_t{at[2]} << 8 | at[3];
}
void Write(uint8_t* at, uint32_t number) {
    for (int i = 0; i < 4; ++i) at[i] = static_cast<uint8_t>(number >> (24 - 8 * i));
}

struct Member {
    int32_t player = 0, room = 0;
    std::array<uint8_t, 16> key{};
    VoiceSwitch::Address address;  // empty: he isn't there
    int64_t heard = 0;
    uint32_t sent = 0, latest = 0;
    uint64_t seen = 0;
    double budget = pace;
};

}  // namespace

struct VoiceSwitch::State {
    Send send;
    std::map<uint32_t, Member> members;   // by ticket
    std::map<int32_t, uint32_t> tickets;  // by player
    std::map<int32_t, std::set<int32_t>> allowed;
    EVP_CIPHER_CTX* cipher = EVP_CIPHER_CTX_new();

    void Tell(uint32_t ticket, Member& to, Kind kind, std::span<const uint8_t> content) {
        if (to.address.empty()) return;
        std::vector<uint8_t> datagram(head_size + content.size() + tag_size);
        datagram[0] = kind;
        Write(&datagram[1], ticket);
        Write(&datagram[5], ++to.sent);
        uint8_t nonce[12] = {2};
        Write(nonce + 8, to.sent);
        int length = 0;
        EVP_EncryptInit_ex(cipher, EVP_aes_128_gcm(), nullptr, to.key.data(), nonce);
        EVP_EncryptUpdate(cipher, nullptr, &length, datagram.data(), head_size);
        EVP_EncryptUpdate(cipher, &datagram[head_size], &length, content.data(),
                          static_cast<int>(content.size()));
        EVP_EncryptFinal_ex(cipher, &datagram[head_size] + length, &length);
        EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, tag_size, &datagram[head_size + content.size()]);
        send(to.address, datagram);
    }
    template <class Do>
    void ForAllIn(int32_t room, const Do& what) {
        for (auto& [ticket, member] : members)
            if (member.room == room && !member.address.empty()) what(ticket, member);
    }
    void TellMembers(int32_t room, uint32_t only = 0, uint32_t time = 0) {
        std::vector<uint8_t> list(4);
        Write(list.data(), time);
        ForAllIn(room, [&](uint32_t, Member& one) {
            list.resize(list.size() + 4);
            Write(&list[list.size() - 4], static_cast<uint32_t>(one.player));
        });
        ForAllIn(room, [&](uint32_t ticket, Member& one) {
            if (only == 0 || only == ticket) Tell(ticket, one, here, list);
        });
    }
    void PutOut(int32_t player) {
        const auto ticket = tickets.find(player);
        if (ticket == tickets.end()) return;
        auto gone = members.extract(ticket->second);
        tickets.erase(ticket);
        Tell(gone.key(), gone.mapped(), bye, {});
        TellMembers(gone.mapped().room);
    }
};

VoiceSwitch::VoiceSwitch(Send send) : state_(new State{.send = std::move(send)}) {}
VoiceSwitch::~VoiceSwitch() {
    EVP_CIPHER_CTX_free(state_->cipher);
}

void VoiceSwitch::Allow(int32_t player, std::vector<int32_t> rooms) {
    const auto ticket = state_->tickets.find(player);
    const bool stays = ticket != state_->tickets.end() &&
                       std::ranges::count(rooms, state_->members[ticket->second].room) > 0;
    if (!stays) state_->PutOut(player);
    if (rooms.empty())
        state_->allowed.erase(player);
    else
        state_->allowed[player] = {rooms.begin(), rooms.end()};
}

std::optional<VoiceSwitch::Pass> VoiceSwitch::Admit(int32_t player, int32_t room) {
    const auto allowed = state_->allowed.find(player);
    if (allowed == state_->allowed.end() || !allowed->second.contains(room)) return std::nullopt;
    state_->PutOut(player);
    Pass pass;
    do RAND_bytes(reinterpret_cast<uint8_t*>(&pass.ticket), sizeof pass.ticket);
    while (pass.ticket == 0 || state_->members.contains(pass.ticket));
    RAND_bytes(pass.key.data(), static_cast<int>(pass.key.size()));
    state_->members[pass.ticket] = {.player = player, .room = room, .key = pass.key};
    state_->tickets[player] = pass.ticket;
    return pass;
}

void VoiceSwitch::Take(const Address& from, std::span<const uint8_t> datagram, int64_t now) {
    if (datagram.size() < head_size + tag_size || datagram.size() > longest) return;
    const uint32_t ticket = Read(&datagram[1]), number = Read(&datagram[5]);
    const auto found = state_->members.find(ticket);
    if (found == state_->members.end()) return;
    Member& self = found->second;
    const uint32_t back = self.latest - number;
    if (number <= self.latest && (back >= 64 || (self.seen >> back & 1))) return;
    std::vector<uint8_t> content(4 + datagram.size() - head_size - tag_size);
    uint8_t nonce[12] = {1};
    Write(nonce + 8, number);
    int length = 0;
    std::array<uint8_t, tag_size> tag;
    std::copy(datagram.end() - tag_size, datagram.end(), tag.begin());
    EVP_DecryptInit_ex(state_->cipher, EVP_aes_128_gcm(), nullptr, self.key.data(), nonce);
    EVP_DecryptUpdate(state_->cipher, nullptr, &length, datagram.data(), head_size);
    EVP_DecryptUpdate(state_->cipher, content.data() + 4, &length, &datagram[head_size],
                      static_cast<int>(content.size() - 4));
    EVP_CIPHER_CTX_ctrl(state_->cipher, EVP_CTRL_GCM_SET_TAG, tag_size, tag.data());
    if (EVP_DecryptFinal_ex(state_->cipher, content.data() + 4 + length, &length) <= 0) return;
    const bool is_newest = number > self.latest;
    if (is_newest) {
        self.seen = number - self.latest < 64 ? self.seen << (number - self.latest) : 0;
        self.latest = number;
    }
    self.seen |= uint64_t{1} << (self.latest - number);
    self.budget = std::min(pace, self.budget + pace * static_cast<double>(now - self.heard) / 1000);
    self.heard = now;
    if (self.budget < 1) return;
    --self.budget;
    const bool is_back = self.address.empty();
    if (is_newest) self.address = from;
    if (datagram[0] == bye) {
        self.address.clear();
        return state_->TellMembers(self.room);
    }
    if (is_back) state_->TellMembers(self.room);
    if (datagram[0] == here && content.size() == 8) state_->TellMembers(self.room, ticket, Read(&content[4]));
    if (datagram[0] != voice) return;
    Write(content.data(), static_cast<uint32_t>(self.player));
    state_->ForAllIn(self.room, [&](uint32_t other, Member& to) {
        if (other != ticket) state_->Tell(other, to, voice, content);
    });
}

void VoiceSwitch::Tick(int64_t now) {
    for (auto& [ticket, member] : state_->members) {
        if (member.address.empty() || now - member.heard < patience) continue;
        member.address.clear();
        state_->TellMembers(member.room);
    }
}

}  // namespace far_end
