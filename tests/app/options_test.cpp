#include "app/options.h"

#include <gmock/gmock.h>

#include "engine/core/error.h"
#include "ui/developer/zuobi_setting_ui.h"

namespace game {
namespace {

Options Read(const std::vector<const char*>& words) {
    return Options::Read(words);
}

TEST(Options, AreReadInAnyOrder) {
    const Options options =
        Read({"--size", "800x600", "--headless", "--host", "http://host/", "--record", "all"});
    EXPECT_TRUE(options.headless);
    EXPECT_EQ(options.width, 800);
    EXPECT_EQ(options.hosts.content_host, "http://host/");
    EXPECT_EQ(options.replay.then, ReplayRequest::Then::Record);
}

TEST(Options, AreNamedWhenTheyMakeNoSense) {
    const struct {
        std::vector<const char*> words;
        const char* problem;
    } cases[] = {
        {{"--headless", "--fast"}, "unknown option --fast"},
        {{"main"}, "unknown option main"},
        {{"--headless", "--size"}, "--size needs a value\n  --size WIDTHxHEIGHT"},
        {{"--size", "5x5"}, "--size can't be '5x5'\n  --size WIDTHxHEIGHT"},
        {{"--lobby", "here"}, "--lobby can't be 'here'\n"},
        {{"--trace", "messages,all"}, "--trace can't be 'messages,all'\n"},
        {{"--position", "here"}, "--position can't be 'here'\n  --position LATITUDE,LONGITUDE"},
        {{"--speech", "ftp://host/"}, "--speech can't be 'ftp://host/'\n  --speech URL"},
        {{"--log", "net=loud"}, "--log can't be 'net=loud'\n"},
    };
    for (const auto& [words, problem] : cases) {
        try {
            Read(words);
            ADD_FAILURE() << problem;
        } catch (const engine::Error& error) {
            EXPECT_THAT(error.what(), testing::StartsWith(problem));
        }
    }
}

TEST(Options, LeaveOutTutorialsForWhoeverTriesSomething) {
    const struct {
        std::vector<const char*> words;
        bool is_taught;
    } cases[] = {
        {{}, true},
        {{"--size", "800x600"}, true},
        {{"--battle", "tower"}, false},
        {{"--developer"}, false},
        {{"--developer", "--tutorials"}, true},
    };
    for (const auto& [words, is_taught] : cases)
        EXPECT_EQ(Read(words).tutorials, is_taught) << testing::PrintToString(words);
    DeveloperCanvasUI::is_wanted = false;
}

}  // namespace
}  // namespace game
