import type { ComponentProps, ReactNode } from 'react';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import type { ClientContract } from '@/lib/contract-name';
import { EndsWithContractContext } from '@/lib/editors/editor-tab-context';
import { ReadView } from './read-view';
import { EmptyState } from './ui/empty-state';

interface WithWorkspaceContractProps {
  clientId: string;
  noContract: ComponentProps<typeof EmptyState>;
  children: (contract: ClientContract) => ReactNode;
}

/** Starts afresh with every contract, so that nothing typed for one is submitted into another. */
export function WithWorkspaceContract({
  clientId,
  noContract,
  children,
}: WithWorkspaceContractProps) {
  const { contract, contracts } = useWorkspaceContract(clientId);
  return (
    <ReadView read={contracts}>
      {() =>
        contract ? (
          <EndsWithContractContext key={`${clientId}:${contract.id}`} value>
            {children(contract)}
          </EndsWithContractContext>
        ) : (
          <EmptyState {...noContract} />
        )
      }
    </ReadView>
  );
}
