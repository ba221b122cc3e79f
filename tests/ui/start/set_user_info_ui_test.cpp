#include "ui/start/set_user_info_ui.h"

#include <algorithm>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/templates/view_template.h"
#include "net/messages/account.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

struct SetUserInfoUITest : ScreenTest {
    SetUserInfoUI& Open() {
        SceneObject& place = SceneObject::Make("new", root);
        place.Add<engine::Area>(engine::AreaLayout::Fill());
        return engine::MakeView<SetUserInfoUI>(place);
    }
    template <class T>
    void Touch(const Widget<T>& widget) {
        runtime.Frame();
        Tap(engine::Area::Of(widget->Object())->ScreenRect().Center());
    }
    void SendById(int32_t type, Payload data) override {
        ASSERT_EQ(type, C2S_MESSAGE_TYPE::SET_USER_INFO);
        requests.push_back(data.Get<C2S_SetUserInfomation>());
    }

    std::vector<C2S_SetUserInfomation> requests;
};

TEST_F(SetUserInfoUITest, SendsWhatThePlayerHasChosen) {
    Store<UserCurrentDBVO>().source_name = "旧名字";
    SetUserInfoUI& screen = Open();
    EXPECT_EQ(screen.field->Value(), "旧名字");
    const auto icons = screen.Object().GetBelow<SetUserIconItem>(true)->Object().Parent()->Children();
    const auto chosen = [](const SceneObject* icon) {
        return icon->Get<SetUserIconItem>()->choose->Visible();
    };
    EXPECT_EQ(std::count_if(icons.begin(), icons.end(), chosen), 1);
    auto* last = icons.back()->Get<SetUserIconItem>();
    Touch(last->choose_button);
    EXPECT_TRUE(chosen(icons.back()));
    EXPECT_EQ(std::count_if(icons.begin(), icons.end(), chosen), 1);

    Touch(screen.girl_toggle);
    EXPECT_FALSE(screen.boy_toggle->On());
    screen.field->SetValue("  ");
    EXPECT_FALSE(screen.ok_button->Interactable());
    screen.field->SetValue(" 晨 星 ");
    screen.input_code->SetValue(" a b");
    Touch(screen.ok_button);
    const C2S_SetUserInfomation expected{
        .name = "晨星", .icon = last->id, .gender = 1, .invite_code = " a b"};
    EXPECT_EQ(requests, std::vector{expected});
}

TEST_F(SetUserInfoUITest, OffersNamesOfThreeParts) {
    Store<UserCurrentDBVO>().source_name.clear();
    SetUserInfoUI& screen = Open();
    EXPECT_FALSE(screen.field->Value().empty());
    EXPECT_EQ(screen.field->Value().find("empty"), std::string::npos);
    const std::string first = screen.field->Value();
    // One in some thousand is the same.
    for (int i = 0; i < 20 && screen.field->Value() == first; ++i) Touch(screen.range_name_button);
    EXPECT_NE(screen.field->Value(), first);

    S2C_MessageVO refusal;
    refusal.type = S2C_MESSAGE_TYPE::SET_USER_INFO_ERROR;
    refusal.data = S2C_Lobby_Error{.error_code = 2284};
    Touch(screen.ok_button);
    const std::string sent_name = requests.back().name;
    UDPNetManager::Instance().LocalServerMessageInvoke(refusal);
    EXPECT_EQ(screen.field->Value(), sent_name) << "to be changed";
}

}  // namespace
}  // namespace game
