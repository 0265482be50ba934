import { dateOnly, dayParts, daysBetween, daysInMonth, isoWeekday } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import type { TaskGeneratorListItem } from './generator-model';

function isScheduledOn(day: string, { scheduleFrequency, scheduleDays }: TaskGeneratorListItem) {
  if (scheduleDays.length === 0) return true;
  if (scheduleFrequency === 'weekly') return scheduleDays.includes(isoWeekday(day));
  if (scheduleFrequency !== 'monthly') return true;
  const { year, month, dayOfMonth } = dayParts(day);
  // A day that the month lacks may fall on its last one.
  const isLast = dayOfMonth === daysInMonth(year, month);
  return scheduleDays.some((each) => each === dayOfMonth || (isLast && each > dayOfMonth));
}

/** Every how many periods a generator runs is counted from its first day. */
function isInPeriod(day: string, { scheduleFrequency, scheduleConfig }: TaskGeneratorListItem) {
  const [first, interval] = [dateOnly(scheduleConfig.anchor_date), Number(scheduleConfig.interval)];
  if (!first || !interval) return !first || day >= first;
  const [from, to] = [dayParts(first), dayParts(day)];
  const periods = {
    daily: daysBetween(first, day),
    weekly: Math.floor(daysBetween(first, day) / 7),
    monthly: (to.year - from.year) * 12 + to.month - from.month,
    custom: 0,
  };
  return day >= first && periods[scheduleFrequency] % interval === 0;
}

/**
 * The day on which a generator runs next, as far as the server has said. After an edit, a pause or
 * days offline its last word is about a schedule that no longer holds, or about the past.
 */
export function nextRunDay(
  generator: TaskGeneratorListItem,
  today: string,
  zone: string,
): string | null {
  const day = dayKeyInZone(generator.nextGenerationAt, zone);
  const isComing = generator.isActive && day !== null && day >= today;
  return isComing && isScheduledOn(day, generator) && isInPeriod(day, generator) ? day : null;
}
