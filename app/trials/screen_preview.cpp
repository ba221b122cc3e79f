/*
 * Shows a single screen by its address, outside the usual flow of the game, and makes it again
 * when asset files change. ReadContent and UseArt supply the data and pictures, CheckScreen turns
 * an unknown address into a helpful error, and the builders set up canvas, background and a
 * ScreenPreview. That component holds the loaded screen and polls the catalogue in a routine. The
 * trial rows of the features decide which recorded battle lies behind a screen and how it's filled
 * with sample data.
 */
#include "app/trials/screen_preview.h"

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

#include "app/battles/level_files.h"
#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/text/number_texts.h"
#include "app/trials/new_player_data.h"
#include "app/trials/watched_battle.h"
#include "base/string_data.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/table_loaders.h"
#include "engine/assets/assets.h"
#include "engine/bundles/bundle.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/templates/backdrop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/widget.h"

namespace game {

using engine::AddWidget;
using engine::AreaLayout;
using engine::Assets;
using engine::Backdrop;
using engine::Canvas;
using engine::Concat;
using engine::SceneObject;

namespace {

// The first row with the address wins. Without one the result is an empty row, which callers can
// use as it is: its battle is empty and its fill is not set.
TrialRow RowOf(std::string_view address) {
    for (const Feature* feature : Features()) {
        for (const TrialRow& row : feature->trials) {
            if (row.address == address) return row;
        }
    }
    return {};
}

class ScreenPreview final : public engine::Component {
  public:
    explicit ScreenPreview(std::string address) : address_(std::move(address)) {}

    void OnShow() override {
        ListenForFeatures();
        Show();
        StartRoutine(FollowFiles());
    }

  private:
    // Used for the first showing and for each reload. The earlier screen is released first, so two
    // of them don't lie on top of each other.
    void Show() {
        if (screen_) screen_->Release();
        screen_ = Assets::Current().Instantiate(address_, &Object());
        // The callback holds the load it belongs to, not screen_, which a later Show may have
        // replaced by the time this one is done.
        screen_->WhenDone([screen = screen_, fill = RowOf(address_).fill] {
            // A layout that fails to load leaves the preview empty. FollowFiles goes on
            // regardless, so the next change of a file tries again.
            if (!screen->Succeeded()) return;
            screen->Result()->SetActive(true);
            if (fill) fill(*screen->Result()->Get<engine::View>());
        });
    }

    // Runs until the component's routine is stopped. Both the check and the update are waited for
    // frame by frame, so the game goes on meanwhile, and the screen is made anew after the update
    // is done, from the new files.
    engine::Routine FollowFiles() {
        engine::Catalogue& files = Assets::Current().Files();
        for (;;) {
            co_await engine::Seconds(0.5);
            const std::shared_ptr<engine::Catalogue::Check> check = files.CheckForUpdates();
            while (!check->Done()) co_await engine::NextFrame();
            if (check->Changed().empty()) continue;
            const std::shared_ptr<engine::Operation> update = files.Update(check->Changed());
            while (!update->Done()) co_await engine::NextFrame();
            Show();
        }
    }

    std::string address_;
    std::shared_ptr<engine::Loaded<SceneObject>> screen_;
};

// How many characters have to be added, removed or changed to make one of the other.
size_t Difference(std::string_view a, std::string_view b) {
    // One row of the edit distance table is enough: before round i, row[j] is the distance between
    // the first i characters of a and the first j of b. At first that is j, as all of them have to
    // be added.
    std::vector<size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), size_t{0});
    for (size_t i = 0; i < a.size(); ++i) {
        // The corner is the value up and to the left, saved before it's overwritten. For "ab" and
        // "b" the row goes from 0 1 to 1 1 and then to 2 1, so the difference is 1.
        size_t corner = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < b.size(); ++j) {
            const size_t changed = corner + (a[i] == b[j] ? 0 : 1);
            corner = row[j + 1];
            row[j + 1] = std::min({changed, corner + 1, row[j] + 1});
        }
    }
    return row.back();
}

}  // namespace

void CheckScreen(const std::string& address) {
    if (Assets::Current().HasTemplate(address)) return;
    std::vector<std::pair<size_t, std::string>> known;
    for (const std::string& other : Assets::Current().TemplateAddresses()) {
        // What ends so stands for others.
        if (!other.empty() && other.back() != '/') known.emplace_back(Difference(address, other), other);
    }
    // Pairs sort by distance first and then by address, so equally near addresses come in a fixed
    // order.
    std::sort(known.begin(), known.end());
    std::string problem = Concat("there is no screen ", address);
    for (size_t i = 0; i < std::min<size_t>(known.size(), 3); ++i) {
        problem += Concat(i == 0 ? "; the nearest are " : ", ", known[i].second);
    }
    engine::Throw(engine::ErrorKind::Argument, problem);
}

SceneObject& BuildBehindScreen(const std::string& address) {
    // Nobody is there to be asked for pictures.
    const ImageMainfestVO none;
    // An empty list is written and read back, so the manager takes it through its ordinary Read.
    tolvi::ByteBuf list(none.bit_length());
    none.write(list);
    ImageMainfestConfigManager::Instance().Read(list.GetRaw());
    const std::string_view battle = RowOf(address).battle;
    // The part before the first slash; an address without one is taken whole, since substr stops
    // at the end of the string.
    const std::string mode = address.substr(0, address.find('/'));
    // A battle named in the trial row takes precedence, and then the mode isn't tried. Otherwise
    // "duel/result" would ask for "duel" and, if that can't be held, for "duel_won".
    const bool has_battle =
        battle.empty() ? HoldBattle(mode) || HoldBattle(mode + "_won") : HoldBattle(battle);
    SceneObject& canvas = SceneObject::Make("preview");
    canvas.Add<Canvas>();
    // The sky would cover a battle, so it's added when there is none.
    if (!has_battle) AddWidget<Backdrop>(canvas, "sky", AreaLayout::Fill(), Backdrop::Style::Sky);
    return canvas;
}

void AddScreen(SceneObject& canvas, const std::string& address) {
    canvas.Add<ScreenPreview>(address);
}

void BuildScreenPreview(const std::string& address) {
    AddScreen(BuildBehindScreen(address), address);
}

void ShowScreen(const std::string& address) {
    constexpr int over_all = 100;
    // Here just the row's own battle counts. Without one, whatever the running game holds stays as
    // it is, and the sky below covers it.
    if (const std::string_view battle = RowOf(address).battle; !battle.empty()) HoldBattle(battle);
    SceneObject& canvas = SceneObject::Make("preview");
    canvas.Add<Canvas>(over_all);
    AddWidget<Backdrop>(canvas, "sky", AreaLayout::Fill(), Backdrop::Style::Sky);
    canvas.Add<ScreenPreview>(address);
    // The button gets a canvas of its own, one above the screen's, so that no part of the screen
    // can cover it, and a reload leaves it alone.
    SceneObject& controls = SceneObject::Make("preview_controls");
    controls.Add<Canvas>(over_all + 1);
    engine::Button& close =
        AddWidget<engine::Button>(controls, "close_preview", AreaLayout::At(8, 8, 44, 44));
    close.SetIcon("cancel");
    // Closing has to destroy both canvases, as neither is a child of the other. ScreenPreview sits
    // on the first and goes with it.
    close.clicked.Add(engine::Callback<void()>(
        [shown = engine::Ref<SceneObject>(canvas), own = engine::Ref<SceneObject>(controls)] {
            shown->Destroy();
            own->Destroy();
        }));
}

// Maps each address inside each bundle to the file that holds it. If two bundles have the same
// address, the one listed later wins.
void UseArt(const std::string& folder) {
    engine::AssetFiles files;
    for (const std::string& name : engine::ListFiles(folder)) {
        const std::string bundle = Concat(folder, '/', name);
        for (const std::string& address : engine::ListBundle(bundle)) {
            files[address] = {.path = bundle, .inside = address};
        }
    }
    Assets::Current().Files().UseDownloads(std::move(files));
}

// The order matters: the tables are read before BecomeNewPlayer, whose handlers may look things up
// in them. A file that can't be read throws, and what was loaded before it stays loaded.
void ReadContent(const std::string& folder) {
    const auto read = [&](std::string_view file) {
        auto bytes = engine::ReadFile(Concat(folder, '/', file));
        if (!bytes) engine::Throw(engine::ErrorKind::Io, Concat("cannot read ", file));
        return std::make_shared<const engine::Bytes>(*std::move(bytes));
    };
    ReadTables(folder);
    LevelFiles() = LevelFilesIn(folder);
    tolvi::StringData::Instance().LoadDataFromBytes(read("string/string_map.json"),
                                                    read("string/string_cn.bytes"));
    NumberTexts::Init();
    BecomeNewPlayer(*read("new_player.bytes"));
    YVKBridgeManager::Files scripts;
    const std::string folder_of_scripts = Concat(folder, "/activity");
    // Scripts are optional. Without their folder the function ends here, and yvk_code.bytes isn't
    // needed either.
    if (!engine::FolderExists(folder_of_scripts)) return;
    for (const std::string& name : engine::ListFiles(folder_of_scripts))
        scripts[name] = *read(Concat("activity/", name));
    YVKBridgeManager::Instance().UseFiles(*read("yvk_code.bytes"), std::move(scripts));
}

}  // namespace game
