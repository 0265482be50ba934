import { sampleSource } from '@shared/programs/testing/sample-source';
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { entriesOf } from '../lib/studio-structure';
import { useEntryEdit } from './use-entry-edit';

const place = { block_id: 'block', session_id: 'session', week: 3 };
const reps = { mode: 'fixed', value: 1 } as const;
const exception = { week: 3, session_id: 'session', entry_id: 'squat', sets: 9, targets: { reps } };
const source = { ...sampleSource('program'), exceptions: [exception] };
const [squat] = entriesOf(source.blocks);
if (!squat) throw new Error('No entry');

const open = () => renderHook(() => useEntryEdit(source, source.references, place, squat)).result;

it("opens a week on its exception, and ends each override that is the pattern's again", () => {
  const edit = open();
  expect(edit.current).toMatchObject({ scope: 'single', edited: { sets: 9, targets: { reps } } });
  act(() => edit.current.change((entry) => ({ ...entry, sets: squat.sets })));
  expect(edit.current.result().exceptions).toEqual([{ ...exception, sets: undefined }]);
  const { reps: planned } = squat.targets;
  act(() =>
    edit.current.change(({ targets, ...entry }) => ({
      ...entry,
      targets: { ...targets, reps: planned },
    })),
  );
  expect(edit.current.result().exceptions).toEqual([]);
});

it("carries what was typed into another scope, but not the week's other overrides", () => {
  const edit = open();
  act(() => edit.current.change((entry) => ({ ...entry, sets: 7 })));
  act(() => edit.current.setScope('pattern'));
  expect(entriesOf(edit.current.result().blocks)[0]).toEqual({ ...squat, sets: 7 });
});
