#pragma once

#include "base/trace.h"
#include "net/messages/envelopes.h"

namespace game {

// The lines of --trace messages:
//
//     -> MAIL_STATE_UPDATE 501, 9 bytes {"id":"17","state":1}
//     <- MAIL_STATE_UPDATE 501, heard by 2, 13 bytes {...}
class MessageTrace {
  public:
    static void Sent(int32_t type, const Payload& data) {
        if (tolvi::Trace::messages) WriteSent(type, data);
    }
    static void Received(const S2C_MessageVO& message, size_t handlers) {
        if (tolvi::Trace::messages) WriteReceived(message, handlers);
    }

  private:
    static void WriteSent(int32_t type, const Payload& data);
    static void WriteReceived(const S2C_MessageVO& message, size_t handlers);
};

}  // namespace game
