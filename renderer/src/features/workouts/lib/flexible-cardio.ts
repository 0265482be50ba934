import { isText, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { isValidActivityType } from '@shared/training/activity-catalogue';
import { outsideProgram } from '@shared/training/prescription';
import type { TemplateExerciseData } from '@shared/training/template-data';

/** An activity that the client may swap for another, and do on any days of the week. */
export interface FlexibleCardio {
  readonly choices: readonly string[];
  /** 0 means no goal. */
  readonly weeklySessions: number;
}

export const WEEKLY_GOALS = Array.from({ length: 14 }, (_, index) => index + 1);

const knownTypes = (types: readonly unknown[]) => [
  ...new Set(types.filter(isText).filter(isValidActivityType)),
];

export const initialChoices = (activityType: string | null | undefined): string[] =>
  knownTypes([activityType, 'running', 'cycling', 'elliptical']);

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
  const { activity_choices: _choices, weekly_sessions: _goal, ...others } = extras ?? {};
  return {
    ...others,
    ...(choices.length > 0 && { activity_choices: choices }),
    ...(weeklySessions > 0 && { weekly_sessions: weeklySessions }),
  };
}

/**
 * Puts another activity in an entry's place, also among those that the client may choose. It has no
 * part in the program of the old one.
 */
export function withActivityType(
  entry: TemplateExerciseData,
  activity_type: string,
): TemplateExerciseData {
  const prescription = outsideProgram(entry.prescription);
  const choices = jsonList(prescription.activity_choices).map((choice) =>
    choice === entry.activity_type ? activity_type : choice,
  );
  const isFlexible = choices.length > 0 && { activity_choices: [...new Set(choices)] };
  return { ...entry, activity_type, prescription: { ...prescription, ...isFlexible } };
}
