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

interface Outcome {
  /** What the server has for the field now. */
  readonly stored: Prefs | null;
  readonly error?: unknown;
}

/** The server's row of preferences. A change shows at once, in the settings store too. */
export function useNotificationPreferences() {
  const scope = useActorScope();
  const [serverPrefs, setServerPrefs] = useState<Prefs | null>(null);
  const [loading, setLoading] = useState(true);
  const waiting = useRef(new Map<string, Promise<Outcome>>());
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

  async function send(patch: Prefs): Promise<void> {
    if (scope !== currentActorScope()) throw new Error('Identity changed');
    unwrap(await ipc.notifications.updatePrefs(patch));
  }

  async function saveServerPref(patch: Prefs): Promise<boolean> {
    // With the settings, so that a switch also comes back when the row couldn't be loaded.
    const current = { ...serverPrefs, ...localSettingsToServerPrefs(useSettingsStore.getState()) };
    const undo = invertPatch(current, patch);
    show(patch);
    const field = Object.keys(patch).join();
    // After the field's earlier change: the server could otherwise apply that one last.
    const earlier = waiting.current.get(field);
    const save = (async (): Promise<Outcome> => {
      const stored = earlier ? (await earlier).stored : undo;
      return send(patch).then(
        () => ({ stored: patch }),
        (error: unknown) => ({ stored, error }),
      );
    })();
    waiting.current.set(field, save);
    const { stored, error } = await save;
    const isLatest = waiting.current.get(field) === save;
    if (isLatest) waiting.current.delete(field);
    if (!error) return true;
    if (scope !== currentActorScope()) return false;
    // A later choice stays in view until the server has responded to it.
    if (isLatest && stored) show(stored);
    reportSaveFailure();
    return false;
  }

  return { serverPrefs, loading, saveServerPref };
}
