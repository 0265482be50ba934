/*
 * Copies the notification settings from the settings store to the main process, on mount and again
 * after a change to one of them.
 */
import { useEffect } from 'react';
import { ipc } from '@/lib/ipc';
import { useSettingsStore } from '@/stores/settings-store';

/** Tells the main process, which decides about every banner, when the user wants to be notified. */
export function useNotificationGate(): void {
  // Each value is selected by itself, so other settings cause no render here, and the effect can
  // compare plain values.
  const enabled = useSettingsStore((state) => state.notificationsEnabled);
  const sound = useSettingsStore((state) => state.notificationSound);
  const messages = useSettingsStore((state) => state.notificationCategories.messages);
  const quietHoursEnabled = useSettingsStore((state) => state.quietHoursEnabled);
  const quietHoursFrom = useSettingsStore((state) => state.quietHoursFrom);
  const quietHoursTo = useSettingsStore((state) => state.quietHoursTo);
  useEffect(() => {
    // The whole gate is sent even if one value has changed.
    ipc.notifications.setGate({
      enabled,
      sound,
      messages,
      quietHoursEnabled,
      quietHoursFrom,
      quietHoursTo,
    });
  }, [enabled, sound, messages, quietHoursEnabled, quietHoursFrom, quietHoursTo]);
}
