#include "net/voice_link.h"

#include <algorithm>
#include <openssl/evp.h>
#include <utility>

#include "engine/core/error.h"

namespace tolvi {

namespace {

using engine::Bytes, engine::ByteView;

enum Kind : uint8_t { Here = 1, Voice = 2, Bye = 3 };
constexpr size_t head = 9, tag = 16;  // bytes
constexpr uint8_t to_relay = 1, from_relay = 2;

void Put(Bytes& bytes, uint32_t number) {
    for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(number >> shift));
}
uint32_t Get(ByteView bytes, size_t at) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | bytes[at + i];
    return number;
}
std::array<uint8_t, 12> Nonce(uint8_t way, uint32_t number) {
    std::array<uint8_t, 12> nonce{way};
    for (size_t i = 0; i < 4; ++i) nonce[8 + i] = static_cast<uint8_t>(number >> (24 - 8 * i));
    return nonce;
}

}  // namespace

struct VoiceLink::State {
    using Cipher = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;

    uint32_t ticket;
    Events events;
    Cipher seals{EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free},
        opens{EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free};
    uint32_t sent = 0;    // numbers
    uint32_t latest = 0;  // the highest that has come
    uint64_t seen = 0;    // and which of the 64 before it
    int64_t next_here = 0;
    int64_t heard = -1;  // when the relay has last said something; -1: never
    int64_t began = -1;
    bool is_put_out = false;
    std::vector<int32_t> members;

    // Any thread may say something while another one takes what comes: each has its own cipher.
    Bytes Seal(Kind kind, ByteView content) {
        Bytes datagram{kind};
        Put(datagram, ticket);
        Put(datagram, ++sent);
        datagram.resize(head + content.size() + tag);
        int length = 0;
        EVP_EncryptInit_ex(seals.get(), nullptr, nullptr, nullptr, Nonce(to_relay, sent).data());
        EVP_EncryptUpdate(seals.get(), nullptr, &length, datagram.data(), head);
        EVP_EncryptUpdate(seals.get(), datagram.data() + head, &length, content.data(),
                          static_cast<int>(content.size()));
        EVP_EncryptFinal_ex(seals.get(), datagram.data() + head + length, &length);
        EVP_CIPHER_CTX_ctrl(seals.get(), EVP_CTRL_GCM_GET_TAG, tag, datagram.data() + datagram.size() - tag);
        return datagram;
    }
    std::optional<Bytes> Open(ByteView datagram) {
        if (datagram.size() < head + tag || Get(datagram, 1) != ticket) return std::nullopt;
        const uint32_t number = Get(datagram, 5);
        const uint32_t back = latest - number;  // huge when it's newer
        if (number <= latest && (back >= 64 || (seen >> back & 1))) return std::nullopt;
        Bytes content(datagram.size() - head - tag), seal(datagram.end() - tag, datagram.end());
        int length = 0;
        EVP_DecryptInit_ex(opens.get(), nullptr, nullptr, nullptr, Nonce(from_relay, number).data());
        EVP_DecryptUpdate(opens.get(), nullptr, &length, datagram.data(), head);
        EVP_DecryptUpdate(opens.get(), content.data(), &length, datagram.data() + head,
                          static_cast<int>(content.size()));
        EVP_CIPHER_CTX_ctrl(opens.get(), EVP_CTRL_GCM_SET_TAG, tag, seal.data());
        if (EVP_DecryptFinal_ex(opens.get(), content.data() + length, &length) <= 0) return std::nullopt;
        if (number > latest) {
            const uint32_t on = number - latest;
            seen = on < 64 ? seen << on : 0;
            latest = number;
        }
        seen |= uint64_t{1} << (latest - number);
        return content;
    }
};

VoiceLink::VoiceLink(uint32_t ticket, ByteView key, Events events)
    : state_(new State{ticket, std::move(events)}) {
    if (key.size() != 16) engine::Throw(engine::ErrorKind::Format, "a key has 16 bytes");
    EVP_EncryptInit_ex(state_->seals.get(), EVP_aes_128_gcm(), nullptr, key.data(), nullptr);
    EVP_DecryptInit_ex(state_->opens.get(), EVP_aes_128_gcm(), nullptr, key.data(), nullptr);
}
VoiceLink::~VoiceLink() = default;

Bytes VoiceLink::Say(ByteView said) {
    return state_->Seal(Voice, said);
}
Bytes VoiceLink::SayGoodbye() {
    return state_->Seal(Bye, {});
}

void VoiceLink::Take(ByteView datagram, int64_t now) {
    const std::optional<Bytes> content = state_->Open(datagram);
    if (!content) return;
    state_->heard = now;
    if (datagram[0] == Voice && content->size() > 4) {
        state_->events.heard(static_cast<int32_t>(Get(*content, 0)), ByteView(*content).subspan(4));
    } else if (datagram[0] == Here && content->size() % 4 == 0 && !content->empty()) {
        std::vector<int32_t> members;
        for (size_t at = 4; at < content->size(); at += 4)
            members.push_back(static_cast<int32_t>(Get(*content, at)));
        if (members != state_->members) state_->events.members(state_->members = members);
    } else if (datagram[0] == Bye) {
        state_->is_put_out = true;
    }
}

Bytes VoiceLink::Tick(int64_t now) {
    constexpr int64_t usual = 1000, until_answered = 200;
    if (state_->began < 0) state_->began = now;
    if (now < state_->next_here) return {};
    state_->next_here = now + (state_->heard < 0 ? until_answered : usual);
    Bytes time;
    Put(time, static_cast<uint32_t>(now));
    return state_->Seal(Here, time);
}

bool VoiceLink::IsLost(int64_t now) const {
    constexpr int64_t patience = 3000;
    return state_->is_put_out ||
           (state_->began >= 0 && now - std::max(state_->heard, state_->began) > patience);
}

}  // namespace tolvi
