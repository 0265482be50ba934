/*
 * Converts phases between the stored row, the form and the view model, and sorts them by date.
 * Reading goes through `toPhaseForm`, which fills gaps with defaults, and `toPhaseCardVM`, which
 * adds the id and the ownership; `phaseColumns` leads back to the row. Whatever depends on the
 * date takes `today` as an argument, so the caller decides whose calendar counts.
 */
import { isOneOf } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly, dayCount } from '@shared/days/civil-day';
import { PHASE_INTENTS, type PhaseIntent } from '@shared/habits/phase-intents';
import { phaseLifecycle } from '@shared/habits/phase-rollover';
import type { TableRow } from '@shared/sdk/table-row';
import type { BadgeVariant } from '@/components/ui/badge';

export type PhaseRow = TableRow<'phases'>;

/**
 * Keyed by the intent type, so a new intent does not compile until it has a variant here.
 */
export const INTENT_BADGE_VARIANT: Readonly<Record<PhaseIntent, BadgeVariant>> = {
  strength: 'info',
  hypertrophy: 'info',
  endurance: 'info',
  cut: 'warning',
  bulk: 'warning',
  maintenance: 'default',
  peak: 'accent',
  recovery: 'success',
  other: 'secondary',
};

export interface PhaseTargetOutcome {
  readonly key: string;
  readonly value: number;
}

export interface PhaseFormData {
  readonly name: string;
  readonly intent: PhaseIntent;
  /**
   * Empty if the row has no start date; `phaseProblem` then refuses the form.
   */
  readonly startDate: string;
  /** The last day. Null or empty for a phase that never ends. */
  readonly endDate: string | null;
  /**
   * Null and empty text are stored alike, as null.
   */
  readonly notes: string | null;
  readonly colorHint: string | null;
  readonly targetOutcomes: readonly PhaseTargetOutcome[];
  readonly isTemplate: boolean;
}

/**
 * Of two outcomes with the same key the last one wins, so repeated names have to be refused before
 * this.
 */
export const serializeTargetOutcomes = (outcomes: readonly PhaseTargetOutcome[]) =>
  Object.fromEntries(outcomes.map(({ key, value }) => [key, value]));

/**
 * Leaves out values that are not finite numbers: { weight: 80, squat: 'Deep' } gives only weight.
 * Whoever writes the result back must merge in the rest from the row.
 */
export const parseOutcomesForForm = (stored: unknown): PhaseTargetOutcome[] =>
  Object.entries(jsonRecord(stored)).flatMap(([key, raw]) => {
    const value = finiteOrNull(raw);
    return value === null ? [] : { key, value };
  });

/**
 * Needs no id, so that a new form gets its defaults here too. An intent outside the known list
 * becomes 'other'.
 */
export const toPhaseForm = (row: Omit<PhaseRow, 'id'>): PhaseFormData => ({
  name: row.name ?? '',
  intent: isOneOf(PHASE_INTENTS, row.intent) ? row.intent : 'other',
  startDate: dateOnly(row.start_date) ?? '',
  endDate: dateOnly(row.end_date),
  notes: row.notes ?? null,
  colorHint: row.color_hint ?? null,
  targetOutcomes: parseOutcomesForForm(row.target_outcomes),
  isTemplate: row.is_template ?? false,
});

export const emptyPhaseForm = (today: string): PhaseFormData => toPhaseForm({ start_date: today });

export const toPhaseCardVM = (row: PhaseRow) => ({
  ...toPhaseForm(row),
  id: row.id,
  ownerProfileId: row.user_id ?? '',
  companyId: row.company_id ?? null,
  createdBy: row.created_by ?? null,
  createdAt: row.created_at ?? null,
  updatedAt: row.updated_at ?? null,
});

export type PhaseCardVM = ReturnType<typeof toPhaseCardVM>;

/** A cleared field is sent as null: left out, it would come back with the next pull. */
export const phaseColumns = (form: PhaseFormData): Partial<PhaseRow> => ({
  name: form.name,
  intent: form.intent,
  start_date: form.startDate,
  end_date: form.endDate || null,
  notes: form.notes || null,
  color_hint: form.colorHint || null,
  target_outcomes: serializeTargetOutcomes(form.targetOutcomes),
  is_template: form.isTemplate,
});

type Span = Pick<PhaseFormData, 'startDate' | 'endDate'>;

export const isPhaseActive = (phase: Span, today: string) =>
  phaseLifecycle(phase, today) === 'active';
export const isPhaseUpcoming = (phase: Span, today: string) =>
  phaseLifecycle(phase, today) === 'upcoming';
export const isPhasePast = (phase: Span, today: string) => phaseLifecycle(phase, today) === 'ended';

/** `phases` come latest start first; the upcoming ones are turned to have the next one first. */
export const phaseBuckets = (phases: readonly PhaseCardVM[], today: string) => ({
  active: phases.filter((phase) => isPhaseActive(phase, today)),
  upcoming: phases
    .filter((phase) => isPhaseUpcoming(phase, today))
    .sort((a, b) => a.startDate.localeCompare(b.startDate)),
  past: phases.filter((phase) => isPhasePast(phase, today)),
});

/** `elapsed` is the week that contains `today`, from 1; `total` is null for an open phase. */
export function phaseProgressWeeks({ startDate, endDate }: Span, today: string) {
  // A week that has begun counts as a whole one: 8 days give ceil(8 / 7) = 2. A day before the
  // start, or a missing start, gives 0.
  const weeksUntil = (day: string) =>
    startDate && day >= startDate ? Math.ceil(dayCount(startDate, day) / 7) : 0;
  const total = endDate ? weeksUntil(endDate) : null;
  // Elapsed stops at the total: in the tenth week after the start of a phase of four weeks it is
  // 4. Infinity lets an open phase count on without a limit.
  return { elapsed: Math.min(weeksUntil(today), total ?? Number.POSITIVE_INFINITY), total };
}
