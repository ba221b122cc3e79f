#pragma once

#include "base/trace.h"
#include "net/messages/envelopes.h"
#include "net/messages/message_catalogue.h"

namespace game {

// The lines of --trace messages: "-> MAIL_STATE_UPDATE 501 {...}" is sent, "<-" was received.
class MessageTrace {
  public:
    static void Sent(int32_t type, const Payload& data) {
        if (tolvi::Trace::messages) Write("-> ", MessageCatalogue::requests, type, data);
    }
    static void Received(const S2C_MessageVO& message) {
        if (tolvi::Trace::messages) Write("<- ", MessageCatalogue::replies, message.type, message.data);
    }

  private:
    static void Write(std::string_view way, const MessageCatalogue& catalogue, int32_t type,
                      const Payload& data);
};

}  // namespace game
