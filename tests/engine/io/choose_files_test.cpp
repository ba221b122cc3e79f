/*
 * Checks how the choice of pictures is asked for and answered, with a shell script named zenity in
 * place of the real window. The answer arrives through the main thread's queue, so Choose pumps
 * until it is there. The test changes environment variables and the Device, which belong to the
 * whole process.
 */
#include "engine/io/choose_files.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <optional>
#include <thread>

#include "engine/core/main_thread.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

using Paths = std::vector<std::string>;

Paths Choose(PictureChoice::Many many) {
    std::optional<Paths> answer;
    PictureChoice::Ask(many, [&](Paths paths) { answer = std::move(paths); });
    // Waits for 20 seconds at most. The text "no answer" tells a missing answer from an empty
    // choice.
    for (int i = 0; i < 2000 && !answer; ++i) {
        MainThread::Pump();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return answer.value_or(Paths{"no answer"});
}

// A program of that name which chooses what its script says.
TEST(PictureChoice, TakesWhatTheWindowAnswers) {
    MainThread::Claim();
    const test::TemporaryFolder folder;
    const std::string search_path = std::getenv("PATH");
    // The folder comes first, so its script is found before an installed program of that name.
    setenv("PATH", (folder.Path() + ":" + search_path).c_str(), 1);
    setenv("DISPLAY", ":none", 1);
    const auto answer = [&](const std::string& script) {
        ASSERT_TRUE(WriteTextFile(folder / "zenity", "#!/bin/sh\n" + script));
        std::filesystem::permissions(folder / "zenity", std::filesystem::perms::owner_all);
    };
    // The space in the first path shows that the answer is split at line ends only.
    answer("case \"$*\" in *--multiple*) printf '/a b.png\\n/c.png\\n';; *) echo '/a b.png';; esac");
    EXPECT_EQ(Choose(PictureChoice::Many::No), Paths{"/a b.png"});
    EXPECT_EQ(Choose(PictureChoice::Many::Yes), (Paths{"/a b.png", "/c.png"}));
    answer("exit 1");
    EXPECT_EQ(Choose(PictureChoice::Many::No), Paths());
    // A program that cannot be found counts like a window that was cancelled: nothing is chosen.
    setenv("PATH", "/nowhere", 1);
    EXPECT_EQ(Choose(PictureChoice::Many::No), Paths());
    setenv("PATH", search_path.c_str(), 1);

    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    EXPECT_FALSE(PictureChoice::IsPossible());
    // A picture given by the Device is the answer even without a display.
    Device().picture = "/given.png";
    EXPECT_TRUE(PictureChoice::IsPossible());
    EXPECT_EQ(Choose(PictureChoice::Many::No), Paths{"/given.png"});
    Device().picture.clear();
    MainThread::Clear();
}

}  // namespace
}  // namespace engine
