#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "config/constants/tutorial_type.h"
#include "net/messages/account_records.h"

namespace game {

// What the player has been taught. The server keeps a word of 32 bits for each TutorialType, a bit for each
// group of steps; hints that are given once count, too. What is finished here holds whatever the server tells
// until it knows: a connection that breaks, or a client that ends, costs nobody his progress.
class TutorialDBManager {
  public:
    static TutorialDBManager& Instance() { return Store<TutorialDBManager>(); }

    // Whether new players are taught at all; else everybody counts as taught. Whoever plays says so, and who
    // only tries something has it off: see --tutorials.
    static inline bool is_on = false;

    // The player's record has come: at the login, and later.
    void SetDataStep(std::vector<int32_t> steps);
    void UpDataStep(std::vector<int32_t> steps) { Take(std::move(steps)); }
    // Once after each login, when it's known which channel the player is in: newer tables may teach something
    // anew, or count it as known.
    void CheckVerData();

    int32_t GetTutorialFinishValue(TutorialType type) const;  // the word
    // The number of a group counts modulo 32.
    bool IsFinishGroup(TutorialType type, int32_t group) const;
    void SetTutorialFinishValue(TutorialType type, int32_t group);
    void SetTutorialResetValue(TutorialType type, int32_t group);
    void SetTutorialVer(TutorialType type, int32_t version);  // all of the word
    void SendUpdateTutorial() const;

    bool IsFinish(TutorialType type) const;
    bool GetIsOpenTutorial(TutorialType type, bool is_channel) const;
    bool IsSinglePrologueTutorial(int32_t level) const;

    // Steps that have begun, or were skipped, for the server's statistics: all at once.
    void AddRecordStep(TutorialType type, int32_t step, bool is_skipped);
    void SendRecordStep();
    void ClearRecordList() { step_record_list.clear(); }

    int32_t singleprologueBaseID = 0;  // of the battle that a player's first steps are; 0: none

  private:
    // Bits that were changed here, and that the server's record doesn't show yet.
    struct Change {
        int32_t bits = 0, values = 0;
    };

    void Take(std::vector<int32_t> steps);
    void SetBits(TutorialType type, uint32_t bits, uint32_t values);
    static int32_t Applied(int32_t word, const Change& change) {
        return (word & ~change.bits) | (change.values & change.bits);
    }
    void LoadChanges();
    void SaveChanges() const;

    std::vector<int32_t> tutorial_steps;
    std::vector<Change> changes_;  // by type
    std::vector<C2S_TutorialStep> step_record_list;
    bool is_check_ver = false;
};

}  // namespace game
