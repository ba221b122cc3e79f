#include "tools/pack_content/pack_content.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <set>

#include "base/md5_utils.h"
#include "base/ordered_map.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "config/records/downloads.h"
#include "config/records/table_catalogue.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "net/messages/message_catalogue.h"
#include "tools/pack_content/art_table.h"
#include "tools/pack_content/asset_bundle.h"
#include "tools/pack_content/parts.h"
#include "tools/pack_content/references.h"
#include "tools/pack_content/shorthand.h"
#include "tools/pack_content/signed_scripts.h"
#include "tools/pack_content/table_reader.h"
#include "tools/pack_content/tones.h"

namespace game {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view resource_folder = "brenkvale/res/";
constexpr std::string_view server_source = "server";
constexpr std::string_view text_source = "string/cn";
constexpr std::string_view bad_word_source = "string/dirty_word";
constexpr std::string_view needs_source = "bundles";
constexpr std::string_view new_player_source = "new_player";

engine::Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

engine::Bytes ToBytes(const tolvi::RecordType& type, const void* record) {
    tolvi::ByteBuf buffer(type.bit_length(record));
    type.write(record, buffer);
    const engine::ByteView raw = buffer.GetRaw();
    return {raw.begin(), raw.end()};
}

bool Fits(std::string_view path, std::string_view pattern) {
    const size_t star = pattern.find('*');
    if (star == std::string_view::npos) return path == pattern;
    if (!path.starts_with(pattern.substr(0, star))) return false;
    pattern.remove_prefix(star + 1);
    for (path.remove_prefix(star); !path.empty(); path.remove_prefix(1)) {
        if (Fits(path, pattern)) return true;
    }
    return pattern.empty();
}

const tolvi::RecordType* RecordOf(const std::string& table) {
    const std::string path = table + ".bytes";
    for (const TableFile& file : TableFiles()) {
        if (Fits(path, file.path)) return file.record;
    }
    return nullptr;
}

// Files of texts: the offset and length of each, then the texts.
engine::Bytes RowOfTexts(const std::vector<std::string>& texts, bool with_count) {
    engine::Bytes file;
    const auto add = [&](size_t number) {
        for (int shift = 0; shift < 32; shift += 8) file.push_back(static_cast<uint8_t>(number >> shift));
    };
    if (with_count) add(texts.size());
    size_t offset = file.size() + 8 * texts.size();
    for (const std::string& text : texts) {
        add(offset);
        add(text.size());
        offset += text.size();
    }
    for (const std::string& text : texts) file.insert(file.end(), text.begin(), text.end());
    return file;
}

// Of a document on the content host.
std::string PathOf(std::string_view url) {
    return std::string(url.substr(DEFINE::ContentUrl("").size()));
}

constexpr std::string_view recorded_battles = "battles/";   // they are played, not served
constexpr std::string_view asset_folders = "bundles/";      // a folder for each bundle
constexpr std::string_view packaged_assets = "assets/";     // loaded as they stand
constexpr std::string_view web_pages = "web/";              // served as they stand
constexpr std::string_view scripts = "scripts/";            // signed, and run by clients
constexpr std::string_view gift_codes = "gift_codes.json";  // known to servers alone

// What is below the folder of films.
constexpr std::string_view packed_films = "avpk_resource/";  // clients fetch all of them at their start
constexpr std::string_view previews = "video/";              // and these when somebody looks at them
constexpr std::string_view logo = "logo/";

class Packer {
  public:
    Packer(std::string sources, std::string art, std::string films)
        : sources_(std::move(sources)), art_(std::move(art)), films_(std::move(films)) {}

    PackedContent Pack() {
        CheckLayouts();
        ReadBundles();
        ReadArt();
        ReadSources();
        ReadScripts();
        // Otherwise much would seem to be missing.
        if (all_read_) {
            const auto asset_names = AssetNames();
            CheckMentions(mentions_, tables_,
                          {{"string", text_keys_}, {"bundles", asset_keys_}, {"assets", asset_names}},
                          problems_);
        }
        if (problems_.Empty()) {
            WriteTables();
            WriteManifests();
            WriteBundles();
            AddFilms();
            WriteServerConfiguration();
            AddWebPages();
        } else {
            files_.clear();
        }
        return {std::move(files_), problems_.Lines()};
    }

  private:
    // Their paths below the folder, in order. All folders but the one of the sources itself may be absent.
    std::set<std::string> FilesBelow(std::string_view folder) const { return FilesBelow(sources_, folder); }
    static std::set<std::string> FilesBelow(const std::string& place, std::string_view folder) {
        std::set<std::string> files;
        const std::string top = engine::Concat(place, "/", folder);
        if (!folder.empty() && !engine::FolderExists(top)) return files;
        for (const auto& entry : fs::recursive_directory_iterator(top)) {
            if (entry.is_regular_file()) files.insert(entry.path().lexically_relative(top).generic_string());
        }
        return files;
    }
    engine::Bytes ReadBytes(std::string_view folder, std::string_view path) const {
        return engine::ReadFile(engine::Concat(sources_, "/", folder, path)).value_or(engine::Bytes());
    }

    void ReadSources() {
        for (const std::string& file : FilesBelow("")) {
            if (!file.ends_with(".json")) continue;
            if (file.starts_with(recorded_battles) || file.starts_with(asset_folders) ||
                file.starts_with(scripts) || file.starts_with(web_pages) || file == gift_codes) {
                continue;
            }
            const size_t name = file.rfind('/') + 1;  // 0 without a folder
            parts_[file.substr(0, file.find('.', name))][file.substr(0, file.rfind('.'))] = file;
        }
        for (const auto& [name, files] : parts_) {
            const size_t known = problems_.Lines().size();
            Source source = ReadParts(name, files);
            JoinShared(name, source);
            if (name != text_source) {
                ExpandLikeness(source, problems_);
                ExpandGrowth(source, problems_);
            }
            if (name == "hero_config") {
                ExpandSkins(source);
                ForgetMissingFilms(source);
            }
            if (name == "trigger_configV2") ExpandTriggers(source, problems_);
            if (name == "sound") ExpandSounds(source);
            if (name.starts_with("behavior/")) ExpandBehaviours(source, problems_);
            if (name == "skill_config") ExpandSkills(source, problems_);
            if (problems_.Lines().size() == known) {
                ReadSource(name, source);
            } else {
                all_read_ = false;
            }
        }
        for (const TableFile& file : TableFiles()) {
            const std::string name(file.path.substr(0, file.path.rfind('.')));
            if (name.find('*') == std::string::npos && !tables_.contains(name)) AddTable(name, *file.record);
        }
    }

    Source ReadParts(const std::string& table, const std::map<std::string, std::string>& files) {
        std::optional<Source> whole;
        for (const auto& [part_name, file] : files) {
            const size_t known = problems_.Lines().size();
            Source part =
                Source::Parse(engine::ReadTextFile(sources_ + "/" + file).value_or(""), file, problems_);
            if (problems_.Lines().size() != known) continue;
            if (!whole) {
                whole = std::move(part);
            } else if (table == text_source || table == needs_source) {
                JoinMap(*whole, std::move(part), problems_);
            } else {
                JoinTable(table, *whole, std::move(part), problems_);
            }
        }
        return whole.value_or(Source());
    }

    // Rows that several tables of a folder have stand in one of their files: the others say {"with":
    // "common"}.
    void JoinShared(const std::string& table, Source& whole) {
        const Source* const named = whole.Find("with");
        if (!named) return;
        const Source with = *named;
        whole.Remove("with");
        const auto shared = parts_.find(engine::Concat(table.substr(0, table.rfind('/') + 1), with.text));
        if (shared == parts_.end())
            return problems_.Add(with.place, "with", engine::Concat("there is no ", with.text, " beside it"));
        JoinTable(table, whole, ReadParts(shared->first, shared->second), problems_);
    }

    void ReadSource(const std::string& name, const Source& source) {
        if (name == server_source) {
            TableReader(name, problems_, mentions_).Read(source, ServerCustomConfigVO::Type, &server_);
        } else if (name == text_source) {
            ReadTexts(source);
        } else if (name == needs_source) {
            ReadNeeds(source);
        } else if (name == bad_word_source) {
            ReadBadWords(source);
        } else if (name == new_player_source) {
            ReadNewPlayer(source);
        } else if (const tolvi::RecordType* const type = RecordOf(name)) {
            TableReader(name, problems_, mentions_).Read(source, *type, AddTable(name, *type));
        } else {
            problems_.Add(source.place, "", "there is no table of this name");
        }
    }

    // Nobody is to press a button for a film that there isn't.
    void ForgetMissingFilms(Source& heroes) const {
        Source* const skins = heroes.Find("skin_list");
        if (!skins) return;
        for (Source& skin : skins->items) {
            Source* const film = skin.Find("hero_preview_video");
            if (film && !engine::FileExists(engine::Concat(films_, "/", previews, film->text)))
                film->text = DEFINE::EMPTY;
        }
    }

    void* AddTable(const std::string& name, const tolvi::RecordType& type) {
        PackedTable& table = tables_[name];
        table.type = &type;
        return table.record.Create(*type.row);
    }

    void ReadTexts(const Source& source) {
        tolvi::OrderedMap<std::string, int32_t> places;
        std::vector<std::string> texts;
        const auto add = [&](const Source& text, const std::string& key) {
            if (text.kind != Source::Kind::Text) {
                problems_.Add(text.place, key, "must be a text, or a list of some");
            }
            texts.push_back(text.text);
        };
        for (size_t i = 0; i < source.items.size(); ++i) {
            const std::string& key = source.keys[i];
            text_keys_.insert(key);
            places[key] = static_cast<int32_t>(texts.size());
            if (source.items[i].kind != Source::Kind::List) {
                add(source.items[i], key);
                continue;
            }
            for (const Source& text : source.items[i].items) add(text, key);
        }
        AddResource("string/string_map.json", ToBytes(tolvi::JsonManager::JsonVoToString(places)));
        AddResource("string/string_cn.bytes", RowOfTexts(texts, false));
    }

    void ReadBadWords(const Source& source) {
        std::vector<std::string> words;
        for (const Source& word : source.items) words.push_back(word.text);
        AddResource("string/string_dirty_word.bytes", RowOfTexts(words, true));
    }

    // {"PACKAGE_BASE_SYNC": {...}}: messages by their names, as NewPlayer reads them.
    void ReadNewPlayer(const Source& source) {
        if (source.kind != Source::Kind::Object) {
            problems_.Add(source.place, "", "must be an object");
            return;
        }
        engine::Bytes file;
        for (size_t i = 0; i < source.items.size(); ++i) {
            const std::span<const MessageType> replies = MessageCatalogue::replies.Types();
            const auto reply = std::find_if(replies.begin(), replies.end(), [&](const MessageType& type) {
                return type.name == source.keys[i];
            });
            if (reply == replies.end() || !reply->payloads[0]) {
                problems_.Add(source.items[i].place, source.keys[i],
                              "there is no reply with a record of this name");
                continue;
            }
            const tolvi::RecordType& type = *reply->payloads[0];
            tolvi::AnyRow record;
            TableReader(std::string(new_player_source), problems_, mentions_)
                .Read(source.items[i], type, record.Create(*type.row));
            tolvi::ByteBuf buffer(tolvi::ByteBuf::GET_BIT_SIZE(reply->id) + 1 +
                                  type.bit_length(record.Find()));
            buffer.Write(reply->id);
            buffer.Write(false);  // it's not absent
            type.write(record.Find(), buffer);
            file.insert(file.end(), buffer.GetRaw().begin(), buffer.GetRaw().end());
        }
        AddResource("new_player.bytes", std::move(file));
    }

    // Screens find theirs by their names, in whatever folder it is.
    void CheckLayouts() {
        std::map<std::string, std::string> known;  // by name
        for (const std::string& path : FilesBelow(packaged_assets)) {
            if (!path.ends_with(".layout")) continue;
            const std::string file = engine::Concat(packaged_assets, path);
            if (std::count(path.begin(), path.end(), '/') != 1) {
                problems_.Add({file}, "", "must be in the folder of a family");
                continue;
            }
            const auto [first, is_new] = known.emplace(path.substr(path.find('/') + 1), file);
            if (!is_new) problems_.Add({file}, "", engine::Concat("is there already, in ", first->second));
        }
    }

    void ReadBundles() {
        for (const std::string& path : FilesBelow(asset_folders)) {
            const size_t slash = path.find('/');
            if (slash == std::string::npos) {
                problems_.Add({engine::Concat(asset_folders, path)}, "", "must be in the folder of a bundle");
                continue;
            }
            std::string address = path.substr(slash + 1);
            engine::Bytes content = ReadBytes(asset_folders, path);
            if (path.ends_with(".tones")) {
                content = MakeSound(engine::AsText(content), engine::Concat(asset_folders, path), problems_);
                address.replace(address.rfind('.'), std::string::npos, ".wav");
            }
            bundles_[path.substr(0, slash)][address] = std::move(content);
            asset_keys_.insert(address);
        }
    }

    void ReadScripts() {
        std::map<std::string, engine::Bytes> sources;
        for (const std::string& path : FilesBelow(scripts)) sources[path] = ReadBytes(scripts, path);
        if (sources.empty()) return;
        for (auto& [path, content] : SignScripts(std::move(sources), scripts, problems_))
            AddResource(path, std::move(content));
    }

    // Content may name the art, whether it's there or not.
    void ReadArt() {
        for (const ArtRow& row : ReadArtTables(sources_, problems_)) {
            for (ArtAsset& asset : AssetsOf(row)) asset_keys_.insert(std::move(asset.address));
        }
    }

    // Without suffixes, as tables name them.
    std::set<std::string, std::less<>> AssetNames() const {
        std::set<std::string, std::less<>> names;
        for (const std::string& key : asset_keys_) names.insert(key.substr(0, key.rfind('.')));
        return names;
    }

    // {"hall": ["common"]}: whoever needs the one needs the other.
    void ReadNeeds(const Source& source) {
        const auto check = [&](const std::string& name, const SourcePlace& place) {
            if (!bundles_.contains(name)) {
                problems_.Add(place, name, "there is no such bundle");
            }
        };
        if (source.kind != Source::Kind::Object) {
            problems_.Add(source.place, "", "must be an object");
            return;
        }
        for (size_t i = 0; i < source.items.size(); ++i) {
            check(source.keys[i], source.items[i].place);
            for (const Source& needed : source.items[i].items) {
                check(needed.text, needed.place);
                needs_[source.keys[i]].push_back(needed.text);
            }
        }
    }

    void WriteTables() {
        for (const auto& [name, table] : tables_) {
            AddResource(name + ".bytes", ToBytes(*table.type, table.record.Find()));
        }
    }

    void WriteManifests() {
        for (const std::string& path : FilmsBelow(packed_films))
            AddResource(engine::Concat(packed_films, path), ReadFilm(packed_films, path));
        MainfestVO manifest;
        std::string digests;
        for (const auto& [path, content] : files_) {
            FileVO& file = manifest.files.emplace_back();
            file.path = path.substr(resource_folder.size());
            file.md5 = tolvi::MD5Utils::hex_md5(engine::AsText(content));
            // The client keeps files by their address, so a changed one needs another.
            file.url = engine::Concat(file.path, "?", file.md5);
            file.file_size = static_cast<int64_t>(content.size());
            digests += file.path + file.md5;
        }
        manifest.res_version = static_cast<int32_t>(engine::StableHash(digests) & INT32_MAX);
        // Clients know films by their endings, and ask for them by their version.
        for (FileVO& file : manifest.files) {
            if (!file.path.starts_with(packed_films)) continue;
            file.url = engine::Concat(manifest.res_version, "/", file.path);
            auto film = files_.extract(engine::Concat(resource_folder, file.path));
            film.key() = engine::Concat(resource_folder, file.url);
            files_.insert(std::move(film));
        }
        AddDocument(DEFINE::CDN_MAINFEST_URL(), ToBytes(tolvi::JsonManager::JsonVoToString(manifest)));
        const ImageMainfestVO images;
        AddDocument(DEFINE::CDN_IMAGE_MAINFEST_URL(), ToBytes(ImageMainfestVO::Type, &images));
    }

    void WriteBundles() {
        std::map<std::string, AssetBundleVO> by_source;
        for (const auto& [name, files] : bundles_) {
            engine::Bytes packed;
            by_source[name] = PackAssets(name, files, packed);
            AddBundle(by_source[name], std::move(packed));
        }
        AssetCatalogueVO catalogue;
        for (auto& [name, bundle] : by_source) {
            for (const std::string& needed : needs_[name]) {
                bundle.dependencies.push_back(by_source.at(needed).name);
            }
            catalogue.bundles.push_back(bundle);
        }
        AddArt(catalogue);
        AddDocument(DEFINE::BUNDLE_CATALOGUE_URL(server_.ab_version), CatalogueFile(catalogue));
    }

    // After the others: where both have an address, the latest bundle counts.
    void AddArt(AssetCatalogueVO& catalogue) {
        const std::optional<std::string> text =
            art_.empty() ? std::nullopt : engine::ReadTextFile(engine::Concat(art_, "/", art_catalogue));
        if (!text) return;
        AssetCatalogueVO art =
            tolvi::JsonManager::ReadVO<AssetCatalogueVO>("packed art", *text).value_or(AssetCatalogueVO());
        for (AssetBundleVO& bundle : art.bundles) {
            std::optional<engine::Bytes> packed = engine::ReadFile(engine::Concat(art_, "/", bundle.name));
            if (!packed) continue;
            AddBundle(bundle, std::move(*packed));
            catalogue.bundles.push_back(std::move(bundle));
        }
    }

    void AddBundle(const AssetBundleVO& bundle, engine::Bytes packed) {
        AddDocument(DEFINE::BUNDLE_CDN_PATH(server_.ab_version) + "/" + bundle.name, std::move(packed));
    }

    std::set<std::string> FilmsBelow(std::string_view folder) const {
        return films_.empty() ? std::set<std::string>() : FilesBelow(films_, folder);
    }
    engine::Bytes ReadFilm(std::string_view folder, std::string_view path) const {
        return engine::ReadFile(engine::Concat(films_, "/", folder, path)).value_or(engine::Bytes());
    }
    void AddFilms() {
        for (const std::string& path : FilmsBelow(previews))
            AddDocument(DEFINE::URL_VIDEO() + path, ReadFilm(previews, path));
        for (const std::string& path : FilmsBelow(logo)) {
            const std::string place = engine::Concat("brenkvale/", logo, path);
            files_[place] = ReadFilm(logo, path);
            (path.ends_with(".avpk") ? server_.logo_video : server_.logo_img) = place;
        }
    }

    void WriteServerConfiguration() {
        server_.branch = DEFINE::BRANCE_NAME.Get();
        AddDocument(DEFINE::SERVER_CONFIG_URL(), ToBytes(tolvi::JsonManager::JsonVoToString(server_)));
    }

    void AddWebPages() {
        for (const std::string& path : FilesBelow(web_pages)) files_[path] = ReadBytes(web_pages, path);
    }

    void AddResource(std::string_view path, engine::Bytes content) {
        files_[engine::Concat(resource_folder, path)] = std::move(content);
    }
    void AddDocument(std::string_view url, engine::Bytes content) {
        files_[PathOf(url)] = std::move(content);
    }

    const std::string sources_, art_, films_;
    Problems problems_;
    // Files by table, then by name without ".json": "string/cn" comes before "string/cn.mail".
    std::map<std::string, std::map<std::string, std::string>> parts_;
    bool all_read_ = true;
    std::vector<Mention> mentions_;
    PackedTables tables_;
    std::set<std::string, std::less<>> text_keys_, asset_keys_;
    std::map<std::string, std::map<std::string, engine::Bytes>> bundles_;  // by name, by address
    std::map<std::string, std::vector<std::string>> needs_;                // names, by name
    ServerCustomConfigVO server_;
    std::map<std::string, engine::Bytes, std::less<>> files_;
};

}  // namespace

const engine::Bytes& PackedContent::Resource(std::string_view path) const {
    const auto found = files.find(engine::Concat(resource_folder, path));
    if (found == files.end())
        engine::Throw(engine::ErrorKind::KeyNotFound, engine::Concat("there is no ", path));
    return found->second;
}

void PackedContent::SetHosts(const HostSettings& hosts) {
    engine::Bytes& manifest_file = files.at(PathOf(DEFINE::CDN_MAINFEST_URL()));
    auto manifest = tolvi::JsonManager::StringToVO<MainfestVO>(engine::AsText(manifest_file)).value();
    manifest.root_url = engine::Concat(hosts.content_host, resource_folder);
    manifest_file = ToBytes(tolvi::JsonManager::JsonVoToString(manifest));

    engine::Bytes& server_file = files.at(PathOf(DEFINE::SERVER_CONFIG_URL()));
    auto server = tolvi::JsonManager::StringToVO<ServerCustomConfigVO>(engine::AsText(server_file)).value();
    server.lobby_server = hosts.lobby_server;
    server.lobby_port = hosts.lobby_port;
    server.is_ip = hosts.lobby_server.find_first_not_of("0123456789.") == std::string::npos;
    server.user_center = hosts.user_center;
    server_file = ToBytes(tolvi::JsonManager::JsonVoToString(server));
}

PackedContent PackContent(const std::string& sources, const HostSettings& hosts, const std::string& art,
                          const std::string& films) {
    PackedContent content = Packer(sources, art, films).Pack();
    if (content.problems.empty()) content.SetHosts(hosts);
    return content;
}

}  // namespace game
