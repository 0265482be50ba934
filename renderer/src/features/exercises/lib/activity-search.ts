/** Measures a search text against the activity types, by the rules of the exercise ranking. */
import {
  BAND_EXACT,
  BAND_NONE,
  type ExerciseNames,
  exerciseMatchBand,
} from '@shared/exercises/ranking';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import {
  ACTIVITY_TYPE_JOKER,
  ACTIVITY_TYPES,
  type ActivityTypeDef,
} from '@shared/training/activity-types';

export const ACTIVITY_BRIDGE_MIN_QUERY = 2;

/** Best first. The key is not searched: people search what they can read. */
export function rankActivitiesForQuery(query: string): { type: ActivityTypeDef; band: number }[] {
  // Folded, since a text of dashes alone folds to nothing and would match everything.
  if (foldExerciseSearchText(query).length < ACTIVITY_BRIDGE_MIN_QUERY) return [];
  return ACTIVITY_TYPES.filter(({ key }) => key !== ACTIVITY_TYPE_JOKER)
    .map((type) => ({
      type,
      band: exerciseMatchBand({ name: type.en, displayName: type.de }, query),
    }))
    .filter(({ band }) => band > BAND_NONE)
    .sort((a, b) => b.band - a.band);
}

/** A partial hit has to beat the exercises on screen, or "Curl" would offer curling. */
export function bridgeActivityForQuery(
  query: string,
  bestExerciseBand: number = BAND_NONE,
): ActivityTypeDef | null {
  const [best] = rankActivitiesForQuery(query);
  return best && (best.band === BAND_EXACT || best.band > bestExerciseBand) ? best.type : null;
}

export const bestExerciseBand = (rows: readonly ExerciseNames[], query: string): number =>
  Math.max(BAND_NONE, ...rows.map((row) => exerciseMatchBand(row, query)));
