import { asRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { DAY_MS, dayCount, ymdUtc } from '@shared/days/civil-day';
import type { CyclePeriodItem } from './cycle-records';

export type CyclePhase = 'menstrual' | 'follicular' | 'ovulation' | 'luteal';

export interface CycleDayInfo {
  readonly periodId: string;
  /** Null when the recorded lengths don't place the day. */
  readonly phase: CyclePhase | null;
  readonly day: number;
  readonly cycleLength: number | null;
  readonly isPredicted: boolean;
}

const USUAL_PERIOD_DAYS = 5;
const LUTEAL_DAYS = 14;

function phaseOf(day: number, periodLength: number, cycleLength: number | null): CyclePhase | null {
  if (day <= periodLength) return 'menstrual';
  if (cycleLength === null) return null;
  const fromOvulation = day - (cycleLength - LUTEAL_DAYS);
  if (Math.abs(fromOvulation) <= 1) return 'ovulation';
  return fromOvulation < 0 ? 'follicular' : 'luteal';
}

const lengthOf = (...values: unknown[]) =>
  values.map(finiteOrNull).find((days) => days !== null && days > 0) ?? null;

/**
 * Day 1 is the latest start up to `today`. A recorded one counts though it had been predicted for some days
 * later: a cycle is longer than two weeks.
 */
export function getPhaseForDate(
  today: string,
  periods: readonly CyclePeriodItem[],
  settingsRow: unknown,
): CycleDayInfo | null {
  const order = ({ startDate, isPredicted }: CyclePeriodItem) =>
    startDate.getTime() - (isPredicted ? LUTEAL_DAYS * DAY_MS : 0);
  const [period] = periods
    .filter(({ startDate }) => dayCount(ymdUtc(startDate), today) > 0)
    .sort((a, b) => order(b) - order(a));
  if (!period) return null;
  const settings = asRecord(settingsRow);
  const day = dayCount(ymdUtc(period.startDate), today);
  const expected = lengthOf(period.cycleLength, settings.cycle_length);
  // One that is overdue turns out longer, and nobody knows yet by how much.
  const cycleLength = expected !== null && day > expected ? null : expected;
  const periodLength = period.endDate
    ? dayCount(ymdUtc(period.startDate), ymdUtc(period.endDate))
    : (lengthOf(period.periodLength, settings.period_length) ?? USUAL_PERIOD_DAYS);
  return {
    periodId: period.id,
    phase: phaseOf(day, periodLength, cycleLength),
    day,
    cycleLength,
    isPredicted: period.isPredicted,
  };
}
