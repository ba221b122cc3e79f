#include "app/services/game_up_image_manager.h"

#include <iterator>
#include <utility>

#include "app/services/lobby_reports.h"
#include "app/services/segmented_utils.h"
#include "app/stores/server.h"
#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"

namespace game {

namespace {

constexpr int64_t pause = 5'000;      // ms between them
constexpr int64_t patience = 30'000;  // ms until the next answer has to be there

}  // namespace

void GameUpImageManager::AddUpImage(const std::vector<engine::Bytes>& pictures,
                                    const C2S_QuestionFeedback& report) {
    GameUpImageData& added = upimage_list_.emplace_back(GameUpImageData{.report = report});
    for (const engine::Bytes& picture : pictures) {
        std::vector<C2S_SegmentFile> pieces = SegmentedUtils::FileToSegments(picture);
        added.report.upload_image.all_image_info.push_back(
            {.total_step = static_cast<int32_t>(pieces.size())});
        added.pieces.insert(added.pieces.end(), std::make_move_iterator(pieces.begin()),
                            std::make_move_iterator(pieces.end()));
    }
}

void GameUpImageManager::Clear() {
    upimage_list_.clear();
    is_sending_ = false;
    waits_until_ = 0;
}

void GameUpImageManager::MainThreadUpdate(bool is_connected) {
    if (upimage_list_.empty()) return;
    // Answers to a lost connection won't come any more.
    if (is_sending_ && (!is_connected || Server::Now() >= waits_until_)) TryLater();
    if (!is_sending_ && is_connected && Server::Now() >= waits_until_) RunUpImage();
}

void GameUpImageManager::RunUpImage() {
    GameUpImageData& first = upimage_list_.front();
    if (first.pieces.empty()) return Send_QUESTION_FEEDBACK();
    is_sending_ = true;
    waits_until_ = Server::Now() + patience;
    rec_num_ = first.pieces.size();
    // A new one, so that the server doesn't mix this try with the one before.
    const std::string key = tolvi::Utils::GuidTo16String();
    first.report.upload_image.image_message_id = key;
    for (size_t step = 0; step < first.pieces.size(); ++step) {
        C2S_SegmentFile& piece = first.pieces[step];
        piece.step = static_cast<int32_t>(step);
        piece.total_step = static_cast<int32_t>(first.pieces.size());
        piece.key = key;
        Server::Send(C2S_MESSAGE_TYPE::UPLOAD_FILE, piece);
    }
}

void GameUpImageManager::RecMsg_UpImage() {
    if (!is_sending_ || rec_num_ == 0) return;
    waits_until_ = Server::Now() + patience;
    if (--rec_num_ > 0) return;
    const GameUpImageData& first = upimage_list_.front();
    Server::Send(C2S_MESSAGE_TYPE::CONFIRM_IMAGE,
                 {.image_message_id = first.report.upload_image.image_message_id,
                  .total_step = static_cast<int32_t>(first.pieces.size())});
}

void GameUpImageManager::RecMsg_CONFIRM_IMAGE() {
    if (is_sending_ && rec_num_ == 0) Send_QUESTION_FEEDBACK();
}

void GameUpImageManager::Send_QUESTION_FEEDBACK() {
    LobbyReports::Instance().Send(C2S_MESSAGE_TYPE::QUESTION_FEEDBACK, upimage_list_.front().report,
                                  {S2C_MESSAGE_TYPE::QUESTION_FEEDBACK});
    upimage_list_.pop_front();
    is_sending_ = false;
    waits_until_ = 0;
}

void GameUpImageManager::TryLater() {
    if (std::exchange(is_sending_, false)) waits_until_ = Server::Now() + pause;
}

}  // namespace game

INSTANCE(game::GameUpImageManager)
