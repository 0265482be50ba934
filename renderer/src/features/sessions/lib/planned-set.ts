/*
 * Turns what the plan asks of one set into a single line of text, with the figures and units of
 * the row's inputs. Each metric is looked up by its key among the row's fields; where a field is
 * missing, the stored metric's own value and unit stand in.
 */
import { joinFacts } from '@shared/text/join-facts';
import { formatPace } from '@shared/training/activity-units';
import { describePlannedMetrics } from '@shared/training/planned-metrics';
import { formatRepRange } from '@shared/training/rep-range';
import type { SessionSetView } from '@shared/training/session-views';
import type { SetPrescription } from '@shared/training/set-prescription';
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { formatUpTo } from '@/lib/format';
import type { SetField } from './set-fields';

/**
 * Null becomes empty text and not a zero, so that it can be filtered out before the facts are
 * joined.
 */
export const setFigure = (value: number | null): string =>
  value === null ? '' : formatUpTo(value, 2);

/** The set itself has only the upper end of a planned range. */
const plannedRepsText = (reps: number | null, planSet: SetPrescription | null): string =>
  reps !== null && planSet?.repsMax === reps
    ? formatRepRange({ reps, min: planSet.repsMin ?? null, max: reps })
    : setFigure(reps);

/** What the plan asks of a set, in the units of the row's inputs: "8 × 80 kg · RPE 8". */
export function describePlannedSet(
  t: TFunction,
  { plannedReps, plannedTempo, plannedMetrics }: SessionSetView,
  planSet: SetPrescription | null,
  fields: readonly SetField[],
): string {
  const fieldOf = (key: string) => fields.find((field) => field.key === key);
  const labelOf = (key: string, fallback: string) =>
    enumLabel(t, 'metricField', key, fieldOf(key)?.label ?? fallback);
  const weight = fieldOf('weight');
  const load = weight?.planned ? `${setFigure(weight.planned)} ${weight.unit}` : '';
  // Filtering before the join keeps a lone figure free of the sign: 8 repetitions without a
  // planned weight give "8". Pace alone passes by the field's figure and is written from the
  // stored value.
  return joinFacts(
    [plannedRepsText(plannedReps, planSet), load].filter(Boolean).join(' × '),
    plannedTempo,
    ...describePlannedMetrics(plannedMetrics, labelOf, (key, value, unit) => ({
      value: key === 'pace' ? formatPace(value) : setFigure(fieldOf(key)?.planned ?? value),
      unit: fieldOf(key)?.unit ?? unit,
    })),
  );
}
