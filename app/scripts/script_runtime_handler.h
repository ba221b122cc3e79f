#pragma once

#include "engine/core/ref.h"
#include "engine/script/sandbox.h"

namespace game {

// Gives a new sandbox all that scripts find there, before any of theirs runs.
class ScriptRuntimeHandler {
  public:
    // The sandbox whose scripts run now.
    static inline engine::Ref<engine::Sandbox> Domain;

    // False when something of it fails.
    static bool Init(engine::Sandbox& domain);

  private:
    static void InitAdaptors();      // components with classes of scripts, widgets
    static void InitDelegates();     // events, tasks and routines that call functions of scripts
    static bool SetupRedirection();  // what is written in their language: classes and stores
};

}  // namespace game
