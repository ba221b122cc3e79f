#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "engine/core/bytes.h"
#include "net/messages/account_records.h"
#include "net/messages/shared_records.h"

namespace game {

// Sends what players write to us, with pictures: these in pieces, then the text that refers to them. One
// report after the other, whenever there is a connection. What the server refuses, or leaves without an
// answer, is tried again. Main thread only.
class GameUpImageManager : public tolvi::Singleton<GameUpImageManager> {
  public:
    // The report's `upload_image` is filled in here.
    void AddUpImage(const std::vector<engine::Bytes>& pictures, const C2S_QuestionFeedback& report);
    // In each fixed step.
    void MainThreadUpdate(bool is_connected);

    // The server has one more piece, all pieces, or doesn't want them.
    void RecMsg_UpImage();
    void RecMsg_CONFIRM_IMAGE();
    void Refused() { TryLater(); }

    // With another player, in whose name the reports would be sent.
    void Clear();
    bool Empty() const { return upimage_list_.empty(); }

  private:
    struct GameUpImageData {
        C2S_QuestionFeedback report;
        std::vector<C2S_SegmentFile> pieces;  // of all pictures
    };

    void RunUpImage();
    void Send_QUESTION_FEEDBACK();
    void TryLater();

    std::deque<GameUpImageData> upimage_list_;
    bool is_sending_ = false;  // the first one
    int64_t waits_until_ = 0;  // server time in ms: for an answer, or before the next try
    size_t rec_num_ = 0;       // pieces that are still to be answered
};

}  // namespace game
