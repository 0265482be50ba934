/*
 * Checks entry edits, exceptions, duplication, value formatting and the shelf of drafts against
 * one small sample program. The expected numbers rest on that sample: one entry, squat, with 5
 * repetitions, in a block whose single week is trained three times. Edits go through one helper,
 * which also checks that the source stays untouched. The sample and the excepted source are built
 * once and shared, so changing either shifts expectations in many tests.
 */
import { compileStudioPreview } from '@shared/programs/studio-preview';
import type { StudioTemplateRecord } from '@shared/programs/studio-protocol';
import type { StudioEntry, StudioSource } from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { describe, expect, it } from 'vitest';
import {
  applyStudioEntryEdit,
  resetStudioManualException,
  type StudioEditOptions,
  withExercise,
} from './studio-entry-edit';
import { studioShelf } from './studio-shelf';
import {
  entriesOf,
  isReferenceUsed,
  newStudioBlock,
  newStudioEntry,
  rebaseStudioExceptions,
  withDuplicate,
} from './studio-structure';
import { formatStudioValue, studioSnapshotPreview } from './studio-values';

const sample = sampleSource('program');
/**
 * Returns the first item and throws if there is none. Further items are not refused, and the scope
 * test needs that: its source has two entries, and the first is edited.
 */
function only<Item>([item]: readonly Item[]): Item {
  if (!item) throw new Error('An empty list');
  return item;
}
const fixed = (value: number) => ({ mode: 'fixed', value }) as const;

/**
 * Merges the changed targets into those of the first entry, so a test names only what it types.
 * The default is an edit of week 3 alone.
 */
function edit(
  source: StudioSource,
  change: Partial<StudioEntry>,
  options: Partial<StudioEditOptions>,
) {
  const squat = only(entriesOf(source.blocks));
  const edited = { ...squat, ...change, targets: { ...squat.targets, ...change.targets } };
  // Compared again after the edit, so every test that uses this helper also fails if the source
  // was mutated.
  const before = JSON.stringify(source);
  const result = applyStudioEntryEdit(source, edited, {
    ...place,
    scope: 'single',
    ...options,
  });
  expect(JSON.stringify(source)).toBe(before);
  return result;
}

/**
 * Has to be initialised before `excepted` below, which already calls `edit`.
 */
const place = { block_id: 'block', session_id: 'session', week: 3 };
const exception = { week: 3, session_id: 'session', entry_id: 'squat', targets: {} };
/**
 * The sample with one exception: 3 repetitions instead of 5 in week 3. Its sets are unchanged, so
 * the exception has none.
 */
const excepted = edit(sample, { targets: { reps: fixed(3) } }, {});

describe('an entry edit', () => {
  it("gathers one week's changes in one exception", () => {
    // The helper starts from the program's own 5 repetitions, which therefore don't count as
    // changed. The 3 of the earlier exception survive beside the new pace.
    expect(edit(excepted, { sets: 1, targets: { pace: fixed(300) } }, {}).exceptions).toEqual([
      {
        week: 3,
        session_id: 'session',
        entry_id: 'squat',
        sets: 1,
        targets: { reps: fixed(3), pace: fixed(300) },
      },
    ]);
  });

  it.each([
    ['pattern', [9, 2]],
    ['block', [9, 2]],
    ['track', [9, 9]],
  ] as const)('in scope %s gives the sets %j, and keeps other differences', (scope, sets) => {
    // Gives a second block on the same line, but with 1 repetition instead of 5. Only the copy is
    // taken from it, and the sample's own block goes in front.
    const single = edit(sample, { targets: { reps: fixed(1) } }, { scope: 'pattern' });
    const [, ...later] = withDuplicate(single, only(single.blocks)).blocks;
    const source = { ...excepted, blocks: [...sample.blocks, ...later] };
    const result = edit(source, { sets: 9 }, { scope, reset_exceptions: true });
    // The copy has another entry id and block id but the same track_id, so only the track scope
    // reaches it and gives it 9 sets as well.
    expect(entriesOf(result.blocks).map((entry) => entry.sets)).toEqual(sets);
    expect(entriesOf(result.blocks).map(({ targets }) => targets.reps?.value)).toEqual([5, 1]);
    // Each of the three scopes reaches the squat, so its exception is cleared every time.
    expect(result.exceptions).toEqual([]);
  });

  it('makes an exception for each selected week', () => {
    // The week of the place, 3, plays no part in this scope: only weeks 1 and 2 get an exception.
    const { exceptions } = edit(sample, { sets: 9 }, { scope: 'selected', selected_weeks: [1, 2] });
    expect(exceptions.map(({ week, sets }) => [week, sets])).toEqual([
      [1, 9],
      [2, 9],
    ]);
  });

  it('changes and resets no exception of another week, session or entry', () => {
    const own = { ...exception, sets: 1 };
    // Each differs from `own` in just one of the three fields that identify an exception, so a
    // comparison that skips one of them fails here.
    const [otherWeek, otherSession, otherEntry] = [
      { ...own, week: 2 },
      { ...own, session_id: 'other' },
      { ...own, entry_id: 'other' },
    ];
    const others = [otherWeek, otherSession, otherEntry];
    const source = { ...sample, exceptions: [...others, own] };
    // The changed exception is taken out and appended, so it has to be last in the source for the
    // order to match.
    expect(edit(source, { sets: 4 }, {}).exceptions).toEqual([...others, { ...own, sets: 4 }]);
    expect(edit(source, { sets: 4 }, { scope: 'pattern' }).exceptions).toEqual(source.exceptions);
    // Clearing goes by entry id alone, so the squat's exceptions in another week and another
    // session go too.
    expect(
      edit(source, { sets: 4 }, { scope: 'pattern', reset_exceptions: true }).exceptions,
    ).toEqual([otherEntry]);
    // Without a rule_id, the whole exception is removed rather than only its targets.
    expect(resetStudioManualException(source, place, 'squat').exceptions).toEqual(others);
  });

  it("lays a trainer's targets over a rule's, and a reset takes only them away", () => {
    const ofRule = { ...exception, rule_id: 'rule', targets: { weight_kg: fixed(80) } };
    const edited = edit({ ...sample, exceptions: [ofRule] }, { targets: { reps: fixed(3) } }, {});
    expect(edited.exceptions).toEqual([
      { ...ofRule, targets: { ...ofRule.targets, reps: fixed(3) }, manual_targets: ['reps'] },
    ]);
    // The manual_targets list names reps, so only that target is taken away. The list goes as
    // well, and the rule's 80 kg are back exactly as before.
    expect(resetStudioManualException(edited, place, 'squat').exceptions).toEqual([ofRule]);
  });
});

it('gives what takes the place of an exercise neither its repetitions nor its note, until it comes back', () => {
  const squat = { ...only(entriesOf(sample.blocks)), notes: 'Heels down' };
  const running = newStudioEntry('Running', undefined, 'running');
  const exchanged = withExercise(squat, squat, running);
  // Going from an exercise to an activity takes sets, targets, note and ids from what was picked.
  // The keys left as undefined don't matter to toEqual.
  expect(exchanged).toEqual(running);
  expect(withExercise(exchanged, squat, squat)).toEqual(squat);
});

// Both are activities, as the run is, so its targets are filtered rather than replaced. The pace
// goes in either case, and the distance stays only for a type that has one.
it.each([
  ['rowing', { distance_m: fixed(5000) }],
  ['yoga', {}],
])('keeps of the targets of a run what %s knows', (type, targets) => {
  const run = {
    ...newStudioEntry('Running', undefined, 'running'),
    targets: { distance_m: fixed(5000), pace: fixed(300) },
  };
  const other = newStudioEntry('Other', undefined, type);
  expect(withExercise(run, run, other).targets).toEqual(targets);
});

it('gives an exercise that comes back its own load, not that of the one between', () => {
  const squat = only(entriesOf(sample.blocks));
  const curl = withExercise(squat, squat, newStudioEntry('Curl', 'curl'));
  const typed = { ...curl, targets: { reps: fixed(12), weight_kg: fixed(15) } };
  const { weight_kg } = squat.targets;
  // The typed 12 repetitions are kept, while the curl's 15 kg are dropped and the squat's own
  // weight fills the gap.
  expect(withExercise(typed, squat, squat).targets).toEqual({ reps: fixed(12), weight_kg });
});

it('gives another exercise no share of what the client does in this one', () => {
  const share = { mode: 'reference', reference_key: 'pull-ups', value: 0.6 } as const;
  const pulls = {
    ...only(entriesOf(sample.blocks)),
    targets: { reps: share, rest_seconds: fixed(90) },
  };
  const curl = withExercise(pulls, pulls, newStudioEntry('Curl', 'curl'));
  // The share isn't a fixed target, so it goes, and nothing takes its place, because the curl
  // isn't the entry's own exercise. The rest of 90 seconds stays.
  expect(curl.targets).toEqual({ rest_seconds: fixed(90) });
});

it('moves an exception with its week, and drops it with its round', () => {
  const weeksAfter = (blocks: StudioSource['blocks']) =>
    rebaseStudioExceptions(excepted, blocks).exceptions.map(({ week }) => week);
  // Two weeks in front move the third round from week 3 to week 5. In the next line the block is
  // trained only twice, so there is no third round left.
  expect(weeksAfter([{ ...newStudioBlock(), repeat: 2 }, ...sample.blocks])).toEqual([5]);
  expect(weeksAfter(sample.blocks.map((block) => ({ ...block, repeat: 2 })))).toEqual([]);
});

// The numbers are the repetitions in training order, with the exception in each third round. A
// copied block follows as weeks 4 to 6. A copied week alternates with its original, so the third
// round is weeks 5 and 6. A copied session shares each week with its original, so both 3s fall in
// week 3.
it.each([
  ['block', only(sample.blocks), [5, 5, 3, 5, 5, 3]],
  ['week', only(only(sample.blocks).weeks), [5, 5, 5, 5, 3, 3]],
  ['session', only(only(only(sample.blocks).weeks).sessions), [5, 5, 5, 5, 3, 3]],
])('duplicates a %s together with its exceptions', (_, original, reps) => {
  const { weeks, issues } = compileStudioPreview(withDuplicate(excepted, original), {
    start_date: '2026-01-05',
  });
  const entries = weeks.flatMap(({ sessions }) => sessions.flatMap((session) => session.entries));
  expect(entries.map(({ values }) => values.reps)).toEqual(reps);
  expect(issues).toEqual([]);
});

it('duplicates a block together with the test in it', () => {
  const { blocks, rules } = withDuplicate(sample, only(sample.blocks));
  // The rule now exists twice, once for the original entry and once for the copy, in the order of
  // the blocks.
  expect(rules.map((rule) => rule.test_entry_id)).toEqual(entriesOf(blocks).map(({ id }) => id));
});

it('keeps a reference that only an exception uses', () => {
  const source = edit(
    sample,
    { targets: { power: { mode: 'reference', reference_key: 'ftp', value: 1 } } },
    {},
  );
  // The edit is for one week, so the reference stands only in an exception and not in the blocks.
  expect([isReferenceUsed(sample, 'ftp'), isReferenceUsed(source, 'ftp')]).toEqual([false, true]);
});

it('shows a swimming pace per 100 m', () =>
  expect(formatStudioValue('pace', 3000, true)).toBe('5:00 /100 m'));

it('lays only simulated entries with a place over the preview', () => {
  // Index 1 is the second week. Index 0.5 matches no week and has to be ignored.
  const entries = [1, 0.5].map((week_index) => ({
    prescription: {
      program_context: { week_index, source_entry_key: 'squat' },
      sets: [{ reps: 2, tempo: 3 }],
    },
  }));
  const base = compileStudioPreview(sample, { start_date: '2026-01-05' });
  const { weeks } = studioSnapshotPreview(
    base,
    { phases: [{ plans: [{ workouts: [{ entries }] }] }] },
    'Server',
  );
  expect(weeks[0]).toEqual(base.weeks[0]);
  // The tempo isn't a studio metric and is left out. The local values don't shine through either,
  // so reps stand alone.
  expect(weeks[1]?.sessions[0]?.entries[0]?.values).toEqual({ reps: 2 });
});

describe('a local draft', () => {
  const named = (name: string) => sampleSource('program', name);
  const record = (revision: number, name: string): StudioTemplateRecord => ({
    id: 'program',
    revision,
    source: named(name),
    status: 'draft',
    published_revision: null,
    updated_at: '',
  });

  // The server is at revision 2 and the draft started from 1. Unsaved edits over changed content
  // keep base 1, a conflict. If the content is still what the draft started from, the base moves
  // up to 2. A draft without unsaved edits gives way to the server's record.
  it.each([
    ['Edited', 'Newer', 'Edited', true],
    ['Edited', 'Saved', 'Edited', false],
    ['Saved', 'Newer', 'Newer', false],
  ])(
    '"%s" against "%s" on the server opens as "%s", in conflict: %s',
    (name, theirs, opened, isConflict) => {
      const draft = {
        source: named(name),
        revision: 1,
        server_record: record(1, 'Saved'),
        server_source: named('Saved'),
        is_unsaved: name === 'Edited',
        updated_at: '',
      };
      const { source, base } = only(studioShelf([record(2, theirs)], [draft]));
      expect([source.name, base.revision < 2]).toEqual([opened, isConflict]);
    },
  );
});
