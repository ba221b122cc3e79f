#pragma once

#include <string>

#include "app/assets/download_sync_keeper.h"
#include "engine/core/callback.h"
#include "engine/core/log.h"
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

// Opens the screen of an address below a root. One that is there already is used again, and handed over at
// once; otherwise it comes later, and only the latest one that was asked for.
//
//     LoadUI<MailUI>(canvas->mailUIRoot, "mainui/mail", canvas->mailUI, [](MailUI& mail) { mail.Open(); });
template <class Screen, class Done>
void LoadUI(const engine::Ref<engine::SceneObject>& root, const std::string& url,
            const engine::Ref<Screen>& held, Done done, const LoadingVeil& veil = {}) {
    if (!root) return;
    if (held) return done(*held);
    if (root->ChildCount() == 1) {
        if (Screen* present = root->Child(0).template Get<Screen>()) return done(*present);
    }
    veil.Show();
    DownloadSyncKeeper::SetUrlGameObejct(
        *root, url,
        [root, url, done](engine::SceneObject& object) {
            LoadingVeil::Hide();
            if (!root) return object.Destroy();
            PutUnderRoot(object, *root);
            if (Screen* screen = object.template Get<Screen>()) {
                done(*screen);
            } else {
                engine::LogError("no such screen at ", url);
            }
        },
        &LoadingVeil::Hide);
}

}  // namespace game
