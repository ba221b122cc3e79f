#include "tools/far_end/peer_kcp.h"

#include <algorithm>

namespace far_end {

namespace {

constexpr size_t header = 24;
constexpr uint32_t window = 300;
constexpr int64_t patience = 50;  // ms

uint32_t LittleEndian(std::span<const uint8_t> bytes, size_t at) {
    return bytes[at] | uint32_t{bytes[at + 1]} << 8 | uint32_t{bytes[at + 2]} << 16 |
           uint32_t{bytes[at + 3]} << 24;
}

void PutLittleEndian(PeerKcp::Bytes& bytes, size_t at, uint32_t value) {
    for (size_t i = 0; i < 4; ++i) bytes[at + i] = static_cast<uint8_t>(value >> (8 * i));
}

}  // namespace

void PeerKcp::Send(std::span<const uint8_t> message, int64_t now) {
    const size_t parts = (message.size() + most_payload - 1) / most_payload;
    for (size_t i = 0; i < parts; ++i) {
        const auto bytes =
            message.subspan(i * most_payload, std::min(most_payload, message.size() - i * most_payload));
        const uint32_t number = next_out_++;
        const Part& part =
            unacknowledged_[number] = {static_cast<uint8_t>(parts - 1 - i), {bytes.begin(), bytes.end()}};
        Transmit(81, part.following, static_cast<uint32_t>(now), number, part.bytes);
    }
}

std::vector<PeerKcp::Bytes> PeerKcp::Take(std::span<const uint8_t> datagram) {
    std::vector<Bytes> messages;
    while (datagram.size() >= header) {
        conversation_ = LittleEndian(datagram, 0);
        const uint8_t command = datagram[4];
        const uint8_t following = datagram[5];
        const uint32_t time = LittleEndian(datagram, 8);
        const uint32_t number = LittleEndian(datagram, 12);
        const uint32_t everything_before = LittleEndian(datagram, 16);
        const uint32_t length = LittleEndian(datagram, 20);
        datagram = datagram.subspan(header);
        if (length > datagram.size()) break;
        const auto bytes = datagram.first(length);
        datagram = datagram.subspan(length);

        unacknowledged_.erase(unacknowledged_.begin(), unacknowledged_.lower_bound(everything_before));
        if (command == 82) unacknowledged_.erase(number);
        if (command != 81 || number >= next_in_ + window) continue;
        if (number >= next_in_) arrived_[number] = {following, {bytes.begin(), bytes.end()}};
        for (auto next = arrived_.find(next_in_); next != arrived_.end(); next = arrived_.find(next_in_)) {
            const Part& part = next->second;
            message_.insert(message_.end(), part.bytes.begin(), part.bytes.end());
            if (part.following == 0) messages.push_back(std::exchange(message_, {}));
            arrived_.erase(next);
            ++next_in_;
        }
        Transmit(82, 0, time, number, {});
    }
    return messages;
}

void PeerKcp::Tick(int64_t now) {
    if (now - sent_again_ < patience) return;
    sent_again_ = now;
    for (const auto& [number, part] : unacknowledged_) {
        Transmit(81, part.following, static_cast<uint32_t>(now), number, part.bytes);
    }
}

void PeerKcp::Transmit(uint8_t command, uint8_t following, uint32_t time, uint32_t number,
                       const Bytes& bytes) {
    Bytes datagram(header);
    PutLittleEndian(datagram, 0, conversation_);
    datagram[4] = command;
    datagram[5] = following;
    datagram[6] = window & 0xff;
    datagram[7] = window >> 8;
    PutLittleEndian(datagram, 8, time);
    PutLittleEndian(datagram, 12, number);
    PutLittleEndian(datagram, 16, next_in_);
    PutLittleEndian(datagram, 20, static_cast<uint32_t>(bytes.size()));
    datagram.insert(datagram.end(), bytes.begin(), bytes.end());
    transmit_(datagram);
}

}  // namespace far_end
