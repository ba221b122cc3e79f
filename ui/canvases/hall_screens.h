#pragma once

#include <string_view>

#include "app/assets/load_ui.h"

namespace game {

// The screens that the hall loads when somebody first opens them, and keeps: the rows of all families
// (app/feature.h).
//
//     HallScreens::Open<MailUI>([](MailUI& mail) { mail.Open(); });
//     if (MailUI* mail = HallScreens::Held<MailUI>()) ...
class HallScreens {
  public:
    // Hands the screen over as soon as it's there, which may be now. Without the hall nothing happens.
    template <class Screen, class Done>
    static void Open(Done done, const LoadingVeil& veil = {}, engine::Callback<void()> missing = {}) {
        const Place place = PlaceOf(typeid(Screen));
        if (place.root) LoadUI<Screen>(place.root, place.address, engine::Ref<Screen>(), done, veil, missing);
    }
    // Null until it has been opened.
    template <class Screen>
    static Screen* Held() {
        const Place place = PlaceOf(typeid(Screen));
        return place.root && place.root->ChildCount() > 0 ? place.root->Child(0).template Get<Screen>()
                                                          : nullptr;
    }

    // Gives all of them their templates.
    static void Define();
    // Makes the objects that hold them, below the canvas.
    static void MakeRoots(engine::SceneObject& canvas);

  private:
    struct Place {
        engine::Ref<engine::SceneObject> root;
        std::string address;
    };
    // Throws when no family has a row for it.
    static Place PlaceOf(const std::type_info& screen);
};

}  // namespace game
