import type { SetPrescription } from './set-prescription';
import { SET_SPEC_SET_TYPES, SET_SPEC_WIRE_FIELDS } from './set-spec';

export type SetType = (typeof SET_SPEC_SET_TYPES)[number]['key'];

/** In the order of the set editor's selector. */
export const SET_TYPES: readonly SetType[] = [
  'normal',
  'warmup',
  'amrap',
  'dropset',
  'rest_pause',
  'failure',
];

/** All five flags, so that choosing a type clears every other. */
export const setTypeUpdate = (type: SetType) => ({
  isWarmup: type === 'warmup',
  isAmrap: type === 'amrap',
  isDropset: type === 'dropset',
  isRestPause: type === 'rest_pause',
  isFailure: type === 'failure',
});

const FLAGGED_TYPES = SET_SPEC_SET_TYPES.flatMap(({ key, flag }) =>
  SET_SPEC_WIRE_FIELDS.filter((field) => field.key === flag).map(({ ts }) => ({ key, slot: ts })),
);

type SetTypeFlags = Pick<SetPrescription, keyof ReturnType<typeof setTypeUpdate>>;

/** Takes a planned set or a logged one. */
export function getSetType(set: SetTypeFlags): SetType {
  const flags: SetPrescription = set;
  return FLAGGED_TYPES.find(({ slot }) => flags[slot] === true)?.key ?? 'normal';
}
