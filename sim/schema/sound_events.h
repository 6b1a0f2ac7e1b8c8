/*
 * Describes the simulation's requests for sounds and crowd noise as small typed events. Each
 * passes its own type, its number and false for unsynced to EventOf, and those with a payload list
 * its members in Fields in declaration order. The numbers 40 to 45 fall in the gap that
 * unit_events.h leaves between 36 and 46.
 */
#pragma once
// Sound cues. None is synced, so that a sound plays with the tick that raises it.

#include "platform/simulation/assets.h"
#include "platform/simulation/events.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

struct EventPlaySfx : EventOf<EventPlaySfx, 40, false> {
  Sfxs clip;
  using Fields = FieldList<&EventPlaySfx::clip>;
};

struct EventPlayStinger : EventOf<EventPlayStinger, 41, false> {
  Stingers stinger;
  using Fields = FieldList<&EventPlayStinger::stinger>;
};

struct EventPlayCheer : EventOf<EventPlayCheer, 42, false> {
  std::uint8_t teamIdx;
  CheerSystem cheerSize;
  using Fields = FieldList<&EventPlayCheer::teamIdx, &EventPlayCheer::cheerSize>;
};

struct EventAddCrowdVolume : EventOf<EventAddCrowdVolume, 43, false> {
  CrowdEvents event;
  std::uint8_t teamIdx;
  using Fields = FieldList<&EventAddCrowdVolume::event, &EventAddCrowdVolume::teamIdx>;
};

struct EventPlayVO : EventOf<EventPlayVO, 44, false> {
  VOContainers vo;
  using Fields = FieldList<&EventPlayVO::vo>;
};

// Has no payload, so it lists no Fields.
struct EventResetCrowdVolume : EventOf<EventResetCrowdVolume, 45, false> {};

}  // namespace Kalvon::ZarnVorda
