#include "engine/assets/assets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

#include "engine/animation/animation_controller.h"
#include "engine/animation/particle_effect.h"
#include "engine/assets/placeholder.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/render/texture.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AssetsTest : public testing::Test {
  protected:
    AssetsTest() {
        SetPackagedFolder(folder / "packaged");
        SetPersistentFolder(folder / "own");
    }

    void Finish(const Operation& operation) {
        for (int frame = 0; frame < 5000 && !operation.Done(); ++frame) {
            runtime.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(operation.Done());
    }
    template <class T>
    std::shared_ptr<Loaded<T>> Load(const std::string& address) {
        auto load = assets.Load<T>(address);
        EXPECT_FALSE(load->Done());
        Finish(*load);
        return load;
    }
    void Write(const std::string& path, const Image& image) {
        ASSERT_TRUE(WriteFile(folder / path, EncodePng(image)));
    }

    const test::TemporaryFolder folder;
    Runtime runtime;
    Assets& assets = Assets::Current();
};

TEST_F(AssetsTest, WhatIsLoadedStaysUntilAllHaveReleasedIt) {
    const auto first = Load<Texture>("hero/zhaoyun.png");
    const auto second = Load<Texture>("hero/zhaoyun.png");
    const Ref<Texture> texture = first->Result();
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture, second->Result());
    first->Release();
    first->Release();
    EXPECT_TRUE(texture) << "releasing twice is harmless";
    second->Release();
    EXPECT_FALSE(texture);
    EXPECT_FALSE(second->Valid());

    const auto given_up = assets.Load<Texture>("hero/zhaoyun.png");
    const auto wanted = assets.Load<Texture>("hero/zhaoyun.png");
    given_up->Release();
    Finish(*wanted);
    EXPECT_EQ(given_up->Status(), Operation::State::Failed);
    EXPECT_TRUE(wanted->Result());
}

TEST_F(AssetsTest, BlankAddressesDoNothingAndEmptyMeansNone) {
    const auto blank = assets.Load<Texture>(" ");
    const auto none = assets.Instantiate("empty");
    EXPECT_FALSE(none->Done());
    runtime.Frame();
    runtime.Frame();
    EXPECT_FALSE(blank->Done());
    EXPECT_TRUE(none->Succeeded());
    EXPECT_FALSE(none->Result());
    blank->Release();
    none->Release();
}

TEST_F(AssetsTest, InstancesAreCopiesThatGoWithTheirHandle) {
    int built = 0;
    assets.DefineTemplate("mainui/mail", [&](SceneObject& root, const std::string&) {
        ++built;
        SceneObject::Make("list", root);
    });
    SceneObject& canvas = SceneObject::Make("canvas");
    SceneObject& closed = SceneObject::Make("closed");
    const auto first = assets.Instantiate("mainui/mail", &canvas);
    const auto second = assets.Instantiate("mainui/mail.prefab");
    const auto late = assets.Instantiate("mainui/mail", &closed);
    closed.DestroyNow();
    const LogCapture log;
    Finish(*late);
    EXPECT_EQ(built, 1);
    EXPECT_EQ(late->Status(), Operation::State::Failed);
    const Ref<SceneObject> mail = first->Result();
    EXPECT_EQ(mail->Path(), "canvas/mail(Clone)");
    EXPECT_TRUE(mail->Visible());
    EXPECT_TRUE(second->Result()->Find("list"));
    EXPECT_NE(mail, second->Result());

    first->Release();
    first->Release();
    runtime.Frame();
    EXPECT_FALSE(mail);
    EXPECT_TRUE(second->Result());
}

TEST_F(AssetsTest, TheMakerThatFitsBestAnswers) {
    std::string answered;
    for (const char* address : {"a/", "a/b/", "a/b/c", "a/b/c_low"}) {
        assets.DefineTemplate(address,
                              [&, address](SceneObject&, const std::string&) { answered = address; });
    }
    assets.DefineTemplate("a/broken",
                          [](SceneObject&, const std::string&) { throw std::runtime_error("no widget"); });
    const std::pair<const char*, const char*> cases[] = {
        {"a/x.prefab", "a/"},  {"a/b/x", "a/b/"},          {"a/b/c.prefab", "a/b/c"},
        {"a/b/d_low", "a/b/"}, {"a/b/c_low", "a/b/c_low"}, {"a/b/c/d", "a/b/"},
    };
    for (const auto& [address, maker] : cases) {
        Load<SceneObject>(address);
        EXPECT_EQ(answered, maker) << address;
    }
    const LogCapture log;
    EXPECT_FALSE(Load<SceneObject>("a/broken")->Succeeded());
    EXPECT_EQ(log.Count(LogLevel::Error, "no widget"), 1);

    // Nobody has heard of these.
    EXPECT_TRUE(Load<SceneObject>("fx/buff/x_low.prefab")->Result()->Get<ParticleEffect>());
    const auto hero = assets.Instantiate("hero/x.prefab");
    Finish(*hero);
    auto* animation = hero->Result()->Get<AnimationController>();
    ASSERT_TRUE(animation);
    animation->Play("jump");
    runtime.Frame(0.5);
    EXPECT_GT(hero->Result()->Find("body")->LocalPosition().y, 0.1f);
    EXPECT_EQ(Load<AudioClip>("sound/x.mp3")->Result()->Length(), 1);
}

TEST_F(AssetsTest, FilesOfBundlesComeBeforePlaceholders) {
    Write("packaged/assets/base/image/a.png", Image(3, 3, {255, 0, 0, 255}));
    Write("packaged/assets/base/image/b.png", Image(4, 4));
    Write("packaged/resources/UI/logo.png", Image(5, 5));
    Write("packaged/assets/base/image/endless.png", Image(20000, 1));
    ASSERT_TRUE(WriteTextFile(folder / "packaged/assets/base/image/broken.png", "no picture"));
    Catalogue& files = assets.Files();
    Finish(*files.Initialise());
    EXPECT_EQ(Load<Texture>("image/a.png")->Result()->Width(), 3);
    EXPECT_EQ(Load<Texture>("image/b.tga")->Result()->Width(), 4);
    EXPECT_EQ(assets.BuiltIn<Texture>("UI/logo")->Width(), 5);
    EXPECT_EQ(assets.BuiltIn<Texture>("UI/logo"), assets.BuiltIn<Texture>("UI/logo"));
    EXPECT_GT(assets.BuiltIn<Texture>("../assets/base/image/a.png")->Width(), 5) << "outside its folder";
    {
        const LogCapture log;
        EXPECT_GT(Load<Texture>("image/broken.png")->Result()->Width(), 5);
        EXPECT_EQ(log.Count(LogLevel::Warning, "broken.png"), 1);
        EXPECT_LT(Load<Texture>("image/endless.png")->Result()->Width(), 20000) << "more than drivers take";
    }

    const auto unchanged = files.CheckForUpdates();
    Finish(*unchanged);
    EXPECT_THAT(unchanged->Changed(), IsEmpty());
    Write("own/assets/base/image/b.png", Image(6, 6));
    Write("own/assets/season/image/c.png", Image(7, 7));
    const auto changed = files.CheckForUpdates();
    Finish(*changed);
    EXPECT_THAT(changed->Changed(), ElementsAre("base", "season"));
    EXPECT_EQ(files.Find("image/c.png"), nullptr) << "not before the update";
    Finish(*files.Update(changed->Changed()));
    EXPECT_EQ(Load<Texture>("image/c.png")->Result()->Width(), 7);
    EXPECT_EQ(files.Find("image/a.png"), nullptr) << "the bundle has been replaced";
}

TEST_F(AssetsTest, PlaceholdersAreAlwaysTheSameAndTellTheirAddressWhenAsked) {
    EXPECT_EQ(PlaceholderFor("image/mail_1.png").icon, "envelope");
    EXPECT_EQ(PlaceholderFor("image/mail_1.png").color, PlaceholderFor("image/mail_1.png").color);
    const Image plain = PlaceholderImage("hero/x.png");
    EXPECT_EQ(plain.pixels, PlaceholderImage("hero/x.png").pixels);
    EXPECT_EQ(plain.At(0, 0).a, 0) << "round corners";
    EXPECT_NE(plain.pixels, PlaceholderImage("hero/x.png", Caption::Address).pixels);

    const LogCapture log;
    assets.ShowAddresses(true);
    Load<Texture>("hero/y.png");
    EXPECT_EQ(log.Count(LogLevel::Info, "hero/y.png"), 1);
}

TEST_F(AssetsTest, ALoadMayOutliveTheRuntime) {
    std::shared_ptr<Loaded<Texture>> load;
    {
        Runtime inner;
        load = Assets::Current().Load<Texture>("x");
    }
    load->Release();
    EXPECT_FALSE(load->Done());
}

}  // namespace
}  // namespace engine
