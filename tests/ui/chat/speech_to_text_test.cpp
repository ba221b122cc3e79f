// What somebody says aloud stands in the box of the chat, with a made-up recogniser.
#include <future>
#include <gmock/gmock.h>

#include "app/chat/chat_cd_time.h"
#include "app/chat/chat_events.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/rooms/room_events.h"
#include "app/text/text_of.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/log.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "tests/support/http_server.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/chat/chat_ui.h"

namespace game {
namespace {

using enum ChatChannelType;
using testing::HasSubstr;

class SpeechToTextTest : public ScreenTest {
  protected:
    SpeechToTextTest() {
        LoadScene("main");
        Keep("said.ogg", 9000);
        engine::Device().microphone = folder / "said.ogg";
        engine::Device().speech = server.Url(path);
    }
    ~SpeechToTextTest() override {
        EVENT_DEFINE::CHAT_UI_CLOSE.Raise();
        voices.Engine().CancelRecording();
        engine::Device().microphone.clear();
        engine::Device().speech.clear();
    }

    void Keep(const char* name, int16_t loudness) {
        engine::WriteFile(folder / name,
                          engine::EncodeVoice({8000, 1, std::vector<int16_t>(4000, loudness)}));
    }
    void Open(ChatChannelType page, ChatFromUI from = ChatFromUI::RAID_ROOM) {
        ChatUI::OpenChatUIToPage(from, page, -1);
        ASSERT_TRUE(Wait([] { return ChatUI::IsOpen(); }));
        runtime.Frame();
    }
    ChatUI& Window() { return *HallScreens::Held<ChatUI>(); }
    ChatSendGroup& Input() { return *Window().chat_send_group_obj; }
    std::string Box() { return Input().inputField->Value(); }

    void Answer(const std::string& text) { server.Serve(path, {.body = R"({"text": ")" + text + "\"}"}); }
    int Asked() const { return server.RequestsFor(path); }

    // Holds the pointer there for so long.
    void Speak(const Widget<Button>& button, double seconds) {
        const engine::Vec2 place = engine::Area::Of(button->Object())->ScreenRect().Center();
        Hold(place);
        display.Feed({.pointer = place, .held = true});
        runtime.Frame(seconds);
        voices.MainThreadUpdate();
    }
    void LetGo() { Hover({640, 10}); }
    // He speaks no longer meanwhile, however busy the machine is.
    template <class Done>
    bool Comes(Done done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!done() && std::chrono::steady_clock::now() < end) {
            display.Feed({.pointer = {640, 10}, .held = Input().talk_obj.Active()});
            runtime.Frame(0);
            voices.MainThreadUpdate();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return done();
    }
    bool IsTold(const char* key) {
        return RowIn<Text>(MainSceneCanvasUI::Instance()->tipUI->Object(),
                           [&](const Text& tip) { return tip.Value() == TextOf(key); }) != nullptr;
    }

    static constexpr const char* path = "/v1/audio/transcriptions";
    test::HttpServer server;
    const test::TemporaryFolder folder;
    GameVoiceManager& voices = GameVoiceManager::Instance();
};

TEST_F(SpeechToTextTest, WordsComeWhileHeSpeaksAndStandInTheBoxWhenHeLetsGo) {
    Open(Chat_Channel_Raid_Common);
    const ChatTalkUI& panel = *Input().talk_obj;
    Answer("我们");
    Speak(Input().talk_to_text_button, 0.9);
    EXPECT_TRUE(panel.Visible() && panel.talk_to_text_go.Active() && !panel.talk_down.Active());
    EXPECT_TRUE(voices.Engine().IsRecording()) << "his room doesn't hear it";
    EXPECT_EQ(Asked(), 0) << "a single word is too little";
    Speak(Input().talk_to_text_button, 2.1);
    EXPECT_EQ(panel.leftTime_Text->Value(), "7");
    EXPECT_TRUE(Comes([&] { return panel.text_talk_to->Value() == "我们"; }));
    EXPECT_TRUE(panel.text_talk_to->Visible() && !panel.talk_to_text_go.Active());
    Speak(Input().talk_button, 0);
    EXPECT_TRUE(panel.talk_to_text_go_animation_ui.Active()) << "that he passes over another button";
    EXPECT_EQ(Box(), "");

    Answer(R"( 我们从左边\n上\u0007，\ud83d\ude00\n)");
    LetGo();
    EXPECT_FALSE(panel.Visible());
    EXPECT_FALSE(voices.Engine().IsRecording());
    EXPECT_TRUE(Comes([&] { return Box() == "我们从左边上，😀"; })) << Box();

    const test::HttpServer::Request asked = server.Requests().back();
    EXPECT_THAT(asked.body, HasSubstr(R"(name="file"; filename=")"));
    const size_t begin = asked.body.find("RIFF"), end = asked.body.rfind("\r\n--");
    ASSERT_NE(begin, std::string::npos);
    const auto said = engine::DecodeSound(engine::AsBytes(asked.body).subspan(begin, end - begin));
    ASSERT_TRUE(said);
    EXPECT_NEAR(said->Seconds(), 3.1, 0.2);
    EXPECT_NEAR(std::ranges::max(said->samples), 9000, 1000);
}

struct SpeechToTextUntrusted : SpeechToTextTest {};

// What he has typed is still there, and he is told why nothing has come. The log has neither what was said
// nor the password of that address.
TEST_F(SpeechToTextUntrusted, ARecogniserThatFailsChangesNothing) {
    Open(Chat_Channel_Raid_Common);
    test::HttpServer elsewhere;
    elsewhere.Serve("/", {.body = R"({"text": "from elsewhere"})"});
    const struct {
        const char* what;
        test::HttpServer::Reply reply;
        const char* tip = "CHAT_NO_SPEECH_TO_TEXT";
    } cases[] = {
        {"is gone", {.status = 0}},
        {"has a fault", {.status = 500, .body = R"({"text": "secret"})"}},
        {"answers no JSON", {.body = R"({"text": "secret)"}},
        {"answers something else", {.body = R"({"words": "secret"})"}},
        {"answers a list", {.body = R"([{"text": "secret"}])"}},
        {"answers no UTF-8", {.body = "{\"text\": \"secret\xff\"}"}},
        {"talks without an end", {.body = R"({"text": ")" + std::string(70'000, 'a') + "\"}"}},
        {"sends him elsewhere", {.status = 307, .headers = {{"Location", elsewhere.Url("/")}}}},
        {"has heard nothing", {.body = R"({"text": " \n"})"}, "CHAT_NOTHING_HEARD"},
    };
    engine::Device().speech.insert(std::string_view("http://").size(), "me:secret@");
    engine::SetLogLevels("debug");
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        server.Serve(path, one.reply);
        Input().inputField->SetValue("typed");
        WaitForNextTap();
        Speak(Input().talk_to_text_button, 0.5);
        testing::internal::CaptureStderr();
        LetGo();
        EXPECT_TRUE(Comes([&] { return IsTold(one.tip); }));
        EXPECT_THAT(testing::internal::GetCapturedStderr(), AllOf(HasSubstr(path), Not(HasSubstr("secret"))));
        EXPECT_EQ(Box(), "typed");
        runtime.Frame(5);  // the tip goes
        EXPECT_TRUE(Wait([&] { return !IsTold(one.tip); }));
    }
    engine::SetLogLevels("info");
    EXPECT_TRUE(elsewhere.Requests().empty());
}

TEST_F(SpeechToTextTest, SilenceIsNotSent) {
    Keep("silence.ogg", 0);
    engine::Device().microphone = folder / "silence.ogg";
    Open(Chat_Channel_Raid_Common);
    Speak(Input().talk_to_text_button, 3);
    LetGo();
    EXPECT_TRUE(Comes([&] { return IsTold("CHAT_NOTHING_HEARD"); }));
    EXPECT_EQ(Asked(), 0);
}

TEST_F(SpeechToTextTest, LateAnswersDoNothing) {
    Open(Chat_Channel_Raid_Common);
    std::vector<std::promise<void>> held(5);
    const auto say = [&](size_t number, const std::string& text) {
        const int asked = Asked();
        const std::shared_future<void> free = held[number].get_future();
        server.ServeWith(path, [=](const auto&) -> test::HttpServer::Reply {
            free.wait_for(std::chrono::minutes(1));
            return {.body = R"({"text": ")" + text + "\"}"};
        });
        WaitForNextTap();
        Speak(Input().talk_to_text_button, 0.5);
        LetGo();
        EXPECT_TRUE(Comes([&] { return Asked() > asked; }));
    };
    say(0, "of the recording before");
    say(1, "new");
    std::vector<std::string> came;
    const Callback<void(const std::string&)> note = [&](const std::string& text) { came.push_back(text); };
    Input().inputField->changed.Add(note);
    held[0].set_value();
    held[1].set_value();
    EXPECT_TRUE(Comes([&] { return !came.empty(); }));
    EXPECT_THAT(came, testing::ElementsAre("new"));
    Input().inputField->changed.Remove(note);

    say(2, "before a voice message");
    voices.Engine().StartRecording();
    voices.Engine().CancelRecording();
    held[2].set_value();
    EXPECT_TRUE(Comes([&] { return Box() == "before a voice message"; })) << "he hasn't taken it back";

    bool is_there = false;
    const IGameVoice::Recognised::Handler hear = [&](int32_t, const auto&, const auto&, const auto&) {
        is_there = true;
    };
    voices.Engine().OnStreamingRecognitionComplete.Add(hear);
    say(3, "for who types meanwhile");
    Input().inputField->TypeAnew("typed");
    held[3].set_value();
    EXPECT_TRUE(Comes([&] { return is_there; }));
    EXPECT_EQ(Box(), "typed");

    is_there = false;
    say(4, "for a window that is closed");
    Window().Close();
    Open(Chat_Channel_Raid_Common);
    held[4].set_value();
    EXPECT_TRUE(Comes([&] { return is_there; }));
    voices.Engine().OnStreamingRecognitionComplete.Remove(hear);
    EXPECT_EQ(Box(), "");
}

TEST_F(SpeechToTextTest, TenSecondsAreEnoughAndPagesWaitAfterwards) {
    Answer("long");
    Open(Chat_Channel_Raid_Common);
    Speak(Input().talk_to_text_button, 10.1);
    EXPECT_FALSE(Input().talk_obj.Active());
    EXPECT_TRUE(Comes([&] { return Box() == "long"; }));
    LetGo();
    EXPECT_GT(ChatCDTime::Instance().Left(Chat_Channel_Raid_Common), 0);
    runtime.Frame();
    EXPECT_FALSE(Input().talk_button->Interactable() || Input().send_button->Interactable());
    // Here he may go on meanwhile.
    Answer("more");
    WaitForNextTap();
    Speak(Input().talk_to_text_button, 0.5);
    LetGo();
    EXPECT_TRUE(Comes([&] { return Box() == "more"; }));

    Window().SetChatPage(Chat_Channel_World, false);
    EXPECT_TRUE(Input().talk_to_text_button->Interactable());
    ChatCDTime::Instance().SetCDTime(Chat_Channel_World);
    runtime.Frame();
    EXPECT_FALSE(Input().talk_to_text_button->Interactable());

    Open(Chat_Channel_Team, ChatFromUI::BATTLE);
    Answer("in a battle");
    WaitForNextTap();
    Speak(Input().talk_to_text_button, 10.1);
    EXPECT_TRUE(Comes([&] { return Box() == "in a battle"; }));
    EXPECT_TRUE(Input().send_button->Interactable()) << "his team needs it now";
}

TEST_F(SpeechToTextTest, WithoutARecogniserThereIsNoButton) {
    engine::Device().speech.clear();
    Open(Chat_Channel_Raid_Common);
    EXPECT_FALSE(Input().talk_to_text_button.Active());
    EXPECT_TRUE(Input().talk_button.Active());
}

TEST_F(SpeechToTextTest, TellsWhatIsSaidInAnUploadedFile) {
    const std::string domain = std::exchange(UserDBManager::Instance().domain, server.Url("/"));
    server.Serve("/voice/20_1.silk",
                 {.body = std::string(engine::AsText(engine::ReadFile(folder / "said.ogg").value()))});
    Answer("what ben has said");
    std::string told;
    voices.Engine().SpeechToText("voice/20_1.silk", [&](const std::string& text) { told = text; });
    EXPECT_TRUE(Await([&] { return told == "what ben has said"; }));
    UserDBManager::Instance().domain = domain;
}

}  // namespace
}  // namespace game
