/*
 * Serves the exercises that could replace a given one, best match first. Candidates are the rows
 * that the caller may read, less the original and retired ones, narrowed to the wanted gear before
 * they are scored.
 */
import { clamp, roundTo, sum } from '@shared/core/numbers';
import { effectiveGearClasses } from '@shared/exercises/filter';
import { type ExerciseListItem, toExerciseListItem } from '@shared/exercises/list-item';
import { muscleIdsOverlap } from '@shared/training/muscle-taxonomy';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';

const SAME_PATTERN_WEIGHT = 0.2;

const itemOf = (row: Row) => toExerciseListItem({ ...row, id: String(row.id) });

/** From 0 to 1: how much of the original's muscle work the other covers, and in the same way. */
function likeness(original: ExerciseListItem, other: ExerciseListItem): number {
  // Each muscle counts with the lower of both intensities, so training it harder than the original
  // earns nothing extra.
  const shared = original.muscleEngagements.map(({ muscleId, intensity }) => {
    const same = other.muscleEngagements.find((own) => muscleIdsOverlap(own.muscleId, muscleId));
    return Math.min(intensity, same?.intensity ?? 0);
  });
  // Keeps an equal movement pattern alone from scoring, and avoids dividing by zero when the
  // original names no muscles.
  if (sum(shared) === 0) return 0;
  const covered = sum(shared) / sum(original.muscleEngagements.map(({ intensity }) => intensity));
  const samePattern = original.movementPattern === other.movementPattern ? SAME_PATTERN_WEIGHT : 0;
  // With intensities 1 and 0.5 against 0.6 and none, 0.6 / 1.5 = 0.4 is covered; the same pattern
  // makes it 0.4 * 0.8 + 0.2 = 0.52.
  return roundTo(covered * (1 - SAME_PATTERN_WEIGHT) + samePattern, 3);
}

export const routes: RouteFamily = ({ access, database, reach }) => [
  route('GET /api/v2/exercises/:id/alternatives', ({ request, params, caller }) => {
    reach.assert(caller, 'view', 'exercises');
    const original = itemOf(reach.row(caller, 'exercises', params.id));
    const gear = request.query.getAll('gear[]');
    // Without gear every candidate stays; otherwise one matching class is enough. A limit that is
    // missing, zero or not a number becomes 10, and others are held between 1 and 50.
    const alternatives = database
      .find('exercises', access.reader(caller, 'exercises'))
      .filter((row) => row.id !== original.id && !row.is_retired)
      .map(itemOf)
      .filter(
        (item) => !gear.length || effectiveGearClasses(item).some((key) => gear.includes(key)),
      )
      .map((item) => ({ exercise_id: item.id, name: item.name, score: likeness(original, item) }))
      .filter(({ score }) => score > 0)
      .sort((a, b) => b.score - a.score)
      .slice(0, clamp(Number(request.query.get('limit')) || 10, 1, 50));
    return json({ alternatives });
  }),
];
