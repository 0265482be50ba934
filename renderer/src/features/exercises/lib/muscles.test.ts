/*
 * Pins down how the body map, the muscle search and the muscle labels treat a muscle and its
 * heads. Selections work on single heads, while exercises may name the whole muscle, so several
 * cases check the way from one to the other. The label cases check that a stored English name is
 * translated for display, and that a name somebody typed stays as it is.
 */
import { deriveMuscleFilterOptions } from '@shared/exercises/muscle-selection';
import { MUSCLE_MAP_REGIONS } from '@shared/training/muscle-regions';
import type { MuscleRole } from '@shared/training/muscle-roles';
import { expect, it } from 'vitest';
import { BODY_DRAWINGS, MUSCLE_MAP_VIEWS } from './body-geometry';
import {
  availableMuscles,
  MUSCLE_MAP_PRESETS,
  mapSelectionFor,
  presetSelectionState,
  toExerciseFilterMuscleIds,
  togglePreset,
  toggleRegion,
} from './map-selection';
import {
  compactMuscleEngagements,
  muscleEngagementLabel,
  shownMuscleName,
  storedMuscleName,
} from './muscle-labels';
import { searchMuscles, searchWholeMuscles } from './search-muscles';

const LONG = 'arms.biceps_brachii.long_head';
const SHORT = 'arms.biceps_brachii.short_head';

// Both figures must offer the same regions in the same view, and the views together must cover the
// shared region list, with no key missing or left over.
it('draws every region, in the same views for both figures', () => {
  const keysOf = (figure: 'male' | 'female') =>
    MUSCLE_MAP_VIEWS.map((view) => Object.keys(BODY_DRAWINGS[figure][view].regions).sort());
  expect(keysOf('female')).toEqual(keysOf('male'));
  expect(new Set(keysOf('male').flat())).toEqual(new Set(MUSCLE_MAP_REGIONS.map(({ key }) => key)));
});

// The results are compared as arrays, so the order of insertion counts as well: the short head is
// added after the long one.
it.each([
  ['completes a partly chosen region', [LONG], 'biceps', [LONG, SHORT]],
  ['clears a whole one, and only that', [LONG, SHORT, 'legs.soleus'], 'biceps', ['legs.soleus']],
  ['ignores an unknown one', [LONG], 'tail', [LONG]],
])('a tap %s', (_, before, region, after) => {
  expect([...toggleRegion(new Set(before), region)]).toEqual(after);
});

it('replaces the selection by the available muscles of a preset, and clears it again', () => {
  const [push] = MUSCLE_MAP_PRESETS;
  // The long head of the biceps is available but not in this preset, so it must not be selected.
  const available = new Set(['chest.pectoralis_minor', LONG]);
  const selected = togglePreset(new Set(['legs.soleus']), push, available);
  expect([...selected]).toEqual(['chest.pectoralis_minor']);
  // The preset has more muscles than the one on offer, so its state stays partial. The next tap
  // must clear it all the same.
  expect(presetSelectionState(push, selected)).toBe('partial');
  expect(togglePreset(selected, push, available).size).toBe(0);
});

it('shows, offers and counts a whole muscle through its heads', () => {
  const options = deriveMuscleFilterOptions([['arms.biceps_brachii'], [LONG]]);
  expect([...availableMuscles(options)]).toEqual([LONG, SHORT]);
  // The short head counts 2 as well, though the second list names only the long head.
  expect(options.groups[0]?.muscles.map(({ count }) => count)).toEqual([2, 2]);
  const shown = mapSelectionFor({ group: 'arms', muscleIds: ['arms.biceps_brachii'] });
  expect(toExerciseFilterMuscleIds(shown)).toEqual({ group: 'arms', muscleIds: [LONG, SHORT] });
  // Arms and legs together have no common group, so the filter's group is null.
  expect(toExerciseFilterMuscleIds(new Set([LONG, 'legs.soleus'])).group).toBeNull();
});

// A dot in the query counts as a space, just as it does in the ids. A blank query finds nothing
// rather than everything.
it.each([
  ['sol', 'legs.soleus'],
  ['quadriceps.rectus', 'legs.quadriceps.rectus_femoris'],
  ['rucken', 'back.latissimus_dorsi.upper_fibers'],
  ['bizeps', LONG],
  ['Quadrizeps', 'legs.quadriceps.vastus_lateralis'],
  [' ', undefined],
])('"%s" finds %s first', (query, id) => {
  expect(searchMuscles(query, { german: true })[0]?.id).toBe(id);
});

// A head's name finds no whole muscle, because only the texts of the whole muscle are searched.
it.each([
  ['quadri', ['legs.quadriceps']],
  ['gluteus max', ['legs.gluteus_maximus']],
  ['rectus femoris', []],
])('"%s" finds the whole muscles %j', (query, ids) => {
  expect(searchWholeMuscles(query, true).map(({ id }) => id)).toEqual(ids);
});

// Heads in the same strongest role merge under the muscle's name. Otherwise the stronger head
// stands alone with its stored name: secondary beats stabilizer, so "short" remains.
it.each<[MuscleRole, MuscleRole, string]>([
  ['primary', 'primary', 'Biceps'],
  ['stabilizer', 'secondary', 'short'],
  ['primary', 'secondary', 'long'],
])('labels heads that are %s and %s as "%s"', (long, short, label) => {
  const entries = compactMuscleEngagements([
    { muscleId: LONG, muscleName: 'long', role: long },
    { muscleId: SHORT, muscleName: 'short', role: short },
  ]);
  expect(entries.map((entry) => muscleEngagementLabel(entry, 'en'))).toEqual([label]);
});

it.each([
  ['legs.soleus', 'Soleus', 'Schollenmuskel'],
  [LONG, 'Biceps Brachii (Long Head)', 'Bizeps (langer Kopf)'],
  ['arms.biceps_brachii', 'Biceps Brachii', 'Bizeps'],
  ['legs.adductors.gracilis', 'Gracilis', 'Adduktoren (Gracilis)'],
  ['legs.quadriceps', 'Quadriceps', 'Quadrizeps'],
  ['neck.splenius', 'Splenius', 'Splenius'],
  ['legs.soleus', 'My own name', 'My own name'],
])('%s, stored as "%s", is "%s" in German', (muscleId, muscleName, german) => {
  const entry = { muscleId, muscleName, role: 'primary' } as const;
  expect(muscleEngagementLabel(entry, 'de')).toBe(german);
});

it('keeps the standard name of a muscle that is edited in German and back', () => {
  // The shown German name is stored as the English one again, so it still counts as the standard
  // name. With "links" added it is a name of its own and is stored as typed.
  const shown = shownMuscleName('legs.soleus', 'Soleus', 'de');
  expect(storedMuscleName('legs.soleus', `${shown} links`, 'de')).toBe('Schollenmuskel links');
  expect(storedMuscleName('legs.soleus', shown, 'de')).toBe('Soleus');
});
