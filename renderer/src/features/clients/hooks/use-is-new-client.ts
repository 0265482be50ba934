import { isClosed } from '@shared/contracts/contract-changes';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { useContractAssignments } from '@/features/admin/hooks/use-company-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import type { ClientContract } from '@/lib/contract-name';
import { useAuthStore } from '@/stores/auth-store';
import { contractScope } from '@/stores/client-detail-ui-store';
import { useSetupDecisionsStore } from '../lib/setup-decisions-store';

const NEW_FOR_DAYS = 14;

/**
 * Whether setting the client up comes first: while the contract is being prepared, and for its trainers
 * also in its first two weeks, until the guide is finished. Others only look in.
 */
export function useIsNewClient(clientId: string, contract: ClientContract | null): boolean {
  const { userId } = useAuthStore();
  const { today } = useClientDay(clientId);
  const scope = contractScope(useCompanyId(), contract?.id ?? clientId);
  const isSetUp = useSetupDecisionsStore(({ byScope }) => byScope[scope]?.completed ?? false);
  const firstDay = dateOnly(contract?.start_date);
  const hasJustBegun = firstDay !== null && today < addDays(firstDay, NEW_FOR_DAYS);
  const { data: trainers = [] } = useContractAssignments(hasJustBegun ? contract?.id : null);
  if (!contract || isSetUp || isClosed(contract)) return false;
  const coaches = trainers.some(({ trainer_id }) => trainer_id === userId);
  return contract.status === 'pending' || (hasJustBegun && coaches);
}
