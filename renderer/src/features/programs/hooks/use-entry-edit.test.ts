import { compileStudioPreview } from '@shared/programs/studio-preview';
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

const open = () => renderHook(() => useEntryEdit(source, place, squat)).result;

it("opens a week on its exception, and ends each override that is the pattern's again", () => {
  const edit = open();
  expect(edit.current).toMatchObject({ scope: 'single', edited: { sets: 9, targets: { reps } } });
  act(() => edit.current.change({ sets: squat.sets }));
  expect(edit.current.result().exceptions).toEqual([{ ...exception, sets: undefined }]);
  const { targets } = edit.current.edited;
  act(() => edit.current.change({ targets: { ...targets, reps: squat.targets.reps } }));
  expect(edit.current.result().exceptions).toEqual([]);
});

it("carries what was typed into another scope, but not the week's other overrides", () => {
  const edit = open();
  act(() => edit.current.change({ sets: 7 }));
  act(() => edit.current.chooseScope('pattern'));
  expect(entriesOf(edit.current.result().blocks)[0]).toEqual({ ...squat, sets: 7 });
});

/** The third week of squats asks for 5 kg more than the 70 % with which the block begins. */
it.each([
  ['single', 'the value with which the block begins', { value: 0.7 }, 70],
  ['selected', 'the value with which the block begins', { value: 0.7 }, 70],
  ['single', 'another rounding', { round_to: 5 }, 75],
] as const)('shows in scope %s what the week asks for, and takes %s', (scope, _, typed, weight) => {
  const plain = sampleSource('program');
  const edit = renderHook(() => useEntryEdit(plain, place, squat)).result;
  act(() => edit.current.chooseScope(scope));
  const { weight_kg = reps, ...others } = edit.current.edited.targets;
  expect(weight_kg.value).toBe(0.75);
  act(() => edit.current.change({ targets: { ...others, weight_kg: { ...weight_kg, ...typed } } }));
  const { weeks } = compileStudioPreview(edit.current.result(), { start_date: '2026-10-05' });
  expect(weeks[2]?.sessions[0]?.entries[0]?.values.weight_kg).toBe(weight);
});
