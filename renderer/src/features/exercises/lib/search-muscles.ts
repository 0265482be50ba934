import { BAND_NONE, fieldBand } from '@shared/exercises/ranking';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import { shownMuscleNames } from '@shared/training/muscle-names';
import { MUSCLE_MAP_REGIONS } from '@shared/training/muscle-regions';
import { muscleGroupLabel } from '@shared/training/muscle-taxonomy';
import { type MuscleAvailability, onOffer, regionLabel } from './map-selection';

const spaced = (text: string) => text.replaceAll('.', ' ');

/** Finds muscles by their region, their group, their Latin id or what the cards call them; hits at a word's start first. */
export function searchMuscles(
  query: string,
  { german = false, available = null }: { german?: boolean; available?: MuscleAvailability } = {},
) {
  const folded = foldExerciseSearchText(spaced(query));
  if (folded === '') return [];
  return MUSCLE_MAP_REGIONS.flatMap((region) =>
    onOffer(region.muscles, available).map((id) => {
      const texts = [
        regionLabel(region, german),
        muscleGroupLabel(region.group, german ? 'de' : 'en'),
        spaced(id),
        ...shownMuscleNames(id),
      ];
      const band = Math.max(...texts.map((text) => fieldBand(text, folded)));
      return { id, region, band };
    }),
  )
    .filter(({ band }) => band > BAND_NONE)
    .sort((a, b) => b.band - a.band);
}
