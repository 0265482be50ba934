/*
 * Looks up the workspace contract of a client and renders its children with it, or an empty state
 * if there is none. ReadView gets the read of the contracts and a function for the content, so the
 * choice between the two is made only when it calls that function.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import type { ClientContract } from '@/lib/contract-name';
import { EndsWithContractContext } from '@/lib/editors/editor-tab-context';
import { ReadView } from './read-view';
import { EmptyState } from './ui/empty-state';

interface WithWorkspaceContractProps {
  clientId: string;
  /**
   * A function, so that the content is built only once a contract exists.
   */
  children: (contract: ClientContract) => ReactNode;
}

/** Starts afresh with every contract, so that nothing typed for one is submitted into another. */
export function WithWorkspaceContract({ clientId, children }: WithWorkspaceContractProps) {
  const { t } = useTranslation();
  const { contract, contracts } = useWorkspaceContract(clientId);
  return (
    <ReadView read={contracts}>
      {() =>
        contract ? (
          <EndsWithContractContext key={`${clientId}:${contract.id}`} value>
            {children(contract)}
          </EndsWithContractContext>
        ) : (
          <EmptyState icon="file-signature" title={t('common.noContract')} />
        )
      }
    </ReadView>
  );
}
