/*
 * Reads and writes two optional fields among an activity's extras: the choices and the weekly
 * goal. Unusable input reads as no choices and a goal of 0, and both of these are written by
 * leaving the field out.
 */
import { isText, type UnknownRecord } from '@shared/core/guards';
import { isValidActivityType } from '@shared/training/activity-catalogue';

/** An activity that the client may swap for another, and do on any days of the week. */
export interface FlexibleCardio {
  readonly choices: readonly string[];
  /** 0 means no goal. */
  readonly weeklySessions: number;
}

export const WEEKLY_GOALS = Array.from({ length: 14 }, (_, index) => index + 1);

/**
 * The Set keeps the first of any duplicates in its place, so initialChoices('cycling') starts with
 * cycling and does not list it twice.
 */
const knownTypes = (types: readonly unknown[]) => [
  ...new Set(types.filter(isText).filter(isValidActivityType)),
];

export const initialChoices = (activityType: string | null | undefined): string[] =>
  knownTypes([activityType, 'running', 'cycling', 'elliptical']);

/**
 * Only a whole number from 1 to 14 counts as a goal: 15, 2.5 and the text "3" all become 0.
 */
export const readFlexibleCardio = ({
  activity_choices,
  weekly_sessions,
}: UnknownRecord = {}): FlexibleCardio => ({
  choices: Array.isArray(activity_choices) ? knownTypes(activity_choices) : [],
  weeklySessions: WEEKLY_GOALS.find((goal) => goal === weekly_sessions) ?? 0,
});

export function withFlexibleCardio(
  extras: UnknownRecord | undefined,
  { choices, weeklySessions }: FlexibleCardio,
): UnknownRecord {
  // Both old values are taken out first. Otherwise clearing the choices or the goal would leave
  // the earlier one in place.
  const { activity_choices: _choices, weekly_sessions: _goal, ...others } = extras ?? {};
  return {
    ...others,
    ...(choices.length > 0 && { activity_choices: choices }),
    ...(weeklySessions > 0 && { weekly_sessions: weeklySessions }),
  };
}
