#include "tools/far_end/voice_switch.h"

#include <algorithm>
#include <map>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>
#include <utility>
#include <vector>

namespace far_end {

namespace {

using Datagram = std::vector<uint8_t>;

// kind u8 | ticket u32 | number u32 | sealed content | seal. Numbers are big-endian.
enum class VoiceKind : uint8_t { Here = 1, Voice = 2, Bye = 3, Proof = 4 };
constexpr size_t content_at = 9, seal_size = 16, longest_datagram = 500;
constexpr double datagrams_a_second = 60;  // of one member

uint32_t NumberIn(std::span<const uint8_t> bytes) {
    return uint32_t{bytes[0]} << 24 | uint32_t{bytes[1]} << 16 | uint32_t{bytes[2]} << 8 | bytes[3];
}
void WriteNumber(std::span<uint8_t> bytes, uint32_t number) {
    for (size_t i = 0; i < 4; ++i) bytes[i] = static_cast<uint8_t>(number >> (24 - 8 * i));
}

std::array<uint8_t, 12> NonceOf(uint8_t direction, uint32_t number) {
    std::array<uint8_t, 12> nonce{direction};  // 1 to the relay, 2 from it
    WriteNumber(std::span(nonce).last(4), number);
    return nonce;
}

template <class Number>
Number Secret() {
    Number number;
    if (RAND_bytes(reinterpret_cast<uint8_t*>(&number), sizeof number) != 1)
        throw std::runtime_error("no random numbers for a key");
    return number;
}

struct VoiceMember {
    int32_t player = 0, room = 0;
    std::array<uint8_t, 16> key{};
    VoiceSwitch::Address address;  // empty: he isn't there
    // A new address of his counts once this number has come back from there. Else somebody could have others
    // flooded, with an address that isn't his own.
    VoiceSwitch::Address next_address;
    uint32_t proof = 0;
    uint32_t sent = 0;    // the number of the latest datagram to him
    uint32_t latest = 0;  // the highest number from him
    uint64_t seen = 1;    // the latest one, and which of the 63 before it
    int64_t heard = 0;
    int64_t there = 0;  // when he was last heard from that address
    double budget = datagrams_a_second;
};

}  // namespace

struct VoiceSwitch::State {
    struct Player {
        int32_t room = 0;     // where he may talk
        uint32_t ticket = 0;  // 0: none
    };

    explicit State(Send send) : send(std::move(send)) {}
    ~State() { EVP_CIPHER_CTX_free(cipher); }

    const Send send;
    std::map<int32_t, Player> players;
    std::map<uint32_t, VoiceMember> members;  // by ticket
    EVP_CIPHER_CTX* const cipher = EVP_CIPHER_CTX_new();

    void Tell(const Address& address, uint32_t ticket, VoiceMember& to, VoiceKind kind,
              std::span<const uint8_t> content) {
        if (to.sent == UINT32_MAX) return;  // a number never serves twice; he will ask for another key
        Datagram datagram(content_at + content.size() + seal_size);
        datagram[0] = static_cast<uint8_t>(kind);
        WriteNumber(std::span(datagram).subspan(1), ticket);
        WriteNumber(std::span(datagram).subspan(5), ++to.sent);
        const auto nonce = NonceOf(2, to.sent);
        uint8_t* const sealed = &datagram[content_at];
        const int size = static_cast<int>(content.size());
        int done = 0;
        const bool is_sealed =
            EVP_EncryptInit_ex(cipher, EVP_aes_128_gcm(), nullptr, to.key.data(), nonce.data()) == 1 &&
            EVP_EncryptUpdate(cipher, nullptr, &done, datagram.data(), content_at) == 1 &&
            EVP_EncryptUpdate(cipher, sealed, &done, content.data(), size) == 1 &&
            EVP_EncryptFinal_ex(cipher, sealed + size, &done) == 1 &&
            EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, seal_size, sealed + size) == 1;
        if (is_sealed) send(address, datagram);
    }

    std::optional<Datagram> Open(const VoiceMember& from, std::span<const uint8_t> datagram) {
        const auto nonce = NonceOf(1, NumberIn(datagram.subspan(5)));
        const std::span<const uint8_t> sealed =
            datagram.subspan(content_at, datagram.size() - content_at - seal_size);
        Datagram content(sealed.size() + 1), seal(datagram.end() - seal_size, datagram.end());
        int done = 0;
        const bool is_his =
            EVP_DecryptInit_ex(cipher, EVP_aes_128_gcm(), nullptr, from.key.data(), nonce.data()) == 1 &&
            EVP_DecryptUpdate(cipher, nullptr, &done, datagram.data(), content_at) == 1 &&
            EVP_DecryptUpdate(cipher, content.data(), &done, sealed.data(),
                              static_cast<int>(sealed.size())) == 1 &&
            EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, seal_size, seal.data()) == 1 &&
            EVP_DecryptFinal_ex(cipher, &content.back(), &done) == 1;
        if (!is_his) return std::nullopt;
        content.pop_back();
        return content;
    }

    template <class Do>
    void ForAllIn(int32_t room, const Do& what) {
        for (auto& [ticket, member] : members)
            if (member.room == room && !member.address.empty()) what(ticket, member);
    }
    Datagram MembersOf(int32_t room) {
        Datagram list;
        ForAllIn(room, [&](uint32_t, const VoiceMember& one) {
            list.resize(list.size() + 4);
            WriteNumber(std::span(list).last(4), static_cast<uint32_t>(one.player));
        });
        return list;
    }
    void TellMembers(int32_t room) {
        const Datagram list = MembersOf(room);
        ForAllIn(room, [&](uint32_t ticket, VoiceMember& to) {
            Tell(to.address, ticket, to, VoiceKind::Here, list);
        });
    }

    void PutOut(Player& player) {
        auto gone = members.extract(std::exchange(player.ticket, 0));
        if (!gone || gone.mapped().address.empty()) return;
        Tell(gone.mapped().address, gone.key(), gone.mapped(), VoiceKind::Bye, {});
        TellMembers(gone.mapped().room);
    }
};

VoiceSwitch::VoiceSwitch(Send send) : state_(std::make_unique<State>(std::move(send))) {}
VoiceSwitch::~VoiceSwitch() = default;

void VoiceSwitch::Allow(int32_t player, int32_t room) {
    State::Player& one = state_->players[player];
    if (std::exchange(one.room, room) != room) state_->PutOut(one);
    if (room == 0) state_->players.erase(player);
}

std::optional<VoiceSwitch::Pass> VoiceSwitch::Admit(int32_t player, int32_t room) {
    const auto allowed = state_->players.find(player);
    if (allowed == state_->players.end() || allowed->second.room != room) return std::nullopt;
    state_->PutOut(allowed->second);
    Pass pass{.key = Secret<std::array<uint8_t, 16>>()};
    while (pass.ticket == 0 || state_->members.contains(pass.ticket)) pass.ticket = Secret<uint32_t>();
    state_->members[pass.ticket] = {.player = player, .room = room, .key = pass.key};
    allowed->second.ticket = pass.ticket;
    return pass;
}

void VoiceSwitch::Take(const Address& from, std::span<const uint8_t> datagram, int64_t now) {
    if (datagram.size() < content_at + seal_size || datagram.size() > longest_datagram) return;
    const uint32_t ticket = NumberIn(datagram.subspan(1)), number = NumberIn(datagram.subspan(5));
    const auto member = state_->members.find(ticket);
    if (member == state_->members.end()) return;
    VoiceMember& self = member->second;
    const bool is_newest = number > self.latest;
    const uint32_t back = self.latest - number;
    if (!is_newest && (back >= 64 || (self.seen >> back & 1))) return;
    // Only what is really his counts, so nobody else can use it up.
    const double rested = datagrams_a_second * static_cast<double>(now - self.heard) / 1000;
    const double budget = std::min(datagrams_a_second, self.budget + rested);
    if (budget < 1) return;
    std::optional<Datagram> content = state_->Open(self, datagram);
    if (!content) return;
    self.budget = budget - 1;
    self.heard = now;
    if (is_newest) {
        const uint32_t on = number - self.latest;
        self.seen = on < 64 ? self.seen << on : 0;
        self.latest = number;
    }
    self.seen |= uint64_t{1} << (self.latest - number);
    if (from == self.address) self.there = now;

    const auto kind = static_cast<VoiceKind>(datagram[0]);
    if (kind == VoiceKind::Bye) return state_->PutOut(state_->players.at(self.player));
    if (is_newest && from != self.address) {
        if (kind == VoiceKind::Proof && from == self.next_address && content->size() == 4 &&
            NumberIn(*content) == self.proof) {
            self.address = from;
            self.there = now;
            return state_->TellMembers(self.room);
        }
        if (from != self.next_address) self.proof = Secret<uint32_t>();
        self.next_address = from;
        Datagram wanted(4);
        WriteNumber(wanted, self.proof);
        state_->Tell(from, ticket, self, VoiceKind::Proof, wanted);
    }
    if (self.address.empty()) return;
    if (kind == VoiceKind::Here)
        state_->Tell(self.address, ticket, self, VoiceKind::Here, state_->MembersOf(self.room));
    if (kind != VoiceKind::Voice) return;
    Datagram said(4);
    WriteNumber(said, static_cast<uint32_t>(self.player));
    said.insert(said.end(), content->begin(), content->end());
    state_->ForAllIn(self.room, [&](uint32_t other, VoiceMember& to) {
        if (other != ticket) state_->Tell(to.address, other, to, VoiceKind::Voice, said);
    });
}

void VoiceSwitch::Tick(int64_t now) {
    constexpr int64_t patience = 5000;  // ms
    for (auto& [ticket, member] : state_->members) {
        if (member.address.empty() || now - member.there < patience) continue;
        member.address.clear();
        state_->TellMembers(member.room);
    }
}

}  // namespace far_end
