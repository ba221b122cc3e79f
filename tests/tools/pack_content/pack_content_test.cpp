#include "tools/pack_content/pack_content.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>

#include "base/md5_utils.h"
#include "base/storage/json_manager.h"
#include "base/storage/manifest_data.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "config/managers/table_loaders.h"
#include "config/records/cards.h"
#include "config/records/downloads.h"
#include "config/records/enemies.h"
#include "config/records/heroes.h"
#include "config/records/items.h"
#include "config/records/maps.h"
#include "config/records/resources.h"
#include "config/records/shared.h"
#include "config/records/skills.h"
#include "config/records/system.h"
#include "config/records/table_catalogue.h"
#include "config/records/triggers.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "net/messages/message_catalogue.h"
#include "tests/support/record_checks.h"
#include "tests/support/table_file.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_content/references.h"
#include "tools/pack_content/sample_content.h"
#include "tools/pack_content/tones.h"

namespace game {
namespace {

using testing::ElementsAre;

std::string OnHost(const std::string& url) {
    return url.substr(DEFINE::ContentUrl("").size());
}

template <class Record>
Record ReadDocument(const PackedContent& content, const std::string& url) {
    return *tolvi::JsonManager::StringToVO<Record>(engine::AsText(content.files.at(OnHost(url))));
}

// A folder of sources for one test.
class Sources {
  public:
    Sources(std::initializer_list<std::pair<std::string_view, std::string_view>> files) {
        for (const auto& [name, text] : files) Write(name, text);
    }
    void Write(std::string_view name, std::string_view text) { engine::WriteTextFile(folder_ / name, text); }
    PackedContent Pack(const std::string& films = {}) const {
        return PackContent(folder_.Path(), {}, {}, films);
    }

  private:
    test::TemporaryFolder folder_;
};

TEST(SampleContent, LoadsEveryManagerUnlessItIsCut) {
    for (const TableLoader& loader : TableLoaders()) {
        const engine::Bytes& file = SampleContent().Resource(loader.file);
        EXPECT_FALSE(loader.manager().Read(engine::ByteView(file).first(file.size() / 2))) << loader.file;
        EXPECT_TRUE(loader.manager().Read(file)) << loader.file;
    }
}

TEST(SampleContent, ComesBackAsItWasWritten) {
    size_t checked = 0;
    for (const TableFile& table : TableFiles()) {
        if (table.path.find('*') != std::string_view::npos) continue;
        const engine::Bytes& file = SampleContent().Resource(table.path);
        const tolvi::AnyRow record = Decode(*table.record, file);
        EXPECT_EQ(engine::AsText(Encode(*table.record, record.Find()).GetRaw()), engine::AsText(file))
            << table.path;
        ++checked;
    }
    EXPECT_GT(checked, 60u);
}

// One who resists from the first frame on walks on while he is stunned.
TEST(SampleContent, HasEnemiesWhoCanBeStunned) {
    size_t checked = 0;
    for (const auto& [path, file] : SampleContent().files) {
        if (path.find("/battle_spawns/") == std::string::npos) continue;
        for (const auto& [id, enemy] : TableOf<BattleSpawnsConfigVO>(file).enemys) {
            EXPECT_GE(enemy.control_protect_time, 60) << path << ": " << id;
            ++checked;
        }
    }
    EXPECT_GT(checked, 0u);
}

// Who tries a map sits first, and doesn't notice what others lack.
TEST(SampleContent, HasCamerasForAllSeats) {
    size_t checked = 0;
    for (const auto& [path, file] : SampleContent().files) {
        if (path.find("/map/camera") == std::string::npos) continue;
        const auto& seats = TableOf<MapCameraConfigVO>(file).default_transforms_pos;
        for (const auto& places : seats) EXPECT_GE(places.Count(), seats.size()) << path;
        ++checked;
    }
    EXPECT_GT(checked, 0u);
}

TEST(SampleContent, HasTexts) {
    const auto file = [](std::string_view path) {
        return std::make_shared<const engine::Bytes>(SampleContent().Resource(path));
    };
    tolvi::StringData& texts = tolvi::StringData::Instance();
    texts.LoadDataFromBytes(file("string/string_map.json"), file("string/string_cn.bytes"),
                            file("string/string_dirty_word.bytes"));
    EXPECT_EQ(texts.GetString("HERO_600100_NAME"), "岳铮");
    EXPECT_TRUE(texts.CheckHasBadWord("你这傻瓜"));
}

TEST(SampleContent, IsListedInTheManifest) {
    const auto manifest = ReadDocument<MainfestVO>(SampleContent(), DEFINE::CDN_MAINFEST_URL());
    for (const FileVO& file : manifest.files) {
        const engine::Bytes& content = SampleContent().Resource(file.path);
        EXPECT_EQ(file.md5, tolvi::MD5Utils::hex_md5(engine::AsText(content))) << file.path;
        EXPECT_EQ(file.file_size, std::ssize(content)) << file.path;
        EXPECT_EQ(file.url, file.path + "?" + file.md5);
    }
    const auto is_resource = [](const auto& file) { return file.first.starts_with("brenkvale/res/"); };
    EXPECT_EQ(std::ssize(manifest.files),
              std::count_if(SampleContent().files.begin(), SampleContent().files.end(), is_resource));
}

TEST(PackContent, ServesFilmsWhereClientsLookForThem) {
    const Sources sources{
        {"server.json", "{}"},
        {"string/cn.json", R"({"HERO_5_NAME": "", "HERO_5_SKIN": "", "HERO_5_DESC": ""})"},
        {"hero_config.json", R"({"skin_list": [{"skin_id": 5, "hero_preview_video": "5.mp4"}]})"}};
    const test::TemporaryFolder films;
    engine::WriteTextFile(films / "avpk_resource/hero/5/idle.avpk", "a film");
    engine::WriteTextFile(films / "logo/sky.avpk", "the sky");
    engine::WriteTextFile(films / "video/6.mp4", "a preview");
    const PackedContent content = sources.Pack(films.Path());
    ASSERT_THAT(content.problems, testing::IsEmpty());
    const auto manifest = ReadDocument<MainfestVO>(content, DEFINE::CDN_MAINFEST_URL());
    const auto film = std::find_if(manifest.files.begin(), manifest.files.end(),
                                   [](const FileVO& file) { return file.url.ends_with(".avpk"); });
    ASSERT_NE(film, manifest.files.end());
    EXPECT_EQ(film->url, engine::Concat(manifest.res_version, "/avpk_resource/hero/5/idle.avpk"));
    EXPECT_EQ(engine::AsText(content.Resource(film->url)), "a film");
    EXPECT_EQ(engine::AsText(content.files.at(OnHost(DEFINE::URL_VIDEO() + "6.mp4"))), "a preview");
    const auto server = ReadDocument<ServerCustomConfigVO>(content, DEFINE::SERVER_CONFIG_URL());
    EXPECT_EQ(engine::AsText(content.files.at(server.logo_video)), "the sky");
    const auto heroes = [](const PackedContent& packed) {
        return Decode(HeroConfigVO::Type, packed.Resource("hero_config.bytes"));
    };
    const auto preview = [&](const PackedContent& packed) {
        const tolvi::AnyRow table = heroes(packed);
        return static_cast<const HeroConfigVO*>(table.Find())->skin_list[0].hero_preview_video;
    };
    EXPECT_EQ(preview(content), "empty") << "there is none of him";
    engine::WriteTextFile(films / "video/5.mp4", "his");
    EXPECT_EQ(preview(sources.Pack(films.Path())), "5.mp4");
}

TEST(PackContent, TellsTheClientWhereTheServersAre) {
    const Sources sources{{"server.json", R"({"reconnect_time": 5000})"}};
    const auto server = ReadDocument<ServerCustomConfigVO>(sources.Pack(), DEFINE::SERVER_CONFIG_URL());
    EXPECT_EQ(server.lobby_server, "127.0.0.1");
    EXPECT_TRUE(server.is_ip);
    EXPECT_EQ(server.branch, DEFINE::BRANCE_NAME.Get());
    EXPECT_EQ(server.reconnect_time, 5000);
}

TEST(PackContent, WalksFromCornerToCorner) {
    const Sources sources{
        {"map/m.json", R"({"paths": {"p": {"points": [[0, 0, 0], [3, 0, 4], [3, 0, 0]]}}})"}};
    const auto map = TableOf<MapDataConfigVO>(sources.Pack().Resource("map/m.bytes"));
    const PathPointConfig& path = *map.paths.Find("p");
    EXPECT_EQ(path.name, "p");
    ASSERT_EQ(path.points.size(), 900u);  // 5 + 4 units, a hundred points each
    EXPECT_EQ(path.points[500], (engine::FixedVec3{3, 0, 4}));
    for (size_t i = 1; i < path.points.size(); ++i) {
        const engine::FixedVec3 step = path.points[i] - path.points[i - 1];
        EXPECT_NEAR(engine::Hypot(step.x, step.y, step.z).ToDouble(), 0.01, 1e-6) << i;
    }
}

TEST(PackContent, PutsNodesAndEventsIntoTheirLists) {
    const Sources in_short{{"trigger_configV2.json", R"({"triggers": {"7": {"pipelines": {"p": {"nodes": {
            "every attack": {"HeroNormalAttackViewModel": {"out_point": "count"}},
            "hits": {"CustomIntLiteralNode": {"value": 5}},
            "count": {"SetIntNode": {"in_smid": "hits.1", "in_value": "one"}},
            "one": {"IntLiteralNode": 1}}}}}}})"},
                           {"skill_config.json", R"({"skill_map": {"s": {"timeline": [{"events": [
            {"from": 2, "to": 9, "play_animation": {"animation_name": "a"}},
            {"from": 3, "to": 3, "use_trigger": {"trigger_id": 7}}]}]}}})"}};
    const Sources in_full{{"trigger_configV2.json", R"({
            "triggers": {"7": {"pipelines_ids": ["p"], "pipelines": {"p": {
                "id": "p", "trigger_type_id": 2, "event_node_index": 0, "cache_length": [1, 0]}}}},
            "base_event_nodes": [{"out_point": [8, 0, 0]}],
            "literal_cache_int": [{"value": 5}],
            "at_set_int": [{"in_smid": [38, 0, 1], "in_value": [43, 0, 0]}],
            "literal_int": [1]})"},
                          {"skill_config.json", R"({
            "skill_map": {"s": {"timeline": [{"action_list": [
                {"type": 2, "action_list": [{"event_array_index": 0, "start_frame": 2, "end_frame": 9}]},
                {"type": 13, "action_list": [{"event_array_index": 0, "start_frame": 3, "end_frame": 3}]}]}]}},
            "play_animation_list": [{"animation_name": "a"}],
            "use_trigger_list": [{"trigger_id": 7}]})"}};
    EXPECT_THAT(in_short.Pack().problems, ElementsAre());
    EXPECT_EQ(TableOf<TriggerConfigV2VO>(in_short.Pack().Resource("trigger_configV2.bytes")),
              TableOf<TriggerConfigV2VO>(in_full.Pack().Resource("trigger_configV2.bytes")));
    EXPECT_EQ(TableOf<SkillConfigVO>(in_short.Pack().Resource("skill_config.bytes")),
              TableOf<SkillConfigVO>(in_full.Pack().Resource("skill_config.bytes")));
}

TEST(PackContent, WritesOutWhatGrowsOrIsAlike) {
    const Sources in_short{{"hero_config.json", R"({
            "hero": {"600100": {"colour": 2, "population": 3}, "600200": {"like": 600100, "population": 1}},
            "skin_list": [{"skin_id": 600101}, {"skin_id": 600100, "skill_id": "s"}],
            "skill": {"s": {"args": {"count": 3, "first": 0.95, "step": 0.05}}}})"},
                           {"skill_config.json", R"({"skill_map": {"s": {}}})"},
                           {"string/cn.json", R"({
            "HERO_600100_NAME": "", "HERO_600100_SKIN": "", "HERO_600100_DESC": "",
            "HERO_600101_NAME": "", "HERO_600101_SKIN": "", "HERO_600101_DESC": ""})"},
                           {"card_config.json", R"({
            "hero_level_property": {"600100": {}, "600200": {}},
            "hero_level_up": [
                {"colour": 3},
                {"count": 2, "first": {"need_exp": -5}, "step": {"level": 1, "need_exp": 10, "cost_item": [[0, 2]]}},
                {"count": 3, "first": {"need_exp": 1}, "from": {"1": {"need_exp": 7}, "2": {"is_break": 1}}},
                {"count": 2, "round": [{"need_exp": 1}, {"need_exp": 3}], "step": {"need_exp": 10}}
            ]})"}};
    const PackedContent content = in_short.Pack();
    ASSERT_THAT(content.problems, ElementsAre());
    const auto heroes = TableOf<HeroConfigVO>(content.Resource("hero_config.bytes"));
    EXPECT_EQ(heroes.hero.Find(600200)->colour, 2);
    EXPECT_EQ(heroes.hero.Find(600200)->population, 1);
    EXPECT_EQ(heroes.skin_list[0].hero_config_id, 600100);
    EXPECT_EQ(heroes.skin_list[0].battle_colour, 2);
    EXPECT_EQ(heroes.skin_list[0].icon, "hero/600101/icon");
    EXPECT_EQ(heroes.skin_list[0].skill_id, "s") << "whatever he wears";
    EXPECT_THAT(heroes.skill.Find("s")->args,
                ElementsAre(engine::Fixed::Of("0.95"), engine::Fixed(1), engine::Fixed::Of("1.05")));
    const auto cards = TableOf<CardConfigVO>(content.Resource("card_config.bytes"));
    ASSERT_EQ(cards.hero_level_up.Count(), 10u);
    EXPECT_EQ(cards.hero_level_up[0].colour, 3);
    EXPECT_EQ(cards.hero_level_up[1].need_exp, -5);
    EXPECT_EQ(cards.hero_level_up[2].need_exp, 5);
    EXPECT_EQ(cards.hero_level_up[2].cost_item[0].count, 2);
    EXPECT_EQ(cards.hero_level_up[3].need_exp, 1);
    EXPECT_EQ(cards.hero_level_up[4].is_break, 0);
    EXPECT_EQ(cards.hero_level_up[5].need_exp, 7);
    EXPECT_EQ(cards.hero_level_up[5].is_break, 1);
    for (const auto& [row, need_exp] : {std::pair(6, 1), {7, 3}, {8, 11}, {9, 13}})
        EXPECT_EQ(cards.hero_level_up[row].need_exp, need_exp);
}

TEST(PackContent, NamesWhatIsWrong) {
    struct Case {
        std::string_view file;
        std::string_view text;
        std::string problem;
    };
    const Case cases[] = {
        {"hero_config.json", "{\n\"bullet\": {\"b\": {\"spede\": 3}}}",
         "hero_config.json:2: bullet.b.spede: a BulletConfigVO has no such field"},
        {"hero_config.json", "{\n\n\"skill\": {\"s\": {\"mp\": \"much\"}}}",
         "hero_config.json:3: skill.s.mp: must be a whole number of 32 bits, not much"},
        {"hero_config.json", R"({"bullet": {"b": {"speed": 1e3}}})",
         "hero_config.json:1: bullet.b.speed: must be a plain decimal number, not 1e3"},
        {"tower_config.json", R"({"battle_exp": {}})", "tower_config.json:1: battle_exp: must be a list"},
        {"tower_config.json", R"({"battle_exp": [[1, 2, 3, 4]]})",
         "tower_config.json:1: battle_exp[0]: must be a TowerBattleExp, which has 3 fields"},
        {"tower_config.json", R"({"ratio": 1, "ratio": 2})", "tower_config.json:1: ratio: is there twice"},
        {"tower_config.json", R"({"battle_exp": {"count": 2, "first": {"id": "a"}, "step": {"id": 1}}})",
         "tower_config.json:1: step: must have numbers where the first item has some"},
        {"tower_config.json", R"({"battle_exp": {"count": 2, "first": {}, "from": {"2": {}}}})",
         "tower_config.json:1: from: must name one of the items"},
        {"item.json", R"({"item": {"1": {"like": 2}}})", "item.json:1: item.1.like: there is no 2 before it"},
        {"item.json", R"({"item": {"1": {}, "01": {}}})", "item.json:1: item.01: must be there only once"},
        {"itme.json", "{}", "itme.json:1: there is no table of this name"},
        {"card_config.json", R"({"buff_pool": [{"trigger_id": 6}]})",
         "card_config.json:1: buff_pool[0].trigger_id: there is no 6 in trigger_configV2.triggers"},
        {"item.json", R"({"item": {"1": {"item_name": "TEA"}}})",
         "item.json:1: item.1.item_name: there is no TEA in string"},
        {"loading.json", R"({"download": [{"assets": ["sky.png"]}]})",
         "loading.json:1: download[0].assets[0]: there is no sky.png in bundles"},
        {"new_player.json", R"({"MAIL": {}})",
         "new_player.json:1: MAIL: there is no reply with a record of this name"},
        {"new_player.json", R"({"PACKAGE_GVE_HERO_SYNC": {"hero_have_skin_ids": [7]}})",
         "new_player.json:1: hero_have_skin_ids[0]: there is no 7 in hero_config.skin_list.skin_id"},
        {"bundles.json", R"({"hall": []})", "bundles.json:1: hall: there is no such bundle"},
        {"bundles/hall/tap.tones", "# a tap\n800 600 0.05",
         "bundles/hall/tap.tones:2: must be two pitches in Hz, seconds and a loudness up to 1"},
        {"map/m.json", R"({"level_door": {"door_group": [{"doors": [{"oncePath_name": "p"}]}]}})",
         "map/m.json:1: level_door.door_group[0].doors[0].oncePath_name: there is no p in map/*.paths"},
        {"battle_spawns/t.json", R"({"spawns": [{"wave": 1}]})",
         "battle_spawns/t.json:1: spawns[0].enemy_id: must be there"},
        {"skill_config.json", R"({"skill_map": {"s": {"timeline": [{"events": [{"dance": {}}]}]}}})",
         "skill_config.json:1: skill_map.s.timeline[0].dance: there is no such event"},
        {"trigger_configV2.json",
         R"({"skill_actions": {"1": {"nodes": {"cast": {"SkillEditorViewModel": {"out_point": "hit"}}}}}})",
         "trigger_configV2.json:1: skill_actions.1.cast: there is no node hit in this pipeline"},
        {"trigger_configV2.json", R"({"skill_actions": {"1": {"nodes": {}}}})",
         "trigger_configV2.json:1: skill_actions.1: there is no event to begin with"},
    };
    for (const Case& wrong : cases) {
        const PackedContent content = Sources{{wrong.file, wrong.text}}.Pack();
        EXPECT_THAT(content.problems, ElementsAre(wrong.problem));
        EXPECT_TRUE(content.files.empty());
    }
    const Sources broken{{"item.json", "{\n\"item\": {]}"}};
    EXPECT_THAT(broken.Pack().problems, ElementsAre(testing::StartsWith("item.json:2: syntax error")));
}

TEST(PackContent, JoinsTheParts) {
    const Sources sources{
        {"item.json", R"({"item": {"1": {"item_name": "TEA"}}, "quick_chat": [[1]]})"},
        {"item.alchemy.json", R"({"item": {"2": {"item_name": "SALT"}}, "quick_chat_default": [[1]]})"},
        {"system_config.json", R"({"system": [{"index": 7}]})"},
        {"system_config.mail.json", R"({"system": [{"index": 5}]})"},
        {"string/cn.json", R"({"TEA": "茶"})"},
        {"string/cn.alchemy.json", R"({"SALT": "盐"})"},
    };
    const PackedContent content = sources.Pack();
    EXPECT_THAT(content.problems, ElementsAre());
    const auto items = TableOf<ItemConfigVO>(content.Resource("item.bytes"));
    EXPECT_THAT(items.item.Keys(), ElementsAre(1, 2)) << "the table comes before its parts";
    EXPECT_EQ(items.quick_chat.Count() + items.quick_chat_default.Count(), 2u);
    const auto system = TableOf<SystemConfigVO>(content.Resource("system_config.bytes"));
    ASSERT_EQ(system.system.Count(), 2u);
    EXPECT_EQ(system.system.Find(1)->index, 5);
}

TEST(PackContent, SharesRowsAmongTheTablesOfAFolder) {
    Sources sources{
        {"map/common.json", R"({"paths": {"ring": {"points": [[0, 0, 0], [4, 0, 0]]}}})"},
        {"map/a.json", R"({"with": "common", "paths": {"in": {"points": [[9, 0, 0], [4, 0, 0]]}}})"},
        {"map/b.json", R"({"paths": {"in": {"points": [[9, 0, 0], [4, 0, 0]]}}})"},
    };
    const PackedContent content = sources.Pack();
    EXPECT_THAT(content.problems, ElementsAre());
    const auto paths = [&](std::string_view file) {
        return TableOf<MapDataConfigVO>(content.Resource(file)).paths.Keys();
    };
    EXPECT_THAT(paths("map/a.bytes"), ElementsAre("in", "ring"));
    EXPECT_THAT(paths("map/b.bytes"), ElementsAre("in"));

    sources.Write("map/b.json", R"({"with": "nobody"})");
    EXPECT_THAT(sources.Pack().problems, ElementsAre("map/b.json:1: with: there is no nobody beside it"));
}

TEST(PackContent, NamesBothPartsThatHaveTheSame) {
    const Sources sources{
        {"item.json", "{\"item\": {\n\"1\": {}}, \"quick_chat\": [[1]]}"},
        {"item.mail.json", "{\"item\": {\n\n\"1\": {}}, \"quick_chat\": [[2]]}"},
        {"loading.json", R"({"loading_show": [{"index": 0, "loading_title": "TEA"}]})"},
        {"server.json", R"({"reconnect_time": 5000})"},
        {"server.mail.json", R"({"reconnect_time": 5000})"},
        {"string/cn.json", R"({"TEA": ["茶"]})"},
        {"string/cn.mail.json", R"({"TEA": ["盐"]})"},
        {"string/cn.shop.json", "{\n"},
        {"system_config.hall.json", R"({"system": [{"index": 7}]})"},
        {"system_config.mail.json", R"({"system": [{"index": 7}, [8]]})"},
        {"assets/hall/MailUI.layout", ""},
        {"assets/mail/MailUI.layout", ""},
        {"assets/mail/rows/MailItem.layout", ""},
        {"tower_config.json", "[]"},
        {"tower_config.mail.json", "{}"},
    };
    EXPECT_THAT(
        sources.Pack().problems,
        ElementsAre(
            "assets/mail/MailUI.layout:1: is there already, in assets/hall/MailUI.layout",
            "assets/mail/rows/MailItem.layout:1: must be in the folder of a family",
            "item.mail.json:3: 1: is there already, in item.json:2",
            "item.mail.json:3: quick_chat: must stand in one part, and is in item.json:2 already",
            "server.mail.json:1: reconnect_time: must stand in one part, and is in server.json:1 already",
            "string/cn.mail.json:1: TEA: is there already, in string/cn.json:1",
            testing::StartsWith("string/cn.shop.json:1: syntax error"),
            "system_config.mail.json:1: system.7: is there already, in system_config.hall.json:1",
            "system_config.mail.json:1: system: is in several parts, so each row needs its index",
            "tower_config.mail.json:1: can't be joined with tower_config.json:1: both must be objects"));
}

TEST(PackContent, FindsAllProblemsInOneGo) {
    const Sources sources{
        {"hero_config.json", R"({"skin_list": [{"skin_id": 1, "hero_config_id": 4, "skill_id": "s"}]})"},
        {"tower_battle_config.json", R"({"level_info": {"1": {"map_key": "m", "spawns_path": "t"}}})"},
        {"string/cn.json", R"({"HERO_1_NAME": "", "HERO_1_SKIN": "", "HERO_1_DESC": ""})"},
    };
    EXPECT_THAT(
        sources.Pack().problems,
        ElementsAre(
            "hero_config.json:1: skin_list[0].hero_config_id: there is no 4 in hero_config.hero",
            "hero_config.json:1: skin_list[0].skill_id: there is no s in hero_config.skill",
            "hero_config.json:1: skin_list[0].skill_id: there is no s in skill_config.skill_map",
            "tower_battle_config.json:1: level_info.1.map_key: there is no m in map/*",
            "tower_battle_config.json:1: level_info.1.map_key: there is no m in map/camera*",
            "tower_battle_config.json:1: level_info.1.spawns_path: there is no t in battle_spawns/*"));
}

// A mistyped row would check nothing.
TEST(References, LeadFromFieldsToPlaces) {
    const auto field_of = [](const tolvi::RecordType& type, std::string_view name) -> const tolvi::Field* {
        for (const tolvi::Field& field : type.fields) {
            if (field.name == name) return &field;
        }
        return nullptr;
    };
    std::vector<std::string_view> places;
    for (const ContentFeature* const family : ContentFeatures()) {
        places.insert(places.end(), family->keys.begin(), family->keys.end());
    }
    std::vector<const tolvi::RecordType*> records(AllTableRecords().begin(), AllTableRecords().end());
    records.insert(records.end(), AllMessageRecords().begin(), AllMessageRecords().end());
    for (const Reference& reference : References()) {
        std::string_view left = reference.to;
        for (size_t end = 0; (end = left.find(" or ")) != std::string_view::npos;) {
            places.push_back(left.substr(0, end));
            left.remove_prefix(end + 4);
        }
        places.push_back(left);
        const size_t dot = reference.field.find('.');
        const std::string_view record = reference.field.substr(0, dot);
        const bool is_there = std::any_of(records.begin(), records.end(), [&](const tolvi::RecordType* type) {
            return (record == "*" || record == type->name) &&
                   field_of(*type, reference.field.substr(dot + 1));
        });
        EXPECT_TRUE(is_there) << reference.field;
    }
    for (const std::string_view place : places) {
        std::string_view path = place;
        const size_t end = path.find('.');
        if (end == std::string_view::npos) continue;  // files, texts
        const auto without_stars = [](std::string text) {
            std::erase(text, '*');
            return text;
        };
        const std::string file = without_stars(std::string(path.substr(0, end)) + ".bytes");
        const tolvi::RecordType* type = nullptr;
        path.remove_prefix(end + 1);
        for (const TableFile& table : TableFiles()) {
            // A star alone is any table that has such a field.
            const bool fits = file == ".bytes"
                                  ? field_of(*table.record, path.substr(0, path.find('.'))) != nullptr
                                  : without_stars(std::string(table.path)) == file;
            if (fits) type = table.record;
        }
        while (!path.empty()) {
            ASSERT_NE(type, nullptr) << place;
            const size_t next = std::min(path.find('.'), path.size());
            const tolvi::Field* const field = field_of(*type, path.substr(0, next));
            ASSERT_NE(field, nullptr) << place;
            const tolvi::ValueType* value = field->type;
            while (value->item) value = value->item;
            type = value->record;
            path.remove_prefix(std::min(next + 1, path.size()));
        }
    }
}

TEST(PackContent, MakesABundleOfEachFolder) {
    Sources sources{{"bundles/hall/hall/sky.png", "a sky"},
                    {"bundles/common/frame.png", "a frame"},
                    {"bundles.json", R"({"hall": ["common"]})"},
                    {"server.json", R"({"ab_version": "7"})"}};
    const auto read = [&] {
        const PackedContent content = sources.Pack();
        EXPECT_THAT(content.problems, ElementsAre());
        auto catalogue = ReadDocument<AssetCatalogueVO>(content, DEFINE::BUNDLE_CATALOGUE_URL("7"));
        for (const AssetBundleVO& bundle : catalogue.bundles) {
            const engine::Bytes& file =
                content.files.at(OnHost(DEFINE::BUNDLE_CDN_PATH("7") + "/" + bundle.name));
            EXPECT_EQ(bundle.size, std::ssize(file));
        }
        return catalogue.bundles;
    };
    const std::vector<AssetBundleVO> bundles = read();
    ASSERT_EQ(bundles.size(), 2u);
    EXPECT_THAT(bundles[0].assets, ElementsAre("frame.png"));
    EXPECT_THAT(bundles[1].assets, ElementsAre("hall/sky.png"));
    EXPECT_THAT(bundles[1].dependencies, ElementsAre(bundles[0].name));

    sources.Write("bundles/hall/hall/sky.png", "b sky");
    EXPECT_EQ(read()[0].name, bundles[0].name);
    EXPECT_NE(read()[1].name, bundles[1].name) << "a client that has the old one fetches the new one";
}

TEST(PackContent, PlaysTonesAndPutsSoundsInTheirPlaces) {
    const Sources sources{{"bundles/hall/tap.tones", "800 600 0.1 0.5  # a tap\n\n600 600 0.1 0.5"},
                          {"sound.json", R"({"sounds": {"2": {"sound_name": "tap"}}})"},
                          {"web/proto/rules.html", "<p>"},
                          {"web/notices/update.json", "{}"}};
    const PackedContent content = sources.Pack();
    EXPECT_THAT(content.problems, ElementsAre());
    const auto table = TableOf<SoundConfigVO>(content.Resource("sound.bytes"));
    ASSERT_EQ(table.sound_list.Count(), 3u);
    EXPECT_FALSE(table.sound_list.Find(0));
    EXPECT_EQ(table.sound_list.Find(2)->sound_name, "tap");
    EXPECT_EQ(table.sound_list.Find(2)->index, 2);
    EXPECT_EQ(engine::AsText(content.files.at("proto/rules.html")), "<p>");
    EXPECT_EQ(engine::AsText(content.files.at("notices/update.json")), "{}") << "no table";
    EXPECT_THAT(Sources({{"sound.json", R"({"sounds": {"2x": {}}})"}}).Pack().problems,
                ElementsAre(testing::HasSubstr("sounds")));

    Problems problems;
    const engine::Bytes sound = MakeSound("800 600 0.1 0.5\n600 600 0.1 0.5", "tap", problems);
    EXPECT_EQ(sound.size(), 44 + 2 * 2 * 2205u);  // the header, and 0.2 seconds
    const auto sample = [&](size_t i) { return static_cast<int16_t>(sound[i] | sound[i + 1] << 8); };
    int loudest = 0;
    for (size_t i = 44; i < sound.size(); i += 2) loudest = std::max<int>(loudest, sample(i));
    EXPECT_GT(loudest, 10'000);
    EXPECT_LT(loudest, 17'000);
}

// Whether the art is there or not.
TEST(PackContent, KnowsTheAddressesOfTheArt) {
    const Sources sources{
        {"art.tsv", "kind\tkey\tfile\tx\ty\tsize\tquality\tname\tnote\nsound\tbell\tb.ogg\t\t\t\t\t\t\n"},
        {"sound.json",
         R"({"sounds": {"1": {"sound_name": "sound/bell"}, "2": {"sound_name": "sound/bel"}}})"},
    };
    EXPECT_THAT(sources.Pack().problems,
                ElementsAre("sound.json:1: sound_list[2].sound_name: there is no sound/bel in assets"));
}

TEST(ReadPacked, FindsWhatWasPackedUntilASourceChanges) {
    const test::TemporaryFolder folder;
    const std::string sources = folder / "content", packed = folder / "host", maps = sources + "/map";
    const auto write = [&](std::string_view name, std::string_view text = "{}") {
        engine::WriteTextFile(engine::Concat(sources, "/", name), text);
    };
    const std::function<void()> changes[] = {
        [&] { write("map/m1.json"); },
        [&] { write("map/m2.json"); },
        [&] { engine::DeleteFile(maps + "/m1.json"); },
    };
    for (const auto& change : changes) {
        engine::MakeFolder(maps);
        write("server.json", R"({"ab_version": "1"})");
        write("map/m1.json");
        const PackedContent content = PackContent(sources);
        WriteFiles(content.files, packed);
        EXPECT_FALSE(ReadPacked(sources, packed)) << "nobody says when";
        engine::WriteTextFile(packed + ".stamp", "");
        // The clock of files is a coarse one.
        const auto earlier = std::filesystem::last_write_time(packed + ".stamp") - std::chrono::seconds(1);
        for (const std::string& source : {sources + "/server.json", maps + "/m1.json", maps, sources})
            std::filesystem::last_write_time(source, earlier);

        const std::optional<PackedContent> read = ReadPacked(sources, packed);
        ASSERT_TRUE(read);
        EXPECT_TRUE(read->files == content.files);
        change();
        EXPECT_FALSE(ReadPacked(sources, packed));
        engine::DeleteFolder(folder.Path());
    }
}

TEST(WriteFiles, TouchesOnlyWhatHasChanged) {
    namespace fs = std::filesystem;
    Sources sources{{"string/cn.json", R"({"A": "甲"})"}, {"map/m.json", "{}"}, {"map/cameram.json", "{}"}};
    const test::TemporaryFolder folder;
    WriteFiles(sources.Pack().files, folder.Path());
    const std::string resources = folder / "brenkvale/res/";
    const auto long_ago = fs::file_time_type::clock::now() - std::chrono::hours(1);
    for (const auto& entry : fs::recursive_directory_iterator(folder.Path()))
        fs::last_write_time(entry, long_ago);

    sources.Write("string/cn.json", R"({"A": "乙"})");
    sources.Write("map/n.json", "{}");
    PackedContent content = sources.Pack();
    content.files.erase("brenkvale/res/map/m.bytes");
    WriteFiles(content.files, folder.Path());
    EXPECT_EQ(fs::last_write_time(resources + "hero_config.bytes"), long_ago);
    EXPECT_EQ(fs::last_write_time(resources + "string/string_map.json"), long_ago);
    EXPECT_GT(fs::last_write_time(resources + "string/string_cn.bytes"), long_ago);
    EXPECT_TRUE(fs::exists(resources + "map/n.bytes"));
    EXPECT_FALSE(fs::exists(resources + "map/m.bytes"));
}

}  // namespace
}  // namespace game
