import { isClosed } from '@shared/contracts/contract-changes';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import type { ClientContract } from '@/lib/contract-name';
import { contractScope } from '@/stores/client-detail-ui-store';
import { useSetupDecisionsStore } from '../lib/setup-decisions-store';

const NEW_FOR_DAYS = 14;

/** Whether setting the client up comes first: until the coach has finished it, or for two weeks. */
export function useIsNewClient(
  clientId: string,
  contract: ClientContract | null,
  canCoach: boolean,
): boolean {
  const { today } = useClientDay(clientId);
  const scope = contractScope(useCompanyId(), contract?.id ?? clientId);
  const isSetUp = useSetupDecisionsStore(({ byScope }) => byScope[scope]?.completed ?? false);
  if (!contract || isSetUp || isClosed(contract)) return false;
  if (contract.status === 'pending') return true;
  const firstDay = dateOnly(contract.start_date);
  return canCoach && firstDay !== null && today < addDays(firstDay, NEW_FOR_DAYS);
}
