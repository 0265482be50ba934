/*
 * Finds exercises whose folded name lies a few edits from the folded query, running cheap checks
 * before the edit distance and returning the nearest first.
 */
import { levenshteinDistance } from '../matching/similarity';
import { foldExerciseSearchText } from './search-text';

export interface SearchHint {
  readonly exerciseId: string;
  readonly name: string;
  readonly distance: number;
}

export interface HintCandidate {
  readonly id: string;
  readonly name: string;
  readonly displayName?: string | null;
}

export const MAX_HINT_DISTANCE = 3;
export const HINT_LIMIT = 3;
const MIN_HINT_QUERY = 2;

/** "Did you mean", for a search that found nothing. */
export function findSearchHints(query: string, exercises: readonly HintCandidate[]): SearchHint[] {
  const foldedQuery = foldExerciseSearchText(query);
  // The length is taken after folding, so a query of nothing but dashes or spaces counts as empty.
  if (foldedQuery.length < MIN_HINT_QUERY) return [];

  const hints: SearchHint[] = [];
  for (const exercise of exercises) {
    const name = exercise.displayName || exercise.name;
    const folded = foldExerciseSearchText(name);
    // A name that already contains the query needs no correction.
    if (folded === '' || folded.includes(foldedQuery)) continue;
    // The distance is at least the difference in length, which rules most names out cheaply.
    if (Math.abs(folded.length - foldedQuery.length) > MAX_HINT_DISTANCE) continue;
    const distance = levenshteinDistance(foldedQuery, folded);
    if (distance <= MAX_HINT_DISTANCE) hints.push({ exerciseId: exercise.id, name, distance });
  }
  // The sort is stable, so names at equal distance keep the order of `exercises`.
  return hints.sort((a, b) => a.distance - b.distance).slice(0, HINT_LIMIT);
}
