import { joinFacts } from '@shared/text/join-facts';
import { formatPace } from '@shared/training/activity-units';
import { describePlannedMetrics } from '@shared/training/planned-metrics';
import type { SessionSetView } from '@shared/training/session-views';
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { formatUpTo } from '@/lib/format';
import type { SetField } from './set-fields';

export const setFigure = (value: number | null): string =>
  value === null ? '' : formatUpTo(value, 2);

/** What the plan asks of a set, in the units of the row's inputs: "8 × 80 kg · RPE 8". */
export function describePlannedSet(
  t: TFunction,
  { plannedReps, plannedMetrics }: SessionSetView,
  fields: readonly SetField[],
): string {
  const fieldOf = (key: string) => fields.find((field) => field.key === key);
  const labelOf = (key: string, fallback: string) => enumLabel(t, 'metricField', key, fallback);
  const weight = fieldOf('weight');
  const load = weight?.planned ? `${setFigure(weight.planned)} ${weight.unit}` : '';
  return joinFacts(
    [setFigure(plannedReps), load].filter(Boolean).join(' × '),
    ...describePlannedMetrics(plannedMetrics, labelOf, (key, value, unit) => ({
      value: key === 'pace' ? formatPace(value) : setFigure(fieldOf(key)?.planned ?? value),
      unit: fieldOf(key)?.unit ?? unit,
    })),
  );
}
