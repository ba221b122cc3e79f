/*
 * Draws the same grid of buttons with our widgets and with Dear ImGui, and times whole frames. Our
 * screen keeps its buttons and touches only those that change, while the peer states all of them
 * again in each frame. Both derive the changes and the pointer's place from a frame counter, so
 * they get the same work.
 */
#include "benchmarks/engine/render/imgui_peer.h"
#include "benchmarks/pairs.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"

// A full screen of 2,000 buttons with a number on each, the pointer among them: whole frames, from the input
// to the last pixel, by the same driver into the same framebuffer. The peer, Dear ImGui, goes through all of
// them anew in each frame.

namespace {

using namespace engine;

constexpr int count = 2000;
constexpr Vec2 button_size = {46, 19};

// 40 columns of 48 pixels fill the width of 1920, and 50 rows of 21 take 1050 of the 1080. Button
// 41 stands at (48, 21). Buttons are 2 pixels smaller than their cell each way.
Vec2 PlaceOf(int index) {
    return {static_cast<float>(index % 40 * 48), static_cast<float>(index / 40 * 21)};
}

Vec2 PointerIn(int frame) {
    return {static_cast<float>(frame * 7 % width), static_cast<float>(frame * 3 % height)};
}

enum class Change { Number, Place };

// Changing: every nth button shows another number or stands elsewhere in each frame, each time others. 0 for
// none.
class OurScreen {
  public:
    OurScreen(int changing, Change change) : changing_(changing), change_(change) {
        SceneObject& canvas = SceneObject::Make("canvas");
        // Canvas units per pixel: sizes given in pixels are multiplied by it.
        const float points = 1 / canvas.Add<Canvas>().Scale();
        for (int i = 0; i < count; ++i) {
            const Vec2 place = PlaceOf(i) * points;
            const AreaLayout layout =
                AreaLayout::At(place.x, place.y, button_size.x * points, button_size.y * points);
            Button& button = AddWidget<Button>(canvas, "button", layout);
            const Text::Style style = {.size = text_size * points, .align_x = AlignX::Center};
            texts_.push_back(&AddWidget<Text>(button.Object(), "text", AreaLayout::Fill(), Concat(i), style));
        }
    }

    void Frame() {
        ++frame_;
        // With 10, frame 13 changes buttons 3, 13, 23 and so on. With 0 the loop starts at its
        // end, so the step of 0 never runs.
        for (int i = changing_ ? frame_ % changing_ : count; i < count; i += changing_) {
            Text& text = *texts_[static_cast<size_t>(i)];
            if (change_ == Change::Number) {
                text.SetValue(Concat((i + frame_) % 9999));
            } else {
                SceneObject& button = *text.Object().Parent();
                // The direction turns every ten frames. With every tenth button changing, each one
                // moves once in that time, so it goes up and down by turns and doesn't drift away.
                button.SetPosition(button.Position() + Vec3(0, frame_ / 10 % 2 ? 1 : -1));
            }
        }
        display_.Feed({.pointer = PointerIn(frame_)});
        runtime_.Frame();
        // Waits until the drawing is done, so that its time counts too.
        glFinish();
    }

  private:
    Runtime runtime_;
    // Takes the runtime, so it must be declared after it.
    Display display_{OffscreenHost(), runtime_};
    std::vector<Text*> texts_;
    int changing_;
    Change change_;
    int frame_ = 0;
};

class PeerScreen {
  public:
    PeerScreen(int changing, Change change) : changing_(changing), change_(change) {
        // The style belongs to the context that peer_ creates, which as a member exists before
        // this body runs.
        ImGui::GetStyle().FrameRounding = 9;
        ImGui::GetStyle().FrameBorderSize = 1;
        ImGui::GetStyle().FramePadding = {0, 0};
    }

    void Frame() {
        ++frame_;
        const Vec2 pointer = PointerIn(frame_);
        // Dear ImGui counts y from the top, so the pointer's height is turned over: 30 becomes
        // 1050. It is set before the frame starts, which is when Dear ImGui takes in its input.
        ImGui::GetIO().MousePos = {pointer.x, height - pointer.y};
        peer_.Frame([&] {
            ImGui::SetNextWindowPos({0, 0});
            ImGui::SetNextWindowSize({width, height});
            ImGui::Begin("screen", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground);
            for (int i = 0; i < count; ++i) {
                // Picks the same buttons as our screen; the first test also avoids a remainder by
                // zero.
                const bool changes = changing_ && i % changing_ == frame_ % changing_;
                Vec2 place = PlaceOf(i);
                if (changes && change_ == Change::Place) place.y += 1;
                char text[16];
                std::snprintf(text, sizeof text, "%d",
                              changes && change_ == Change::Number ? (i + frame_) % 9999 : i);
                // Dear ImGui identifies a button by its label, and labels can coincide: in frame
                // 11 with every tenth changing, buttons 1 and 12 both show 12. The index keeps
                // them apart.
                ImGui::PushID(i);
                ImGui::SetCursorPos({place.x, place.y});
                ImGui::Button(text, {button_size.x, button_size.y});
                ImGui::PopID();
            }
            ImGui::End();
        });
    }

  private:
    ImGuiPeer peer_;
    int changing_;
    Change change_;
    int frame_ = 0;
};

template <class Screen, int Changing, Change change = Change::Number>
void Frames(benchmark::State& state) {
    Screen screen(Changing, change);
    // A few frames beforehand keep the work of the first ones out of the timing.
    for (int i = 0; i < 3; ++i) screen.Frame();
    for (auto _ : state) screen.Frame();
}

BENCHMARK_PAIR(buttons_tenth_changes, (Frames<OurScreen, 10>), (Frames<PeerScreen, 10>));
BENCHMARK_PAIR(buttons_tenth_moves, (Frames<OurScreen, 10, Change::Place>),
               (Frames<PeerScreen, 10, Change::Place>));
// Only the pointer moves here.
BENCHMARK_PAIR(buttons_unchanged, (Frames<OurScreen, 0>), (Frames<PeerScreen, 0>));

}  // namespace
