#include "ui/guild/red_packets/recipient_picker.h"

#include <gmock/gmock.h>

#include "app/stores/people/people_events.h"
#include "engine/templates/view_template.h"
#include "tests/ui/guild/guild_screen.h"

namespace game {
namespace {

using testing::ElementsAre;

class RecipientPickerTest : public GuildScreenTest {
  protected:
    // Of members 1 to 5 and the player himself, at most `most`.
    void Begin(int32_t most, const std::vector<int32_t>& chosen = {}) {
        std::vector<S2C_GuildMember> members = {{.session_id = self, .title = 3, .name = "z"}};
        for (int32_t id = 1; id <= 5; ++id)
            members.push_back(
                {.session_id = id * 11, .title = id == 1 ? 1 : 3, .name = std::string(1, 'a' + id)});
        BelongTo(members);
        if (!picker_) {
            SceneObject& object = SceneObject::Make("picker", root);
            engine::MakeView(object, engine::WidgetClass::Of<GuildRedPackSelectMemberUI>());
            picker_ = object.Get<GuildRedPackSelectMemberUI>();
        }
        picker_->Open(chosen, most);
        Frames();
    }
    GuildRedPackSelectMemberUI& Picker() { return *picker_; }
    std::vector<RedPackSelectMemberItem*> Rows() {
        return GuildScreenTest::Rows<RedPackSelectMemberItem>(Picker().Object());
    }
    std::string Listed() {
        std::string names;
        for (const RedPackSelectMemberItem* row : Rows())
            names += row->player_name->Value() + (row->select_toggle->On() ? "+" : "");
        return names;
    }

  private:
    engine::Ref<GuildRedPackSelectMemberUI> picker_;
};

TEST_F(RecipientPickerTest, ThePlayerAlwaysHasAShareAndOthersWhileThereAreSome) {
    Begin(3, {22, 33, 44});
    EXPECT_THAT(Picker().Chosen(), ElementsAre(self, 22, 33)) << "there are fewer shares than before";
    EXPECT_EQ(Listed(), "c+d+z+bef") << "those who are chosen first";
    EXPECT_EQ(Picker().selectnum_text->Value(), "3/3");
    Touch(Rows()[2]->select_toggle);
    Touch(Rows()[3]->select_toggle);
    EXPECT_EQ(Listed(), "c+d+z+bef");
    Touch(Rows()[0]->select_toggle);
    Touch(Rows()[3]->select_toggle);
    EXPECT_THAT(Picker().Chosen(), ElementsAre(self, 33, 11));
}

TEST_F(RecipientPickerTest, AllAreAsManyAsThereAreShares) {
    Begin(4);
    Touch(Picker().all_select);
    EXPECT_EQ(Listed(), "z+b+c+d+ef");
    EXPECT_FALSE(Picker().all_select->On());
    Touch(Picker().btn_clear);
    EXPECT_THAT(Picker().Chosen(), ElementsAre(self));
    Begin(20);
    Touch(Picker().all_select);
    EXPECT_EQ(Picker().Chosen().size(), 6u);
    EXPECT_TRUE(Picker().all_select->On());
    Touch(Picker().all_select);
    EXPECT_THAT(Picker().Chosen(), ElementsAre(self));
}

TEST_F(RecipientPickerTest, FindsPartsOfNumbersAndNames) {
    Begin(4);
    const auto find = [&](const std::string& text) {
        Picker().intputFind->SetValue(text);
        Touch(Picker().btn_find);
        return Listed();
    };
    EXPECT_EQ(find("2"), "z+c");
    EXPECT_EQ(find("e"), "e");
    EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER.Raise();
    Frames();
    EXPECT_EQ(Listed(), "z+bcdef") << "news of the guild list all of it again";
    EXPECT_EQ(find("E"), "");
    Touch(Picker().heads->btn_sort_by_job->button);
    EXPECT_EQ(Listed(), "z+fedcb") << "another order is that of all";
}

TEST_F(RecipientPickerTest, WhoLeavesTheGuildLosesHisPlace) {
    Begin(3, {22, 33});
    BelongTo({{.session_id = self, .title = 3}, {.session_id = 33, .title = 1}});
    EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER.Raise();
    EXPECT_THAT(Picker().Chosen(), ElementsAre(self, 33));
    int closed = 0;
    Hear(EVENT_DEFINE::SELECT_MEMBER_CLOSE, Callback<void()>([&] { ++closed; }));
    Touch(Picker().btn_close);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(Picker().Visible());
}

}  // namespace
}  // namespace game
