import type { StudioScope, StudioTemplateRecord } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import { useState } from 'react';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { i18n } from '@/i18n';
import { ipc, unwrap } from '@/lib/ipc';
import {
  isSameContent,
  newShelfItem,
  relationToServer,
  type ShelfItem,
  shelfItemOf,
} from '../lib/studio-shelf';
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
  const [identity] = useState(useStudioIdentity(scope));
  const { items, drafts } = useStudioShelf(scope);
  const [base, setBase] = useState(opened.base);
  const newest = items.find(({ source }) => source.id === id);
  const record = newest?.record;

  async function saveLocal(content: StudioSource): Promise<void> {
    const is_unsaved = !isSameContent(content, base.source);
    const { revision } = base;
    unwrap(await studio.saveLocal(scope, { source: content, revision, is_unsaved }, identity));
  }
  const draft = useStudioDraft(id, opened.source, newest?.source, saveLocal);
  const source = draft.value;
  const [shown, setShown] = useState(source);
  if (shown !== source) {
    setShown(source);
    // What another tab has typed was begun on a version of its own.
    if (newest?.source === source) setBase(newest.base);
  }

  const ownRevision = drafts.data?.find((each) => each.source.id === id)?.revision ?? 0;
  const relation = relationToServer(source, base, record, ownRevision);
  if (record && relation === 'rebase') setBase(record);

  const { run, send, isBusy, isWaiting } = useStudioCommand(scope, id);

  function confirm({ template }: { template: StudioTemplateRecord }): number {
    setBase(template);
    return template.revision;
  }

  /** Returns the revision that holds the source. */
  async function save(): Promise<number> {
    await draft.flush();
    // The main process follows a queued write only in a stored draft.
    await saveLocal(source);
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
      confirm(
        await send((operation_id) =>
          studio[action](scope, { operation_id, expected_revision, template_id: id }),
        ),
      );
    });

  /** Either way the local version lives on as a copy. */
  const resolve = (keep: 'local' | 'server') =>
    run(async () => {
      if (!record) return;
      await draft.flush();
      const copy = {
        ...source,
        id: studioId(),
        name: i18n.t('programStudio.copyName', { name: source.name }),
      };
      unwrap(await studio.resolveLocalDraft(scope, id, copy, identity));
      await drafts.refetch();
      onOpen(keep === 'local' ? newShelfItem(copy) : shelfItemOf(record));
    });

  return {
    draft,
    record,
    revision: base.revision,
    isBusy,
    isWaiting,
    isSaved: isSameContent(useDebouncedValue(source, 250), base.source),
    hasConflict: relation === 'conflict',
    save: () => run(save),
    publish: () => saveAnd('publishTemplate'),
    archive: () => saveAnd('archiveTemplate'),
    resolve,
  };
}
