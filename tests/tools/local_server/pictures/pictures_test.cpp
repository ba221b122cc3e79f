/*
 * Takes pictures through their whole life on the local server: sent in pieces, seen by their owner
 * alone, reviewed, shown to others, used as cover or face, liked, reported and deleted. Most tests
 * talk to the server as the guests anna and ben and compare what each of them is told, since the
 * same wall differs by reader. An upload has to be followed by a review before others see it. The
 * last two tests leave that fixture: one fetches pictures over HTTP from a server of its own, the
 * other starts the store of uploads twice on one folder.
 */
#include <chrono>
#include <future>
#include <gmock/gmock.h>
#include <map>

#include "engine/io/http.h"
#include "engine/render/image.h"
#include "net/messages/account.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "tests/support/temporary_folder.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/pictures/refusals.h"
#include "tools/local_server/pictures/reports.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A real JPEG of a single colour, so that it decodes and only its width and height matter to the
// checks.
engine::Bytes Photo(int width, int height) {
    return engine::EncodeJpeg(engine::Image(width, height, {200, 90, 30}));
}

// Adds to the guests and the service a stand for the content host: whatever the uploads hand out
// for serving ends up in a map that tests can look into.
struct PicturesTest : Together {
    PicturesTest() {
        // The reader is called at once, so the map holds what a path gave when it was handed over,
        // not what it would give later.
        service.uploads.Serve(
            "", "", [this](const std::string& path, const Uploads::Read& read) { served[path] = read(); });
    }
    // Cuts the file into pieces of at most 10,240 bytes, numbered from 0 and held together by the
    // key. The division rounds up: 25,000 bytes make 3 pieces, two full ones and one of 4,520. An
    // empty file makes 0 pieces, so nothing is sent at all.
    void Send(Guest& guest, const engine::Bytes& file, const std::string& key = "photo", int32_t type = 2) {
        constexpr size_t most = 10'240;
        const size_t pieces = (file.size() + most - 1) / most;
        for (size_t step = 0; step < pieces; ++step) {
            const engine::ByteView part = engine::ByteView(file).subspan(step * most);
            C2S_SegmentFile piece{
                .step = static_cast<int32_t>(step), .total_step = static_cast<int32_t>(pieces), .key = key};
            // The last piece is usually shorter, and the minimum keeps the copy within the file.
            piece.file.assign(part.begin(),
                              part.begin() + static_cast<ptrdiff_t>(std::min(most, part.size())));
            guest.Ask(ask::USER_UPLOAD_IMAGE, {.file = piece, .type = type});
        }
    }
    // The size of the file serves as its key, so that files of different sizes don't share one and
    // pieces of a refused file can't mix with those of the next. Two files of equal size would
    // need another key.
    Refused WhyNot(const engine::Bytes& file) {
        Send(anna, file, std::to_string(file.size()));
        return static_cast<Refused>(anna.Told(answer::USER_UPLOAD_IMAGE_ERROR).error_code);
    }
    // The wall belongs to the player, but the answer depends on the reader: pictures that haven't
    // passed are listed for their owner only.
    S2C_WallImages Wall(Guest& reader, int32_t player) {
        return reader.Ask(ask::IMAGE_WALL, answer::IMAGE_WALL, {.session_id = player});
    }

    std::map<std::string, std::string> served;
};

// Follows one photo from upload to deletion. Each step is tried before and after the review,
// because the owner sees the photo from the start while others, and the cover, have to wait for
// it.
TEST_F(PicturesTest, APhotoIsSeenByOthersOnceItHasPassed) {
    Send(anna, Photo(512, 512));
    const S2C_ExternalImages sent = anna.Told(answer::USER_UPLOAD_IMAGE);
    ASSERT_EQ(sent.images.size(), 1u);
    const std::string id = sent.images[0].id;
    EXPECT_EQ(Wall(anna, anna.id).images.size(), 1u);
    EXPECT_TRUE(Wall(ben, anna.id).images.empty());

    // Even the owner can't use a photo as cover before it has passed; to the server it's no such
    // picture yet.
    anna.Ask(ask::SET_COVER, {.external_id = id});
    EXPECT_EQ(anna.Told(answer::SET_COVER_ERROR).error_code, static_cast<int32_t>(refused::NoSuchPicture));
    ben.Ask(ask::CC_IMAGE_REVIEW, {.image = {.target_session_id = anna.id, .image_id = id}, .result = true});
    EXPECT_TRUE(Wall(ben, anna.id).images.empty()) << "he can't judge hers";
    anna.Ask(ask::CC_IMAGE_REVIEW, {.image = {.target_session_id = anna.id, .image_id = id}, .result = true});
    EXPECT_EQ(Wall(ben, anna.id).images.size(), 1u);

    anna.Ask(ask::SET_COVER, {.external_id = id});
    EXPECT_EQ(anna.Told(answer::UPDATE_USER_DATA).cover, id);
    EXPECT_EQ(Wall(ben, anna.id).cover_image_id, id);

    // What has no picture of its own is as good as the first one.
    for (const std::string& name : {sent.images[0].imageurl, sent.images[0].image_preview_url}) {
        EXPECT_TRUE(engine::DecodeImage(engine::AsBytes(served[name]))) << name;
    }
    // Deleting the photo has to take the cover along, or the player's data would go on naming a
    // picture that's gone.
    anna.Ask(ask::USER_DELETE_PHOTO, {.external_id = id, .type = 2});
    EXPECT_TRUE(Wall(anna, anna.id).images.empty());
    EXPECT_EQ(anna.Told(answer::UPDATE_USER_DATA).cover, "");
    EXPECT_EQ(served[id], "");
}

TEST_F(PicturesTest, AFaceIsOneThatAllHaveOrAnOwnOneThatHasPassed) {
    Send(anna, Photo(120, 120), "face", 1);
    const std::string id = anna.Told(answer::USER_UPLOAD_IMAGE).images[0].id;
    // Tells whether the choice was accepted, which shows only in the absence of an error.
    // Listening before the request clears away earlier messages, so an old refusal isn't counted
    // against the new choice.
    const auto choose = [](Guest& guest, const C2S_UserSelectImage& wanted) {
        guest.Listen();
        guest.Ask(ask::USER_SELECT_IMAGE, wanted);
        return std::ranges::count(guest.Listen(), answer::USER_SELECT_IMAGE_ERROR.id) == 0;
    };
    const C2S_UserSelectImage own{.is_image_external = true, .external_id = id};
    EXPECT_FALSE(choose(anna, own)) << "nobody has looked at it yet";
    anna.Ask(ask::CC_IMAGE_REVIEW, {.image = {.target_session_id = anna.id, .image_id = id}, .result = true});
    EXPECT_EQ(anna.Told(answer::CC_IMAGE_REVIEW).id, id);
    EXPECT_FALSE(choose(ben, own)) << "it's hers";
    // A face that all have is chosen by its name, and a name that isn't one of those is refused,
    // whatever path it spells.
    EXPECT_FALSE(choose(ben, {.imageurl = "../secret"}));
    EXPECT_TRUE(choose(ben, {.imageurl = "avatar/deer"}));
    EXPECT_TRUE(choose(anna, own));
    // Asks through ben, since what counts is the face that others get to see.
    const auto seen = [&] {
        return ben.Ask(ask::USER_SIMPLE_PANNEL, answer::USER_SIMPLE_PANNEL, {anna.id}).image;
    };
    EXPECT_EQ(seen().external_id, id);
    anna.Ask(ask::USER_DELETE_PHOTO, {.external_id = id, .type = 1});
    EXPECT_EQ(seen().external_id, "") << "it's gone";
}

TEST_F(PicturesTest, LikesViewsAndReportsStayWithThePhoto) {
    // Runs the same steps for a registered player and for 90001, whose wall has pictures without
    // any upload. Only anna's photo has to be sent and passed first.
    for (const int32_t owner : {anna.id, 90001}) {
        if (owner == anna.id) {
            Send(anna, Photo(64, 64));
            const std::string id = anna.Told(answer::USER_UPLOAD_IMAGE).images[0].id;
            anna.Ask(ask::CC_IMAGE_REVIEW,
                     {.image = {.target_session_id = owner, .image_id = id}, .result = true});
        }
        // Later counts are compared with this state and not with fixed numbers, as a photo may
        // already have likes.
        const S2C_WallImage before = Wall(ben, owner).images.at(0);
        const C2S_ImageIdent photo{.target_session_id = owner, .image_id = before.id};
        EXPECT_EQ(ben.Ask(ask::IMAGE_LIKE, answer::IMAGE_LIKE, photo).like, before.like + 1);
        EXPECT_EQ(ben.Ask(ask::IMAGE_LIKE, answer::IMAGE_LIKE, photo).like, before.like + 1) << "once";
        const S2C_ImageLikeList likers =
            ben.Ask(ask::IMAGE_LIKE_LIST, answer::IMAGE_LIKE_LIST, {owner, before.id, 1});
        ASSERT_EQ(likers.total, before.like + 1);
        // The newest like stands first in the list, in front of those the photo had before.
        EXPECT_EQ(likers.list[0].session_id, ben.id);
        EXPECT_FALSE(ben.Ask(ask::IMAGE_UNLIKE, answer::IMAGE_UNLIKE, photo).liked);

        ben.Ask(ask::REPORT_IMAGE, {.session_id = owner, .image_id = before.id});
        // The mark is for the one who reported: ben finds it on the photo, anna doesn't.
        EXPECT_TRUE(Wall(ben, owner).images[0].reported);
        EXPECT_FALSE(Wall(anna, owner).images[0].reported);
    }
    ben.Ask(ask::REPORT_PANEL, {.session_id = anna.id});
    // Reports have a direction. That ben reported anna says nothing about anna having reported
    // ben.
    EXPECT_TRUE(HasReported(service.For(ben.id), anna.id));
    EXPECT_FALSE(HasReported(service.For(anna.id), ben.id));
    const C2S_BattleResultReport after_battle{.the_informant_session_id = anna.id, .report_types = {2}};
    EXPECT_EQ(ben.Ask(ask::BATTLE_RESULT_REPORT, answer::BATTLE_RESULT_REPORT, after_battle).int_value,
              anna.id);
}

TEST_F(PicturesTest, UntrustedFilesAreRefused) {
    EXPECT_EQ(WhyNot(engine::Bytes(300, 'x')), refused::NoPicture);
    EXPECT_EQ(WhyNot(Photo(4000, 10)), refused::PictureTooLarge);
    // Without its last 50 bytes the file is incomplete, yet its width can still be read from the
    // beginning. The refusal names the size, so that check comes before any decoding.
    engine::Bytes without_end = Photo(4000, 10);
    without_end.resize(without_end.size() - 50);
    EXPECT_EQ(WhyNot(without_end), refused::PictureTooLarge) << "its pixels are never read";
    // This is no picture either, like the 300 bytes above, but the number of bytes is judged first
    // and decides the answer.
    EXPECT_EQ(WhyNot(engine::Bytes(1'100'000, 'x')), refused::PictureTooLarge);
    // Its measures are fine and it begins like a picture, but half of the data is missing, so here
    // the decoding fails.
    engine::Bytes cut = Photo(300, 300);
    cut.resize(cut.size() / 2);
    EXPECT_EQ(WhyNot(cut), refused::NoPicture);
    EXPECT_TRUE(Wall(anna, anna.id).images.empty());
}

TEST_F(PicturesTest, TheContentHostHandsThemOut) {
    LocalServer server({.packed = &SampleContent()});
    Guest cleo(server, "cleo");
    for (const int32_t player : {90001, 91061}) {  // the second is only met in a guild
        const S2C_WallImages wall = cleo.Ask(ask::IMAGE_WALL, answer::IMAGE_WALL, {.session_id = player});
        ASSERT_FALSE(wall.images.empty());
        engine::HttpClient client;
        // The reply arrives on the network thread while the test waits for it in get(). That has
        // no time limit: if done is never called, the test hangs instead of failing.
        std::promise<engine::HttpReply> reply;
        client.Send({.url = wall.domain + wall.images[0].imageurl,
                     .reply_on = engine::HttpRequest::ReplyOn::NetworkThread,
                     .done = [&](engine::HttpReply told) { reply.set_value(std::move(told)); }});
        EXPECT_TRUE(engine::DecodeImage(reply.get_future().get().body)) << player;
    }
}

TEST(Uploads, AreThereWhenTheServerStartsAgain) {
    const test::TemporaryFolder folder;
    std::map<std::string, Uploads::Read> served;
    const auto serve = [&](Uploads& uploads) {
        // Forgets what the first start handed over, so a path found afterwards must have come from
        // the second.
        served.clear();
        uploads.Serve("", folder.Path(),
                      [&](const std::string& path, Uploads::Read read) { served[path] = read; });
    };
    Uploads before, after;
    serve(before);
    const std::string path = before.Keep("a photo");
    serve(after);
    // The first store is still alive here, so the photo must be in the folder as soon as Keep
    // returns, not only when the store is closed.
    EXPECT_EQ(served.at(path)(), "a photo");
    after.Remove(path);
    // The map holds the reader itself this time, and calling it again after the removal gives
    // nothing instead of failing.
    EXPECT_EQ(served.at(path)(), "");
}

}  // namespace
}  // namespace game
