#include "ui/start/set_user_info_ui.h"

#include <algorithm>
#include <random>

#include "app/platform/sdk_manager.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

FIELDS(SetUserIconItem, choose_button, icon, choose, setUserInfo);
FIELDS(SetUserInfoUI, In(item_parent_gob, item_template), field, range_name_button, boy_toggle, girl_toggle,
       input_code, ok_button);

using tolvi::StringData;

namespace {

int32_t Below(int32_t end) {
    static std::mt19937 generator{std::random_device()()};
    return std::uniform_int_distribution(0, end - 1)(generator);
}

void ShowErrorInHall(const std::string& text, std::string_view title_key, const Callback<void()>& then = {}) {
    const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    if (canvas) canvas->error_ui->OpenError(text, TextOf(title_key), then);
}

}  // namespace

// ---- a picture

void SetUserIconItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&SetUserIconItem::Choose>(this));
}

void SetUserIconItem::SetData(const UserAvatarConfigVO& avatar) {
    id = avatar.icon;
    SetAddressableRawImage(icon, id);
}

void SetUserIconItem::OnChoose(const std::string& chosen_id) {
    choose.SetActive(chosen_id == id);
}

void SetUserIconItem::Choose() {
    setUserInfo->ChooseIcon(id);
}

// ---- the screen

void SetUserInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(ok_button, Bind<&SetUserInfoUI::Ok>(this));
    Listen(range_name_button, Bind<&SetUserInfoUI::RandomAName>(this));
    Listen(field, Bind<&SetUserInfoUI::CheckFiledValueChange>(this));
    Listen(boy_toggle, Bind<&SetUserInfoUI::ChooseBoy>(this));
    Listen(girl_toggle, Bind<&SetUserInfoUI::ChooseGirl>(this));
    Listen(EVENT_DEFINE::CLOSE_SET_USER_INFO, Bind<&SetUserInfoUI::Close>(this));
    Listen(S2C_MESSAGE_TYPE::SET_USER_INFO_ERROR, Bind<&SetUserInfoUI::CommonErrorUI>(this));

    constexpr int longest_name = 14;
    field->SetLimit(longest_name);
    boy_toggle->SetOn(true);
    ChooseBoy(true);
    input_code->SetValue("");
    FillName();
    if (setUserIconItems_.empty()) MakeIcons();
}

void SetUserInfoUI::Open() {
    Object().SetActive(true);
}

void SetUserInfoUI::Close() {
    Object().SetActive(false);
}

void SetUserInfoUI::MakeIcons() {
    for (const UserAvatarConfigVO& avatar : PlayerConfigManager::Instance().GetUserAvatars()) {
        SetUserIconItem& item = item_template.Copy();
        item.SetData(avatar);
        setUserIconItems_.emplace_back(&item);
    }
    if (setUserIconItems_.empty()) return;
    const auto chosen = static_cast<size_t>(Below(static_cast<int32_t>(setUserIconItems_.size())));
    ChooseIcon(setUserIconItems_[chosen]->id);
}

void SetUserInfoUI::ChooseIcon(const std::string& id) {
    choose_icon_id = id;
    for (const Widget<SetUserIconItem>& item : setUserIconItems_) item->OnChoose(choose_icon_id);
}

// ---- boy or girl

void SetUserInfoUI::ChooseBoy(bool on) {
    girl_toggle->SetOn(!on);
    if (on) sex_ = 0;
}

void SetUserInfoUI::ChooseGirl(bool on) {
    boy_toggle->SetOn(!on);
    if (on) sex_ = 1;
}

// ---- the name

void SetUserInfoUI::FillName() {
    const std::string& name = Store<UserCurrentDBVO>().source_name;
    if (name.empty()) {
        RandomAName();
    } else {
        field->SetValue(name);
    }
    CheckFiledValueChange(field->Value());
}

void SetUserInfoUI::RandomAName() {
    std::string name;
    for (const char* part : {"FIRST_NAME_", "MID_NAME_", "LAST_NAME_"}) {
        name +=
            StringData::Instance().GetStringRandom(engine::Concat(part, "1"), engine::Concat(part, "END"));
    }
    const bool has_number = Below(100) == 99;
    if (has_number) name += engine::Concat(Below(100));
    field->SetValue(name);
}

void SetUserInfoUI::CheckFiledValueChange(const std::string& text) {
    uname_ = text;
    std::erase(uname_, ' ');
    ok_button->SetInteractable(!uname_.empty());
}

// ---- sending it

void SetUserInfoUI::Ok() {
    if (StringData::Instance().CheckHasBadWord(uname_)) {
        ShowErrorInHall(TextOf("SYSTEM_TIPS_25"), "SYSTEM_TIPS_26", [field = field] { field->SetValue(""); });
        return;
    }
    Server::Send(
        C2S_MESSAGE_TYPE::SET_USER_INFO,
        C2S_SetUserInfomation{
            .name = uname_, .icon = choose_icon_id, .gender = sex_, .invite_code = input_code->Value()});
    LockUntilAnswer(ok_button, {C2S_MESSAGE_TYPE::SET_USER_INFO});
    SDKManager::CreateRole();
    SDKManager::OnRegister_Second();
}

}  // namespace game
