/*
 * Reads the shared selection, uses it to query the comparison rail, then passes the rail's phases
 * back to the timeframe hook to obtain the setter.
 */
import { useClientComparisonRail } from '@/features/cockpit/hooks/use-client-activity';
import { useClientContractId } from '@/hooks/use-client-contract-id';
import { useClientTimeframe } from '@/hooks/use-client-timeframe';
import { keepPreviousData } from '@/lib/query/view-query';

/** The cockpit's own selection: a phase chosen there is the phase here, and the other way round. */
export function usePackTimeframe(clientId: string) {
  const { contractId } = useClientContractId(clientId);
  const { selection } = useClientTimeframe(contractId, null);
  const rail = useClientComparisonRail(clientId, contractId, selection, {
    placeholderData: keepPreviousData,
  });
  // Placeholder data belongs to the previous selection, so the window is null until the new answer
  // arrives. The phases returned below keep the old list meanwhile.
  const current = rail.isPlaceholderData ? undefined : rail.data;
  const { setSelection } = useClientTimeframe(contractId, current?.phases ?? null);
  return {
    selection,
    onChange: setSelection,
    phases: rail.data?.phases ?? [],
    window: current?.window ?? null,
  };
}
