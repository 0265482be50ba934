import { activeContracts } from '@shared/contracts/contract-life';
import { useHasLostClient } from '@/hooks/use-assignment';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import { useAuthStore } from '@/stores/auth-store';
import { consentVerdict } from '../lib/health-consent-state';
import { useHealthConsent } from './use-health-consent';

export type BodyAccess = 'granted' | 'notShared' | 'unknown' | 'notAssigned';

/** Height and weight need the client's consent and an active contract. */
export function useBodyAccess(clientId: string): BodyAccess {
  const isOwn = useAuthStore(({ userId }) => userId === clientId);
  const asked = isOwn ? undefined : clientId;
  const verdict = consentVerdict(useHealthConsent(asked).state, 'body');
  const contracts = useClientContracts(asked);
  const today = useLocalToday();
  const isLost = useHasLostClient(clientId);
  if (isOwn) return 'granted';
  if (isLost) return 'notAssigned';
  if (!contracts.isSuccess) return 'unknown';
  if (verdict !== 'shared') return verdict;
  return activeContracts(contracts.data, today).length > 0 ? 'granted' : 'notShared';
}
