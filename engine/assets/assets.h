#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/assets/asset_load.h"
#include "engine/assets/catalogue.h"
#include "engine/core/bytes.h"
#include "engine/core/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/kept_component.h"

namespace engine {

class PlaceholderModels;

// Gives textures, sounds, templates of objects and whatever else has a maker, by address.
//
// A file of the catalogue comes first; a texture may be a PNG or JPEG file and a sound any that DecodeSound
// reads, whatever suffix the address names. Where there is none, the maker that fits the address best makes
// the asset. The built-in makers answer for every address: a tile with an icon, a second of silence, a small
// figure, and a burst below "fx/".
//
// "backdrop/hall@320x200" is that texture for places of so many pixels, and takes no more memory than they
// need.
class Assets : public Component {
  public:
    Assets();
    ~Assets() override;
    Assets(const Assets&) = delete;

    static Assets& Current() { return KeptComponent<Assets>(); }

    // To be initialised before anything is loaded from files.
    Catalogue& Files() { return catalogue_; }

    // ---- makers. An address that ends in "/" stands for everything below it, and "" for everything. The
    // longest one that fits counts, and the latest of the same; "x_low" is made like "x" unless it has a
    // maker.
    template <class T>
    using Maker = std::function<std::unique_ptr<T>(const std::string& address)>;
    template <class T>
    void Define(std::string address, Maker<T> make) {
        AddMaker(typeid(T), std::move(address), [make = std::move(make)](const std::string& wanted) {
            return std::shared_ptr<T>(make(wanted));
        });
    }
    // Fills the hidden object that is copied for each instance: components must be copyable, and follow their
    // references in OnCopied.
    using TemplateBuilder = std::function<void(SceneObject& root, const std::string& address)>;
    void DefineTemplate(std::string address, TemplateBuilder build);
    // Whether there is one for this very address.
    bool HasTemplate(std::string_view address) const;
    // The addresses of all templates.
    std::vector<std::string> TemplateAddresses() const;

    // ---- loading: always later, also what is there already. A blank address does nothing, and never
    // completes; "empty" means that no asset is wanted, and succeeds without one.
    template <class T>
    std::shared_ptr<Loaded<T>> Load(const std::string& address) {
        auto load = std::make_shared<Loaded<T>>(*this, address);
        // The operation outlives its own delivery.
        Begin(typeid(T), load, [load = load.get()](void* asset) { load->result_ = static_cast<T*>(asset); });
        return load;
    }
    // Whether the device has a file for it. Without one a maker answers.
    template <class T>
    bool HasFile(const std::string& address) {
        return FindFile(typeid(T), address) != nullptr;
    }
    // Whether anything is on its way.
    bool IsLoading() const;
    // Files that the catalogue knows of have come. Whoever shows what stood in for one loads it again.
    void NoteNewFiles();
    Signal<> new_files;

    // Under the parent, or in the active scene. When the parent is destroyed before, it fails.
    std::shared_ptr<Loaded<SceneObject>> Instantiate(const std::string& address,
                                                     SceneObject* parent = nullptr);

    // What is built into the program, at once: files in "resources" of the packaged folder, else the makers.
    // It stays for ever.
    template <class T>
    Ref<T> BuiltIn(const std::string& path) {
        return static_cast<T*>(FindBuiltIn(typeid(T), path));
    }

    // Placeholders made from now on show their address, and name it in the log.
    void ShowAddresses(bool show) { show_addresses_ = show; }

  private:
    friend class AssetLoad;

    using Asset = std::shared_ptr<void>;
    using AnyMaker = std::function<Asset(const std::string& address)>;
    using Deliver = std::function<void(void* asset)>;
    // Runs on any thread. Null for a broken file.
    using Decoder = Asset (*)(ByteView file, std::string_view address);
    struct Kind {
        std::map<std::string, AnyMaker, std::less<>> makers;
        std::vector<std::string> suffixes;
        Decoder decode = nullptr;  // null: never from a file
    };

    void AddMaker(std::type_index type, std::string address, AnyMaker make);
    const AnyMaker* FindMaker(const Kind& kind, std::string_view address) const;
    Asset Make(std::type_index type, const std::string& address);
    void DefinePlaceholders();
    void NotePlaceholder(const std::string& address) const;

    const AssetFile* FindFile(std::type_index type, const std::string& address);
    void Begin(std::type_index type, const std::shared_ptr<AssetLoad>& load, Deliver deliver);
    void Read(const std::shared_ptr<AssetEntry>& entry);
    void Finish(const std::shared_ptr<AssetEntry>& entry, Asset asset);
    void Drop(const std::shared_ptr<AssetEntry>& entry);
    void Forget(const std::shared_ptr<AssetEntry>& entry);
    void* FindBuiltIn(std::type_index type, const std::string& path);

    using Key = std::pair<std::type_index, std::string>;

    Catalogue catalogue_;
    std::unique_ptr<PlaceholderModels> models_;
    std::map<std::type_index, Kind> kinds_;
    std::map<Key, std::shared_ptr<AssetEntry>> entries_;
    std::unique_ptr<AssetFiles> built_in_files_;  // once someone has asked
    std::map<Key, Asset> built_in_;
    Ref<SceneObject> templates_;
    bool show_addresses_ = false;
};

}  // namespace engine
