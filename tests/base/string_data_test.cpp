#include "base/string_data.h"

#include <map>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "tests/base/storage/storage_fixture.h"

namespace tolvi {
namespace {

// A file of texts: a row of offsets and lengths, then the texts. The list of bad words has its count before.
std::string TextFile(const std::vector<std::string>& texts, bool with_count = false) {
    std::string row;
    std::string all;
    const auto append = [&](size_t number) {
        for (int i = 0; i < 4; ++i) row += static_cast<char>(number >> (8 * i));
    };
    if (with_count) append(texts.size());
    const size_t row_size = row.size() + 8 * texts.size();
    for (const std::string& text : texts) {
        append(row_size + all.size());
        append(text.size());
        all += text;
    }
    return row + all;
}

DownloadedData Data(std::string_view text) {
    return std::make_shared<const engine::Bytes>(text.begin(), text.end());
}

const std::string key_map = R"({"HELLO":0,"DAY":1,"GIVES":4,"GONE":-1,"NEWER":5,"BEHIND":900})";
const std::vector<std::string> texts = {"你好", "Monday", "Tuesday", "Wednesday", "{0} gives {1}"};

struct StringDataUntrusted : StorageFixture {
    StringDataUntrusted() { data.LoadDataFromBytes(Data(key_map), Data(TextFile(texts))); }

    StringData& data = StringData::Instance();
};

TEST_F(StringDataUntrusted, FindsTextsByKeyNumberAndOffset) {
    EXPECT_EQ(data.GetString("HELLO"), "你好");
    EXPECT_EQ(data.GetString(2), "Tuesday");
    EXPECT_EQ(data.GetStringOffset("DAY", 2), "Wednesday");
    EXPECT_EQ(data.GetString("GIVES", {"A", "B"}), "A gives B");
    EXPECT_EQ(data.GetStringIntKey("DAY"), 1);
    std::map<std::string, int> days;
    for (int i = 0; i < 200; ++i) ++days[data.GetStringRandom(3, 1)];
    EXPECT_EQ(days.size(), 3u);
    EXPECT_EQ(data.GetStringRandom("DAY", "DAY"), "Monday");

    // What is not there reads as its key.
    EXPECT_EQ(data.GetString("hello"), "hello");
    EXPECT_EQ(data.GetString("no {0} key", {"such"}), "no such key");
    EXPECT_EQ(data.GetStringOffset("NO_KEY", 1), "NO_KEY");
    EXPECT_EQ(data.GetStringIntKey("NO_KEY"), -1);
    EXPECT_EQ(data.GetStringRandom("DAY", "NO_KEY"), "empty");
    const engine::LogCapture log;
    EXPECT_EQ(data.GetString("GONE"), "GONE");
    EXPECT_EQ(data.GetString("NEWER"), "NEWER");
    EXPECT_EQ(data.GetString("BEHIND"), "BEHIND");
    EXPECT_EQ(data.GetStringOffset("DAY", std::numeric_limits<int32_t>::max()), "DAY");
    EXPECT_EQ(data.GetString(std::numeric_limits<int32_t>::min()), "");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 5);
}

TEST_F(StringDataUntrusted, PlaceholdersTakeTheirArguments) {
    const engine::LogCapture log;
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"{1}{0}{1}", "名ab名"},
        {"{{0}} {0}", "{0} ab"},
        {"[{0,4}] [{0,-4}] [{1,3}] [{0,1}]", "[  ab] [ab  ] [  名] [ab]"},
        {"{0:N2} { 0 , 3 }", "ab  ab"},
        // Malformed ones stay.
        {"{2}", "{2}"},
        {"{-1}", "{-1}"},
        {"{0", "{0"},
        {"0}", "0}"},
        {"{}", "{}"},
        {"{name}", "{name}"},
        {"{0,}", "{0,}"},
        {"{0,2000000000}", "{0,2000000000}"},
        {"{0,-2147483648}", "{0,-2147483648}"},
    };
    for (const auto& [source, text] : cases) EXPECT_EQ(StringData::ReplaceString(source, {"ab", "名"}), text);
}

TEST_F(StringDataUntrusted, BrokenFilesChangeNothing) {
    const std::string file = TextFile(texts);
    EXPECT_THROW(data.LoadDataFromBytes(Data("{"), Data(file)), engine::Error);
    EXPECT_THROW(data.LoadDataFromBytes(Data(key_map), Data(file.substr(0, file.size() / 2))), engine::Error);
    EXPECT_THROW(data.LoadDataFromBytes(Data(key_map), nullptr), engine::Error);
    const std::string words = TextFile({"QZ"}, true);
    for (const size_t size : {size_t{0}, size_t{3}, size_t{8}, words.size() - 1}) {
        EXPECT_THROW(data.LoadDataFromBytes(Data(key_map), Data(file), Data(words.substr(0, size))),
                     engine::Error);
    }
    EXPECT_EQ(data.GetString("DAY"), "Monday");
    EXPECT_FALSE(data.CheckHasBadWord("qz"));
}

using DirtyWords = StringData::DirtyWords;

struct TextLoadThreads : StorageFixture {
    // The end of each file, by the last part of its address.
    std::map<std::string, bool> LoadFiles(const std::vector<std::string>& names,
                                          DirtyWords words = DirtyWords::Skip) {
        std::vector<std::string> urls;
        for (const std::string& name : names) urls.push_back(server.Url("/string/" + name));
        std::map<std::string, bool> ends;
        StringData::Instance().LoadDataFromURL(urls, "cn", words, [&](bool success, const std::string& url) {
            EXPECT_TRUE(ends.emplace(url.substr(url.rfind('/') + 1), success).second) << url;
        });
        EXPECT_TRUE(PumpUntil([&] { return ends.size() == names.size(); }));
        return ends;
    }
};

TEST_F(TextLoadThreads, ColdWarmAndDamagedStart) {
    StringData& data = StringData::Instance();
    const std::string map = "string_map.json", cn = "string_cn.bytes", words = "string_dirty_word.bytes";
    const auto serve = [&](const std::string& name, const std::string& body) {
        server.Serve("/string/" + name, {.body = body});
    };

    // Cold, and the server does not have everything yet.
    serve(cn, TextFile({"一"}));
    EXPECT_EQ(
        LoadFiles({map, "string_en.bytes", words, cn}),
        (std::map<std::string, bool>{{map, false}, {"string_en.bytes", true}, {words, true}, {cn, true}}));
    serve(map, R"({"ONE":0})");
    EXPECT_EQ(LoadFiles({map, cn}), (std::map<std::string, bool>{{map, true}, {cn, true}}));
    EXPECT_EQ(data.GetString("ONE"), "一");
    EXPECT_EQ(server.RequestsFor("/string/" + cn), 1);
    EXPECT_EQ(server.RequestsFor("/string/string_en.bytes"), 0);
    EXPECT_EQ(server.RequestsFor("/string/" + words), 0);

    // The words may come last.
    serve(words, TextFile({"AB"}, true));
    EXPECT_EQ(LoadFiles({map, cn, words}, DirtyWords::Load).at(words), true);
    EXPECT_TRUE(data.CheckHasBadWord("a b"));
    EXPECT_EQ(data.FilterDirty("xab"), "x**");

    // Warm: no server.
    server.SetDown(true);
    serve(cn, TextFile({"二"}));
    EXPECT_EQ(LoadFiles({map, cn}), (std::map<std::string, bool>{{map, true}, {cn, true}}));
    EXPECT_TRUE(data.CheckHasBadWord("a b"));

    // Damaged: told, dropped, and fetched again.
    DefaultFileCacheManager().CacheFile(server.Url("/string/" + map), engine::AsBytes(R"({"ONE")"));
    std::map<std::string, bool> ends = LoadFiles({map, cn});
    EXPECT_FALSE(ends.at(map) && ends.at(cn));
    EXPECT_EQ(data.GetString("ONE"), "一");
    EXPECT_FALSE(DownLoadManager::Instance().HasCache(server.Url("/string/" + map)));
    server.SetDown(false);
    EXPECT_EQ(LoadFiles({map, cn}), (std::map<std::string, bool>{{map, true}, {cn, true}}));
    EXPECT_EQ(data.GetString("ONE"), "二");
}

}  // namespace
}  // namespace tolvi
