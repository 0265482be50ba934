/*
 * Saves the profile first, then updates the cached copy and the notification preferences.
 */
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { ipc, unwrap } from './ipc';

/** Writes the zone to the profile (analytics days) and to the preferences (quiet hours). */
export async function writeOwnTimezone(timezone: string): Promise<void> {
  const { userId = null, companyId = null } = useAuthStore.getState();
  const saved = unwrap(await ipc.clients.updateOwnProfile({ timezone }, { userId, companyId }));
  // The account may have changed during the save; the steps below would then touch another user's
  // data.
  if (useAuthStore.getState().userId !== userId) return;

  const { getProfile, updateProfile } = useLookupStore.getState();
  const profile = getProfile(userId ?? '');
  // `saved` comes last, so its fields win over the cached ones.
  if (profile) updateProfile({ ...profile, timezone, ...saved });
  await ipc.notifications.updatePrefs({ timezone }).catch(() => {});
}
