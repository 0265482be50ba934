/*
 * Carries a folder action from its draft to the server and puts the answer into the query cache.
 * `open` starts or closes a form, `edit` changes its draft, and `submit` sends a change, which
 * need not come from a form: a drop submits directly. On success the returned tree replaces the
 * cached one and the form closes. On failure the draft stays and `alert` explains why.
 */
import { asRecord } from '@shared/core/guards';
import type { LibraryKind } from '@shared/library/template-folders';
import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useLibraryTree } from '@/hooks/use-library-tree';
import { friendlyError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { type FolderDraft, operationOf, reportFolderOp } from '@/lib/library/folder-actions';
import { LIBRARIES } from '@/lib/library/library-kinds';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';

/** One folder action at a time: its form's draft, its submission and why it was refused. */
export function useFolderChange(kind: LibraryKind) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const actor = useAuthStore((state) => state.userId ?? '');
  const { key, refetch } = useLibraryTree(kind);
  const [draft, setDraft] = useState<FolderDraft | null>(null);
  const [alert, setAlert] = useState<string | null>(null);
  const [isSaving, setSaving] = useState(false);

  async function explain(error: unknown): Promise<string> {
    const { status, details, message } = asRecord(error);
    // Only a conflict gets a text of its own here. Without a status the request may never have
    // reached the server, so the message decides whether to report being offline.
    if (status !== 409) {
      const isOffline = !status && isTransportNoiseMessage(String(message));
      return isOffline ? t('templateFolders.offline') : friendlyError(error);
    }
    if (asRecord(details).reason === 'template_name_taken') return t('templateFolders.nameTaken');
    // The form keeps what was typed, but with the old revision it could never succeed.
    const revision = (await refetch()).data?.revision;
    // The updater works on the draft as it is after the refetch. If the form was closed meanwhile,
    // null stays null and the form does not reopen.
    if (revision !== undefined) setDraft((open) => open && { ...open, revision });
    return t('templateFolders.changed');
  }

  async function submit(change: FolderDraft): Promise<void> {
    setSaving(true);
    setAlert(null);
    try {
      const response = await ipc.templateLibraries.changeFolders(kind, actor, operationOf(change));
      // A refused change throws here and ends up in `catch`, before the cache is touched. `rows`
      // is left out, as the cache entry holds only the tree.
      const { rows: _, ...tree } = unwrap(response);
      // A poll that is under way may carry the older tree.
      await cache.cancelQueries({ queryKey: key });
      cache.setQueryData(key, tree);
      const { entity } = LIBRARIES[kind];
      // Not awaited, so the form closes without waiting for the lists to reload. Kinds without an
      // `entity` have nothing to refresh.
      if (entity) void refreshReads(cache, [queryKeys.entity.all(entity)]);
      reportFolderOp(change.action);
      setDraft(null);
    } catch (error) {
      setAlert(await explain(error));
    } finally {
      setSaving(false);
    }
  }

  // Clears the alert, so a new form does not start with the refusal of the last one. `edit` leaves
  // it in place while the user types.
  function open(next: FolderDraft | null): void {
    setAlert(null);
    setDraft(next);
  }

  return { draft, alert, isSaving, open, edit: setDraft, submit };
}

export type FolderChange = ReturnType<typeof useFolderChange>;
