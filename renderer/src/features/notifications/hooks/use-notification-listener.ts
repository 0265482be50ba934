/*
 * Runs a notification listener for as long as a user is signed in, and gives it a way to refresh
 * the intake queries.
 */
import { useEffect } from 'react';
import { intakeKeys } from '@/lib/query/keys/intake-keys';
import { useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { NotificationListener } from '../lib/notification-listener';

/** For the main window only: a second listener would double every entry. */
export function useNotificationListener(): void {
  const { userId, companyId } = useAuthStore();
  const cache = useQueryClient();
  useEffect(() => {
    if (!userId) return;
    const refreshIntake = () => void cache.invalidateQueries({ queryKey: intakeKeys.root() });
    // What start returns is the effect's cleanup, so a change of user or company ends the old
    // listener first.
    return new NotificationListener(userId, companyId, refreshIntake).start();
  }, [userId, companyId, cache]);
}
