/*
 * Puts pictures, scene objects and films in their places, though they may arrive late and out of
 * order. A request takes a new number from the one Requests component and leaves it in the
 * LatestRequest of its target; what arrives is used only if that number still stands there and is
 * newer than the last Clear. Requests for pictures by address begin in BeginPicture, which brings
 * the layout back when the address changes, and Show puts the texture in. The place owns that
 * texture, while Requests remembers it weakly. Films have no numbers: FilmRequest swaps its
 * handlers on the player.
 */
#include "app/assets/download_sync_keeper.h"

#include <map>
#include <memory>
#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/assets/passing_pictures.h"
#include "app/films/avpk_sources.h"
#include "base/storage/download_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "config/constants/define.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "engine/animation/figure.h"
#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/core/log.h"
#include "engine/video/video_player.h"

namespace game {

using engine::Callback;
using engine::Picture;
using engine::Ref;
using engine::SceneObject;
using engine::Texture;
using tolvi::DownLoadManager;

namespace {

using Instance = AddressablesAssetUtils::Instance;

// What a place shows, or will. It ends with the place.
class LatestRequest : public engine::Component {
  public:
    LatestRequest() = default;
    // Only the base is copied. With the members copied too, two places would hold one instance and
    // both would release it.
    LatestRequest(const LatestRequest& other) : Component(other) {}  // a copy has asked for nothing

    static LatestRequest& Of(SceneObject& object) { return object.GetOrAdd<LatestRequest>(); }

    // 0 until the first request. BeginPicture relies on that to know that the layout is still
    // untouched.
    int64_t number = 0;
    std::string shown;  // address of a picture
    // This keeps the texture alive: the picture gets a mere Ref, and Requests has weak pointers.
    std::shared_ptr<Texture> texture;
    std::string about;             // address of what is seen, which may stand in for it
    engine::Sprite layout_sprite;  // what was there before the first one
    engine::Color layout_tint;
    Instance instance;

    // Art at this address takes the place of what is seen as soon as the device has it, unless something else
    // has been asked for by then.
    void AwaitArt(const std::string& address, DownloadSyncKeeper::Size size) {
        // Once art_ holds an address, later calls only replace it, so the handler isn't added
        // again.
        if (art_.empty())
            engine::Assets::Current().new_files.Add(engine::Bind<&LatestRequest::OnNewFiles>(this));
        art_ = address;
        art_size_ = size;
        // The number that the request just made has left here. A later request changes number,
        // which calls off this wait.
        art_number_ = number;
    }

    void ReleaseInstance() {
        // The member is emptied before the release, so a second call finds nothing to give back.
        if (instance) std::exchange(instance, nullptr)->Release();
    }
    void OnDestroy() override { ReleaseInstance(); }

  private:
    void OnNewFiles() {
        // New files may be of any kind, so this is asked each time until the art itself is there.
        if (number != art_number_ || !engine::Assets::Current().HasFile<Texture>(art_)) return;
        // ShowAsset takes a new number on the way, say 8 after 7, so later events no longer match
        // art_number_. The path is passed as a copy because the call takes a reference, and
        // AwaitArt writes to art_.
        DownloadSyncKeeper::SetAddressableRawImage(Object().Get<Picture>(), std::string(art_), art_size_);
    }

    std::string art_;
    DownloadSyncKeeper::Size art_size_ = DownloadSyncKeeper::Size::Kept;
    int64_t art_number_ = 0;
};

// Textures that several pictures may show, and the number of the latest request.
class Requests : public engine::Component {
  public:
    static Requests& Current() { return engine::KeptComponent<Requests>(); }

    // A request is known by its number, which none before the last Clear has.
    int64_t Begin(LatestRequest& place) { return place.number = ++last_; }
    // Fails in three cases: the place is gone, it has been asked for something newer, or Clear has
    // come in between. If Clear runs after request 5, cleared_ is 5: an answer to request 4 is
    // refused, and the next request is number 6.
    bool IsLatest(const Ref<LatestRequest>& place, int64_t number) const {
        return place && place->number == number && number > cleared_;
    }
    void Clear() {
        // last_ isn't set back, since a reused number would let an old answer pass for a new one.
        cleared_ = last_;
        // Places that are gone are skipped, having released their instance in OnDestroy. One that
        // is listed twice does no harm, as its second release does nothing.
        for (const Ref<LatestRequest>& place : std::exchange(holding_, {})) {
            if (place) place->ReleaseInstance();
        }
        // Pictures that are still seen keep their textures through their places. Only the sharing
        // ends: the next request for the same address decodes its file again.
        textures_.clear();
        placeholders_.clear();
        // If the old objects lasted until the end of the frame, PlaceOf could still find them and
        // hand them to the new battle.
        if (heroes_) heroes_->DestroyNow();  // the next battle may begin in this frame
    }

    // An object that stands for a hero in battle, as long as the battle lasts.
    SceneObject& PlaceOf(int32_t hero_smid) {
        // Made when first needed, and again after Clear has destroyed it. The hero with id 12 gets
        // a child named "12", which later calls find by that name.
        if (!heroes_) heroes_ = SceneObject::Make("heroes", Object());
        const std::string name = std::to_string(hero_smid);
        SceneObject* place = heroes_->Find(name);
        return place ? *place : SceneObject::Make(name, *heroes_);
    }

    void Hold(LatestRequest& place, const Instance& instance) {
        // Overwrites without releasing, so the place must have given up its former instance.
        // SetUrlUnsafeGameObject does that before it asks.
        place.instance = instance;
        // Places that have gone are taken out here, or the list would grow until the next Clear.
        std::erase_if(holding_, [](const Ref<LatestRequest>& held) { return !held; });
        holding_.push_back(&place);
    }

    std::shared_ptr<Texture> PlaceholderOf(const std::string& name) {
        return Shared(placeholders_[name],
                      [&] { return std::make_unique<Texture>(engine::PlaceholderImage(name)); });
    }
    // Null for what is no picture.
    std::shared_ptr<Texture> TextureOf(const std::string& url, engine::ByteView file) {
        // While a picture still holds the texture of this address, the file isn't decoded at all.
        // A failed decoding leaves the entry empty, so the next call tries again.
        return Shared(textures_[url], [&] { return Texture::Decode(file); });
    }

  private:
    // The texture that others still show, or a new one.
    template <class Make>
    static std::shared_ptr<Texture> Shared(std::weak_ptr<Texture>& known, Make make) {
        std::shared_ptr<Texture> texture = known.lock();
        // Assigned from right to left: texture becomes the owner first, as the weak pointer alone
        // would let the new texture go at once.
        if (!texture) known = texture = make();
        return texture;
    }

    int64_t last_ = 0;
    // Requests up to this number no longer count.
    int64_t cleared_ = 0;
    // Places that were given an instance since the last Clear. They may be destroyed before it,
    // hence Ref.
    std::vector<Ref<LatestRequest>> holding_;
    // An entry may outlast its texture. It is then filled anew by Shared, or removed by Clear.
    std::map<std::string, std::weak_ptr<Texture>> textures_, placeholders_;
    Ref<SceneObject> heroes_;
};

// Also the mark of a waiting picture: ShowPlaceholder and IsColoredIcon recognise the notice by
// this name.
constexpr std::string_view notice = "download";

// In place of what the picture has shown, which has to be asked for again.
void ShowNotice(Picture& picture, LatestRequest& place) {
    place.shown.clear();
    picture.SetSprite({.name = std::string(notice)});
}

// The layout has put an icon there, with a colour that isn't meant for pictures.
bool IsColoredIcon(const Picture& picture) {
    const std::string& icon = picture.CurrentSprite().name;
    // A default colour counts as no tint, so a named icon in that colour is not a coloured one.
    return !icon.empty() && icon != notice && picture.Tint() != engine::Color();
}

// Begins a request for a picture. What is seen of another thing goes at once.
int64_t BeginPicture(Picture& picture, LatestRequest& place, const std::string& url) {
    // Only before the first request is the layout's own sprite there. Saved any later, a loaded
    // picture could be taken for it.
    if (place.number == 0) {
        place.layout_sprite = picture.CurrentSprite();
        place.layout_tint = picture.Tint();
    }
    // With "a.png" seen and "b.png" asked for, the layout comes back while b loads. Asking for
    // "a.png" again leaves it in view, so nothing flickers.
    if (!place.about.empty() && place.about != url) {
        place.shown.clear();
        place.about.clear();
        picture.SetSprite(place.layout_sprite);
        picture.SetTint(place.layout_tint);
    }
    // Comes last, because it sets the number that the first check looks at.
    return Requests::Current().Begin(place);
}

// An icon may have taken its place meanwhile.
bool IsShown(const Picture& picture, const LatestRequest& place, const std::string& url) {
    // The address alone isn't enough, since other code may have set a sprite on the picture. The
    // texture in it must still be the one that the place owns.
    return place.shown == url && picture.CurrentSprite().texture.Get() == place.texture.get();
}

// Doesn't touch shown. SetPicture and ShowAsset set it beforehand, ShowFile empties it.
void Show(const Ref<Picture>& picture, const std::shared_ptr<Texture>& texture, DownloadSyncKeeper::Size size,
          const std::string& about) {
    // Has to come before SetTexture, which replaces the sprite that IsColoredIcon looks at.
    if (IsColoredIcon(*picture)) picture->SetTint({});
    LatestRequest& place = LatestRequest::Of(picture->Object());
    place.texture = texture;
    place.about = about;
    picture->SetTexture(Ref<Texture>(texture.get()));
    if (size == DownloadSyncKeeper::Size::Native) picture->UseNativeSize();
}

// What is no picture changes nothing. Answers whether it is one.
bool ShowFile(const Ref<Picture>& picture, engine::ByteView file, DownloadSyncKeeper::Size size,
              const std::string& about) {
    // Decoded without TextureOf, whose shared texture could be from an earlier file of the same
    // address.
    const std::shared_ptr<Texture> texture = Texture::Decode(file);
    if (!texture) return false;
    // Left empty so that SetUrlRawImage doesn't take this for its own picture and skip the
    // request.
    LatestRequest::Of(picture->Object()).shown.clear();
    Show(picture, texture, size, about);
    return true;
}

// What is no picture doesn't stay on the device: the next request fetches it again.
void DropFile(const std::string& url) {
    // The caller doesn't say which way the file came: SetUrlRawImage stores in the first cache,
    // SetAddressableRawImage in the second.
    PassingPictures::Instance().ClearCache(url);
    ImageMainfestConfigManager::Instance().imageFileCacheManager.ClearCache(url);
}

// There is no such picture: what stands in for it is always the same. A name that says nothing leaves what
// the layout has put there, and a coloured icon stays.
void ShowPlaceholder(const Ref<Picture>& picture, const std::string& url, const std::string& name) {
    const bool is_waiting = picture->CurrentSprite().name == notice;
    // A notice has to go in any case, or the picture would seem to be loading for good. Otherwise
    // a coloured icon stays, and so does the layout when the name gives no icon.
    if (!is_waiting && (IsColoredIcon(*picture) || engine::IconNamedIn(name).empty())) return;
    // The address is noted as what is seen, so a request for another one removes the placeholder.
    Show(picture, Requests::Current().PlaceholderOf(name), DownloadSyncKeeper::Size::Kept, url);
}

// The name says what may stand in for it. `begin` starts the download for a callback; `unpack` makes the file
// of a picture out of what came.
template <class Begin, class Unpack>
void SetPicture(const Ref<Picture>& picture, const std::string& url, const std::string& name,
                DownloadSyncKeeper::Size size, DownloadSyncKeeper::Meanwhile meanwhile, Callback<void()> done,
                Begin begin, Unpack unpack) {
    if (!picture) return;
    LatestRequest& place = LatestRequest::Of(picture->Object());
    const int64_t number = BeginPicture(*picture, place, url);
    if (IsShown(*picture, place, url)) return;
    // Only after the check above, so that a picture which is already right isn't covered.
    if (meanwhile == DownloadSyncKeeper::Meanwhile::Notice) ShowNotice(*picture, place);
    // The answer may come within this call, as it does for a host without pictures, so the number
    // and the notice have to be set by now. Picture and place are held as Refs because either may
    // be gone when it comes.
    begin([picture, request = Ref<LatestRequest>(place), number, url, name, size, done, unpack](
              const std::string&, const tolvi::DownloadedData& data) {
        if (!picture || !Requests::Current().IsLatest(request, number)) return;
        const std::shared_ptr<Texture> texture =
            data ? Requests::Current().TextureOf(url, unpack(*data)) : nullptr;
        if (!texture) {
            // Without data nothing has arrived, so there is no file to drop.
            if (data) DropFile(url);
            // done doesn't run here; it is only for the picture itself.
            return ShowPlaceholder(picture, url, name);
        }
        request->shown = url;
        Show(picture, texture, size, url);
        if (done) done();
    });
}

// Art that is on the device already. It stays as long as a picture shows it.
void ShowAsset(const Ref<Picture>& picture, const std::string& url, const std::string& address,
               DownloadSyncKeeper::Size size) {
    LatestRequest& place = LatestRequest::Of(picture->Object());
    const int64_t number = BeginPicture(*picture, place, url);
    if (IsShown(*picture, place, url)) return;
    const auto load = engine::Assets::Current().Load<Texture>(address);
    const auto show = [picture, request = Ref<LatestRequest>(place), number, url, size,
                       load](Texture* asset) {
        // The pointer doesn't delete the asset but releases its load. It is made before the checks
        // so that each way out releases; a shared_ptr runs its deleter for a null asset as well.
        const std::shared_ptr<Texture> texture(asset, [load](Texture*) { load->Release(); });
        if (!picture || !texture || !Requests::Current().IsLatest(request, number)) return;
        request->shown = url;
        Show(picture, texture, size, url);
    };
    // Only one of the two ways may run, because each run of show releases the load once.
    if (const Ref<Texture> early = load->Early()) return show(early.Get());
    load->WhenDone([show, load] { show(load->Result().Get()); });
}

}  // namespace

void DownloadSyncKeeper::SetUrlRawImage(const Ref<Picture>& picture, const std::string& url, Size size,
                                        Meanwhile meanwhile, Callback<void()> done) {
    // The name is what follows the last slash: "x/y/hero.png" gives "hero.png". Without a slash,
    // npos + 1 is 0 and the whole address is the name.
    SetPicture(
        picture, url, url.substr(url.rfind('/') + 1), size, meanwhile, std::move(done),
        [&](auto arrived) {
            DownLoadManager::Instance().DownloadFiles(url, PassingPictures::Instance(), std::move(arrived));
        },
        [](const engine::Bytes& file) { return file; });
}

void DownloadSyncKeeper::SetAddressableRawImage(const Ref<Picture>& picture, const std::string& path,
                                                Size size, Meanwhile meanwhile) {
    // A content host without pictures need not be asked for each of them.
    const auto published = ImageMainfestConfigManager::Instance().GetConfgVO();
    // Without a list it isn't known what there is, so pictures are asked for. Only a list that has
    // no files rules them out.
    const bool has_pictures = !published || !published->files.Empty();
    // Also the identity of art from the device, so both ways recognise the same picture as already
    // shown.
    const std::string url = DEFINE::CDN_IMAGE_URL() + path;
    if (picture && engine::Assets::Current().HasFile<Texture>(path))
        return ShowAsset(picture, url, path, size);
    SetPicture(
        picture, url, path, size, meanwhile, {},
        [&](auto arrived) {
            // Answers at once with nothing, which leads straight to ShowPlaceholder.
            if (!has_pictures) return arrived(url, nullptr);
            DownLoadManager::Instance().DownloadFiles(
                url, ImageMainfestConfigManager::Instance().imageFileCacheManager, std::move(arrived));
        },
        [](const engine::Bytes& file) { return DownLoadManager::UnscramblePicture(file); });
    // Must follow SetPicture, whose number AwaitArt notes. Before it, the wait would be tied to
    // the previous request and never come true.
    if (picture) LatestRequest::Of(picture->Object()).AwaitArt(path, size);
}

void DownloadSyncKeeper::SetAddressableRawImage(const Ref<Picture>& picture, const std::string& path,
                                                const StandIn& icon) {
    if (!picture) return;
    LatestRequest& place = LatestRequest::Of(picture->Object());
    const std::string url = DEFINE::CDN_IMAGE_URL() + path;
    // Skipped for the same address, so a picture that is already there isn't covered by its icon
    // again.
    if (place.about != url) {
        BeginPicture(*picture, place, url);
        // Noted before anything has arrived: the other overload calls BeginPicture once more,
        // finds the same address and so leaves the icon in place.
        place.about = url;
        picture->SetSprite({.name = icon.name});
        picture->SetTint(icon.color);
    }
    SetAddressableRawImage(picture, path);
}

void DownloadSyncKeeper::SetNoticeUrlRawImage(const Ref<Picture>& picture, const std::string& url, Size size,
                                              Meanwhile meanwhile, Callback<void()> done) {
    if (!picture) return;
    LatestRequest& place = LatestRequest::Of(picture->Object());
    // No look at IsShown follows, unlike in SetPicture, so the same address is loaded again too.
    const int64_t number = BeginPicture(*picture, place, url);
    if (meanwhile == Meanwhile::Notice) ShowNotice(*picture, place);
    DownLoadManager::Instance().DownloadFiles(
        url, PassingPictures::Instance(),
        [picture, request = Ref<LatestRequest>(place), number, size, url, done](
            const std::string&, const tolvi::DownloadedData& data) {
            if (!picture || !Requests::Current().IsLatest(request, number)) return;
            // When nothing came, the picture stays as it is. When something came that can't be
            // decoded, its file is dropped.
            if (data && !ShowFile(picture, *data, size, url)) DropFile(url);
            if (done) done();
        });
}

void DownloadSyncKeeper::SetImageByBytes(const Ref<Picture>& picture, engine::ByteView file, Size size) {
    if (!picture) return;
    // Nothing is awaited here, but the new number keeps an earlier download from replacing this
    // picture later.
    Requests::Current().Begin(LatestRequest::Of(picture->Object()));
    // The text stands where an address would. It equals none, so the next request for an address
    // treats the picture as another thing and takes it off.
    ShowFile(picture, file, size, "a file");
}

void DownloadSyncKeeper::SetUrlGameObejct(SceneObject& parent, const std::string& url,
                                          Callback<void(SceneObject&)> done, Callback<void()> failed) {
    LatestRequest& place = LatestRequest::Of(parent);
    const int64_t number = Requests::Current().Begin(place);
    AddressablesAssetUtils::LoadResourceAndInstantiate(
        url, [request = Ref<LatestRequest>(place), number, done, failed](SceneObject* object) {
            // An outdated object has been made all the same and would stay in the scene, so it is
            // destroyed. Neither done nor failed runs for it.
            if (!Requests::Current().IsLatest(request, number)) {
                if (object) object->Destroy();
            } else if (object) {
                if (done) done(*object);
            } else if (failed) {
                failed();
            }
        });
}

void DownloadSyncKeeper::SetUrlUnsafeGameObject(SceneObject& parent, const std::string& url,
                                                Callback<void(SceneObject&)> done, Callback<void()> failed) {
    LatestRequest& place = LatestRequest::Of(parent);
    // Given up before the loading begins, so the place is empty until the new instance arrives.
    place.ReleaseInstance();
    const int64_t number = Requests::Current().Begin(place);
    AddressablesAssetUtils::UnsafeLoadResourceAndInstantiate(
        url, [request = Ref<LatestRequest>(place), number, done, failed](const Instance& instance) {
            const bool is_latest = Requests::Current().IsLatest(request, number);
            // The handle is released even if it has no object. failed is only for the latest
            // request, done for the latest one that succeeded.
            if (!is_latest || !instance->Result()) {
                instance->Release();
                if (is_latest && failed) failed();
                return;
            }
            // Held before done runs, so that done can already clear the place, as the version for
            // heroes does.
            Requests::Current().Hold(*request, instance);
            if (done) done(*instance->Result());
        });
}

void DownloadSyncKeeper::UnsafeClearGameObject(SceneObject& parent) {
    // Takes no number, so a request that is still on its way counts when it arrives.
    LatestRequest::Of(parent).ReleaseInstance();
}

void DownloadSyncKeeper::SetUrlSpine(SceneObject& parent, const std::string& url,
                                     const std::string& animname) {
    SetUrlGameObejct(parent, url, [place = Ref(parent), animname](SceneObject& object) {
        // The parent is still there: IsLatest has just found the component that sits on it.
        object.SetParent(place.Get());
        auto* figure = object.Get<engine::Figure>();
        if (figure && animname != DEFINE::EMPTY && figure->HasAnimation(animname))
            figure->Play(animname, engine::Wrap::Loop);
    });
}

// ---- heroes in battle

namespace {

bool IsOnField(int32_t hero_smid) {
    return BasicHeroManager::Instance().GetHero(hero_smid) != nullptr;
}

}  // namespace

void DownloadSyncKeeper::SetIngameHeroGameObejct(int32_t hero_smid, const std::string& url,
                                                 Callback<void(SceneObject&)> done) {
    // Requests for one hero share a place, so the later one wins even if the two are for different
    // things.
    SetUrlGameObejct(Requests::Current().PlaceOf(hero_smid), url, [hero_smid, done](SceneObject& object) {
        // Looked up on arrival, since the hero may have left while the object was loading.
        if (!IsOnField(hero_smid)) return object.Destroy();
        if (done) done(object);
    });
}

void DownloadSyncKeeper::SetIngameHeroUnsafeGameObject(int32_t hero_smid, const std::string& url,
                                                       Callback<void(SceneObject&)> done) {
    SetUrlUnsafeGameObject(Requests::Current().PlaceOf(hero_smid), url,
                           [hero_smid, done](SceneObject& object) {
                               // The place holds the instance by now, so it is released through
                               // the place. Destroying the object alone would leave its handle
                               // unreleased.
                               if (!IsOnField(hero_smid)) return UnsafeClearIngameHeroGameObject(hero_smid);
                               if (done) done(object);
                           });
}

void DownloadSyncKeeper::UnsafeClearIngameHeroGameObject(int32_t hero_smid) {
    UnsafeClearGameObject(Requests::Current().PlaceOf(hero_smid));
}

// ---- films

namespace {

// What a player waits for. The latest film counts.
class FilmRequest : public engine::Component {
  public:
    void Begin(engine::VideoPlayer& player, const std::string& url, Callback<void()> done) {
        // Takes the handlers off first, so they aren't on the player twice. The done of a film
        // that is replaced never runs.
        End();
        player_ = player;
        done_ = std::move(done);
        player.target = nullptr;
        // The handlers and settings are in place before Prepare, so an early answer isn't missed.
        player.prepared.Add(engine::Bind<&FilmRequest::Finish>(this));
        player.failed.Add(engine::Bind<&FilmRequest::Fail>(this));
        player.source = url;
        player.play_on_show = true;
        player.Prepare();
    }

  private:
    void End() {
        if (!player_) return;
        player_->prepared.Remove(engine::Bind<&FilmRequest::Finish>(this));
        player_->failed.Remove(engine::Bind<&FilmRequest::Fail>(this));
    }
    void Finish() {
        // The handlers go before done is called, so one request answers only once.
        End();
        // Moved out first, because done may begin the next film, which stores a new callback in
        // done_.
        if (const Callback<void()> done = std::exchange(done_, {})) done();
    }
    void Fail(const std::string&) {
        player_->target = nullptr;
        player_->Stop();
        // Failure ends like success, and done isn't told which it was.
        Finish();
    }

    Ref<engine::VideoPlayer> player_;
    Callback<void()> done_;
};

}  // namespace

void DownloadSyncKeeper::SetUrlVideo(engine::VideoPlayer& player, const std::string& name,
                                     Callback<void()> done) {
    SetAbsoluteUrlVideo(player, DEFINE::URL_VIDEO() + name, std::move(done));
}

void DownloadSyncKeeper::SetAbsoluteUrlVideo(engine::VideoPlayer& player, const std::string& url,
                                             Callback<void()> done) {
    // A player's object has one FilmRequest, so a new film replaces the one it was waiting for.
    player.Object().GetOrAdd<FilmRequest>().Begin(player, url, std::move(done));
}

void DownloadSyncKeeper::DownloadAvpkVideo(const std::string& path, Callback<void(bool success)> done) {
    // An empty path fails at once, within the call, and asks for no download.
    if (path.empty()) {
        if (done) done(false);
        return;
    }
    DownLoadManager::Instance().DownloadFiles(
        VideoAvpkSource::ToAvpkUrl(path), ImageMainfestConfigManager::Instance().avpkFileCacheManager,
        [done](const std::string& url, const tolvi::DownloadedData& data) {
            if (!data) engine::LogWarning("[DownloadAvpkVideo] download failed: ", url);
            if (done) done(data != nullptr);
        });
}

bool DownloadSyncKeeper::HasAvpkVideoCache(const std::string& path) {
    // The key is made by the same ToAvpkUrl as in DownloadAvpkVideo; with another one, a stored
    // film wouldn't be found.
    return !path.empty() && ImageMainfestConfigManager::Instance().avpkFileCacheManager.HasCache(
                                VideoAvpkSource::ToAvpkUrl(path));
}

// ---- all of it

void DownloadSyncKeeper::Clear() {
    // Downloads aren't stopped; their answers are refused by IsLatest when they come. Films are
    // not affected, since FilmRequest and DownloadAvpkVideo don't use Requests.
    Requests::Current().Clear();
}

}  // namespace game
