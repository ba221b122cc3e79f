/*
 * Loads assets by type and address and shares each among all who ask for it. Begin finds or
 * creates the entry and queues a completion; Read decodes the file on a worker, and Finish, back
 * on the main thread, stores the result or has a maker build one, then runs the completions.
 * Release counts the users down through Drop, and the last one frees the asset. FindBuiltIn goes
 * its own way: it reads at once and counts no users.
 */
#include "engine/assets/assets.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/placeholder_models.h"
#include "engine/audio/audio_clip.h"
#include "engine/bundles/bundle.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"

namespace engine {

// An asset that someone has loaded, or is loading.
struct AssetEntry {
    std::type_index type;
    std::string address;
    std::shared_ptr<void> asset = {};
    // Raised by Begin and lowered by Drop. It may reach 0 while the file is still being read;
    // Finish then keeps no asset.
    int users = 0;
    bool finished = false;
    bool stands_in = false;  // for a file that there isn't
    // Completions of the loads that came before the entry was finished. Finish runs them once and
    // empties the list.
    std::vector<std::function<void()>> waiting = {};
};

namespace {

bool IsBlank(std::string_view address) {
    return address.find_first_not_of(" \t\r\n") == std::string_view::npos;
}

std::string_view WithoutSuffix(std::string_view address) {
    const size_t dot = address.rfind('.');
    const size_t slash = address.rfind('/');
    // A dot in a folder name doesn't count: "a.b/c" has no suffix. The result points into the
    // argument, so it must not outlive it.
    const bool has_suffix = dot != std::string_view::npos && (slash == std::string_view::npos || dot > slash);
    return has_suffix ? address.substr(0, dot) : address;
}

// "mainui/x" and "mainui/x.prefab" are the same template.
std::string PlainAddress(std::type_index type, std::string_view address) {
    if (type == typeid(SceneObject) && address.ends_with(".prefab")) address = WithoutSuffix(address);
    return std::string(address);
}

// "backdrop/hall@320x200" is a picture for places of that size.
struct SizedAddress {
    std::string_view address;
    Vec2 room = {};  // 0: as it is

    explicit SizedAddress(std::string_view whole) : address(whole) {
        const size_t at = whole.rfind('@');
        // The x is looked for behind the last @, so that one in the name isn't taken for it.
        // Without an @ the search starts at the end and finds nothing.
        const size_t by = whole.find('x', std::min(at, whole.size()));
        Vec2 size;
        // Both numbers are read into a local first: if either can't be read, the address stays
        // whole and room stays 0. In the example above they are "320" and "200".
        if (by == std::string_view::npos || !ParseNumber(whole.substr(at + 1, by - at - 1), size.x) ||
            !ParseNumber(whole.substr(by + 1), size.y))
            return;
        address = whole.substr(0, at);
        room = size;
    }
};

template <class Find>
const AssetFile* FindBySuffix(const std::vector<std::string>& suffixes, const std::string& address,
                              Find find) {
    if (const AssetFile* exact = find(address)) return exact;
    // The suffix is replaced, not added: "ui/icon.tga" also finds "ui/icon.png". The first suffix
    // in the list that has a file wins.
    for (const std::string& suffix : suffixes) {
        if (const AssetFile* other = find(Concat(WithoutSuffix(address), suffix))) return other;
    }
    return nullptr;
}

std::shared_ptr<void> DecodeTexture(ByteView file, std::string_view address) {
    return Texture::Decode(file, SizedAddress(address).room);
}

std::shared_ptr<void> DecodeClip(ByteView file, std::string_view) {
    std::shared_ptr<const Sound> sound = DecodeSound(file);
    return sound ? std::make_shared<AudioClip>(std::move(sound)) : nullptr;
}

// Null when there is nothing to read, or nothing that can be understood.
std::shared_ptr<void> ReadAndDecode(const AssetFile& file, std::string_view address,
                                    std::shared_ptr<void> (*decode)(ByteView, std::string_view)) {
    std::shared_ptr<void> asset;
    // Somebody waits for an answer, whatever happens.
    Guard(file.path, [&] {
        // Without an inside, path is the file itself; otherwise it's the bundle that holds it.
        const std::optional<Bytes> bytes =
            file.inside.empty() ? ReadFile(file.path) : ReadFromBundle(file.path, file.inside);
        if (bytes) asset = decode(*bytes, address);
    });
    if (!asset) {
        LogWarning("There is no good asset in ", file.path, " ", file.inside,
                   ": a placeholder takes its place");
    }
    return asset;
}

}  // namespace

Assets::Assets() : models_(std::make_unique<PlaceholderModels>()) {
    // The order of the suffixes is the order of preference. Only kinds with a decoder are read
    // from files; SceneObject gets none here, so its templates come from makers.
    kinds_[typeid(Texture)] = {.makers = {}, .suffixes = {".png", ".jpg", ".jpeg"}, .decode = &DecodeTexture};
    kinds_[typeid(AudioClip)] = {.makers = {}, .suffixes = {".ogg", ".wav"}, .decode = &DecodeClip};
    DefinePlaceholders();
}

Assets::~Assets() {
    // Loads and what they wait for hold each other.
    for (const auto& [key, entry] : entries_) entry->waiting.clear();
}

// ---- makers

void Assets::DefinePlaceholders() {
    Define<Texture>("", [this](const std::string& address) {
        NotePlaceholder(address);
        const Caption caption = show_addresses_ ? Caption::Address : Caption::None;
        return std::make_unique<Texture>(PlaceholderImage(address, caption));
    });
    Define<Texture>("engine/white", [](const std::string&) {
        Image white(8, 8);
        std::fill(white.pixels.begin(), white.pixels.end(), Pixel{255, 255, 255, 255});
        return std::make_unique<Texture>(std::move(white));
    });
    // Full in the middle, and nothing at its sides.
    Define<Texture>("engine/beam", [](const std::string&) {
        constexpr int width = 128;
        Image beam(width, 1);
        for (int x = 0; x < width; ++x) {
            // 0 in the middle and almost 1 at either end. The curve below turns it into 1 in the
            // middle, 0.5 halfway and nearly 0 at the ends, without a crease. Only the alpha
            // changes; the colour stays white.
            const float side = std::abs(2 * (static_cast<float>(x) + 0.5f) / width - 1);
            const float light = (1 - side) * (1 - side) * (1 + 2 * side);
            beam.pixels[static_cast<size_t>(x)] = {255, 255, 255, static_cast<uint8_t>(255 * light)};
        }
        return std::make_unique<Texture>(std::move(beam));
    });
    Define<AudioClip>("", [this](const std::string& address) {
        NotePlaceholder(address);
        return AudioClip::Silence(1);
    });
    DefineTemplate("", [this](SceneObject& root, const std::string& address) {
        NotePlaceholder(address);
        models_->BuildFigure(root, address, show_addresses_ ? Caption::Address : Caption::None);
    });
    // The slash at the end makes each of these a family: FindMaker uses it for everything below
    // the folder that has no closer maker.
    for (const char* effects : {"fx/", "FX/"}) {
        DefineTemplate(effects, [this](SceneObject& root, const std::string& address) {
            NotePlaceholder(address);
            models_->BuildEffect(root, address);
        });
    }
}

void Assets::NotePlaceholder(const std::string& address) const {
    if (show_addresses_) LogInfo("No art for ", address);
}

void Assets::AddMaker(std::type_index type, std::string address, AnyMaker make) {
    // Stored under the same plain address that Begin and FindBuiltIn look for. A second maker for
    // an address replaces the first.
    kinds_[type].makers[PlainAddress(type, address)] = std::move(make);
}

bool Assets::HasTemplate(std::string_view address) const {
    const auto templates = kinds_.find(typeid(SceneObject));
    // Asks only for a maker of exactly this address; one that FindMaker would reach through a
    // folder doesn't count.
    return templates != kinds_.end() &&
           templates->second.makers.contains(PlainAddress(typeid(SceneObject), address));
}

std::vector<std::string> Assets::TemplateAddresses() const {
    std::vector<std::string> addresses;
    const auto templates = kinds_.find(typeid(SceneObject));
    if (templates == kinds_.end()) return addresses;
    // These are the keys of the makers, so folders such as "fx/" are among them.
    for (const auto& [address, maker] : templates->second.makers) addresses.push_back(address);
    return addresses;
}

void Assets::DefineTemplate(std::string address, TemplateBuilder build) {
    AddMaker(typeid(SceneObject), std::move(address),
             [this, build = std::move(build)](const std::string& wanted) {
                 // Templates live below one inactive object, which is made when the first of them
                 // is needed.
                 if (!templates_) {
                     templates_ = SceneObject::Make("templates", Object());
                     templates_->SetActive(false);
                 }
                 // Without a slash, rfind gives npos, and npos + 1 is 0: the whole address becomes
                 // the name.
                 SceneObject& root = SceneObject::Make(wanted.substr(wanted.rfind('/') + 1), *templates_);
                 // Owns the template before build runs, so that one whose building throws is
                 // destroyed again. The deleter goes through a Ref, because the scene may have
                 // destroyed the object earlier.
                 const std::shared_ptr<void> made(&root, [made = Ref(root)](void*) {
                     if (made) made->DestroyNow();
                 });
                 build(root, wanted);
                 return made;
             });
}

const Assets::AnyMaker* Assets::FindMaker(const Kind& kind, std::string_view address) const {
    const auto find = [&](std::string_view name) {
        const auto found = kind.makers.find(name);
        return found != kind.makers.end() ? &found->second : nullptr;
    };
    if (const AnyMaker* own = find(address)) return own;
    const std::string_view stem = WithoutSuffix(address);
    // "hero_low.png" gets the maker of "hero.png" when it has none of its own. This comes before
    // the folders, as it's the closer match.
    if (stem.ends_with("_low")) {
        const std::string full = Concat(stem.substr(0, stem.size() - 4), address.substr(stem.size()));
        if (const AnyMaker* own = find(full)) return own;
    }
    // From the nearest folder outwards: "a/b/c" tries "a/b/" and then "a/". The search stops at a
    // slash in first place, since end - 1 would wrap around there.
    for (size_t end = address.rfind('/'); end != std::string_view::npos && end > 0;
         end = address.rfind('/', end - 1)) {
        if (const AnyMaker* family = find(address.substr(0, end + 1))) return family;
    }
    return find("");
}

Assets::Asset Assets::Make(std::type_index type, const std::string& address) {
    const AnyMaker* found = FindMaker(kinds_[type], address);
    if (!found) return nullptr;
    const AnyMaker make = *found;  // it may define others
    Asset asset;
    Guard(Concat("maker of ", address), [&] { asset = make(address); });
    return asset;
}

// ---- loading

void Assets::Begin(std::type_index type, const std::shared_ptr<AssetLoad>& load, Deliver deliver) {
    if (IsBlank(load->Address())) return;
    if (load->Address() == "empty") {
        MainThread::Post([load] { load->Succeed(); });
        return;
    }
    const std::string address = PlainAddress(type, load->Address());
    // The type is part of the key, so a texture and a sound at one address don't share an entry.
    std::shared_ptr<AssetEntry>& entry = entries_[{type, address}];
    const bool is_new = !entry;
    if (is_new) entry = std::make_shared<AssetEntry>(AssetEntry{type, address});
    ++entry->users;
    load->entry_ = entry;

    // The completion holds the load, so it's answered even if the caller has dropped his pointer.
    // The release is checked first, because the asset may well be there for other users.
    auto complete = [load, deliver = std::move(deliver)] {
        void* const asset = load->entry_->asset.get();
        if (!load->Valid()) return load->Fail("released before it was loaded");
        if (!asset) return load->Fail(Concat("nothing makes ", load->Address()));
        // Delivery may throw, as that of Instantiate does when the parent is gone; the load then
        // fails, but is still answered.
        const bool delivered = Guard(load->Address(), [&] { deliver(asset); });
        delivered ? load->Succeed() : load->Fail("it could not be put to use");
    };
    if (entry->finished) {
        MainThread::Post(std::move(complete));
    } else {
        entry->waiting.push_back(std::move(complete));
    }
    // Only the first load starts the reading; the others wait at the same entry.
    if (is_new) Read(entry);
}

const AssetFile* Assets::FindFile(std::type_index type, const std::string& address) {
    const Kind& kind = kinds_[type];
    if (!kind.decode) return nullptr;
    // The catalogue knows no sizes: the "@320x200" is cut off to find the file, and DecodeTexture
    // reads it again from the full address.
    const std::string plain(SizedAddress(address).address);
    const AssetFile* const file =
        FindBySuffix(kind.suffixes, plain, [&](std::string_view name) { return catalogue_.Find(name); });
    const bool is_due = file && !file->inside.empty() && !FileExists(file->path);  // its bundle is to come
    return is_due ? nullptr : file;
}

bool Assets::IsLoading() const {
    return std::any_of(entries_.begin(), entries_.end(),
                       [](const auto& entry) { return !entry.second->finished; });
}

void Assets::NoteNewFiles() {
    // Whoever holds a stand-in keeps it until he lets go.
    std::erase_if(entries_, [&](const auto& entry) {
        return entry.second->stands_in && FindFile(entry.second->type, entry.second->address);
    });
    new_files.Raise();
}

void Assets::Read(const std::shared_ptr<AssetEntry>& entry) {
    const AssetFile* file = FindFile(entry->type, entry->address);
    if (!file) {
        MainThread::Post([self = Ref(this), entry] {
            if (self) self->Finish(entry, nullptr);
        });
        return;
    }
    WorkerPool::Shared().Post(
        [self = Ref(this), entry, file = *file, decode = kinds_[entry->type].decode]() mutable {
            // Copied because the entry is moved into the inner lambda before ReadAndDecode runs.
            // The decoding happens while that lambda is being built, thus still on the worker;
            // only Finish runs on the main thread.
            const std::string address = entry->address;
            MainThread::Post([self, entry = std::move(entry), asset = ReadAndDecode(file, address, decode)] {
                if (self) self->Finish(entry, asset);
            });
        });
}

void Assets::Finish(const std::shared_ptr<AssetEntry>& entry, Asset asset) {
    // Must come before the next line, which moves the asset away.
    entry->stands_in = !asset;
    if (entry->users > 0) entry->asset = asset ? std::move(asset) : Make(entry->type, entry->address);
    entry->finished = true;
    // What has failed, or is not wanted any more, is tried anew by the next load.
    if (!entry->asset) Forget(entry);
    // The list is emptied before the calls, so a completion may load or release without disturbing
    // this loop. It also parts the entry from the loads, which hold each other until then.
    for (const auto& complete : std::exchange(entry->waiting, {})) complete();
}

void Assets::Drop(const std::shared_ptr<AssetEntry>& entry) {
    // An unfinished entry stays, even without users: a load that comes before Finish can still
    // join it, and otherwise Finish forgets it.
    if (--entry->users > 0 || !entry->finished) return;
    Forget(entry);
    // Released loads keep their pointer to the entry, so the asset has to be let go here and not
    // with the entry.
    entry->asset.reset();
}

void Assets::Forget(const std::shared_ptr<AssetEntry>& entry) {
    const auto present = entries_.find({entry->type, entry->address});
    // After NoteNewFiles another entry may stand under the same key; the comparison keeps an old
    // one from removing it.
    if (present != entries_.end() && present->second == entry) entries_.erase(present);
}

std::shared_ptr<Loaded<SceneObject>> Assets::Instantiate(const std::string& address, SceneObject* parent) {
    auto load = std::make_shared<Loaded<SceneObject>>(*this, address);
    Begin(typeid(SceneObject), load,
          [load = load.get(), had_parent = parent != nullptr, parent = Ref(parent)](void* asset) {
              // A parent that was destroyed during the loading must not pass for none at all,
              // which is allowed.
              if (had_parent && !parent) Throw(ErrorKind::NullReference, "its parent is gone");
              // The shared asset is the template; each load gets a copy of its own, which Release
              // destroys.
              SceneObject& instance = SceneObject::Copy(*static_cast<SceneObject*>(asset), parent.Get());
              load->result_ = load->instance_ = instance;
          });
    return load;
}

void* Assets::FindBuiltIn(std::type_index type, const std::string& path) {
    if (IsBlank(path)) return nullptr;
    const std::string address = PlainAddress(type, path);
    // A slot that stays null is tried again by the next call; anything else is kept and returned
    // at once.
    Asset& asset = built_in_[{type, address}];
    if (asset) return asset.get();

    if (!built_in_files_) {
        built_in_files_ = std::make_unique<AssetFiles>(ListAssetFiles(PackagedFolder() + "/resources"));
    }
    const Kind& kind = kinds_[type];
    const AssetFile* file = FindBySuffix(kind.suffixes, address, [&](std::string_view name) {
        const auto found = built_in_files_->find(name);
        return found != built_in_files_->end() ? &found->second : nullptr;
    });
    if (file && kind.decode) asset = ReadAndDecode(*file, address, kind.decode);
    // The maker steps in both when there's no file and when the file can't be decoded.
    if (!asset) asset = Make(type, address);
    return asset.get();
}

// ---- handles

AssetLoad::AssetLoad(Assets& assets, std::string address) : assets_(assets), address_(std::move(address)) {}

bool AssetLoad::StandsIn() const {
    return entry_ && entry_->finished && entry_->stands_in;
}

void* AssetLoad::WhatIsThere() const {
    return Valid() && entry_ && entry_->finished ? entry_->asset.get() : nullptr;
}

void AssetLoad::Release() {
    // Set before anything else: a second call returns here, and a load still on its way fails when
    // its completion sees it.
    if (std::exchange(released_, true)) return;
    if (instance_) instance_->Destroy();
    if (entry_ && assets_) assets_->Drop(entry_);
}

}  // namespace engine
