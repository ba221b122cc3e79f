#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/campaign.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/star_map/star_pages.h"

namespace game {

// A bonus, added up over all stars that give it.
struct EndlessBuffVO {
    std::string id;  // text key of its name
    float all_value = 0;
    int32_t is_number = 0;  // 0: a share, 1: a number, others: only the name

    std::string Name() const;
    std::string Value() const;  // "+ 12.5%"
    std::string Text() const;   // both, the value in its colour

    std::string icon = {};  // of the first star that brings it
    float share = 0;        // of what all stars would bring
};
// Adds up the bonuses of all lit stars, of one part or with Null of all, in the order in which they appear
// first.
std::vector<EndlessBuffVO> TalentSummary(const StarPages::Levels& levels,
                                         StarMapType type = StarMapType::Null);

// What a star does at this level, with the values filled in.
std::string TalentDescription(const SecretDictionTalentUp& talent, int32_t level);

// Shows a talent's icon, which is white so that it can be tinted.
void ShowTalentIcon(const Widget<Picture>& picture, const std::string& address);

class EndlessInfoItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const EndlessBuffVO& bonus);

    Widget<Picture> icon;
    Widget<Text> buff_name, value_text;
    Widget<ProgressBar> share_bar;
};
struct EndlessBookListAdapter : ListOf<EndlessBuffVO, EndlessInfoItem> {};

}  // namespace game
