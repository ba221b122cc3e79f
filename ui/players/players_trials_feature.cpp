// For --screen: players as all screens show them, and windows about them.
#include "app/feature.h"
#include "net/messages/friends_records.h"
#include "ui/players/choose_day_ui.h"
#include "ui/players/like_cost_confirm_ui.h"
#include "ui/players/player_row.h"
#include "ui/players/user_info_ui.h"

namespace game {

namespace {

class PlayerRowSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        friend_row->SetData(CardOf(S2C_Relation{.session_id = 90001,
                                                .image = {.image_type = 1, .imageurl = "avatar/fairy"},
                                                .name = "霜语",
                                                .level = 58,
                                                .online = 1,
                                                .guild_name = "雾岭守望",
                                                .guild_icon = "guild/lion",
                                                .peerage_info = {.peerage_level = 3}}));
        stranger_row->SetData(CardOf(S2C_Relation{.session_id = 90002, .name = "赤焰", .level = 7}));
    }

  private:
    Widget<PlayerRow> friend_row, stranger_row;
};
FIELDS(PlayerRowSection, friend_row, stranger_row);

class PlayerIconSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        const S2C_SimplePannel player{.session_id = 90003,
                                      .name = "林影",
                                      .image = {.image_type = 1, .imageurl = "avatar/archer"},
                                      .level = 32,
                                      .gender = 1,
                                      .peerage_info = {.peerage_level = 5}};
        S2C_SimplePannel suspended = player;
        suspended.name = "铁壁";
        suspended.image.imageurl = "avatar/barbarian";
        suspended.gender = 0;
        suspended.suspended = true;
        suspended.peerage_info = {};
        player_icon->SetUserPanelInfo(player);
        suspended_icon->SetUserPanelInfo(suspended);
        own_icon->SetSelfPlayWithInfo();
    }

  private:
    Widget<PlayerIconItem> player_icon, suspended_icon, own_icon;
};
FIELDS(PlayerIconSection, player_icon, suspended_icon, own_icon);

void ChooseBirthday(ChooseDayUI& screen) {
    screen.Open();
}

void ShowStranger(UserInfoUI& screen) {
    screen.Open(90001);
    screen.Show({.session_id = 90001,
                 .name = "霜语",
                 .image = {.image_type = 1, .imageurl = "avatar/fairy"},
                 .level = 58,
                 .guild_name = "雾岭守望",
                 .guild_icon = "guild/lion",
                 .like_count = 128,
                 .introduction = "守关十年，茶还是热的。",
                 .age = 24,
                 .ornament_map = {{OrnamentKind::frame, {.id = 400503}},
                                  {OrnamentKind::title, {.id = 401102}},
                                  {OrnamentKind::name_color, {.id = 400201}}},
                 .achievement = 640});
}
void AskForLike(LikeCostConfirmUI& question) {
    ResourceCountVO cost;
    cost.count = 500;
    question.Open(cost, [] {});
}

constexpr TrialRow trials[] = {
    Trial<UserInfoUI, ShowStranger>("test/user_info"),
    Trial<LikeCostConfirmUI, AskForLike>("test/like_cost"),
    Trial<ChooseDayUI, ChooseBirthday>("test/birthday"),
    Trial<PlayerIconSection>("test/shared/player_icon"),
    Trial<PlayerRowSection>("test/shared/player_row"),
};

}  // namespace

namespace features {
extern const Feature players_trials{.trials = trials};
}

}  // namespace game
