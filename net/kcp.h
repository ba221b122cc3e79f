#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <optional>
#include <vector>

#include "engine/core/bytes.h"

namespace tolvi {

struct KcpSettings {
    uint32_t conv = 0;       // conversation id, the same at both ends
    int32_t mtu = 1200;      // most bytes of a datagram, 50 or more
    int32_t interval = 100;  // ms between two passes while something waits for its acknowledgement
    int32_t rxMinrto = 100;  // ms, the shortest time after which a segment counts as lost
    bool nodelay = false;    // repeated losses of a segment lengthen that time by half of it, not by all
    int32_t fastresend = 0;  // later acknowledgements after which a segment counts as lost; 0: never
    bool nocwnd = false;     // without a congestion window
    int32_t sndWnd = 32;     // segments in flight
    int32_t rcvWnd = 32;     // segments kept until they are taken out
};

// KCP: makes a channel of whole messages in order out of datagrams that get lost, doubled and mixed up.
// It neither sends nor waits by itself. Datagrams leave through `Output`; every call that depends on time
// is told the time, in milliseconds of any clock that never steps back. For one thread at a time.
class Kcp {
  public:
    using Output = std::function<void(engine::ByteView datagram)>;

    enum class Sending { Queued = 0, Empty = -1, TooLong = -2 };
    enum class Input { Taken = 0, TooShort = -1, CutOff = -2, UnknownCommand = -3, ForeignConversation = -4 };

    Kcp(const KcpSettings& settings, Output output);

    // Queues a message; it leaves with the next update.
    Sending send(engine::ByteView message);

    // Takes in a datagram. Segments before a faulty one keep their effect.
    Input input(engine::ByteView datagram, int64_t current);
    // The next whole message, if it is there.
    std::optional<engine::Bytes> mergeRecv();

    // Sends everything that is due. Answers after how many ms it must run again if nothing happens until
    // then.
    int32_t update(int64_t current);

  private:
    struct Segment {
        uint32_t sn = 0;
        uint8_t frg = 0;        // how many segments of the same message follow
        uint32_t ts = 0;        // of the latest transmission
        uint32_t resendts = 0;  // when it counts as lost
        int32_t rto = 0;        // ms until then; 0 before the first transmission
        int32_t fastack = 0;    // acknowledgements of later segments since the latest transmission
        engine::Bytes data;
    };
    struct Acknowledgement {
        uint32_t sn;
        uint32_t ts;
    };

    void parseUna(uint32_t una);
    void parseAck(uint32_t sn, uint32_t ts);
    void parseData(Segment segment);
    void moveRcvData();
    void updateAck(int32_t rtt);
    void widenCongestionWindow();
    void narrowCongestionWindow(int32_t window, bool resent_early, bool timed_out);

    void flushAcknowledgements();
    // They repeat what was acknowledged last.
    void flushProbes(const Acknowledgement& last);
    int32_t sendWindow() const;
    void put(uint8_t cmd, uint8_t frg, uint32_t ts, uint32_t sn, engine::ByteView data = {});
    void flushDatagram();

    const KcpSettings settings_;
    const int32_t mss_;  // payload bytes of a full segment
    const Output output_;
    engine::Bytes datagram_;  // being put together
    uint32_t now_ = 0;

    std::list<Segment> sndQueue_;  // not yet in flight
    std::list<Segment> sndBuf_;    // in flight, by sn
    std::list<Segment> rcvBuf_;    // ahead of rcvNxt_, by sn
    std::list<Segment> rcvQueue_;  // in order
    std::vector<Acknowledgement> acklist_;

    // Sequence numbers wrap, as on the wire.
    uint32_t sndUna_ = 0;  // the oldest in flight
    uint32_t sndNxt_ = 0;
    uint32_t rcvNxt_ = 0;

    int32_t rxSrtt_ = 0;  // smoothed round trip, ms; 0 before the first sample
    int32_t rxRttval_ = 0;
    int32_t rxRto_ = 200;

    int32_t rmtWnd_ = 32;  // free segments at the peer
    int32_t cwnd_ = 0;
    int32_t ssthresh_ = 2;
    int32_t incr_ = 0;  // congestion window in bytes

    bool ask_window_ = false;
    bool tell_window_ = false;
    uint32_t tsProbe_ = 0;
    int32_t probeWait_ = 0;
};

}  // namespace tolvi
