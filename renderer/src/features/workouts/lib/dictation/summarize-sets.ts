/*
 * Writes a list of sets as one short line. Each set is first turned into its own target text, and
 * neighbours with equal texts are merged into a counted group. The rest follows once at the end,
 * and only if it is the same for every set. An empty list gives an empty text.
 */
import type { EntryKind } from '@shared/training/activity-entry';
import type { PlanDictationSetSpec } from '@shared/training/dictation-draft';
import { formatRepRange } from '@shared/training/rep-range';
import { formatUpTo, formatWeight, NO_VALUE, type UnitSystem } from '@/lib/format';

export interface SetSummaryLabels {
  rest(seconds: number): string;
  rpe(value: number): string;
  readonly warmup: string;
  readonly amrap: string;
  readonly units?: UnitSystem;
}

const number = (value: number) => formatUpTo(value, 2);
/**
 * Drops empty texts as well as false, so a missing part leaves no stray separator.
 */
const joined = (separator: string, parts: readonly (string | false)[]) =>
  parts.filter(Boolean).join(separator);

/**
 * Changes to the larger unit from the factor on: 45 seconds stay seconds, 90 become 1.5 minutes.
 * Null gives false, which joined() drops, while 0 is still shown.
 */
const scaled = (value: number | null, unit: string, factor: number, largerUnit: string) =>
  value !== null &&
  (value >= factor ? `${number(value / factor)} ${largerUnit}` : `${number(value)} ${unit}`);

function targetText(set: PlanDictationSetSpec, labels: SetSummaryLabels): string {
  const { reps, reps_min: min, reps_max: max, weight_kg: kg, expected_rpe: rpe } = set;
  const amount = joined(' · ', [
    formatRepRange({ reps, min, max }),
    scaled(set.duration_seconds, 's', 60, 'min'),
    scaled(set.distance_m, 'm', 1000, 'km'),
  ]);
  const loaded = joined(' @ ', [
    amount,
    kg !== null && formatWeight(kg, 2, NO_VALUE, labels.units),
  ]);
  return (
    joined(' ', [
      loaded,
      rpe !== null && labels.rpe(rpe),
      set.is_amrap && labels.amrap,
      set.is_warmup && labels.warmup,
    ]) || '–'
  );
}

/** "1 × 10 @ 40 kg Warm-up, 2 × 8–10 @ 60 kg · 90 s rest" */
export function summarizeSets(
  sets: readonly PlanDictationSetSpec[],
  labels: SetSummaryLabels,
  kind: EntryKind = 'exercise',
): string {
  const groups: { target: string; count: number }[] = [];
  for (const set of sets) {
    const target = targetText(set, labels);
    const last = groups.at(-1);
    // Compares with the last group only, which keeps the order of the sets: A, A, B, A gives 2 ×
    // A, 1 × B, 1 × A. A different rest does not split a group, as it is not part of the text.
    if (last?.target === target) last.count += 1;
    else groups.push({ target, count: 1 });
  }
  // A single bout of an activity reads better without "1 ×" before it.
  const isSteady = kind === 'activity' && sets.length === 1;
  const rest = sets[0]?.rest_seconds ?? null;
  return joined(' · ', [
    groups.map(({ target, count }) => (isSteady ? target : `${count} × ${target}`)).join(', '),
    rest !== null && sets.every((set) => set.rest_seconds === rest) && labels.rest(rest),
  ]);
}
