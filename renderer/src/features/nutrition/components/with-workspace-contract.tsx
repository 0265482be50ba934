/*
 * Hands the id of the client's workspace contract to its children, or shows what stands in the
 * way.
 */
import { Fragment, type ReactNode } from 'react';
import { ErrorState, Spinner } from '@/components/ui';
import { useWorkspaceContract } from '@/features/clients/hooks/use-client-contracts';

interface WithWorkspaceContractProps {
  clientId: string;
  noContract: ReactNode;
  children: (contractId: string) => ReactNode;
}

/** Starts afresh with every contract, so that nothing typed for one is submitted into another. */
export function WithWorkspaceContract({
  clientId,
  noContract,
  children,
}: WithWorkspaceContractProps) {
  const { contract, contracts } = useWorkspaceContract(clientId);
  // Checked before the error, so that one reported alongside a contract doesn't unmount the
  // children.
  if (contract)
    return <Fragment key={`${clientId}:${contract.id}`}>{children(contract.id)}</Fragment>;
  if (contracts.error)
    return <ErrorState variant="compact" error={contracts.error} onRetry={contracts.refetch} />;
  // Only a finished load without an error may claim that there is no contract.
  return contracts.isLoading ? <Spinner size="sm" /> : noContract;
}
