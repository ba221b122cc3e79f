#pragma once

#include <string>

#include "app/assets/download_sync_keeper.h"
#include "engine/core/callback.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widget.h"

namespace game {

// The veil over the hall while a screen loads. Without the hall there is none.
struct LoadingVeil {
    float delay = 1;        // seconds until its spinner is seen
    bool is_clear = false;  // does not darken what is behind it

    void Show() const;
    static void Hide();
};

void PutUnderRoot(engine::SceneObject& screen, engine::SceneObject& root);

// Takes the veil away and tells that a screen is not to be had. What follows comes when the player has read
// it.
void TellScreenMissing(const std::string& url, const engine::Callback<void()>& then);

// What a load with the latest-request binder ends with: a screen below its root, or the message.
template <class Screen, class Done>
void TakeScreen(engine::SceneObject& object, engine::SceneObject& root, const Done& done,
                const engine::Callback<void()>& missing) {
    Screen* screen = object.template Get<Screen>();
    if (!screen) {
        object.Destroy();
        return missing();
    }
    LoadingVeil::Hide();
    PutUnderRoot(object, root);
    done(*screen);
}

// Opens the screen of an address below a root. One that is there already is used again, and handed over at
// once; otherwise it comes later, and only the latest one that was asked for. When there is none the player
// is told, upon which `missing` runs: by whoever has nothing else to show.
//
//     LoadUI<MailUI>(canvas->mailUIRoot, "mainui/mail", canvas->mailUI, [](MailUI& mail) { mail.Open(); });
template <class Screen, class Done>
void LoadUI(const engine::Ref<engine::SceneObject>& root, const std::string& url,
            const engine::Ref<Screen>& held, Done done, const LoadingVeil& veil = {},
            engine::Callback<void()> missing = {}) {
    if (!root) return;
    if (held) return done(*held);
    if (root->ChildCount() == 1) {
        if (Screen* present = root->Child(0).template Get<Screen>()) return done(*present);
    }
    veil.Show();
    const engine::Callback<void()> tell = [url, missing] { TellScreenMissing(url, missing); };
    DownloadSyncKeeper::SetUrlGameObejct(
        *root, url,
        [root, done, tell](engine::SceneObject& object) { TakeScreen<Screen>(object, *root, done, tell); },
        tell);
}

// The same, but always a fresh copy: the one that the root has goes at once, and this one with the next.
template <class Screen, class Done>
void LoadUIUnsafe(const engine::Ref<engine::SceneObject>& root, const std::string& url, Done done,
                  const LoadingVeil& veil = {}, engine::Callback<void()> missing = {}) {
    if (!root) return;
    veil.Show();
    const engine::Callback<void()> tell = [url, missing] { TellScreenMissing(url, missing); };
    DownloadSyncKeeper::SetUrlUnsafeGameObject(
        *root, url,
        [root, done, tell](engine::SceneObject& object) { TakeScreen<Screen>(object, *root, done, tell); },
        tell);
}

}  // namespace game
