/*
 * Reads the staff notification preferences and saves one switch at a time. A change goes at once
 * into the query cache and the settings store, then its request joins a queue. The answer replaces
 * the cached state, with the switches still in flight laid over it; a failure puts the old
 * position back in both places.
 */
import type { StaffNotificationPrefsResponse as StaffPrefs } from '@shared/bridge/members/notifications';
import { useRef, useState } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQueryClient } from '@/lib/query/view-query';
import { useSettingsStore } from '@/stores/settings-store';
import { reportSaveFailure } from '../lib/save-failure';
import {
  applyPendingPrefs,
  applyPrefLocally,
  currentValue,
  localCategoryFor,
} from '../lib/staff-prefs';

const KEY = queryKeys.staffNotifications.prefs();

/**
 * Keeps the local settings in step with the server's switches. A key without a local category
 * changes no category.
 */
function mirrorLocally(prefKey: string, on: boolean): void {
  const { updateSettings, notificationCategories: categories } = useSettingsStore.getState();
  const category = localCategoryFor(prefKey);
  if (category) updateSettings({ notificationCategories: { ...categories, [category]: on } });
  if (prefKey === 'promotional') updateSettings({ promotionalEnabled: on });
}

/** A switch moves at once. Requests go one at a time, since each response is the whole state. */
export function useStaffNotificationPrefs(enabled: boolean) {
  const cache = useQueryClient();
  // One map for the life of the component, changed in place so that running saves see each other's
  // keys at once. savingPrefKeys is a copy of its keys, made anew so that React renders the
  // change.
  const [inFlight] = useState(() => new Map<string, boolean>());
  const [savingPrefKeys, setSavingPrefKeys] = useState<ReadonlySet<string>>(new Set());
  const queue = useRef<Promise<unknown>>(Promise.resolve());
  const { data, error, isFetching, refetch } = useIpcQuery(
    KEY,
    () => ipc.staffNotifications.getPrefs(),
    { enabled, staleTime: 60_000, meta: { background: true } },
  );

  function show(prefKey: string, on: boolean): void {
    cache.setQueryData<StaffPrefs>(KEY, (prefs) => prefs && applyPrefLocally(prefs, prefKey, on));
    mirrorLocally(prefKey, on);
  }

  async function savePref(prefKey: string, on: boolean): Promise<boolean> {
    const before = currentValue(cache.getQueryData(KEY), prefKey);
    // Nothing is sent when the switch's present value is unknown, or while an earlier change of
    // the same switch is still being saved.
    if (before === undefined || inFlight.has(prefKey)) return false;
    const scope = currentActorScope();
    const isSameAccount = () => scope === currentActorScope();
    // A query under way would put the old position back.
    void cache.cancelQueries({ queryKey: KEY });
    show(prefKey, on);
    inFlight.set(prefKey, on);
    setSavingPrefKeys(new Set(inFlight.keys()));

    // The account is checked when the request's turn comes, not when it is queued, since it may
    // wait behind others and must not write to another account.
    const request = queue.current.then(async () =>
      isSameAccount() ? unwrap(await ipc.staffNotifications.updatePrefs({ [prefKey]: on })) : null,
    );
    // The queue goes on from a promise that can't reject; otherwise one failed request would stop
    // the later ones from being sent.
    queue.current = request.catch(() => {});
    try {
      const saved = await request;
      if (!isSameAccount()) return false;
      if (!saved) throw new Error('The response holds no preferences');
      // Taken out before the merge, so that the server's value counts for this switch. Example: A
      // and B are turned on together. The answer to A still has B off, but B is in flight and
      // stays on in view until its own answer arrives.
      inFlight.delete(prefKey);
      cache.setQueryData(KEY, applyPendingPrefs(saved, inFlight));
      return true;
    } catch {
      if (!isSameAccount()) return false;
      show(prefKey, before);
      reportSaveFailure();
      return false;
    } finally {
      // Needed for the ways out that skip the removal above, such as a failure; the switch would
      // otherwise stay disabled.
      inFlight.delete(prefKey);
      setSavingPrefKeys(new Set(inFlight.keys()));
    }
  }

  return { data, error, isFetching, refetch, savingPrefKeys, savePref };
}
