import { type ReactNode, useContext, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { useAssignment, useHasLostClient } from '@/hooks/use-assignment';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { i18n } from '@/i18n';
import { type Editor, editorsOfTabs, holdsDraft } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { offerWords } from '@/lib/offer-words';

/**
 * Once the trainer has lost the client, offers what the surrounding tab had to drop, since the
 * server takes none of it any more.
 */
export function useLostDrafts(isLost: boolean): void {
  const tabId = useContext(EditorTabContext) ?? '';
  const [drafts, setDrafts] = useState<readonly Editor[] | null>(null);
  // While rendering, since this very render closes the editors.
  if (isLost !== (drafts !== null))
    setDrafts(isLost ? editorsOfTabs([tabId]).filter(holdsDraft) : null);
  useLayoutEffect(() => {
    for (const { recovery } of drafts ?? []) {
      const words = recovery?.getDraft();
      if (words) offerWords(i18n.t('clients.lostDraft'), words);
      // Otherwise each would still try to save, and report that it can't.
      recovery?.discard();
    }
  }, [drafts]);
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

/**
 * Takes a client's records off the screen once the trainer has lost the client, and says why
 * nothing more is to be planned once the contract is archived.
 */
export function ClientAccess({ clientId, children }: { clientId: string; children: ReactNode }) {
  const { t } = useTranslation();
  const isLost = useHasLostClient(clientId);
  useLostDrafts(isLost);
  const { contract } = useWorkspaceContract(clientId);
  const { isAssigned, isKnown } = useAssignment(clientId);
  if (isLost) return <LostClient />;
  return (
    <>
      {contract?.status === 'archived' && isKnown && !isAssigned && (
        <p role="status" className="sticky top-0 z-sticky bg-warning-surface px-6 py-2">
          {t('clients.workspace.archived')}
        </p>
      )}
      {children}
    </>
  );
}
