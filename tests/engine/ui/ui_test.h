#pragma once

#include <chrono>
#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <thread>

#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widget.h"
#include "tests/engine/render/picture_of.h"

namespace engine {

// A canvas on a screen of 1280 x 720 pixels, and a player's hand.
class UiTest : public testing::Test {
  protected:
    // Skipped: the driver is asked for the same, but fills no pixels, which is half the work of most tests.
    // Shot() has nothing to show then.
    enum class Pixels { Drawn, Skipped };
    explicit UiTest(Pixels pixels = Pixels::Drawn) : pixels_(pixels) {
        (pixels == Pixels::Drawn ? glDisable : glEnable)(GL_RASTERIZER_DISCARD);
    }

    static Host& Screen() {
        static const std::unique_ptr<Host> host = Host::MakeOffscreen(1280, 720);
        host->BeginFrame();
        return *host;
    }

    // Frames with the pointer at a place, held down or not.
    void Hold(Vec2 place) { Point(place, true); }
    void Hover(Vec2 place) { Point(place, false); }
    void Tap(Vec2 place) {
        Hold(place);
        Hover(place);
    }

    // Until he has seen what the latest one has brought.
    void WaitForNextTap() {
        for (double left = Pointer::unseen; left > 0; left -= runtime.Clock().real_delta) runtime.Frame();
    }

    // As a person does it, who isn't so fast.
    void TapCalmly(Vec2 place) {
        Hold(place);
        const bool was_too_fast = Pointer::Current().IgnoresPress() || Pointer::Current().IgnoresClick();
        Hover(place);
        if (!was_too_fast) return;
        WaitForNextTap();
        Tap(place);
    }

    // As a player does it, when it can be done.
    template <class T>
    void Touch(const Widget<T>& widget) {
        runtime.Frame();
        ASSERT_TRUE(widget && widget->Visible() && widget->Interactable());
        TapCalmly(Area::Of(widget->Object())->ScreenRect().Center());
    }
    void Type(const Widget<InputField>& field, const std::string& text) {
        field->SetValue("");
        Touch(field);
        display.Feed({.text = text});
        runtime.Frame();
    }

    // What follows comes in the next frame.
    void Strike(Key key) {
        display.Feed({.keys = {{.key = key}}});
        runtime.Frame();
        runtime.Frame();
    }

    // Frames until something outside has answered. Only a fault takes the whole time: a machine that is too
    // busy for so many frames gets more of it.
    template <class Done>
    bool Await(Done done, double seconds = 60) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        const double frames = seconds * 60;
        for (int frame = 0; frame < frames || std::chrono::steady_clock::now() < end; ++frame) {
            if (done()) return true;  // what others do may be undone by now
            runtime.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return done();
    }

    Image Shot() {
        EXPECT_EQ(pixels_, Pixels::Drawn);
        runtime.Frame();
        return Screen().Capture();
    }

    // By its lower left corner.
    template <std::derived_from<Component> T, class... Args>
    T& Put(SceneObject& parent, std::string name, const Rect& area, Args&&... args) {
        const AreaLayout layout = {
            .anchor_min = {0, 0}, .anchor_max = {0, 0}, .position = area.Center(), .size = area.Size()};
        return AddWidget<T>(parent, std::move(name), layout, std::forward<Args>(args)...);
    }

    Runtime runtime;
    Display display{Screen(), runtime};
    SceneObject& root = SceneObject::Make("canvas");
    Canvas& canvas = root.Add<Canvas>();

  private:
    void Point(Vec2 place, bool held) {
        display.Feed({.pointer = place, .held = held, .pressed = held && !held_, .released = !held && held_});
        held_ = held;
        runtime.Frame();
    }

    const Pixels pixels_;
    bool held_ = false;
};

}  // namespace engine
