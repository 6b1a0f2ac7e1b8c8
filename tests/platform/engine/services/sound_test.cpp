// Sound events and plain sources, without loudspeakers.

#include "platform/engine/services/sound.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include "platform/engine/content/content_folder.h"
#include "platform/engine/services/sound_engine.h"

namespace engine {
namespace {

// Plays sound events on an engine without drawing or sound output and reads what would be heard
// from the list of playing events in SoundEngine. The fixture builds a bank in code and loads it;
// a test then posts events, sets states or parameters, lets time pass with Wait and compares
// Heard() and Playing(). This helper turns a line of notes into Notes and records a failure if it
// cannot be read. The last tests do without that fixture and check banks read from files and clips
// made from notes.
Notes Of(std::string_view text) {
  Notes notes;
  EXPECT_TRUE(FromText(text, notes));
  return notes;
}

class SoundTest : public testing::Test {
 protected:
  SoundTest() {
    auto bank = std::make_shared<SoundBank>();
    auto add = [&](std::string name, std::string_view notes) {
      bank->sounds.emplace_back().name = std::move(name);
      bank->sounds.back().tune.notes = Of(notes);
    };
    // The lengths matter: click lasts 0.2 seconds including its rest, while menu and match last 8,
    // so that a wait of 9 goes past the end of a round.
    add("click", "A5:0.1 -:0.1");
    add("menu", "C4+E4+G4:8");
    add("match", "C3:8");
    // All events are made before references to them are taken; growing the vector later would
    // leave "music" dangling.
    bank->events.resize(4);
    bank->events[0].name = "PlayClick";
    bank->events[0].play = "click";
    auto& music = bank->events[1];
    music.name = "PlayMusic";
    music.play = "menu";
    music.bus = "Music";
    music.loop = true;
    // Each case names a group, a value and a clip. An empty clip means silence, and "menu" plays
    // where no case fits.
    music.cases = {{"MusicTrackName", "Rampage", "match"}, {"MusicTrackName", "None", ""}};
    bank->events[2].name = "StopMusic";
    bank->events[2].stop = "PlayMusic";
    bank->events[2].fade = 0.5f;
    bank->events[3].name = "PlayCrowd";
    bank->events[3].play = "match";
    bank->events[3].bus = "Crowd";
    // MusicVolume starts at 50 of 100, which is why music is first heard at 0.50.
    bank->parameters = {{"MusicVolume", "Music", 50}, {"CrowdVolume", "Crowd", 100, 1}};
    // The bank does not come from a file, so this is called by hand, after everything is filled in
    // and before the bank is loaded.
    bank->OnLoaded();
    m_bank = bank;
    Sound::LoadBank(m_bank);
  }
  void Wait(double seconds) {
    // Time passes in frames of 0.1 seconds. The count is rounded, so that 0.3 gives three steps
    // whatever the floating point product is.
    for (int i = 0; i < std::lround(seconds * 10); ++i) m_engine.Step(0.1);
  }
  std::string Heard() {
    std::string heard;
    // One event can have several voices, as while one clip fades into another, so this lists
    // voices where Playing() counts events.
    for (const auto& each : SoundEngine::Get().playing) {
      for (const auto& voice : each.voices) heard += fmt::format("{}:{:.2f} ", voice->Clip()->name, voice->Level());
    }
    return heard;
  }
  int Playing() {
    std::array<std::uint32_t, 50> ids{};
    // Counts only the events on m_object, and at most as many as the array holds.
    return Sound::PlayingIds(m_object, ids);
  }
  // Stands before m_object because members are made in this order, and CreateObject needs the
  // engine; it also goes after them.
  Engine m_engine{{.drawing = Drawing::None, .sound = false}};
  Object& m_object = CreateObject("speaker");
  Asset<SoundBank> m_bank;
};

TEST_F(SoundTest, MusicFadesToTheClipOfItsStateAndStaysOneEvent) {
  std::uint32_t id = Sound::Post("PlayMusic", m_object);
  EXPECT_EQ(Sound::EventOf(id), Sound::IdOf("PlayMusic"));
  Wait(9);
  EXPECT_EQ(Heard(), "menu:0.50 ");
  Sound::SetState("MusicTrackName", "Rampage");
  Wait(0.2);
  // The change takes 0.5 seconds. After 0.2 it is two fifths done: of the level 0.50 the old clip
  // keeps 0.30 and the new one has 0.20.
  EXPECT_EQ(Heard(), "menu:0.30 match:0.20 ");
  EXPECT_EQ(Playing(), 1);
  Wait(0.4);
  EXPECT_EQ(Heard(), "match:0.50 ");
  Sound::SetState("MusicTrackName", "None");
  Wait(1);
  EXPECT_EQ(Heard(), "");
  // Silence is a state of the event and not its end: it still counts as playing and can become
  // audible again.
  EXPECT_EQ(Playing(), 1);
  // The switch of the object goes before the state set for all. No case names "Other", so the
  // event returns to its own clip, menu.
  Sound::SetSwitch("MusicTrackName", "Other", m_object);
  Sound::SetParameter("MusicVolume", 100);
  Wait(1);
  EXPECT_EQ(Heard(), "menu:1.00 ");

  // A bank that is unloaded can still stop what it plays.
  Sound::UnloadBank(m_bank);
  Sound::Post("StopMusic", m_object);
  // A stopped event is no longer counted at once, though its voice goes on fading: after 0.3 of
  // 0.5 seconds the level is 0.40.
  EXPECT_EQ(Playing(), 0);
  Wait(0.3);
  EXPECT_EQ(Heard(), "menu:0.40 ");
  Wait(0.3);
  EXPECT_EQ(Heard(), "");
  EXPECT_EQ(Sound::EventOf(id), 0u);
}

TEST_F(SoundTest, AChangeOfAGlidingParameterIsHeardLittleByLittle) {
  Sound::Post("PlayCrowd", m_object);
  Wait(0.1);
  Sound::SetParameter("CrowdVolume", 0);
  // The parameter itself has its new value at once; only the level heard follows slowly.
  EXPECT_EQ(Sound::GetParameter("CrowdVolume"), 0);
  Wait(0.1);
  EXPECT_EQ(Heard(), "match:0.80 ");
  Wait(2);
  // The levels fit a loss of one fifth in each step: 0.8 to the power of 21 is about 0.009, shown
  // as 0.01.
  EXPECT_EQ(Heard(), "match:0.01 ");
}

TEST_F(SoundTest, EventsLastAsLongAsTheirClipAndAreRecorded) {
  Sound::Post("PlayClick", m_object);
  // The bank knows neither this event nor SfxVolume. Nothing plays for them, but the log keeps
  // them in the order of the calls.
  Sound::Post("PlayNothing", m_object);
  Sound::SetParameter("SfxVolume", 80);
  EXPECT_EQ(Playing(), 1);
  Wait(0.1);
  EXPECT_EQ(Playing(), 1);
  Wait(0.1);
  EXPECT_EQ(Playing(), 0);
  EXPECT_EQ(Sound::TakeLog(), (std::vector<std::string>{"PlayClick", "PlayNothing", "SfxVolume=80"}));
}

TEST_F(SoundTest, EqualSoundsOfOneFrameAreHeardOnce) {
  const std::uint32_t id = Sound::Post("PlayClick", m_object);
  // The same event on the same object within a frame gives back the id that is already playing.
  // Another object gets a voice of its own.
  EXPECT_EQ(Sound::Post("PlayClick", m_object), id);
  Sound::Post("PlayClick", CreateObject("other"));
  EXPECT_EQ(Heard(), "click:1.00 click:1.00 ");
  Wait(0.1);
  Sound::Post("PlayClick", m_object);
  // The first click lasts 0.2 seconds and is only half over, so the new one counts beside it.
  EXPECT_EQ(Playing(), 2);

  // One that has been stopped since begins anew.
  Sound::Post("PlayMusic", m_object);
  Sound::Post("StopMusic", m_object);
  Sound::Post("PlayMusic", m_object);
  EXPECT_EQ(Playing(), 3);
}

TEST_F(SoundTest, SourcesPlayThroughTheirGroup) {
  auto& source = m_object.Add<AudioSource>();
  source.clip = m_bank->FindSound("click")->clip;
  auto mixer = std::make_shared<AudioMixer>();
  mixer->groups = {{"Music", "MusicVolume"}};
  mixer->SetFloat("MusicVolume", -20);
  // The value is in decibels: -20 gives 10 to the power of -20/20, or 0.1. At -80 the level is
  // exactly 0 and not 0.0001.
  EXPECT_FLOAT_EQ(mixer->Level("Music"), 0.1f);
  mixer->SetFloat("MusicVolume", -80);
  EXPECT_EQ(mixer->Level("Music"), 0);
  source.output = {mixer, "Music"};
  source.Play();
  // A group at level 0 does not stop its source, which runs for the length of its clip as usual.
  EXPECT_TRUE(source.Playing());
  Wait(0.2);
  EXPECT_FALSE(source.Playing());
  source.loop = true;
  source.Play();
  Wait(5);
  EXPECT_TRUE(source.Playing());
  source.SetActive(false);
  EXPECT_FALSE(source.Playing());
}

// A tenth of a second of silence, one side, 8000 samples a second.
std::string WaveFile() {
  // Writes the lowest byte first, as wave files want it: 8000 in four bytes becomes 40 1F 00 00 in
  // hexadecimal.
  auto number = [](std::uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> (8 * i));
    return text;
  };
  // In order: plain samples, one channel, samples a second, bytes a second, bytes per sample and
  // bits per sample. They must agree: 8000 times 2 is 16000.
  std::string format = number(1, 2) + number(1, 2) + number(8000, 4) + number(16000, 4) + number(2, 2) + number(16, 2);
  std::string data(1600, '\0');
  std::string chunks = "WAVEfmt " + number(16, 4) + format + "data" + number(1600, 4) + data;
  // The size counts what follows it, from "WAVE" to the last sample, so the chunks are put
  // together first.
  return "RIFF" + number(static_cast<std::uint32_t>(chunks.size()), 4) + chunks;
}

TEST_F(ContentFolder, SoundBanksNameNotesAndFiles) {
  Write("sounds/quiet.wav", WaveFile());
  Write("sounds/broken.ogg", "OggS");
  Write("sounds/empty.ogg", "");
  Write("bank.xml", R"(<SoundBank>
      <clip name="tap" wave="triangle" notes="A5:0.03 E6:0.05" release="0.05" volume="0.5"/>
      <clip name="crowd" file="sounds/quiet"/>
      <clip name="song" beat="0.5"> <track wave="saw" notes="C3:2"/> <track notes="C5+E5:2 ( - )x4"/> </clip>
      <event name="PlayMusic" play="song" bus="Music" loop="true"> <case group="State" is="Menu" play="tap"/> </event>
      <event name="PlayCrowd" play="crown"/>
      <parameter name="MusicVolume" bus="Music"/>
    </SoundBank>)");
  auto bank = Loaded<SoundBank>("bank");
  ASSERT_TRUE(bank);
  // The notes give 0.03 + 0.05 seconds; the release is not added.
  EXPECT_FLOAT_EQ(bank->FindSound("tap")->clip->Length(), 0.08f);
  EXPECT_NEAR(bank->FindSound("crowd")->clip->Length(), 0.1f, 0.001f);
  // The longest track decides: two beats and four rests of one beat are 6, at 0.5 seconds each.
  EXPECT_EQ(bank->FindSound("song")->clip->Length(), 3);
  EXPECT_TRUE(bank->HasCaseOf("State"));
  // An event with an unknown clip is reported, but the bank still loads.
  EXPECT_EQ(TakeErrors(), std::vector<std::string>{"bank.xml:1: event PlayCrowd plays the unknown clip crown"});
  EXPECT_FALSE(Loaded<AudioClip>("sounds/broken"));
  EXPECT_FALSE(Loaded<AudioClip>("sounds/empty"));
}

TEST(AudioClip, IsMadeOfNotes) {
  Notes notes;
  // Refused are, in turn, an unknown note name, a length that is no number, a bracket left open
  // and one never opened.
  EXPECT_FALSE(FromText("H4:1", notes));
  EXPECT_FALSE(FromText("A4:x", notes));
  EXPECT_FALSE(FromText("( A4", notes));
  EXPECT_FALSE(FromText("A4 )x2", notes));
  EXPECT_EQ(Of("E4 ( A4 ( - C5:2 )x2 )x3").Length(), 1 + 3 * (1 + 2 * 3));
  Tune tune{Tune::Wave::square, Of("A4:0.5 -:0.25 C#5+Eb3:0.25"), 0.01f, 1};
  auto clip = MakeClip("tune", {tune});
  EXPECT_FLOAT_EQ(clip->Length(), 1);
  const AudioClip::Samples& samples = clip->GetSamples();
  // Left and right samples alternate, so one second holds twice kRate values.
  ASSERT_EQ(samples.size(), AudioClip::kRate * 2u);
  // 440 waves a second: counted where the left side rises through zero.
  int waves = 0;
  // Steps of two stay on the left side, and kRate values cover half a second, so 220 waves are
  // expected.
  for (std::size_t i = 2; i < AudioClip::kRate; i += 2) waves += samples[i - 2] < 0 && samples[i] >= 0;
  EXPECT_NEAR(waves, 220, 2);
  // This index lies at 0.625 seconds, inside the rest from 0.5 to 0.75 and well after the short
  // release.
  EXPECT_EQ(samples[AudioClip::kRate * 5 / 4], 0);
}

}  // namespace
}  // namespace engine
