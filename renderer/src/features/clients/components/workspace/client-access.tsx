import { type ContractState, selectClientContract } from '@shared/contracts/contract-life';
import { isOneOf } from '@shared/core/guards';
import { type ReactNode, useContext, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { useAssignment, useHasLostClient } from '@/hooks/use-assignment';
import { useClientContracts, useContractStates } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import { useRetained } from '@/hooks/use-retained';
import type { ClientContract } from '@/lib/contract-name';
import { type Editor, editorsOfTabs, holdsDraft } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { whereTyped } from '@/lib/editors/typed-words';
import { enumLabel } from '@/lib/enum-label';
import { useLookupStore } from '@/stores/lookup-store';
import { offerWords } from '@/stores/unsaved-words';

/**
 * Once the trainer has lost the client, offers what the surrounding tab had to drop, since the
 * server takes none of it any more. With `keepsOpen`, only what was closed thereby.
 */
export function useLostDrafts(clientId: string, isLost: boolean, keepsOpen = false): void {
  const tabId = useContext(EditorTabContext) ?? '';
  // The name may go with the client.
  const name = useRetained(useLookupStore((state) => state.getDisplayName(clientId)));
  const [drafts, setDrafts] = useState<readonly Editor[] | null>(null);
  // While rendering, since this very render closes the editors.
  if (isLost !== (drafts !== null))
    setDrafts(isLost ? editorsOfTabs([tabId]).filter(holdsDraft) : null);
  useLayoutEffect(() => {
    for (const editor of drafts ?? []) {
      if (keepsOpen && holdsDraft(editor)) continue;
      const words = editor.recovery?.getDraft();
      const whose = words && whereTyped(words, name);
      if (words) offerWords((t) => t('clients.lostDraft', { whose }), words);
      // Otherwise each would still try to save, and report that it can't.
      editor.recovery?.discard();
    }
  }, [drafts, keepsOpen, name]);
}

export function LostClient() {
  const { t } = useTranslation();
  return (
    <EmptyState
      icon="user-minus"
      title={t('clients.notAssigned')}
      description={t('clients.notAssignedBody')}
      className="pt-24"
    />
  );
}

/** Under any other, only the management plans. */
const isOpen = (state: ContractState | undefined) =>
  state === undefined || isOneOf(['active', 'upcoming', 'pending'], state);

interface NotCoachedProps {
  clientId: string;
  contract: ClientContract | null;
}

/** In place of what only those see who coach the client. */
export function NotCoached({ clientId, contract }: NotCoachedProps) {
  const { t } = useTranslation();
  const state = useContractStates(clientId).get(contract?.id ?? '');
  const status = enumLabel(t, 'contractStatus', state).toLocaleLowerCase();
  return (
    <EmptyState
      icon="lock"
      title={t('clients.workspace.emptySection')}
      description={
        isOpen(state)
          ? t('clients.workspace.notAssigned')
          : t('clients.workspace.closed', { status })
      }
      className="pt-16"
    />
  );
}

interface ClientAccessProps {
  clientId: string;
  /** What is planned under a contract closes with it; what has happened can still be read. */
  planContractId: string | undefined;
  children: ReactNode;
}

/** Takes a client's records off the screen once the trainer may no longer work with them. */
export function ClientAccess({ clientId, planContractId, children }: ClientAccessProps) {
  const isLost = useHasLostClient(clientId);
  const contracts = useClientContracts(clientId).data ?? [];
  // Not the one chosen in the workspace, where the trainer may look at another meanwhile.
  const contract = selectClientContract(contracts, useLocalToday(), planContractId);
  const { isAssigned, isKnown } = useAssignment(clientId);
  const isClosed = Boolean(planContractId) && isKnown && !isAssigned && !isOpen(contract?.status);
  useLostDrafts(clientId, isLost || isClosed);
  if (isLost) return <LostClient />;
  return isClosed ? <NotCoached clientId={clientId} contract={contract} /> : children;
}
