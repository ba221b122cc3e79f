#include "app/platform/device_info.h"
#include "app/services/red_dot_manager.h"
#include "app/services/scene_object_pool_manager.h"
#include "app/services/segmented_utils.h"
#include "app/services/setting_manager.h"
#include "app/services/sound_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "config/constants/define.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/assets/assets.h"
#include "engine/core/main_thread.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "tests/app/stores/store_test.h"
#include "tests/support/temporary_folder.h"

namespace game {
namespace {

using engine::AudioClip;
using engine::AudioSource;
using engine::SceneObject;

// With an engine that is stepped by hand.
struct ServicesTest : StoreTest {
    ServicesTest() { engine::MainThread::Claim(); }

    void Frames(int count, double seconds = 0.01) {
        for (int i = 0; i < count; ++i) runtime.Frame(seconds);
    }

    engine::Runtime runtime;
};

// Every sound lasts two seconds. Number 0 is music that loops, 1 to 3 are effects, 4 is music.
struct SoundTest : ServicesTest {
    SoundTest() {
        SoundConfigVO table;
        const int32_t channels[] = {0, 1, 1, 1, 0};
        for (int32_t i = 0; i < 5; ++i) {
            SoundVO& sound = table.sound_list.Add();
            sound.index = i;
            sound.channel = channels[i];
            sound.sound_name = "sound/" + std::to_string(i);
            sound.volume = 0.5;
            sound.loop = i == 0;
        }
        for (const int32_t id : {0, 1}) {
            ChannelSettingVO& channel = table.channel_dict.Add(id);
            channel.channel_id = id;
            channel.count = 2;
        }
        Load<SoundConfigManager>(table);
        engine::Assets::Current().Define<AudioClip>("sound/", [this](const std::string& address) {
            made.push_back(address);
            return AudioClip::Silence(2);
        });
        // Made by every test anew, as it ends with the engine.
        Sounds().SetVolume(1, 1);
        Sounds().SetMute(1, false);
    }

    static SoundManager& Sounds() { return SoundManager::Instance(); }
    static std::vector<AudioSource*> Playing() {
        std::vector<AudioSource*> sources;
        for (const auto& component : Sounds().Object().Components()) {
            auto* source = dynamic_cast<AudioSource*>(component.get());
            if (source && source->IsPlaying()) sources.push_back(source);
        }
        return sources;
    }

    std::vector<std::string> made;
};

TEST_F(SoundTest, AChannelHasRoomForSoMany) {
    for (const int32_t sound : {1, 2, 3, -1, 99}) Sounds().PlaySound(sound);
    Frames(5);
    EXPECT_EQ(Playing().size(), 2u);
    Frames(21, 0.1);
    EXPECT_EQ(Playing().size(), 0u);
    Sounds().PlaySound(3);
    Frames(5);
    EXPECT_EQ(Playing().size(), 1u);
}

TEST_F(SoundTest, VolumeAndMuteReachWhatPlays) {
    Sounds().PlaySound(1);
    Frames(5);
    ASSERT_EQ(Playing().size(), 1u);
    const AudioSource& source = *Playing()[0];
    EXPECT_FLOAT_EQ(source.Volume(), 0.5);
    Sounds().SetVolume(1, 0);
    EXPECT_FLOAT_EQ(source.Volume(), 0);
    Sounds().SetVolume(1, 0.5);
    EXPECT_FLOAT_EQ(source.Volume(), 0.25);
    Sounds().SetMute(1, true);
    EXPECT_TRUE(source.Muted());
    EXPECT_FALSE(Sounds().GetVideoAudioSource().Muted());
    Sounds().SetMute(0, true);
    EXPECT_TRUE(Sounds().GetVideoAudioSource().Muted());
    EXPECT_TRUE(Sounds().IsMute(7));
}

TEST_F(SoundTest, ActionsComeBeforeTheEndAndFindTheSourceFree) {
    int ends = 0;
    const auto play_next = [&] {
        ++ends;
        Sounds().PlaySound(2);
    };
    Sounds().PlaySound(1, 0, play_next, 70);
    Sounds().PlaySound(3);
    Frames(5);
    Frames(18, 0.1);
    EXPECT_EQ(ends, 0);
    Frames(20);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(made.back(), "sound/2");

    // Not when it is stopped, nor when it was stopped while it was on its way.
    Sounds().PlaySound(1, 0, play_next);
    Sounds().StopChannel(1);
    Frames(30, 0.1);
    EXPECT_EQ(ends, 1);
}

TEST_F(SoundTest, WhatFollowsLeavesTheEndToBeHeard) {
    Sounds().PlaySound(
        4, 0, [] { Sounds().PlaySound(0); }, 70);
    Frames(5);
    Frames(18, 0.1);
    size_t most = 0;
    for (int i = 0; i < 25; ++i) {
        Frames(1);
        most = std::max(most, Playing().size());
    }
    EXPECT_EQ(most, 2u);
}

TEST_F(SoundTest, ALoopEndsWhenItIsStopped) {
    Sounds().PlaySound(0);
    Frames(5);
    Frames(50, 0.1);
    ASSERT_EQ(Playing().size(), 1u);
    Sounds().SetMute(0, true);
    EXPECT_TRUE(Playing()[0]->Muted());
    Sounds().StopChannel(0);
    EXPECT_EQ(Playing().size(), 0u);
}

TEST_F(SoundTest, TheTitleIsNoLouderThanThePlayerWants) {
    SettingManager& settings = SettingManager::Instance();
    settings.Init();
    settings.Change(Volume::volume_sound, 0.25f);
    settings.Change(Option::is_has_sound, 0);
    // The next start.
    settings.Forget();
    Sounds().SetVolume(1, 1);
    Sounds().SetMute(1, false);
    settings.InitBgMusic();
    EXPECT_FLOAT_EQ(Sounds().GetVolume(1), 0.25f);
    EXPECT_TRUE(Sounds().IsMute(1));
    settings.Change(Volume::volume_sound, 1);
    settings.Change(Option::is_has_sound, 1);
}

TEST_F(SoundTest, MusicGoesOnUndisturbed) {
    SettingManager::Instance().InitBgMusic();
    SoundPlayManager& player = SoundPlayManager::Instance();
    player.StopBgMusic();
    player.PlayBgMusics({4, 0});
    Frames(5);
    ASSERT_EQ(Playing().size(), 1u);
    const AudioSource* opening = Playing()[0];
    player.PlayBgMusics({4, 0});
    Frames(5);
    EXPECT_EQ(Playing(), std::vector<AudioSource*>{const_cast<AudioSource*>(opening)});
    Frames(21, 0.1);
    ASSERT_EQ(Playing().size(), 1u);
    EXPECT_TRUE(Playing()[0]->Looping());

    SettingManager::Instance().Change(Option::is_has_bg_sound, 0);
    EXPECT_EQ(Playing().size(), 0u);
    player.PlayBgMusics({4, 0});
    Frames(5);
    EXPECT_EQ(Playing().size(), 0u);
}

TEST_F(SoundTest, MusicBeginsAnewOnceItIsDownloaded) {
    const test::TemporaryFolder folder;
    engine::Assets& assets = engine::Assets::Current();
    assets.Files().UseDownloads({{"sound/0.ogg", {.path = folder / "music0", .inside = "sound/0.ogg"}}});
    SettingManager::Instance().InitBgMusic();
    SoundPlayManager::Instance().StopBgMusic();
    SoundPlayManager::Instance().PlayBgMusics({4, 0});
    const auto is_opening = [&] {
        Frames(5);
        return Playing().size() == 1 && !Playing()[0]->Looping();
    };
    EXPECT_TRUE(is_opening());
    Frames(21, 0.1);
    assets.NoteNewFiles();
    EXPECT_FALSE(is_opening()) << "others have come";
    engine::WriteTextFile(folder / "music0", "");
    assets.NoteNewFiles();
    EXPECT_TRUE(is_opening());
}

TEST_F(SoundTest, BurstsOfABattleAreHeardOnce) {
    SoundPlayManager::Instance().Init();
    for (int i = 0; i < 5; ++i) EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND.Raise(1);
    EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND.Raise(-1);
    EVENT_DEFINE::EVENT_ENEMY_BORN_SOUND.Raise(std::string("nobody"));
    Frames(5);
    EXPECT_EQ(Playing().size(), 1u);
    Sounds().StopChannel(1);
    for (int i = 0; i < 5; ++i) EVENT_DEFINE::EVENT_SOUND_PLAY_SFX.Raise(2);
    Frames(5);
    EXPECT_EQ(Playing().size(), 1u) << "all in one frame";
    SoundPlayManager::Instance().Clear();
    EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND.Raise(1);
    Frames(5);
    EXPECT_EQ(Playing().size(), 1u);
}

TEST_F(ServicesTest, SettingsBelongToPlayersAndDevices) {
    SettingManager& settings = SettingManager::Instance();
    engine::Preferences& preferences = engine::Preferences::Shared();
    DeviceInfo::DeviceAndroidVersion = "11";
    settings.Init();
    EXPECT_EQ(settings.GetImageQualityType(), 2);
    EXPECT_EQ(settings.Get(Option::resolution), 1);
    EXPECT_FALSE(settings.Is(Option::is_has_later));
    EXPECT_EQ(BattleSettingManager::Instance().is_has_damage_tips, 2);

    settings.Change(Volume::volume_bg_sound, 0.8f);
    settings.Change(Option::is_has_bg_sound, 0);
    settings.Change(Option::effect_level, 0);
    settings.SetHeroMPBar({7, 9});
    std::vector<Option> changed;
    const engine::Callback<void(Option)> note = [&](Option option) { changed.push_back(option); };
    settings.changed.Add(note);
    settings.Change(Option::effect_level, 0);
    EXPECT_TRUE(changed.empty()) << "it was 0";
    settings.Change(Option::effect_level, 1);
    settings.Change(Option::effect_level, 0);
    EXPECT_EQ(changed, std::vector(2, Option::effect_level));
    changed.clear();
    EXPECT_FLOAT_EQ(preferences.GetFloat("812volume_bg_sound"), 0.8f);
    EXPECT_EQ(preferences.GetInt("is_has_bg_sound", -1), 0);
    EXPECT_EQ(BattleSettingManager::Instance().effect_level, 0);
    EXPECT_FALSE(settings.GetIsHasBgSound());

    // Somebody else, on an old phone.
    DeviceInfo::DeviceAndroidVersion = "8.1";
    Store<UserCurrentDBVO>().session_id = 813;
    settings.Init();
    EXPECT_TRUE(std::count(changed.begin(), changed.end(), Option::image_quality)) << "his own are others";
    settings.changed.Remove(note);
    EXPECT_FLOAT_EQ(settings.Get(Volume::volume_bg_sound), 1);
    EXPECT_FALSE(settings.GetSettingIsHasBgSound());
    EXPECT_EQ(settings.GetImageQualityType(), 0);
    EXPECT_FALSE(settings.GetIsHideHeroMPBar(7));

    Store<UserCurrentDBVO>().session_id = 812;
    settings.Init();
    EXPECT_FLOAT_EQ(settings.Get(Volume::volume_bg_sound), 0.8f);
    EXPECT_EQ(settings.GetEffectType(), 0);
    EXPECT_EQ(settings.GetImageQualityType(), 2);
    EXPECT_TRUE(settings.GetIsHideHeroMPBar(7));
    tolvi::SaveQueue::Instance().Finish();
    EXPECT_EQ(engine::FileSize(DEFINE::HERO_MP_BAR_PATH() + "812hero_mp_bar_key"), 12);

    settings.Change(Option::is_has_bg_sound, 1);
}

TEST_F(ServicesTest, RedDotsFollowTheServerAndThePlayer) {
    RedDotManager& dots = RedDotManager::Instance();
    dots.Clear();
    dots.Init();
    SceneObject& mail = SceneObject::Make("mail");
    SceneObject& pet = SceneObject::Make("pet");
    dots.Register(RedDotType::MAIL, mail);
    dots.Register(RedDotType::FAN, mail);  // too late
    dots.RegisterSub(100005, 3, pet);
    const auto shows = [](const SceneObject& element) {
        const SceneObject* dot = element.Find("_yvk_red_dot");
        return dot && dot->Active();
    };
    EXPECT_EQ(mail.ChildCount(), 0);

    Heard updated(EVENT_DEFINE::UPDATE_REDDOT);
    S2C_GetRedDotInfo info;
    info.visit_reddot_map[1].has_red = 1;
    info.operate_reddot_map[100005] = {.has_red = 1, .lower_dot_info = {3, 4}};
    dots.Update(info);
    EXPECT_EQ(updated.count, 1);
    EXPECT_TRUE(shows(mail));
    EXPECT_TRUE(shows(pet));
    EXPECT_TRUE(dots.CheckRedDotByType(10));
    EXPECT_FALSE(dots.CheckRedDotBySubId(100005, 5));
    EXPECT_EQ(dots.GetRedDotBySubIdList(100005), (std::vector<int32_t>{3, 4}));

    dots.VisitNode(1);
    EXPECT_FALSE(shows(mail));
    dots.Update(info);
    EXPECT_FALSE(shows(mail));
    dots.Init();  // the next run
    EXPECT_FALSE(dots.CheckRedDot(1));
    Store<UserCurrentDBVO>().session_id = 813;
    dots.Init();
    EXPECT_TRUE(dots.CheckRedDot(1));

    // Others of the server's dots stay; what is gone needs none.
    pet.DestroyNow();
    dots.Update({});
    EXPECT_TRUE(shows(mail));
    dots.Clear();
    EXPECT_FALSE(shows(mail));
}

TEST_F(ServicesTest, FilesGoInPieces) {
    std::string key;
    const auto pieces = SegmentedUtils::FileToSegments(engine::Bytes(10'241, 7), key);
    ASSERT_EQ(pieces.size(), 2u);
    EXPECT_EQ(pieces[0].file.size(), 10'240u);
    EXPECT_EQ(pieces[1], (C2S_SegmentFile{.step = 1, .total_step = 2, .file = {7}, .key = key}));
    EXPECT_FALSE(key.empty());
    EXPECT_EQ(SegmentedUtils::FileToSegments(engine::Bytes(10'240)).size(), 1u);
    EXPECT_TRUE(SegmentedUtils::FileToSegments({}).empty());
}

TEST_F(ServicesTest, PoolsHandObjectsOutAgain) {
    SceneObjectPoolManager& pools = SceneObjectPoolManager::Instance();
    std::vector<SceneObject*> got;
    const auto take = [&](SceneObject* gob) { got.push_back(gob); };
    SceneObject& parent = SceneObject::Make("parent");
    pools.GetGobFromPool("fx/hit", take, {1, 0, 0});
    pools.GetGobFromPool("fx/hit", take, {2, 0, 0}, &parent);
    EXPECT_TRUE(got.empty());
    Frames(5);
    ASSERT_EQ(got.size(), 2u);
    ASSERT_TRUE(got[0] && got[1]);
    EXPECT_EQ(got[1]->Position(), engine::Vec3(2, 0, 0));
    EXPECT_EQ(got[1]->Parent(), &parent);

    pools.RemoveGobIntoPool(got[0], "fx/hit");
    EXPECT_FALSE(got[0]->Active());
    pools.GetGobFromPool("fx/hit", take);  // at once now
    ASSERT_EQ(got.size(), 3u);
    EXPECT_EQ(got[2], got[0]);

    // An idle one that went with its parent is passed over.
    pools.RemoveGobIntoPool(got[1], "fx/hit");
    parent.DestroyNow();
    pools.GetGobFromPool("fx/hit", take);
    ASSERT_EQ(got.size(), 4u);
    EXPECT_TRUE(got[3]->Active());

    const engine::Ref<SceneObject> late = got[3];
    pools.Clear();
    pools.RemoveGobIntoPool(late, "fx/hit");
    Frames(1);
    EXPECT_FALSE(late);

    // One that is asked for at once doesn't take the template from those who wait for it.
    pools.GetGobFromPool("FX/boom", take);
    SceneObject& built_in = pools.GetGobFromPool("FX/boom", {3, 0, 0});
    EXPECT_EQ(built_in.Position().x, 3);
    Frames(5);
    ASSERT_EQ(got.size(), 5u);
    EXPECT_TRUE(got[4]);
    pools.Clear();
}

}  // namespace
}  // namespace game
