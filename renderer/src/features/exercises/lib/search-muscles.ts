import { BAND_NONE, fieldBand } from '@shared/exercises/ranking';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import { shownMuscleNames } from '@shared/training/muscle-names';
import { MUSCLE_MAP_REGIONS, MUSCLE_MAP_VOCABULARY } from '@shared/training/muscle-regions';
import { muscleGroupLabel, wholeMuscleOf } from '@shared/training/muscle-taxonomy';
import { type MuscleAvailability, onOffer, regionLabel } from './map-selection';

const WHOLE_MUSCLES = [...new Set(MUSCLE_MAP_VOCABULARY.map(wholeMuscleOf))];

const spaced = (text: string) => text.replaceAll('.', ' ');

const textsOf = (id: string, german: boolean) => [
  muscleGroupLabel(id.split('.', 1)[0] ?? '', german ? 'de' : 'en'),
  spaced(id),
  ...shownMuscleNames(id),
];

/** Hits at a word's start come first. */
function ranked<Muscle>(
  query: string,
  muscles: readonly Muscle[],
  namesOf: (muscle: Muscle) => readonly string[],
) {
  const folded = foldExerciseSearchText(spaced(query));
  if (folded === '') return [];
  return muscles
    .map((muscle) => ({
      ...muscle,
      band: Math.max(...namesOf(muscle).map((text) => fieldBand(text, folded))),
    }))
    .filter(({ band }) => band > BAND_NONE)
    .sort((a, b) => b.band - a.band);
}

/** Finds muscles by their region, their group, their Latin id or what the cards call them. */
export function searchMuscles(
  query: string,
  { german = false, available = null }: { german?: boolean; available?: MuscleAvailability } = {},
) {
  const muscles = MUSCLE_MAP_REGIONS.flatMap((region) =>
    onOffer(region.muscles, available).map((id) => ({ id, region })),
  );
  return ranked(query, muscles, ({ id, region }) => [
    regionLabel(region, german),
    ...textsOf(id, german),
  ]);
}

/** The same for muscles with all of their heads, as most exercises name them. */
export const searchWholeMuscles = (query: string, german: boolean) =>
  ranked(
    query,
    WHOLE_MUSCLES.map((id) => ({ id })),
    ({ id }) => textsOf(id, german),
  );
