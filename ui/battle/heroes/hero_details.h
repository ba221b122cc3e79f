#pragma once

#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

class BasicHero;

// A line about a hero on the field.
struct HeroDetail {
    std::string text;
    std::string value = {};  // may be empty
    bool is_title = false;   // of those below it
};

namespace HeroDetails {

// What makes the hero stronger or weaker now: buffs, and triggers that describe themselves.
std::vector<HeroDetail> Buffs(const BasicHero& hero);
// What triggers count for the hero, and how far they are.
std::vector<HeroDetail> Tasks(const BasicHero& hero);
// The formations that light the hero's pad, what they bring, and what the stones in them do for him.
std::vector<HeroDetail> Formations(const BasicHero& hero);
std::vector<HeroDetail> Properties(const BasicHero& hero);

}  // namespace HeroDetails

class HeroDetailRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const HeroDetail& detail);

    Widget<Text> detail_text, value_text;
};
using HeroOperationBuffItem = HeroDetailRow;
using HeroOperationTaskItem = HeroDetailRow;
using HeroOperationFormationItem = HeroDetailRow;

struct HeroDetailList : ListOf<HeroDetail, HeroDetailRow> {};

}  // namespace game
