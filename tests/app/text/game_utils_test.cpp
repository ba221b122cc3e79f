#include "app/text/game_utils.h"

#include <cstdlib>
#include <gmock/gmock.h>

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/error_code_utils.h"
#include "app/text/list_orders.h"
#include "app/text/quality_colors.h"
#include "app/text/reward_look.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "app/text/unlock_conditions.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/records/campaign.h"
#include "net/messages/mail_records.h"
#include "tests/app/stores/store_test.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using Form = GameUtils::Form;

// With the texts of the sample content, in the time zone of most players.
struct GameUtilsTest : StoreTest {
    GameUtilsTest() {
        setenv("TZ", "Asia/Shanghai", 1);
        tzset();
        const auto file = [](std::string_view path) {
            return std::make_shared<const engine::Bytes>(SampleContent().Resource(path));
        };
        tolvi::StringData::Instance().LoadDataFromBytes(file("string/string_map.json"),
                                                        file("string/string_cn.bytes"));
        GameUtils::Init();
    }
    ~GameUtilsTest() override {
        unsetenv("TZ");
        tzset();
    }

    // In seconds.
    static int64_t At(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
        std::tm date{};
        date.tm_year = year - 1900;
        date.tm_mon = month - 1;
        date.tm_mday = day;
        date.tm_hour = hour;
        date.tm_min = minute;
        date.tm_sec = second;
        return std::mktime(&date);
    }
};

TEST_F(GameUtilsTest, Numbers) {
    const std::pair<int64_t, const char*> simple[] = {
        {9999, "9999"},          {10'000, "1万"},      {12'345, "1.23万"}, {12'355, "1.24万"},
        {12'001, "1.20万"},      {10'001, "1.00万"},   {12'000, "1.2万"},  {20'000, "2万"},
        {1'999'999, "200.00万"}, {1'050'000, "105万"}, {-5, "-5"}};
    for (const auto& [value, text] : simple) EXPECT_EQ(GameUtils::Simple10K(value), text);

    const std::pair<int64_t, const char*> sizes[] = {
        {1024, "1024B"}, {1536, "1.5KB"}, {3ll << 30, "3.0GB"}, {5 << 20, "5.0MB"}, {1280, "1.3KB"}};
    for (const auto& [value, text] : sizes) EXPECT_EQ(GameUtils::GetSizeStr(value), text);

    const std::pair<int64_t, const char*> prices[] = {{1999, "19.99"}, {650, "6.50"}, {605, "6.05"},
                                                      {600, "6"},      {5, "0.05"},   {0, "0"}};
    for (const auto& [hundredths, text] : prices) EXPECT_EQ(GameUtils::PriceText(hundredths), text);

    EXPECT_EQ(GameUtils::GetSimpleValue(250'000'000), "2亿");
    EXPECT_EQ(GameUtils::GetDamageSimpleValue(0), "Miss");
    EXPECT_EQ(GameUtils::GetDamageSimpleValue(70'000), "7W");
    EXPECT_EQ(GameUtils::GetPercentStr(0.5f, 0), "50%");
    EXPECT_EQ(GameUtils::GetPercentStr(0.1234f, 1), "12.3%");
    EXPECT_EQ(GameUtils::GetPercentStr(1, 2), "100%");
    EXPECT_EQ(GameUtils::SimpleName("守岭剑客"), "守岭剑客");
    EXPECT_EQ(GameUtils::SimpleName("雾岭的守关人"), "雾岭的守...");
    EXPECT_EQ(GameUtils::Lerp(100, 0, 0.25f), engine::BigInt(75));
    EXPECT_EQ(GameUtils::Lerp(100, 200, 7), engine::BigInt(200));
}

TEST_F(GameUtilsTest, Durations) {
    EXPECT_EQ(GameUtils::GetTimeDownMillSec(3'725'000), "01:02:05");
    EXPECT_EQ(GameUtils::GetTimeDownSec(360'000), "100:00:00");
    EXPECT_EQ(GameUtils::GetTimeDownSec(-3), "00:00:00");
    EXPECT_EQ(GameUtils::GetSecondDesc(0), "00:00");
    EXPECT_EQ(GameUtils::GetSecondDesc(65), "01:05");
    EXPECT_EQ(GameUtils::TimeToString(605), "10:05");

    constexpr struct {
        int64_t seconds;
        Form form;
        const char* text;
    } rows[] = {
        {90'061, Form::Short, "01天01小时"},
        {90'061, Form::Full, "01天01小时01分01秒"},
        {90'061, Form::WithoutSeconds, "01天01小时"},
        {90'061, Form::FromFirst, "01天01小时01分01秒"},
        {3'661, Form::Short, "01小时01分01秒"},
        {3'661, Form::WithoutSeconds, "01小时01分"},
        {3'661, Form::FromFirst, "01小时01分01秒"},
        {61, Form::Short, "01分01秒"},
        {61, Form::WithoutSeconds, "01分"},
        {5, Form::WithoutSeconds, "00分"},
        {5, Form::Short, "00分05秒"},
        {5, Form::FromFirst, "05秒"},
        {5, Form::Full, "00天00小时00分05秒"},
        {-5, Form::FromFirst, "00秒"},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(GameUtils::GetTimeDownWithDay(row.seconds, row.form), row.text) << row.seconds;
    }
    EXPECT_EQ(GameUtils::GetTimeDownWithHMorMS(59), "00分59秒");
    EXPECT_EQ(GameUtils::GetTimeDownWithHMorMS(90'061), "01小时01分");
    EXPECT_EQ(GameUtils::GetTimeDownWithHMS(59, Form::Short), "00分59秒");
    EXPECT_EQ(GameUtils::GetTimeDownWithHMS(59, Form::Full), "00小时00分59秒");
    EXPECT_EQ(GameUtils::GetRecordControlTime(3'605), "1小时0分5秒");
}

TEST_F(GameUtilsTest, HowLongAgo) {
    constexpr int64_t minute = 60'000;
    constexpr struct {
        int64_t minutes;
        GameUtils::Most most;
        const char* text;
    } rows[] = {
        {-5, GameUtils::Most::None, "0分钟前"},          {60, GameUtils::Most::None, "60分钟前"},
        {61, GameUtils::Most::None, "1小时前"},          {24 * 60, GameUtils::Most::None, "24小时前"},
        {30 * 60, GameUtils::Most::None, "2天前"},       {20 * 24 * 60, GameUtils::Most::SevenDays, "7天前"},
        {20 * 24 * 60, GameUtils::Most::None, "20天前"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(GameUtils::GetOfflineTime(now - row.minutes * minute, row.most), row.text);
    EXPECT_EQ(GameUtils::GetExpireTime(now + 30 * 60 * minute), "2天");
    EXPECT_EQ(GameUtils::GetExpireTime(now + 90 * minute), "1小时");
    EXPECT_EQ(GameUtils::GetExpireTime(now - 90 * minute), "0小时");
}

TEST_F(GameUtilsTest, HoursAndDays) {
    EXPECT_EQ(GameUtils::GetTimeDesc(9, 18), "09:00 - 18:00");
    EXPECT_EQ(GameUtils::GetTimeDesc(22, 2), "22:00 - 次日2:00");
    EXPECT_EQ(GameUtils::GetAccept_Order_State_TimeDesc(9, 18), "09:00 至 18:00");
    const std::pair<std::vector<int32_t>, const char*> periods[] = {{{}, ""},
                                                                    {{7}, "周日"},
                                                                    {{6, 7}, "周六,周日"},
                                                                    {{1, 2, 3, 5}, "周一至周三,周五"},
                                                                    {{1, 2, 4, 5, 6}, "周一,周二,周四至周六"},
                                                                    {{1, 2, 3, 4, 5}, "周一至周五"}};
    for (const auto& [days, text] : periods) EXPECT_EQ(GameUtils::GetPeriodDesc(days), text);
    EXPECT_EQ(GameUtils::GetSeasonTimeFormat({2026, 9, 1}), "2026/9/1");
    EXPECT_EQ(GameUtils::GetSeasonTime({2026, 9}), "2026年9月");
    EXPECT_EQ(GameUtils::GetChineseNum(10), "十");
    EXPECT_EQ(GameUtils::GetChineseNum(11), "11");
    EXPECT_EQ(GameUtils::GetGuildTitleStr(4), "empty");
    EXPECT_EQ(GameUtils::GetJoinRoomErrorStr(5), "PLAYER_NOT_ONLINE");
    EXPECT_EQ(GameUtils::GetChatErrorStr(9), "SYSTEM_TIPS_295");
}

// By the clock of the device.
TEST_F(GameUtilsTest, ChatTimes) {
    constexpr int64_t day = 86'400;
    std::tm today = GameUtils::GetDateTime(GameUtils::GetCurrentSecond());
    std::vector<std::string> told;
    for (int last = -1; last != today.tm_mday;) {  // again if midnight passes meanwhile
        last = today.tm_mday;
        const int64_t noon = At(today.tm_year + 1900, today.tm_mon + 1, today.tm_mday, 12);
        told = {GameUtils::GetChatTimeDesc(noon, 0), GameUtils::GetChatTimeDesc(noon, noon - 299),
                GameUtils::GetChatTimeDesc(noon - day, 0),
                GameUtils::GetChatTimeDesc(noon - day, noon - day - 60),
                GameUtils::GetChatTimeDesc(noon - 3 * day, 0)};
        today = GameUtils::GetDateTime(GameUtils::GetCurrentSecond());
    }
    const int32_t week_day = (today.tm_wday + 4) % 7;  // three days ago; Sunday is 0
    EXPECT_THAT(told,
                testing::ElementsAre("12:00", "", "昨天 12:00", "",
                                     GameUtils::GetWeekDayName(week_day == 0 ? 7 : week_day) + " 12:00"));
    EXPECT_EQ(GameUtils::GetChatTimeDesc(At(2024, 12, 31, 8, 5), 0), "2024年12月31日 08:05");
}

TEST_F(GameUtilsTest, ClockOfTheServer) {
    // Friday is the 18th of September 2026.
    constexpr struct {
        int day, hour, minute;
        bool minors, night;
    } rows[] = {{17, 20, 30, false, false}, {18, 19, 59, false, false}, {18, 20, 0, true, false},
                {20, 20, 59, true, false},  {18, 21, 0, false, false},  {19, 21, 59, false, false},
                {18, 23, 30, false, true},  {18, 1, 59, false, true},   {18, 2, 0, false, true},
                {18, 2, 1, false, false}};
    for (const auto& row : rows) {
        now = At(2026, 9, row.day, row.hour, row.minute) * 1000;
        EXPECT_EQ(GameUtils::IsChildUse(), row.minors) << row.day << " " << row.hour;
        EXPECT_EQ(GameUtils::IsCurrentTimeInRange(22, 2), row.night) << row.day << " " << row.hour;
    }
    now = 999;
    EXPECT_FALSE(GameUtils::IsChildUse());
}

TEST_F(GameUtilsTest, WeeksAndSeasons) {
    EXPECT_TRUE(GameUtils::IsInSameWeek(At(2026, 9, 14), At(2026, 9, 20, 23, 59, 59)));
    EXPECT_FALSE(GameUtils::IsInSameWeek(At(2026, 9, 13, 23), At(2026, 9, 14)));
    EXPECT_FALSE(GameUtils::IsInSameWeek(At(2026, 9, 21), At(2026, 9, 20)));
    EXPECT_TRUE(GameUtils::isSameDate(At(2026, 9, 14) * 1000, At(2026, 9, 14, 23, 59) * 1000));
    EXPECT_FALSE(GameUtils::isSameDate(At(2026, 9, 14) * 1000 - 1, At(2026, 9, 14) * 1000));
    EXPECT_FALSE(GameUtils::IsTimeOut(0, 3 * 86'400'000ll, 3));
    EXPECT_TRUE(GameUtils::IsTimeOut(0, 30 * 86'400'000ll + 1, 30));

    // The first of January is a Thursday in 2026, a Sunday in 2023 and a Monday in 2024.
    const auto week = [](int year, int month, int day) {
        return GameUtils::GetWeekIndexByYear(GameUtils::GetDateTime(At(year, month, day)));
    };
    EXPECT_EQ(week(2026, 1, 4), 1);
    EXPECT_EQ(week(2026, 1, 5), 2);
    EXPECT_EQ(week(2023, 1, 1), 1);
    EXPECT_EQ(week(2023, 1, 2), 2);
    EXPECT_EQ(week(2024, 1, 7), 1);

    PVPLevelCampaignConfigVO table;
    for (const int32_t year : {2025, 2026}) {
        PvpSeason& season = table.pvp_season.Add();
        season.season_id = year;
        season.start_time = {year, 1, 1, 0, 0, 0};
        season.end_time = {year, 12, 31, 23, 59, 59};
    }
    Load<PVPLevelCampaignConfigManager>(table);
    now = At(2026, 9, 18) * 1000;
    EXPECT_EQ(GameUtils::GetSeason(), 2026);
    now = At(2027, 9, 18) * 1000;
    EXPECT_EQ(GameUtils::GetSeason(), 1);
}

TEST_F(GameUtilsTest, TextRules) {
    constexpr std::pair<const char*, bool> phones[] = {{"13800138000", true},  {"12800138000", false},
                                                       {"1380013800", false},  {"138001380000", false},
                                                       {"1380013800a", false}, {"13800138000\n", false}};
    for (const auto& [text, is_valid] : phones)
        EXPECT_EQ(GameUtils::IsValidPhoneNumber(text), is_valid) << text;
    constexpr std::pair<const char*, bool> cards[] = {
        {"11010519491231002X", true},  {"11010520100730002x", true},  {"110105194913310021", false},
        {"110105194912320021", false}, {"110105174912310021", false}, {"11010519491231002", false}};
    for (const auto& [text, is_valid] : cards) EXPECT_EQ(GameUtils::IsIDNumber(text), is_valid) << text;

    EXPECT_TRUE(GameUtils::CheckChannel("", 4));
    EXPECT_TRUE(GameUtils::CheckChannel("empty", 4));
    EXPECT_TRUE(GameUtils::CheckChannel("3,-1", 4));
    EXPECT_TRUE(GameUtils::CheckChannel("3,5", 5));
    EXPECT_FALSE(GameUtils::CheckChannel("3,5", 4));
    EXPECT_FALSE(GameUtils::CheckChannel("a,b", 4));

    EXPECT_EQ(GameUtils::GetExclusiveEquipmentNameSimple("破军剑（岳铮）"), "破军剑");
    EXPECT_EQ(GameUtils::GetExclusiveEquipmentNameSimple("剑(a)刃"), "剑刃");
    EXPECT_EQ(GameUtils::GetExclusiveEquipmentNameSimple("破军剑（岳铮"), "破军剑（岳铮");

    EXPECT_EQ(GameUtils::Base64Decode("6Zu+5bKt5YWz"), "雾岭关");
    EXPECT_EQ(GameUtils::Base64Decode("6Zu"), "");

    const auto buff = GameUtils::GetSpecialBuffDesc("HP", "30#HP#DESC#TITLE");
    ASSERT_TRUE(buff);
    EXPECT_EQ(buff->target_value, 30);
    EXPECT_EQ(buff->desc_key, "DESC");
    EXPECT_EQ(buff->title_key, "TITLE");
    EXPECT_EQ(GameUtils::GetSpecialBuffDesc("HP", "30#HP#DESC")->title_key, "");
    EXPECT_FALSE(GameUtils::GetSpecialBuffDesc("HP", "30#MP#DESC"));
}

TEST_F(GameUtilsTest, ErrorsNameWhatTheyAreAbout) {
    EXPECT_EQ(ErrorCodeUtils::GetErrorCodeTips(1106), "KEY_ERROR_1106");
    EXPECT_EQ(ErrorCodeUtils::GetErrorCodeTips(4242, {"a", "b"}), "KEY_ERROR_4242");
    EXPECT_EQ(ErrorCodeUtils::GetErrorCodeTips(9999, {"SYSTEM_TIPS_50"}), "天");
    // A broken id does no harm.
    EXPECT_EQ(ErrorCodeUtils::GetErrorCodeTips(1106, {"x"}), "KEY_ERROR_1106");
}

TEST_F(GameUtilsTest, BattleChannels) {
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    BattleReadyManager::Instance().room_id = 7;
    DEFINE::CHAT_PREFIX = "";
    constexpr struct {
        GameMode mode;
        int32_t type;
        const char* channel;
    } rows[] = {{GameMode::no_in_game, 1, "pvp_7_red"},
                {GameMode::no_in_game, 3, "gve_7"},
                {GameMode::tower, 0, "tower_7"},
                {GameMode::tutorial, 0, "train_812"},
                {GameMode::pvp_train, 0, "pvp_train_7_red"},
                {GameMode::story, 0, "pvp_7_red"},
                {GameMode::single_prologue, 0, "tutorial_7"},
                {GameMode::angle_and_demon, 0, "pvp_7_red"}};
    for (const auto& row : rows) {
        battle = {.current_game_mode = row.mode};
        EXPECT_EQ(GameUtils::GetBattleChannelID(row.type), row.channel);
    }
    battle = {};
}

TEST_F(GameUtilsTest, MembersStandInTheOrderOfTheirState) {
    std::vector<UserGuildMemberVO> members(4);
    for (int32_t i = 0; i < 4; ++i) members[static_cast<size_t>(i)].session_id = i;
    members[0].offline_time = 1'700'000'000'000;
    members[1].online = 2;
    members[2].offline_time = 1'800'000'000'000;
    members[3].online = 1;
    std::sort(members.begin(), members.end(), ListOrders::SortState_Down);
    std::vector<int32_t> order;
    for (const UserGuildMemberVO& member : members) order.push_back(member.session_id);
    EXPECT_EQ(order, (std::vector<int32_t>{3, 1, 2, 0}));
}

TEST_F(GameUtilsTest, OwnOrnamentsComeFirst) {
    std::vector<PlayWithAdornVO> ornaments = {{.id = 9},
                                              {.id = 1, .ishave = true},
                                              {.id = 8, .is_new = true},
                                              {.id = 2, .ishave = true},
                                              {.id = 3, .ishave = true, .is_new = true}};
    std::ranges::sort(ornaments, ListOrders::OrnamentSortUse);
    std::vector<int32_t> order;
    for (const PlayWithAdornVO& ornament : ornaments) order.push_back(ornament.id);
    EXPECT_EQ(order, (std::vector<int32_t>{3, 2, 1, 8, 9}));
}

struct RewardListsTest : GameUtilsTest {};

TEST_F(RewardListsTest, ResourcesThenItemsWithWhatIsNew) {
    const S2C_UserReward reward{
        .resources = {{.type = 1, .count = 5'000'000'000}},
        .items = {{.id = 600123, .count = 1}, {.id = 600124, .count = 1}, {.id = 100005, .count = 9}},
        .new_heroes = {600123, 100005},
        .first_damage_item = {{.id = 100005, .count = 1}},
        .damage_resource = {{.type = 0, .count = 10}}};
    const std::vector<ItemAnyInfo> list = GameUtils::GetAnyInfoList(reward);
    ASSERT_EQ(list.size(), 4u);
    EXPECT_EQ(list[0], ItemAnyInfo::OfResource(1, 5'000'000'000));
    EXPECT_EQ(list[1], ItemAnyInfo(600123, ITEM_TYPE::hero, 1, {1}));
    EXPECT_EQ(list[2], ItemAnyInfo(600124, ITEM_TYPE::hero, 1, {0}));
    EXPECT_EQ(list[3], ItemAnyInfo(100005, ITEM_TYPE::prop, 9, {0}));

    int32_t first_count = -1;
    const std::vector<ItemAnyInfo> damage = GameUtils::GetFinalDamageAwardAnyInfoList(reward, first_count);
    ASSERT_EQ(damage.size(), 2u);
    EXPECT_EQ(first_count, 1);
    EXPECT_TRUE(damage[0].is_first_damage);
    EXPECT_EQ(damage[0].title_name, TextOf("FINAL_DAMAGE_FIRST"));
    EXPECT_FALSE(damage[1].is_first_damage);

    const S2C_MailVO mail{.state = 2, .item_rewards = {{.id = 100005, .count = 1}}};
    EXPECT_EQ(GameUtils::GetAnyInfoList(mail).at(0).data, (std::vector<int64_t>{-1, 2}));
}

TEST_F(RewardListsTest, TheLastOfEachIdStays) {
    std::vector<ItemAnyInfo> list = {{1, ITEM_TYPE::prop, 1},
                                     {1200002, ITEM_TYPE::map_skin, 2},
                                     {1, ITEM_TYPE::prop, 3},
                                     {9, ITEM_TYPE::pet_equip_pool, 4}};
    GameUtils::ListClearRepeat(list);
    EXPECT_EQ(list,
              (std::vector<ItemAnyInfo>{{1200002, ITEM_TYPE::map_skin_small, 2}, {1, ITEM_TYPE::prop, 3}}));
    EXPECT_EQ(GameUtils::GetItemType(1'234'567), ITEM_TYPE::map_skin);
}

TEST_F(RewardListsTest, LookByKind) {
    ASSERT_TRUE(HeroConfigManager::Instance().Read(SampleContent().Resource("hero_config.bytes")));
    ASSERT_TRUE(ItemConfigManager::Instance().Read(SampleContent().Resource("item.bytes")));
    const ItemAnyInfo silver = ItemAnyInfo::OfResource(0, 1);
    EXPECT_EQ(RewardLook::GetName(silver), "RESOURCE_NAME_0");
    EXPECT_EQ(RewardLook::GetIconPath(silver), "empty");
    EXPECT_EQ(RewardLook::GetColorByItemAnyInfo(silver), engine::Color());

    constexpr int32_t skin = 600100;
    const std::string name = RewardLook::GetName({skin, ITEM_TYPE::hero, 1});
    EXPECT_TRUE(name.starts_with("<color=#")) << name;
    EXPECT_EQ(QualityColors::ClearColor(name), TextOf(HeroConfigManager::Instance().GetSkinData(skin)->name));
    EXPECT_EQ(RewardLook::GetName({5, ITEM_TYPE::relics, 1}), "");

    EXPECT_EQ(QualityColors::GetPetEquipmentColorByLevel(4), engine::Hex(0xff9797));
    EXPECT_EQ(QualityColors::GetEquipmentColorByLevel(7), engine::Color());
    EXPECT_EQ(QualityColors::GetEquipmentColorByLevel(-1), engine::Color());
    EXPECT_EQ(QualityColors::GetColorByQulityLevel(9), engine::Hex(0xffff00));
    EXPECT_EQ(QualityColors::GetJadeColor(0), "");
    EXPECT_EQ(QualityColors::GetSolarTermColor(5), "");
    EXPECT_EQ(QualityColors::SystemColorRGBtoHx16(engine::Hex(0xff0500)), "#FF0500");
    EXPECT_EQ(TextRules::PetSubSuitNameStr("八品叮当|九品"), "叮当");
    EXPECT_EQ(QualityColors::ClearColor("a<color=#ff0000>b</color>c<color"), "abc<color");
    EXPECT_EQ(QualityColors::ClearColor("1 < 2 <b><colour></colo>"), "1 < 2 <b><colour></colo>");
    EXPECT_EQ(QualityColors::ClearColor("<col<color>or=#ff0000>a</<color></color>color>b"), "ab");
    // What looks through the rest at each tag takes hours.
    std::string tags;
    for (int i = 0; i < 1'000'000; ++i) tags += "<color>";
    EXPECT_EQ(QualityColors::ClearColor(tags + "a"), "a");
}

TEST_F(GameUtilsTest, UnlockConditions) {
    std::string text;
    Store<UserCurrentDBVO>().level = 5;
    const auto is_met = [&](int32_t type, const char* value) {
        ConditionLimit condition;
        condition.type = type;
        condition.value = value;
        return UnlockConditions::GetGveLevelLimitStr(condition, text);
    };
    EXPECT_TRUE(is_met(1, "5"));
    EXPECT_FALSE(is_met(1, "6"));
    EXPECT_EQ(text, "玩家达到 6 级");
    EXPECT_FALSE(is_met(1, "x"));
    EXPECT_EQ(text, "");
    Load<LevelCampaignConfigManager>(LevelCampaignConfigVO());  // nobody knows the level
    EXPECT_FALSE(is_met(11, "3,2"));
    EXPECT_EQ(text, "守过3第 2 波");
    EXPECT_FALSE(is_met(11, "3"));
    EXPECT_EQ(text, "");
    EXPECT_FALSE(is_met(13, "1"));  // without a guild
    EXPECT_EQ(text, "");
    EXPECT_FALSE(is_met(99, "1"));
}

TEST_F(GameUtilsTest, SomeSkinsHaveNoName) {
    SkinDataVO skin;
    skin.name = "云翼";
    skin.skin_name = "驭鹫使";
    EXPECT_EQ(HeroAndSkin(skin), "云翼 · 驭鹫使");
    EXPECT_EQ(LevelAndSkin(12, skin), "12 级 · 驭鹫使");
    skin.skin_name = "empty";
    EXPECT_EQ(SkinNameOf(skin), "");
    EXPECT_EQ(HeroAndSkin(skin), "云翼");
    EXPECT_EQ(LevelAndSkin(12, skin), "12 级");
}

}  // namespace
}  // namespace game
