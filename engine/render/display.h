#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "engine/render/host.h"
#include "engine/render/painter.h"
#include "engine/render/world/draw_queue.h"

namespace engine {

class Runtime;
class WorldDrawer;
class WorldPicture;

// What ties a host to the frame loop: input at the start of a frame, drawing at its end. Closing the window
// quits the runtime.
class Display : public Referable {
  public:
    // The host and the runtime have to outlive the display.
    Display(Host& host, Runtime& runtime);
    ~Display();
    Display(const Display&) = delete;

    // The latest one that lives. Throws when there is none.
    static Display& Current();
    static bool Exists();

    Host& Screen() const { return host_; }
    // Frames at the rate of the screen, until someone quits.
    void Run();

    // Holds for the whole frame.
    const Input& CurrentInput() const { return input_; }
    // Takes the place of what the player does in the next frame: for tests and recordings.
    void Feed(Input input) { fed_ = std::move(input); }

    // What of the world is to be seen in this frame, if there is a camera. Whoever shows something asks for
    // it anew in every frame, in Phase::LateSteps at the latest.
    DrawQueue& World() { return world_; }
    // In this frame, before what lies above the world.
    void DrawPicture(WorldPicture& picture);
    // With 0.5 it's drawn half as wide and high, and then enlarged: a quarter of the work. What lies above it
    // stays sharp.
    void SetWorldSharpness(float sharpness) { world_sharpness_ = sharpness; }

    // Draws in every frame, above the world. Those with a higher order lie above the others, and among equals
    // the later ones.
    using Drawing = Callback<void(Painter&)>;
    void AddOverlay(int order, Drawing draw);
    void RemoveOverlay(const Drawing& draw);

  private:
    struct Overlay {
        int order;
        Drawing draw;
    };

    void TakeInput();
    void Draw();
    void DrawPictures();
    Under DrawWorld();

    Host& host_;
    Runtime& runtime_;
    DrawQueue world_;
    std::vector<Ref<WorldPicture>> pictures_;  // of this frame
    float world_sharpness_ = 1;
    std::unique_ptr<WorldDrawer> world_drawer_;  // once a camera has seen something
    Painter painter_;
    Input input_;
    std::optional<Input> fed_;
    std::vector<Overlay> overlays_;
};

}  // namespace engine
