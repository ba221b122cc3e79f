/*
 * Plays the messages packed for a new player into the handlers of all features, so that the stores
 * fill through the same code as with a server.
 */
#include "app/trials/new_player_data.h"

#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "net/messages/account.h"
#include "net/messages/new_player.h"

namespace game {

void BecomeNewPlayer(engine::ByteView packed) {
    const NewPlayer player(packed);
    S2C_UserInfo character = player.Of(S2C_MESSAGE_TYPE::UPDATE_USER_DATA);
    character.session_id = 10001;
    character.name = "晨星";
    character.is_init_finish = true;
    character.create_time = Server::Now();
    // Goes in ahead of the other messages, so their handlers find the character in its store. The
    // loop skips the packed one, which would put back the values replaced above.
    Store<UserCurrentDBVO>().SetData(character);
    for (const S2C_MessageVO& message : player.Messages()) {
        if (message.type == S2C_MESSAGE_TYPE::UPDATE_USER_DATA) continue;
        for (const Feature* feature : Features()) {
            for (const MessageHandler& row : feature->handlers) {
                if (row.type == message.type) Handle(row, message);
            }
        }
    }
}

}  // namespace game
