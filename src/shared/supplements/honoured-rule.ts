/*
 * Lets a recurrence rule through only if the scheduler would act on each of its parts. The text is
 * split into named parts, each value is checked against its pattern, and the combination is then
 * checked against what the day calculation for that frequency reads.
 */
import { isDayKey } from '../days/civil-day';
import { parseSupplementRule } from './rule';

const MAX_COUNT = 20_000;

/**
 * Anchored at both ends, so one bad entry fails the whole list, as in "MO,XX".
 */
const listOf = (entry: string) => new RegExp(`^${entry}(,${entry})*$`);
const POSITIVE = /^[1-9]\d*$/;

/** By name, what a part's value may be. */
const PARTS = new Map([
  ['FREQ', /^(DAILY|WEEKLY|MONTHLY|YEARLY)$/],
  ['INTERVAL', POSITIVE],
  ['COUNT', POSITIVE],
  ['BYDAY', listOf('([+-]?[1-5])?(MO|TU|WE|TH|FR|SA|SU)')],
  ['BYMONTHDAY', listOf('-?([1-9]|[12]\\d|3[01])')],
  ['BYMONTH', listOf('(0?[1-9]|1[0-2])')],
  ['WKST', /^MO$/],
  ['UNTIL', /^\d{8}(T([01]\d|2[0-3])[0-5]\d[0-5]\dZ)?$/],
]);

/** The day of a rule's last moment. */
export const untilDay = (until: string) => until.replace(/^(\d{4})(\d\d)(\d\d).*/, '$1-$2-$3');

function isHonoured({
  FREQ,
  INTERVAL,
  COUNT,
  UNTIL,
  BYDAY,
  BYMONTH,
  BYMONTHDAY,
}: Partial<Record<string, string>>): boolean {
  // Without COUNT the comparison is with NaN, which is false, so the rule passes.
  if (!Number.isSafeInteger(Number(INTERVAL ?? 1)) || Number(COUNT) > MAX_COUNT) return false;
  if (UNTIL && (COUNT || !isDayKey(untilDay(UNTIL)))) return false;
  // The day calculation reads BYMONTHDAY first and would drop BYDAY.
  if (BYDAY && BYMONTHDAY) return false;
  // Without BYMONTH only the anchor's month is searched, so named days need it.
  if (FREQ === 'YEARLY') return Boolean(BYMONTH) || !(BYDAY || BYMONTHDAY);
  if (FREQ === 'MONTHLY') return !BYMONTH;
  // Weekly rules compare bare weekdays; the 2 of "2MO" would be lost.
  if (FREQ === 'WEEKLY') return !BYMONTH && !BYMONTHDAY && !/\d/.test(BYDAY ?? '');
  return !BYMONTH && !BYMONTHDAY && !BYDAY;
}

/** A rule of which no part would be ignored, in its plain form, or null: other doses would be due. */
export function honouredRule(raw: string): { text: string; until: string | undefined } | null {
  const parts = raw
    .trim()
    .toUpperCase()
    .replace(/^RRULE:/, '')
    .split(';')
    .map((part) => part.trim());
  const values: Partial<Record<string, string>> = {};
  for (const part of parts) {
    const [, name = '', value = ''] = /^([A-Z]+)=(.+)$/.exec(part) ?? [];
    // Also refuses a repeated part, and the empty one that a trailing semicolon leaves.
    if (!PARTS.get(name)?.test(value) || values[name]) return null;
    values[name] = value;
  }
  const text = parts.join(';');
  return parseSupplementRule(text) && isHonoured(values) ? { text, until: values.UNTIL } : null;
}
