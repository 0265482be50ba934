import type { MetricDayValue } from '../metrics/series';
import type { RowFields, TableRow } from '../sdk/table-row';
import type { DoseConfirmation } from '../supplements/dose-slots';

export interface CalendarFactsArgs {
  readonly clientUserId: string;
  /** Day keys, both included. */
  readonly from: string;
  readonly to: string;
}

export interface CalendarExercise {
  readonly id: string;
  /** Its name as it was performed, which a later rename leaves. */
  readonly snapshot?: unknown;
  readonly name: string | null;
  readonly status: string | null;
  readonly setsDone: number;
  readonly setsTotal: number;
}

export interface CalendarSession
  extends RowFields<
    'workout_sessions',
    'id' | 'workout_id' | 'status' | 'scheduled_date' | 'started_at' | 'completed_at'
  > {
  /** Its workout's name, else its own. */
  readonly name: string | null;
  readonly exercises: readonly CalendarExercise[];
  /** Only a watch recorded it, so it has no page, and its day is fixed. */
  readonly isRecording: boolean;
}

export interface CalendarDiaryEntry {
  readonly id: string;
  readonly entry_date: string;
  readonly food_name: string | null;
  readonly calories: number | null;
}

export interface CalendarSurveyAnswer
  extends RowFields<
    'survey_completions',
    'survey_id' | 'response_id' | 'status' | 'scheduled_date' | 'scheduled_time' | 'completed_at'
  > {
  readonly surveyName: string | null;
}

/**
 * What a client logged in a range of days. Rows that have only an instant reach one day further on
 * each side, since the viewer's time zone decides on which day they fall. Workouts and day exceptions
 * reach further: a workout may count for another day.
 */
export interface CalendarFacts {
  readonly sessions: readonly CalendarSession[];
  readonly diary: readonly CalendarDiaryEntry[];
  readonly doses: readonly (DoseConfirmation &
    RowFields<'supplement_completions', 'id' | 'completed_at'>)[];
  readonly habitCompletions: readonly RowFields<
    'habit_completions',
    'habit_id' | 'status' | 'scheduled_date'
  >[];
  readonly surveyAnswers: readonly CalendarSurveyAnswer[];
  /** What people entered or a formula derived. A device's samples are not calendar facts. */
  readonly metrics: readonly RowFields<
    'metric_entries',
    | 'id'
    | 'metric_key'
    | 'measured_at'
    | 'source_type'
    | 'value_number'
    | 'value_text'
    | 'value_boolean'
  >[];
  /** By which some nutrition plan raises its targets. */
  readonly activeEnergy: readonly MetricDayValue[];
  readonly overrides: readonly TableRow<'day_overrides'>[];
  readonly notes: readonly TableRow<'client_notes'>[];
}
