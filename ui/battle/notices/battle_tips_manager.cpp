#include "ui/battle/notices/battle_tips_manager.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/sharing_events.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

using engine::BigInt;
using engine::Concat;
using engine::Fixed;
using engine::FixedVec3;

namespace {

enum TextType : int32_t { Listed, OnScreen };

// ---- names; empty when there is no such thing

std::string HeroName(int32_t skin, std::string_view before = "", std::string_view after = "") {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    if (!look || !hero) return "";
    return QualityColors::GetColorStr(QualityColors::GetHeroColor(hero->colour),
                                      Concat(before, TextOf(look->name), after));
}
std::string PlainEquipment(int32_t id) {
    const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
    return item ? TextOf(item->name) : "";
}
std::string EquipmentName(int32_t id) {
    const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
    return item ? QualityColors::GetColorStr(QualityColors::GetEquipmentColorByLevel(item->lv),
                                             TextOf(item->name))
                : "";
}
std::string AlchemyEquipment(int32_t id) {
    const AlchemyEquipConfigVo* item = EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfo(id);
    return item ? QualityColors::GetColorStr(QualityColors::GetEquipmentColorByLevel(item->quality),
                                             TextOf(item->name))
                : "";
}
const PlayerInGameVO* PlayerOf(int32_t session_id) {
    return PlayerInGameManager::GetPlayer(session_id);
}
// Removes marks of colours that a player has written into his name.
std::string PlayerName(std::string_view name) {
    return QualityColors::ClearColor(name);
}

// ---- where they go

void DispatchBattleTip(std::string text, bool is_blue, int32_t type) {
    const bool is_old = BattleTipsManager::Instance().AreNewsOld();
    EVENT_DEFINE::BATTLE_TIPS.Queue({std::move(text), is_blue, is_old ? Listed : type});
}
// Says nothing when one of the words is missing, such as the name of an unknown item.
void DispatchBattleTip(std::string_view key, const std::vector<std::string>& words, bool is_blue,
                       int32_t type) {
    for (const std::string& word : words) {
        if (word.empty()) return;
    }
    DispatchBattleTip(TextOf(key, words), is_blue, type);
}
// In a bubble, which also lists it.
void Say(int32_t session_id, const std::string& text) {
    constexpr int32_t no_emoji = -1;
    if (BattleTipsManager::Instance().AreNewsOld()) {
        EVENT_DEFINE::QUICK_MESSAGE_TO_CHAT.Queue(text, session_id, true, no_emoji);
    } else {
        EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT.Queue(text, session_id);
    }
}
void Say(int32_t session_id, std::string_view key, const std::string& what) {
    if (what.empty() || !PlayerOf(session_id)) return;
    Say(session_id, TextOf(key, {what}));
}

// ---- money

void GetMoney(std::string_view, bool is_blue, int32_t gold, int32_t soul, int32_t source) {
    enum Source : int32_t { Payment, GoldTower };
    if (source == GoldTower && gold > 0)
        DispatchBattleTip("JINBITA_TIPS", {std::to_string(gold)}, is_blue, OnScreen);
    if (source != Payment) return;
    if (gold > 0) DispatchBattleTip("PAY_MONEY", {std::to_string(gold)}, is_blue, OnScreen);
    if (soul > 0) DispatchBattleTip("PAY_SOUL", {std::to_string(soul)}, is_blue, OnScreen);
}
void GoldOfPerk(int32_t session_id, int32_t gold) {
    const PlayerInGameVO* player = PlayerOf(session_id);
    if (!player || session_id != BattleUserDBManager::Instance().current_session_id) return;
    DispatchBattleTip("HYKES_GOLD", {std::to_string(gold)}, player->is_blue_team, OnScreen);
}
void GoldOfBoss(int32_t place, std::string_view name, std::string_view key, const BigInt& damage,
                Fixed amount, bool is_blue) {
    static constexpr std::string_view colors[] = {"25D200", "39BCFF", "E57BFF", "FFA200"};
    DispatchBattleTip(
        key,
        {QualityColors::GetColorStr(colors[static_cast<size_t>(place) % std::size(colors)], PlayerName(name)),
         GameUtils::GetSimpleValue(damage), std::to_string(amount.ToInt())},
        is_blue, OnScreen);
}
void ResourceTip(Fixed amount, FixedVec3 place) {
    EVENT_DEFINE::RESOURCE_TIPS.Queue(
        {.num = amount.ToInt(), .position = BattleField::Instance().ToWorld(place)});
}

// ---- equipment

void SpecialEquipment(int32_t session_id, int32_t skin, int32_t equipment, int32_t source) {
    const PlayerInGameVO* player = PlayerOf(session_id);
    if (!player || source < 0 || source > 1) return;
    const std::string hero = source == 0 ? HeroName(skin, "[", "]") : HeroName(skin);
    DispatchBattleTip("SUPER_EQUI", {PlayerName(player->name), hero, PlainEquipment(equipment)},
                      player->is_blue_team, OnScreen);
}
void SpecialEquipmentSaid(std::string_view, int32_t equipment, int32_t session_id) {
    if (const std::string name = EquipmentName(equipment); !name.empty())
        Say(session_id, TextOf("QUICK_10", {name}));
}
void TellOfBoss(std::string_view player, const std::string& coloured, int32_t hero, const std::string& plain,
                std::string_view key_with_hero, bool is_blue) {
    constexpr int32_t nobody = -1;
    DispatchBattleTip("EQI2_CHALLENGE", {PlayerName(player), coloured}, is_blue, OnScreen);
    if (hero != nobody)
        DispatchBattleTip(key_with_hero, {PlayerName(player), HeroName(hero, "[", "]"), plain}, is_blue,
                          Listed);
}
void EquipmentOfBoss(int32_t equipment, std::string_view player, bool is_blue) {
    const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByID(equipment);
    if (item)
        TellOfBoss(player, EquipmentName(equipment), item->hero_config_id, TextOf(item->name), "SUPER_EQUI",
                   is_blue);
}
void AlchemyOfBoss(int32_t equipment, std::string_view player, bool is_blue) {
    const AlchemyEquipConfigVo* item =
        EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfo(equipment);
    if (item)
        TellOfBoss(player, AlchemyEquipment(equipment), item->hero_config_id, TextOf(item->name),
                   "SUPER_EQUI_4", is_blue);
}
void ShareEquipment(std::string_view, int32_t session_id, int32_t equipment) {
    Say(session_id, "QUICK_03", EquipmentName(equipment));
}
void ShareAlchemy(std::string_view, int32_t session_id, int32_t equipment) {
    Say(session_id, "QUICK_03", AlchemyEquipment(equipment));
}
void ReceiveEquipment(std::string_view, int32_t session_id, int32_t equipment) {
    Say(session_id, "QUICK_04", EquipmentName(equipment));
}
void ReceiveAlchemy(std::string_view, int32_t session_id, int32_t equipment) {
    Say(session_id, "QUICK_04", AlchemyEquipment(equipment));
}
void NeedEquipment(int32_t session_id, int32_t equipment) {
    Say(session_id, "QUICK_05", EquipmentName(equipment));
}

// ---- heroes

void OfferHero(std::string_view, int32_t skin, bool, int32_t session_id) {
    Say(session_id, "QUICK_06", HeroName(skin));
}
void BuyOfferedHero(std::string_view buyer, std::string_view seller, int32_t skin, bool is_blue) {
    DispatchBattleTip("BUY_HERO", {PlayerName(buyer), PlayerName(seller), HeroName(skin)}, is_blue, OnScreen);
}
void BuyPoolHero(int32_t skin, int32_t session_id) {
    Say(session_id, "QUICK_08", HeroName(skin));
}
void ShareHero(int32_t session_id, int32_t skin) {
    Say(session_id, "QUICK_03", HeroName(skin));
}
void ReceiveHero(int32_t skin, int32_t session_id, std::string_view) {
    Say(session_id, "QUICK_04", HeroName(skin));
}
void WishForHero(int32_t session_id, int32_t skin, int32_t type) {
    if (type == 0 || type == 1) Say(session_id, type == 1 ? "QUICK_01" : "QUICK_02", HeroName(skin));
}
void StarUp(int32_t skin, int32_t hero, int32_t star, bool is_blue, Fixed x, Fixed z) {
    DispatchBattleTip("HERO_LEVEL_UP", {HeroName(skin), std::to_string(star + 1)}, is_blue, Listed);
    if (BattleTipsManager::Instance().AreNewsOld()) return;
    if (BattleSettingManager::Instance().GetIsAllianceMessage())
        EVENT_DEFINE::HERO_ALLIANCE_MESSAGE.Queue(hero, static_cast<int32_t>(DIALOG_TYPE::STAR_UP));
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_wujiangshengxing1, SOUND_DEFINE::function_wujiangshengxing2},
        SOUND_DEFINE::function_wujiangshengxing1));
    EVENT_DEFINE::HERO_LEVEL_UP_PLAY_EFFECT.Queue({x, 0, z});
}

// ---- anything

void Challenge(int32_t session_id, std::string_view text, int32_t type) {
    if (type != 0 && PlayerOf(session_id)) Say(session_id, std::string(text));
}
void Ready(std::string_view text, bool is_blue, int32_t type) {
    DispatchBattleTip(std::string(text), is_blue, type);
}
void OfGuide(std::string_view text) {
    DispatchBattleTip(std::string(text), true, OnScreen);
}

}  // namespace

void BattleTipsManager::Enter(const StageStart&, engine::SceneObject&) {
    are_news_old_ = false;
    Listen(EVENT_DEFINE::SYNC_CHASE_FRAME,
           engine::Callback<void(float)>([this](float) { are_news_old_ = true; }));
    Listen(EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH,
           engine::Callback<void()>([this] { are_news_old_ = false; }));
    Listen(EVENT_DEFINE::BATTLE_TIP_INFO, engine::Bind<&Ready>());
    Listen(EVENT_DEFINE::BATTLE_TIP_GETMONEY, engine::Bind<&GetMoney>());
    Listen(EVENT_DEFINE::BATTLE_TIP_SUPER_EQUI, engine::Bind<&SpecialEquipment>());
    Listen(EVENT_DEFINE::BATTLE_TIP_SUPER_EQUI_QUICK, engine::Bind<&SpecialEquipmentSaid>());
    Listen(EVENT_DEFINE::BATTLE_TIP_SHOP_SHARE_HERO_TIPS, engine::Bind<&OfferHero>());
    Listen(EVENT_DEFINE::BATTLE_TIP_BUY_SHARE_HERO_TIPS, engine::Bind<&BuyOfferedHero>());
    Listen(EVENT_DEFINE::BATTLE_TIP_SHARE_EQUIPMENT, engine::Bind<&ShareEquipment>());
    Listen(EVENT_DEFINE::BATTLE_TIP_SHARE_ALCHEMY_EQUIPMENT, engine::Bind<&ShareAlchemy>());
    Listen(EVENT_DEFINE::BATTLE_TIP_RECEIVE_SHARE_EQUIPMENT, engine::Bind<&ReceiveEquipment>());
    Listen(EVENT_DEFINE::BATTLE_TIP_RECEIVE_SHARE_ALCHEMY_EQUIPMENT, engine::Bind<&ReceiveAlchemy>());
    Listen(EVENT_DEFINE::BATTLE_TIP_SHARE_BACK_HERO, engine::Bind<&ShareHero>());
    Listen(EVENT_DEFINE::BATTLE_TIP_RECEIVE_SHARE_HERO, engine::Bind<&ReceiveHero>());
    Listen(EVENT_DEFINE::BATTLE_TIP_LEVEL_UP_IN_BATTLE_AND_BACK_PACK, engine::Bind<&StarUp>());
    Listen(EVENT_DEFINE::BATTLE_TIP_EQUIT_BOSS, engine::Bind<&EquipmentOfBoss>());
    Listen(EVENT_DEFINE::BATTLE_TIP_ALCHEMY_EQUIT_BOSS, engine::Bind<&AlchemyOfBoss>());
    Listen(EVENT_DEFINE::BATTLE_TIP_ADD_GOLD_BOSS_RES, engine::Bind<&GoldOfBoss>());
    Listen(EVENT_DEFINE::RESOURCE_TIPS_INFO, engine::Bind<&ResourceTip>());
    Listen(EVENT_DEFINE::BATTLE_TIP_BUY_SHARE_POOL_HERO, engine::Bind<&BuyPoolHero>());
    Listen(EVENT_DEFINE::BATTLE_TIP_WISH_HERO_TIPS, engine::Bind<&WishForHero>());
    Listen(EVENT_DEFINE::BATTLE_TIP_CHALLENGE, engine::Bind<&Challenge>());
    Listen(EVENT_DEFINE::BATTLE_TIP_NEED_EQUIP, engine::Bind<&NeedEquipment>());
    Listen(EVENT_DEFINE::ADDITIONAL_INTEREST_GOLD, engine::Bind<&GoldOfPerk>());
    Listen(EVENT_DEFINE::GUIDE_SHOW_BATTLETIPS, engine::Bind<&OfGuide>());
}

}  // namespace game

INSTANCE(game::BattleTipsManager)
