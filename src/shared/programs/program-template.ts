import type { UnknownRecord } from '../core/guards';
import type { Language } from '../text/language';

export type LocalizedText = Readonly<Record<Language, string>>;

/** Names either an exercise or an activity. */
export interface TemplateEntry {
  readonly key: string;
  readonly exercise_id?: string;
  readonly activity_type?: string;
  readonly prescription: UnknownRecord;
  readonly notes?: LocalizedText;
}

export interface TemplateWorkout {
  readonly key: string;
  readonly name: LocalizedText;
  /** From 0 to 6, counted from the day on which the program's weeks begin. */
  readonly day: number;
  /** The weeks of its phase in which it takes place, from 1. All of them when absent. */
  readonly weeks?: readonly number[];
  readonly notes?: LocalizedText;
  readonly entries: readonly TemplateEntry[];
}

/** Becomes a phase with one plan. */
export interface TemplatePhase {
  readonly key: string;
  readonly name: LocalizedText;
  readonly weeks: number;
  readonly workouts: readonly TemplateWorkout[];
}

export interface ProgramTemplate {
  readonly id: string;
  /** Rises with every change: the server must compile exactly what the trainer saw. */
  readonly content_version: number;
  readonly name: LocalizedText;
  readonly description: LocalizedText;
  /** The date that the adoption must name: the program's first day, or its last. */
  readonly anchor: 'start_date' | 'race_date';
  readonly phases: readonly TemplatePhase[];
}

export interface ProgramCatalogEntry {
  readonly template: ProgramTemplate;
}
