/**
 * What a nutrition plan was before it was edited or switched on again. It lies in the plan's own
 * data under `earlier`, which other applications keep without reading it.
 */
import { canonicalJson } from '../core/canonical-json';
import { asArray, isRecord, type UnknownRecord } from '../core/guards';
import { addDays, dateOnly } from '../days/civil-day';
import type { DayTerm } from '../days/day-term';
import { TARGET_WIRE_KEYS } from './macro-targets';

/** The targets that held through a day, or that the plan was off. */
interface EarlierState extends UnknownRecord {
  readonly until: string;
  readonly off?: unknown;
}

const statesOf = (plan: UnknownRecord): EarlierState[] =>
  asArray(plan.earlier)
    .filter(isRecord)
    .flatMap((state) => {
      const until = dateOnly(state.until);
      return until ? [{ ...state, until }] : [];
    })
    .sort((a, b) => a.until.localeCompare(b.until));

/** The plan as it was on a day. A dated day stays as it is written, since it names that day alone. */
export function planAsOf(plan: UnknownRecord, day: string | null): UnknownRecord {
  const state = day === null ? undefined : statesOf(plan).find(({ until }) => day <= until);
  return state ? { ...state, overrides: plan.overrides } : plan;
}

/** The times between which a plan was off. */
export const pausesOf = (plan: UnknownRecord): DayTerm[] =>
  statesOf(plan).flatMap(({ until, off }, index, states) => {
    const before = states[index - 1];
    return off ? [{ from: before ? addDays(before.until, 1) : null, to: until }] : [];
  });

const TARGET_KEYS = [
  ...['type', 'dayNumber', 'macros', 'micronutrients'],
  ...Object.values(TARGET_WIRE_KEYS),
];

const targetsIn = (day: unknown): UnknownRecord =>
  Object.fromEntries(
    Object.entries(isRecord(day) ? day : {}).filter(([key]) => TARGET_KEYS.includes(key)),
  );

const allTargetsIn = (plan: UnknownRecord): UnknownRecord => ({
  ...targetsIn(plan),
  ...(Array.isArray(plan.days) && { days: plan.days.map(targetsIn) }),
});

/** Adds a state to those that `plan` remembers, unless it knows that day already. */
function remember(plan: UnknownRecord, until: string, state: UnknownRecord): UnknownRecord {
  const states = statesOf(plan);
  const isKnown = states.some((each) => until <= each.until);
  return isKnown ? plan : { ...plan, earlier: [...states, { ...state, until }] };
}

/** The plan as it is now, as an editor needs it and a copy takes it over. */
export const withoutEarlierStates = ({ earlier: _, ...plan }: UnknownRecord): UnknownRecord => plan;

/** New data for a plan, with what the old ones remember, and nothing that another plan does. */
export const withEarlierStates = (plan: UnknownRecord, next: UnknownRecord): UnknownRecord => ({
  ...withoutEarlierStates(next),
  ...(plan.earlier ? { earlier: plan.earlier } : {}),
});

/** The same, with the targets that the plan had through `until`, if they are others. */
export function withEarlierTargets(plan: UnknownRecord, next: UnknownRecord, until: string) {
  const [before, after] = [allTargetsIn(plan), allTargetsIn(next)];
  const kept = withEarlierStates(plan, next);
  return canonicalJson(before) === canonicalJson(after) ? kept : remember(kept, until, before);
}

/** The plan with the days from `from` through `until` on which it was off. */
export function withPause(plan: UnknownRecord, from: string, until: string): UnknownRecord {
  const targets = allTargetsIn(plan);
  return remember(remember(plan, addDays(from, -1), targets), until, { ...targets, off: true });
}
