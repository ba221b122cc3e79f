#include "app/services/game_up_image_manager.h"

#include "net/messages/profile_records.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class FeedbackTest : public StoreTest {
  protected:
    template <class Record>
    std::vector<Record> SentOf(int32_t type) const {
        std::vector<Record> records;
        for (const Sent& message : sent) {
            if (message.type == type) records.push_back(message.data.template Get<Record>());
        }
        return records;
    }
    std::vector<C2S_SegmentFile> Pieces() const { return SentOf<C2S_SegmentFile>(75); }
    std::vector<C2S_QuestionFeedback> Reports() const { return SentOf<C2S_QuestionFeedback>(77); }
    // A moment with a connection.
    void Step(int64_t ms = 20) {
        now += ms;
        uploads.MainThreadUpdate(true);
    }
    void TakeAll() {
        for (size_t i = Pieces().size(); i > 0; --i) uploads.RecMsg_UpImage();
        uploads.RecMsg_CONFIRM_IMAGE();
    }

    GameUpImageManager uploads;
    const std::vector<engine::Bytes> pictures = {engine::Bytes(20'481), engine::Bytes(10'240)};
};

TEST_F(FeedbackTest, PicturesGoFirstAndThenTheReportThatNamesThem) {
    uploads.AddUpImage(pictures, {.describe = "the first"});
    uploads.AddUpImage({}, {.describe = "the second"});
    uploads.MainThreadUpdate(false);
    EXPECT_TRUE(sent.empty()) << "nobody is there";

    Step();
    const std::vector<C2S_SegmentFile> pieces = Pieces();
    ASSERT_EQ(pieces.size(), 4u);
    EXPECT_EQ(pieces[3].step, 3);
    EXPECT_EQ(pieces[3].total_step, 4);
    EXPECT_EQ(pieces[2].file.size(), 1u);
    TakeAll();
    uploads.RecMsg_CONFIRM_IMAGE();  // once more
    ASSERT_EQ(Reports().size(), 1u);
    const C2S_ImageFileInfo info = Reports()[0].upload_image;
    EXPECT_EQ(info.image_message_id, pieces[0].key);
    ASSERT_EQ(info.all_image_info.size(), 2u);
    EXPECT_EQ(info.all_image_info[0].total_step, 3);

    Step();
    ASSERT_EQ(Reports().size(), 2u);
    EXPECT_EQ(Reports()[1].describe, "the second");
    EXPECT_EQ(Reports()[1].upload_image, C2S_ImageFileInfo());
    EXPECT_TRUE(uploads.Empty());
}

TEST_F(FeedbackTest, WhatFailsIsTriedAgainUntilItIsTaken) {
    const struct {
        const char* name;
        void (*fail)(GameUpImageManager& uploads);
    } troubles[] = {
        {"refused", [](GameUpImageManager& uploads) { uploads.Refused(); }},
        {"connection lost", [](GameUpImageManager& uploads) { uploads.MainThreadUpdate(false); }},
        {"no answer", [](GameUpImageManager&) { now += 60'000; }},
    };
    for (const auto& trouble : troubles) {
        SCOPED_TRACE(trouble.name);
        sent.clear();
        uploads.AddUpImage({pictures[1]}, {.describe = "the first"});
        uploads.AddUpImage({}, {.describe = "the next"});
        for (size_t tries = 1; tries <= 4; ++tries) {
            Step(10'000);
            if (Pieces().size() < tries) Step(10'000);
            ASSERT_EQ(Pieces().size(), tries);
            if (tries == 4) break;
            trouble.fail(uploads);
            Step();
            EXPECT_EQ(Pieces().size(), tries) << "after a pause";
        }
        EXPECT_NE(Pieces()[0].key, Pieces()[1].key);
        TakeAll();
        Step();
        ASSERT_EQ(Reports().size(), 2u);
        EXPECT_EQ(Reports()[0].describe, "the first");
        EXPECT_EQ(Reports()[1].describe, "the next");
    }
}

}  // namespace
}  // namespace game
