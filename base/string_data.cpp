#include "base/string_data.h"

#include <algorithm>
#include <boost/locale/encoding_utf.hpp>
#include <charconv>
#include <random>

#include "base/debug_logger.h"
#include "base/ordered_map.h"
#include "base/storage/download_manager.h"
#include "base/storage/json_manager.h"
#include "base/trie_filter.h"
#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/utf8.h"

namespace tolvi {

namespace {

int32_t IntAt(engine::ByteView file, size_t at) {
    uint32_t value = 0;
    for (size_t i = 4; i-- > 0;) value = value << 8 | file[at + i];
    return static_cast<int32_t>(value);
}

struct Place {
    int64_t offset;
    int64_t length;
};

// Files of texts hold a row of places. Nothing when the row does not reach so far.
std::optional<Place> PlaceAt(engine::ByteView file, int64_t at) {
    if (at < 0 || at + 8 > static_cast<int64_t>(file.size())) return std::nullopt;
    return Place{IntAt(file, static_cast<size_t>(at)), IntAt(file, static_cast<size_t>(at) + 4)};
}

bool IsInside(engine::ByteView file, const Place& place) {
    return place.offset >= 0 && place.length >= 0 &&
           place.offset + place.length <= static_cast<int64_t>(file.size());
}

// Of a file that begins with its row, which ends where the first text begins.
int64_t CountPlaces(engine::ByteView file) {
    int64_t count = 0;
    for (auto end = static_cast<int64_t>(file.size()); 8 * (count + 1) <= end; ++count) {
        const Place place = *PlaceAt(file, 8 * count);
        if (place.length > 0) end = std::min(end, place.offset);
    }
    return count;
}

std::optional<std::string_view> TextAt(engine::ByteView file, int64_t at) {
    const std::optional<Place> place = PlaceAt(file, at);
    if (!place || !IsInside(file, *place)) return std::nullopt;
    return engine::AsText(file).substr(static_cast<size_t>(place->offset),
                                       static_cast<size_t>(place->length));
}

std::unique_ptr<TrieFilter> ReadFilter(engine::ByteView file) {
    if (file.size() < 4) engine::Throw(engine::ErrorKind::EndOfData, "the list of bad words has no length");
    auto filter = std::make_unique<TrieFilter>();
    const int64_t count = IntAt(file, 0);
    for (int64_t i = 0; i < count; ++i) {
        const std::optional<std::string_view> word = TextAt(file, 4 + 8 * i);
        if (!word) engine::Throw(engine::ErrorKind::EndOfData, "the list of bad words is cut");
        filter->AddKey(*word);
    }
    return filter;
}

// "{0,-5}" without its braces. Nothing when it is malformed or its argument is missing.
std::optional<std::string> FillPlaceholder(std::string_view placeholder,
                                           const std::vector<std::string>& args) {
    const auto take_number = [&](int& number) {
        placeholder.remove_prefix(std::min(placeholder.find_first_not_of(' '), placeholder.size()));
        const char* const end = placeholder.data() + placeholder.size();
        const auto [rest, problem] = std::from_chars(placeholder.data(), end, number);
        placeholder = {rest, end};
        placeholder.remove_prefix(std::min(placeholder.find_first_not_of(' '), placeholder.size()));
        return problem == std::errc();
    };
    int index = 0;
    int width = 0;
    if (!take_number(index) || index < 0 || index >= static_cast<int>(args.size())) return std::nullopt;
    if (placeholder.starts_with(',')) {
        placeholder.remove_prefix(1);
        constexpr int widest = 1000;
        if (!take_number(width) || width < -widest || width > widest) return std::nullopt;
    }
    // What may follow a colon says how to write numbers, and these are texts.
    if (!placeholder.empty() && placeholder.front() != ':') return std::nullopt;

    std::string text = args[static_cast<size_t>(index)];
    const int missing =
        std::abs(width) - static_cast<int>(boost::locale::conv::utf_to_utf<char16_t>(text).size());
    if (missing > 0) text.insert(width > 0 ? 0 : text.size(), static_cast<size_t>(missing), ' ');
    return text;
}

std::optional<std::string> Format(std::string_view source, const std::vector<std::string>& args) {
    std::string text;
    while (true) {
        const size_t brace = std::min(source.find_first_of("{}"), source.size());
        text += source.substr(0, brace);
        source.remove_prefix(brace);
        if (source.empty()) return text;
        if (source.starts_with("{{") || source.starts_with("}}")) {
            text += source.front();
            source.remove_prefix(2);
            continue;
        }
        const size_t end = source.find('}');
        if (source.front() == '}' || end == std::string_view::npos) return std::nullopt;
        const std::optional<std::string> filled = FillPlaceholder(source.substr(1, end - 1), args);
        if (!filled) return std::nullopt;
        text += *filled;
        source.remove_prefix(end + 1);
    }
}

}  // namespace

// The loaded texts never change: a load replaces all tables.
struct StringData::Tables {
    OrderedMap<std::string, int32_t> string_map_data;  // from the keys to places in the row of texts
    DownloadedData string_bytes;                       // the row, and the texts
    int64_t count = 0;                                 // of places in the row
    std::shared_ptr<const TrieFilter> dirty_filter;

    // A list of keys may be newer than the texts.
    bool HasPlace(int64_t index) const { return index >= 0 && index < count; }
    std::optional<std::string> TextOf(int64_t index) const {
        const std::optional<std::string_view> text =
            HasPlace(index) ? TextAt(*string_bytes, 8 * index) : std::nullopt;
        if (text) return engine::RepairUtf8(*text);
        DebugLogger::LogError(engine::Concat("there is no text number ", index));
        return std::nullopt;
    }
};

// The files of one load as they arrive.
struct StringData::Loading {
    enum Slot { KeyMap, Texts, BadWords, slot_count };

    struct File {
        std::string name;
        bool wanted;
        std::string url{};
        DownloadedData data{};
    };

    std::array<File, slot_count> files;
    InitFinishCallBack call_back;

    void Tell(bool success, const std::string& url) const {
        engine::Guard("callback of texts", [&] {
            if (call_back) call_back(success, url);
        });
    }

    bool Complete() const {
        return std::all_of(files.begin(), files.end(), [](const File& f) { return f.data || !f.wanted; });
    }
};

void StringData::LoadDataFromURL(const std::vector<std::string>& string_url, const std::string& language,
                                 DirtyWords load_dirty_word, InitFinishCallBack init_finish_callback) {
    const auto loading = std::make_shared<Loading>();
    loading->files = {{{"string_map.json", true},
                       {engine::Concat("string_", language, ".bytes"), true},
                       {"string_dirty_word.bytes", load_dirty_word == DirtyWords::Load}}};
    loading->call_back = std::move(init_finish_callback);
    for (const std::string& url : string_url) {
        const auto file = std::find_if(loading->files.begin(), loading->files.end(), [&](const auto& file) {
            return url.find(file.name) != std::string::npos;
        });
        if (file == loading->files.end() || !file->wanted) {
            loading->Tell(true, url);
            continue;
        }
        DownLoadManager::Instance().DownloadFiles(
            url, DownLoadManager::Cache::Use,
            [this, loading, slot = file - loading->files.begin()](const auto& url, const auto& data) {
                Loading::File& file = loading->files[static_cast<size_t>(slot)];
                file.url = url;
                if (data) file.data = data;
                loading->Tell(data && (!loading->Complete() || TryLoad(*loading)), url);
            });
    }
}

bool StringData::TryLoad(const Loading& loading) {
    const auto& files = loading.files;
    const bool loaded = engine::Guard("texts", [&] {
        LoadDataFromBytes(files[Loading::KeyMap].data, files[Loading::Texts].data,
                          files[Loading::BadWords].data);
    });
    // Whichever is broken: the next load fetches them again.
    for (const Loading::File& file : files) {
        if (!loaded) DownLoadManager::Instance().ClearDownloadCache(file.url);
    }
    return loaded;
}

void StringData::LoadDataFromBytes(const DownloadedData& string_map_json, const DownloadedData& string_bytes,
                                   const DownloadedData& dirty_bytes) {
    if (!string_map_json || !string_bytes) engine::Throw(engine::ErrorKind::Argument, "there are no texts");
    auto tables = std::make_unique<Tables>();
    tables->string_bytes = string_bytes;
    tables->count = CountPlaces(*string_bytes);
    if (auto keys =
            JsonManager::StringToVO<OrderedMap<std::string, int32_t>>(engine::AsText(*string_map_json))) {
        tables->string_map_data = std::move(*keys);
    }
    for (const auto& [key, index] : tables->string_map_data) {
        if (tables->HasPlace(index) && !TextAt(*string_bytes, 8 * index))
            engine::Throw(engine::ErrorKind::EndOfData, "the file of texts is cut: " + key);
    }
    const Tables* const earlier = Current();
    if (dirty_bytes) {
        tables->dirty_filter = ReadFilter(*dirty_bytes);
    } else if (earlier) {
        tables->dirty_filter = earlier->dirty_filter;
    }
    tables_.store(tables.release(), std::memory_order_release);
    if (earlier) engine::DeferredFree::Free(earlier);
}

const StringData::Tables* StringData::Current() const {
    engine::DeferredFree::Hold();
    return tables_.load(std::memory_order_acquire);
}

std::optional<int32_t> StringData::TryGetStringIndex(std::string_view key) const {
    const Tables* const tables = Current();
    const int32_t* const index = tables ? tables->string_map_data.Find(key) : nullptr;
    return index ? std::optional(*index) : std::nullopt;
}

std::string StringData::GetString(std::string_view key) const {
    return GetStringOffset(key, 0);
}

std::string StringData::GetString(int32_t index) const {
    const Tables* const tables = Current();
    return tables ? tables->TextOf(index).value_or("") : "string not initialized";
}

std::string StringData::GetString(std::string_view key, const std::vector<std::string>& args) const {
    return ReplaceString(GetString(key), args);
}

std::string StringData::GetString(int32_t index, const std::vector<std::string>& args) const {
    return ReplaceString(GetString(index), args);
}

std::string StringData::GetStringOffset(std::string_view key, int32_t offset) const {
    const Tables* const tables = Current();
    const int32_t* const index = tables ? tables->string_map_data.Find(key) : nullptr;
    std::optional<std::string> text;
    if (index) text = tables->TextOf(int64_t{*index} + offset);
    return text ? std::move(*text) : std::string(key);
}

std::string StringData::GetStringRandom(int32_t index1, int32_t index2) const {
    static thread_local std::mt19937 random{std::random_device()()};
    const auto [first, last] = std::minmax(index1, index2);
    return GetString(std::uniform_int_distribution(first, last)(random));
}

std::string StringData::GetStringRandom(std::string_view key1, std::string_view key2) const {
    const std::optional<int32_t> index1 = TryGetStringIndex(key1);
    const std::optional<int32_t> index2 = TryGetStringIndex(key2);
    return index1 && index2 ? GetStringRandom(*index1, *index2) : "empty";
}

std::string StringData::ReplaceString(std::string_view source, const std::vector<std::string>& args) {
    if (std::optional<std::string> text = Format(source, args)) return std::move(*text);
    DebugLogger::LogError(engine::Concat("cannot put ", args.size(), " arguments into the text ", source));
    return std::string(source);
}

bool StringData::CheckHasBadWord(std::string_view text) const {
    const Tables* const tables = Current();
    return tables && tables->dirty_filter && tables->dirty_filter->HasBadWord(text);
}

std::string StringData::FilterDirty(std::string_view text, char mask) const {
    const Tables* const tables = Current();
    return tables && tables->dirty_filter ? tables->dirty_filter->Replace(text, mask) : std::string(text);
}

}  // namespace tolvi

INSTANCE(tolvi::StringData)
