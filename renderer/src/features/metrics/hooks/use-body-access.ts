/*
 * Decides whether the signed-in user may see a client's body data, from identity, assignment,
 * consent and contracts. All hooks run before the first return, because React needs the same hooks
 * on every render.
 */
import { showsBody } from '@shared/metrics/consent';
import { useHasLostClient } from '@/hooks/use-assignment';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import { useAuthStore } from '@/stores/auth-store';
import { useHealthConsent } from './use-health-consent';

export type BodyAccess = 'granted' | 'notShared' | 'unknown' | 'notAssigned';

export function useBodyAccess(clientId: string): BodyAccess {
  const isOwn = useAuthStore(({ userId }) => userId === clientId);
  // One's own data need no consent, so no client is passed to those reads.
  const asked = isOwn ? undefined : clientId;
  const { granted, loaded } = useHealthConsent(asked).state;
  const contracts = useClientContracts(asked);
  const today = useLocalToday();
  const isLost = useHasLostClient(clientId);
  if (isOwn) return 'granted';
  if (isLost) return 'notAssigned';
  // A failed contract read also ends here, so that a fault isn't reported as a refusal.
  if (!loaded || !contracts.isSuccess) return 'unknown';
  return showsBody(granted.has('body'), contracts.data, today) ? 'granted' : 'notShared';
}
