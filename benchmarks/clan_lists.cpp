// A frame in which a long list of the clan page scrolls, with everything but the drawing. It may take 2 ms.

#include <benchmark/benchmark.h>

#include "client/social/social_scene.h"

namespace Kalvon::ZarnVorda {
namespace {

struct ClanLists : SocialScene {
  void TestBody() override {}

  void Scroll(benchmark::State& state, const char* list) {
    ScrollView& view = *game.Find(list).GetBelow<ScrollView>();
    state.counters["rows"] = view.content->GetObject().ChildCount();
    int frame = 0;
    for (auto _ : state) {
      view.SetVerticalPosition(static_cast<float>(++frame % 600) / 600);
      game.Step();
    }
  }
};

void ChatOf500Messages(benchmark::State& state) {
  ClanLists scene;
  scene.JoinSamsClan();
  for (int i = 0; i < 500; ++i) scene.SamSends("Simple", fmt::format("Line {}, as long as most of them are", i), "", 0);
  scene.Scroll(state, "Messages");
}
BENCHMARK(ChatOf500Messages)->Iterations(600)->Unit(benchmark::kMillisecond);

void ListOf50Members(benchmark::State& state) {
  ClanLists scene;
  scene.OpenClanPage();
  scene.game.Play("tap m_clanNameInputField\ntype Dusk Runners\nkey Return\ntap m_nameText\nuntil m_joinBtn");
  scene.Scroll(state, "MemberList");
}
BENCHMARK(ListOf50Members)->Iterations(600)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Kalvon::ZarnVorda
