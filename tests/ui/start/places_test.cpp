// Each screen on the way into the game, and each dialog, on screens of three shapes: nothing lies over
// anything else, no text is cut off, and all that is pressed is large enough for a finger. Where SHOTS names
// a folder, a picture of each is left there to look at.
#include <algorithm>
#include <cstdlib>
#include <map>

#include "app/game.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/core/text.h"
#include "engine/render/image.h"
#include "net/messages/account.h"
#include "tests/ui/start/start_screen_test.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/set_user_info_ui.h"

namespace game {
namespace {

using engine::Area;
using engine::Rect;
using engine::Vec2;

constexpr const char* long_text =
    "服务器正在维护，预计在今天晚上八点重新开放。维护期间您的英雄、装备和资源都会保留，排行榜也不会改变。"
    "如果您在维护之后仍然无法进入游戏，请检查网络连接，或者重新启动游戏；还不行的话，请把编号 "
    "E-20260412-0098 告诉我们的客服，我们会尽快为您处理。";

class PlacesTest : public StartScreenTest, public testing::WithParamInterface<Vec2> {
  protected:
    PlacesTest() {
        host->BeginFrame();
        if (!std::getenv("SHOTS")) glEnable(GL_RASTERIZER_DISCARD);
        // On this screen.
        root.SetActive(false);
        root.SetActive(true);
    }
    ~PlacesTest() override {
        // The game ends before the process would end with it.
        if (Game* game = Game::Instance()) game->Object().DestroyNow();
    }

    struct Item {
        SceneObject* object;
        Rect place;  // pixels
        size_t order;
    };

    static Rect PlaceOf(SceneObject& object) {
        const Rect area = Area::Of(object)->ScreenRect();
        auto* text = object.Get<Text>();
        if (!text) return area;
        // Only where there are characters.
        const float scale = object.GetAbove<engine::Canvas>()->Scale();
        const Text::Style& style = text->CurrentStyle();
        const Vec2 natural = text->NaturalSize(Area::Of(object)->Size().x) * scale;
        const Vec2 size = {std::min(natural.x, area.width), std::min(natural.y, area.height)};
        const Vec2 free = area.Size() - size;
        const float left = style.align_x == engine::AlignX::Left     ? 0
                           : style.align_x == engine::AlignX::Center ? free.x / 2
                                                                     : free.x;
        const float low = style.align_y == engine::AlignY::Top ? free.y : free.y / 2;
        // Lines have room above and below their characters.
        const float room = std::min(size.y / 2, style.size * 0.2f * scale);
        return {area.x + left, area.y + low + room, size.x, size.y - 2 * room};
    }

    void List(SceneObject& object, std::vector<Item>& items, std::map<const SceneObject*, size_t>& order) {
        if (!object.Visible()) return;
        order[&object] = order.size();
        const auto* text = object.Get<Text>();
        const auto* button = object.Get<Button>();
        // Rows of lists lie behind what stands in them.
        const bool is_row = button && button->Label().empty() && button->Icon().empty() &&
                            button->CurrentStyle() != Button::Style::Unseen;
        if ((text && !text->Value().empty()) || (object.Get<engine::Control>() && !is_row)) {
            const auto* scroll = object.GetAbove<engine::ScrollView>();
            const Rect place = PlaceOf(object);
            items.push_back({&object,
                             scroll ? Intersection(place, Area::Of(scroll->Object())->ScreenRect()) : place,
                             order[&object]});
        }
        for (SceneObject* child : object.Children()) List(*child, items, order);
    }

    void CheckLabel(const Item& item) {
        const float scale = item.object->GetAbove<engine::Canvas>()->Scale();
        if (const auto* text = item.object->Get<Text>()) {
            EXPECT_EQ(text->FittingBytes(), text->Value().size()) << item.object->Path() << " is cut off";
        } else if (const auto* button = item.object->Get<Button>()) {
            const float width = engine::TextWidth(button->Label(), {.size = 18 * scale});
            EXPECT_LE(width, item.place.width - 8 * scale) << item.object->Path() << " is cut off";
        }
        if (item.object->Get<engine::Control>()) {
            EXPECT_GE(std::min(item.place.width, item.place.height), 43.9f * scale) << item.object->Path();
        }
    }

    void Check(const std::string& name) {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame(0.1);  // windows come in
        SCOPED_TRACE(name);
        if (const char* folder = std::getenv("SHOTS")) {
            engine::WriteFile(engine::Concat(folder, "/", GetParam().x, " ", name, ".png"),
                              engine::EncodePng(host->Capture()));
        }
        std::vector<Item> items;
        std::map<const SceneObject*, size_t> order;
        for (const engine::Canvas* one : engine::Canvas::All()) List(one->Object(), items, order);
        // What lies behind a window is not meant.
        std::erase_if(items, [&](const Item& item) {
            const auto hits = engine::Pointer::HitsAt(item.place.Center());
            return !hits.empty() && order[hits.front()] > item.order && !hits.front()->IsBelow(*item.object);
        });
        EXPECT_FALSE(items.empty());
        for (size_t i = 0; i < items.size(); ++i) {
            CheckLabel(items[i]);
            for (size_t j = 0; j < i; ++j) {
                if (items[i].object->IsBelow(*items[j].object)) continue;
                const Rect common = Intersection(items[i].place, items[j].place);
                EXPECT_TRUE(common.width < 1 || common.height < 1)
                    << items[i].object->Path() << " lies over " << items[j].object->Path();
            }
        }
    }

    const std::unique_ptr<engine::Host> host =
        engine::Host::MakeOffscreen(static_cast<int>(GetParam().x), static_cast<int>(GetParam().y));
    engine::Display screen{*host, runtime};
};

TEST_P(PlacesTest, SigningIn) {
    UserLoginUI& start = Start();
    LoginUI& login = *start.loginUI;
    Check("phone");
    login.loginCenter->SetLoginMode(E_LOGIN_MODE::ACCOUNT);
    Check("account");
    LoginDB::Instance().Login("13800000001", "", "none", static_cast<int32_t>(E_LOGIN_TYPE::PHONE));
    LoginDB::Instance().Login("mistwarden2026", "pwd", "none", static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT));
    const auto check = [&](const std::string& name, const auto& screen) {
        screen->Open();
        Check(name);
        screen->Close();
    };
    check("phone of somebody known", login.loginCenter);
    check("register", login.loginRegister);
    check("forgotten password", login.loginForget);
    check("welcome back", login.loginReturn);
    login.loginOneKeyRegister->Open("player4711", "a1b2c3d4e5");
    Check("one key");
    login.loginOneKeyRegister->Close();
    login.loginSelectAccount->Open();
    Check("accounts");
    login.loginSelectAccount->accountDropdown->Open();
    Check("list of accounts");
}

TEST_P(PlacesTest, ChoosingAServer) {
    std::vector<S2C_ServerInfo> servers;
    for (int32_t id = 1; id <= 4; ++id) {
        S2C_ServerInfo& server = servers.emplace_back();
        server = {
            .server_id = id, .name = engine::Concat("雾岭", id, "区"), .state = 1, .show_state = id % 4};
        server.region_id = 1;
        server.game_name = "北辰有酒南山有雪与君共守此关";  // as long as can be
        server.game_level = 27;
        server.recommend = true;
    }
    Store<UserCurrentDBVO>().logged_servers = servers;
    Store<UserCurrentDBVO>().pre_server_id = 2;
    UserLoginUI& start = Start();
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(
        S2C_ServerInfo{.server_id = 4, .name = "雾岭四区", .state = 1, .show_state = 2});
    Check("server");
    start.serverListUI->Open();
    S2C_MessageVO list;
    list.type = S2C_MESSAGE_TYPE::GET_SERVER_LIST;
    list.data = S2C_ServerList{.servers = {servers.begin(), servers.end()},
                               .regions = {{.region_id = 1, .region_name = "雾岭"}}};
    UDPNetManager::Instance().LocalServerMessageInvoke(list);
    Check("servers");
    start.serverListUI->Close();
    start.age_gob.SetActive(true);
    Check("age");
    start.age_gob.SetActive(false);
    start.antiIndulgeUI->OpenTip1();
    Check("rest");
    start.antiIndulgeUI->tip1UI->OnClickLook();
    Check("rules");
    start.antiIndulgeUI->Close();
    start.server_gob.SetActive(false);
    start.authenticationUI->Open();
    Check("identity card");
    start.authenticationUI->Close();
    start.serverOpenUI->Open(now + 3'600'000);
    Check("before the opening");
    start.serverOpenUI->Close();
    engine::MakeView<SetUserInfoUI>(SceneObject::Make("player", root));
    Check("new player");
}

TEST_P(PlacesTest, Dialogs) {
    LoadScene("logo");
    const LogoSceneCanvasUI& start = *LogoSceneCanvasUI::Instance();
    for (const std::string text : {"没有连接", long_text}) {
        const auto check = [&](const std::string& name, const auto& dialog, const auto& open) {
            open(*dialog);
            Check(name);
            EXPECT_TRUE(dialog->Visible()) << name;
            dialog.SetActive(false);
        };
        const auto tell = [&](auto& dialog) { dialog.Open(text, "提示"); };
        const auto tell_error = [&](auto& dialog) { dialog.OpenError(text, "提示"); };
        check("error at the start", start.loginErrorUI, tell_error);
        check("notice at the start", start.common_tips_ui, tell);
        check("declaration", start.declareUI, tell);
        start.downloadErrorUI->OpenErrorUI("下载失败", text);
        Check("download error");
        start.downloadErrorUI->error_gob.SetActive(false);
    }
    start.downloadPromptUI->Open("186 MB", {});
    Check("download");
    start.downloadPromptUI.SetActive(false);
    start.memorySizeErrorUI->OpenErrorUI();
    Check("memory");

    LoadScene("main");
    const MainSceneCanvasUI& hall = *MainSceneCanvasUI::Instance();
    for (const std::string text : {"没有连接", long_text}) {
        hall.error_ui->OpenError(text, "提示");
        Check("error");
        hall.error_ui.SetActive(false);
        hall.common_tips_ui->Open(text, "提示");
        Check("notice");
        hall.common_tips_ui.SetActive(false);
        hall.confirmUI->ShowConfirm(text, {}, "提示");
        Check("question");
        hall.confirmUI.SetActive(false);
    }
    const auto check = [&](const std::string& name, const auto& dialog) {
        dialog->Open();
        Check(name);
        dialog->Close();
    };
    check("end of the game", hall.quitPopUI);
    hall.captchaUI->Open(CaptchaUI::Ask, {}, 0);
    Check("captcha");
    hall.captchaUI->Open(CaptchaUI::Wait, {}, now + 90'000);
    Check("captcha, later");
    hall.captchaUI->Close();
}

INSTANTIATE_TEST_SUITE_P(Screens, PlacesTest,
                         testing::Values(Vec2{1280, 720}, Vec2{1920, 1080}, Vec2{2400, 1080}));

}  // namespace
}  // namespace game
