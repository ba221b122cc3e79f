#include "app/feature.h"
#include "app/services/game_up_image_manager.h"
#include "net/messages/profile.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace {

using namespace S2C_MESSAGE_TYPE;

void HasPiece() {
    GameUpImageManager::Instance().RecMsg_UpImage();
}
void HasAllPieces() {
    GameUpImageManager::Instance().RecMsg_CONFIRM_IMAGE();
}
void HasReport() {
    UIUtils::ShowTip("FEEDBACK_SENT");
}
void RefusesPictures() {
    GameUpImageManager::Instance().Refused();
}

void SendPieces() {
    GameUpImageManager::Instance().MainThreadUpdate(UDPNetManager::Instance().IsConnected());
}

constexpr MessageHandler handlers[] = {
    On<UPLOAD_FILE, HasPiece>(),
    On<CONFIRM_IMAGE, HasAllPieces>(),
    On<QUESTION_FEEDBACK, HasReport>(),
    On<UPLOAD_FILE_ERROR, RefusesPictures>(),
    On<CONFIRM_IMAGE_ERROR, RefusesPictures>(),
};
constexpr void (*steps[])() = {SendPieces};

constexpr StoreRow stores[] = {{.other_player = [] { GameUpImageManager::Instance().Clear(); }}};

}  // namespace

namespace features {
extern const Feature uploads{.handlers = handlers, .stores = stores, .steps = steps};
}

}  // namespace game
