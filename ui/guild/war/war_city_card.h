#pragma once

#include <cstdint>

#include "app/stores/question.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/guild/war/war_team_card.h"

namespace game {

struct S2C_GetGuildWarfareCityDetailsInfo;

// One of the player's teams, and how long it needs to this city.
class WarReachRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t city, int32_t index, int32_t seconds);

    Widget<WarLeaderFace> face;
    Widget<Text> number_text, reach_text;
    Widget<Button> send_button;

  private:
    int32_t city_ = 0, index_ = 0;
};

// The card of the city that the player has touched: its owner, its defenders, and which of his teams could go
// there.
class WarCityCard : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(int32_t city);
    void Close() { Object().SetActive(false); }
    int32_t City() const { return city_; }

    Widget<Picture> zone_icon;  // in the colour of its owner
    Widget<Text> city_name, owner_text, worth_text, defence_text, state_text, time_text, teams_text;
    engine::Template<WarReachRow> reach_template;
    Widget<Button> send_all_button, close_button;

  private:
    void Fill();
    void Ask();
    void Take(const S2C_GetGuildWarfareCityDetailsInfo& details);
    void SendAll();

    int32_t city_ = 0;
    Question details_;
    int32_t asked_city_ = 0;
    RowPool<WarReachRow> rows_;
};

}  // namespace game
