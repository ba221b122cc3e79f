#include "tests/engine/templates/sample_views.h"

namespace engine {

namespace {

struct ErrorUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Text> title_text, desc_text;
    Widget<Button> ok_button, close_button;
};
FIELDS(ErrorUI, title_text, desc_text, ok_button, close_button);

struct RewardItem : View {
    void ListFields(FieldList& list) override;
    Widget<Picture> item_image;
    Widget<Text> count_text;
};
FIELDS(RewardItem, item_image, count_text);

struct MailItem : View {
    void ListFields(FieldList& list) override;
    Widget<Button> button;
    Widget<Text> title_text, time_text;
    Widget<SceneObject> red_gob;
};
FIELDS(MailItem, button, title_text, time_text, red_gob);

// Like those of the client, without its items.
struct MailListAdapter : Component {
    using EntryViews = std::tuple<MailItem*>;
    void OnStart() override { Object().Get<ListView>()->SetCount(12); }
};
struct RewardGridAdapter : Component {
    using EntryViews = std::tuple<RewardItem*>;
    static constexpr bool rows_are_cells = true;
    void OnStart() override {
        Object().Get<ListView>()->columns = 0;
        Object().Get<ListView>()->SetCount(12);
    }
};

struct MailUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> close_button, delete_button, delete_all_button, claim_button;
    Widget<MailListAdapter> mail_list;
    Widget<SceneObject> detail_gob, rewardRoot;
    Widget<Text> title_text, desc_text, time_text;
    std::vector<Widget<RewardItem>> rewards;
};
FIELDS(MailUI, close_button, mail_list, In(detail_gob, title_text, time_text, desc_text, rewards),
       delete_button, delete_all_button, claim_button, rewardRoot);

struct ShopUI : View {
    void ListFields(FieldList& list) override;
    void Open(int) {}
    Widget<Button> btn_close, btn_refresh;
    Widget<RewardGridAdapter> goods_grid;
    Widget<Text> gold_text, diamond_text, refresh_time_text;
};
FIELDS(ShopUI, btn_close, goods_grid, gold_text, diamond_text, refresh_time_text, btn_refresh);

struct SettingUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> close_button, logout_button, feedback_button;
    Widget<Toggle> music_toggle, sound_toggle, chat_toggle;
    Widget<Slider> music_slider, sound_slider;
    Widget<DropDown> quality_dropdown;
    Widget<InputField> code_input;
    Widget<Text> version_text;
};
FIELDS(SettingUI, close_button, music_toggle, sound_toggle, chat_toggle, music_slider, sound_slider,
       quality_dropdown, code_input, version_text, feedback_button, logout_button);

struct LoginUI;
struct AccountItem : View {
    void ListFields(FieldList& list) override;
    Widget<Button> btn_self, btn_delete;
    Widget<Text> text_account;
    Widget<Picture> img_account;
    Widget<LoginUI> loginUI;
};
struct LoginUI : View {
    void ListFields(FieldList& list) override;
    Widget<InputField> account_input, password_input;
    Widget<Toggle> agreement_toggle;
    Widget<Button> login_button, register_button;
    Widget<AccountItem> last_account_item;
    Widget<ErrorUI> errorUI;
};
FIELDS(AccountItem, btn_self, img_account, text_account, btn_delete, loginUI);
FIELDS(LoginUI, account_input, password_input, agreement_toggle, login_button, register_button,
       last_account_item, errorUI);

struct HeroItem : View {
    void ListFields(FieldList& list) override;
    Widget<Picture> hero_image;
    Widget<Text> name_text, level_text;
    Widget<SceneObject> lock_gob;
};
FIELDS(HeroItem, hero_image, name_text, level_text, lock_gob);

struct RoomUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> back_button, ready_button, invite_button, chat_button, setting_button;
    std::array<Widget<HeroItem>, 4> seats;
    Widget<Text> room_id_text, wave_text, level_text;
};
FIELDS(RoomUI, back_button, seats, room_id_text, wave_text, level_text, chat_button, setting_button,
       invite_button, ready_button);

struct HeroUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> close_button, lvup_button, skin_button, skill_button;
    Widget<Figure> hero_spine;
    Widget<Text> name_text, level_text, power_text, hp_text, attack_text, speed_text, critical_text,
        range_text;
    Widget<Picture> exp_bar;
    std::vector<Widget<Picture>> skill_images;
    Widget<SceneObject> new_gob, max_gob;
};
FIELDS(HeroUI, close_button, hero_spine, name_text, level_text, power_text, hp_text, attack_text, speed_text,
       critical_text, range_text, exp_bar, skill_images, new_gob, max_gob, skin_button, skill_button,
       lvup_button);

struct StatItem : View {
    void ListFields(FieldList& list) override;
    Widget<Text> name_text;
    std::array<Widget<Text>, 4> values;
};
FIELDS(StatItem, name_text, values);
struct ResultUI : View {
    void ListFields(FieldList& list) override;
    static constexpr bool starts_hidden = true;
    void OnShow() override {
        for (int i = 0; i < 16; ++i) data_item.Copy(data_parent.Get());
    }
    Widget<Button> ok_button, replay_button;
    Widget<Text> replay_text, wave_text;
    Widget<SceneObject> win, failed, data_parent;
    Template<StatItem> data_item;
};
FIELDS(ResultUI, win, Hidden(failed), wave_text, data_parent, data_item, replay_button, replay_text,
       ok_button);

// More than a screen can hold.
struct CrowdedUI : View {
    void ListFields(FieldList& list) override;
    std::array<Widget<Text>, 30> texts;
    std::array<Widget<Button>, 24> buttons;
    std::array<Widget<Picture>, 20> images;
    std::array<Widget<ProgressBar>, 6> bars;
    Widget<Button> close_button, save_button;
};
FIELDS(CrowdedUI, close_button, texts, buttons, images, bars, save_button);

struct LevelMenuUI : View {
    void ListFields(FieldList& list) override;
    std::array<Widget<Button>, 12> chapters;
    Widget<Button> back_button, start_button;
    Widget<ScrollView> rule_scroll;
    Widget<Text> rule_desc_text;
};
FIELDS(LevelMenuUI, back_button, chapters, In(rule_scroll, rule_desc_text), start_button);

struct TabsUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> close_button, tab_hero_button, tab_equip_button, tab_pet_button;
    Widget<SceneObject> hero_gob, equip_gob, pet_gob;
    Widget<MailListAdapter> hero_list, equip_list;
    Widget<Text> pet_name_text, pet_level_text;
    Widget<Button> pet_train_button;
    int tips_type = 0;
};
FIELDS(TabsUI, close_button, tab_hero_button, tab_equip_button, tab_pet_button, In(hero_gob, hero_list),
       In(Hidden(equip_gob), equip_list), In(pet_gob, pet_name_text, pet_level_text, pet_train_button),
       tips_type);

struct EmptyUI : View {};

template <class T>
SampleView Sample(const char* name) {
    return {name, WidgetClass::Of<T>()};
}

}  // namespace

const std::vector<SampleView>& SampleViews() {
    static const std::vector<SampleView> views = {
        Sample<ErrorUI>("error"),     Sample<MailUI>("mail"),       Sample<ShopUI>("shop"),
        Sample<SettingUI>("setting"), Sample<LoginUI>("login"),     Sample<RoomUI>("room"),
        Sample<HeroUI>("hero"),       Sample<ResultUI>("result"),   Sample<CrowdedUI>("crowded"),
        Sample<TabsUI>("tabs"),       Sample<LevelMenuUI>("level"), Sample<EmptyUI>("nothing"),
    };
    return views;
}

}  // namespace engine
