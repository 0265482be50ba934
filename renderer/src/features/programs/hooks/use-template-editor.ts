/*
 * Runs the editor of one template: local edits, saving to the server, publishing, archiving and
 * settling a conflict. The shelf supplies the newest known version, the draft hook holds what is
 * typed, and `base` is the server version that the typing started from. Server writes carry the
 * revision they expect, so the order is fixed: store locally, save, then publish or archive with
 * the revision that the save returned. After each write the drafts are read again.
 */
import type { StudioScope, StudioTemplateRecord } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import type { Winner } from '@shared/sdk/merge-documents';
import { useState } from 'react';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { i18n } from '@/i18n';
import { ipc, unwrap } from '@/lib/ipc';
import { isSameContent, newShelfItem, type ShelfItem, shelfItemOf } from '../lib/studio-shelf';
import { studioId } from '../lib/studio-structure';
import { sayOnlySaved, useStudioCommand } from './use-studio-command';
import { useStudioDraft } from './use-studio-draft';
import { useStudioIdentity, useStudioShelf } from './use-studio-reads';

const studio = ipc.programStudio;

/** One open template. `onOpen` replaces the editor, which also empties its undo history. */
export function useTemplateEditor(
  scope: StudioScope,
  opened: ShelfItem,
  onOpen: (item: ShelfItem) => void,
) {
  const { id } = opened.source;
  // State keeps the identity of the first render, so a late local save still goes to the user and
  // company that the editor was opened for.
  const [identity] = useState(useStudioIdentity(scope));
  const { items, drafts } = useStudioShelf(scope);
  // The shelf is empty until its reads arrive and may no longer hold the item; the opened one
  // stands in.
  const newest = items.find(({ source }) => source.id === id) ?? opened;
  const { record } = newest;
  const [base, setBase] = useState(newest.base);

  async function saveLocal(content: StudioSource): Promise<void> {
    const { revision, source: server_source } = base;
    // Typing back to the server's content makes this false, although the draft is still stored.
    const is_unsaved = !isSameContent(content, server_source);
    const edit = { source: content, revision, server_source, is_unsaved };
    unwrap(await studio.saveLocal(scope, edit, identity));
  }
  const shown = { value: newest.source, readAt: drafts.dataUpdatedAt };
  const draft = useStudioDraft(id, shown, saveLocal);
  const source = draft.value;
  // What is typed stays an edit of the version that it was begun on.
  if (!draft.isDirty && base !== newest.base) setBase(newest.base);

  const { run, send, isBusy, isWaiting } = useStudioCommand(scope, id);

  /** The main process has followed the write in the stored draft. */
  async function confirm({ template }: { template: StudioTemplateRecord }): Promise<number> {
    await drafts.refetch();
    return template.revision;
  }

  /** Returns the revision that holds the source. */
  async function save(): Promise<number> {
    // The autosave may still be waiting out its delay. It is flushed before the source is stored
    // directly, so that no older content is written afterwards.
    await draft.flush();
    await saveLocal(source);
    // Unchanged content needs no server write. From revision 4, publishing then expects 4; after a
    // changed source it expects what the save answered, say 5.
    if (isSameContent(source, base.source)) return base.revision;
    return confirm(
      await send((operation_id) =>
        studio.save(scope, { operation_id, expected_revision: base.revision, source }),
      ),
    );
  }

  const saveAnd = (action: 'publishTemplate' | 'archiveTemplate') =>
    run(async () => {
      const expected_revision = await save().catch(sayOnlySaved);
      await confirm(
        await send((operation_id) =>
          studio[action](scope, { operation_id, expected_revision, template_id: id }),
        ),
      );
    });

  /** Either way the local version lives on as a copy. */
  const resolve = (winner: Winner) =>
    run(async () => {
      if (!record) return;
      await draft.flush();
      // The copy gets an id of its own, so it can't collide with the server's template. `winner`
      // decides only which of the two the editor opens next.
      const copy = {
        ...source,
        id: studioId(),
        name: i18n.t('programStudio.copyName', { name: source.name }),
      };
      unwrap(await studio.resolveLocalDraft(scope, id, copy, identity));
      await drafts.refetch();
      onOpen(winner === 'own' ? newShelfItem(copy) : shelfItemOf(record));
    });

  // `isSaved` follows typing with a delay of 250 ms. `hasConflict` compares revisions: a record at
  // 4 over a base at 3 is a conflict, unless a command is waiting.
  return {
    draft,
    record,
    isBusy,
    isWaiting,
    isSaved: isSameContent(useDebouncedValue(source, 250), base.source),
    // A newer version may be the save that waits here for its answer.
    hasConflict: !isWaiting && record !== undefined && record.revision > newest.base.revision,
    save: () => run(save),
    publish: () => saveAnd('publishTemplate'),
    archive: () => saveAnd('archiveTemplate'),
    resolve,
  };
}
