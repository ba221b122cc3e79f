#include "benchmarks/engine/render/imgui_peer.h"
#include "benchmarks/pairs.h"
#include "engine/core/text.h"
#include "engine/render/gl.h"
#include "engine/render/host.h"
#include "engine/render/painter.h"

// A full screen of 2,000 small widgets, each a rounded box with a border and a number, drawn to the last
// pixel by the same driver into the same framebuffer. The peer, Dear ImGui, builds all of it anew in each
// frame: that is its way, and what it is praised for.

namespace {

using namespace engine;

struct Widget {
    Rect area;
    int number;
};

// How many widgets show another number in each frame: every nth, each time others. 0 for none.
class Widgets {
  public:
    explicit Widgets(int changing) : changing_(static_cast<size_t>(changing)) {
        for (int i = 0; i < 2000; ++i) {
            all.push_back(
                {{static_cast<float>(i % 40 * 48), static_cast<float>(i / 40 * 21), 46, 19}, i * 37 % 9999});
        }
    }

    template <class Changed>
    void NextFrame(const Changed& changed) {
        if (changing_ == 0) return;
        for (size_t i = ++frame_ % changing_; i < all.size(); i += changing_) {
            all[i].number = (all[i].number + 1) % 9999;
            changed(i);
        }
    }

    std::vector<Widget> all;

  private:
    size_t changing_;
    size_t frame_ = 0;
};

class OurCanvas {
  public:
    explicit OurCanvas(int changing) : widgets_(changing), lists_(widgets_.all.size()) {
        for (size_t i = 0; i < lists_.size(); ++i) Build(i);
    }

    void Frame() {
        widgets_.NextFrame([this](size_t i) { Build(i); });
        host_.BeginFrame();
        painter_.Begin(width, height);
        for (size_t i = 0; i < lists_.size(); ++i)
            painter_.Draw(lists_[i], {.offset = widgets_.all[i].area.Min()});
        painter_.End();
        glFinish();
    }

  private:
    void Build(size_t i) {
        const Widget& widget = widgets_.all[i];
        const Rect area = {0, 0, widget.area.width, widget.area.height};
        lists_[i].Clear();
        lists_[i].Box(area, {Hex(0x35608f), Hex(0x35608f), 4, Hex(0x3d6ea8)});
        lists_[i].Text(Concat(widget.number), area, {.size = text_size}, AlignX::Center);
    }

    Host& host_ = OffscreenHost();
    Painter painter_;
    Widgets widgets_;
    std::vector<PaintList> lists_;
};

class PeerCanvas {
  public:
    explicit PeerCanvas(int changing) : widgets_(changing) {}

    void Frame() {
        widgets_.NextFrame([](size_t) {});
        peer_.Frame([&] {
            ImDrawList* list = ImGui::GetBackgroundDrawList();
            for (const Widget& widget : widgets_.all) {
                const ImVec2 min = {widget.area.x, widget.area.y};
                const ImVec2 max = {min.x + widget.area.width, min.y + widget.area.height};
                list->AddRectFilled(min, max, IM_COL32(0x35, 0x60, 0x8f, 255), 4);
                list->AddRect(min, max, IM_COL32(0x3d, 0x6e, 0xa8, 255), 4);
                char text[16];
                std::snprintf(text, sizeof text, "%d", widget.number);
                const ImVec2 size = ImGui::CalcTextSize(text);
                list->AddText({(min.x + max.x - size.x) / 2, (min.y + max.y - size.y) / 2}, IM_COL32_WHITE,
                              text);
            }
        });
    }

  private:
    ImGuiPeer peer_;
    Widgets widgets_;
};

template <class Canvas, int Changing>
void Frames(benchmark::State& state) {
    Canvas canvas(Changing);
    canvas.Frame();
    for (auto _ : state) canvas.Frame();
}

BENCHMARK_PAIR(canvas_tenth_changes, (Frames<OurCanvas, 10>), (Frames<PeerCanvas, 10>));
BENCHMARK_PAIR(canvas_unchanged, (Frames<OurCanvas, 0>), (Frames<PeerCanvas, 0>));
BENCHMARK_PAIR(canvas_all_changes, (Frames<OurCanvas, 1>), (Frames<PeerCanvas, 1>));

}  // namespace
