#pragma once

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <ostream>
#include <string>
#include <string_view>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "tests/app/road/client_test.h"

namespace game {

// From the hall into a battle, through it and back, whatever stands in the way.
class BattleRoadTest : public ClientTest {
  public:
    // What happens to a request on its way, so many times.
    enum class Fate { Answered, Lost, CutOff, Refused, AnsweredTwice, AnsweredLate };
    struct Trouble {
        const char* name;
        int32_t request;
        Fate fate;
        int times;
        bool goes_well = true;  // the battle begins, and a victory counts
        const char* mode = "tower";

        friend void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.name; }
    };

  protected:
    BattleRoadTest();
    ~BattleRoadTest() override { Spoil({}); }

    void Spoil(const Trouble& trouble);

    // Like a player who only wants to get on.
    bool PlayBattle(const char* mode, int32_t level = 1) { return Fight(mode, level) && ComeBack(); }
    bool Fight(const char* mode, int32_t level = 1);
    bool ComeBack(std::string_view state = "GAME_STATE_MAIN", const std::function<void()>& watch = {});
    // In the hall, and until the connection is back, frames take as long as for a player: they would run
    // ahead of the server's answers, and the client would lose patience with it. Battles go on by themselves,
    // and more frames don't end them sooner.
    void Meddle();
    // The ways on are there, and what the lobby has told.
    static bool HasResult();
    // Wins a battle in a room at once, and comes back. Returns the silver that he has got by the time when he
    // has read the result: who touches it once more just as his room comes, late, begins another battle
    // there.
    int64_t WinInRoom();
    // As soon as the battle lets him.
    void GiveUp();
    void TapOn(const engine::Component& widget) {
        TapCalmly(engine::Area::Of(widget.Object())->ScreenRect().Center());
    }
    // What lies over the field, by its name.
    void TapOn(std::string_view name);
    // He is in the hall.
    void Enter() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
    int64_t Silver() const { return Store<UserCurrentDBVO>().resources[0]; }

  private:
    void DeliverLate();

    const std::shared_ptr<std::atomic<bool>> cut_ = std::make_shared<std::atomic<bool>>(false);
    struct Late;
    const std::shared_ptr<Late> late_;
};

// For battles with one trouble each, a test for each, so that they run side by side.
class TroubledBattleRoadTest : public BattleRoadTest,
                               public testing::WithParamInterface<BattleRoadTest::Trouble> {
  public:
    static std::string NameOf(const testing::TestParamInfo<Trouble>& info) {
        std::string name = info.param.name;
        std::replace(name.begin(), name.end(), ' ', '_');
        return name;
    }
};

// The same for battles of one mode each.
class ModeRoadTest : public BattleRoadTest, public testing::WithParamInterface<const char*> {
  public:
    static std::string NameOf(const testing::TestParamInfo<const char*>& info) { return info.param; }
};

}  // namespace game
