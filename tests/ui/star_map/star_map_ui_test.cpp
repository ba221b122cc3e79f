#include "ui/star_map/star_map_ui.h"

#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/trials/hear.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "net/messages/endless.h"
#include "tests/ui/screen_test.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/star_map/star_map_events.h"
#include "ui/team_preparation/presets/prepare_presets_info.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Stars: the first one of how heroes fight, and those behind it.
constexpr int32_t first = 501, left = 502, right = 503;

class StarMapTest : public ScreenTest {
  protected:
    void Open() {
        LoadScene("main");
        StarMapUI::OpenFor(-1);
        ASSERT_TRUE(Wait([] { return HallScreens::Held<StarMapUI>().Active(); }));
        map = HallScreens::Held<StarMapUI>();
        Tell(answer::GET_ENDLESS_ESOTERICA_INFO, Pages({{first, 0}}, 2));
    }
    static S2C_UserKnowledgeInfo Pages(const StarPages::Levels& levels, int64_t points, int32_t used = 0) {
        S2C_UserKnowledgeInfo pages{.used_knowledge_index = used};
        for (int32_t page = 0; page < 3; ++page)
            pages.knowledge_info_array.push_back({.name = page == 1 ? "另一套" : "empty"});
        S2C_EndlessEsotericaInfo& shown = pages.knowledge_info_array[static_cast<size_t>(used) % 3];
        shown.talent_skill_point = points;
        shown.talent_info_map = levels;
        return pages;
    }
    // As the game hears of it: the store first, then whatever is open.
    static void Tell(Reply<S2C_UserKnowledgeInfo> reply, const S2C_UserKnowledgeInfo& record) {
        if (reply == answer::GET_ENDLESS_ESOTERICA_INFO) {
            StarPages::Take(record);
        } else {
            StarPages::TakeChange(record);
        }
        S2C_MessageVO message;
        message.type = reply;
        message.data = record;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }
    int Sent(int32_t type) const { return static_cast<int>(std::ranges::count(sent, type)); }
    void PressStar(int32_t star) { map->heroBattleUI->StarOf(star)->ClickInfo(); }
    void Pass(double seconds) {
        for (int frame = 0; frame < static_cast<int>(seconds * 60) + 2; ++frame) runtime.Frame();
    }

    Widget<StarMapUI> map;
};

TEST_F(StarMapTest, FromTheSkyToAStarAndBack) {
    Open();
    PressStar(first);
    EXPECT_EQ(map->currentAniState, StarMapAniState::Small) << "too far away";

    map->ChangePage(StarMapType::HeroBattle);
    EXPECT_EQ(map->reset_desc->Value(), "重置回响");
    EXPECT_FALSE(map->endlessBookUI.Active());
    PressStar(101);
    EXPECT_EQ(map->currentAniState, StarMapAniState::Middle) << "that one is elsewhere";
    PressStar(first);
    EXPECT_EQ(map->currentAniState, StarMapAniState::Big);
    PressStar(left);
    EXPECT_EQ(map->heroBattleUI->current_skill_id, first) << "it still comes closer";
    Pass(TalentPage::zoom_time);
    EXPECT_EQ(map->endlessInfoUI->current_name->Value(), "强攻");
    PressStar(left);
    EXPECT_EQ(map->endlessInfoUI->current_skill_id, left) << "beside it, so at once";
    EXPECT_FALSE(map->endlessInfoUI->activate_button.Active()) << "nothing leads there yet";

    map->big_to_middle_button->clicked.Raise();
    Pass(TalentPage::zoom_time / 2);
    map->big_to_middle_button->clicked.Raise();
    Pass(TalentPage::zoom_time / 2);
    EXPECT_EQ(map->currentAniState, StarMapAniState::Middle);
    Tell(answer::GET_ENDLESS_ESOTERICA_INFO, Pages({{first, 0}}, 2, 1));
    EXPECT_FALSE(map->heroBattleUI->StarOf(left)->choose_tag.Active()) << "he has stepped back from it";
    map->middle_to_small_button->clicked.Raise();
    EXPECT_TRUE(map->endlessBookUI.Active());
    EXPECT_FALSE(map->endlessInfoUI.Active());
}

TEST_F(StarMapTest, ADoublePressSpendsOnePoint) {
    int prepared = 0;
    Hear(EVENT_DEFINE::UPDATE_PREPARE_FORWAR, Callback<void()>([&] { ++prepared; }));
    Open();
    map->ChangePage(StarMapType::HeroBattle);
    PressStar(first);
    Pass(TalentPage::zoom_time);
    const Widget<Button> activate = map->endlessInfoUI->activate_button;
    EXPECT_EQ(map->endlessInfoUI->activate_own_num->Value(), "2/1");
    EXPECT_EQ(map->endlessInfoUI->before_value->Value(), "没有");
    EXPECT_EQ(map->endlessInfoUI->after_value->Value(), "+ 5%") << "seen before it's spent";
    Press(activate);
    Press(activate);
    EXPECT_EQ(Sent(ask::ENDLESS_ESOTERICA_TALENT_UPLEVEL), 1);

    Tell(answer::ENDLESS_ESOTERICA_TALENT_UPLEVEL, Pages({{first, 1}, {left, 0}, {right, 0}}, 1));
    EXPECT_EQ(prepared, 1);
    EXPECT_FALSE(activate.Active());
    EXPECT_FALSE(map->heroBattleUI->ways->IsLit(1)) << "the star at its other end isn't";
    Tell(answer::ENDLESS_ESOTERICA_TALENT_UPLEVEL, Pages({{first, 1}, {101, 0}, {left, 1}, {right, 0}}, 0));
    EXPECT_TRUE(map->heroBattleUI->ways->IsLit(1)) << "whatever else the page has";
    EXPECT_FALSE(map->heroBattleUI->ways->IsLit(2));
}

TEST_F(StarMapTest, ShowsWhatTheServerHoldsWhateverWasPressed) {
    Open();
    map->ChangePage(StarMapType::EndlessBook);
    map->tabs->tagItemList[1]->ClickInfo();
    EXPECT_EQ(Sent(ask::ENDLESS_ESOTERICA_RENAME), 0) << "he isn't noble";
    UIUtils::GetErrorUI()->Object().SetActive(false);
    Store<UserCurrentDBVO>().noble_level = 1;
    map->tabs->tagItemList[1]->ClickInfo();
    EXPECT_EQ(Sent(ask::ENDLESS_ESOTERICA_RENAME), 1);
    EXPECT_EQ(map->tabs->current_tag_text->Value(), "星图1") << "until the answer is there";
    map->endlessBookUI->StarOf(101)->ClickInfo();
    Press(map->reset_button);
    EXPECT_EQ(map->currentAniState, StarMapAniState::Middle) << "its points would go to the other page";
    Tell(answer::GET_ENDLESS_ESOTERICA_INFO, Pages({{101, 1}}, 5));
    Press(map->reset_button);
    EXPECT_FALSE(map->endlessTipUI.Active()) << "that was asked for when the map opened";
    game::Hear(answer::ENDLESS_ESOTERICA_RENAME, {});
    Tell(answer::GET_ENDLESS_ESOTERICA_INFO, Pages({{101, 1}}, 5, 1));
    EXPECT_EQ(map->tabs->current_tag_text->Value(), "另一套");
    EXPECT_EQ(map->endless_book_num->Value(), "5");
    Tell(answer::GET_ENDLESS_ESOTERICA_INFO, Pages({}, 9, 7));
    EXPECT_EQ(map->endless_book_num->Value(), "5") << "there is no such page";

    map->reset_button->clicked.Raise();
    EXPECT_TRUE(map->endlessTipUI.Active());
    map->endlessTipUI->btn_confirm->clicked.Raise();
    EXPECT_EQ(Sent(ask::ENDLESS_ESOTERICA_TALENT_RESET), 1);
    Tell(answer::ENDLESS_ESOTERICA_TALENT_RESET, Pages({{101, 0}}, 6, 1));
    EXPECT_EQ(map->endless_book_num->Value(), "6");
}

TEST_F(StarMapTest, AsksAgainWhenTheConnectionIsBack) {
    Open();
    const int asked = Sent(ask::GET_ENDLESS_ESOTERICA_INFO);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Sent(ask::GET_ENDLESS_ESOTERICA_INFO), asked + 1);
}

// Each star of the table has its place, and is reached from one that is open from the start.
TEST_F(StarMapTest, EveryStarCanBeLit) {
    const LevelCampaignConfigManager& table = LevelCampaignConfigManager::Instance();
    StarPages::Levels reached;
    for (int32_t part = 1; part <= star_map_parts; ++part) {
        const Constellation shape = Constellation::Of(static_cast<StarMapType>(part));
        EXPECT_EQ(table.GetStarMapInfosByType(part).size(), shape.stars.size()) << "part " << part;
        for (const int32_t star : table.GetTalentTypeInitVO(part)->talent_skill_ids) reached[star] = 0;
        for (const SecretDictionTalentUp* star : table.GetStarMapInfosByType(part)) {
            for (const int32_t way : star->lines)
                EXPECT_TRUE(way >= 1 && static_cast<size_t>(way) <= shape.ways.size()) << star->skill_id;
            EXPECT_FALSE(TalentDescription(*star, 1).empty());
            EXPECT_EQ(TalentDescription(*star, 1).find('{'), std::string::npos) << star->skill_id;
        }
    }
    for (size_t known = 0; known < reached.Count(); ++known) {
        const int32_t star = reached.Keys()[known];
        for (const EndlessSecretDictionaryTalentUpLevelVO& step : table.GetTalentUpLevelVO()) {
            if (step.skill_id != star) continue;
            for (const int32_t next : step.unlock_next_skill) reached.Add(next, 0);
        }
    }
    EXPECT_EQ(reached.Count(), 86);
}

}  // namespace
}  // namespace game
