/*
 * Loads tables, meshes, maps and picture lists by URL from the fixture's server, with good, cut
 * and missing files among them. The loads answer through callbacks, so each case keeps its results
 * in atomics and pumps until the awaited answers are in before it looks at them. The managers
 * behind TableLoaders and the HostSettings outlive a single case, while the mesh, map and picture
 * managers are made anew.
 */
#include <atomic>

#include "config/constants/define.h"
#include "config/constants/host_settings.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "config/managers/battles/navmesh_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/table_loaders.h"
#include "tests/base/storage/storage_fixture.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// All tables of the sample content, behind a real server.
struct StartUpLoadThreads : tolvi::StorageFixture {
    StartUpLoadThreads() {
        for (const TableLoader& table : TableLoaders())
            Serve(table.file, SampleContent().Resource(table.file));
    }
    // The settings are shared by the whole program, and the pictures case points them at this
    // fixture's server. They are reset here because that server doesn't outlive the fixture.
    ~StartUpLoadThreads() override { HostSettings::Set({}); }

    void Serve(std::string_view file, const engine::Bytes& content) {
        server.Serve(engine::Concat("/", file), {.body = std::string(engine::AsText(content))});
    }
    std::string Url(std::string_view file) const { return server.Url(engine::Concat("/", file)); }

    // How many tables were read.
    int LoadAll() {
        // The callbacks hold both counters by reference, so this function has to wait for the last
        // of them before it returns.
        std::atomic<int> ends = 0, good = 0;
        for (const TableLoader& table : TableLoaders()) {
            table.manager().LoadBytesDataFromURL(Url(table.file), [&](bool success, const std::string&) {
                // The success is counted before the end. Otherwise the wait could see the last end
                // while good is still one short.
                good += success;
                ++ends;
            });
        }
        EXPECT_TRUE(PumpUntil([&] { return ends == static_cast<int>(TableLoaders().size()); }));
        return good;
    }
};

TEST_F(StartUpLoadThreads, ReadsEveryTableAndKeepsWhatItHandedOut) {
    const auto all = static_cast<int>(TableLoaders().size());
    EXPECT_EQ(LoadAll(), all);
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(600100);
    ASSERT_TRUE(hero);
    const int32_t population = hero->population;

    // The next start finds a cut file on the device and a new table on the server.
    auto heroes = TableOf<HeroConfigVO>(SampleContent().Resource("hero_config.bytes"));
    heroes.hero.Add(600100).population = 77;
    Serve("hero_config.bytes", FileOf(heroes));
    // Ten zero bytes take the place of the cached hero table under the same address.
    const engine::Bytes cut(10);
    tolvi::DefaultFileCacheManager().CacheFile(Url("hero_config.bytes"), cut);
    // The cut file is taken from the cache, although the server has a good one, and costs one
    // table. It doesn't stay there: the next load brings the server's new table with the
    // population of 77.
    EXPECT_EQ(LoadAll(), all - 1);
    EXPECT_EQ(LoadAll(), all);
    EXPECT_EQ(HeroConfigManager::Instance().GetHeroData(600100)->population, 77);
    // The row handed out before the reload still holds its old value, so a new read must neither
    // free nor overwrite rows that callers keep.
    EXPECT_EQ(hero->population, population);
}

TEST_F(StartUpLoadThreads, NavigationMeshesComeTogetherOrNotAtAll) {
    // The sizes 3 and 5 tell the two meshes apart later on.
    Serve("nav/a.bytes", engine::Bytes(3));
    Serve("nav/b.bytes", engine::Bytes(5));
    std::vector<FileVO> files;
    // "gone" is listed but not served, so its load ends as well, without success: three ends, two
    // of them good.
    for (const std::string name : {"a", "b", "gone"}) {
        files.push_back({.path = "nav/" + name + ".bytes", .url = Url("nav/" + name + ".bytes")});
    }
    NavmeshConfigManager meshes;
    std::atomic<int> ends = 0, good = 0;
    meshes.LoadDataFromURL(files, [&](bool success, const std::string&) {
        good += success;
        ++ends;
    });
    EXPECT_TRUE(PumpUntil([&] { return ends == 3; }));
    EXPECT_EQ(good, 2);

    std::atomic<size_t> first = 0, second = 0;
    // One missing mesh holds back the whole answer: the callback isn't called with only a part of
    // them.
    meshes.GetNavmeshDatas({"a", "gone"}, [](const auto&) { ADD_FAILURE(); });
    // The answer keeps the order of the request, b before a, and not that of the loading. As
    // second is set last, waiting for it covers first too.
    meshes.GetNavmeshDatas({"b", "a"}, [&](const std::vector<engine::Bytes>& both) {
        first = both[0].size();
        second = both[1].size();
    });
    EXPECT_TRUE(PumpUntil([&] { return second > 0; }));
    EXPECT_EQ(first, 5u);
    EXPECT_EQ(second, 3u);
}

TEST_F(StartUpLoadThreads, MapsComeWithTheirCameraOrWithoutOne) {
    MapDataConfigManager maps;
    // The camera's file is found by the map's key with "camera" in front: cameram1 belongs to m1.
    for (const std::string file : {"map/m1.bytes", "map/cameram1.bytes"}) {
        Serve(file, SampleContent().Resource(file));
    }
    // The same map as m1, under a key that has no camera file. It still loads, only without a
    // camera.
    Serve("map/bare.bytes", SampleContent().Resource("map/m1.bytes"));
    Serve("map/cut.bytes", engine::Bytes(7));
    std::vector<FileVO> files;
    for (const std::string name : {"m1", "cameram1", "bare", "cut", "gone"}) {
        files.push_back({.path = "map/" + name + ".bytes", .url = Url("map/" + name + ".bytes")});
    }
    maps.LoadDataFromURL(files);
    const auto load = [&](const std::string& key) {
        // -1 stands for no answer yet. The callback makes it 0 or 1, so a failure ends the wait
        // just as a success does.
        std::atomic<int> answer = -1;
        maps.InitMapData(key, [&](bool success) { answer = success; });
        EXPECT_TRUE(PumpUntil([&] { return answer >= 0; }));
        return answer == 1;
    };
    EXPECT_TRUE(load("m1"));
    EXPECT_TRUE(maps.GetMap("m1")->camera);
    EXPECT_TRUE(load("bare"));
    EXPECT_FALSE(maps.GetMap("bare")->camera);
    // Three ways to fail: the content can't be read, the file is listed but not served, or the key
    // was never listed. None of them leaves a map behind.
    for (const std::string broken : {"cut", "gone", "unknown"}) {
        EXPECT_FALSE(load(broken)) << broken;
        EXPECT_FALSE(maps.GetMap(broken)) << broken;
    }
    // Clear drops the manager's own hold on the map, but a caller's shared pointer keeps the data
    // alive.
    const std::shared_ptr<const BattleMapData> kept = maps.GetMap("m1");
    maps.Clear();
    EXPECT_FALSE(maps.GetMap("m1"));
    EXPECT_FALSE(kept->points.path_array.empty());
}

TEST_F(StartUpLoadThreads, PicturesThatChangedLeaveTheirCache) {
    HostSettings::Set({.content_host = server.Url("/")});
    ImageMainfestConfigManager pictures;
    const auto load = [&](const ImageMainfestVO& list) {
        server.Serve("/pictures", {.body = std::string(engine::AsText(FileOf(list)))});
        std::atomic<bool> loaded = false;
        pictures.LoadBytesDataFromURL(server.Url("/pictures"), [&](bool success, const std::string&) {
            EXPECT_TRUE(success);
            loaded = true;
        });
        EXPECT_TRUE(PumpUntil([&] { return loaded.load(); }));
    };
    const auto url = [](const std::string& name) { return DEFINE::CDN_IMAGE_URL() + name; };
    ImageMainfestVO list;
    for (const std::string name : {"same", "other_md5", "other_size", "gone"}) {
        ImageFileVO& file = list.files.Add(name);
        file.md5 = "1";
        file.path = name;
        // The pictures are in the cache before the first list arrives. That list is what the
        // second one is compared with.
        pictures.imageFileCacheManager.CacheFile(url(name), engine::Bytes(3));
    }
    load(list);
    ImageMainfestVO next;
    next.res_version = 2;
    for (const std::string name : {"same", "other_md5", "other_size"}) {
        ImageFileVO& file = next.files.Add(name);
        file.md5 = name == "other_md5" ? "2" : "1";
        // The comparison gives a size of 1 for other_size and 0 for the rest, so this picture
        // differs by its size alone while its md5 stays "1".
        file.file_size = name == "other_size";
    }
    load(next);
    EXPECT_TRUE(pictures.imageFileCacheManager.HasCache(url("same")));
    // A new md5, a new size or a missing entry is each enough to drop the cached picture.
    for (const std::string name : {"other_md5", "other_size", "gone"}) {
        EXPECT_FALSE(pictures.imageFileCacheManager.HasCache(url(name))) << name;
    }
    const ViedoFileCacheManager& films = pictures.viedoFileCacheManager;
    // Both addresses give the same path, so the ".avpk" ending makes no difference to where a film
    // is kept.
    EXPECT_EQ(films.UrlToFilePath("http://a/b.mp4"), films.UrlToFilePath("http://a/b.mp4.avpk"));
}

}  // namespace
}  // namespace game
