#include "ui/battle/training/train_ui.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/battles/battle_spawn_files.h"
#include "app/scenes/sub_scenes.h"
#include "app/text/text_of.h"
#include "battle/commands/training_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/train_waves.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_game_utils.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/field_colors.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/training/battle_speed.h"
#include "ui/battle/training/train_line_ups_ui.h"
#include "ui/battle/training/train_pickers.h"
#include "ui/battle/training/train_waves_ui.h"
#include "ui/settlement/settlement_hero_ui.h"

namespace game {

FIELDS(TrainUI,
       In(train_ui, quit_button, battle_level_drop_down, map_skin_drop_down, speed_button, btn_player,
          In(pickers, hero_button, equip_button, fetter_button, hykes_button, alchemy_equip_button,
             hero_list_gob, equip_list_gob, fetter_list_gob, hykes_list_gob, alchemy_equip_list_gob),
          make_enemy_button, make_all_enemy_button, clear_enemy_button, clear_all_record_button,
          add_gold_button, add_soul_button, btn_sell_all_hero, btn_open_settlement, btn_open_line_ups,
          hide_ui_button, delay_hide_button, waves),
       Hidden(show_ui_button), settlementHeroUI, line_ups, quit_gob);
FIELDS(TrainBattleSceneCanvasUI, trainUI, hud);

namespace {

constexpr std::string_view seasons[] = {"meadow", "snow", "autumn", "ember", "abyss"};

GameMode Mode() {
    return BattleUserDBManager::Instance().userDB.current_game_mode;
}

// Only these two modes put something before or behind the name of a level.
std::string LevelNameOf(const BattleConfigVO& level, int place) {
    const std::string name = TextOf(level.name);
    if (Mode() == GameMode::train) return engine::Concat(TextOf(level.chapters_name), "-", name);
    return Mode() == GameMode::endless_train ? engine::Concat(name, "_", place) : name;
}

}  // namespace

void TrainUI::OnShow() {
    constexpr int32_t much = 10'000;
    BasicUIScreen::OnShow();
    for (size_t i = 0; i < speed_button.size(); ++i) {
        Listen(speed_button[i], [this, i] { SetTrainSpeed(battle_speeds[i]); });
        Listen(btn_player[i], [this, i] { ChangeMakeEnemyCount(static_cast<int>(i) + 1); });
    }
    Listen(make_enemy_button, Bind<&TrainUI::TrainMakeEnemy>(this));
    Listen(make_all_enemy_button, Bind<&TrainUI::TrainMakeAllEnemy>(this));
    Listen(clear_enemy_button, [] { SendCommand(command::train_kill_all_enemy); });
    Listen(clear_all_record_button, [] { SendCommand(command::train_clear_damage_record); });
    Listen(add_gold_button, [] { SendCommand(command::train_add_gold, much); });
    Listen(add_soul_button, [] { SendCommand(command::train_add_soul, much); });
    Listen(btn_sell_all_hero, [] { SendCommand(command::train_sell_all_hero); });
    Listen(btn_open_settlement, Bind<&TrainUI::OpenSettlement>(this));
    Listen(btn_open_line_ups, [this] {
        PutBeside(*line_ups);
        line_ups->Open();
    });
    Listen(hide_ui_button, Bind<&TrainUI::HideAllUI>(this));
    Listen(delay_hide_button, Bind<&TrainUI::DelayHideAllUI>(this));
    Listen(show_ui_button, Bind<&TrainUI::ShowAllUI>(this));
    Listen(quit_button, Bind<&TrainUI::OpenQuitGob>(this));
    Listen(EVENT_DEFINE::CAMERA_INIT_FINISH, Bind<&TrainUI::ShowField>());
    ShowTabs();
    ShowLevels();
    ShowSeasons();
    SetTrainSpeed(1);
    MarkButton(btn_player, 0);
    // In duels waves belong to one side, so they aren't made all at once.
    make_all_enemy_button.SetActive(!BattleUserDBManager::Instance().userDB.is_pvp());
}

void TrainUI::ShowTabs() {
    const bool has_alchemy = Mode() == GameMode::endless_train;
    alchemy_equip_button.SetActive(has_alchemy);
    const Widget<TabPages> tabs = TabPages::On(this);
    tabs->SetTabs({{.button = hero_button, .page = hero_list_gob->Object()},
                   {.button = equip_button, .page = equip_list_gob->Object()},
                   {.button = fetter_button, .page = fetter_list_gob->Object()},
                   {.button = hykes_button, .page = hykes_list_gob->Object()},
                   {.button = alchemy_equip_button, .page = alchemy_equip_list_gob->Object()}});
    tabs->Select(0);
}

// ---- the level

void TrainUI::ShowLevels() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const BattleGameUtils::LevelGroups& groups = Mode() == GameMode::train
                                                     ? BattleGameUtils::gve_train_battle_level()
                                                     : BattleGameUtils::endless_train_battle_level();
    const auto group = std::ranges::find_if(groups, [&](const std::vector<int32_t>& levels) {
        return std::ranges::find(levels, battle.battle_level) != levels.end();
    });
    const ModeRow* mode = FindModeRow(Mode());
    const std::vector<int32_t> known = mode ? mode->tables().Levels() : std::vector<int32_t>();
    battle_levels_.clear();
    std::vector<std::string> names;
    const BattleConfigVO* played = config.GetBattleConfigVO();
    if (played && !battle.is_pvp() && group != groups.end()) {
        for (size_t place = 0; place < group->size(); ++place) {
            const int32_t id = (*group)[place];
            if (std::ranges::find(known, id) == known.end()) continue;
            const BattleConfigVO* level = config.GetBattleConfigVO(id);
            // Enemies made for another map would find no way on this one.
            if (level->map_key != played->map_key) continue;
            battle_levels_.push_back(id);
            names.push_back(LevelNameOf(*level, static_cast<int>(place)));
        }
    }
    battle_level_drop_down.SetActive(!names.empty());
    battle_level_drop_down->SetOptions(std::move(names));
    ShowLevel();
    Listen(battle_level_drop_down, Bind<&TrainUI::LevelDropDownChanged>(this));
}

void TrainUI::ShowLevel() {
    const auto current =
        std::ranges::find(battle_levels_, BattleUserDBManager::Instance().userDB.battle_level);
    battle_level_drop_down->SetValueSilently(static_cast<int>(current - battle_levels_.begin()));
}

void TrainUI::LevelDropDownChanged(int value) {
    const int32_t level = ItemAt(battle_levels_, value);
    const BattleConfigVO* config = BattleConfigManager::Instance().GetBattleConfigVO(level);
    if (!config) return;
    BattleSpawnFiles::Instance().Load(
        config->spawns_path, [self = engine::Ref(this), level](const BattleSpawnFiles::Waves& loaded) {
            if (!self) return;
            const auto change = [&] { TrainMakeEnemyManager::Instance().ChangeLevel(level, *loaded); };
            if (!loaded || !RunInPause(change)) {
                UIUtils::ShowTip("TRAINING_NO_LEVEL");
                return self->ShowLevel();
            }
            self->waves->SetWaves(BattleSpawns(*loaded));
            MarkButton(self->btn_player, 0);
        });
}

void TrainUI::ShowSeasons() {
    std::vector<std::string> names;
    for (const std::string_view season : seasons)
        names.push_back(TextOf(engine::Concat("TRAINING_FIELD_", season)));
    map_skin_drop_down->SetOptions(std::move(names));
    Listen(map_skin_drop_down, engine::Callback<void(int)>([](int value) {
               SubScenes::Instance().Unload();
               SubScenes::Instance().Load(engine::Concat("field/", seasons[value]));
           }));
}

// Follows the season of the level's map, which is loaded a little later than the battle.
void TrainUI::OnStep() {
    BasicUIScreen::OnStep();
    const auto current = std::ranges::find(seasons, FieldColors::Current().name);
    map_skin_drop_down->SetValueSilently(static_cast<int>(current - std::begin(seasons)));
    ShowPickers();
}

// ---- its enemies

void TrainUI::TrainMakeEnemy() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const int32_t wave = waves->ChooseWaveIndex();
    if (battle.is_pvp()) {
        SendCommand(command::pvp_train_make_enemy, wave + 1);
    } else {
        SendCommand(command::train_make_enemy, wave, battle.battle_level);
    }
}

void TrainUI::TrainMakeAllEnemy() {
    constexpr int32_t all = -1;
    SendCommand(command::train_make_enemy, all, BattleUserDBManager::Instance().userDB.battle_level);
}

void TrainUI::ChangeMakeEnemyCount(int count) {
    MarkButton(btn_player, static_cast<size_t>(count) - 1);
    RunInBattle([count] {
        TrainMakeEnemyManager::Instance().ChangeMakeEnemyCount(count);
        PvpTrainMakeEnemyManager::Instance().ChangeMakeEnemyCount(count);
    });
}

void TrainUI::SetTrainSpeed(int speed) {
    SetBattleSpeed(speed, speed_button);
}

// ---- what is seen

// Moves the field so that all of it lies between the panels.
void TrainUI::ShowField() {
    // Metres. In duels the own side is the lower half, and mustn't lie behind the buttons.
    const engine::Vec3 beside = {8.5f, 0, BattleUserDBManager::Instance().userDB.is_pvp() ? -6.0f : -3.0f};
    constexpr float from_afar = 9;  // more than players can choose
    const BattleField& field = BattleField::Instance();
    std::vector<engine::Vec3> places;
    for (const BattleField::Pad& pad : field.Pads()) places.push_back(pad.place);
    for (const BattleField::Gate& gate : field.Gates()) places.push_back(gate.place);
    for (const BattleField::Gate& castle : field.Castles()) places.push_back(castle.place);
    if (places.empty()) return;
    const auto [west, east] = std::ranges::minmax(places, {}, &engine::Vec3::x);
    const auto [south, north] = std::ranges::minmax(places, {}, &engine::Vec3::z);
    const engine::Vec3 middle = {(west.x + east.x) / 2, 0, (south.z + north.z) / 2};
    EVENT_DEFINE::CAMER_SCALE.Raise(from_afar);
    EVENT_DEFINE::CLICK_HERO_MOVE_CAMERA.Raise(middle + beside);
}

// The hud's panels open in front of the pickers, and are smaller: these leave the screen meanwhile. If they
// were hidden, their lists would begin anew.
void TrainUI::ShowPickers() {
    const BattleHud* hud = BattleHud::Current();
    const bool are_away = hud && hud->HasSidePanel();
    if (std::exchange(are_pickers_away_, are_away) == are_away) return;
    engine::Area& area = *engine::Area::Of(*pickers);
    const float width = area.Size().x + 16;
    area.SetPosition(area.Position() + engine::Vec2{are_away ? width : -width, 0});
}

// A window comes to the front with all that holds it: below this screen, it would leave this one in front of
// the hud's panels.
void TrainUI::PutBeside(const BasicUIScreen& window) {
    window.Object().SetParent(Object().Parent());
}

void TrainUI::SetAllSeen(bool is_seen) {
    train_ui.SetActive(is_seen);
    if (BattleHud* hud = BattleHud::Current()) hud->Object().SetActive(is_seen);
}

void TrainUI::SetHideButtonsSeen(bool are_seen) {
    hide_ui_button.SetActive(are_seen);
    delay_hide_button.SetActive(are_seen);
}

void TrainUI::HideAllUI() {
    SetAllSeen(false);
    show_ui_button.SetActive(true);
}

void TrainUI::DelayHideAllUI() {
    constexpr float seconds = 3;
    SetHideButtonsSeen(false);
    CallLater(seconds, Bind<&TrainUI::HideAllUI>(this));
}

void TrainUI::ShowAllUI() {
    show_ui_button.SetActive(false);
    SetHideButtonsSeen(true);
    SetAllSeen(true);
}

// Only the battle's thread may add the statistics up.
void TrainUI::OpenSettlement() {
    constexpr float seconds = 1;
    constexpr bool goes_on = true;
    RunInBattle([] { StatisticsManager::Instance().SetDataWhenBattleResult(goes_on); });
    CallLater(seconds, engine::Callback<void()>([this] {
                  PutBeside(*settlementHeroUI);
                  settlementHeroUI->Open(BattleUserDBManager::Instance().current_session_id);
              }));
}

void TrainUI::OpenQuitGob() {
    const engine::Callback<void()> quit([] {
        const GameMode mode = Mode();
        BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(mode);
        if (battle && mode == GameMode::bsyz_train) return battle->ForceGameOver();
        RunInBattle([mode] {
            if (BaseGameDataInBattleManager* running = BaseGameDataInBattleManager::Of(mode))
                running->QuitGame();
        });
    });
    PutBeside(*quit_gob);
    quit_gob->ShowConfirm(TextOf("QUIT_TRAINING_QUESTION"), quit, TextOf("QUIT_BATTLE"));
}

}  // namespace game
