/*
 * Tests how an edit of one entry turns into a new program, depending on the scope that it is meant
 * for. The usual path is to render the hook on a program, a place and an entry, choose a scope,
 * change or exchange the entry, and read the new program from result(). Fixed cases pin down
 * single rules; two property tests run random series of edits, where each step starts from the
 * program that the last one gave, and compare the compiled previews before and after.
 */
import { compileStudioPreview, referencesOf, withBasis } from '@shared/programs/studio-preview';
import {
  type StudioSource,
  type StudioTarget,
  studioSourceSchema,
} from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { act, renderHook } from '@testing-library/react';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import {
  makesExceptions,
  STUDIO_EDIT_SCOPES,
  type StudioEditScope,
  studioEntryOccurrences,
} from '../lib/studio-entry-edit';
import {
  entriesOf,
  newStudioEntry,
  newStudioSession,
  withDuplicate,
  withEntries,
} from '../lib/studio-structure';
import { useEntryEdit } from './use-entry-edit';

/**
 * Week 3 is the one that the exception below belongs to, so a dialog opened here starts on that
 * exception.
 */
const place = { block_id: 'block', session_id: 'session', week: 3 };
/**
 * Also serves as the target to start from where an entry has no weight.
 */
const reps = { mode: 'fixed', value: 1 } as const;
const exception = { week: 3, session_id: 'session', entry_id: 'squat', sets: 9, targets: { reps } };
const source = { ...sampleSource('program'), exceptions: [exception] };
const [squat] = entriesOf(source.blocks);
if (!squat) throw new Error('No entry');

const open = () => renderHook(() => useEntryEdit(source, source.references, place, squat)).result;

// The exception overrides sets and repetitions. Putting the sets back leaves an exception for the
// repetitions alone; putting these back too leaves nothing to override, so the exception has to go
// as a whole.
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

// The week shows 9 sets and 1 repetition from its exception. Only the 7 sets were typed, so the
// pattern must get these and keep its own repetitions.
it("carries what was typed into another scope, but not the week's other overrides", () => {
  const edit = open();
  act(() => edit.current.change((entry) => ({ ...entry, sets: 7 })));
  act(() => edit.current.setScope('pattern'));
  expect(entriesOf(edit.current.result().blocks)[0]).toEqual({ ...squat, sets: 7 });
});

// Here the exception comes from a rule. Typing the pattern's value must win over it, which is
// checked in the compiled week 3, at index 2, and not just in the stored exceptions.
it("gives a week that a rule has changed the pattern's own value back", () => {
  const ofRule = { ...exception, rule_id: 'rule' };
  const program = { ...source, exceptions: [ofRule] };
  const { result } = renderHook(() => useEntryEdit(program, source.references, place, squat));
  const { reps: planned } = squat.targets;
  act(() =>
    result.current.change((entry) => ({ ...entry, targets: { ...entry.targets, reps: planned } })),
  );
  const { weeks } = compileStudioPreview(result.current.result(), { start_date: '2026-10-05' });
  expect(weeks[2]?.sessions[0]?.entries[0]?.values.reps).toBe(planned?.value);
});

// Three repetitions that fall by 2 a week would be 3 - 2 × 2 = -1 in week 3. The client's preview
// stops at 0, and the dialog has to open on the same number.
it('opens a week on the zero that its client has, not on repetitions below it', () => {
  const targets = { reps: { mode: 'fixed', value: 3, weekly_increment: -2 } } as const;
  const program = { ...source, exceptions: [] };
  const { result } = renderHook(() => useEntryEdit(program, [], place, { ...squat, targets }));
  act(() => result.current.setScope('single'));
  expect(result.current.edited.targets).toMatchObject({ reps: { value: 0 } });
});

it('gives a week what its dialog says, and leaves the others alone, after any history', () => {
  const reference_values = { max: 185 };
  const references = referencesOf(source, reference_values);
  // The weight of the first entry for each week. Parsing first makes the test fail as well when an
  // edit gives a program that the schema refuses.
  const weightsOf = (program: StudioSource) =>
    compileStudioPreview(studioSourceSchema.parse(program), {
      start_date: '2026-10-05',
      reference_values,
    }).weeks.map(({ sessions }) => sessions[0]?.entries[0]?.values.weight_kg);
  // One visit to the dialog: it starts in one scope and is stored in another, so that what was
  // typed has to survive the switch. A typed value of null stands for a visit that enters no
  // weight.
  const step = fc.record({
    week: fc.integer({ min: 1, max: 3 }),
    first: fc.constantFrom(...STUDIO_EDIT_SCOPES),
    last: fc.constantFrom<StudioEditScope>('single', 'selected', 'pattern'),
    isRemoved: fc.boolean(),
    key: fc.constantFrom('', 'max'),
    typed: fc.constantFrom(null, 5, 10),
  });
  fc.assert(
    fc.property(fc.array(step, { minLength: 1, maxLength: 4 }), (steps) => {
      // Carried from step to step, so that later edits meet the exceptions and patterns that
      // earlier ones left behind.
      let program = sampleSource('program');
      for (const { week, first, last, isRemoved, key, typed } of steps) {
        const [entry = squat] = entriesOf(program.blocks);
        const { result } = renderHook(() =>
          useEntryEdit(program, references, { ...place, week }, entry),
        );
        const changeWeight = (change: (target: StudioTarget) => StudioTarget) =>
          act(() =>
            result.current.change(({ targets, ...others }) => {
              const weight_kg = change(targets.weight_kg ?? reps);
              return { ...others, targets: { ...targets, weight_kg } };
            }),
          );
        act(() => result.current.setScope(first));
        changeWeight((target) => withBasis(target, key, references));
        // Takes all targets away, but only where the result can be foretold: not for the pattern,
        // and not in a week that already has an exception.
        if (isRemoved && last !== 'pattern' && !result.current.isException)
          act(() => result.current.change((latest) => ({ ...latest, targets: {} })));
        const value = typed ?? 0;
        // Read again after the steps above, so that the number is typed on the basis that the
        // dialog shows at that moment.
        const { mode = 'fixed', reference_key } = result.current.edited.targets.weight_kg ?? {};
        if (typed) changeWeight((target) => ({ ...target, mode, reference_key, value }));
        act(() => result.current.setScope(last));
        const before = weightsOf(program);
        program = result.current.result();
        // An edit of the pattern changes other weeks too, so it only adds to the history and isn't
        // checked.
        if (last === 'pattern') continue;
        // A fixed 5 is 5, while 5 on the reference is 5 × 185 = 925. Only the week of the dialog
        // may take this weight; if nothing was typed, the weights must be as before.
        const stated = value * (mode === 'fixed' ? 1 : reference_values.max);
        expect(weightsOf(program)).toEqual(typed ? before.with(week - 1, stated) : before);
      }
    }),
    { numRuns: 60 },
  );
});

it('keeps an exercise that is exchanged week by week on one line', () => {
  const week = source.blocks[0]?.weeks[0];
  if (!week) throw new Error('No week');
  // The block now has two weeks and runs three times, so an exercise on one line occurs six times.
  let program = withDuplicate({ ...source, exceptions: [] }, week);
  for (const { id } of entriesOf(program.blocks)) {
    // Looked up anew for each id, since the exchange before it gave another program.
    const entry = entriesOf(program.blocks).find((each) => each.id === id) ?? squat;
    const { result } = renderHook(() => useEntryEdit(program, [], place, entry));
    act(() => result.current.exchange(newStudioEntry('Bench press', 'bench')));
    program = result.current.result();
  }
  const [bench] = entriesOf(program.blocks);
  expect(studioEntryOccurrences(program, bench?.track_id ?? '')).toBe(6);
});

// The squat is in both blocks, and the bench press also has a session of its own in the second. In
// the first block alone, the exchanged squat may join the line of that bench press. Once the scope
// is the whole track, it would meet it within the same weeks, so it has to leave that line.
it('puts an exercise on no line that has a place in one of the weeks, also if these are chosen last', () => {
  const [block] = source.blocks;
  if (!block) throw new Error('No block');
  const bench = newStudioEntry('Bench press', 'bench');
  const { blocks } = withDuplicate(source, block);
  const program = {
    ...source,
    blocks: blocks.map((each) => ({
      ...each,
      weeks: each.weeks.map((week) => {
        const other = { ...newStudioSession(3), entries: [bench] };
        return each === blocks[1] ? { ...week, sessions: [...week.sessions, other] } : week;
      }),
    })),
  };
  const { result } = renderHook(() => useEntryEdit(program, [], place, squat));
  // The place has an exception, so the dialog opens on a single week and the scope has to be
  // widened before the exchange.
  act(() => result.current.setScope('pattern'));
  act(() => result.current.exchange(newStudioEntry('Bench press', 'bench')));
  expect(result.current.edited.track_id).toBe(bench.track_id);
  act(() => result.current.setScope('track'));
  // Just the three weeks of the second block, where the bench press was from the start.
  expect(studioEntryOccurrences(result.current.result(), bench.track_id)).toBe(3);
});

/** What the client is asked for, in the order of the calendar. */
const askedBy = (program: StudioSource) =>
  compileStudioPreview(program, { start_date: '2026-10-05' }).weeks.flatMap((week) =>
    week.sessions.flatMap(({ source_id: session_id, entries }) =>
      entries.map(({ id, exercise_id, values, exception }) => ({
        place: { block_id: week.block_id, session_id, week: week.index },
        entry: entriesOf(program.blocks).find((entry) => entry.id === id) ?? squat,
        weight: values.weight_kg ?? 0,
        exercise_id,
        exception,
      })),
    ),
  );

it('asks for a weight where it was typed alone, and for none with another exercise', () => {
  const squats = { ...sampleSource('program'), rules: [] };
  const blocks = withEntries(squats.blocks, (entry) => ({ ...entry, exercise_id: 'squat' }));
  const weeks = blocks.flatMap((block) => block.weeks);
  // The one week is doubled and then the block with it: two blocks of two weeks that run three
  // times make twelve weeks with one entry each. So a position from 0 to 11 is also the week's
  // number less one.
  const twoWeeks = weeks.reduce<StudioSource>(withDuplicate, { ...squats, blocks });
  const start = twoWeeks.blocks.reduce(withDuplicate, twoWeeks);
  const step = fc.record({
    at: fc.nat(11),
    /** Another week that is chosen, where that is possible. */
    also: fc.nat(11),
    scope: fc.constantFrom(...STUDIO_EDIT_SCOPES),
    isExchange: fc.boolean(),
  });
  fc.assert(
    fc.property(fc.array(step, { maxLength: 6 }), (steps) => {
      let program = start;
      // Remembers for which exercise each weight was typed, over all steps.
      const exerciseOf = new Map<number, string | undefined>();
      for (const [index, { at, also, isExchange, ...picked }] of steps.entries()) {
        const before = askedBy(program);
        const opened = before[at];
        if (!opened) throw new Error('No such entry');
        const { place, entry, exception } = opened;
        // An exchange is tried only in scopes that change the pattern itself, so the others give
        // way to "pattern".
        const scope = isExchange && makesExceptions(picked.scope) ? 'pattern' : picked.scope;
        // Only three names, so that an exercise can come back after another has taken its place.
        const exercise = isExchange ? `exercise ${index % 3}` : entry.exercise_id;
        // Differs at each step, so a weight in the preview tells which step it comes from.
        const typed = 1000 + index;
        exerciseOf.set(typed, exercise);
        const { result } = renderHook(() => useEntryEdit(program, source.references, place, entry));
        act(() => result.current.setScope(scope));
        // Toggling the opened week itself is left out, so it isn't part of what is tried here.
        if (also !== at) act(() => result.current.toggleWeek(also + 1));
        if (isExchange) act(() => result.current.exchange(newStudioEntry('Other', exercise)));
        act(() =>
          result.current.change((latest) => {
            const weight_kg = { mode: 'fixed', value: typed } as const;
            return { ...latest, targets: { ...latest.targets, weight_kg } };
          }),
        );
        program = result.current.result();
        for (const [position, now] of askedBy(program).entries()) {
          const then = before[position];
          const isEntry = then?.entry.id === entry.id;
          const isLine = then?.entry.track_id === entry.track_id;
          // Where the chosen scope may reach: a position, the chosen weeks of the line, the entry
          // in its pattern, the line within the block, or the whole line.
          const isMeant = {
            single: position === at,
            selected: isLine && [at, also].includes(position),
            pattern: isEntry,
            block: isLine && then.place.block_id === place.block_id,
            track: isLine,
          }[scope];
          // A weight may change only to the one just typed, and only within the scope.
          if (now.weight !== then?.weight) expect([now.weight, isMeant]).toEqual([typed, true]);
          // Holds for weights from earlier steps too: a weight that was typed for one exercise
          // must not be asked for with another.
          if (exerciseOf.has(now.weight)) expect(exerciseOf.get(now.weight)).toBe(now.exercise_id);
          // The scope is only an outer limit, so the new weight is demanded just where it is
          // certain: in each chosen week for "selected", otherwise at the opened position if no
          // exception was there before.
          const isSure = scope === 'selected' ? isMeant : position === at && !exception;
          if (isSure) expect(now.weight).toBe(typed);
        }
      }
    }),
    { numRuns: 60 },
  );
});
