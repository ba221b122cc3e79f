#include <gmock/gmock.h>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "net/messages/friends_records.h"
#include "net/messages/honours_records.h"
#include "net/messages/pvp_records.h"
#include "tests/ui/lists/fresh_rows.h"
#include "ui/main/hall_events.h"
#include "ui/players/player_row.h"
#include "ui/players/title_icon_item.h"

namespace game {
namespace {

constexpr int32_t red_name = 400001, rainbow_name = 400002, still_frame = 400003, title = 401101;

class PlayerIconItemTest : public RowTest {
  protected:
    PlayerIconItemTest() {
        PlayWithConfigVO table;
        table.play_with_ornament.Add(red_name).color_number = "ff0000";
        table.play_with_ornament.Add(rainbow_name).color_number = "-1";
        table.play_with_ornament.Add(still_frame).icon = "frame/laurel";
        table.play_with_ornament.Add(title).card_name = "守关新人";
        tolvi::ByteBuf bytes(table.bit_length());
        table.write(bytes);
        PlaywithConfigManager::Instance().Read(bytes.GetRaw());
    }
    ~PlayerIconItemTest() override {
        PlaywithConfigManager::Instance().Read(SampleContent().Resource("play_with_config.bytes"));
    }
    PlayerIconItem& MakeIcon() {
        SceneObject& object = SceneObject::Make("icon", root);
        engine::MakeView(object, engine::WidgetClass::Of<PlayerIconItem>());
        object.SetActive(true);
        return *object.Get<PlayerIconItem>();
    }
    static S2C_Relation Friend() {
        return {.session_id = 90001,
                .image = {.image_type = 1, .imageurl = "avatar/fairy.png"},
                .name = "<color=#00ff00>霜语</color>",
                .level = 58,
                .online = 1,
                .gender = 1,
                .ornament_map = {{OrnamentKind::frame, {.id = still_frame}}},
                .guild_name = "雾岭守望",
                .suspended = true,
                .peerage_info = {.peerage_level = 4}};
    }
};

TEST_F(PlayerIconItemTest, ACardHasWhatTheRecordTells) {
    const PlayerCard relation = CardOf(Friend());
    EXPECT_EQ(relation.session_id, 90001);
    EXPECT_EQ(relation.vip, 4);
    EXPECT_EQ(relation.online, 1);
    EXPECT_EQ(relation.rank->rank_level_info.rank_level, 0);

    const PlayerCard invited =
        CardOf(S2C_PVPInviteFriendJoinRoom{.invate_session_id = 7, .invite_name = "甲"});
    EXPECT_EQ(std::pair(invited.session_id, invited.name), std::pair(7, std::string("甲")));
    const PlayerCard met = CardOf(S2C_BattleRecordDetailPlayer{.target_session_id = 8, .target_name = "乙"});
    EXPECT_EQ(std::pair(met.session_id, met.name), std::pair(8, std::string("乙")));
    const PlayerCard known = CardOf(S2C_FriendVO{.pannel = {.session_id = 9, .level = 3}, .state = 2});
    EXPECT_EQ(std::tuple(known.session_id, known.level, known.online), std::tuple(9, 3, 2));
    const PlayerCard rival = CardOf(S2C_PVPRankPlayerInfo{.rank_level_info = {.rank_level = 5}});
    EXPECT_EQ(rival.rank->rank_level_info.rank_level, 5) << "of a record without the kind of arena";
}

TEST_F(PlayerIconItemTest, ARowKeepsNothingOfThePlayerBefore) {
    const std::vector<S2C_Relation> players = {
        Friend(),
        {.session_id = 90002, .name = "赤焰"},
        {.image = {.image_type = 1, .imageurl = "empty"}, .online = 9}};
    ExpectNothingLeft<PlayerRow, S2C_Relation>(
        players, [](PlayerRow& row, const S2C_Relation& player) { row.SetData(CardOf(player)); });
}

TEST_F(PlayerIconItemTest, NamesWearTheirColourWhereItIsWanted) {
    PlayerIconItem& icon = MakeIcon();
    const auto name = [&](S2C_AccompanyOrnament worn, PlayerIconItem::NameColor color) {
        icon.SetName("<color=#00ff00>霜语", {{OrnamentKind::name_color, worn}}, color);
        return icon.name_text->Value();
    };
    using enum PlayerIconItem::NameColor;
    EXPECT_EQ(name({.id = red_name}, Worn), "<color=#ff0000>霜语</color>");
    EXPECT_EQ(name({.id = red_name, .expire_time = now}, Worn), "<color=#ff0000>霜语</color>");
    EXPECT_EQ(name({.id = red_name, .expire_time = now - 1}, Worn), "霜语") << "no more";
    EXPECT_EQ(name({.id = red_name}, Plain), "霜语");
    EXPECT_EQ(name({.id = 499999}, Worn), "霜语") << "unknown to this client";
    EXPECT_THAT(name({.id = rainbow_name}, Worn),
                testing::MatchesRegex("<color=#(.*)>霜</color><color=#.*>语</color>"));
    icon.SetNameChat("霜语", {{OrnamentKind::name_color, red_name}});
    EXPECT_EQ(icon.name_text->Value(), "<color=#ff0000>霜语</color>");
}

TEST_F(PlayerIconItemTest, ATouchOpensThePageOfOthers) {
    std::vector<int32_t> opened;
    Hear(EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO,
         Callback<void(int32_t)>([&](int32_t id) { opened.push_back(id); }));
    PlayerIconItem& icon = MakeIcon();
    engine::Area::Of(icon.Object())->SetLayout(engine::AreaLayout::At(100, 100, 54, 54));
    for (const int32_t id : {90001, PlayerCard::nobody, Store<UserCurrentDBVO>().session_id, 90002}) {
        icon.SetData(PlayerCard{.session_id = id});
        Press(icon.click_btn);
    }
    EXPECT_THAT(opened, testing::ElementsAre(90001, 90002));
}

TEST_F(PlayerIconItemTest, ATitleIsSeenOfThoseWhoWearOne) {
    SceneObject& object = SceneObject::Make("title", root);
    engine::MakeView(object, engine::WidgetClass::Of<TitleIconItem>());
    TitleIconItem& badge = *object.Get<TitleIconItem>();
    for (const int32_t id : {title, 0, title, 499999}) {
        badge.SetData(id == 0 ? Ornaments() : Ornaments{{OrnamentKind::title, {.id = id}}}, true);
        EXPECT_EQ(badge.Visible(), id == title);
        EXPECT_EQ(badge.name_text->Value(), "守关新人");
    }
}

}  // namespace
}  // namespace game
