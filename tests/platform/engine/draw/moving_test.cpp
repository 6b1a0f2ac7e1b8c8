// Things that move by themselves: particles, trails and the rigs of cameras.

#include <gtest/gtest.h>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/renderers.h"

namespace engine {
namespace {

// Runs particles, camera shot lists and carts through simulated time and checks where they are at
// chosen moments. The fixture owns an engine without drawing, and Wait moves it on in steps of
// 0.05 seconds, so a test never waits for real time. Rigs adds a camera with a CameraBrain and
// builds lists of shots whose place and field of view show which shot, or which mix of two, is
// live.
class Moving : public testing::Test {
 protected:
  void Wait(float seconds) {
    // The slack of 0.001 keeps rounding in the summed steps from adding one more.
    for (float passed = 0; passed < seconds - 0.001f; passed += 0.05f) m_engine.Step(0.05);
  }
  Engine m_engine{{.drawing = Drawing::None, .sound = false}};
};

TEST_F(Moving, ParticlesEndAndTakeTheirObjectAlong) {
  Ref<Object> object = CreateObject("dust");
  // Inactive while its values are set, so that the particles begin with the final ones.
  object->SetActive(false);
  auto& particles = object->Add<Particles>();
  particles.duration = 0.5f;
  particles.lifetime = 0.5f;
  particles.burst = 3;
  particles.whenDone = Particles::WhenDone::Deactivate;
  object->SetActive(true);
  EXPECT_TRUE(particles.Alive());
  // Emission lasts 0.5 and the last particle 0.5 more: at 0.7 some live, at 1.2 none.
  Wait(0.7f);
  EXPECT_TRUE(particles.Alive());
  Wait(0.5f);
  EXPECT_FALSE(object->ActiveSelf());

  particles.whenDone = Particles::WhenDone::Destroy;
  object->SetActive(true);  // begins again
  Wait(0.7f);
  ASSERT_TRUE(object);
  Wait(0.5f);
  EXPECT_FALSE(object);
}

TEST_F(Moving, ParticlesCanBeStoppedWithThoseBelow) {
  Object &root = CreateObject("root"), &child = CreateObject("child", root);
  for (Object* object : {&root, &child}) {
    auto& particles = object->Add<Particles>();
    particles.loop = true;
    particles.lifetime = 0.2f;
  }
  Wait(2);
  auto& particles = *root.Get<Particles>();
  particles.StopEmitting(false);
  Wait(0.5f);
  EXPECT_FALSE(particles.Alive(false));
  EXPECT_TRUE(particles.Alive());
  particles.StopEmitting();
  Wait(0.5f);
  EXPECT_FALSE(particles.Alive());
}

class Rigs : public Moving {
 protected:
  Rigs() { m_camera.GetObject().Add<CameraBrain>(); }
  BlendListCamera& List(std::vector<float> places, float hold, float blend) {
    auto& list = CreateObject("list").Add<BlendListCamera>();
    for (float x : places) {
      auto& shot = CreateObject("shot", list.GetObject()).Add<VirtualCamera>();
      shot.GetObject().SetPosition({x, 0, 0});
      shot.fieldOfView = 40 + x;
      list.shots.push_back({shot, hold, blend});
    }
    return list;
  }
  float X() const { return m_camera.GetObject().Position().x; }
  Camera& m_camera = CreateObject("camera").Add<Camera>();
};

TEST_F(Rigs, ShotsHoldAndBlendIntoTheNext) {
  List({0, 10}, 1, 1);
  Wait(1);
  EXPECT_FLOAT_EQ(X(), 0);
  Wait(0.55f);
  // Half of the blend from 0 to 10 is 5, and the field of view, 40 + x, follows as 45.
  EXPECT_NEAR(X(), 5, 0.1f);
  EXPECT_NEAR(m_camera.fieldOfView, 45, 0.1f);
  Wait(3);
  EXPECT_FLOAT_EQ(X(), 10);
}

TEST_F(Rigs, TheListEnabledLastIsLiveUnlessOneIsAlone) {
  auto &first = List({1}, 0, 0), &second = List({2}, 0, 0);
  Wait(0.05f);
  EXPECT_FLOAT_EQ(X(), 2);
  // Off and on again makes the first list the latest.
  first.SetEnabled(false);
  first.SetEnabled(true);
  Wait(0.05f);
  EXPECT_FLOAT_EQ(X(), 1);
  CameraBrain::Solo() = second;
  Wait(0.05f);
  EXPECT_FLOAT_EQ(X(), 2);
  // A shot looks at what its list follows.
  second.lookAt = CreateObject("scorer");
  second.lookAt->SetPosition({2, 0, -5});
  Wait(0.05f);
  EXPECT_NEAR(m_camera.GetObject().Forward().z, -1, 0.001f);
}

TEST_F(Moving, CartsStayOnTheirPath) {
  auto& cart = CreateObject("cart").Add<DollyCart>();
  cart.path = {{0, 0, 0}, {2, 0, 0}, {2, 0, 2}};
  cart.speed = 3;
  Wait(1);
  // 3 units along: 2 on the first leg and 1 on the second. After 3 seconds the cart would be at 9,
  // but the path ends at 4.
  EXPECT_NEAR(glm::distance(cart.GetObject().Position(), Vec3(2, 0, 1)), 0, 0.01f);
  Wait(2);
  EXPECT_NEAR(glm::distance(cart.GetObject().Position(), Vec3(2, 0, 2)), 0, 0.001f);
}

}  // namespace
}  // namespace engine
