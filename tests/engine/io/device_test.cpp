/*
 * Checks the facts that the engine tells about its machine and how it hands addresses and folders
 * to the desktop. Neither part depends on the real system: battery facts come from a temporary
 * tree of small text files, and a script named xdg-open, put first on PATH, records the arguments
 * it gets. PATH belongs to the whole process, so the test that changes it keeps the old value and
 * sets it back at its end.
 */
#include "engine/io/device.h"

#include <filesystem>
#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

TEST(Device, KnowsItsMachine) {
    EXPECT_THAT(Device().operating_system, testing::MatchesRegex("Linux [0-9.]*[0-9]"));
    EXPECT_GT(Device().memory_megabytes, 100);
    EXPECT_GE(Device().cores, 1);
}

TEST(Device, ReadsItsOwnBatteryAndNoOther) {
    const test::TemporaryFolder supplies;
    // Writes one file per fact, ending in a newline. A second call for the same name replaces just
    // the facts it lists, so BAT0 can later change its status and keep its capacity.
    const auto supply = [&](const std::string& name,
                            std::initializer_list<std::pair<const char*, const char*>> facts) {
        for (const auto& [fact, text] : facts) {
            ASSERT_TRUE(WriteTextFile(supplies / name + "/" + fact, std::string(text) + "\n"));
        }
    };
    EXPECT_LT(BatteryLevel(supplies / "absent"), 0);
    supply("AC", {{"type", "Mains"}, {"online", "1"}});
    // Were the mouse counted, the level would be 0.5 and charging true; its scope marks it as a
    // battery of something else.
    supply("mouse", {{"type", "Battery"}, {"scope", "Device"}, {"capacity", "50"}, {"status", "Charging"}});
    EXPECT_LT(BatteryLevel(supplies.Path()), 0);
    EXPECT_FALSE(BatteryCharging(supplies.Path()));
    supply("BAT0", {{"type", "Battery"}, {"capacity", "75"}, {"status", "Charging"}});
    EXPECT_FLOAT_EQ(BatteryLevel(supplies.Path()), 0.75f);
    EXPECT_TRUE(BatteryCharging(supplies.Path()));
    supply("BAT0", {{"status", "Discharging"}});
    EXPECT_FALSE(BatteryCharging(supplies.Path()));
}

TEST(DeviceUntrusted, OpensOnlyWebAddressesAndWithoutAShell) {
    const test::TemporaryFolder folder;
    const LogCapture log;
    const std::string opener = folder / "xdg-open";
    // The script ends each argument with a bar and writes to another name first. The move makes
    // "opened" appear with its full content, so whoever sees it can read it at once.
    ASSERT_TRUE(WriteTextFile(opener, "#!/bin/sh\nprintf '%s|' \"$@\" > '" + folder.Path() + "/part'\nmv '" +
                                          folder.Path() + "/part' '" + folder.Path() + "/opened'\n"));
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    const std::string search_path = std::getenv("PATH");
    setenv("PATH", (folder.Path() + ":" + search_path).c_str(), 1);

    for (const char* url : {"file:///etc/passwd", "--help", "javascript:x", ""})
        EXPECT_FALSE(OpenWebAddress(url));
    EXPECT_TRUE(OpenWebAddress("http://a.example/x;touch y?a=$(id)&b= c"));
    const auto is_opened = [&] {
        // The opener runs on its own, so this polls for up to 1000 times 10 ms, about ten seconds.
        for (int i = 0; i < 1000 && !FileExists(folder / "opened"); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return FileExists(folder / "opened");
    };
    EXPECT_TRUE(is_opened());
    // A single bar at the end proves a single argument. The space became %20 in the path and + in
    // the query, while the semicolon and $(id) arrived as plain text.
    EXPECT_EQ(ReadTextFile(folder / "opened"), "http://a.example/x;touch%20y?a=$(id)&b=+c|");

    EXPECT_FALSE(OpenFolder(folder / "absent"));
    // Without this, the file of the first run would satisfy the wait for the second.
    std::filesystem::remove(folder / "opened");
    EXPECT_TRUE(OpenFolder(folder.Path()));
    EXPECT_TRUE(is_opened());
    EXPECT_EQ(ReadTextFile(folder / "opened"), folder.Path() + "|");

    setenv("PATH", "/nowhere", 1);
    EXPECT_FALSE(OpenWebAddress("http://a.example/"));
    setenv("PATH", search_path.c_str(), 1);
}

}  // namespace
}  // namespace engine
