import { isRecord } from '@shared/core/guards';

/**
 * The lists that the server sends as null when they are empty. By path, not by name: `days` is a
 * list in one place and a count in another.
 */
export const INSIGHTS_ARRAY_PATHS = [
  // training
  'rest.by_exercise',
  'rpe.by_exercise',
  'skips.by_weekday',
  'skips.by_plan_day',
  'e1rm',
  'e1rm.points',
  'muscle_volume',
  'pr_feed',
  // nutrition
  'weekday.cells',
  'weekday.logging_gaps',
  'weight.points',
  'weight.smoothed',
  // dose timing
  'supplements.buckets',
  'supplements.items',
  // patterns
  'day_analysis.days',
  // digest
  'adherence.days',
  'top_correlations',
  'recent_prs',
  'recent_pr_machines',
  // behaviour
  'pairs',
  'targets',
  'targets.missing_consent',
  'missing_consent',
  // recovery
  'series',
  'today.contributors',
  'sleep.components',
] as const;

function repairAt(node: unknown, path: readonly string[]): void {
  if (Array.isArray(node)) {
    for (const element of node) repairAt(element, path);
    return;
  }
  const [field, ...rest] = path;
  if (field === undefined || !isRecord(node)) return;
  if (rest.length > 0) repairAt(node[field], rest);
  else if (node[field] === null) Object.assign(node, { [field]: [] });
}

/** Works in place. A field that the server didn't send stays absent. */
export function repairNilSlices<Payload>(payload: Payload): Payload {
  for (const path of INSIGHTS_ARRAY_PATHS) repairAt(payload, path.split('.'));
  return payload;
}
