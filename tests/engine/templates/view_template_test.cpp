#include "engine/templates/view_template.h"

#include <cstdlib>

#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/render/icons.h"
#include "engine/ui/canvas.h"
#include "tests/engine/templates/sample_views.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {

namespace {

TEST(Pictures, All) {
    for (const Vec2 size : {Vec2{1280, 720}, Vec2{2400, 1080}}) {
        const auto host = Host::MakeOffscreen(int(size.x), int(size.y));
        for (const SampleView& view : SampleViews()) {
            host->BeginFrame();
            Runtime runtime;
            Display display(*host, runtime);
            auto files = Assets::Current().Files().Initialise();
            while (!files->Done()) runtime.Frame();
            SceneObject& canvas = SceneObject::Make("canvas");
            canvas.Add<Canvas>();
            DefineView(Concat("mainui/", view.name), view.about);
            auto load = Assets::Current().Instantiate(Concat("mainui/", view.name), &canvas);
            while (!load->Done()) runtime.Frame();
            load->Result()->SetActive(true);
            for (int i = 0; i < 8; ++i) runtime.Frame();
            WriteFile(Concat("/tmp/templates_shots/", view.name, "_", int(size.x), ".png"),
                      EncodePng(host->Capture()));
        }
    }
}

}  // namespace

}  // namespace engine
