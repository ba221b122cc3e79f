#include "app/chat/voice/room_voice.h"

#include <gmock/gmock.h>

#include "net/messages/chat.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using testing::ElementsAre;

// Says what it's told.
class ToldEngine final : public IGameVoiceRuntime {
  public:
    explicit ToldEngine(std::vector<std::string>& told) : told_(told) {}

    void Init() override {}
    void EnterRoom(const std::string& room, const std::string&) override { told_.push_back("enter " + room); }
    void ExitRoom() override { told_.emplace_back("exit"); }
    bool IsRoomEntered() const override { return true; }
    void EnableMic(bool is_on) override { told_.emplace_back(is_on ? "mic" : "no mic"); }
    int32_t GetMicState() const override { return 0; }
    void EnableSpeaker(bool is_on) override { told_.emplace_back(is_on ? "speaker" : "no speaker"); }
    int32_t GetSpeakerState() const override { return 0; }
    void SetMicVolume(float) override {}
    void SetSpeakerVolume(float) override {}
    void AddAudioBlackList(const std::string&) override {}
    void RemoveAudioBlackList(const std::string&) override {}
    int32_t GetOthersVolume(const std::string&) const override { return 0; }

  private:
    std::vector<std::string>& told_;
};

class RoomVoiceTest : public ScreenTest {
  protected:
    RoomVoiceTest() { RoomVoice::Current().UseEngine(std::make_unique<ToldEngine>(told)); }

    std::vector<std::string> told;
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

}  // namespace
}  // namespace game
