// For --screen: line-ups and bans of somebody who has most of the heroes.
#include "app/battles/level_files.h"
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "base/serialization/byte_buf.h"
#include "battle/loop/battle_start.h"
#include "engine/core/text.h"
#include "net/messages/line_ups.h"
#include "ui/battle/field/battle_field.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/pools/hero_ban_pool_ui.h"
#include "ui/team_preparation/pools/my_team_pop_ui.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

void GrowUp() {
    HeroCollection& heroes = Store<HeroCollection>();
    for (int32_t id = 600100; id <= 604800; id += 100) {
        heroes.all_hero_list.push_back(id);
        if (id / 100 % 16 != 0)
            heroes.gve_card_package[id] = {id, {.level = 20 + id / 100 % 30, .count = -1}};
    }
}
void BeginCampaign() {
    CampaignProgress& progress = Store<CampaignProgress>();
    progress.SetGveLevelInfo({.unlock_gve_level = {0b1111}});
}
void ShowBans(HeroBanPoolUI& editor) {
    GrowUp();
    editor.Open(true, 0, 0);
    Hear(answer::GVE_BAN_CARD_POOL_INFO,
         {.pool_info = {{"清场流", {600700, 601500, 602300, 602700, 603100, 603900, 604300}}}});
}

FieldPlan PlanOf(const char* map) {
    const engine::Bytes file = LevelFiles()(engine::Concat("map/", map, ".bytes"));
    tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
    MapDataConfigVO read;
    read.read(bytes);
    return BattleField::PlanOf(std::make_shared<const BattleMap>(read));
}
void ShowLineUp(BattleArrayEditUI& editor) {
    GrowUp();
    BeginCampaign();
    editor.Open(0, 0, BattleArrayEditUI::gve);
    editor.ShowField(PlanOf("m4"));
    Hear(answer::GVE_RECOMMOND_BATTLE_ARRAY,
         {.recommond_battle_arrays = {
              {.hero_ids = {600100, 600200, 600400, 600800, 601800, 601900, 602000, 602800, 603700}}}});
    Hear(answer::GVE_BATTLE_ARRAY_POSITION, {.lineup_hero_info_map = {{600400, {.position = 1}},
                                                                      {600800, {.position = 4}},
                                                                      {601900, {.position = 6}},
                                                                      {602800, {.position = 8}}}});
}

void ShowCards(BattleArrayEditUI& editor) {
    ShowLineUp(editor);
    editor.cardPoolUI->Open();
}
void ShowHero(BattleArrayEditUI& editor) {
    ShowLineUp(editor);
    EVENT_DEFINE::BATTLE_ARRAY_OPEN_HERO_OPERATION.Raise(600400);
}
void ShowHelp(BattleArrayEditUI& editor) {
    ShowLineUp(editor);
    editor.introductionUI->Open();
}
void ShowBannedBonds(HeroBanPoolUI& editor) {
    ShowBans(editor);
    editor.heroBanFetterUI->Open(editor.ban_card_pool_map);
}

void ShowDuelTeam(MyTeamPopUI& editor) {
    GrowUp();
    editor.Open(0, 0, 0);
    Hear(answer::RECOMMOND_BATTLE_ARRAY,
         {.recommond_battle_arrays = {
              {.name = "速攻", .hero_ids = {600400, 600800, 601900, 602800, 603700, 604400}}}});
    EVENT_DEFINE::TEAM_CHOOSE_HERO.Raise(601900);
}

constexpr TrialRow line_up_trials[] = {
    Trial<MyTeamPopUI, ShowDuelTeam>("test/duel_team"),
    Trial<HeroBanPoolUI, ShowBannedBonds>("test/banned_bonds"),
    Trial<BattleArrayEditUI, ShowCards>("test/line_up_cards"),
    Trial<BattleArrayEditUI, ShowHero>("test/line_up_hero"),
    Trial<BattleArrayEditUI, ShowHelp>("test/line_up_help"),
    Trial<HeroBanPoolUI, ShowBans>("test/bans"),
    Trial<BattleArrayEditUI, ShowLineUp>("test/line_up"),
};

}  // namespace

namespace features {
extern const Feature line_ups_trials{.trials = line_up_trials};
}

}  // namespace game
