/** The attention rules that can be measured from the mirror. The server measures the others. */
import {
  ATTENTION_RULES,
  type AttentionMeasurement,
  evaluateAttention,
} from '@shared/analytics/attention';
import type { RiskIndicator } from '@shared/analytics/client-analytics';
import { excusedDays } from '@shared/contracts/day-overrides';
import { addDays, daysBetween, eachDay } from '@shared/days/civil-day';
import type { ClientData } from './client-data';
import type { ConsistencySampler } from './consistency-sampler';
import { lastContractDay } from './contract-section';
import { isoInstant } from './time-spans';

type RiskRows = Pick<
  ClientData,
  'lastDiaryDay' | 'nutritionOverrides' | 'contracts' | 'today' | 'calendarDay' | 'now'
>;

/**
 * Just the two methods used here, so a plain object with both will do as a sampler.
 */
type Grades = Pick<ConsistencySampler, 'trainingAdherenceAt' | 'tenureDaysAt'>;

/** A client who keeps no diary at all has no gap in it. */
function loggingGap(data: RiskRows): AttentionMeasurement {
  const { lastDiaryDay, nutritionOverrides, today } = data;
  const excused = excusedDays(nutritionOverrides, 'nutrition');
  // Counts from the day after the last entry up to and including today, without the excused days.
  // Infinity stands for no entry and always meets the limit below.
  const gap = lastDiaryDay
    ? eachDay(addDays(lastDiaryDay, 1), today).filter((day) => !excused.has(day)).length
    : Infinity;
  // From the window's length on, the client counts as one who keeps no diary, and the gap is no
  // longer a measurement.
  if (gap >= ATTENTION_RULES.logging_gap.windowDays) return { value: null };
  return { value: gap, detail: `${gap} d` };
}

/**
 * The share of planned sessions that were missed, in percent: 3 kept of 4 give 25. With nothing
 * planned the value is null, which also avoids a division by zero.
 */
function trainingMiss(sampler: Grades, now: number): AttentionMeasurement {
  const { planned, completed } = sampler.trainingAdherenceAt(
    now,
    ATTENTION_RULES.training_miss.windowDays,
  );
  // Sessions beyond the plan are cut off, or the share would turn negative.
  const kept = Math.min(completed, planned);
  return {
    value: planned ? (100 * (planned - kept)) / planned : null,
    denominator: planned,
    detail: `${kept}/${planned}`,
  };
}

/**
 * Without an active contract, or without a last day, there is no value, so an ended contract alone
 * raises no risk.
 */
function contractDaysLeft({ contracts, calendarDay }: RiskRows): AttentionMeasurement {
  const isActive = contracts.some(({ status }) => status === 'active');
  const end = isActive && lastContractDay(contracts, calendarDay);
  return end ? { value: daysBetween(calendarDay, end), detail: end } : { value: null };
}

/**
 * Only the factors that evaluateAttention returns become risks; the thresholds are applied there,
 * not here.
 */
export function assessClientRisks(data: RiskRows, sampler: Grades): RiskIndicator[] {
  const { factors } = evaluateAttention(
    {
      logging_gap: loggingGap(data),
      training_miss: trainingMiss(sampler, data.now),
      contract_days_left: contractDaysLeft(data),
    },
    sampler.tenureDaysAt(data.now),
  );
  // The severity depends on how many rules fired together, and all risks share it: one is medium,
  // two are high, three or more critical. With none the index is -1 and the fallback applies, but
  // there is no risk to carry it.
  const severity = (['medium', 'high'] as const)[factors.length - 1] ?? 'critical';
  return factors.map(({ key, value, threshold, unit, detail }) => ({
    type: key,
    severity,
    title: ATTENTION_RULES[key].nameEn,
    description: `${value} ${unit} against a threshold of ${threshold} ${unit}.`,
    indicators: [`${value} ${unit}`, `threshold ${threshold} ${unit}`, detail].filter(Boolean),
    value,
    threshold,
    affectedMetrics: [key],
    detectedDate: isoInstant(data.now),
  }));
}
