#include <array>

#include "app/feature.h"
#include "engine/animation/figure.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace {

using namespace engine;

class TestLoginUI final : public View {
  public:
    void ListFields(FieldList& list) override;
    void OnShow() override {
        login_button->clicked.Add(Bind<&TestLoginUI::Login>(this));
        agreement_toggle->changed.Add(Bind<&TestLoginUI::Agree>(this));
        Agree(agreement_toggle->On());
    }
    void OnHide() override {
        login_button->clicked.Remove(Bind<&TestLoginUI::Login>(this));
        agreement_toggle->changed.Remove(Bind<&TestLoginUI::Agree>(this));
    }

  private:
    void Agree(bool agreed) { login_button->SetInteractable(agreed); }
    void Login() { state_text->SetValue(phone_input->Value().empty() ? "请输入手机号" : "登录中…"); }

    Widget<InputField> phone_input, code_input;
    Widget<Button> get_code_button, login_button, account_button;
    Widget<Toggle> agreement_toggle;
    Widget<Text> state_text, server_text;
};
FIELDS(TestLoginUI, phone_input, code_input, get_code_button, agreement_toggle, login_button, account_button,
       state_text, server_text);

class TestHallUI final : public View {
  public:
    void ListFields(FieldList& list) override;
    void OnShow() override {
        hero_spine->Play("idle", Wrap::Loop);
        exp_progress->SetValue(0.62f);
    }

  private:
    Widget<SceneObject> player_gob, menu_gob, mail_red_gob, gift_red_gob;
    Widget<Picture> player_icon;
    Widget<Text> player_name, player_level, gold_text, diamond_text, energy_text, chat_text;
    Widget<ProgressBar> exp_progress;
    Widget<Figure> hero_spine;
    Widget<Button> setting_button, signin_button, gift_button, season_button, task_button;
    Widget<Button> pvp_button, gve_button, endless_button, tower_button;
    Widget<Button> hero_button, backpack_button, shop_button, guild_button, friend_button, mail_button,
        rank_button;
};
FIELDS(TestHallUI, In(player_gob, player_icon, player_name, player_level, exp_progress), gold_text,
       diamond_text, energy_text, setting_button, hero_spine, signin_button, gift_button, gift_red_gob,
       season_button, task_button, pvp_button, gve_button, endless_button, tower_button,
       In(menu_gob, hero_button, backpack_button, shop_button, guild_button, friend_button, mail_button,
          mail_red_gob, rank_button),
       chat_text);

// ---- mail

struct Mail {
    const char* icon;
    const char* title;
    const char* time;
    const char* text;
    bool is_new;
};
constexpr std::array<Mail, 7> mails = {{
    {"envelope", "赛季奖励", "2 小时前",
     "守护者，你在本赛季到达了钻石段位。请收下这份谢礼，新的赛季从明天开始。", true},
    {"scroll-unfurled", "维护补偿", "昨天", "感谢你的耐心等待，补偿已随信送达。", true},
    {"castle", "公会远征结算", "昨天", "你的公会在本周的远征中获得了第三名。", false},
    {"present", "好友的礼物", "3 天前", "晨星送给你一份礼物：“下次一起守塔！”", false},
    {"tower-flag", "欢迎来到高塔", "5 天前", "从这里开始，每一层都有新的挑战。", false},
    {"trophy", "签到奖励", "6 天前", "连续签到七天，奖励翻倍。", false},
    {"megaphone", "版本更新", "7 天前", "新的英雄和新的地图已经开放。", false},
}};

class TestMailItem final : public View {
  public:
    void ListFields(FieldList& list) override;
    void SetData(int number) {
        const Mail& mail = mails[static_cast<size_t>(number)];
        mail_image->SetSprite({.name = mail.icon});
        title_text->SetValue(mail.title);
        time_text->SetValue(mail.time);
        red_gob.SetActive(mail.is_new);
        number_ = number;
    }
    void OnShow() override { button->clicked.Add(Bind<&TestMailItem::Choose>(this)); }
    void OnHide() override { button->clicked.Remove(Bind<&TestMailItem::Choose>(this)); }

  private:
    void Choose();

    int number_ = 0;
    Widget<Button> button;
    Widget<Picture> mail_image;
    Widget<Text> title_text, time_text;
    Widget<SceneObject> red_gob;
};
FIELDS(TestMailItem, button, mail_image, title_text, time_text, red_gob);

struct TestMailAdapter : ListOf<int, TestMailItem> {};

class TestRewardItem final : public View {
  public:
    void ListFields(FieldList& list) override;
    void SetData(const char* icon, const char* count) {
        item_image->SetSprite({.name = icon});
        count_text->SetValue(count);
    }

  private:
    Widget<Picture> item_image;
    Widget<Text> count_text;
};
FIELDS(TestRewardItem, item_image, count_text);

class TestMailUI final : public View {
  public:
    void ListFields(FieldList& list) override;
    void Open() { Object().SetActive(true); }
    void OnShow() override {
        static constexpr const char* rewards[][2] = {
            {"two-coins", "5,000"}, {"crystal-shine", "200"}, {"orb-wand", "10"}, {"dragon-head", "1"}};
        for (size_t i = 0; i < reward_items.size(); ++i)
            reward_items[i]->SetData(rewards[i][0], rewards[i][1]);
        close_button->clicked.Add(Bind<&TestMailUI::Close>(this));
        StartRoutine(Fill());
        Show(0);
    }
    void OnHide() override { close_button->clicked.Remove(Bind<&TestMailUI::Close>(this)); }

    void Show(int number) {
        const Mail& mail = mails[static_cast<size_t>(number)];
        name_text->SetValue(mail.title);
        time_text->SetValue(mail.time);
        desc_text->SetValue(mail.text);
    }

  private:
    Routine Fill() {
        co_await EndOfFrame();
        std::vector<int> numbers;
        for (size_t i = 0; i < mails.size(); ++i) numbers.push_back(static_cast<int>(i));
        mail_list->SetData(numbers);
    }
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, delete_button, claim_button;
    Widget<TestMailAdapter> mail_list;
    Widget<SceneObject> detail_gob;
    Widget<Text> name_text, time_text, desc_text;
    std::array<Widget<TestRewardItem>, 4> reward_items;
};
FIELDS(TestMailUI, close_button, mail_list, In(detail_gob, name_text, time_text, desc_text, reward_items),
       delete_button, claim_button);

void TestMailItem::Choose() {
    Object().GetAbove<TestMailUI>()->Show(number_);
}

constexpr TrialRow trials[] = {
    Trial<TestLoginUI>("test/login"),
    Trial<TestHallUI>("test/hall"),
    Trial<TestMailUI>("test/mail"),
};

}  // namespace

namespace features {
extern const Feature trials{.trials = game::trials};
}

}  // namespace game
