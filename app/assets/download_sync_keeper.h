#pragma once

#include <cstdint>
#include <string>

#include "engine/core/bytes.h"
#include "engine/core/callback.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/picture.h"

namespace engine {
class VideoPlayer;
}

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
    // One of the published pictures, by its path. Art that the device has at this address comes first.
    static void SetAddressableRawImage(const engine::Ref<engine::Picture>& picture, const std::string& path,
                                       Size size = Size::Kept, Meanwhile meanwhile = Meanwhile::Nothing);
    // The same for what has an icon: that's seen until the picture is there, and where there is none.
    struct StandIn {
        std::string name;
        engine::Color color;
    };
    static void SetAddressableRawImage(const engine::Ref<engine::Picture>& picture, const std::string& path,
                                       const StandIn& icon);
    // One of a notice: asked for anew each time, and `done` runs also when there is none.
    static void SetNoticeUrlRawImage(const engine::Ref<engine::Picture>& picture, const std::string& url,
                                     Size size = Size::Kept, Meanwhile meanwhile = Meanwhile::Nothing,
                                     engine::Callback<void()> done = {});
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
                                       engine::Callback<void(engine::SceneObject&)> done,
                                       engine::Callback<void()> failed = {});
    static void UnsafeClearGameObject(engine::SceneObject& parent);
    // A figure, put into the place; it repeats the animation of this name, if it has one.
    static void SetUrlSpine(engine::SceneObject& parent, const std::string& url,
                            const std::string& animname = "empty");

    // The same for heroes in battle, by their ids. Nobody is called for one who has left the field meanwhile.
    static void SetIngameHeroGameObejct(int32_t hero_smid, const std::string& url,
                                        engine::Callback<void(engine::SceneObject&)> done);
    static void SetIngameHeroUnsafeGameObject(int32_t hero_smid, const std::string& url,
                                              engine::Callback<void(engine::SceneObject&)> done);
    static void UnsafeClearIngameHeroGameObject(int32_t hero_smid);

    // Films, by the name of one on the content host or by any address. `done` runs when the film can begin,
    // and when it never will.
    static void SetUrlVideo(engine::VideoPlayer& player, const std::string& name,
                            engine::Callback<void()> done = {});
    static void SetAbsoluteUrlVideo(engine::VideoPlayer& player, const std::string& url,
                                    engine::Callback<void()> done = {});
    // Packed films, by their paths.
    static void DownloadAvpkVideo(const std::string& path, engine::Callback<void(bool success)> done = {});
    static bool HasAvpkVideoCache(const std::string& path);

    // When the scene changes: whatever is on its way is dropped when it comes, and pictures are given back.
    static void Clear();
};

}  // namespace game
