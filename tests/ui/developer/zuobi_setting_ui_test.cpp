#include "ui/developer/zuobi_setting_ui.h"

#include "app/states/current_state.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "net/messages/developer_records.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {
namespace {

struct DeveloperPanelTest : ScreenTest {
    ~DeveloperPanelTest() override {
        DeveloperCanvasUI::is_wanted = false;
        CurrentState::Set("");
    }

    // What is asked for, in place of the types alone.
    void SendById(int32_t, Payload data) override { asked.push_back(std::move(data)); }
    std::vector<Payload> asked;

    template <class List>
    void PressRow(const List& list, std::string_view label) {
        runtime.Frame();
        runtime.Frame();
        for (int index = 0; index < list->GetItemsCount(); ++index) {
            if ((*list->Data)[static_cast<size_t>(index)].label == label)
                return (*list->Data)[static_cast<size_t>(index)].act();
        }
        FAIL() << label;
    }
    DeveloperCanvasUI& Canvas() {
        for (engine::Canvas* canvas : engine::Canvas::All()) {
            if (auto* found = canvas->Object().Get<DeveloperCanvasUI>()) return *found;
        }
        throw std::runtime_error("no panel");
    }
};

TEST_F(DeveloperPanelTest, IsThereForDevelopersAndAsksForGoods) {
    LoadScene("main");
    CurrentState::Set("GAME_STATE_MAIN");
    const DeveloperCanvasUI& canvas = Canvas();
    const Widget<LogoStateUI> loading = MainSceneCanvasUI::Instance()->logoStateUI;
    loading.SetActive(false);
    for (const bool is_wanted : {false, true}) {
        DeveloperCanvasUI::is_wanted = is_wanted;
        runtime.Frame();
        EXPECT_EQ(canvas.developer_button.Active(), is_wanted);
    }
    loading.SetActive(true);
    runtime.Frame();
    EXPECT_FALSE(canvas.developer_button.Active()) << "it doesn't shine through what is in front of the hall";
    loading.SetActive(false);
    runtime.Frame();
    Press(canvas.developer_button);
    const ZuoBiSettingUI& panel = *canvas.zuobiSettingUI;
    const struct {
        const char* typed;
        std::optional<C2S_ItemReward> asked;
    } cases[] = {{"100001 5", C2S_ItemReward{.id = 100001, .count = 5}},
                 {"100001", C2S_ItemReward{.id = 100001, .count = 1}},
                 {"tea", {}},
                 {"100001 many", {}}};
    for (const auto& wanted : cases) {
        SCOPED_TRACE(wanted.typed);
        canvas.zuobiSettingUI->Open();
        PressRow(panel.group_list, "物品");
        panel.argument_input->SetValue(wanted.typed);
        asked.clear();
        PressRow(panel.deed_list, "添加物品");
        ASSERT_EQ(asked.size(), wanted.asked ? 1u : 0u);
        if (wanted.asked) {
            EXPECT_EQ(asked[0].Get<C2S_ItemReward>(), *wanted.asked);
        }
    }
}

TEST_F(DeveloperPanelTest, ListsTheLevelsOfABattle) {
    LoadScene("main");
    ZuoBiSettingUI& panel = *Canvas().zuobiSettingUI;
    panel.Open();
    PressRow(panel.deed_list, "story");
    EXPECT_TRUE(panel.Object().Active());
    PressRow(panel.deed_list, "第 2 关");
    EXPECT_FALSE(panel.Object().Active());
    EXPECT_EQ(BattleReadyManager::Instance().battle_level, 2);
}

}  // namespace
}  // namespace game
