import { languageOf } from '../text/language';
import { titleCaseKey } from '../text/title-case-key';

/** In display order. A muscle id begins with the key of its group: `legs.quadriceps.vastus_medialis`. */
export const MUSCLE_GROUPS = [
  { key: 'chest', en: 'Chest', de: 'Brust' },
  { key: 'back', en: 'Back', de: 'Rücken' },
  { key: 'shoulders', en: 'Shoulders', de: 'Schultern' },
  { key: 'arms', en: 'Arms', de: 'Arme' },
  { key: 'legs', en: 'Legs', de: 'Beine' },
  { key: 'core', en: 'Core', de: 'Rumpf' },
] as const;

export type MuscleGroup = (typeof MUSCLE_GROUPS)[number];
export type MuscleGroupKey = MuscleGroup['key'];

/** Where ids outside the taxonomy are listed. They are never sorted into a group by guessing. */
export const UNKNOWN_MUSCLE_GROUP = 'unknown';

const GROUPS_BY_KEY = new Map<string, MuscleGroup>(
  MUSCLE_GROUPS.map((group) => [group.key, group]),
);

export function muscleGroupOfMuscleId(id: string): MuscleGroup | undefined {
  const dot = id.indexOf('.');
  return GROUPS_BY_KEY.get(dot < 0 ? id : id.slice(0, dot));
}

/** The fallback names a group that the taxonomy lacks. */
export const muscleGroupLabel = (
  groupKey: string,
  language: string,
  fallback = titleCaseKey(groupKey),
): string => GROUPS_BY_KEY.get(groupKey)?.[languageOf(language)] ?? fallback;

/** The last segment in words: `legs.quadriceps.rectus_femoris` is "Rectus Femoris". */
export const muscleDisplayName = (id: string): string =>
  titleCaseKey(id.slice(id.lastIndexOf('.') + 1));

/** True for the same muscle, and when one id names a part of the other. */
export const muscleIdsOverlap = (a: string, b: string): boolean =>
  a === b || a.startsWith(`${b}.`) || b.startsWith(`${a}.`);

/** The muscle of which the id names a part; any other id is its own. */
export const wholeMuscleOf = (id: string): string =>
  id.split('.').length === 3 ? id.slice(0, id.lastIndexOf('.')) : id;

/** Parts that several muscles have, or that are a mere adjective. */
const DEPENDENT_PART = /(_head|_fibers|\.(external|internal|longus|magnus))$/;

/** Like `muscleDisplayName`, but "Long Head" says of which muscle: "Biceps Brachii (Long Head)". */
export function muscleFullName(id: string): string {
  const [name, whole] = [muscleDisplayName(id), wholeMuscleOf(id)];
  return whole !== id && DEPENDENT_PART.test(id) ? `${muscleDisplayName(whole)} (${name})` : name;
}
