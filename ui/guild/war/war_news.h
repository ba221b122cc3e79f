#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

// A city has another owner.
struct WarNewsLine {
    int32_t city = 0, taken_by = 0, lost_by = 0;  // guilds; 0: it belonged to nobody
    double ends = 0;                              // seconds of the runtime
};

class WarNewsRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const WarNewsLine& line);

    Widget<Picture> zone_icon;  // in the colour of who has taken it
    Widget<Text> news_text;
};

// Tells for a while which cities have been taken, also those that the player doesn't see.
class WarNews : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    engine::Template<WarNewsRow> news_template;

  private:
    void Compare();

    int32_t phase_ = 0;                           // of these owners
    tolvi::OrderedMap<int32_t, int32_t> owners_;  // by city, as the player knows them
    std::vector<WarNewsLine> lines_;              // the latest last
    RowPool<WarNewsRow> rows_;
};

}  // namespace game
