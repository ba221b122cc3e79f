// For --screen: windows over a profile.
#include <string>
#include <vector>

#include "app/feature.h"
#include "app/trials/hear.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "ui/profile/cutting_image_ui.h"
#include "ui/profile/game_user_record_info_ui.h"
#include "ui/profile/game_user_record_page_ui.h"
#include "ui/profile/photo_user_ui.h"
#include "ui/profile/report_ui.h"
#include "ui/profile/sound_recording_ui.h"

namespace game {

namespace {

constexpr int32_t somebody = 90001;

std::vector<D2D_BattleArrayDetail> Heroes(int32_t first, int32_t strength) {
    std::vector<D2D_BattleArrayDetail> heroes;
    for (int32_t i = 0; i < 7; ++i)
        heroes.push_back({.hero_id = 600100 + (first + i * 7) % 48 * 100,
                          .star = 4 - i / 2,
                          .damage = engine::BigInt(int64_t{1'800'000} * strength * (8 - i)),
                          .kills = 210 - 27 * i,
                          .second_damage = engine::BigInt(int64_t{31'000} * strength * (i + 2)),
                          .control_time = 900 * i,
                          .equips = {{.equip_id = 101, .level = 1}, {.equip_id = 702, .level = 2}}});
    return heroes;
}

void ShowBattles(GameUserRecordPageUI& page) {
    static constexpr struct {
        int32_t type, level, result, wave, seconds;
    } battles[] = {{1, 4, 0, 60, 1260}, {3, 1, 1, 23, 754}, {10, 1, 1, 47, 3723}, {401, 3, 0, 0, 95},
                   {9, 1, 0, 19, 611},  {1, 2, 0, 40, 980}, {19, 1, 0, 25, 702},  {1000, 3, 0, 12, 300}};
    S2C_BattleRecords records{.all_page = 1, .target_session_id = somebody};
    for (const auto& battle : battles) {
        const auto place = static_cast<int32_t>(records.records.size());
        S2C_BattleRecord& record = records.records.emplace_back(
            S2C_BattleRecord{.time = 1'782'900'000'000 - int64_t{place} * 9'300'000,
                             .type = battle.type,
                             .result = battle.result,
                             .wave_index = battle.wave,
                             .use_time = battle.seconds * 1000,
                             .details = Heroes(place, 3),
                             .name = "孤城不夜",
                             .image = {.image_type = 1, .imageurl = "avatar/djinn"},
                             .level = 58,
                             .level_id = battle.level});
        for (const D2D_BattleArrayDetail& hero : record.details)
            record.heros.push_back({.hero_id = hero.hero_id, .star = hero.star});
    }
    page.Object().SetActive(true);
    page.Open(somebody);
    Hear(S2C_MESSAGE_TYPE::BATTLE_RECORDS, records);
}

template <bool is_duel>
void ShowOneBattle(GameUserRecordInfoUI& window) {
    S2C_BattleRecordDetail battle;
    for (const auto& [name, face] :
         {std::pair("孤城不夜", "djinn"), std::pair("小满未满", "deer"), std::pair("一壶浊酒", "barbarian"),
          std::pair("名字很长很长的一位玩家", "fox")}) {
        const auto place = static_cast<int32_t>(battle.battle_record_list.size());
        battle.battle_record_list.push_back(
            {.target_session_id = somebody + place,
             .target_name = name,
             .image = {.image_type = 1, .imageurl = std::string("avatar/") + face},
             .total_gold = 18'420 - 2'100 * place,
             .team_type = is_duel ? 1 + place / 2 : 0,
             .details = Heroes(place * 5, 4 - place),
             .total_soul_num = 64 + place});
    }
    window.OpenUI(somebody, "");
    Hear(S2C_MESSAGE_TYPE::BATTLE_RECORD_DETAIL, battle);
}

template <int count>
void ShowWall(PhotoUserUI& page) {
    S2C_WallImages wall;
    for (int i = 0; i < count; ++i)
        wall.images.push_back({.id = std::to_string(i), .watch_times = 1'204, .like = 27, .liked = i == 0});
    for (S2C_WallImage& image : wall.images) image.state = 1;
    S2C_ImageLikeList likers{.page = 1};
    for (const char* face : {"djinn", "deer", "barbarian", "fox", "fairy", "archer", "dove"})
        likers.list.push_back({.image = {.image_type = 1, .imageurl = std::string("avatar/") + face},
                               .name = "小满未满",
                               .session_id = somebody + static_cast<int32_t>(likers.list.size())});
    page.Object().SetActive(true);
    page.Open(somebody);
    Hear(S2C_MESSAGE_TYPE::IMAGE_WALL, wall);
    if (count > 0) Hear(S2C_MESSAGE_TYPE::IMAGE_LIKE_LIST, likers);
}

void ShowCutter(CuttingImageUI& window) {
    engine::Image picture(1200, 900);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x)
            picture.At(x, y) = {static_cast<uint8_t>(x / 5), static_cast<uint8_t>(y / 4), 120};
    }
    window.Open();
    window.SetPreviewTexutre(picture, 1);
}

void ShowReport(ReportUI& window) {
    window.Open({.session_id = somebody, .name = "孤城不夜"});
}
void ShowRecorder(SoundRecordingUI& window) {
    window.OpenIntroduction(true, {});
}
void ShowSimpleReport(ReportSimpleUI& window) {
    window.Open(somebody, "孤城不夜", "photo", ReportSimpleUI::photo);
}

constexpr TrialRow window_trials[] = {
    Trial<GameUserRecordPageUI, ShowBattles>("test/records"),
    Trial<GameUserRecordInfoUI, ShowOneBattle<false>>("test/record"),
    Trial<GameUserRecordInfoUI, ShowOneBattle<true>>("test/record_duel"),
    Trial<PhotoUserUI, ShowWall<8>>("test/photos"),
    Trial<PhotoUserUI, ShowWall<0>>("test/no_photos"),
    Trial<CuttingImageUI, ShowCutter>("test/cutting_image"),
    Trial<LoadTextrueImage>("test/load_image"),
    Trial<ReportUI, ShowReport>("test/report"),
    Trial<SoundRecordingUI, ShowRecorder>("test/sound_recording"),
    Trial<ReportSimpleUI, ShowSimpleReport>("test/report_simple"),
};

}  // namespace

namespace features {
extern const Feature profile_windows_trials{.trials = window_trials};
}

}  // namespace game
