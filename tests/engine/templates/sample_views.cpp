/*
 * Declares views that consist almost wholly of fields and hands them out as a list of names with
 * their widget classes. FIELDS gives the fields of a view in order, with In for what lies inside
 * another object and Hidden for what starts inactive. Adapters fill their lists when they start,
 * and ResultUI copies its rows when it is shown, so those views get their full content only in a
 * running scene. The types stay private to this file and are reached through SampleViews.
 */
#include "tests/engine/templates/sample_views.h"

namespace engine {

namespace {

// Used twice: as a sample of its own and nested in LoginUI.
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
    // Needs a ListView on the same object, as the result of Get is used unchecked. The twelve
    // entries have no data behind them; EntryViews says which view each one is.
    void OnStart() override { Object().Get<ListView>()->SetCount(12); }
};
// A list of cells instead of rows. As with MailListAdapter, a ListView has to be on the same
// object.
struct RewardGridAdapter : Component {
    using EntryViews = std::tuple<RewardItem*>;
    static constexpr bool rows_are_cells = true;
    void OnStart() override {
        // Set before the count, so the list already has it when the entries are asked for.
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
    // A vector says nothing about how many there are, unlike the arrays further down, so the
    // number is left to whoever makes the view.
    std::vector<Widget<RewardItem>> rewards;
};
// The texts and rewards lie inside detail_gob and vanish with it; the buttons and rewardRoot are
// outside and stay.
FIELDS(MailUI, close_button, mail_list, In(detail_gob, title_text, time_text, desc_text, rewards),
       delete_button, delete_all_button, claim_button, rewardRoot);

struct ShopUI : View {
    void ListFields(FieldList& list) override;
    // Takes an argument, unlike the other Opens here. The test of the samples makes the view
    // visible with SetActive, so it needs no value for it.
    void Open(int) {}
    Widget<Button> btn_close, btn_refresh;
    Widget<RewardGridAdapter> goods_grid;
    Widget<Text> gold_text, diamond_text, refresh_time_text;
};
FIELDS(ShopUI, btn_close, goods_grid, gold_text, diamond_text, refresh_time_text, btn_refresh);

// Brings the controls that hold a value together in one view: toggles, sliders, a drop-down and an
// input field.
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

// AccountItem and LoginUI name each other, so one must be declared ahead. Both FIELDS lines wait
// until the two types are complete.
struct LoginUI;
struct AccountItem : View {
    void ListFields(FieldList& list) override;
    Widget<Button> btn_self, btn_delete;
    Widget<Text> text_account;
    Widget<Picture> img_account;
    // Refers back to the view around the item. It can't mean a new LoginUI inside, since that
    // would hold another AccountItem, and so on without end.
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
    // The array fixes the number: four seats, each a whole HeroItem with its picture, two texts
    // and lock.
    std::array<Widget<HeroItem>, 4> seats;
    Widget<Text> room_id_text, wave_text, level_text;
};
FIELDS(RoomUI, back_button, seats, room_id_text, wave_text, level_text, chat_button, setting_button,
       invite_button, ready_button);

struct HeroUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> close_button, lvup_button, skin_button, skill_button;
    // An animated figure among plain widgets, so it has to find its place beside the texts and
    // buttons.
    Widget<Figure> hero_spine;
    Widget<Text> name_text, level_text, power_text, hp_text, attack_text, speed_text, critical_text,
        range_text;
    // A Picture by its type, though the name speaks of a bar.
    Widget<Picture> exp_bar;
    std::vector<Widget<Picture>> skill_images;
    Widget<SceneObject> new_gob, max_gob;
};
FIELDS(HeroUI, close_button, hero_spine, name_text, level_text, power_text, hp_text, attack_text, speed_text,
       critical_text, range_text, exp_bar, skill_images, new_gob, max_gob, skin_button, skill_button,
       lvup_button);

// One row of ResultUI, which holds it as a Template and not as a widget to be seen.
struct StatItem : View {
    void ListFields(FieldList& list) override;
    Widget<Text> name_text;
    std::array<Widget<Text>, 4> values;
};
FIELDS(StatItem, name_text, values);
struct ResultUI : View {
    void ListFields(FieldList& list) override;
    // Read by the test through the widget class: the view must be inactive after loading, so
    // OnShow waits until the test activates it.
    static constexpr bool starts_hidden = true;
    void OnShow() override {
        // Each copy goes below data_parent and has a name and four values, so one showing adds 16
        // rows with 16 * 5 = 80 texts.
        for (int i = 0; i < 16; ++i) data_item.Copy(data_parent.Get());
    }
    Widget<Button> ok_button, replay_button;
    Widget<Text> replay_text, wave_text;
    Widget<SceneObject> win, failed, data_parent;
    Template<StatItem> data_item;
};
// Only failed is marked Hidden, so win is the outcome seen at first.
FIELDS(ResultUI, win, Hidden(failed), wave_text, data_parent, data_item, replay_button, replay_text,
       ok_button);

// More than a screen can hold.
struct CrowdedUI : View {
    void ListFields(FieldList& list) override;
    // 30 texts, 24 buttons, 20 images, 6 bars and the two single buttons make 82 widgets. The test
    // accepts nothing drawn beyond the screen's edge unless it is below a ScrollView, so the
    // surplus has to scroll.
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
// The text is inside the scroll view, so it may reach beyond the screen, but it still must not be
// cut off.
FIELDS(LevelMenuUI, back_button, chapters, In(rule_scroll, rule_desc_text), start_button);

// Three tabs, each with a button, a choose mark and a page. Both lists take MailListAdapter, so
// the pages for heroes and equipment hold twelve MailItems each.
struct TabsUI : View {
    void ListFields(FieldList& list) override;
    void Open() {}
    Widget<Button> close_button, tab_hero_button, tab_equip_button, tab_pet_button;
    Widget<SceneObject> choose_hero_gob, choose_equip_gob, choose_pet_gob, pet_red_gob;
    Widget<SceneObject> hero_gob, equip_gob, pet_gob;
    Widget<MailListAdapter> hero_list, equip_list;
    Widget<Text> pet_name_text, pet_level_text;
    Widget<Button> pet_train_button;
    // A plain number listed among the widgets, so a field that isn't a widget has to be accepted
    // too.
    int tips_type = 0;
};
// Of the three pages only equip_gob is marked Hidden. Whatever else is active at the same time
// must not overlap, as the test compares all drawn siblings.
FIELDS(TabsUI, close_button, tab_hero_button, tab_equip_button, tab_pet_button, choose_hero_gob,
       choose_equip_gob, choose_pet_gob, pet_red_gob, In(hero_gob, hero_list),
       In(Hidden(equip_gob), equip_list), In(pet_gob, pet_name_text, pet_level_text, pet_train_button),
       tips_type);

// Shared by the server list's entries, the single items of ServerListUI and UserLoginUI, and the
// template in SettlementUI.
struct ServerItem : View {
    void ListFields(FieldList&) override;
    Widget<Button> button;
    Widget<Text> name_text, game_name, level_text;
    Widget<Picture> state_img;
    Widget<SceneObject> new_gob, hot_gob;
};
FIELDS(ServerItem, button, name_text, game_name, level_text, state_img, new_gob, hot_gob);
struct ServerListAdapter : Component {
    using EntryViews = std::tuple<ServerItem*>;
    void OnStart() override { Object().Get<ListView>()->SetCount(9); }
};
struct ServerListUI : View {
    void ListFields(FieldList&) override;
    void Open() {}
    Widget<Button> close_button;
    // Both lists have the same adapter and so nine entries each, 18 in all.
    Widget<ServerListAdapter> region_list, server_list;
    Widget<Text> title;
    Widget<ServerItem> last_server_item, recommend_server_item;
};
FIELDS(ServerListUI, close_button, region_list, server_list, title, last_server_item, recommend_server_item);
struct UserLoginUI : View {
    void ListFields(FieldList&) override;
    Widget<SceneObject> login_gob, server_gob, logining_gob, noticeroot, game_notice_gob,
        user_agreement_and_privicy_obj, age_gob;
    Widget<Button> new_user_login_button, old_user_login_button, start_game_button, change_server_button,
        change_account_button, gonggao_button, clean_button, mute_open_button, mute_close_button,
        btn_user_agreement, btn_privicy, age_image_button, age_close_button;
    Widget<InputField> wechat_id_input;
    Widget<ServerItem> current_server_item;
    // A whole view with two lists of its own, nested in this one.
    Widget<ServerListUI> serverListUI;
    Widget<Toggle> toggle_agreement;
};
// age_image_button is outside the hidden age_gob while age_close_button is inside, so the first
// can be pressed while the second isn't there. The login buttons likewise wait inside login_gob.
FIELDS(UserLoginUI, In(Hidden(login_gob), new_user_login_button, old_user_login_button, wechat_id_input),
       In(server_gob, current_server_item, start_game_button, change_server_button, change_account_button),
       Hidden(logining_gob), serverListUI, gonggao_button, noticeroot, game_notice_gob, clean_button,
       mute_open_button, mute_close_button,
       In(user_agreement_and_privicy_obj, toggle_agreement, btn_user_agreement, btn_privicy),
       In(Hidden(age_gob), age_close_button), age_image_button);
struct TabbedUI : View {
    void ListFields(FieldList&) override;
    void Open() {}
    Widget<Button> close_button, btn_choose_basic_obj, btn_choose_sound_obj, btn_choose_fighting_obj,
        btn_choose_producer_obj, btn_choose_private_obj, btn_quit_account;
    Widget<SceneObject> choose_basic_obj, choose_sound_obj, choose_fighting_obj, choose_producer_obj,
        choose_private_obj, basic_obj, sound_obj, fighting_obj;
    Widget<Slider> sound_volume_silder, sound_bg_volume_silder, voice_volume_silder, voice_mic_volume_silder;
    Widget<Button> quality_low_button, quality_middle_button, quality_high_button;
    Widget<Text> client_version, res_version, ab_version;
};
// The quality buttons belong to basic_obj and the sliders to sound_obj; the version texts are in
// neither, so changing the page doesn't touch them.
FIELDS(TabbedUI, close_button, btn_choose_basic_obj, btn_choose_sound_obj, btn_choose_fighting_obj,
       btn_choose_producer_obj, btn_choose_private_obj, btn_quit_account, choose_basic_obj, choose_sound_obj,
       choose_fighting_obj, choose_producer_obj, choose_private_obj,
       In(basic_obj, quality_low_button, quality_middle_button, quality_high_button),
       In(sound_obj, sound_volume_silder, sound_bg_volume_silder, voice_volume_silder,
          voice_mic_volume_silder),
       client_version, res_version, ab_version);
struct PlayerItem : View {
    void ListFields(FieldList&) override;
    Widget<Button> btn_self, add_button, report_button;
    Widget<Picture> head_image, frame_image;
    Widget<Text> name_text, gamename_text, level_text, score_text;
    Widget<SceneObject> empty_gob, mvp_gob;
};
FIELDS(PlayerItem, btn_self, add_button, report_button, head_image, frame_image, name_text, gamename_text,
       level_text, score_text, empty_gob, mvp_gob);
struct SettlementUI : View {
    void ListFields(FieldList&) override;
    // Hidden after loading like ResultUI, but with no OnShow, so showing it makes no copies of
    // data_item.
    static constexpr bool starts_hidden = true;
    Widget<Button> chat_button, ok_button, replay_button, bug_button;
    Widget<SceneObject> waitting, result, win, failed, raid_failed, data_parent, unlock_gob;
    Widget<Text> replay_text, unlock_level_text, wave_text;
    // Four whole PlayerItems, each with three buttons, two pictures, four texts and two further
    // objects: the densest nesting here.
    std::array<Widget<PlayerItem>, 4> settlementPlayerItems;
    Template<ServerItem> data_item;
};
// Hidden also works inside In: of the three outcomes within result, failed and raid_failed start
// inactive and win is left.
FIELDS(SettlementUI, chat_button, ok_button, Hidden(waitting),
       In(result, win, Hidden(failed), Hidden(raid_failed), wave_text, settlementPlayerItems, data_parent,
          data_item),
       replay_button, replay_text, In(Hidden(unlock_gob), unlock_level_text), bug_button);

// Has no fields and doesn't override ListFields. Such a view must still load, show and go without
// a warning.
struct EmptyUI : View {};

template <class T>
SampleView Sample(const char* name) {
    // SampleView keeps a reference, so the widget class must live as long as the list does.
    return {name, WidgetClass::Of<T>()};
}

}  // namespace

const std::vector<SampleView>& SampleViews() {
    // Made on the first call and kept until the program ends, so callers may hold on to the
    // reference. A view is tested on every screen once it has a line here; item types come along
    // inside the views that use them.
    static const std::vector<SampleView> views = {
        Sample<ErrorUI>("error"),     Sample<MailUI>("mail"),
        Sample<ShopUI>("shop"),       Sample<SettingUI>("setting"),
        Sample<LoginUI>("login"),     Sample<RoomUI>("room"),
        Sample<HeroUI>("hero"),       Sample<ResultUI>("result"),
        Sample<CrowdedUI>("crowded"), Sample<TabsUI>("tabs"),
        Sample<LevelMenuUI>("level"), Sample<EmptyUI>("nothing"),
        Sample<UserLoginUI>("start"), Sample<ServerListUI>("servers"),
        Sample<TabbedUI>("options"),  Sample<SettlementUI>("settlement"),
    };
    return views;
}

}  // namespace engine
