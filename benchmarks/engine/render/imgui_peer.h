#pragma once

#include <backends/imgui_impl_opengl3.h>
#include <imgui.h>
#include <memory>

#include "engine/render/gl.h"
#include "engine/render/host.h"

// What the drawing benchmarks share: one full screen in memory, and Dear ImGui drawing into it.

constexpr int width = 1920;
constexpr int height = 1080;
constexpr float text_size = 14;

inline engine::Host& OffscreenHost() {
    static const std::unique_ptr<engine::Host> host = engine::Host::MakeOffscreen(width, height);
    return *host;
}

class ImGuiPeer {
  public:
    ImGuiPeer() {
        OffscreenHost();
        ImGui::CreateContext();
        ImGuiIO& io = ImGui::GetIO();
        io.IniFilename = nullptr;
        io.DisplaySize = {width, height};
        // It measures a font by its full height, we by the square that a Chinese character fills.
        io.Fonts->AddFontFromFileTTF("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
                                     text_size * 2401 / 2048);
        ImGui_ImplOpenGL3_Init("#version 430 core");
    }
    ~ImGuiPeer() {
        ImGui_ImplOpenGL3_Shutdown();
        ImGui::DestroyContext();
    }
    ImGuiPeer(const ImGuiPeer&) = delete;

    // To the last pixel.
    template <class Build>
    void Frame(const Build& build) {
        ImGui_ImplOpenGL3_NewFrame();
        ImGui::NewFrame();
        build();
        ImGui::Render();
        OffscreenHost().BeginFrame();
        glClear(GL_COLOR_BUFFER_BIT);
        ImGui_ImplOpenGL3_RenderDrawData(ImGui::GetDrawData());
        glFinish();
    }
};
