#include "app/chat/voice/room_voice.h"

#include <gmock/gmock.h>

#include "net/messages/chat.h"
#include "tests/app/chat/told_voice_engine.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using testing::ElementsAre;

class RoomVoiceTest : public ScreenTest {
  protected:
    RoomVoiceTest() {
        auto teller = std::make_unique<ToldEngine>(told);
        carrier = teller.get();
        RoomVoice::Current().UseEngine(std::move(teller));
    }

    std::vector<std::string> told;
    ToldEngine* carrier = nullptr;
};

TEST_F(RoomVoiceTest, WhoTalksHearsTheOthersAndWhoHearsNobodyLeaves) {
    RoomVoice& voice = RoomVoice::Current();
    EXPECT_FALSE(voice.Enter({.room = 7, .members = 1})) << "with himself";
    voice.SetMic(true);
    EXPECT_FALSE(voice.MicOpen());
    EXPECT_THAT(told, ElementsAre());

    ASSERT_TRUE(voice.Enter({.room = 7, .members = 2, .is_battle = true}));
    voice.SetMic(true);
    EXPECT_TRUE(voice.SpeakerOpen());
    voice.SetSpeaker(false);
    EXPECT_FALSE(voice.MicOpen());
    EXPECT_THAT(told, ElementsAre("enter 7", "mic", "speaker", "no mic", "no speaker", "exit"));

    sent.clear();
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE_BATTLE)) << "once, whatever he tried";
}

TEST_F(RoomVoiceTest, StaysSilentWhereTheSettingsSaySo) {
    RoomVoice& voice = RoomVoice::Current();
    SettingManager& settings = SettingManager::Instance();
    settings.Change(Option::is_has_voice_mic, 0);
    voice.Enter({.room = 8, .members = 2});
    voice.SetMic(true);
    EXPECT_THAT(told, ElementsAre("enter 8", "no mic", "speaker"));
    settings.Change(Option::is_has_voice_mic, 1);
    EXPECT_EQ(told[told.size() - 2], "mic") << "at once";
    voice.Leave();
}

TEST_F(RoomVoiceTest, TellsWhoIsHeard) {
    std::vector<std::pair<int32_t, bool>> heard;
    const auto hear = engine::Callback<void(int32_t, bool)>(
        [&](int32_t player, bool talks) { heard.emplace_back(player, talks); });
    RoomVoice::Current().member_talks.Add(hear);
    carrier->OnStateUpdate.Raise(E_ROOM_VOICE_EVENT::ENTER, {"5"});
    carrier->OnStateUpdate.Raise(E_ROOM_VOICE_EVENT::HAS_AUDIO, {"nobody", "5"});
    carrier->OnStateUpdate.Raise(E_ROOM_VOICE_EVENT::NO_AUDIO, {"5"});
    RoomVoice::Current().member_talks.Remove(hear);
    EXPECT_THAT(heard, ElementsAre(std::pair(5, true), std::pair(5, false)));
}

}  // namespace
}  // namespace game
