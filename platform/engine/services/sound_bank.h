#pragma once
// The sounds of the game: clips, and the events by which the game asks for them.
//
//   <SoundBank>
//     <clip name="click" wave="triangle" notes="A5:0.03 E6:0.05" release="0.05"/>
//     <clip name="march" beat="0.25"> <track notes="( C3:2 G2 )x8"/> <track wave="noise" notes="( - C9:2 )x8"/> </clip>
//     <clip name="crowd" file="sounds/crowd.ogg"/>
//     <event name="PlayMusic" play="menu" bus="Music" loop="true">
//       <case group="MusicTrackName" is="Rampage" play="match"/>
//     </event>
//     <event name="StopMusic" stop="PlayMusic" fade="0.5"/>
//     <parameter name="MusicVolume" bus="Music" value="100"/>
//   </SoundBank>

#include <map>
#include <string>
#include <vector>

#include "platform/engine/services/audio_clip.h"

namespace engine {

class SoundBank : public DataAsset {
 public:
  struct Sound {
    std::string name;
    Asset<AudioClip> file;
    Tune tune;                // without a file
    std::vector<Tune> tunes;  // sound together with it
    float volume = 1;
    float beat = 1;  // seconds that a note of length 1 lasts
    void Describe(Fields& fields) {
      fields("name, file, wave, notes, release, volume, beat, track", name, file, tune.wave, tune.notes, tune.release,
             volume, beat, tunes);
    }
    Asset<AudioClip> clip;
  };
  struct Case {
    std::string group, is, play;  // of a state or of the object's switch
    void Describe(Fields& fields) { fields("group, is, play", group, is, play); }
  };
  struct Event {
    std::string name;
    std::string play, bus;  // a clip, unless a case holds; the first that does wins
    std::string stop;       // another event
    float fade = 0;         // seconds in which that ends
    bool loop = false;
    std::vector<Case> cases;
    void Describe(Fields& fields) {
      fields("name, play, bus, stop, fade, loop, case", name, play, bus, stop, fade, loop, cases);
    }
  };
  struct Parameter {
    std::string name, bus;
    float value = 100;
    float glide = 0;  // seconds in which the ear follows most of a change
    RECORD(name, bus, value, glide)
  };

  void Describe(Fields& fields) override { fields("clip, event, parameter", sounds, events, parameters); }
  void OnLoaded() override;

  const Event* FindEvent(std::string_view event) const;
  const Sound* FindSound(std::string_view sound) const;
  bool HasCaseOf(std::string_view group) const;

  std::vector<Sound> sounds;
  std::vector<Event> events;
  std::vector<Parameter> parameters;

 private:
  static const bool s_known;
};

}  // namespace engine
