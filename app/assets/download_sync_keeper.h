#pragma once

#include <string>

#include "engine/core/bytes.h"
#include "engine/core/callback.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/picture.h"

namespace game {

// Fills pictures and places with what takes a while to load, so that the latest request for each of them
// counts, whatever arrives first. Main thread only.
class DownloadSyncKeeper {
  public:
    enum class Size { Kept, Native };          // of the picture's widget
    enum class Meanwhile { Nothing, Notice };  // what the picture shows

    // From any address. Asking for what is shown already does nothing, and calls nobody.
    static void SetUrlRawImage(const engine::Ref<engine::Picture>& picture, const std::string& url,
                               Size size = Size::Kept, Meanwhile meanwhile = Meanwhile::Nothing,
                               engine::Callback<void()> done = {});
    // One of the published pictures, by its path.
    static void SetAddressableRawImage(const engine::Ref<engine::Picture>& picture, const std::string& path,
                                       Size size = Size::Kept, Meanwhile meanwhile = Meanwhile::Nothing);
    // From the bytes of its file.
    static void SetImageByBytes(const engine::Ref<engine::Picture>& picture, engine::ByteView file,
                                Size size = Size::Kept);

    // A new object for this place. It belongs to the scene, stands at its top and has to be put into the
    // place.
    // `failed` runs in place of `done` when there is none to be had.
    static void SetUrlGameObejct(engine::SceneObject& parent, const std::string& url,
                                 engine::Callback<void(engine::SceneObject&)> done,
                                 engine::Callback<void()> failed = {});
    // The same; the place gives up what it had, and keeps this one until it gets another.
    static void SetUrlUnsafeGameObject(engine::SceneObject& parent, const std::string& url,
                                       engine::Callback<void(engine::SceneObject&)> done);
    static void UnsafeClearGameObject(engine::SceneObject& parent);

    // When the scene changes: whatever is on its way is dropped when it comes, and pictures are given back.
    static void Clear();
};

}  // namespace game
