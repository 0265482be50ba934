/*
 * Tests how a local edit of a program is joined with a version saved meanwhile. A property test
 * draws random edits, shares them out between two people, reshapes one side's blocks and expects
 * the same result as making all the edits in turn. Two fixed cases cover real clashes: which names
 * are reported, and what each choice of winner keeps. All of them build on a sample program, and
 * the helpers return new content, so the shared `start` stays as it is.
 */
import { compileStudioPreview } from '@shared/programs/studio-preview';
import type { StudioEntry, StudioSource } from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import type { Winner } from '@shared/sdk/merge-documents';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { mergePrograms, withSaved } from './merge-programs';
import { applyStudioEntryEdit, exchangeEntries } from './studio-entry-edit';
import {
  entriesOf,
  newStudioBlock,
  rebaseStudioExceptions,
  standsOf,
  withDuplicate,
  withEntries,
} from './studio-structure';

type Content = Parameters<typeof mergePrograms>[0];
const fixed = (value: number) => ({ mode: 'fixed', value }) as const;

/** Two blocks of three rounds, each of two weeks. */
function program(): Content {
  const oneWeek = { ...sampleSource('program'), rules: [] };
  const weeks = oneWeek.blocks.flatMap((block) => block.weeks);
  const twoWeeks = weeks.reduce<StudioSource>(withDuplicate, oneWeek);
  const [first] = standsOf(twoWeeks.blocks, () => true);
  // With three rounds of two weeks, weeks 1 and 5 are the first week in rounds one and three. The
  // exceptions thus sit in separate rounds of the same session.
  const exceptions = [1, 5].map((week) => ({
    ...{ week, session_id: first?.session.id ?? '', entry_id: 'squat' },
    ...{ sets: 9, targets: {} },
  }));
  const source = twoWeeks.blocks.reduce(withDuplicate, { ...twoWeeks, exceptions });
  return { source, reference_values: { max: 80 } };
}
const start = program();

/** Edits that each change something else of the program. */
const ofEntry = ({ id, targets: { reps } }: StudioEntry) => {
  const edit =
    (round: number | null, change: object) =>
    ({ source, ...values }: Content): Content => {
      // The stands are looked up in the content as it is now, since a reshape may have moved the
      // weeks. `round` is an index into them, and null edits the pattern by way of the first
      // stand.
      const stands = standsOf(source.blocks, (entry) => entry.id === id);
      const stand = stands[round ?? 0];
      if (!stand) return { source, ...values };
      const edited = { ...stand.entry, ...change };
      const place = { block_id: '', session_id: stand.session.id, week: stand.number };
      const scope = round === null ? 'pattern' : 'single';
      return { ...values, source: applyStudioEntryEdit(source, edited, { ...place, scope }) };
    };
  // The single edits go to different stands (0, 2 and 1), so they don't overwrite each other.
  // `targets` is replaced as a whole, which is why the edit of the load carries the reps along.
  return [
    edit(null, { sets: 7 }),
    edit(null, { notes: 'Heels down' }),
    edit(0, { sets: 8 }),
    edit(2, { targets: { reps: fixed(1) } }),
    edit(1, { targets: { reps, weight_kg: fixed(60) } }),
  ];
};
const inSource = (change: (source: StudioSource) => StudioSource) => (content: Content) => ({
  ...content,
  source: change(content.source),
});
/**
 * Five edits for each entry, then three that touch the reference values, the name and the labels
 * of the references.
 */
const EDITS = [
  ...entriesOf(start.source.blocks).flatMap(ofEntry),
  (content: Content) => ({ ...content, reference_values: { max: 85 } }),
  inSource((source) => ({ ...source, name: 'Renamed' })),
  inSource((source) => ({
    ...source,
    references: source.references.map((each) => ({ ...each, label: 'Best squat' })),
  })),
];
/**
 * In turn: no change, a new block in front, a copy of the first week, and five repeats for each
 * block but the first. Where weeks shift, the exceptions have to be rebased, because they count
 * weeks across the blocks.
 */
const RESHAPES = [
  (source: StudioSource) => source,
  (source: StudioSource) => rebaseStudioExceptions(source, [newStudioBlock(), ...source.blocks]),
  (source: StudioSource) =>
    source.blocks[0]?.weeks[0] ? withDuplicate(source, source.blocks[0].weeks[0]) : source,
  (source: StudioSource) =>
    rebaseStudioExceptions(
      source,
      source.blocks.map((block, index) => (index ? { ...block, repeat: 5 } : block)),
    ),
].map(inSource);

/** What the client is asked for. */
const asked = ({ source, reference_values }: Content) => {
  // Compares the compiled result, not the source: the same workouts may be written with different
  // exceptions or ids. The name is added so that a renaming is compared too.
  const preview = compileStudioPreview(source, { start_date: '2026-10-05', reference_values });
  return { ...preview, name: source.name };
};

it('joins what two people have changed, in whichever weeks it now stands', () => {
  // Unique indexes keep the two sides from making the same edit, which could count as a clash.
  const edits = fc.uniqueArray(fc.nat(EDITS.length - 1), { maxLength: 6 });
  fc.assert(
    fc.property(edits, fc.nat(6), fc.nat(RESHAPES.length - 1), (numbers, split, reshape) => {
      const chosen = numbers.flatMap((number) => EDITS[number] ?? []);
      const apply = (content: Content, list: typeof EDITS) =>
        list.reduce((latest, edit) => edit(latest), content);
      // `split` may exceed the number of edits: with four edits and a split of 6, all are mine and
      // theirs is empty.
      const [mine, theirs] = [chosen.slice(0, split), chosen.slice(split)];
      const own = apply(start, [...mine, ...RESHAPES.slice(reshape, reshape + 1)]);
      const edit = { draft: own, base: start, revision: 1 };
      const latest = apply(start, theirs);
      const merged = withSaved(edit, { draft: latest, base: latest, revision: 2 });
      expect(merged.clashes).toEqual([]);
      // The expected program makes their edits on top of the reshaped one, so each must land in
      // the weeks where its exercise now stands.
      expect(asked(merged.edit.draft)).toEqual(asked(apply(own, theirs)));
    }),
    { numRuns: 200 },
  );
});

it('mixes no two loads: where both have changed one, the user chooses, and keeps the rest', () => {
  const before = { source: sampleSource('program'), reference_values: { max: 80 } };
  const withLoad = (sets: number, target: object) => ({
    ...before,
    source: {
      ...before.source,
      blocks: withEntries(before.source.blocks, (entry) => {
        const { reps, weight_kg } = entry.targets;
        // `target` is laid over the sample's load. The fixed 60 sets mode and value, but the share
        // sets only the value. Joined member by member, the two could give a fixed load of 0.8,
        // which neither side wrote.
        const load = { ...(weight_kg ?? fixed(0)), ...target };
        return { ...entry, sets, targets: { reps, weight_kg: load } };
      }),
    },
  });
  const share = { value: 0.8 };
  const edit = { draft: withLoad(5, fixed(60)), base: before, revision: 1 };
  const latest = withLoad(2, share);
  const { clashes } = withSaved(edit, { draft: latest, base: latest, revision: 2 });
  expect(clashes).toEqual(['Squat']);
  // An earlier version of the application hasn't kept what an edit was begun on.
  const empty = { name: '', references: [], blocks: [], rules: [], exceptions: [] };
  // With an empty base nothing shows which side made a change, so the winner's version has to come
  // out whole.
  const unknown = { source: { ...before.source, ...empty }, reference_values: {} };
  expect(mergePrograms(edit.draft, unknown, latest, 'own')).toEqual(edit.draft);
  expect(mergePrograms(edit.draft, unknown, latest, 'latest')).toEqual(latest);
  const merge = (winner: Winner) => mergePrograms(edit.draft, before, latest, winner);
  // When `latest` wins it supplies the load, yet the 5 sets of the edit remain. This holds only
  // while 2 is the sample's own number of sets, so that `latest` counts as not having changed it.
  expect([merge('own'), merge('latest')]).toEqual([edit.draft, withLoad(5, share)]);
});

it('names what is to be chosen, each exercise once, in whichever of its weeks', () => {
  const before = program();
  const edited = (change: (source: StudioSource) => StudioSource) => {
    const content = { ...before, source: change(before.source) };
    return { draft: content, base: before, revision: 1 };
  };
  // Both sides start from the same base. The higher revision matters: `withSaved` hands back the
  // edit untouched unless the saved revision is newer.
  const saved = (change: (source: StudioSource) => StudioSource) => ({
    ...edited(change),
    revision: 2,
  });
  const inException = (sets: number) => (source: StudioSource) => ({
    ...source,
    exceptions: source.exceptions.map((exception) => ({ ...exception, sets })),
  });
  const noted = (source: StudioSource) => ({
    ...source,
    blocks: withEntries(source.blocks, (entry) => ({ ...entry, notes: 'Heels down' })),
  });
  const exchanged = (source: StudioSource) =>
    exchangeEntries(
      source,
      () => true,
      (entry) => ({ ...entry, label: 'Lunge', exercise_id: 'lunge' }),
    );
  // First both change the sets of the same exceptions, 3 against 4; then one adds notes to an
  // exercise that the other exchanges. Several weeks are affected, but the name is expected once.
  for (const [own, others] of [
    [inException(3), inException(4)],
    [noted, exchanged],
  ] as const) {
    const [edit, latest] = [edited(own), saved(others)];
    // On a clash the edit comes back unmerged, still at revision 1, so the user's work is intact
    // until a winner is chosen.
    expect(withSaved(edit, latest)).toEqual({ edit, clashes: ['Squat'] });
    expect(mergePrograms(edit.draft, before, latest.draft, 'latest')).toEqual(latest.draft);
  }
  // Its notes and its sets are joined, so that only the program's name is left to choose.
  const own = edited((source) => ({ ...noted(source), name: 'Mine' }));
  const theirs = saved((source) => ({ ...inException(3)(source), name: 'Theirs' }));
  // No entry or reference differs between the two merges, so `withSaved` falls back to the
  // program's name, as it was saved.
  expect(withSaved(own, theirs).clashes).toEqual(['Theirs']);
});
