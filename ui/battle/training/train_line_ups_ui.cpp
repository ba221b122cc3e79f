#include "ui/battle/training/train_line_ups_ui.h"

#include <algorithm>
#include <optional>

#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/text_of.h"
#include "base/storage/file_system.h"
#include "base/storage/json_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/training_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/io/files.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/own_player.h"

namespace game {

using tolvi::FileSystem;
using tolvi::JsonManager;

FIELDS(TrainBattleHeroItem, trainUI, btn_choose);
FIELDS(TrainLineUpsUI,
       In(window_gob, close_button, trainBattleHeroListAdapter, btn_save_battle_heros,
          btn_put_save_battle_heros_to_battle),
       name_dialog);

namespace {

using Names = std::vector<std::string>;
using Heroes = std::vector<TrainHeroBattleVO>;

std::string ListKey() {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    return std::string(IsMode(mode, ModeFamily::endless | ModeFamily::bsyz)
                           ? TrainLineUpsUI::HERO_ENDLESS_TRAIN_LABEL_LIST_KEY
                           : TrainLineUpsUI::HERO_TRAIN_LABEL_LIST_KEY);
}

// An empty record when there is no file yet. Nothing when the file can't be read: then it must not be
// replaced.
template <class T>
std::optional<T> Read(const std::string& key) {
    const std::optional<std::string> text = FileSystem::ReadEncryptionDB(key);
    return text ? JsonManager::ReadVO<T>("the line-ups of training", *text) : T();
}

bool MayBeNamed(const std::string& name, const Names& names) {
    const bool is_list = name == TrainLineUpsUI::HERO_TRAIN_LABEL_LIST_KEY ||
                         name == TrainLineUpsUI::HERO_ENDLESS_TRAIN_LABEL_LIST_KEY;
    if (name.empty() || is_list || !engine::IsPlainFileName(name)) return false;
    return std::ranges::find(names, name) != names.end() || !FileSystem::ReadEncryptionDB(name);
}

Heroes HeroesOnField() {
    Heroes heroes;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return heroes;
    for (const int32_t smid : me->heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        TrainHeroBattleVO& kept = heroes.emplace_back(TrainHeroBattleVO{
            .hero_config_id = hero->skin_id, .hero_star = hero->star, .ditai_index = hero->ditai_index});
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray())
            kept.equips.push_back(item->equipment_config_id);
    }
    return heroes;
}

}  // namespace

void TrainBattleHeroItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&TrainBattleHeroItem::Choose>(this));
}

void TrainBattleHeroItem::SetData(const std::string& name) {
    battle_name_ = name;
    btn_choose->SetLabel(name);
    btn_choose->SetStyle(name == trainUI->Chosen() ? Button::Style::Chosen : Button::Style::Row);
}

void TrainBattleHeroItem::Choose() {
    trainUI->Choose(battle_name_);
}

void TrainLineUpsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&TrainLineUpsUI::Close>(this));
    Listen(btn_save_battle_heros, Bind<&TrainLineUpsUI::OpenSaveBattleArray>(this));
    Listen(btn_put_save_battle_heros_to_battle, Bind<&TrainLineUpsUI::PutSaveHerosToBattle>(this));
}

void TrainLineUpsUI::Open() {
    Object().SetActive(true);
    ShowNames();
}

void TrainLineUpsUI::ShowNames() {
    const Names names = Read<Names>(ListKey()).value_or(Names());
    btn_put_save_battle_heros_to_battle->SetInteractable(std::ranges::find(names, battle_array_name_) !=
                                                         names.end());
    FillLater(trainBattleHeroListAdapter, [this, names] { trainBattleHeroListAdapter->SetItems(names); });
}

void TrainLineUpsUI::Choose(const std::string& name) {
    battle_array_name_ = name;
    btn_put_save_battle_heros_to_battle->SetInteractable(true);
    trainBattleHeroListAdapter->ListChanged();
    EVENT_DEFINE::CHOSED_BATTLE_HERO.Raise();
}

void TrainLineUpsUI::OpenSaveBattleArray() {
    name_dialog->OpenToAsk({.title = TextOf("TRAINING_LINE_UP_NAME"),
                            .text = battle_array_name_ == "empty" ? "" : battle_array_name_,
                            .empty_tip = "TRAINING_LINE_UP_REFUSED"},
                           [this](TextDialog& dialog, const std::string& name) {
                               if (!SaveBattleHeros(name))
                                   return UIUtils::ShowTip("TRAINING_LINE_UP_REFUSED");
                               dialog.Close();
                           });
}

// Saves the heroes before the list of names, so that no name stands there without heroes.
bool TrainLineUpsUI::SaveBattleHeros(const std::string& name) {
    const std::string key = ListKey();
    std::optional<Names> names = Read<Names>(key);
    if (!names || !MayBeNamed(name, *names)) return false;
    if (!FileSystem::SaveEncryptionDB(name, JsonManager::JsonVoToString(HeroesOnField()))) return false;
    if (std::ranges::find(*names, name) == names->end()) {
        names->push_back(name);
        if (!FileSystem::SaveEncryptionDB(key, JsonManager::JsonVoToString(*names))) return false;
    }
    ShowNames();
    return true;
}

void TrainLineUpsUI::PutSaveHerosToBattle() {
    constexpr size_t most_equips = 6;
    const std::optional<Heroes> heroes = Read<Heroes>(battle_array_name_);
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!heroes || !players) return;
    if (!std::ranges::all_of(*heroes, [&](const TrainHeroBattleVO& hero) {
            return players->ThisDitaiCanPut(hero.ditai_index);
        }))
        UIUtils::ShowTip("TRAINING_PLACES_TAKEN");
    for (const TrainHeroBattleVO& hero : *heroes) {
        if (hero.equips.size() > most_equips) continue;
        SendCommand(command::train_put_save_hero_to_battle, hero.hero_config_id, hero.hero_star,
                    hero.ditai_index, hero.equips);
    }
    Close();
}

}  // namespace game
