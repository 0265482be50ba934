/*
 * Loads and saves the company's preset of notification switches. A save sends the whole set, puts
 * the server's answer in the cache and reports success or failure to the user; the returned
 * boolean tells the caller which it was.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { showSuccessToast } from '@/lib/feedback';
import { hasStatus, ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQueryClient } from '@/lib/query/view-query';
import { reportSaveFailure } from '../lib/save-failure';
import type { Switches } from '../lib/staff-prefs';

const KEY = queryKeys.staffNotifications.companyDefaults();

/** The switches with which the company's new trainers start. */
export function useCompanyNotificationDefaults() {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const [isSaving, setSaving] = useState(false);
  const { data, error, isFetching, refetch } = useIpcQuery(
    KEY,
    () => ipc.staffNotifications.getCompanyDefaults(),
    { staleTime: 60_000, meta: { background: true } },
  );

  /** Replaces the whole preset: a key that is left out returns to the system default. */
  async function save(deviations: Switches): Promise<boolean> {
    // Noted before the request, so that an answer which arrives after a change of account neither
    // reaches the new account's cache nor shows a success message.
    const scope = currentActorScope();
    setSaving(true);
    try {
      const saved = unwrap(await ipc.staffNotifications.updateCompanyDefaults(deviations));
      if (scope !== currentActorScope()) return false;
      if (!saved) throw new Error('The response holds no preset');
      // The answer is the new preset, so the query needs no second fetch.
      cache.setQueryData(KEY, saved);
      // The staff preferences are a separate query whose entries say whether a company default
      // applies, so they are marked stale as well.
      void cache.invalidateQueries({ queryKey: queryKeys.staffNotifications.prefs() });
      showSuccessToast(t('settings.notifications.companyDefaultsSaved'));
      return true;
    } catch (failure) {
      // A refusal for lack of rights gets its own message, since trying again would not help.
      const isForbidden = hasStatus(failure, 403);
      reportSaveFailure(isForbidden ? 'companyDefaultsForbidden' : 'saveFailed');
      return false;
    } finally {
      setSaving(false);
    }
  }

  return { data, error, isFetching, refetch, isSaving, save };
}
