#include <gmock/gmock.h>

#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/voice_messages.h"
#include "app/services/setting_manager.h"
#include "app/states/state_events.h"
#include "engine/audio/audio_clip.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "net/chat_socket_manager.h"
#include "net/messages/chat.h"
#include "tests/support/chat_messages.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

// A voice that says the same again and again.
class GameVoiceTest : public ScreenTest {
  protected:
    GameVoiceTest() {
        const engine::Sound tone{8000, 1, std::vector<int16_t>(4000, 9000)};
        const std::string file = folder / "voice.ogg";
        engine::WriteFile(file, engine::EncodeVoice(tone));
        engine::Device().microphone = file;
    }
    ~GameVoiceTest() override {
        engine::Device().microphone.clear();
        voices.StopVoice();
    }
    // Its path.
    std::string Record(double seconds) {
        EXPECT_EQ(voices.Engine().StartRecording(), 0);
        runtime.Frame(seconds);
        int32_t code = -1;
        const Callback<void(int32_t, const std::string&)> note = [&](int32_t told, const std::string&) {
            code = told;
        };
        voices.Engine().OnRecordFileComplete.Add(note);
        const std::string path = voices.Engine().StopRecording();
        EXPECT_TRUE(Await([&] { return code >= 0; }));
        voices.Engine().OnRecordFileComplete.Remove(note);
        EXPECT_EQ(code, 0);
        return path;
    }
    void Pass(double seconds) {
        runtime.Frame(seconds);
        voices.MainThreadUpdate();
    }

    const test::TemporaryFolder folder;
    GameVoiceManager& voices = GameVoiceManager::Instance();
};

TEST_F(GameVoiceTest, RecordsAndPlaysForAsLongAsItLasts) {
    const std::string path = Record(2.9);
    EXPECT_EQ(voices.Engine().GetDuration(path), 2) << "whole seconds";
    const std::string name = path.substr(path.rfind('/') + 1);
    EXPECT_TRUE(name.starts_with("812_")) << name;
    EXPECT_NE(Record(0.5), path) << "in the same second";

    voices.PlayVoice(name, "nowhere");
    EXPECT_EQ(voices.Speaking(), name);
    ASSERT_TRUE(Await([&] {
        Pass(0);
        return voices.Engine().GetSpeakerLevel() > 10;
    }));
    Pass(2.5);
    EXPECT_NEAR(voices.Engine().GetPlayed(), 2.5 / 2.9, 0.05);
    Pass(0.5);
    EXPECT_FALSE(voices.IsPlaying());

    // Who is called off leaves nothing. Nobody hears others while he speaks, nor goes on hearing them.
    voices.PlayVoice(name, "nowhere");
    voices.Engine().StartRecording();
    EXPECT_FALSE(voices.IsPlaying());
    voices.Engine().CancelRecording();
    EXPECT_EQ(voices.Engine().StopRecording(), "");
}

TEST_F(GameVoiceTest, RecordsAsLoudAsThePlayerWants) {
    SettingManager& settings = SettingManager::Instance();
    const auto loudest = [&] {
        const auto sound = engine::DecodeSound(engine::ReadFile(Record(1)).value());
        return static_cast<float>(std::ranges::max(sound->samples));
    };
    const float usual = loudest();
    settings.Change(Volume::mic_volume, 0.25f);
    EXPECT_NEAR(loudest() / usual, 0.5f, 0.1f);
    settings.Change(Volume::mic_volume, 0.5f);
    EXPECT_EQ(voices.WhyNotSpeak(), "");
    settings.Change(Option::is_has_voice_mic, 0);
    EXPECT_EQ(voices.WhyNotSpeak(), "CHAT_MICROPHONE_OFF");
    settings.Change(Option::is_has_voice_mic, 1);
}

// Patience is measured by the frames' clock, which stands still here while others work.
class VoiceMessageTest : public GameVoiceTest {
  protected:
    VoiceMessageTest() {
        chat.NETWORK_TYPE = tolvi::NetWorkType::Tcp;
        chat.PING_TIMEOUT_TIME = 600'000;
        server.AnswerWith([](const auto& message) -> std::vector<far_end::GameServer::Bytes> {
            if (ReadAs<C2S_MessageChat_VO>(message.content).type != C2S_ChatMessageType::ping) return {};
            return {BytesOf(S2C_MessageChatVO{.type = S2C_ChatMessageType::pong})};
        });
    }
    ~VoiceMessageTest() override {
        VoiceMessages::Instance().Clear();
        chat.QuitClear();
        chat.PING_TIMEOUT_TIME = patience;
    }

    void Pass(double seconds) {
        GameVoiceTest::Pass(seconds);
        VoiceMessages::Instance().MainThreadUpdate();
    }
    template <class Done>
    bool Comes(Done done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!done() && std::chrono::steady_clock::now() < end) {
            Pass(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return done();
    }
    std::vector<C2S_SendMessageVO> Said() const {
        std::vector<C2S_SendMessageVO> said;
        for (const auto& message : server.Messages()) {
            const auto request = ReadAs<C2S_MessageChat_VO>(message.content);
            if (request.type == C2S_ChatMessageType::send_message)
                said.push_back(request.data.Get<C2S_SendMessageVO>());
        }
        return said;
    }

    std::vector<std::string> uploads;  // their keys
    far_end::GameServer server{far_end::GameServer::Speaks::Tcp};
    ChatSocketManager& chat = ChatSocketManager::Instance();
    const int64_t patience = chat.PING_TIMEOUT_TIME;

  private:
    void SendById(int32_t type, Payload data) override {
        if (type == C2S_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD.id)
            uploads.push_back(data.Get<C2S_SegmentFile>().key);
    }
};

// The file is lost with the connection, and the chat comes back later than the game.
TEST_F(VoiceMessageTest, IsOnlyDelayedByALostConnection) {
    voices.Engine().StartRecording();
    Pass(3.2);
    VoiceMessages::Instance().SendMessageRecord({.page = ChatChannelType::Chat_Channel_World});
    ASSERT_TRUE(Comes([&] { return uploads.size() == 1; }));
    Pass(20);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    ASSERT_TRUE(Comes([&] { return uploads.size() == 2; }));
    Pass(20);  // the first attempt would be too late by now
    voices.Engine().TakeUploaded({.key = uploads.back(), .path = "voice/3"});
    Pass(20);
    chat.DoConnect("127.0.0.1", server.Port(), "game");
    ASSERT_TRUE(Comes([&] { return !Said().empty(); }));
    EXPECT_EQ(Said().front().message, "3");
    EXPECT_THAT(Said().front().parameter, testing::HasSubstr("|voice/3"));
}

// Names and addresses come from other players.
TEST_F(GameVoiceTest, FetchesOnlyWhatTheServerKeepsUntrusted) {
    for (const char* name : {"../preferences", "", "a/b.silk"}) {
        voices.PlayVoice(name, "voice");
        EXPECT_FALSE(voices.IsPlaying()) << name;
    }
    for (const char* url :
         {"", "http://elsewhere/x", "//elsewhere/x", "../x", "a/../../x", "x@elsewhere", "x?y"}) {
        voices.PlayVoice("20_1.silk", url);
        EXPECT_FALSE(voices.IsPlaying()) << url;
    }
    engine::WriteTextFile(GameVoiceManager::PathOf("20_2.silk"), "no sound");
    voices.PlayVoice("20_2.silk", "x");
    EXPECT_TRUE(Await([&] { return !voices.IsPlaying(); }));
    EXPECT_FALSE(engine::FileExists(GameVoiceManager::PathOf("20_2.silk"))) << "to be fetched anew";
}

}  // namespace
}  // namespace game
