// The chat when many talk at once, and when a page has a long history.
#include <algorithm>
#include <string>

#include "app/chat/chat_data_manager.h"
#include "base/storage/json_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_hall.h"
#include "config/constants/define.h"
#include "net/messages/chat.h"
#include "net/messages/chat_envelopes.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"

namespace game {
namespace {

ChatVO Sender(int number) {
    return {.name = "player " + std::to_string(number % 40), .session_id = 1 + number % 40};
}

// What a thousand lines a second cost a frame of the hall, from the connection to the bar.
void Flood(benchmark::State& state) {
    constexpr int frames = 120, lines = 17, a_second = 60;
    ReadContent();
    Hall hall;
    ChatDataManager& chats = ChatDataManager::Instance();
    const std::string world = "world";
    chats.Hear(ChatChannel::Lobby, world);
    MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->SetChatPage(ChatChannelType::Chat_Channel_World);
    int said = 0;
    const auto say = [&] {
        const ChatVO sender = Sender(++said);
        chats.TakeMessage({.type = S2C_ChatMessageType::send_message,
                           .data = S2C_SendMessageVO{.channel_id = world,
                                                     .message = "line " + std::to_string(said),
                                                     .parameter = tolvi::JsonManager::JsonVoToString(sender),
                                                     .server_time = said / (lines * a_second),
                                                     .session_id = sender.session_id}});
    };
    for (auto _ : state) {
        const double without = hall.Frames(frames);
        double with = 0;
        for (int frame = 0; frame < frames; ++frame) {
            const auto begin = std::chrono::steady_clock::now();
            for (int line = 0; line < lines; ++line) say();
            with += std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
            with += hall.Frames(1);
        }
        state.SetIterationTime(std::max((with - without) / frames, 1e-6));
    }
    if (chats.GetChatListOfType(ChatChannelType::Chat_Channel_World).empty())
        state.SkipWithError("nobody is heard");
}

// A frame of a page that moves through so many lines.
template <int count>
void Scroll(benchmark::State& state) {
    constexpr int frames = 100;
    ReadContent();
    Hall hall;
    ChatUI::OpenChatUIToPage(ChatFromUI::MAIN, ChatChannelType::Chat_Channel_World, -1);
    hall.Frames(10);
    ChatLines history;
    for (int i = 0; i < count; ++i) {
        ChatMessageVO& said = history.emplace_back().Create();
        said.message = "line " + std::to_string(i);
        said.server_time = i;
        said.chat_vo.Create() = Sender(i);
    }
    ChatPage& page = *HallScreens::Held<ChatUI>()->pageUI;
    page.Show(history);
    hall.Frames(10);
    for (auto _ : state) {
        double seconds = 0;
        for (int frame = 0; frame < frames; ++frame) {
            page.worldChatBasicGridAdapter->ScrollTo((frame * 3 + 7) % (count - 10));
            seconds += hall.Frames(1);
        }
        state.SetIterationTime(seconds / frames);
    }
}

BENCHMARK(Flood)->Name("chat_flood/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<1000>)->Name("chat_flood/peer")->UseManualTime();
BENCHMARK(Scroll<10'000>)->Name("chat_history/ours")->UseManualTime()->Iterations(5);
BENCHMARK(Scroll<50>)->Name("chat_history/peer")->UseManualTime()->Iterations(5);

}  // namespace
}  // namespace game
