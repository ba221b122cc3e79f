#pragma once

#include <chrono>

#include "app/scenes/scene_contents.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

// The hall, open.
struct Hall {
    Hall() {
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime.Run([&] { return files->Done(); });
        DefineScenes();
        const auto scene = runtime.LoadScene("main");
        runtime.Run([&] { return scene->Done(); });
        HeroPreviewManager::Instance()->ShowPet(false);
        MainSceneCanvasUI::Instance()->mainUI->Open();
        Frames(200);
    }
    // How long they take, in seconds.
    double Frames(int count) {
        using Clock = std::chrono::steady_clock;
        const auto begin = Clock::now();
        for (int frame = 0; frame < count; ++frame) runtime.Frame();
        glFinish();
        return std::chrono::duration<double>(Clock::now() - begin).count();
    }

    engine::Runtime runtime;
    engine::Display display{Screen(), runtime};
};

}  // namespace game
