/*
 * Tests that drafts of templates and assigned programs survive tabs, windows, reloads and
 * colleagues' saves. The stubs play the server and the main process: they keep records and drafts
 * in closures, raise a revision with each accepted write and refuse stale ones. Two tests run
 * random histories through the real hooks and compare the outcome with a simple model of what was
 * typed. A window learns of a change through a rerender, an invalidated cache or an announcement,
 * so the order of these steps is what is being tested.
 */
import type {
  StudioInput,
  StudioInstanceRecord,
  StudioLocalDraft,
  StudioLocalInstanceDraft,
  StudioTemplateRecord,
} from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { act, renderHook, waitFor } from '@testing-library/react';
import fc from 'fast-check';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { isSameContent, shelfItemOf } from '../lib/studio-shelf';
import { useInstanceEditor } from './use-instance-editor';
import { useStudioLocalInstance, useStudioRefresh } from './use-studio-reads';
import { useTemplateEditor } from './use-template-editor';

signedIn();

const stored = { id: 'program', revision: 1, published_revision: 1, updated_at: '' } as const;

/** The same program in two tabs. */
function openTwice<Editor>(useEditor: () => Editor) {
  // Both hooks share one cache, as tabs of one window do, so a refresh makes both of them read
  // again.
  const { cache, wrapper } = withCache();
  const open = () => renderHook(useEditor, { wrapper }).result;
  return { here: open(), there: open(), refresh: () => act(() => cache.invalidateQueries()) };
}

/** Local data that keep the edit of an assigned program. */
function keepEdits(members: Record<string, unknown> = {}) {
  // An object rather than a plain variable, so that a test's own stubs can read and replace the
  // edit that these stubs keep.
  const kept: { edit: StudioLocalInstanceDraft | null } = { edit: null };
  stubBridge({
    programStudioPending: async () => ok([]),
    programStudioLocalInstanceDraft: async () => ok(kept.edit),
    programStudioSaveLocalInstance: async (
      _: string,
      contract_id: string,
      { is_unsaved = true, ...edit }: StudioInput<'saveLocalInstance'>,
    ) => {
      kept.edit = { contract_id, ...edit, is_unsaved, updated_at: '' };
      return ok(null);
    },
    ...members,
  });
  return kept;
}

/** A template on the server, and the edit of it that the main process keeps for every window. */
function keepTemplate(source: StudioSource) {
  // Stays undefined until an editor first stores something, and the list of drafts is empty until
  // then.
  let draft: StudioLocalDraft | undefined;
  const versions: StudioTemplateRecord[] = [{ ...stored, status: 'published', source }];
  const latest = () => versions.at(-1) ?? { ...stored, status: 'published', source };
  // Appends a version without checking a revision or telling the listeners. Called directly, it
  // plays a colleague whose save no window has heard of yet.
  const save = (next: StudioSource) =>
    versions.push({ ...latest(), source: next, revision: latest().revision + 1 });
  const listeners = new Set<(only?: 'drafts') => void>();
  const announce = (only?: 'drafts') => {
    for (const listener of listeners) listener(only);
  };
  // Accepts a write only if it was begun on the latest revision. Publishing passes no source, so
  // it appends a version with the same content and the next number.
  const write = (expected: number, next = latest().source) => {
    if (expected !== latest().revision) return { success: false, error: 'Stale', status: 409 };
    save(next);
    const template = latest();
    const { revision } = template;
    const server = { server_source: next, server_record: template, revision };
    // A kept draft moves on to the new revision with its own source untouched. It counts as
    // unsaved only if it still differs from what the server now has.
    draft = draft && { ...draft, ...server, is_unsaved: !isSameContent(draft.source, next) };
    announce();
    return ok({ template });
  };
  stubBridge({
    onProgramStudioChanged: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    programStudioList: async () => ok([latest()]),
    programStudioDrafts: async () => ok(draft ? [draft] : []),
    programStudioPending: async () => ok([]),
    programStudioSaveLocal: async (
      _: string,
      { is_unsaved = true, source, ...begunOn }: StudioInput<'saveLocal'>,
    ) => {
      // An editor may store a draft that it began on an older revision than the kept one. The new
      // source is taken, but the newer revision and server source stay: with 3 kept and 2 sent,
      // the draft remains at 3.
      const isMoved = draft && draft.revision > begunOn.revision;
      const { revision, server_source = null } = isMoved && draft ? draft : begunOn;
      const server_record = draft?.server_record ?? null;
      draft = { source, is_unsaved, revision, server_source, server_record, updated_at: '' };
      // Tells the listeners that drafts alone have changed, whereas a server write announces
      // without a limit.
      announce('drafts');
      return ok(null);
    },
    programStudioSave: async (_: string, { expected_revision, source }: StudioInput<'save'>) =>
      write(expected_revision, source),
    programStudioPublishTemplate: async (_: string, input: StudioInput<'templateAction'>) =>
      write(input.expected_revision),
  });
  // The draft is handed out through a function because the variable is reassigned with each store.
  return { versions, latest, save, draft: () => draft };
}

it('publishes no older version of a template than another tab has saved', async () => {
  const { latest } = keepTemplate(sampleSource('program', 'Old'));
  const opened = shelfItemOf(latest());
  const { here, there, refresh } = openTwice(() => useTemplateEditor('company', opened, vi.fn()));
  await waitFor(() => expect(there.current.record).toBeDefined());
  act(() => here.current.draft.change(sampleSource('program', 'New')));
  await act(async () => here.current.save());
  await refresh();
  await act(async () => there.current.publish());
  // Revision 1 was there at first, the first tab's save made 2 and the second tab's publishing
  // made 3. Had the second tab still sent revision 1, it would have been refused and 2 would be
  // the latest.
  expect(latest()).toMatchObject({ revision: 3, source: { name: 'New' } });
});

it("goes on with another tab's unsaved edit of an assigned program", async () => {
  const initial: StudioInstanceRecord = {
    ...{ ...stored, status: 'published', template_id: 'template', client_contract_id: 'contract' },
    ...{ source: sampleSource('program'), start_date: '2026-12-28', reference_values: {} },
  };
  keepEdits();
  const at = ['company', 'contract'] as const;
  const { here, there } = openTwice(() => {
    const read = useStudioLocalInstance(...at, initial.id, initial.revision);
    const open = { scope: at[0], contractId: at[1], clientId: 'client', initial };
    return useInstanceEditor(open, read);
  });
  // Adds to the values that the editor shows at that moment and stores them at once. The second
  // tab can therefore end up with both values only if it has taken over the first one's.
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

it("keeps what is typed into an assigned program, and the value that a colleague's tests raise", async () => {
  // Who begins to hear of it can go on typing before the stored edit has been read again.
  const step = fc.constantFrom(
    ...['type', 'pause', 'undo', 'save', 'begin to hear', 'hear of it', 'reopen', 'colleague'],
  );
  const history = async (steps: readonly string[]) => {
    let saved: StudioInstanceRecord = {
      ...{ ...stored, status: 'draft', template_id: 'template', client_contract_id: 'contract' },
      ...{ source: sampleSource('program', ''), start_date: '2026-12-28' },
      reference_values: { max: 0 },
    };
    const kept = keepEdits({
      programStudioUpdateInstance: async (
        ...[, , { source, reference_values, expected_revision }]: [
          string,
          string,
          StudioInput<'updateInstance'>,
        ]
      ) => {
        const { revision } = saved;
        // The same check as on a server: a save that was begun before a colleague's is refused and
        // changes nothing.
        if (expected_revision !== revision) return { success: false, error: '', status: 409 };
        saved = { ...saved, source, reference_values, revision: revision + 1 };
        const base = { source, reference_values };
        // As the main process does it.
        const { edit } = kept;
        // An edit that was saved whole is dropped. If more has been typed since, as with "ab"
        // stored while "a" is saved, it stays and "a" becomes its new base.
        const isWhole = edit && isSameContent(edit.draft, base);
        kept.edit = isWhole || !edit ? null : { ...edit, revision: revision + 1, base };
        return ok({ instance: saved });
      },
    });
    const open = async () => {
      // Each opening gets a cache of its own, so a reopened editor knows only what the stubs have
      // kept.
      const { cache, wrapper } = withCache();
      const hook = renderHook(
        (initial: StudioInstanceRecord) => {
          const read = useStudioLocalInstance('company', 'contract', initial.id, initial.revision);
          const at = { scope: 'company', contractId: 'contract', clientId: 'client' } as const;
          return { ...useInstanceEditor({ ...at, initial }, read), isRead: read.isSuccess };
        },
        { wrapper, initialProps: saved },
      );
      // Waits for the stored edit to be read, so that no step types into an editor that doesn't
      // know it yet.
      while (!hook.result.current.isRead) await act(async () => {});
      return { ...hook, refresh: () => act(() => cache.invalidateQueries()) };
    };
    let editor = await open();
    // The model: the name that the editor should hold, and the value that the colleague has raised
    // last.
    let [typed, raised] = ['', 0];
    // Whatever the random steps were, the history ends with rereading and saving, so that the
    // final comparison can expect everything on the server.
    for (const does of [...steps, 'hear of it', 'save', 'hear of it', 'save']) {
      // Taken anew for each step, since a rerender replaces the callbacks and a reopening replaces
      // the editor.
      const { draft: content, save } = editor.result.current;
      if (does === 'type') {
        // The next letter follows from the length: after "ab" comes "c". An undo shortens the
        // text, so its letter can come again.
        typed += String.fromCharCode(97 + typed.length);
        const source = { ...content.value.source, name: typed };
        act(() => content.change({ ...content.value, source }));
      } else if (does === 'undo') {
        act(content.undo);
        // The model takes the name from the editor here, because how much one undo takes back is
        // the draft's matter.
        typed = editor.result.current.draft.value.source.name;
      } else if (does === 'save') await act(async () => save());
      else if (does === 'colleague') {
        // The colleague changes the reference value and leaves the name alone. Both sides thus
        // never touch the same value, which is why no step may end in a conflict.
        raised += 1;
        const { revision } = saved;
        saved = { ...saved, reference_values: { max: raised }, revision: revision + 1 };
      } else if (does === 'pause') await act(content.flush);
      else if (does === 'begin to hear') editor.rerender(saved);
      else if (does === 'hear of it') {
        editor.rerender(saved);
        await editor.refresh();
      } else {
        // Stores what is typed before the editor goes, since the next one can find it nowhere
        // else.
        await act(content.flush);
        editor.unmount();
        editor = await open();
      }
      expect(editor.result.current.hasConflict).toBe(false);
    }
    editor.unmount();
    expect(saved).toMatchObject({
      source: { name: typed },
      reference_values: { max: raised },
    });
  };
  // Histories that are tried on each run besides the random ones: typing on after each save, and
  // typing while a stored edit is still based on the revision before the colleague's.
  const examples: [string[]][] = [
    [['type', 'save', 'type', 'save', 'type']],
    [['type', 'pause', 'colleague', 'begin to hear', 'type']],
  ];
  const histories = fc.asyncProperty(fc.array(step, { maxLength: 7 }), history);
  await fc.assert(histories, { numRuns: 60, examples });
});

it("takes a save whose answer was lost for nobody else's", async () => {
  const [old, saved, typed] = ['Old', 'Saved', 'Typed'].map((name) =>
    sampleSource('program', name),
  );
  if (!old || !saved || !typed) throw new Error('No program');
  // The server already holds "Saved" as revision 2, while the local edit below was begun on "Old"
  // at revision 1 and says "Typed". Taken by themselves, these look like two people changing one
  // name.
  const version = { ...stored, revision: 2, status: 'draft', source: saved } as const;
  const initial = {
    ...version,
    template_id: '',
    client_contract_id: null,
    start_date: '2026-12-28',
  };
  const values = { reference_values: {} };
  const unsent = { revision: 1, is_unsaved: true, updated_at: '' };
  stubBridge({
    programStudioList: async () => ok([version]),
    programStudioDrafts: async () =>
      ok([{ ...unsent, source: typed, server_source: old, server_record: null }]),
    // The path contains the program's id, which marks its write as waiting. That tells the
    // assigned program's editor that the newer version may be its own save, so it reports no
    // conflict.
    programStudioPending: async () => ok([{ id: 'save', path: `/${version.id}` }]),
  });
  const { result } = renderHook(() => {
    const edit = { draft: { source: typed, ...values }, base: { source: old, ...values } };
    const draft = { ...unsent, contract_id: null, ...edit };
    const open = {
      scope: 'personal',
      contractId: null,
      clientId: 'trainer',
      initial: { ...initial, ...values },
    } as const;
    return {
      template: useTemplateEditor('company', shelfItemOf(version), vi.fn()),
      assigned: useInstanceEditor(open, { data: draft, dataUpdatedAt: 1 }),
    };
  }, withCache());
  // Both waits come before the check: until the draft and the pending write have been read, a
  // missing conflict would prove nothing.
  await waitFor(() => expect(result.current.template.draft.value).toEqual(typed));
  await waitFor(() => expect(result.current.assigned.isWaiting).toBe(true));
  const { template, assigned } = result.current;
  expect([template.hasConflict, assigned.hasConflict]).toEqual([false, false]);
});

it('keeps what is typed in two windows, and nothing of it replaces what a colleague has saved', async () => {
  const step = fc.record({
    at: fc.constantFrom(0, 1),
    does: fc.constantFrom('type', 'publish', 'hear of it', 'colleague'),
  });
  // Leaves real time for the reads that an announcement has started, so that the next step meets
  // windows that have caught up.
  const settled = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));
  const history = async (steps: readonly { at: number; does: string }[]) => {
    const { versions, latest, save, draft } = keepTemplate(sampleSource('program', ''));
    const opened = shelfItemOf(latest());
    // Unlike two tabs, each window has its own cache, and they share only what the stubs keep.
    const windows = [0, 1].map(() => {
      const { cache, wrapper } = withCache();
      const { result, unmount } = renderHook(
        () => {
          useStudioRefresh();
          return useTemplateEditor('company', opened, vi.fn());
        },
        { wrapper },
      );
      return { editor: result, unmount, refresh: () => cache.invalidateQueries() };
    });
    await act(async () => {});
    let typed = '';
    // Gives each edit a letter of its own, whoever makes it, so that a lost one can be told. With
    // "ab" used so far, a text "a" becomes "ac" and the model "abc".
    const type = (text: string) => {
      typed += String.fromCharCode(97 + typed.length);
      return text + typed.slice(-1);
    };
    for (const { at, does } of steps) {
      // The reversed copy makes the second window the acting one and leaves the list itself in
      // order.
      const [here, there] = at ? windows.toReversed() : windows;
      if (!here || !there) throw new Error('No window');
      const { editor } = here;
      const { source } = latest();
      // Builds on the server's latest name, so a colleague's save never drops a letter by itself.
      if (does === 'colleague') save({ ...source, name: type(source.name) });
      else if (does === 'hear of it') await act(here.refresh);
      else {
        // Whoever turns to another window has saved what is typed in the first.
        await act(there.editor.current.draft.flush);
        await settled();
        // Read only after the other window's draft has arrived; an earlier value would type over
        // it.
        const { draft, hasConflict, publish } = editor.current;
        if (does === 'type')
          act(() => draft.change({ ...draft.value, name: type(draft.value.name) }));
        else if (!hasConflict) await act(publish);
      }
    }
    for (const { editor } of windows) await act(editor.current.draft.flush);
    for (const { unmount } of windows) unmount();
    const names = versions.map(({ source }) => source.name);
    // Without the first name, each index points at the predecessor: for "", "a", "ab" the pairs
    // are "a" with "" and "ab" with "a". No version may lack a letter of the one before it, while
    // their order is free.
    for (const [index, name] of names.slice(1).entries())
      expect([...name]).toEqual(expect.arrayContaining([...(names[index] ?? '')]));
    const kept = `${draft()?.source.name}${latest().source.name}`;
    expect([...kept]).toEqual(expect.arrayContaining([...typed]));
  };
  const unheard = ['type', 'colleague', 'hear of it', 'publish'] as const;
  const examples: [{ at: 0 | 1; does: (typeof unheard)[number] }[]][] = [
    [unheard.map((does, index) => ({ at: index < 2 ? 0 : 1, does }))],
  ];
  const histories = fc.asyncProperty(fc.array(step, { maxLength: 6 }), history);
  await fc.assert(histories, { numRuns: 60, examples });
});
