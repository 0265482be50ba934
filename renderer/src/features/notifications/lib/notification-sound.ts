import { isWithinQuietHours } from '@shared/notifications/notification-gate';
import { useSettingsStore } from '@/stores/settings-store';
import { CHIME_SECONDS, chimeWav } from './chime';

export function isQuietNow(): boolean {
  const { quietHoursEnabled, quietHoursFrom, quietHoursTo } = useSettingsStore.getState();
  return quietHoursEnabled && isWithinQuietHours(quietHoursFrom, quietHoursTo);
}

/** Not an `AudioContext`: creating one blocks the page while it opens the sound device. */
let chime: HTMLAudioElement | undefined;
let playsUntil = 0;

/** A short chime. Calls while it sounds add nothing, so a burst of entries chimes once. */
export function playNotificationSound({ silent = false } = {}): void {
  if (silent || !useSettingsStore.getState().notificationSound || isQuietNow()) return;
  if (Date.now() < playsUntil) return;
  playsUntil = Date.now() + 1000 * CHIME_SECONDS;
  chime ??= new Audio(URL.createObjectURL(new Blob([chimeWav()], { type: 'audio/wav' })));
  // Without a sound device the entry still shows.
  chime.play().catch(() => {});
}
