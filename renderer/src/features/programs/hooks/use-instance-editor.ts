import type {
  StudioChangePreview,
  StudioDecision,
  StudioInstanceRecord,
  StudioScope,
} from '@shared/programs/studio-protocol';
import type { Winner } from '@shared/sdk/merge-documents';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { mergePrograms, withSaved } from '../lib/merge-programs';
import { isSameContent } from '../lib/studio-shelf';
import { sayOnlySaved, useStudioCommand } from './use-studio-command';
import { useStudioDraft } from './use-studio-draft';
import { useStudioIdentity, type useStudioLocalInstance } from './use-studio-reads';

const studio = ipc.programStudio;

export interface OpenInstance {
  scope: StudioScope;
  contractId: string | null;
  /** Whose program it is. */
  clientId: string;
  initial: StudioInstanceRecord;
}

export type StoredInstanceDraft = Pick<
  ReturnType<typeof useStudioLocalInstance>,
  'data' | 'dataUpdatedAt'
>;

export type InstanceEditor = ReturnType<typeof useInstanceEditor>;

function savedEdit({ revision, source, reference_values }: StudioInstanceRecord) {
  const content = { source, reference_values };
  return { revision, draft: content, base: content };
}

/** An open program of a client. It follows what is saved, here and elsewhere, while nothing is being typed. */
export function useInstanceEditor(
  { scope, contractId, initial }: OpenInstance,
  { data: localDraft, dataUpdatedAt }: StoredInstanceDraft,
) {
  const instance_id = initial.id;
  const [identity] = useState(useStudioIdentity(scope));
  const [{ record, readAt }, setLatest] = useState({ record: initial, readAt: 0 });
  const follow = (next: StudioInstanceRecord) => setLatest({ record: next, readAt: Date.now() });
  const { revision } = record;
  const saved = useMemo(() => savedEdit(record), [record]);
  const cache = useQueryClient();
  const { edit, clashes } = useMemo(
    // One whose edits were all taken back would hide what has been saved since.
    () => withSaved(localDraft?.is_unsaved ? localDraft : saved, saved),
    [localDraft, saved],
  );
  const store = async (draft: typeof edit.draft, begunOn: typeof edit) => {
    const { revision, base } = begunOn;
    const is_unsaved = !isSameContent(draft, saved.draft);
    const input = { instance_id, revision, base, draft, is_unsaved };
    unwrap(await studio.saveLocalInstance(scope, contractId, input, identity));
  };
  // A draft ends when the server has it all, whose new revision is about to come. Laid on a newer record,
  // it is as new as that.
  const newest = { value: edit.draft, readAt: Math.max(localDraft ? dataUpdatedAt : 0, readAt) };
  const draft = useStudioDraft(instance_id, newest, (content) => store(content, edit));
  // What is typed stays an edit of the version that it was begun on.
  if (!draft.isDirty && initial.revision > revision) follow(initial);
  const { run, send, isBusy, isWaiting } = useStudioCommand(scope, instance_id);
  const { t } = useTranslation();
  const [changes, setChanges] = useState<StudioChangePreview>();
  const isSaved = isSameContent(useDebouncedValue(draft.value, 250), saved.draft);

  /** Returns the revision that it has made. */
  async function write(
    call: (operation_id: string) => ReturnType<typeof studio.updateInstance>,
  ): Promise<number> {
    const { instance } = await send(call);
    follow(instance);
    return instance.revision;
  }

  async function save(): Promise<number> {
    await draft.flush();
    if (isSameContent(draft.value, saved.draft)) return revision;
    // What is sent may hold more than was typed here, and the stored draft goes on from it.
    await store(draft.value, edit);
    return write((operation_id) =>
      studio.updateInstance(scope, contractId, {
        operation_id,
        instance_id,
        expected_revision: revision,
        ...draft.value,
      }),
    );
  }

  return {
    draft,
    /** What a write has answered is in the list only a moment later. */
    record: revision > initial.revision ? record : initial,
    isBusy,
    isWaiting,
    isSaved,
    /** Somebody else has saved other values for what was changed here. */
    hasConflict: !isWaiting && clashes.length > 0,
    clashes,
    /** What only one of both has changed stays either way. */
    resolve: (winner: Winner) =>
      run(async () => {
        await draft.flush();
        await store(mergePrograms(draft.value, edit.base, saved.draft, winner), saved);
        await refreshReads(cache, [queryKeys.programStudio.drafts()]);
      }),
    save: () => run(save),
    changes,
    askToPublish: () =>
      run(async () =>
        setChanges(
          unwrap(await studio.previewInstance(scope, contractId, { instance_id, ...draft.value })),
        ),
      ),
    cancelPublish: () => setChanges(undefined),
    publish: () =>
      run(async () => {
        setChanges(undefined);
        const expected_revision = await save().catch(sayOnlySaved);
        await write((operation_id) =>
          studio.publishInstance(scope, contractId, {
            operation_id,
            instance_id,
            expected_revision,
          }),
        );
      }),
    review: (offered: StudioDecision, verdict: 'accepted' | 'dismissed') =>
      run(async () => {
        const decision_id = offered.id;
        await save().catch(sayOnlySaved);
        if (verdict === 'accepted') {
          // It starts from the stored reference, which this save or a colleague's may have changed.
          const latest = await studio.decisions(scope, contractId, instance_id);
          if (
            latest.success &&
            latest.data?.find(({ id }) => id === decision_id)?.to !== offered.to
          ) {
            toast.info(t('programStudio.decisionChanged'));
            await refreshReads(cache, [queryKeys.programStudio.all()]);
            return;
          }
        }
        await write((operation_id) =>
          studio.reviewDecision(scope, contractId, {
            operation_id,
            instance_id,
            decision_id,
            verdict,
          }),
        );
      }),
  };
}
