#include "engine/render/display.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/io/device.h"
#include "engine/render/gl.h"
#include "engine/render/window_state.h"
#include "engine/render/world/mesh_renderer.h"
#include "engine/render/world/world_drawer.h"
#include "engine/render/world/world_picture.h"
#include "engine/scene/runtime.h"

namespace engine {

namespace {

std::vector<Display*> displays;  // that live, the latest one last

}  // namespace

Display::Display(Host& host, Runtime& runtime) : host_(host), runtime_(runtime) {
    runtime_.Plug(Phase::Input, Bind<&Display::TakeInput>(this));
    runtime_.Plug(Phase::Draw, Bind<&Display::Draw>(this));
    displays.push_back(this);
    Device().graphics = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    Device().instancing = true;
    LogRefusedCalls();
}

Display::~Display() {
    std::erase(displays, this);
}

Display& Display::Current() {
    if (displays.empty()) Throw(ErrorKind::InvalidOperation, "no display lives");
    return *displays.back();
}

bool Display::Exists() {
    return !displays.empty();
}

void Display::Run() {
    runtime_.Run([] { return false; });
}

void Display::AddOverlay(int order, Drawing draw) {
    const auto above = std::find_if(overlays_.begin(), overlays_.end(),
                                    [&](const Overlay& overlay) { return overlay.order > order; });
    overlays_.insert(above, {order, std::move(draw)});
}

void Display::RemoveOverlay(const Drawing& draw) {
    std::erase_if(overlays_, [&](const Overlay& overlay) { return overlay.draw == draw; });
}

void Display::DrawPicture(WorldPicture& picture) {
    pictures_.push_back(picture);
}

void Display::TakeInput() {
    input_ = host_.TakeInput();
    if (fed_) input_ = *std::exchange(fed_, std::nullopt);
    if (input_.close_asked) runtime_.Quit();
}

void Display::Draw() {
    std::erase_if(overlays_, [](const Overlay& overlay) { return !overlay.draw.Alive(); });
    DrawPictures();
    if (IsWindowMinimized()) return world_.Clear();
    painter_.Begin(host_.Width(), host_.Height(), DrawWorld());
    // A copy, since drawing may add or remove others.
    for (const Overlay& overlay : std::vector(overlays_)) {
        Guard("overlay", [&] { overlay.draw(painter_); });
    }
    host_.BeginFrame();
    if (painter_.End() || input_.uncovered) host_.Show();
}

void Display::DrawPictures() {
    if (pictures_.empty()) return;
    host_.BeginFrame();
    if (!world_drawer_) world_drawer_ = std::make_unique<WorldDrawer>();
    for (const Ref<WorldPicture>& picture : std::exchange(pictures_, {})) {
        if (picture) world_drawer_->Draw(*picture, static_cast<float>(runtime_.Clock().total));
    }
}

// Answers what then lies under the overlays.
Under Display::DrawWorld() {
    const std::vector<Camera*> cameras = Camera::All();
    if (!cameras.empty()) MeshRenderer::DrawAll(world_);
    // The programs of the world take a while to make: nobody waits for them before there is something to see.
    const bool has_some = !world_.Groups().empty() || !world_.Sprites().empty();
    if (!cameras.empty() && has_some && !world_drawer_) world_drawer_ = std::make_unique<WorldDrawer>();
    const bool is_drawn = !cameras.empty() && world_drawer_;
    if (is_drawn) {
        host_.BeginFrame(DepthBuffer::With);
        world_drawer_->Draw(world_, cameras, host_.Width(), host_.Height(),
                            static_cast<float>(runtime_.Clock().total), world_sharpness_);
    }
    world_.Clear();
    return is_drawn ? Under::Other : Under::LastFrame;
}

}  // namespace engine
