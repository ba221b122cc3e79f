#include "engine/render/painter.h"

#include <gtest/gtest.h>

#include "engine/render/host.h"
#include <fstream>

namespace engine {
TEST(Painter, Look) {
    auto host = Host::MakeOffscreen(1280, 720);
    Painter painter;
    PaintList list;
    list.Box({0, 0, 1280, 720}, {Hex(0x132238), Hex(0x3b6a63)});
    list.Shadow({140, 70, 1000, 580}, 12);
    list.Box({140, 70, 1000, 580}, {Hex(0x1e2f49), Hex(0x152236), 12, Hex(0x3a5880)});
    TextStyle style; style.color = Hex(0xeef4fb);
    float y = 600;
    for (float size : {28, 24, 20, 18, 16, 14, 12}) {
        style.size = size;
        list.Text("邮件 赛季奖励 Ranked 1v1 守护者,你在本赛季到达了钻石段位。 128,450 (86/120) \U0001F600 illi AVAWA", {160, y, 900, 30}, style);
        y -= 40;
    }
    style.size = 16;
    list.Text(TextBlock("守护者,你在本赛季到达了<color=#f9c65a>钻石段位</color>。请收下这份谢礼,新的赛季从明天开始。The quick brown fox jumps over the lazy dog.", style, {300}), {160, 100, 300, 200}, AlignX::Left, AlignY::Top);
    list.Box({500, 100, 72, 72}, {Hex(0x2a2a4a), Hex(0x152236), 8, Hex(0xff57ff), 2});
    style.size=14; style.outline=1;
    list.Text("5,000", {500, 102, 66, 20}, style, AlignX::Right);
    list.Box({600,100,72,72},{Hex(0xf9c65a),Hex(0xd98e2c),36,Hex(0xffffff),2});
    Image image(64,64,{255,0,0,255}); Texture t(image);
    list.Picture(t,{700,100,64,64},{.amount=0.3f,.fill=Fill::Clockwise});
    list.Picture(t,{780,100,64,64},{.amount=0.7f,.fill=Fill::Clockwise});
    list.Picture(t,{860,100,64,64},{.amount=0.3f,.fill=Fill::CounterClockwise});
    list.Picture(t,{940,100,64,64},{.amount=0.3f,.fill=Fill::BottomToTop});
    painter.Begin(1280, 720);
    painter.Draw(list);
    PaintList turned; turned.Box({-30,-10,60,20},{Hex(0x4fbf7a),Hex(0x4fbf7a),4}); turned.Text("Turned",{-30,-10,60,20},{.size=16},AlignX::Center);
    painter.Draw(turned,{.offset={1060,200},.degrees=30});
    painter.Draw(turned,{.offset={1060,300},.scale=1.5f,.opacity=0.5f});
    painter.End();
    Bytes png = EncodePng(host->Capture());
    std::ofstream("/tmp/look.png").write((char*)png.data(), png.size());
    printf("%d quads %d calls\n", painter.LastFrame().quads, painter.LastFrame().draw_calls);
}
}
