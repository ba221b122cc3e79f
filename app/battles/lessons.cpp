#include "app/battles/lessons.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

#include "app/services/sound_manager.h"
#include "app/stores/belongings/own_emojis.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "app/tutorials/tutorial_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/chatter.h"
#include "battle/commands/sharing.h"
#include "battle/commands/tutorial.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_waves.h"
#include "config/constants/battle_notice.h"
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

bool IsPrologue() {
    return BattleUserDBManager::Instance().userDB.is_single_prologue();
}
// Calls use(tables) with those of the tutorial that this battle has.
template <class Use>
auto InTables(const Use& use) {
    return IsPrologue() ? use(TutorialBattleConfigManager::Instance())
                        : use(TutorialBaseConfigManager::Instance());
}
int32_t Learner() {
    return BattleUserDBManager::Instance().current_session_id;
}

// The player himself is 0, his companions follow in the order of their seats.
int32_t PlayerAt(int32_t index) {
    std::vector<int32_t> players = BattleUserDBManager::Instance().userDB.sites;
    std::stable_partition(players.begin(), players.end(), [](int32_t player) { return player == Learner(); });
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

void TutorialMakeEnemy(const MakeEnemyVO& row) {
    const int32_t player = PlayerAt(row.is_player);
    if (row.is_chanllenge == -1) {
        const TutorialWaveSVO* enemy =
            InTables([&](const auto& tables) { return tables.GetTutorialWaveSVO(row.enemy_id); });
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
    if (row.is_tips != -1) EVENT_DEFINE::COMMON_ANI_TIPS(Learner()).Queue(BattleNotice::first_enemies);
    if (row.is_addmp >= 1) RunInBattle([player, times = row.is_addmp] { AddEnergy(player, times); });
}

void TutorialMakeHero(const MakeHeroVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutotialGoToBattle(player, row.hero_id, row.level, row.quality_level,
                                              row.ditai_index);
    });
}

// A row that draws leaves that to the player. In the prologue his cards cost what they always do
// (ui/battle/lessons).
void FillShop(const MakeShopVO& row) {
    if (row.is_refresh != 0 || IsPrologue()) return;
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutorialGVELoadBuyHeroCard(player, row.hero_id);
    });
}

void KillAll(const std::string&) {
    RunInBattle([] { InGameShopManager::TutorialKillAllEnemy(Learner()); });
}

void LoadItem(const LoadEquipment& row) {
    RunInBattle([&row] {
        InGameShopManager::TutorialLoadEquipment(Learner(), row.hero_config_id, row.equip_config_id);
    });
}

void TakeHeroAway(const DeleteHeroFromBattle& row) {
    RunInBattle([&row] { InGameShopManager::TutorialSellHeroFromBattle(Learner(), row.hero_config_id); });
}

void TutorialMakeShareHero(const MakeShareHeroVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        if (row.sharetype == "card") {
            InGameShopManager::TutorialShareBackPackHero(player, row.hero_config_id);
        } else {
            InGameShopManager::ShopShareHero(player, row.hero_config_id);
        }
    });
}

void TutorialMakeShareEquip(const MakeShareEquipVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), &row] {
        InGameShopManager::TutorialShareEquip(player, row.equip_config_id);
    });
}

void TutorialMakeNeedHero(const MakeNeedHeroVO& row) {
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
    RunInBattle([heroes] { InGameShopManager::TutorialChangeHero(Learner(), heroes); });
}

// As if the player had won, where he fights alone.
void Skip() {
    RunInBattle([] {
        const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
        BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(mode);
        if (!battle) return;
        if (mode == GameMode::tutorial) {
            battle->QuitGame();
        } else {
            battle->Gameover(true);
        }
    });
}

// What a companion has put up, or a hero of the player's own cards for whoever wants him.
void ReceiveShareCommond(const ReceiveShareVO& row) {
    RunInBattle([receiver = PlayerAt(row.is_player), &row] {
        const PlayerInGameManager* players = PlayerInGameManager::Instance();
        const PlayerInGameVO* me = PlayerInGameManager::GetPlayer(Learner());
        if (!players || !me) return;
        const auto is_meant = [&](int32_t id, int32_t from) {
            return row.target_id == 0 ? from != receiver : id == row.target_id;
        };
        if (row.type == "hero") {
            for (const ShareHeroVO& hero : players->GetShareHeroList(me->is_blue_team)) {
                if (is_meant(hero.share_hero_id, hero.share_player_session_id))
                    return static_cast<void>(
                        InGameShopManager::ReceiveShareHero(receiver, hero.share_herosmid));
            }
        } else if (row.type == "equip") {
            for (const auto& item : players->GetShareEquipemntList(me->is_blue_team)) {
                const Equipment& equipment = item.playerInBattleEquipmentVO;
                if (equipment && is_meant(equipment->equipment_config_id, item.share_player_session_id))
                    return static_cast<void>(
                        InGameShopManager::ReceiveShareEquipment(receiver, equipment->smid));
            }
        } else if (row.type == "shop") {
            const int32_t slot = me->shop_share_index;
            if (slot < 0 || slot >= me->hero_shop.Count()) return;
            InGameShopManager::TutorialBuyShopShareHero(receiver, Learner(), slot,
                                                        me->hero_shop[slot].hero_skin_id);
        }
    });
}

void TutorialPopulationUp(const std::string&) {
    RunInBattle([] { InGameShopManager::TutotialPopulationUp(Learner()); });
}

void OnTutorialEmoji(const EmotionIconVO& row) {
    RunInBattle([player = PlayerAt(row.is_player), emoji = row.emotion_id,
                 item = ItemOfEmoji(row.emotion_id)] { InGameShopManager::PetEmoji(player, emoji, item); });
}

void PlayVoice(const PlaySoundVO& row) {
    SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    SoundManager::Instance().PlaySound(row.sound_index);
}

void SaveFinish(int32_t type) {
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
#define ROW_OF(name) [](const auto& tables, const std::string& id) { return tables.Get##name##DataByID(id); }
template <auto find, auto act>
void Do(const std::string& command) {
    if (const auto* row = InTables([&](const auto& tables) { return find(tables, command); })) act(*row);
}

constexpr struct {
    const tolvi::Event<std::string>& asked;
    void (*act)(const std::string& command);
} requests[] = {
    {EVENT_DEFINE::TUTORIAL_MAKE_ENEMY, Do<ROW_OF(MakeEnemy), TutorialMakeEnemy>},
    {EVENT_DEFINE::TUTORIAL_MAKE_HERO, Do<ROW_OF(MakeHero), TutorialMakeHero>},
    {EVENT_DEFINE::TUTORIAL_MAKE_SHOP, Do<ROW_OF(MakeShop), FillShop>},
    {EVENT_DEFINE::TUTORIAL_KILL_ALL_ENEMY, KillAll},
    {EVENT_DEFINE::TUTORIAL_LOAD_EQUIPMENT, Do<ROW_OF(LoadEquipment), LoadItem>},
    {EVENT_DEFINE::TUTORIAL_DELETE_HERO_FROM_BATTLE, Do<ROW_OF(DeleteHeroFromBattle), TakeHeroAway>},
    {EVENT_DEFINE::TUTORIAL_MAKE_SHARE_HERO, Do<ROW_OF(MakeShareHero), TutorialMakeShareHero>},
    {EVENT_DEFINE::TUTORIAL_MAKE_SHARE_EQUIP, Do<ROW_OF(MakeShareEquip), TutorialMakeShareEquip>},
    {EVENT_DEFINE::TUTORIAL_MAKE_NEED_HERO, Do<ROW_OF(MakeNeedHero), TutorialMakeNeedHero>},
    {EVENT_DEFINE::TUTORIAL_RECEIVE_SHARE, Do<ROW_OF(ReceiveShare), ReceiveShareCommond>},
    {EVENT_DEFINE::TUTORIAL_SET_PLAYER_POS, Do<ROW_OF(SetPlayerPos), ChangeSeat>},
    {EVENT_DEFINE::TUTORIAL_POPULATION_UP, TutorialPopulationUp},
    {EVENT_DEFINE::TUTORIAL_EMOTION_ICON, Do<ROW_OF(EmotionIcon), OnTutorialEmoji>},
    {EVENT_DEFINE::TUTORIAL_PLAYSOUND, Do<ROW_OF(PlaySound), PlayVoice>},
};
#undef ROW_OF

}  // namespace

Lessons::Lessons() {
    for (const auto& request : requests) Listen(request.asked, Callback<void(std::string)>(request.act));
    Listen(EVENT_DEFINE::TUTORIAL_CHANGE_HERO, Bind<&ChangeHeroes>());
    Listen(EVENT_DEFINE::TUTORIAL_SKIP, Bind<&Skip>());
    Listen(EVENT_DEFINE::TUTORIAL_SAVE, Bind<&SaveFinish>());
    Listen(EVENT_DEFINE::TUTORIAL_RECORD, Bind<&Record>());
    Listen(EVENT_DEFINE::TUTORIAL_RESET, Bind<&Reset>());
}

Lessons::~Lessons() {
    if (lesson_) lesson_->Clear();
    Reset();
}

void Lessons::Prepare(const BattleStart& start) {
    if (start.game_mode != GameMode::tutorial) {
        lesson_ = &TutorialBattleManager::Instance();
        TutorialDBManager::Instance().ClearRecordList();
        TutorialBattleManager::Instance().Init(start.battle_level);
        return;
    }
    lesson_ = &TutorialManager::Instance();
    tolvi::Cell<TutorialType>& type = BattleUserDBManager::Instance().curTutorial_type;
    if (type == TutorialType::BASE) return TutorialManager::Instance().BaseInit();
    type = TutorialType::GVE;
    TutorialManager::Instance().GveInit(BattleTutorialManager::Instance().is_special_channel);
}

void Lessons::Begin() {
    EVENT_DEFINE::TUTORIAL_STARTRUN.Raise();
}

void Lessons::Update() {
    if (lesson_) lesson_->FrameUpdate();
}

bool Lessons::FinishLevel(int32_t level) {
    const TutorialBattleConfigManager& config = TutorialBattleConfigManager::Instance();
    const int32_t taught = config.GetOpenBase();  // below 0: without a result
    if (taught == 0 || std::abs(taught) != level) return true;
    EVENT_DEFINE::TUTORIAL_STOP.Queue();
    const int32_t type = FieldOf(config.GetStepsConfigByLevel(level), &TutorialLevelVO::is_save);
    if (type > 0) engine::MainThread::Post([type] { SaveFinish(type); });
    return taught > 0;
}

}  // namespace game
