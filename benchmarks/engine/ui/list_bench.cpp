#include "benchmarks/engine/render/imgui_peer.h"
#include "benchmarks/pairs.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"

// A list over the full height of the screen that moves by half a row in each frame: whole frames, from the
// input to the last pixel. One pair compares a list of 100,000 rows with one of 100, which should make no
// difference; the other compares it with a clipped list of Dear ImGui.

namespace {

using namespace engine;

constexpr float row_height = 40;  // pixels
constexpr float step = 20;

class OurList {
  public:
    explicit OurList(int count) {
        SceneObject& canvas = SceneObject::Make("canvas");
        const float points = 1 / canvas.Add<Canvas>().Scale();
        list_ = AddWidget<ListView>(canvas, "list", AreaLayout::Fill());
        list_->spacing = 0;
        SceneObject& row = list_->AddTemplate("row", row_height * points);
        row.Add<Button>("", Button::Style::Row);
        AddWidget<Text>(row, "text", AreaLayout::Fill(10, 0, 0, 0), "",
                        Text::Style{.size = text_size * points});
        list_->draw = [](SceneObject& shown, int index) {
            shown.Child(0).Get<Text>()->SetValue(Concat("Row ", index));
        };
        list_->SetCount(count);
        step_ = step * points;
    }

    // Down and up again within the first hundred rows, so that both lists show the same.
    void Frame() {
        const float way = list_->Offset().y + step_;
        if (way > 50 * 2 * step_ || way < 0) step_ = -step_;
        list_->SetOffset({0, list_->Offset().y + step_});
        runtime_.Frame();
        glFinish();
    }

  private:
    Runtime runtime_;
    Display display_{OffscreenHost(), runtime_};
    Ref<ListView> list_;
    float step_;
};

class PeerList {
  public:
    explicit PeerList(int count) : count_(count) {
        ImGui::GetStyle().FrameRounding = 10;
        ImGui::GetStyle().FrameBorderSize = 1;
        ImGui::GetStyle().ItemSpacing = {0, 0};
        ImGui::GetStyle().ButtonTextAlign = {0, 0.5f};
    }

    void Frame() {
        if (way_ + step_ > 50 * row_height || way_ + step_ < 0) step_ = -step_;
        way_ += step_;
        peer_.Frame([&] {
            ImGui::SetNextWindowPos({0, 0});
            ImGui::SetNextWindowSize({width, height});
            ImGui::Begin("screen", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground);
            ImGui::SetScrollY(way_);
            ImGuiListClipper clipper;
            clipper.Begin(count_, row_height);
            while (clipper.Step()) {
                for (int i = clipper.DisplayStart; i < clipper.DisplayEnd; ++i) {
                    char text[32];
                    std::snprintf(text, sizeof text, "Row %d", i);
                    ImGui::Button(text, {width, row_height});
                }
            }
            ImGui::End();
        });
    }

  private:
    ImGuiPeer peer_;
    int count_;
    float way_ = 0;
    float step_ = step;
};

template <class List, int count>
void Scrolls(benchmark::State& state) {
    List list(count);
    for (int i = 0; i < 10; ++i) list.Frame();
    for (auto _ : state) list.Frame();
}

BENCHMARK_PAIR(list_of_100000_rows_beside_100, (Scrolls<OurList, 100'000>), (Scrolls<OurList, 100>));
BENCHMARK_PAIR(list_scrolls, (Scrolls<OurList, 100'000>), (Scrolls<PeerList, 100'000>));

}  // namespace
