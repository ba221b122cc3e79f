#pragma once

#include <gtest/gtest.h>
#include <memory>
#include <string_view>
#include <vector>

#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "base/event.h"
#include "base/storage/save_queue.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "net/i_net_manager.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/temporary_folder.h"

namespace game {

// Gives a manager this table.
template <class Manager, class Table>
void Load(const Table& table) {
    ASSERT_TRUE(ReplaceTable<Manager>(table));
}

// A row of the table of settings.
struct TestSetting {
    SYSTEMCONFIG_ID id;
    int32_t intvalue = 0;
    std::vector<int32_t> param = {};
};

// Counts how often an event without arguments is raised.
class Heard {
  public:
    explicit Heard(const tolvi::Event<>& event) : event_(event) {
        event_.Listen(engine::Bind<&Heard::Count>(this));
    }
    ~Heard() { event_.Ignore(engine::Bind<&Heard::Count>(this)); }
    Heard(const Heard&) = delete;
    Heard& operator=(const Heard&) = delete;

    int count = 0;

  private:
    void Count() { ++count; }

    const tolvi::Event<> event_;
};

// A new store for each test, with a server that only listens, a clock that stands still, no settings, and a
// device without any files.
class StoreTest : public testing::Test, protected INetManager {
  protected:
    StoreTest() {
        static const test::TemporaryFolder folder;
        tolvi::SaveQueue::Instance().Finish();  // what the test before this one has kept there
        engine::SetPersistentFolder(folder.Path());
        engine::DeleteFolder(folder.Path());
        engine::Preferences::Shared().DeleteAll();
        now = 1'800'000'000'000;
        Server::ReplaceForTest(this, [] { return now; });
        for (const Feature* feature : Features()) {
            for (const StoreRow& row : feature->stores) {
                if (row.renew) row.renew();
            }
        }
        Settings({});
        Store<UserCurrentDBVO>().session_id = 812;
    }
    ~StoreTest() override {
        tolvi::SaveQueue::Instance().Finish();
        Server::ReplaceForTest(nullptr, nullptr);
    }

    static void Settings(const std::vector<TestSetting>& settings) {
        SystemConfigVO table;
        // Without these the manager takes no table.
        for (const SYSTEMCONFIG_ID id :
             {SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_0, SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_1,
              SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_2}) {
            table.system.Add().index = static_cast<int32_t>(id);
        }
        for (const TestSetting& setting : settings) {
            SystemVO& row = table.system.Add();
            row.index = static_cast<int32_t>(setting.id);
            row.intvalue = setting.intvalue;
            row.param = setting.param;
        }
        Load<SystemConfigManager>(table);
    }

    struct Sent {
        int32_t type;
        Payload data;
    };
    std::vector<Sent> sent;
    static inline int64_t now = 0;

  private:
    void SendById(int32_t type, Payload data) override { sent.push_back({type, std::move(data)}); }
    void RegCallBack(int32_t, const Handler&) override {}
    void UnRegCallBack(int32_t, const Handler&) override {}
};

}  // namespace game
