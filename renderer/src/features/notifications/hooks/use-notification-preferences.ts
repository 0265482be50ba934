import { useEffect, useRef, useState } from 'react';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { dlog } from '@/lib/data-logger';
import { ipc, type ServerNotificationPrefs as Prefs, unwrap } from '@/lib/ipc';
import { useSettingsStore } from '@/stores/settings-store';
import { reportSaveFailure } from '../lib/save-failure';
import {
  applyPatch,
  invertPatch,
  localSettingsToServerPrefs,
  serverPrefsToLocalSettings,
} from '../lib/server-prefs';

function mirrorLocally(fields: Prefs): void {
  const { updateSettings, notificationCategories } = useSettingsStore.getState();
  updateSettings(serverPrefsToLocalSettings(fields, notificationCategories));
}

/** Reads the server's preferences into the settings store; null when they can't be had. */
export async function hydrateNotificationPreferences(): Promise<Prefs | null> {
  const scope = currentActorScope();
  try {
    const response = await ipc.notifications.getPrefs();
    if (!response.success || !response.data || scope !== currentActorScope()) return null;
    mirrorLocally(response.data);
    return response.data;
  } catch (error) {
    dlog.warn('[useNotificationPreferences]', 'hydrate failed', error);
    return null;
  }
}

/** The server's row of preferences. A change shows at once, in the settings store too. */
export function useNotificationPreferences() {
  const scope = useActorScope();
  const [serverPrefs, setServerPrefs] = useState<Prefs | null>(null);
  const [loading, setLoading] = useState(true);
  const lastRequests = useRef(new Map<string, Promise<unknown>>());
  useEffect(() => {
    void hydrateNotificationPreferences().then((row) => {
      setServerPrefs(row);
      setLoading(false);
    });
  }, []);

  function show(fields: Prefs): void {
    setServerPrefs((row) => applyPatch(row, fields));
    mirrorLocally(fields);
  }

  /** After the field's earlier change: the server could otherwise apply that one last. */
  async function send(patch: Prefs, earlier: Promise<unknown> | undefined): Promise<void> {
    if (earlier) await earlier.catch(() => {});
    if (scope !== currentActorScope()) throw new Error('Identity changed');
    unwrap(await ipc.notifications.updatePrefs(patch));
  }

  async function saveServerPref(patch: Prefs): Promise<boolean> {
    // With the settings, so that a switch also comes back when the row couldn't be loaded.
    const current = { ...serverPrefs, ...localSettingsToServerPrefs(useSettingsStore.getState()) };
    const undo = invertPatch(current, patch);
    show(patch);
    const field = Object.keys(patch).join();
    const request = send(patch, lastRequests.current.get(field));
    lastRequests.current.set(field, request);
    try {
      await request;
      return true;
    } catch (error) {
      if (scope !== currentActorScope()) return false;
      if (undo) show(undo);
      reportSaveFailure(error);
      return false;
    }
  }

  return { serverPrefs, loading, saveServerPref };
}
