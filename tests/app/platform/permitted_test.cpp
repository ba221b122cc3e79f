/*
 * Checks that the player's position and a picture reach the game only when the simulated device
 * has them to give. Both tests ask once while the field in engine::Device() is empty, then fill it
 * and ask again. The fixture empties these shared fields afterwards, so that a later test starts
 * from a refusal again.
 */
#include "app/platform/gps_manager.h"
#include "app/platform/open_file_panel_manager.h"
#include "engine/core/main_thread.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class PermittedTest : public StoreTest {
  protected:
    PermittedTest() { engine::MainThread::Claim(); }
    ~PermittedTest() override {
        engine::Device().position.reset();
        engine::Device().picture.clear();
        engine::MainThread::Clear();
    }
};

TEST_F(PermittedTest, NobodyLearnsWhereThePlayerIsUnlessHeSaysSo) {
    Heard known(EVENT_DEFINE::GET_GPS_INFO_FINISH);
    GpsManager::Instance().GetGpsInfo();
    EXPECT_EQ(known.count, 0);
    EXPECT_FALSE(GpsManager::Instance().isLocation);
    engine::Device().position = {.latitude = 48.5f, .longitude = 9};
    GpsManager::Instance().GetGpsInfo();
    EXPECT_EQ(known.count, 1);
    EXPECT_EQ(GpsManager::Instance().gps_info.latitude, 48.5f);
}

TEST_F(PermittedTest, APictureIsChosenWhereThereIsAnybodyToAsk) {
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    std::vector<std::string> chosen;
    const auto take = [&](const std::string& path) { chosen.push_back(path); };
    OpenFilePanelManager::Instance().OpenFilePanel(take);
    // The choice is looked for only after the main thread has been pumped, in both rounds.
    engine::MainThread::Pump();
    EXPECT_TRUE(chosen.empty()) << "refused";
    engine::Device().picture = "/own.png";
    OpenFilePanelManager::Instance().OpenFilePanel(take);
    engine::MainThread::Pump();
    EXPECT_EQ(chosen, std::vector<std::string>{"/own.png"});
}

}  // namespace
}  // namespace game
