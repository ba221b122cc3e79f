#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <typeinfo>

#include "app/assets/load_ui.h"

namespace game {

// The screens that the hall loads when they are first opened, and keeps: the rows of all families
// (app/feature.h).
//
//     HallScreens::Open<MailUI>([](MailUI& mail) { mail.Open(); });
//     HallScreens::Held<MailUI>()->Refresh();  // does nothing if it has never been opened
//
// They are windows of the page that the player is on, which is the state of the game: when he leaves it they
// close, and those that still load don't come. What he has to see wherever he is by then says so in its
// class:
//
//     static constexpr bool outlives_pages = true;
class HallScreens {
  public:
    // Calls `done` with the screen as soon as it's loaded, which may be at once. The screen lies in front of
    // those that were opened before. Does nothing without the hall.
    template <class Screen, class Done>
    static void Open(Done done, const LoadingVeil& veil = {}, engine::Callback<void()> missing = {}) {
        Load<Screen>(OutlivesPages<Screen>() ? Ends::ByItself : Ends::WithPage, done, veil, missing);
    }
    // Does the same in every scene: without the hall, the screen lies on the foremost canvas.
    template <class Screen, class Done>
    static void OpenAnywhere(Done done, engine::Callback<void()> missing = {}) {
        MakeRootHere(typeid(Screen));
        Open<Screen>(done, {}, missing);
    }
    // For a state whose page it is: once it's there it stays until the state closes it, which is when the
    // next page has come.
    template <class Screen, class Done>
    static void OpenPage(Done done, const LoadingVeil& veil = {}, engine::Callback<void()> missing = {}) {
        Load<Screen>(Ends::WithNextPage, done, veil, missing);
    }
    // Hides the screen. One that still loads doesn't come.
    template <class Screen>
    static void Close() {
        Close(typeid(Screen));
    }
    // Called by each state of the game when it ends.
    static void LeavePage();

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
    enum class Ends : uint8_t { WithPage, WithNextPage, ByItself };

    template <class Screen>
    static constexpr bool OutlivesPages() {
        if constexpr (requires { Screen::outlives_pages; }) return Screen::outlives_pages;
        return false;
    }
    template <class Screen, class Done>
    static void Load(Ends ends, const Done& done, const LoadingVeil& veil,
                     const engine::Callback<void()>& missing) {
        const Place place = PlaceOf(typeid(Screen));
        if (!place.root) return;
        Await(*place.root, ends);
        const auto show = [root = place.root, done](Screen& screen) {
            if (!IsAwaited(*root)) return screen.Object().SetActive(false);
            BringToFront(*root);
            done(screen);
        };
        const engine::Callback<void()> give_up = [root = place.root, missing] {
            if (root && IsAwaited(*root)) missing();
        };
        LoadUI<Screen>(place.root, place.address, engine::Ref<Screen>(), show, veil,
                       missing ? give_up : nullptr);
    }
    // Until it's closed, or its page is left.
    static void Await(engine::SceneObject& root, Ends ends);
    static bool IsAwaited(const engine::SceneObject& root);
    static void Close(const std::type_info& screen);
    static void MakeRootHere(const std::type_info& screen);
    static void BringToFront(engine::SceneObject& root);
    // Throws when no family has a row for the screen.
    static Place PlaceOf(const std::type_info& screen);
};

}  // namespace game
