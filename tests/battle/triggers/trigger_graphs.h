#pragma once

#include <gtest/gtest.h>
#include <string>
#include <string_view>

#include "engine/core/log.h"

namespace game {

// Tests that bring their own triggers. Those of content/ are back afterwards.
class TriggerGraphs : public testing::Test {
  protected:
    TriggerGraphs();
    ~TriggerGraphs() override;

    // Makes this the trigger table. The source is written as content/trigger_configV2.json.
    static void LoadTriggers(std::string_view source);
    // The same with trigger 1 alone, which has one pipeline: the nodes between the braces.
    static void LoadPipeline(std::string_view nodes);

    // What PrintNodes have written, with spaces between.
    static std::string Printed(const engine::LogCapture& log);
};

}  // namespace game
