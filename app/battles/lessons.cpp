#include "app/battles/lessons.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

#include "app/services/sound_manager.h"
#include "app/stores/server.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/sharing.h"
#include "battle/commands/tutorial.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/tutorials/tutorial_waves.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "config/records/enemies.h"
#include "config/records/tutorial.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"

namespace game {

using engine::Bind;
using engine::Callback;

namespace {

const TutorialBaseConfigManager& Config() {
    return TutorialBaseConfigManager::Instance();
}
int32_t Self() {
    return BattleUserDBManager::Instance().current_session_id;
}

// The player himself is 0, his companions follow in the order of their seats.
int32_t PlayerAt(int32_t index) {
    std::vector<int32_t> players = BattleUserDBManager::Instance().userDB.sites;
    std::stable_partition(players.begin(), players.end(), [](int32_t player) { return player == Self(); });
    return index >= 0 && index < static_cast<int32_t>(players.size()) ? players[static_cast<size_t>(index)]
                                                                      : -1;
}

// ---- what steps do. Rows of the tables stay where they are.

void AddEnergy(int32_t player, int32_t times) {
    const PlayerInGameVO* vo = PlayerInGameManager::GetPlayer(player);
    if (!vo) return;
    for (const int32_t smid : vo->heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero) hero->SetCurrentMp(hero->current_mp() + hero->mp_limit() * times);
    }
}

void MakeEnemy(const MakeEnemyVO& row) {
    const int32_t player = PlayerAt(row.is_player);
    if (row.is_chanllenge == -1) {
        const TutorialWaveSVO* enemy = Config().GetTutorialWaveSVO(row.enemy_id);
        if (!enemy) return engine::LogError("a tutorial without its enemies ", row.enemy_id);
        WaveSVO wave;
        wave.enemy_id = enemy->enemy_id;
        wave.wave = enemy->wave;
        wave.count = enemy->count;
        wave.interval = enemy->interval;
        wave.spawn_enemy_time = enemy->spawn_enemy_time;
        wave.door_index = enemy->door_index;
        wave.door_open_time = enemy->door_open_time;
        wave.door_close_time = enemy->door_close_time;
        RunInBattle([player, wave] { InGameShopManager::TutotialMakeEnemy(player, wave); });
    } else {
        RunInBattle([player, type = row.is_chanllenge] {
            InGameShopManager::TutotialChanllengeMakeEnemy(player, type);
        });
    }
    if (row.is_player != 0) return;
    constexpr int32_t they_come = 1;
    if (row.is_tips != -1) EVENT_DEFINE::COMMON_ANI_TIPS(Self()).Queue(they_come);
    if (row.is_addmp >= 1) RunInBattle([player, times = row.is_addmp] { AddEnergy(player, times); });
}

void MakeHero(const MakeHeroVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutotialGoToBattle(player, row.hero_id, row.level, row.quality_level,
                                              row.ditai_index);
    });
}

// A row that draws leaves that to the player.
void FillShop(const MakeShopVO& row) {
    if (row.is_refresh != 0) return;
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutorialGVELoadBuyHeroCard(player, row.hero_id);
    });
}

void KillAll(const std::string&) {
    RunInBattle([] { InGameShopManager::TutorialKillAllEnemy(Self()); });
}

void LoadItem(const LoadEquipment& row) {
    RunInBattle([&row] {
        InGameShopManager::TutorialLoadEquipment(Self(), row.hero_config_id, row.equip_config_id);
    });
}

void TakeHeroAway(const DeleteHeroFromBattle& row) {
    RunInBattle([&row] { InGameShopManager::TutorialSellHeroFromBattle(Self(), row.hero_config_id); });
}

void ShareHero(const MakeShareHeroVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        if (row.sharetype == "card") {
            InGameShopManager::TutorialShareBackPackHero(player, row.hero_config_id);
        } else {
            InGameShopManager::ShopShareHero(player, row.hero_config_id);
        }
    });
}

void ShareItem(const MakeShareEquipVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutorialShareEquip(player, row.equip_config_id);
    });
}

void WishHero(const MakeNeedHeroVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutorialNeedHero(player, row.hero_config_id);
    });
}

void ChangeSeat(const SetPlayerPosVO& row) {
    const std::vector<int32_t>& players = BattleUserDBManager::Instance().userDB.sites;
    if (row.playerindex < 0 || row.playerindex >= static_cast<int32_t>(players.size()))
        return engine::LogError("battle player num error");
    RunInBattle([player = players[static_cast<size_t>(row.playerindex)], pos = row.pos] {
        TutorialMakeEnemyManager::Instance().GVETutotialSetPlayerPos(player, pos);
    });
}

void ChangeHeroes(const std::vector<std::string>& ids) {
    std::vector<int32_t> heroes;
    for (const std::string& id : ids) {
        int32_t hero = 0;
        if (engine::ParseNumber(id, hero)) heroes.push_back(hero);
    }
    RunInBattle([heroes] { InGameShopManager::TutorialChangeHero(Self(), heroes); });
}

// As if the player had won, where he fights alone.
void Skip() {
    RunInBattle([] {
        const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
        BattleData* battle = BattleData::Of(mode);
        if (!battle) return;
        if (mode == GameMode::tutorial) {
            battle->QuitGame();
        } else {
            battle->Gameover(true);
        }
    });
}

void PlayVoice(const std::string& command) {
    const PlaySoundVO* sound = TutorialBattleConfigManager::Instance().GetPlaySoundDataByID(command);
    if (!sound) return;
    SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    SoundManager::Instance().PlaySound(sound->sound_index);
}

void Save(int32_t type) {
    TutorialDBManager& tutorials = TutorialDBManager::Instance();
    tutorials.SetTutorialFinishValue(static_cast<TutorialType>(type), 0);
    tutorials.SendUpdateTutorial();
}

void Record(const std::vector<C2S_TutorialStep>& steps, bool sends) {
    TutorialDBManager& tutorials = TutorialDBManager::Instance();
    for (const C2S_TutorialStep& step : steps)
        tutorials.AddRecordStep(static_cast<TutorialType>(step.type), step.step, step.is_skip);
    if (sends) tutorials.SendRecordStep();
}

void Reset() {
    TutorialGates::Instance().Reset();
}

// A command finds its row by its id. Unknown ones do nothing.
template <auto find, auto act>
void Do(const std::string& command) {
    if (const auto* row = (Config().*find)(command)) act(*row);
}

using Tables = TutorialBaseConfigManager;
constexpr struct {
    const tolvi::Event<std::string>& asked;
    void (*act)(const std::string& command);
} requests[] = {
    {EVENT_DEFINE::TUTORIAL_MAKE_ENEMY, Do<&Tables::GetMakeEnemyDataByID, MakeEnemy>},
    {EVENT_DEFINE::TUTORIAL_MAKE_HERO, Do<&Tables::GetMakeHeroDataByID, MakeHero>},
    {EVENT_DEFINE::TUTORIAL_MAKE_SHOP, Do<&Tables::GetMakeShopDataByID, FillShop>},
    {EVENT_DEFINE::TUTORIAL_KILL_ALL_ENEMY, KillAll},
    {EVENT_DEFINE::TUTORIAL_LOAD_EQUIPMENT, Do<&Tables::GetLoadEquipmentDataByID, LoadItem>},
    {EVENT_DEFINE::TUTORIAL_DELETE_HERO_FROM_BATTLE,
     Do<&Tables::GetDeleteHeroFromBattleDataByID, TakeHeroAway>},
    {EVENT_DEFINE::TUTORIAL_MAKE_SHARE_HERO, Do<&Tables::GetMakeShareHeroDataByID, ShareHero>},
    {EVENT_DEFINE::TUTORIAL_MAKE_SHARE_EQUIP, Do<&Tables::GetMakeShareEquipDataByID, ShareItem>},
    {EVENT_DEFINE::TUTORIAL_MAKE_NEED_HERO, Do<&Tables::GetMakeNeedHeroDataByID, WishHero>},
    {EVENT_DEFINE::TUTORIAL_SET_PLAYER_POS, Do<&Tables::GetSetPlayerPosDataByID, ChangeSeat>},
    {EVENT_DEFINE::TUTORIAL_PLAYSOUND, PlayVoice},
};

}  // namespace

Lessons::Lessons() {
    for (const auto& request : requests) Listen(request.asked, Callback<void(std::string)>(request.act));
    Listen(EVENT_DEFINE::TUTORIAL_CHANGE_HERO, Bind<&ChangeHeroes>());
    Listen(EVENT_DEFINE::TUTORIAL_SKIP, Bind<&Skip>());
    Listen(EVENT_DEFINE::TUTORIAL_SAVE, Bind<&Save>());
    Listen(EVENT_DEFINE::TUTORIAL_RECORD, Bind<&Record>());
    Listen(EVENT_DEFINE::TUTORIAL_RESET, Bind<&Reset>());
}

Lessons::~Lessons() {
    Reset();
}

bool Lessons::FinishLevel(int32_t level) {
    const TutorialBattleConfigManager& config = TutorialBattleConfigManager::Instance();
    const int32_t taught = config.GetOpenBase();  // below 0: without a result
    if (taught == 0 || std::abs(taught) != level) return true;
    EVENT_DEFINE::TUTORIAL_STOP.Queue();
    const int32_t type = FieldOf(config.GetStepsConfigByLevel(level), &TutorialLevelVO::is_save);
    if (type > 0) engine::MainThread::Post([type] { Save(type); });
    return taught > 0;
}

}  // namespace game
