#include "app/options.h"

#include <gmock/gmock.h>

#include "engine/core/error.h"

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
        {{"--headless", "--size"}, "no 1280x720 behind --size"},
        {{"--size", "5x5"}, "'5x5' is no 1280x720 for --size"},
        {{"--lobby", "here"}, "'here' is no ADDRESS:PORT for --lobby"},
        {{"--trace", "messages,all"}, "'messages,all' is no KINDS for --trace"},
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

}  // namespace
}  // namespace game
