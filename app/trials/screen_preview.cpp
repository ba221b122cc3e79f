#include "app/trials/screen_preview.h"

#include "engine/assets/assets.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widget.h"

namespace game {

namespace {

using namespace engine;

class ScreenPreview final : public Component {
  public:
    explicit ScreenPreview(std::string address) : address_(std::move(address)) {}

    void OnShow() override {
        Show();
        StartRoutine(FollowFiles());
    }

  private:
    void Show() {
        if (screen_) screen_->Release();
        screen_ = Assets::Current().Instantiate(address_, &Object());
        screen_->WhenDone([screen = screen_] {
            if (screen->Succeeded()) screen->Result()->SetActive(true);
        });
    }

    Routine FollowFiles() {
        Catalogue& files = Assets::Current().Files();
        for (;;) {
            co_await Seconds(0.5);
            const std::shared_ptr<Catalogue::Check> check = files.CheckForUpdates();
            while (!check->Done()) co_await NextFrame();
            if (check->Changed().empty()) continue;
            const std::shared_ptr<Operation> update = files.Update(check->Changed());
            while (!update->Done()) co_await NextFrame();
            Show();
        }
    }

    std::string address_;
    std::shared_ptr<Loaded<SceneObject>> screen_;
};

}  // namespace

void BuildScreenPreview(const std::string& address) {
    if (!Assets::Current().HasTemplate(address)) {
        Throw(ErrorKind::Argument, Concat("there is no screen ", address));
    }
    SceneObject& canvas = SceneObject::Make("preview");
    canvas.Add<Canvas>();
    AddWidget<Backdrop>(canvas, "sky", AreaLayout::Fill(), Backdrop::Style::Sky);
    canvas.Add<ScreenPreview>(address);
}

}  // namespace game
