/*
 * Passes the chosen contract to a render function, or shows noContract when the contracts have
 * been read and none is chosen.
 */
import { Fragment, type ReactNode } from 'react';
import { ReadView } from '@/components/read-view';
import { useWorkspaceContract } from '../../hooks/use-client-contracts';
import type { ClientContract } from '../../lib/contract-name';

interface WithWorkspaceContractProps {
  clientId: string;
  noContract: ReactNode;
  children: (contract: ClientContract) => ReactNode;
}

/** Starts afresh with every contract, so that nothing typed for one is submitted into another. */
export function WithWorkspaceContract({
  clientId,
  noContract,
  children,
}: WithWorkspaceContractProps) {
  // The key below holds both ids: a refresh of the same contract keeps what was typed, while
  // another client or contract remounts the children.
  const { contract, contracts } = useWorkspaceContract(clientId);
  return (
    <ReadView read={contracts}>
      {() =>
        contract ? (
          <Fragment key={`${clientId}:${contract.id}`}>{children(contract)}</Fragment>
        ) : (
          noContract
        )
      }
    </ReadView>
  );
}
