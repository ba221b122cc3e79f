// The handbook with all heroes, scrolled from end to end, and the pages of one of them, turned again and
// again. What counts is the longest frame.
#include <algorithm>
#include <chrono>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"

namespace game {
namespace {

// Puts 48 heroes into the store, then opens the handbook on a canvas made just for it and draws it
// frame by frame. One lambda draws frames and keeps the longest time in a variable that the whole
// benchmark shares; another opens a hero, goes through the pages and closes them again. Everything
// is gone through once before the counted loop, so that making the pages isn't counted. Each
// iteration then starts from zero, scrolls the list, turns the pages and reports its single
// longest frame.
void OwnAllHeroes() {
    HeroCollection& heroes = Store<HeroCollection>();
    heroes.all_hero_list.clear();
    for (int32_t id = 600100; id <= 604800; id += 100) {
        heroes.all_hero_list.push_back(id);
        GveHeroInfo& hero = heroes.gve_card_package[id];
        hero.count = -1;
        hero.wear_skin_id = id;
        // Levels go round from 0 to 39: 600100 gives 6001 % 40 = 1, 604000 gives 0 and 604800
        // gives 8.
        hero.level = id / 100 % 40;
    }
}

void LongestFrame(benchmark::State& state) {
    ReadContent();
    AskForNoPictures();
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    HallScreens::Define();
    OwnAllHeroes();
    engine::SceneObject& canvas = engine::SceneObject::Make("canvas");
    canvas.Add<engine::Canvas>();
    engine::SceneObject& view = engine::SceneObject::Make("view", canvas);
    view.Add<engine::Area>(engine::AreaLayout::Fill());
    HeroHandbookUI& handbook = engine::MakeView<HeroHandbookUI>(view);
    double longest = 0;
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            const auto begin = std::chrono::steady_clock::now();
            runtime.Frame();
            // Waits until the drawing is done; without it only the handing over of the commands
            // would be timed.
            glFinish();
            const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begin;
            longest = std::max(longest, taken.count());
        }
    };
    const auto turn_pages = [&] {
        // The hero has to be one that OwnAllHeroes has put in. The pages end with the one that is
        // open at first, so each SetPage really changes the page.
        handbook.OnOpenHeroInfo(601900, HeroPages::attributes);
        for (const int32_t page : {HeroPages::quality, HeroPages::accessories, HeroPages::attributes}) {
            handbook.heroInfoPopUI->SetPage(page);
            frames(2);
        }
        handbook.heroInfoPopUI->CloseUI();
        frames(2);
    };
    handbook.Open();
    frames(3);
    turn_pages();  // each page is made when it's first seen
    for (auto _ : state) {
        // Forgets the frames of the warm-up and of the iteration before, which would otherwise
        // hide shorter ones.
        longest = 0;
        // Counts in whole numbers, so that both ends are met exactly: 100 gives 1.0 and 0 gives
        // 0.0, in 101 frames.
        for (int i = 100; i >= 0; --i) {
            handbook.heroHandbookGridAdapter->SetNormalizedPosition(i / 100.0);
            frames(1);
        }
        turn_pages();
        state.SetIterationTime(longest);
    }
}

// Once: to make the screen takes longer than all of these frames.
BENCHMARK(LongestFrame)->Name("handbook/ours")->UseManualTime()->Iterations(5)->Repetitions(1);
BENCHMARK(MayTake<16'000>)->Name("handbook/peer")->UseManualTime();

}  // namespace
}  // namespace game
