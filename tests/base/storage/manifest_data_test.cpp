#include "base/storage/manifest_data.h"

#include "base/ordered_map.h"
#include "engine/core/error.h"
#include "tests/base/storage/storage_fixture.h"

namespace tolvi {
namespace {

struct ItemsVO {
    std::vector<int32_t> prices;
    std::string name;

    void read(ByteBuf& data) {
        data.Read(prices);
        data.Read(name);
    }
};

struct ItemsIndex {
    int32_t total = 0;

    void InitData(const ItemsVO& table) {
        if (table.prices.empty()) engine::Throw(engine::ErrorKind::Format, "no prices");
        for (const int32_t price : table.prices) total += price;
    }
};

struct ItemConfigManager : ManifestData<ItemConfigManager, ItemsVO, ItemsIndex> {
    const ItemsVO& Items() const { return Data(); }
    int32_t Total() const { return Lookup().total; }
};

std::string Table(const std::vector<int32_t>& prices) {
    ByteBuf file(1000);
    file.Write(prices);
    file.Write(std::string_view("table"));
    return std::string(engine::AsText(file.GetRaw()));
}

struct ManifestDataThreads : StorageFixture {
    bool Load() {
        std::atomic<int> ends = 0;
        bool loaded = false;
        manager.LoadBytesDataFromURL(url, [&](bool success, const std::string& got) {
            EXPECT_EQ(got, url);
            EXPECT_FALSE(engine::MainThread::IsCurrent());
            loaded = success;
            ++ends;
        });
        EXPECT_TRUE(PumpUntil([&] { return ends > 0; }));
        return loaded;
    }

    ItemConfigManager manager;
    const std::string url = server.Url("/item.bytes");
};

TEST_F(ManifestDataThreads, ColdWarmAndDamagedStart) {
    EXPECT_FALSE(Load());
    EXPECT_FALSE(manager.IsInitialized());
    EXPECT_TRUE(manager.Items().prices.empty());

    server.Serve("/item.bytes", {.body = Table({1, 2, 3})});
    EXPECT_TRUE(Load());
    EXPECT_TRUE(manager.IsInitialized());
    EXPECT_EQ(manager.Total(), 6);
    const ItemsVO& first = manager.Items();

    // Warm: no server.
    server.SetDown(true);
    EXPECT_TRUE(Load());

    // Damaged: told, dropped, and fetched again. Meanwhile the old table stays.
    const std::string whole = Table({4, 5});
    for (const std::string& damaged :
         {whole.substr(0, 6), whole.substr(0, whole.size() - 3), std::string(), Table({})}) {
        DefaultFileCacheManager().CacheFile(url, engine::AsBytes(damaged));
        EXPECT_FALSE(Load()) << damaged.size();
        EXPECT_FALSE(DownLoadManager::Instance().HasCache(url));
        EXPECT_TRUE(manager.IsInitialized());
        EXPECT_EQ(manager.Items().prices, (std::vector{1, 2, 3}));
    }
    server.Serve("/item.bytes", {.body = whole});
    EXPECT_FALSE(Load());
    server.SetDown(false);
    EXPECT_TRUE(Load());
    EXPECT_EQ(manager.Total(), 9);
    // Whoever still holds an old row may go on reading it.
    EXPECT_EQ(first.prices.size(), 3u);
}

}  // namespace
}  // namespace tolvi

INSTANCE(tolvi::ItemConfigManager)
