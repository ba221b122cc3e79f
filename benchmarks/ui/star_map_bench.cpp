// The star map with all stars lit: to a part of it, to a star, and back. What counts is the longest frame.
#include <algorithm>
#include <chrono>

#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/assets/assets.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/hall_screens.h"
#include "ui/star_map/star_map_ui.h"

namespace game {
namespace {

// Lights the stars of all parts in one page of the store, then opens the map and takes the same
// tour through it again and again. The tour and the lambda that draws frames share one variable
// for the longest frame, which each iteration sets back to zero. One tour is made before the
// counted loop, so that what is made on a first visit isn't counted.
void LightAllStars() {
    S2C_EndlessEsotericaInfo page{.name = "empty", .talent_skill_point = 3};
    // Parts count from 1, and the last one belongs to them. The stars are kept by their skill_id,
    // so one that is met twice is still one entry.
    for (int32_t part = 1; part <= star_map_parts; ++part) {
        for (const SecretDictionTalentUp* star :
             LevelCampaignConfigManager::Instance().GetStarMapInfosByType(part))
            page.talent_info_map[star->skill_id] = 1;
    }
    StarPages::Take({.knowledge_info_array = {page}});
}

void LongestFrame(benchmark::State& state) {
    ReadContent();
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    HallScreens::Define();
    LightAllStars();
    engine::SceneObject& canvas = engine::SceneObject::Make("canvas");
    canvas.Add<engine::Canvas>();
    engine::SceneObject& view = engine::SceneObject::Make("view", canvas);
    view.Add<engine::Area>(engine::AreaLayout::Fill());
    StarMapUI& map = engine::MakeView<StarMapUI>(view);
    double longest = 0;
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            const auto begin = std::chrono::steady_clock::now();
            runtime.Frame();
            // The frame counts as over only when its drawing is done, not when the commands have
            // been handed over.
            glFinish();
            const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begin;
            longest = std::max(longest, taken.count());
        }
    };
    // Each part takes 25 + 60 + 60 + 25 = 170 frames, so a tour is 340. The frames after each step
    // let its movement be drawn, and the longest of them may be anywhere in it.
    const auto tour = [&] {
        for (const auto& [part, star] :
             {std::pair(StarMapType::EndlessBook, 106), std::pair(StarMapType::HeroBattle, 511)}) {
            map.ChangePage(part);
            frames(25);
            // The star is looked up in the widget of its own part: 106 in endlessBookUI, 511 in
            // heroBattleUI. Whoever adds a part to the tour has to extend this choice, or
            // heroBattleUI is asked for its star.
            const Widget<TalentPage> page =
                part == StarMapType::EndlessBook ? map.endlessBookUI : map.heroBattleUI;
            page->StarOf(star)->ClickInfo();
            frames(60);
            // Goes back in two steps, from big to middle and from middle to small, so that the
            // next part and the next tour start from the small map again.
            map.big_to_middle_button->clicked.Raise();
            frames(60);
            map.middle_to_small_button->clicked.Raise();
            frames(25);
        }
    };
    map.Open(-1);
    frames(3);
    tour();
    for (auto _ : state) {
        longest = 0;
        tour();
        state.SetIterationTime(longest);
    }
}

BENCHMARK(LongestFrame)->Name("star_map/ours")->UseManualTime()->Iterations(5)->Repetitions(1);
BENCHMARK(MayTake<16'000>)->Name("star_map/peer")->UseManualTime();

}  // namespace
}  // namespace game
