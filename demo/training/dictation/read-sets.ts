import type { PlanDictationSetSpec } from '@shared/training/dictation-draft';

const MAX_SETS = 20;
const NUMBER = String.raw`(\d+(?:[.,]\d+)?)`;
const UNIT = String.raw`\s*(km|min|m|sek|sec|s)\b`;

const PATTERNS = {
  rest: new RegExp(
    String.raw`\b(?:rest|pause)\s*${NUMBER}(?:${UNIT})?|${NUMBER}${UNIT}\s*(?:rest|pause)\b(?!\s*\d)`,
    'i',
  ),
  weight: new RegExp(String.raw`${NUMBER}\s*(kg|kilo|lb)s?\b`, 'i'),
  rpe: new RegExp(String.raw`\brpe\s*${NUMBER}`, 'i'),
  count: /(\d+)\s*(?:x|×|mal|sets? of)\s*/i,
  distance: new RegExp(String.raw`${NUMBER}\s*(km|mi|m)\b`, 'i'),
  duration: new RegExp(String.raw`${NUMBER}\s*(min|sek|sec|s)\b`, 'i'),
  reps: /(\d+)(?:\s*(?:-|–|bis|to)\s*(\d+))?/i,
  amrap: /\bamrap\b/i,
};

const FACTORS: Readonly<Record<string, number>> = {
  km: 1000,
  mi: 1609.344,
  min: 60,
  lb: 0.45359237,
};

/** In seconds, metres or kilograms. */
function amount(groups: readonly string[] | null): number | null {
  const [value, unit = ''] = groups ?? [];
  return value === undefined
    ? null
    : Number(value.replace(',', '.')) * (FACTORS[unit.toLowerCase()] ?? 1);
}

/** Units are spoken in full. */
const shorten = (text: string) =>
  text
    .replace(/\bminut\w*/gi, 'min')
    .replace(/\b(?:sekund|second)\w*/gi, 'sec')
    .replace(/\bpounds?\b/gi, 'lb')
    .replace(/\bmiles?\b/gi, 'mi');

/** Reads "3x8-12 60 kg rest 90 s", "6 x 400 m" or "20 minutes". */
export function readSets(spoken: string): PlanDictationSetSpec[] {
  const text = shorten(spoken);
  let unread = text;
  // Each pattern consumes its match, so the bare number that is left is the repetitions.
  const take = (pattern: RegExp) => {
    const match = pattern.exec(unread);
    unread = unread.replace(pattern, ' ');
    return match?.slice(1).filter(Boolean) ?? null;
  };
  const rest_seconds = amount(take(PATTERNS.rest));
  const weight_kg = amount(take(PATTERNS.weight));
  const expected_rpe = amount(take(PATTERNS.rpe));
  const count = amount(take(PATTERNS.count)) ?? 1;
  const distance_m = amount(take(PATTERNS.distance));
  const duration_seconds = amount(take(PATTERNS.duration));
  const [low = null, high = null] = take(PATTERNS.reps)?.map(Number) ?? [];
  const is_amrap = take(PATTERNS.amrap) !== null;
  if (unread === text) return [];
  const reps = high === null ? { reps: low, reps_min: null } : { reps: null, reps_min: low };
  const set = {
    ...reps,
    reps_max: high,
    weight_kg,
    rest_seconds,
    duration_seconds,
    distance_m,
    expected_rpe,
    is_warmup: false,
    is_amrap,
  };
  return Array.from({ length: Math.min(count, MAX_SETS) }, () => set);
}
