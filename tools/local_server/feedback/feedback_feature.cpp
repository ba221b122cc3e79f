#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

// Players' messages are only acknowledged: nobody reads them here.
template <auto reply>
Messages Thank(const Asked&) {
    return {Say(reply)};
}

constexpr ServerAnswer answers[] = {
    On<C2S_MESSAGE_TYPE::UPLOAD_FILE, Thank<S2C_MESSAGE_TYPE::UPLOAD_FILE>>(),
    On<C2S_MESSAGE_TYPE::CONFIRM_IMAGE, Thank<S2C_MESSAGE_TYPE::CONFIRM_IMAGE>>(),
    On<C2S_MESSAGE_TYPE::QUESTION_FEEDBACK, Thank<S2C_MESSAGE_TYPE::QUESTION_FEEDBACK>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature feedback{.answers = answers};
}

}  // namespace game
