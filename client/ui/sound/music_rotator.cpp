/*
 * Counts a time down frame by frame once StartTimer has been called, then asks the sound manager
 * for a random song and starts the count again.
 */
#include "client/ui/sound/music_rotator.h"

#include "client/ui/sound/sound_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnMusicRotator, Component, m_defaultTime);

void ZarnMusicRotator::StartTimer() {
  m_timerIsRunning = true;
  m_timeRemaining = m_defaultTime;
}

void ZarnMusicRotator::OnFrame() {
  if (!m_timerIsRunning) return;
  // Without a sound manager the time stays used up, so the song is asked for in the first frame
  // that has one.
  if (m_timeRemaining > 0) {
    m_timeRemaining -= engine::Time().step;
  } else if (WWiseManager* sound = WWiseManager::Instance()) {
    sound->PlayMusic(WWiseManager::RandomSong(), "Menu");
    m_timeRemaining = m_defaultTime;
  }
}

}  // namespace Kalvon::ZarnVorda
