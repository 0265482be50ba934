import type {
  StudioInput,
  StudioInstanceRecord,
  StudioLocalDraft,
  StudioLocalInstanceDraft,
  StudioTemplateRecord,
} from '@shared/programs/studio-protocol';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { shelfItemOf } from '../lib/studio-shelf';
import { useInstanceEditor } from './use-instance-editor';
import { useStudioLocalInstance } from './use-studio-reads';
import { useTemplateEditor } from './use-template-editor';

signedIn();

const stored = { id: 'program', revision: 1, published_revision: 1, updated_at: '' } as const;

/** The same program in two tabs. */
function openTwice<Editor>(useEditor: () => Editor) {
  const { cache, wrapper } = withCache();
  const open = () => renderHook(useEditor, { wrapper }).result;
  return { here: open(), there: open(), refresh: () => act(() => cache.invalidateQueries()) };
}

it('publishes no older version of a template than another tab has saved', async () => {
  let template: StudioTemplateRecord = {
    ...{ ...stored, status: 'published' },
    source: sampleSource('program', 'Old'),
  };
  const drafts: StudioLocalDraft[] = [];
  const write = ({ source = template.source }: Partial<StudioInput<'save'>>) => {
    template = { ...template, source, revision: template.revision + 1 };
    drafts[0] = { ...template, server_source: source, server_record: template, is_unsaved: false };
    return ok({ template });
  };
  stubBridge({
    programStudioList: async () => ok([template]),
    programStudioDrafts: async () => ok([...drafts]),
    programStudioPending: async () => ok([]),
    programStudioSaveLocal: async (
      _: string,
      { is_unsaved = true, ...draft }: StudioInput<'saveLocal'>,
    ) => {
      const server = { server_source: null, server_record: null };
      drafts[0] = { ...draft, ...server, is_unsaved, updated_at: '' };
      return ok(null);
    },
    programStudioSave: async (_: string, input: StudioInput<'save'>) => write(input),
    programStudioPublishTemplate: async () => write({}),
  });
  const opened = shelfItemOf(template);
  const { here, there, refresh } = openTwice(() => useTemplateEditor('company', opened, vi.fn()));
  await waitFor(() => expect(there.current.record).toBeDefined());
  act(() => here.current.draft.change(sampleSource('program', 'New')));
  await act(async () => here.current.save());
  await refresh();
  await act(async () => there.current.publish());
  expect(template).toMatchObject({ revision: 3, source: { name: 'New' } });
});

it("goes on with another tab's unsaved edit of an assigned program", async () => {
  const initial: StudioInstanceRecord = {
    ...{ ...stored, status: 'published', template_id: 'template', client_contract_id: 'contract' },
    ...{ source: sampleSource('program'), start_date: '2026-12-28', reference_values: {} },
  };
  let draft: StudioLocalInstanceDraft | null = null;
  stubBridge({
    programStudioPending: async () => ok([]),
    programStudioLocalInstanceDraft: async () => ok(draft),
    programStudioSaveLocalInstance: async (
      _: string,
      contract_id: string,
      { revision, is_unsaved = true, ...content }: StudioInput<'saveLocalInstance'>,
    ) => {
      draft = { contract_id, revision, is_unsaved, draft: content, updated_at: '' };
      return ok(draft);
    },
  });
  const at = ['company', 'contract'] as const;
  const { here, there } = openTwice(() => {
    const { data = null } = useStudioLocalInstance(...at, initial.id, initial.revision);
    return useInstanceEditor({ scope: at[0], contractId: at[1], initial }, data);
  });
  const type = async (editor: typeof here, max: number) => {
    const reference_values = { ...editor.current.draft.value.reference_values, [max]: max };
    act(() => editor.current.draft.change({ source: initial.source, reference_values }));
    await act(() => editor.current.draft.flush());
  };
  await waitFor(() => expect(there.current.draft.value).toBeDefined());
  await type(here, 120);
  await type(there, 140);
  expect(here.current.draft.value.reference_values).toEqual({ 120: 120, 140: 140 });
});
