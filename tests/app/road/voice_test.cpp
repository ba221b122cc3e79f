#include <cmath>
#include <gmock/gmock.h>

#include "app/chat/voice/room_voice.h"
#include "app/rooms/rooms.h"
#include "engine/audio/audio_clip.h"
#include "engine/io/device.h"
#include "net/messages/chat.h"
#include "net/messages/rooms.h"
#include "tests/app/road/together_test.h"
#include "tests/app/road/voice_guest.h"
#include "ui/gve/room_player_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

class VoiceRoadTest : public TogetherTest {
  protected:
    VoiceRoadTest() {
        engine::Sound sound{test::voice_rate, 1, {}};
        for (const float sample : said)
            sound.samples.push_back(static_cast<int16_t>(std::lround(sample * 32767)));
        engine::WriteFile(folder / "voice.ogg", engine::EncodeVoice(sound));
        engine::Device().microphone = folder / "voice.ogg";
    }
    ~VoiceRoadTest() override { engine::Device().microphone.clear(); }

    // In a room that the client has opened.
    void Meet(Guest& guest) {
        constexpr int32_t four_seats = 4;  // a level
        Server::Send(ask::CREATOR_ROOM, {.level = four_seats});
        ASSERT_TRUE(Await([] { return Rooms::Present().room_id > 0; }));
        guest.Ask(ask::JOIN_ROOM, {.room_id = Rooms::Present().room_id});
        ASSERT_TRUE(
            Await([&] { return IsThere("GAME_STATE_GVE_PREPAER") && Rooms::Present().Find(guest.id); }));
    }
    BasicRoomUI& Room() { return *HallScreens::Held<RoomPlayerUI>()->roomUI; }

    // The client is heard by the test alone: there is no device.
    void Listen(VoiceGuest& guest) {
        for (int pieces = due_.Take(); pieces > 0; --pieces) {
            guest.GoOn();
            std::array<float, 960> both_sides;
            std::array<float, 480> piece;
            engine::Mixer::Shared().Mix(both_sides);
            for (size_t i = 0; i < piece.size(); ++i) piece[i] = both_sides[2 * i];
            heard.Add(piece);
        }
    }
    template <class Done>
    bool AwaitTalking(VoiceGuest& guest, Done done) {
        return Await([&] {
            Listen(guest);
            return done();
        });
    }

    const test::TemporaryFolder folder;
    const std::vector<float> said = test::MadeUpVoice(4, 1);
    HeardSound heard;

  private:
    PiecesDue due_;
};

TEST_F(VoiceRoadTest, TwoInARoomHearEachOtherUntilOneIsPutOut) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    const auto seat_of_ben = [&] { return Room().GetPlayerItemBySessionId(ben.id); };
    VoiceGuest voice(ben, Rooms::Present().room_id, test::MadeUpVoice(4, 2));
    ben.Ask(ask::CHANGE_VOICE_STATE, {.state = 1});
    Touch(Room().voiceButtons->mic_button);
    EXPECT_TRUE(AwaitTalking(voice, [&] { return seat_of_ben()->mic_gob.Active(); }));

    EXPECT_TRUE(AwaitTalking(voice, [&] { return heard.IsLike(voice.said); })) << heard.BestLikeness();
    EXPECT_TRUE(AwaitTalking(voice, [&] { return voice.heard.IsLike(said); })) << voice.heard.BestLikeness();
    EXPECT_TRUE(RoomVoice::Current().MicOpen());
    EXPECT_EQ(ben.Told(answer::SYNC_VOICE_STATES).states.at(0).state, 1);

    // The relay has lost the client, who comes back by himself.
    far_end::VoiceRelay& relay = *Servers().Service().rooms.voices;
    const int32_t own = Store<UserCurrentDBVO>().session_id;
    relay.Allow(own, 0);
    relay.Allow(own, Rooms::Present().room_id);
    heard = {};
    EXPECT_TRUE(AwaitTalking(voice, [&] { return heard.IsLike(voice.said); })) << heard.BestLikeness();
    EXPECT_TRUE(RoomVoice::Current().MicOpen());

    // He goes on talking, as somebody may whose client doesn't know that he is out.
    Server::Send(ask::KICK_PLAYER, {.player_id = ben.id});
    EXPECT_TRUE(AwaitTalking(voice, [&] { return heard.IsOver() && voice.heard.IsOver(); }));
}

}  // namespace
}  // namespace game
