#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string_view>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "tests/app/road/client_test.h"

namespace game {

// From the hall into a battle, through it and back, whatever stands in the way.
class BattleRoadTest : public ClientTest {
  protected:
    // What happens to a request on its way, so many times.
    enum class Fate { Answered, Lost, CutOff, Refused, AnsweredTwice, AnsweredLate };
    struct Trouble {
        const char* name;
        int32_t request;
        Fate fate;
        int times;
        bool counts = true;  // the victory
    };

    BattleRoadTest();
    ~BattleRoadTest() override { Spoil({}); }

    void Spoil(const Trouble& trouble);

    // Like a player who only wants to get on.
    bool PlayBattle(const char* mode) { return Fight(mode) && ComeBack(); }
    bool Fight(const char* mode);
    bool ComeBack(std::string_view state = "GAME_STATE_MAIN", const std::function<void()>& watch = {});
    // Until the connection is back, frames take as long as for a player: they would run ahead of it.
    void Meddle();
    // The ways on are there, and what the lobby has told.
    static bool HasResult();
    // As soon as the battle lets him.
    void GiveUp();
    void TapOn(const engine::Component& widget) {
        Tap(engine::Area::Of(widget.Object())->ScreenRect().Center());
    }
    int64_t Silver() const { return Store<UserCurrentDBVO>().resources[0]; }

  private:
    void DeliverLate();

    const std::shared_ptr<std::atomic<bool>> cut_ = std::make_shared<std::atomic<bool>>(false);
    struct Late;
    const std::shared_ptr<Late> late_;
};

}  // namespace game
