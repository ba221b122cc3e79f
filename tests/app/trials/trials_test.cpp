/*
 * Loads the scenes and trials that the features list, one after the other, and fails on logged
 * errors, on layout complaints and on long descriptions that do not fit. TellAtLength has to come
 * first: it rewrites the string map and fills longest_, which ExpectRoomForDescriptions later
 * looks for in the texts on screen. The rows are dealt out over the test parameters, so a single
 * instance covers only a share of them.
 */
#include <algorithm>
#include <utility>

#include "app/battles/level_files.h"
#include "app/feature.h"
#include "app/trials/screen_preview.h"
#include "base/storage/json_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

// What a hook throws and what a layout file gets wrong is logged, and the rest is there all the same.
// There are so many that each test takes its part of them.
constexpr int parts = 12;
class TrialsTest : public ScreenTest, public testing::WithParamInterface<int> {
  protected:
    // Has the longest description of each kind wherever one of its kind stands.
    void TellAtLength() {
        constexpr std::string_view kinds[] = {"BOND_",  "BURDEN_", "DUEL_EVENT_", "ENDLESS_LEVEL_",
                                              "ENEMY_", "PERK_",   "SKILL_",      "TOWER_RELIC_"};
        tolvi::StringData& texts = tolvi::StringData::Instance();
        // The map leads from a key to the place of its text, so changing places is enough to
        // change what a key shows.
        auto places = tolvi::JsonManager::StringToVO<tolvi::OrderedMap<std::string, int32_t>>(
            engine::AsText(SampleContent().Resource("string/string_map.json")));
        ASSERT_TRUE(places);
        for (const std::string_view kind : kinds) {
            const auto is_one = [&](std::string_view key) {
                return key.starts_with(kind) && key.ends_with("_DESC");
            };
            std::string longest;
            int32_t its_place = 0;
            for (const auto& [key, place] : *places) {
                const std::string text = is_one(key) ? texts.GetString(key) : "";
                // Other keys count as empty and never get past this line. On equal length the
                // first key found stays.
                if (text.size() <= longest.size()) continue;
                longest = text;
                its_place = place;
            }
            ASSERT_FALSE(longest.empty()) << kind;
            for (const auto& [key, place] : *places) {
                // If PERK_A_DESC were the longest of its kind, PERK_B_DESC would now show the same
                // text.
                if (is_one(key)) place = its_place;
            }
            longest_.push_back(std::move(longest));
        }
        // The changed map is loaded only after all kinds have been measured, because GetString
        // above still has to find the original texts.
        const std::string map = tolvi::JsonManager::JsonVoToString(*places);
        texts.LoadDataFromBytes(
            std::make_shared<const engine::Bytes>(map.begin(), map.end()),
            std::make_shared<const engine::Bytes>(SampleContent().Resource("string/string_cn.bytes")));
    }
    void ExpectRoomForDescriptions(const SceneObject& object) const {
        // An inactive object hides its children as well, so the whole branch is skipped.
        if (!object.Active()) return;
        const auto* text = object.Get<engine::Text>();
        if (text && std::ranges::any_of(longest_, [&](const std::string& longest) {
                return text->Value().find(longest) != std::string::npos;
            }))
            EXPECT_EQ(text->FittingBytes(), text->Value().size())
                << object.Path() << " has no room for " << text->Value();
        for (const SceneObject* child : object.Children()) ExpectRoomForDescriptions(*child);
    }

    void ExpectNoComplaint(const std::string& scene) {
        SCOPED_TRACE(scene);
        const engine::LogCapture log;
        LoadScene(scene);
        // A screen comes when its template has been loaded, behind it the sky or a battle. A window that an
        // earlier one has opened may follow it.
        if (const SceneObject* preview = runtime.ActiveScene().Find("preview")) {
            // Without a battle the sky is child 0 and the screen child 1; with a battle the screen
            // is child 0. The count is checked before Child is asked for that index.
            const int behind = runtime.ActiveScene().Find("battle") ? 0 : 1;
            EXPECT_TRUE(
                Wait([&] { return preview->ChildCount() > behind && preview->Child(behind).Active(); }));
        }
        // Complaints may also come from later frames, so the log is read only after sixty more.
        for (int frame = 0; frame < 60; ++frame) runtime.Frame();
        for (const auto& line : log.Lines()) {
            EXPECT_TRUE(line.level != engine::LogLevel::Error &&
                        line.message.find("layout:") == std::string::npos)
                << line.message;
        }
        if (const SceneObject* preview = runtime.ActiveScene().Find("preview"))
            ExpectRoomForDescriptions(*preview);
        const auto gone = runtime.UnloadScene(scene);
        runtime.Run([&] { return gone->Done(); });
    }

  private:
    std::vector<std::string> longest_;
};

TEST_P(TrialsTest, AreShownWithoutAComplaint) {
    TellAtLength();
    int count = 0;
    // The counter runs on across features, scenes and trials. With 12 parts, parameter 3 takes
    // rows 3, 15, 27 and so on, so every row falls to exactly one part.
    const auto is_next = [&] { return count++ % parts == GetParam(); };
    LevelFiles() = [](std::string_view path) { return SampleContent().Resource(path); };
    ASSERT_TRUE(
        ParallelBehaviorConfigManager::Instance().Read(SampleContent().Resource("behavior/pvp.bytes")));
    for (const Feature* feature : Features()) {
        for (const SceneRow& row : feature->scenes) {
            if (is_next()) ExpectNoComplaint(engine::Concat(row.name, row.example));
        }
        for (const TrialRow& row : feature->trials) {
            if (!is_next()) continue;
            const std::string address(row.address);
            // The function refers to the local address, so the scene has to be loaded within this
            // round of the loop, as the next line does.
            runtime.DefineScene(address, [&](engine::Scene&) { BuildScreenPreview(address); });
            ExpectNoComplaint(address);
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Part, TrialsTest, testing::Range(0, parts));

}  // namespace
}  // namespace game
