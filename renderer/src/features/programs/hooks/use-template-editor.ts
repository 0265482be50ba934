import {
  type StudioScope,
  type StudioTemplateRecord,
  studioTemplateSchema,
} from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import { useEffect, useEffectEvent, useState } from 'react';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { i18n } from '@/i18n';
import { showErrorToast } from '@/lib/feedback';
import { IpcError, ipc, unwrap } from '@/lib/ipc';
import {
  isSameContent,
  newestRecord,
  newShelfItem,
  relationToServer,
  type ShelfItem,
  shelfItemOf,
} from '../lib/studio-shelf';
import { studioId } from '../lib/studio-structure';
import { useCanReplaceEditor } from './use-can-replace-editor';
import { useStudioCommand } from './use-studio-command';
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
  const [replied, setReplied] = useState(opened.record);

  async function saveLocal(content: StudioSource): Promise<void> {
    const is_unsaved = !isSameContent(content, base.source);
    const { revision } = base;
    unwrap(await studio.saveLocal(scope, { source: content, revision, is_unsaved }, identity));
    await drafts.refetch();
  }
  const draft = useStudioDraft(id, opened.source, saveLocal);
  const source = draft.value;

  const record = newestRecord(replied, items.find((item) => item.source.id === id)?.record);
  const ownRevision = drafts.data?.find((each) => each.source.id === id)?.revision ?? 0;
  const relation = relationToServer(source, base, record, ownRevision);
  if (record && relation === 'rebase') setBase(record);
  const reload = useEffectEvent(() => record && onOpen(shelfItemOf(record)));
  const isOutdated = useCanReplaceEditor(relation === 'reload');
  useEffect(() => {
    if (isOutdated) reload();
  }, [isOutdated]);

  const { run, send, isBusy, isWaiting } = useStudioCommand(scope, id, (error) => {
    const { data: newer } = studioTemplateSchema.safeParse(
      error instanceof IpcError && error.details?.template,
    );
    setReplied((known) => newer ?? known);
    if (!newer || isSameContent(newer.source, base.source) || isSameContent(source, base.source))
      showErrorToast(error);
  });

  function confirm({ template }: { template: StudioTemplateRecord }): number {
    setReplied(template);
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
      const expected_revision = await save();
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
