import { type ReactNode, useContext, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { useHasLostClient } from '@/hooks/use-assignment';
import { type Editor, editorsOfTabs, holdsDraft } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';

/**
 * Once the trainer has lost the client, how many drafts the surrounding tab had to drop, since the
 * server takes none of them any more. Null until then.
 */
export function useLostDrafts(clientId: string): number | null {
  const isLost = useHasLostClient(clientId);
  const tabId = useContext(EditorTabContext) ?? '';
  const [drafts, setDrafts] = useState<readonly Editor[] | null>(null);
  // While rendering, since this very render closes the editors.
  if (isLost !== (drafts !== null))
    setDrafts(isLost ? editorsOfTabs([tabId]).filter(holdsDraft) : null);
  // Otherwise each would still try to save, and report that it can't.
  useLayoutEffect(() => {
    for (const { recovery } of drafts ?? []) recovery?.discard();
  }, [drafts]);
  return drafts?.length ?? null;
}

export function LostClient({ drafts }: { drafts: number }) {
  const { t } = useTranslation();
  return (
    <EmptyState
      icon="user-minus"
      title={t('clients.notAssigned')}
      description={t(drafts > 0 ? 'clients.notAssignedDraft' : 'clients.notAssignedBody')}
      className="pt-24"
    />
  );
}

/** Takes a client's records off the screen once the trainer has lost the client. */
export function ClientAccess({ clientId, children }: { clientId: string; children: ReactNode }) {
  const lostDrafts = useLostDrafts(clientId);
  return lostDrafts === null ? children : <LostClient drafts={lostDrafts} />;
}
