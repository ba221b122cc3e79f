#include "net/kcp.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <utility>

#include "engine/core/error.h"

namespace tolvi {

namespace {

// Conversation 4, command 1, fragment 1, window 2, time stamp 4, sequence number 4, una 4, length 4; the
// least significant byte comes first.
constexpr int32_t IKCP_OVERHEAD = 24;

enum Command : uint8_t { Data = 81, Acknowledge = 82, AskWindow = 83, TellWindow = 84 };

constexpr int32_t most_fragments = 255;
constexpr int32_t longest_rto = 60'000;     // ms
constexpr int32_t first_probe = 7'000;      // ms
constexpr int32_t longest_probe = 120'000;  // ms

// Positive when `later` comes after `earlier`, for times and sequence numbers that wrap.
int32_t itimediff(uint32_t later, uint32_t earlier) {
    return static_cast<int32_t>(later - earlier);
}

template <class Number>
void Append(engine::Bytes& bytes, Number value) {
    for (size_t i = 0; i < sizeof value; ++i) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
}

template <class Number>
Number Take(engine::ByteView& bytes) {
    Number value = 0;
    for (size_t i = 0; i < sizeof value; ++i) value |= static_cast<Number>(bytes[i]) << (8 * i);
    bytes = bytes.subspan(sizeof value);
    return value;
}

}  // namespace

Kcp::Kcp(const KcpSettings& settings, Output output)
    : settings_(settings), mss_(settings.mtu - IKCP_OVERHEAD), output_(std::move(output)) {
    if (settings.mtu < 50) engine::Throw(engine::ErrorKind::Argument, "a datagram needs 50 bytes or more");
    datagram_.reserve(static_cast<size_t>(settings.mtu));
}

Kcp::Sending Kcp::send(engine::ByteView message) {
    if (message.empty()) return Sending::Empty;
    const size_t mss = static_cast<size_t>(mss_);
    size_t fragments = (message.size() + mss - 1) / mss;
    if (fragments > most_fragments) return Sending::TooLong;
    while (fragments-- > 0) {
        const engine::ByteView part = message.first(std::min(message.size(), mss));
        message = message.subspan(part.size());
        Segment& segment = sndQueue_.emplace_back();
        segment.frg = static_cast<uint8_t>(fragments);
        segment.data.assign(part.begin(), part.end());
    }
    return Sending::Queued;
}

Kcp::Input Kcp::input(engine::ByteView datagram, int64_t current) {
    if (datagram.size() < IKCP_OVERHEAD) return Input::TooShort;
    const uint32_t old_una = sndUna_;
    std::optional<uint32_t> acknowledged_ts;
    while (datagram.size() >= IKCP_OVERHEAD) {
        if (Take<uint32_t>(datagram) != settings_.conv) return Input::ForeignConversation;
        const uint8_t cmd = Take<uint8_t>(datagram);
        const uint8_t frg = Take<uint8_t>(datagram);
        const uint16_t wnd = Take<uint16_t>(datagram);
        const uint32_t ts = Take<uint32_t>(datagram);
        const uint32_t sn = Take<uint32_t>(datagram);
        const uint32_t una = Take<uint32_t>(datagram);
        const uint32_t len = Take<uint32_t>(datagram);
        if (len > datagram.size()) return Input::CutOff;
        if (cmd < Data || cmd > TellWindow) return Input::UnknownCommand;
        const engine::ByteView data = datagram.first(len);
        datagram = datagram.subspan(len);

        rmtWnd_ = wnd;
        parseUna(una);
        if (cmd == Acknowledge) {
            parseAck(sn, ts);
            acknowledged_ts = ts;
        } else if (cmd == Data && itimediff(sn, rcvNxt_ + static_cast<uint32_t>(settings_.rcvWnd)) < 0) {
            // What came before is acknowledged again: the first acknowledgement may be lost.
            acklist_.push_back({sn, ts});
            if (itimediff(sn, rcvNxt_) >= 0) {
                parseData({.sn = sn, .frg = frg, .ts = ts, .data = {data.begin(), data.end()}});
            }
        } else if (cmd == AskWindow) {
            tell_window_ = true;
        }
    }
    if (acknowledged_ts) {
        const int32_t rtt = itimediff(static_cast<uint32_t>(current), *acknowledged_ts);
        if (rtt >= 0) updateAck(rtt);
    }
    if (itimediff(sndUna_, old_una) > 0) widenCongestionWindow();
    return Input::Taken;
}

// The peer has everything before `una`.
void Kcp::parseUna(uint32_t una) {
    if (itimediff(una, sndNxt_) > 0) return;  // nothing beyond what was sent can have arrived
    while (!sndBuf_.empty() && itimediff(una, sndBuf_.front().sn) > 0) sndBuf_.pop_front();
    sndUna_ = sndBuf_.empty() ? sndNxt_ : sndBuf_.front().sn;
}

void Kcp::parseAck(uint32_t sn, uint32_t ts) {
    if (itimediff(sn, sndUna_) < 0 || itimediff(sn, sndNxt_) >= 0) return;
    auto segment = sndBuf_.begin();
    for (; segment != sndBuf_.end() && itimediff(sn, segment->sn) > 0; ++segment) {
        if (itimediff(ts, segment->ts) >= 0) ++segment->fastack;
    }
    if (segment != sndBuf_.end() && segment->sn == sn) sndBuf_.erase(segment);
}

// Sorts a segment in, unless it is there already.
void Kcp::parseData(Segment segment) {
    auto place = rcvBuf_.end();
    while (place != rcvBuf_.begin()) {
        const int32_t ahead = itimediff(segment.sn, std::prev(place)->sn);
        if (ahead == 0) return;
        if (ahead > 0) break;
        --place;
    }
    rcvBuf_.insert(place, std::move(segment));
    moveRcvData();
}

void Kcp::moveRcvData() {
    while (!rcvBuf_.empty() && rcvBuf_.front().sn == rcvNxt_ &&
           rcvQueue_.size() < static_cast<size_t>(settings_.rcvWnd)) {
        rcvQueue_.splice(rcvQueue_.end(), rcvBuf_, rcvBuf_.begin());
        ++rcvNxt_;
    }
}

std::optional<engine::Bytes> Kcp::mergeRecv() {
    if (rcvQueue_.empty() || rcvQueue_.size() <= rcvQueue_.front().frg) return std::nullopt;
    const bool was_full = rcvQueue_.size() >= static_cast<size_t>(settings_.rcvWnd);
    engine::Bytes message = std::move(rcvQueue_.front().data);
    bool whole = rcvQueue_.front().frg == 0;
    rcvQueue_.pop_front();
    while (!whole && !rcvQueue_.empty()) {
        const Segment& next = rcvQueue_.front();
        message.insert(message.end(), next.data.begin(), next.data.end());
        whole = next.frg == 0;
        rcvQueue_.pop_front();
    }
    moveRcvData();
    // The peer stopped at a full window and has to learn that there is room again.
    if (was_full && rcvQueue_.size() < static_cast<size_t>(settings_.rcvWnd)) tell_window_ = true;
    return message;
}

void Kcp::updateAck(int32_t rtt) {
    if (rxSrtt_ == 0) {
        rxSrtt_ = rtt;
        rxRttval_ = rtt >> 2;
    } else {
        const int32_t delta = rtt - rxSrtt_;
        rxSrtt_ += delta >> 3;
        // A sample far below the rest says little about how much they vary.
        const int32_t weight = rxSrtt_ - rxRttval_ > rtt ? 5 : 2;
        rxRttval_ += (std::abs(delta) - rxRttval_) >> weight;
    }
    const int32_t rto = rxSrtt_ + std::max(settings_.interval, rxRttval_ * 4);
    rxRto_ = std::min(std::max(settings_.rxMinrto, rto), longest_rto);
}

void Kcp::widenCongestionWindow() {
    if (settings_.nocwnd || cwnd_ >= rmtWnd_) return;
    if (cwnd_ < ssthresh_) {
        ++cwnd_;
        incr_ += mss_;
    } else {
        const int32_t base = std::max(incr_, mss_);
        incr_ = base + mss_ * mss_ / base + mss_ / 16;
        if ((cwnd_ + 1) * mss_ <= incr_) ++cwnd_;
    }
    if (cwnd_ > rmtWnd_) {
        cwnd_ = rmtWnd_;
        incr_ = rmtWnd_ * mss_;
    }
}

void Kcp::narrowCongestionWindow(int32_t window, bool resent_early, bool timed_out) {
    if (settings_.nocwnd) return;
    if (resent_early) {
        ssthresh_ = std::max(itimediff(sndNxt_, sndUna_) / 2, 2);
        cwnd_ = settings_.fastresend > 0 ? ssthresh_ + settings_.fastresend : 1;
        incr_ = cwnd_ * mss_;
    }
    if (timed_out) ssthresh_ = std::max(window / 2, 2);
    if (timed_out || cwnd_ == 0) {
        cwnd_ = 1;
        incr_ = mss_;
    }
}

int32_t Kcp::update(int64_t current) {
    now_ = static_cast<uint32_t>(current);
    const Acknowledgement last = acklist_.empty() ? Acknowledgement{} : acklist_.back();
    flushAcknowledgements();
    flushProbes(last);

    const int32_t window = sendWindow();
    bool anything_new = false;
    while (!sndQueue_.empty() && itimediff(sndNxt_, sndUna_ + static_cast<uint32_t>(window)) < 0) {
        sndQueue_.front().sn = sndNxt_++;
        sndBuf_.splice(sndBuf_.end(), sndQueue_, sndQueue_.begin());
        anything_new = true;
    }

    // While nothing new leaves, one later acknowledgement is sign enough of a loss.
    const int32_t resent = !anything_new ? 1 : settings_.fastresend > 0 ? settings_.fastresend : INT_MAX;
    bool resent_early = false;
    bool timed_out = false;
    int32_t wait = sndBuf_.empty() && sndQueue_.empty() ? INT_MAX : settings_.interval;
    for (Segment& segment : sndBuf_) {
        const bool first = segment.rto == 0;
        const bool passed_over = segment.fastack >= resent;
        if (first || passed_over) {
            segment.rto = rxRto_;
            resent_early |= !first;
        } else if (itimediff(now_, segment.resendts) >= 0) {
            segment.rto += settings_.nodelay ? rxRto_ / 2 : rxRto_;
            timed_out = true;
        } else {
            wait = std::min(wait, itimediff(segment.resendts, now_));
            continue;
        }
        segment.fastack = 0;
        segment.ts = now_;
        segment.resendts = now_ + static_cast<uint32_t>(segment.rto);
        put(Data, segment.frg, segment.ts, segment.sn, segment.data);
    }
    flushDatagram();
    narrowCongestionWindow(window, resent_early, timed_out);
    if (rmtWnd_ == 0) wait = std::min(wait, itimediff(tsProbe_, now_));
    return wait;
}

void Kcp::flushAcknowledgements() {
    for (const Acknowledgement& ack : acklist_) {
        // Every segment carries rcvNxt_, which says it all for the earlier ones; the last one gives the peer
        // its round trip.
        if (itimediff(ack.sn, rcvNxt_) >= 0 || &ack == &acklist_.back()) put(Acknowledge, 0, ack.ts, ack.sn);
    }
    acklist_.clear();
}

void Kcp::flushProbes(const Acknowledgement& last) {
    if (rmtWnd_ != 0) {
        probeWait_ = 0;
    } else if (probeWait_ == 0) {
        probeWait_ = first_probe;
        tsProbe_ = now_ + first_probe;
    } else if (itimediff(now_, tsProbe_) >= 0) {
        probeWait_ = std::min(probeWait_ + probeWait_ / 2, longest_probe);
        tsProbe_ = now_ + static_cast<uint32_t>(probeWait_);
        ask_window_ = true;
    }
    if (std::exchange(ask_window_, false)) put(AskWindow, 0, last.ts, last.sn);
    if (std::exchange(tell_window_, false)) put(TellWindow, 0, last.ts, last.sn);
}

int32_t Kcp::sendWindow() const {
    const int32_t window = std::min(settings_.sndWnd, rmtWnd_);
    return settings_.nocwnd ? window : std::min(cwnd_, window);
}

// Adds a segment to the datagram, which leaves first when there is no room for it.
void Kcp::put(uint8_t cmd, uint8_t frg, uint32_t ts, uint32_t sn, engine::ByteView data) {
    if (datagram_.size() + IKCP_OVERHEAD + data.size() > static_cast<size_t>(settings_.mtu)) flushDatagram();
    const size_t free = static_cast<size_t>(settings_.rcvWnd) - rcvQueue_.size();
    Append(datagram_, settings_.conv);
    Append(datagram_, cmd);
    Append(datagram_, frg);
    Append(datagram_, static_cast<uint16_t>(free));
    Append(datagram_, ts);
    Append(datagram_, sn);
    Append(datagram_, rcvNxt_);
    Append(datagram_, static_cast<uint32_t>(data.size()));
    datagram_.insert(datagram_.end(), data.begin(), data.end());
}

void Kcp::flushDatagram() {
    if (datagram_.empty()) return;
    output_(datagram_);
    datagram_.clear();
}

}  // namespace tolvi
