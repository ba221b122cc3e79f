#include "net/voice_link.h"

#include <algorithm>
#include <mutex>
#include <openssl/evp.h>
#include <optional>
#include <span>
#include <utility>

#include "engine/core/error.h"

namespace tolvi {

using engine::Bytes, engine::ByteView;

namespace {

// A datagram is its kind, the ticket and a number, which are open, then the sealed content, and the seal.
// Numbers are big-endian.
enum class VoiceKind : uint8_t {
    Here = 1,   // to the relay: nothing; from it: all players who are there
    Voice = 2,  // what somebody says; from the relay with the speaker before it
    Bye = 3,    // he leaves, or has been put out
    Proof = 4,  // a number that the relay sends to a new address, and wants back from there
};
constexpr size_t voice_head = 9, voice_seal = 16;  // bytes

void PutNumber(Bytes& bytes, uint32_t number) {
    for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(number >> shift));
}
uint32_t NumberAt(ByteView bytes, size_t at) {
    uint32_t number = 0;
    for (const uint8_t byte : bytes.subspan(at, 4)) number = number << 8 | byte;
    return number;
}

// Seals the datagrams of one direction, or opens them: AES-128-GCM.
class VoiceCipher {
  public:
    enum class Way : uint8_t { ToRelay = 1, FromRelay = 2 };

    VoiceCipher(Way way, ByteView key) : way_(way) {
        if (key.size() != 16) engine::Throw(engine::ErrorKind::Format, "the key of a voice has 16 bytes");
        if (EVP_CipherInit_ex(cipher_.get(), EVP_aes_128_gcm(), nullptr, key.data(), nullptr, Seals()) != 1)
            engine::Throw(engine::ErrorKind::NotSupported, "there is no cipher for voices");
    }

    // Changes the content in its place. Answers whether the seal is right, or has been made.
    bool Pass(std::span<uint8_t> datagram) {
        const std::span<uint8_t> head = datagram.first(voice_head), seal = datagram.last(voice_seal);
        const std::span<uint8_t> content =
            datagram.subspan(voice_head, datagram.size() - voice_head - voice_seal);
        uint8_t nonce[12] = {static_cast<uint8_t>(way_)};  // no two datagrams of a key have the same one
        std::copy(head.end() - 4, head.end(), std::end(nonce) - 4);
        EVP_CIPHER_CTX* const cipher = cipher_.get();
        int length = 0;
        return EVP_CipherInit_ex(cipher, nullptr, nullptr, nullptr, nonce, Seals()) == 1 &&
               (Seals() || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, voice_seal, seal.data()) == 1) &&
               EVP_CipherUpdate(cipher, nullptr, &length, head.data(), voice_head) == 1 &&
               EVP_CipherUpdate(cipher, content.data(), &length, content.data(),
                                static_cast<int>(content.size())) == 1 &&
               EVP_CipherFinal_ex(cipher, content.data() + content.size(), &length) == 1 &&
               (!Seals() || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, voice_seal, seal.data()) == 1);
    }

  private:
    int Seals() const { return way_ == Way::ToRelay; }

    const Way way_;
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher_{EVP_CIPHER_CTX_new(),
                                                                            &EVP_CIPHER_CTX_free};
};

// Knows which datagrams have come, so that a copy does nothing.
class SeenNumbers {
  public:
    bool IsNew(uint32_t number) const {
        if (number > latest_) return true;
        const uint32_t back = latest_ - number;
        return back < 64 && (seen_ >> back & 1) == 0;
    }
    void Add(uint32_t number) {
        if (number > latest_) {
            const uint32_t on = number - latest_;
            seen_ = on < 64 ? seen_ << on : 0;
            latest_ = number;
        }
        seen_ |= uint64_t{1} << (latest_ - number);
    }

  private:
    uint32_t latest_ = 0;
    uint64_t seen_ = 1;  // the latest one, and which of the 63 before it; numbers begin at 1
};

}  // namespace

struct VoiceLink::State {
    State(uint32_t ticket, ByteView key, Events events)
        : ticket(ticket),
          events(std::move(events)),
          seals(VoiceCipher::Way::ToRelay, key),
          opens(VoiceCipher::Way::FromRelay, key) {}

    const uint32_t ticket;
    const Events events;

    std::mutex sealing;
    VoiceCipher seals;
    uint32_t sent = 0;  // the number of the latest datagram

    VoiceCipher opens;
    SeenNumbers seen;
    std::vector<int32_t> members;
    std::optional<uint32_t> proof;  // to be sent back
    bool is_put_out = false;
    std::optional<int64_t> asked;  // when he has first asked who is there
    int64_t heard = 0;             // when the relay has last said something
    int64_t next_here = 0;

    Bytes Seal(VoiceKind kind, ByteView content) {
        Bytes datagram;
        datagram.reserve(voice_head + content.size() + voice_seal);
        datagram.push_back(static_cast<uint8_t>(kind));
        PutNumber(datagram, ticket);
        const std::lock_guard lock(sealing);
        if (sent == UINT32_MAX) return {};  // after years; the silence brings him another key
        PutNumber(datagram, ++sent);
        datagram.insert(datagram.end(), content.begin(), content.end());
        datagram.resize(datagram.size() + voice_seal);
        if (!seals.Pass(datagram)) engine::Throw(engine::ErrorKind::InvalidOperation, "a voice isn't sealed");
        return datagram;
    }

    // The content; none: it isn't from the relay, or has come before.
    std::optional<Bytes> Open(ByteView sealed) {
        if (sealed.size() < voice_head + voice_seal || NumberAt(sealed, 1) != ticket) return std::nullopt;
        const uint32_t number = NumberAt(sealed, 5);
        Bytes datagram(sealed.begin(), sealed.end());
        if (!seen.IsNew(number) || !opens.Pass(datagram)) return std::nullopt;
        seen.Add(number);
        return Bytes(datagram.begin() + voice_head, datagram.end() - voice_seal);
    }

    void TakeMembers(ByteView content) {
        std::vector<int32_t> there;
        for (size_t at = 0; at + 4 <= content.size(); at += 4)
            there.push_back(static_cast<int32_t>(NumberAt(content, at)));
        if (there != members) events.members(members = std::move(there));
    }
};

VoiceLink::VoiceLink(uint32_t ticket, ByteView key, Events events)
    : state_(std::make_unique<State>(ticket, key, std::move(events))) {}
VoiceLink::~VoiceLink() = default;

Bytes VoiceLink::Say(ByteView said) {
    return state_->Seal(VoiceKind::Voice, said);
}
Bytes VoiceLink::SayGoodbye() {
    return state_->Seal(VoiceKind::Bye, {});
}

void VoiceLink::Take(ByteView datagram, int64_t now) {
    constexpr int64_t usual_pause = 1000;
    const std::optional<Bytes> content = state_->Open(datagram);
    if (!content) return;
    state_->heard = now;
    switch (static_cast<VoiceKind>(datagram[0])) {
        case VoiceKind::Here:
            state_->next_here = now + usual_pause;
            return state_->TakeMembers(*content);
        case VoiceKind::Voice:
            if (content->size() < 4) return;
            return state_->events.heard(static_cast<int32_t>(NumberAt(*content, 0)),
                                        ByteView(*content).subspan(4));
        case VoiceKind::Bye:
            state_->is_put_out = true;
            return;
        case VoiceKind::Proof:
            if (content->size() == 4) state_->proof = NumberAt(*content, 0);
            return;
    }
}

Bytes VoiceLink::Tick(int64_t now) {
    constexpr int64_t until_answered = 200;
    if (!state_->asked) state_->asked = now;
    if (const auto proof = std::exchange(state_->proof, std::nullopt)) {
        Bytes back;
        PutNumber(back, *proof);
        return state_->Seal(VoiceKind::Proof, back);
    }
    if (now < state_->next_here) return {};
    state_->next_here = now + until_answered;
    return state_->Seal(VoiceKind::Here, {});
}

bool VoiceLink::IsLost(int64_t now) const {
    constexpr int64_t patience = 3000;
    return state_->is_put_out || (state_->asked && now - std::max(state_->heard, *state_->asked) > patience);
}

}  // namespace tolvi
