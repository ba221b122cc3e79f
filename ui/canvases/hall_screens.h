#pragma once

#include <string_view>

#include "app/assets/load_ui.h"

namespace game {

// The screens that the hall loads when they are first opened, and keeps: the rows of all families
// (app/feature.h).
//
//     HallScreens::Open<MailUI>([](MailUI& mail) { mail.Open(); });
//     HallScreens::Held<MailUI>()->Refresh();  // does nothing if it has never been opened
class HallScreens {
  public:
    // Calls `done` with the screen as soon as it's loaded, which may be at once. The screen lies in front of
    // those that were opened before. Does nothing without the hall.
    template <class Screen, class Done>
    static void Open(Done done, const LoadingVeil& veil = {}, engine::Callback<void()> missing = {}) {
        const Place place = PlaceOf(typeid(Screen));
        const auto show = [root = place.root, done](Screen& screen) {
            BringToFront(*root);
            done(screen);
        };
        if (place.root) LoadUI<Screen>(place.root, place.address, engine::Ref<Screen>(), show, veil, missing);
    }
    // Does the same in every scene: without the hall, the screen lies on the foremost canvas.
    template <class Screen, class Done>
    static void OpenAnywhere(Done done) {
        MakeRootHere(typeid(Screen));
        Open<Screen>(done);
    }
    // The screen if it has been opened before, else an absent widget.
    template <class Screen>
    static engine::Widget<Screen> Held() {
        const Place place = PlaceOf(typeid(Screen));
        Screen* held = place.root && place.root->ChildCount() > 0
                           ? place.root->Child(0).template Get<Screen>()
                           : nullptr;
        return held ? engine::Ref<Screen>(*held) : engine::Ref<Screen>();
    }

    // Registers the templates of all these screens.
    static void Define();
    // Makes the objects that hold the screens, behind the dialogs of the canvas.
    static void MakeRoots(engine::SceneObject& canvas);

  private:
    struct Place {
        engine::Ref<engine::SceneObject> root;
        std::string address;
    };
    static void MakeRootHere(const std::type_info& screen);
    static void BringToFront(engine::SceneObject& root);
    // Throws when no family has a row for the screen.
    static Place PlaceOf(const std::type_info& screen);
};

}  // namespace game
