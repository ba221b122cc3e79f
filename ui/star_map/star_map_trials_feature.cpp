// For --screen: a sky in which some stars are lit.
#include "app/feature.h"
#include "net/messages/endless.h"
#include "ui/star_map/endless_skill_pop_ui.h"
#include "ui/star_map/star_map_ui.h"

namespace game {

namespace {

S2C_UserKnowledgeInfo SomePages() {
    S2C_EndlessEsotericaInfo page{.name = "深渊速攻", .talent_skill_point = 14};
    for (const int32_t lit : {501, 502, 503, 504, 505, 506, 507, 508, 509, 510, 101, 102, 103, 105,
                              201, 202, 203, 204, 301, 302, 303, 401, 402, 403, 601, 604, 605, 606})
        page.talent_info_map[lit] = 1;
    for (const int32_t open : {511, 514, 515, 104, 106, 107, 109, 111, 113, 115, 205, 206,
                               304, 305, 306, 404, 405, 406, 407, 602, 607, 608, 610, 611})
        page.talent_info_map[open] = 0;
    return {.knowledge_info_array = {page, {.name = "empty"}, {.name = "empty"}},
            .talent_task_list = {{.id = 1, .num = 7, .state = 1},
                                 {.id = 2, .num = 8},
                                 {.id = 6, .num = 3, .state = 1},
                                 {.id = 7, .num = 4},
                                 {.id = 11, .num = 9},
                                 {.id = 14, .num = 6}}};
}
void ShowSky(StarMapUI& screen) {
    StarPages::Take(SomePages());
    screen.Close();
    screen.Open(-1);
}
void ShowPart(StarMapUI& screen) {
    ShowSky(screen);
    screen.ChangePage(StarMapType::HeroBattle);
}
void ShowStar(StarMapUI& screen) {
    constexpr int32_t meteor = 511;
    ShowPart(screen);
    screen.heroBattleUI->StarOf(meteor)->ClickInfo();
}
void ShowPages(StarMapUI& screen) {
    ShowSky(screen);
    screen.ChangePage(StarMapType::EndlessBook);
    screen.tabs->btn_tag->clicked.Raise();
}
void ShowArm(StarMapUI& screen) {
    constexpr int32_t early = 106;
    ShowSky(screen);
    screen.ChangePage(StarMapType::EndlessBook);
    screen.endlessBookUI->StarOf(early)->ClickInfo();
}
void ShowTasks(StarMapUI& screen) {
    ShowPart(screen);
    screen.ShowTaskUI();
}
void ShowLevels(EndlessSkillPopUI& screen) {
    StarPages::Take(SomePages());
    screen.Open(511, true);
}

constexpr TrialRow trials[] = {
    Trial<StarMapUI, ShowPages>("test/star_pages"),
    Trial<EndlessSkillPopUI, ShowLevels>("test/star_level"),
    Trial<StarMapUI, ShowSky>("test/star_map"),
    Trial<StarMapUI, ShowPart>("test/star_part"),
    Trial<StarMapUI, ShowStar>("test/star"),
    Trial<StarMapUI, ShowArm>("test/star_book"),
    Trial<StarMapUI, ShowTasks>("test/star_map_tasks"),
};

}  // namespace

namespace features {
extern const Feature star_map_trials{.trials = trials};
}

}  // namespace game
