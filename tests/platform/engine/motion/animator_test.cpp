// Animators: states and transitions, what clips write, and the notices that screens wait for.

#include "platform/engine/motion/animator.h"

#include "platform/engine/content/content_folder.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Plays small XML graphs on an object made for the test and checks the current state, the
// properties that clips write and the notices they send. Most tests hand their graph to Add, which
// writes it to a file and builds a chest around it; they then set parameters, step frames and
// compare. A plain step lasts 0.1 seconds. The probes are created from XML, out of reach of the
// test, so they report through this shared log, which Add empties.
std::string g_calls;

class ChestProbe : public Component {
  // Clips call these methods by the names listed here, and the argument comes from the XML:
  // EventAnimationChestOpen(7) arrives as count 7.
  FIELDS(ChestProbe, Component, &ChestProbe::EventAnimationChestOpen, &ChestProbe::EventAnimationFinished);

 public:
  void EventAnimationChestOpen(int count) { g_calls += "open" + std::to_string(count) + " "; }
  void EventAnimationFinished() {
    g_calls += "finished ";
    // Switches the chest off from within a notice, while its animator is still at work on the
    // frame.
    SetActive(false);
  }
};

class EntryProbe : public StateBehaviour {
  FIELDS(EntryProbe, StateBehaviour, word);
  std::string word;
  // The animator has already changed state at this point, so entering Open logs "entered:Open".
  void OnStateEnter(Animator& animator) override { g_calls += word + animator.CurrentState() + " "; }
};

// Drop gives way to Rattle only when Idle is set and the clip has run once; a star leads there
// from whatever state is current. The open clip lists its event at 0.8 before the one at 0.3, so
// the order of the notices must come from their times.
constexpr std::string_view kChest = R"xml(<AnimatorGraph>
    <parameter name="Idle" kind="bool"/> <parameter name="Bump" kind="trigger"/> <parameter name="Open" kind="trigger"/>
    <layer>
      <state name="Drop" clip="drop"/>
      <state name="Rattle" clip="rattle" loop="true"/> <state name="Bump" clip="bump"/>
      <state name="Open" clip="open"><EntryProbe word="entered:"/></state>
      <go from="Drop" to="Rattle" when="Idle" after="1"/>
      <go from="*" to="Bump" when="Bump"/> <go from="Bump" to="Rattle" after="1"/> <go from="*" to="Open" when="Open"/>
    </layer>
    <clip name="open" length="0.8">
      <track object="Lid" property="turn" keys="0:0,0,0 0.3:0,0,12 0.8:0,0,110" ease="OutBack"/>
      <event at="0.8" call="EventAnimationFinished"/> <event at="0.3" call="EventAnimationChestOpen(7)"/>
    </clip>
    <clip name="drop" length="0.4"> <track object="." property="place" keys="0:0,900,0 0.4:0,0,0"/> </clip>
    <clip name="rattle" length="0.6"> <track object="." property="turn" keys="0:-2 0.3:2 0.6:-2"/> </clip>
    <clip name="bump" length="0.2"> <track object="." property="scale" keys="0:1,1,1 0.1:1.06,0.94,1 0.2:1"/> </clip>
  </AnimatorGraph>)xml";

class Animation : public ContentFolder {
 protected:
  // The parts become children of the chest. The returned animator belongs to m_object, so a second
  // call would replace the chest it lives on.
  Animator& Add(std::string_view graph, std::string_view parts = {}) {
    g_calls.clear();
    Write("graph.xml", graph);
    std::string object = R"(<object name="Chest" place="0 0 0"><ChestProbe/><Animator graph="graph"/>)";
    m_object = Made(object + std::string(parts) + "</object>");
    return *m_object->Get<Animator>();
  }
  Ref<Object> m_object;
};

TEST_F(Animation, AChestDropsRattlesAndOpens) {
  // Lid sits one level deeper than the chest's direct children, and the track must still find it
  // by its name.
  Animator& animator = Add(kChest, R"(<object name="Inner"><object name="Lid"/></object>)");
  animator.SetBool("Idle", true);
  EXPECT_EQ(animator.CurrentState(), "Drop");
  // After 0.2 of 0.4 seconds the fall from 900 is half done, at 450.
  Step(2);
  EXPECT_NEAR(m_object->LocalPosition().y, 450, 0.1);
  // One second has now passed, more than Drop's 0.4, and Idle is set. Rattle has no track for the
  // place, so the 0 from the end of Drop remains.
  Step(8);
  EXPECT_EQ(animator.CurrentState(), "Rattle");
  EXPECT_EQ(m_object->LocalPosition().y, 0);
  animator.SetTrigger("Open");
  Step(10);
  EXPECT_EQ(g_calls, "entered:Open open7 finished ");
  EXPECT_EQ(m_object->FindBelow("Lid")->LocalEuler().z, 110);
  // The transition used the trigger up; otherwise the way from every state would open the chest
  // again.
  EXPECT_FALSE(animator.GetBool("Open"));
  // Shown again, it starts anew.
  m_object->SetActive(true);
  // No frame is stepped in between: becoming active is enough to return to the first state.
  EXPECT_EQ(animator.CurrentState(), "Drop");
  EXPECT_TRUE(TakeErrors().empty());
}

TEST_F(Animation, ALongFrameSendsEachNoticeOnceAndInOrder) {
  Animator& animator = Add(kChest, R"(<object name="Lid"/>)");
  animator.Play("Open");
  // One step now lasts a whole second and passes both events and the end of the 0.8 second clip.
  Time().scale = 10;
  Step();
  EXPECT_EQ(g_calls, "entered:Open open7 finished ");
}

TEST_F(Animation, LeavesWhatItWroteToOthersAfterTheEnd) {
  Animator& animator = Add(kChest);
  Step();
  animator.Play("Bump");
  Step();
  EXPECT_FLOAT_EQ(m_object->LocalScale().x, 1.06f);
  // With speed 0 the clip stands still at its key of 0.1 seconds, and the state does not move on
  // either.
  animator.speed = 0;
  Step(5);
  EXPECT_FLOAT_EQ(m_object->LocalScale().x, 1.06f);
  animator.speed = 1;
  animator.Play("Drop");
  Step(5);
  EXPECT_EQ(m_object->LocalPosition(), Vec3(0));
  // Drop ended after 0.4 of the last 0.5 seconds, and without Idle the animator stays there. A
  // clip that is over must not write its last key again, or this move would be lost.
  m_object->SetLocalPosition({5, 0, 0});
  Step(5);
  EXPECT_EQ(m_object->LocalPosition(), Vec3(5, 0, 0));
  TakeErrors();  // the lid is not there
}

TEST_F(Animation, MixesClipsByNumbersAndStatesOverTime) {
  // Every clip holds a single place, 0, 10 or 105, so x shows directly with what weights they are
  // mixed.
  Animator& animator = Add(R"(<AnimatorGraph>
      <parameter name="Forward"/> <parameter name="Strafing"/> <parameter name="Far" kind="bool"/>
      <layer>
        <state name="Line" by="Forward" loop="true"> <motion clip="ten" at="2"/> <motion clip="zero" at="0"/> </state>
        <state name="Far" clip="far" loop="true"/>
        <state name="Plane" by="Forward Strafing">
          <motion clip="zero" at="0 0"/> <motion clip="ten" at="2 0"/> <motion clip="far" at="0 2"/>
        </state>
        <go from="Line" to="Far" when="Far Forward&gt;0.4 Strafing=0" blend="1"/>
      </layer>
      <clip name="zero" length="1"> <track property="place" keys="0:0,0,0"/> </clip>
      <clip name="ten" length="1"> <track property="place" keys="0:10,0,0"/> </clip>
      <clip name="far" length="1"> <track property="place" keys="0:105,0,0"/> </clip>
    </AnimatorGraph>)");
  animator.SetFloat("Forward", 1);
  // Forward 1 lies midway between the motions at 0 and 2, which gives (0 + 10) / 2 = 5.
  Step();
  EXPECT_FLOAT_EQ(m_object->LocalPosition().x, 5);
  animator.SetBool("Far", true);
  // Half of the one second blend from 5 to 105 has passed: 55.
  Step(5);
  EXPECT_NEAR(m_object->LocalPosition().x, 55, 0.01);
  Step(5);
  EXPECT_FLOAT_EQ(m_object->LocalPosition().x, 105);
  animator.Play("Plane");
  animator.SetFloat("Forward", 0.5f);
  Step();
  EXPECT_FLOAT_EQ(m_object->LocalPosition().x, 2.5f);
  animator.SetFloat("Strafing", 1);
  // At (0.5, 1) the weights are 0.25 for ten, 0.5 for far and 0.5 for zero. They add up to 1.25,
  // so the sum is divided by that: 55 / 1.25 = 44.
  Step();
  EXPECT_FLOAT_EQ(m_object->LocalPosition().x, (2.5f + 0.5f * 105) / 1.25f);
  EXPECT_TRUE(TakeErrors().empty());
  animator.SetTrigger("Nobody");
  // An unknown parameter is reported the first time only, so a call in each frame does not flood
  // the log.
  animator.SetTrigger("Nobody");
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Animation, AStateNamesItsTriggersAndWhatFollows) {
  Write("jump.xml", R"(<AnimatorGraph>
      <layer blend="0.1">
        <state name="Run" on="Run" clip="stride" loop="true"/>
        <state name="Jump" on="Jump Leap" clip="jump" next="Run"/>
        <state name="Fall" on="Trip" clip="jump"/>
      </layer>
      <clip name="stride" length="1"> <track property="place" keys="0:0,0,0 1:1,0,0"/> </clip>
      <clip name="jump" length="0.3"> <track property="place" keys="0:0,9,0"/> </clip>
    </AnimatorGraph>)");
  // An override without clips of its own plays the other graph as it is.
  Animator& animator = Add(R"(<AnimatorOverride graph="jump"/>)");
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("state Fall lasts until another trigger")));
  Step(4);
  // Run is already the current state, so its trigger must not start it over: x goes on from 0.4 to
  // 0.6.
  animator.SetTrigger("Run");
  Step(2);
  EXPECT_NEAR(m_object->LocalPosition().x, 0.6, 0.01) << "it keeps its stride";
  for (const char* trigger : {"Jump", "Leap"}) {
    animator.SetTrigger(trigger);
    // After 0.3 seconds the jump is still current; two frames later its next state has taken over.
    // Each round thus leaves Run behind for the following one.
    Step(3);
    EXPECT_EQ(animator.CurrentState(), "Jump");
    Step(2);
    EXPECT_EQ(animator.CurrentState(), "Run");
  }
}

TEST_F(Animation, AnOverrideKeepsTheGraphAndSwapsClips) {
  Write("chest.xml", kChest);
  Animator& animator = Add(R"(<AnimatorOverride graph="chest">
      <clip name="drop"> <track property="scale" keys="0:3"/> </clip>
    </AnimatorOverride>)");
  // Idle, Bump and Open come from the chest graph, as the override declares none.
  EXPECT_EQ(animator.Parameters().size(), 3u);
  Step();
  EXPECT_EQ(m_object->LocalScale(), Vec3(3));
  animator.Play("Rattle");
  // Rattle was not swapped and reaches its key 2 after 0.3 seconds. A single number turns about z,
  // whereas for the scale above it counts for all three axes.
  Step(3);
  EXPECT_NEAR(m_object->LocalEuler().z, 2, 0.01);
}

TEST_F(Animation, ChangesLooks) {
  Write("a.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)");
  Write("graph.xml", R"(<AnimatorGraph>
      <layer> <state name="Show" clip="show"/> </layer>
      <clip name="show">
        <track property="alpha" keys="0:0 0.2:1"/>
        <track object="Picture" property="colour" keys="0:#000000 0.2:white"/>
        <track object="Picture" property="fill" keys="0:0 0.2:1"/>
        <track object="Picture" property="sprite" sprites="a" keys="0:0"/>
        <track object="Late" property="active" keys="0:false 0.2:true"/>
        <track object="Picture" property="place" keys="0:7,8"/>
      </clip>
    </AnimatorGraph>)");
  Object& object = Made(R"(<object name="Panel" anchor="fill"><Animator graph="graph"/><CanvasGroup/>
      <object name="Picture" anchor="left bottom"><Image sprite=""/></object> <object name="Late"/></object>)");
  // Half of the 0.2 seconds: numbers and colours stand midway, but a switch such as active cannot
  // be mixed and keeps its earlier key until the next one is reached.
  Step();
  auto& image = *object.Child("Picture")->Get<Image>();
  EXPECT_FLOAT_EQ(object.Get<CanvasGroup>()->alpha, 0.5f);
  EXPECT_FLOAT_EQ(image.colour.g, 0.5f);
  EXPECT_FLOAT_EQ(image.fillAmount, 0.5f);
  EXPECT_TRUE(image.sprite);
  EXPECT_EQ(image.GetRect()->AnchoredPosition(), Vec2(7, 8));
  EXPECT_FALSE(object.Child("Late")->ActiveSelf());
  Step();
  EXPECT_TRUE(object.Child("Late")->ActiveSelf());
  EXPECT_TRUE(TakeErrors().empty());
}

TEST_F(Animation, FaultsOfAGraphAreReportedWithItsFile) {
  Add(R"(<AnimatorGraph>
      <layer> <state name="A" clip="no"/> <go from="A" to="B"/> <go from="A" to="A" when="Never"/> </layer>
      <clip name="a"> <track property="place" keys="0:1,x"/> </clip>
    </AnimatorGraph>)");
  // The four are the clip "no", the state "B", the parameter "Never" and the "x" among the
  // numbers. The animator is built all the same, as Add needs one to return.
  std::vector<std::string> errors = TakeErrors();
  EXPECT_EQ(errors.size(), 4u);
  for (const std::string& error : errors) EXPECT_NE(error.find("graph.xml:"), std::string::npos) << error;
}

}  // namespace
}  // namespace engine
