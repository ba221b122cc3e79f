#include "app/feature.h"
#include "app/scenes/scene_dialogs.h"
#include "app/services/game_up_image_manager.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

void HasPiece() {
    GameUpImageManager::Instance().RecMsg_UpImage();
}
void HasAllPieces() {
    GameUpImageManager::Instance().RecMsg_CONFIRM_IMAGE();
}
void HasReport() {
    SceneDialogs::ShowTip("FEEDBACK_SENT");
}
void RefusesPictures() {
    GameUpImageManager::Instance().Refused();
}

void SendPieces() {
    GameUpImageManager::Instance().MainThreadUpdate(UDPNetManager::Instance().IsConnected());
}

constexpr MessageHandler upload_handlers[] = {
    On<answer::UPLOAD_FILE, HasPiece>(),
    On<answer::CONFIRM_IMAGE, HasAllPieces>(),
    On<answer::QUESTION_FEEDBACK, HasReport>(),
    On<answer::UPLOAD_FILE_ERROR, RefusesPictures>(),
    On<answer::CONFIRM_IMAGE_ERROR, RefusesPictures>(),
};
constexpr void (*upload_steps[])() = {SendPieces};

constexpr StoreRow upload_stores[] = {{.other_player = [] { GameUpImageManager::Instance().Clear(); }}};

}  // namespace

namespace features {
extern const Feature uploads{.handlers = upload_handlers, .stores = upload_stores, .steps = upload_steps};
}

}  // namespace game
