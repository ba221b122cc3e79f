#pragma once

#include <span>
#include <vector>

#include "engine/core/bytes.h"
#include "net/messages/envelopes.h"
#include "net/messages/message_ids.h"

namespace game {

// What a new player owns, as the messages in which a server tells of it: content/new_player.json and its
// parts. The local server begins each account with it, and screens are tried with it.
//
//     const NewPlayer player(SampleContent().Resource("new_player.bytes"));
//     const S2C_GveHeroesPackage heroes = player.Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC);
class NewPlayer {
  public:
    NewPlayer() = default;
    explicit NewPlayer(engine::ByteView packed);

    std::span<const S2C_MessageVO> Messages() const { return messages_; }

    // A record of default values when there is no such message.
    template <class Record>
    Record Of(Reply<Record> reply) const {
        const S2C_MessageVO* const message = Find(reply);
        return message ? message->GetData<Record>() : Record();
    }

  private:
    const S2C_MessageVO* Find(int32_t type) const;

    std::vector<S2C_MessageVO> messages_;
};

}  // namespace game
