#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "base/storage/downloaded_data.h"
#include "engine/core/callback.h"

namespace tolvi {

// All texts of the client in the player's language, by key or by number, and the filter for bad words. Keys
// are numbered so that families of texts follow one another. Look-ups work on any thread, never throw and
// take no lock; what cannot be found reads as its key.
class StringData : public Singleton<StringData> {
  public:
    using InitFinishCallBack = engine::Callback<void(bool success, const std::string& url)>;
    enum class DirtyWords { Skip, Load };

    // Takes what it needs of these files: "string_map.json", "string_<language>.bytes" and perhaps
    // "string_dirty_word.bytes". Tells the end of each, perhaps inside this call, and has the texts before
    // the last of its files succeeds. After a failure the earlier texts stay; ask for all files again then,
    // which costs little, as the good ones are cached. Main thread only.
    void LoadDataFromURL(const std::vector<std::string>& string_url, const std::string& language,
                         DirtyWords load_dirty_word, InitFinishCallBack init_finish_callback);
    // The same from the files themselves; without bad words the earlier filter stays. Throws when one is
    // broken, and changes nothing then.
    void LoadDataFromBytes(const DownloadedData& string_map_json, const DownloadedData& string_bytes,
                           const DownloadedData& dirty_bytes = nullptr);

    std::string GetString(std::string_view key) const;
    // "" when there is no such text.
    std::string GetString(int32_t index) const;
    // With arguments in place of {0}, {1}...
    std::string GetString(std::string_view key, const std::vector<std::string>& args) const;
    std::string GetString(int32_t index, const std::vector<std::string>& args) const;
    // The text so many places behind that of the key.
    std::string GetStringOffset(std::string_view key, int32_t offset) const;
    // One of a family, from its first to its last.
    std::string GetStringRandom(int32_t index1, int32_t index2) const;
    std::string GetStringRandom(std::string_view key1,
                                std::string_view key2) const;  // "empty" without the keys
    std::optional<int32_t> TryGetStringIndex(std::string_view key) const;
    int32_t GetStringIntKey(std::string_view key) const { return TryGetStringIndex(key).value_or(-1); }

    // Puts arguments in place of {0}, {1}... "{{" and "}}" are braces; {0,5} is at least 5 wide, {0,-5}
    // filled up on the right. A text where something is wrong with that stays as it is.
    static std::string ReplaceString(std::string_view source, const std::vector<std::string>& args);

    // These find nothing bad until bad words are loaded.
    bool CheckHasBadWord(std::string_view text) const;
    std::string FilterDirty(std::string_view text, char mask = '*') const;

  private:
    struct Tables;
    struct Loading;

    // Null before the first load. Stays until the thread rests (see DeferredFree).
    const Tables* Current() const;
    bool TryLoad(const Loading& loading);

    std::atomic<const Tables*> tables_{nullptr};
};

}  // namespace tolvi
