#include <gmock/gmock.h>
#include <span>

#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/ornament_entries.h"
#include "app/trials/hear.h"
#include "engine/templates/view_template.h"
#include "net/messages/account_records.h"
#include "net/messages/companion.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "tests/ui/hearing_screen_test.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/cosmetics/user_icon_ui.h"
#include "ui/profile/photo_user_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::Pair;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t plain = 400507, sprout = 400505, lacking = 400502, fire = 400504;

struct OrnamentsUiTest : HearingScreenTest {
    OrnamentsUiTest() { Tell({{plain, -1}, {sprout, -1}}, plain); }

    // Frames, until when he has them.
    static void Tell(const std::vector<std::pair<int32_t, int64_t>>& frames, int32_t worn) {
        S2C_OrnamentPackage package;
        for (const auto& [id, time] : frames)
            package.ornaments.push_back({.id = id, .type = OrnamentKind::frame, .expire_time = time});
        if (worn != 0) package.ornament_map[OrnamentKind::frame] = worn;
        Store<Backpack>().UpdatePackageOrnament(package);
        EVENT_DEFINE::REFRESH_USER_CARDBACKPACK.Raise();
    }
    static void MarkNew(std::vector<int32_t> frames) {
        const S2C_RedDotSpecific dot{.has_red = frames.empty() ? 0 : 1, .lower_dot_info = std::move(frames)};
        RedDotManager::Instance().Update({.operate_reddot_map = {{RedDotOf(ADORN_TYPE::HEAD), dot}}});
    }
    static std::vector<int32_t> Ids(const std::vector<PlayWithAdornVO>& entries, size_t count) {
        std::vector<int32_t> ids;
        for (const PlayWithAdornVO& entry : std::span(entries).first(std::min(count, entries.size())))
            ids.push_back(entry.id);
        return ids;
    }

    UserIconUI& window = engine::MakeView<UserIconUI>(SceneObject::Make("view", root));
};

TEST_F(OrnamentsUiTest, HisOwnComeFirstThenWhatIsNew) {
    MarkNew({plain, lacking});
    std::vector<PlayWithAdornVO> frames = GetInfoVoList(ADORN_TYPE::HEAD);
    EXPECT_THAT(Ids(frames, 3), ElementsAre(plain, sprout, 400512));
    EXPECT_TRUE(frames[0].isuseing && frames[0].is_new);
    EXPECT_FALSE(frames[1].isuseing);
    EXPECT_FALSE(std::ranges::find(frames, lacking, &PlayWithAdornVO::id)->is_new) << "he hasn't got it";

    Tell({{fire, now - 1}, {sprout, now + 1}}, fire);
    frames = GetInfoVoList(ADORN_TYPE::HEAD);
    EXPECT_THAT(Ids(frames, 1), ElementsAre(sprout)) << "the other one has lapsed";
    EXPECT_EQ(std::ranges::count(frames, true, &PlayWithAdornVO::isuseing), 0);

    UserDBManager::Instance().NoblePrivilegeShowIocnAry = {sprout};
    EXPECT_EQ(std::ranges::count(GetInfoVoList(ADORN_TYPE::HEAD), sprout, &PlayWithAdornVO::id), 0);
    UserDBManager::Instance().NoblePrivilegeShowIocnAry.clear();

    // A name that has lost its colour has the usual one.
    Store<Backpack>().UpdatePackageOrnament(
        {.ornaments = {{.id = 400203, .type = 2, .expire_time = 1}}, .ornament_map = {{2, 400203}}});
    const std::vector<PlayWithAdornVO> names = GetInfoVoList(ADORN_TYPE::NAME);
    EXPECT_EQ(names[0].id, 400202);
    EXPECT_TRUE(names[0].isuseing);
}

// He sees himself in it first.
TEST_F(OrnamentsUiTest, AFrameIsTriedOnAndWorn) {
    MarkNew({sprout});
    window.Open();
    Press(window.btn_roomall);
    OrnamentChooserUI& frames = *window.roomallUI->iconFrameUI;
    EXPECT_EQ(frames.Chosen(), plain);
    EXPECT_FALSE(frames.useUI->btn_use.Active());
    EXPECT_TRUE(frames.useUI->btn_cancel_use.Active());
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const auto card = [&](const std::string& name) {
        return RowIn<OrnamentItem>(frames.Object(),
                                   [&](const OrnamentItem& item) { return item.name_text->Value() == name; });
    };
    ASSERT_TRUE(card("雾岭新芽"));
    Press(card("雾岭新芽")->choose_button);
    EXPECT_EQ(frames.useUI->name_text->Value(), "雾岭新芽");
    EXPECT_TRUE(frames.useUI->showcase->face->Visible());
    EXPECT_TRUE(Sent(ask::USE_ORNAMENT).empty()) << "he only looks";
    ASSERT_EQ(Sent(ask::REM_ITEM_RED_DOT).size(), 1u);
    EXPECT_THAT(Sent(ask::REM_ITEM_RED_DOT)[0].rem_item_id, ElementsAre(sprout));

    Press(frames.useUI->btn_use);
    Press(frames.useUI->btn_use);
    ASSERT_EQ(Sent(ask::USE_ORNAMENT).size(), 1u) << "until the server has answered";
    EXPECT_EQ(Sent(ask::USE_ORNAMENT)[0].id, sprout);
    Tell({{plain, -1}, {sprout, -1}}, sprout);
    EXPECT_EQ(frames.Chosen(), sprout);
    EXPECT_FALSE(frames.useUI->btn_use.Active());
    EXPECT_TRUE(frames.useUI->btn_cancel_use.Active());

    frames.ChooseItem(lacking);
    EXPECT_FALSE(frames.useUI->btn_use.Active());
    EXPECT_EQ(frames.useUI->unlock_text->Value(), "升到 6 级时获得");
    frames.ChooseItem(sprout);
    Strike(engine::Key::Escape);
    EXPECT_FALSE(window.Visible()) << "he leaves, and doesn't take it off";
    EXPECT_THAT(Sent(ask::REM_ITEM_RED_DOT).back().rem_item_id, ElementsAre(-1)) << "he has seen them all";
}

TEST_F(OrnamentsUiTest, ACardThatAllHaveIsOnlySeenWhereItIsMeantToBe) {
    auto& card = engine::MakeView<CardItemUI>(SceneObject::Make("card", root));
    const std::vector<int32_t> usual = {401301, 400101};
    const struct {
        int32_t worn;
        bool shows_usual, is_seen;
    } cases[] = {{0, false, false},     {0, true, true},      {400101, false, false}, {400101, true, true},
                 {400102, false, true}, {499999, true, false}};  // one that the tables don't have
    for (const auto& c : cases) {
        Ornaments worn;
        if (c.worn != 0) worn[OrnamentKind::card] = {.id = c.worn};
        card.SetData(worn, usual, c.shows_usual);
        EXPECT_EQ(card.card_gob.Active(), c.is_seen) << c.worn << c.shows_usual;
    }
}

TEST_F(OrnamentsUiTest, APictureOfHisOwnIsChosenOnceItHasPassed) {
    const auto chosen = [&] {
        std::vector<std::string> all;
        for (const UserIconItem* item : RowsIn<UserIconItem>(window.iconListUI->Object())) {
            if (item->choose_gob.Active()) all.push_back(item->icon->CurrentSprite().name);
        }
        return all.size();
    };
    const auto settle = [&] {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    };
    window.Open();
    ASSERT_EQ(Sent(ask::USER_IMAGE_LIST).size(), 1u);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Sent(ask::USER_IMAGE_LIST).size(), 2u) << "the answer was lost";
    const S2C_ExternalImage waits{.id = "waits", .state = 0}, passed{.id = "passed", .state = 1};
    game::Hear(answer::USER_IMAGE_LIST, {.images = {waits, passed}});
    settle();
    EXPECT_EQ(chosen(), 1u) << "the one that all have";
    const auto choose = [&](const S2C_ExternalImage& image) {
        window.iconListUI->Choose({.kind = PhotoChoice::Kind::Own, .value = image.id, .image = image});
        settle();
    };
    choose(waits);
    EXPECT_TRUE(Sent(ask::USER_SELECT_IMAGE).empty());
    choose(passed);
    ASSERT_EQ(Sent(ask::USER_SELECT_IMAGE).size(), 1u);
    EXPECT_TRUE(Sent(ask::USER_SELECT_IMAGE)[0].is_image_external);
    EXPECT_EQ(Sent(ask::USER_SELECT_IMAGE)[0].external_id, "passed");
    EXPECT_EQ(chosen(), 1u);
    // Refused, it's no longer marked; and none is when the place of a deleted one is taken by another.
    game::Hear(answer::USER_SELECT_IMAGE_ERROR, {.error_code = 2123});
    EVENT_DEFINE::DELETE_PHOTO.Raise("waits");
    settle();
    const auto rows = RowsIn<UserIconItem>(window.iconListUI->photo_list->Object());
    ASSERT_EQ(rows.size(), 2u) << "and the one that adds another";
    EXPECT_FALSE(rows[0]->choose_gob.Active());
    game::Hear(answer::CC_IMAGE_REVIEW, {.id = "passed", .state = 2});
    settle();
    EXPECT_TRUE(rows[0]->no_pass_gob.Active()) << "somebody has looked at it meanwhile";
    // An answer for the page before comes too late.
    Press(window.btn_roomall);
    game::Hear(answer::USER_IMAGE_LIST, {.images = {passed}});
    EXPECT_FALSE(window.iconListUI->Visible());
}

// ---- rows

class OrnamentRowTest : public RowTest {};

TEST_F(OrnamentRowTest, CardsForgetTheOneBefore) {
    const auto shown = [](int32_t id, bool is_his) {
        PlayWithAdornVO entry;
        entry.id = id;
        entry.name = "HERO_600100_NAME";
        entry.ishave = entry.isuseing = is_his;
        return ShownOrnament{entry, !is_his};
    };
    // A frame that turns and one that doesn't, a card, a name, a landscape and a title.
    ExpectNothingLeft<OrnamentItem>(std::vector<ShownOrnament>{shown(fire, true), shown(sprout, false),
                                                               shown(400102, true), shown(400203, false),
                                                               shown(401201, true), shown(401101, false)});
}

}  // namespace
}  // namespace game
