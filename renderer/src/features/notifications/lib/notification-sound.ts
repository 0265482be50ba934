import { isWithinQuietHours } from '@shared/notifications/notification-gate';
import { useSettingsStore } from '@/stores/settings-store';

const NOTES_HZ = [880, 1175];
const NOTE_GAP_S = 0.09;
const NOTE_LENGTH_S = 0.3;
const VOLUME = 0.06;

export function isQuietNow(): boolean {
  const { quietHoursEnabled, quietHoursFrom, quietHoursTo } = useSettingsStore.getState();
  return quietHoursEnabled && isWithinQuietHours(quietHoursFrom, quietHoursTo);
}

let audio: AudioContext | undefined;
let playsUntil = 0;

/** A short chime. Calls while it sounds add nothing, so a burst of entries chimes once. */
export function playNotificationSound({ silent = false } = {}): void {
  if (silent || !useSettingsStore.getState().notificationSound || isQuietNow()) return;
  if (Date.now() < playsUntil) return;
  playsUntil = Date.now() + 1000 * (NOTE_GAP_S + NOTE_LENGTH_S);
  audio ??= new AudioContext();
  for (const [index, frequency] of NOTES_HZ.entries()) {
    const start = audio.currentTime + index * NOTE_GAP_S;
    const tone = new OscillatorNode(audio, { frequency });
    const fade = new GainNode(audio, { gain: VOLUME });
    fade.gain.setTargetAtTime(0, start, NOTE_LENGTH_S / 5);
    tone.connect(fade).connect(audio.destination);
    tone.start(start);
    tone.stop(start + NOTE_LENGTH_S);
  }
}
