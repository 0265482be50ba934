/** What a tap on the body map, its list or a preset does to a set of muscle ids. */
import type {
  MuscleFilterOptions,
  MuscleFilterSelection,
} from '@shared/exercises/muscle-selection';
import { musclePartName } from '@shared/training/muscle-names';
import {
  MUSCLE_MAP_REGIONS,
  MUSCLE_MAP_VOCABULARY,
  type MuscleMapRegion,
  muscleMapRegion,
} from '@shared/training/muscle-regions';
import {
  MUSCLE_GROUPS,
  muscleGroupOfMuscleId,
  muscleIdsOverlap,
  UNKNOWN_MUSCLE_GROUP,
} from '@shared/training/muscle-taxonomy';

/**
 * Treated as immutable: each toggle below returns a new set and leaves the given one as it was.
 */
export type MuscleSet = ReadonlySet<string>;
/** The muscles that can produce results; null for all. */
export type MuscleAvailability = MuscleSet | null;
export type RegionSelectionState = 'none' | 'partial' | 'all';

/**
 * The dot added to both sides makes a prefix match whole segments only: `legs` covers
 * `legs.soleus`, and a full id covers itself, but `arms.brachi` does not cover `arms.brachialis`.
 * The result keeps the order of the vocabulary.
 */
const musclesUnder = (...prefixes: string[]) =>
  MUSCLE_MAP_VOCABULARY.filter((id) =>
    prefixes.some((prefix) => `${id}.`.startsWith(`${prefix}.`)),
  );

export const muscleIdsOfGroup = (groupKey: string) => musclesUnder(groupKey);

/**
 * Presets may share muscles: `upperBody` contains all of `push` and `pull`, so choosing it marks
 * those two as chosen as well.
 */
export const MUSCLE_MAP_PRESETS = [
  { key: 'push', muscles: musclesUnder('chest', 'shoulders', 'arms.triceps_brachii') },
  {
    key: 'pull',
    muscles: musclesUnder(
      'back',
      'arms.biceps_brachii',
      'arms.brachialis',
      'arms.brachioradialis',
      'arms.forearm_flexors',
    ),
  },
  { key: 'legs', muscles: musclesUnder('legs') },
  { key: 'core', muscles: musclesUnder('core') },
  { key: 'upperBody', muscles: musclesUnder('chest', 'back', 'shoulders', 'arms') },
] as const;

type Muscles = { readonly muscles: readonly string[] };

export const onOffer = (ids: readonly string[], available: MuscleAvailability) =>
  available ? ids.filter((id) => available.has(id)) : ids;

/**
 * The test for zero comes first, so an empty list is `none`; by the comparison below it would
 * count as `all`.
 */
function stateOf(ids: readonly string[], selected: MuscleSet): RegionSelectionState {
  const chosen = ids.filter((id) => selected.has(id)).length;
  if (chosen === 0) return 'none';
  return chosen === ids.length ? 'all' : 'partial';
}

/** A partly chosen whole is completed, not emptied. */
const toggleAll = (selected: MuscleSet, ids: readonly string[]): MuscleSet =>
  new Set(
    stateOf(ids, selected) === 'all'
      ? [...selected].filter((id) => !ids.includes(id))
      : [...selected, ...ids],
  );

export const regionSelectionState = (region: Muscles, selected: MuscleSet) =>
  stateOf(region.muscles, selected);

export const groupSelectionState = (groupKey: string, selected: MuscleSet) =>
  stateOf(muscleIdsOfGroup(groupKey), selected);

/**
 * Measured by the available muscles alone. If two of a preset's five are available, choosing those
 * two makes it `all`; measured by all five it would stay `partial` for good.
 */
export const presetSelectionState = (
  preset: Muscles,
  selected: MuscleSet,
  available: MuscleAvailability = null,
) => stateOf(onOffer(preset.muscles, available), selected);

/**
 * One available muscle is enough to make a region available.
 */
export const isRegionAvailable = (region: Muscles, available: MuscleAvailability) =>
  onOffer(region.muscles, available).length > 0;

export function toggleRegion(
  selected: MuscleSet,
  regionKey: string,
  available: MuscleAvailability = null,
): MuscleSet {
  const region = muscleMapRegion(regionKey);
  // An available region is toggled whole, including muscles that are not available themselves. An
  // unknown key or an unavailable region passes the empty list, which gives an unchanged copy of
  // the selection.
  return toggleAll(selected, region && isRegionAvailable(region, available) ? region.muscles : []);
}

export const toggleMuscle = (selected: MuscleSet, id: string) => toggleAll(selected, [id]);

export const toggleGroup = (selected: MuscleSet, groupKey: string) =>
  toggleAll(selected, muscleIdsOfGroup(groupKey));

/** It replaces the selection: two presets added up would select nearly everything. */
export function togglePreset(
  selected: MuscleSet,
  preset: Muscles,
  available: MuscleAvailability = null,
): MuscleSet {
  const ids = onOffer(preset.muscles, available);
  // With `push` and `legs` chosen, a tap on `push` removes only its muscles and leaves `legs`.
  // With `push` partly chosen, the tap makes it the whole selection, and `legs` goes.
  return stateOf(ids, selected) === 'all' ? toggleAll(selected, ids) : new Set(ids);
}

/**
 * Ids the map has no muscle for, such as those `mapSelectionFor` could not split into parts. They
 * can be selected without showing on the body.
 */
export const selectedIdsWithoutRegion = (selected: MuscleSet) =>
  [...selected].filter((id) => !MUSCLE_MAP_VOCABULARY.includes(id)).sort();

export const regionLabel = (region: MuscleMapRegion, german: boolean) =>
  german ? region.de : region.en;

/** Regions without an available muscle are left out. */
export const buildMuscleMapList = (language: string, available: MuscleAvailability = null) =>
  MUSCLE_GROUPS.map((group) => ({
    group,
    regions: MUSCLE_MAP_REGIONS.filter(
      (region) => region.group === group.key && isRegionAvailable(region, available),
    ).map((region) => ({
      region,
      muscles: region.muscles.map((id) => ({ id, label: musclePartName(id, language) })),
    })),
  })).filter(({ regions }) => regions.length > 0);

/** Exercises may name a muscle more coarsely or more finely than the map does. */
export function availableMuscles({ groups }: MuscleFilterOptions): MuscleSet {
  const offered = groups.flatMap(({ muscles }) => muscles);
  // Built from the vocabulary, not from the offered ids, so the set can be compared directly with
  // the muscles of a region.
  return new Set(
    MUSCLE_MAP_VOCABULARY.filter((id) => offered.some((option) => muscleIdsOverlap(option.id, id))),
  );
}

export function toExerciseFilterMuscleIds(selected: MuscleSet): MuscleFilterSelection {
  const muscleIds = [...selected].sort();
  // The group is named only if all muscles share it: two from `legs` give `legs`, while one from
  // `legs` and one from `core` give null. An empty selection gives null too. The ids are sorted so
  // that the order of the taps makes no difference to the filter.
  const [group, ...others] = new Set(muscleIds.map((id) => muscleGroupOfMuscleId(id)?.key));
  return { group: others.length === 0 ? (group ?? null) : null, muscleIds };
}

/** A whole group or muscle shows as its parts. `gapIds` are what the unknown group represents. */
export function mapSelectionFor(
  { group, muscleIds }: MuscleFilterSelection,
  gapIds: readonly string[] = [],
): MuscleSet {
  // The group counts only when no muscle is named; otherwise the ids alone decide.
  if (muscleIds.length === 0) {
    if (group === UNKNOWN_MUSCLE_GROUP) return new Set(gapIds);
    return new Set(group ? muscleIdsOfGroup(group) : []);
  }
  return new Set(
    muscleIds.flatMap((id) => {
      const parts = musclesUnder(id);
      // An id without parts on the map is kept as it is; dropping it would silently widen or empty
      // the filter when the selection is turned back into one.
      return parts.length > 0 ? parts : id;
    }),
  );
}
