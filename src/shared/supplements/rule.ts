/**
 * The subset of recurrence rules that supplement schedules use. The clients' apps read rules in
 * exactly this way, ignoring the other parts, so the general expander would count other doses.
 */

const FREQUENCIES = ['DAILY', 'WEEKLY', 'MONTHLY', 'YEARLY'] as const;
const WEEKDAYS = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'];
const MAX_RULE_LENGTH = 1000;

export interface SupplementRuleDay {
  /** Which one of the month, counted from its end when negative; null for every one. */
  readonly ordinal: number | null;
  /** 1 is Monday. */
  readonly weekday: number;
}

export interface SupplementRule {
  readonly freq: (typeof FREQUENCIES)[number];
  readonly interval: number;
  readonly byDay: readonly SupplementRuleDay[];
  readonly byMonthDay: readonly number[];
  readonly byMonth: readonly number[];
  /** The last day, included. */
  readonly until: string | null;
  readonly count: number | null;
}

const ruleBodySafe = (body: string): boolean =>
  body.length <= MAX_RULE_LENGTH && /^[\t -~]*$/.test(body);

const leadingInteger = (text: string): number => Number.parseInt(text, 10);

function readDay(token: string): SupplementRuleDay[] {
  const [, ordinal, name = ''] = /^([+-]?\d+)?([A-Z]{2})$/.exec(token.trim()) ?? [];
  const weekday = WEEKDAYS.indexOf(name) + 1;
  return weekday ? [{ ordinal: Number(ordinal) || null, weekday }] : [];
}

function readUntil(value: string): string[] {
  const digits = /^(\d{4})(\d{2})(\d{2})/.exec(value);
  return digits ? [digits.slice(1).join('-')] : [];
}

/** Null for a rule that is blank, spans lines, or lacks a supported frequency. */
export function parseSupplementRule(raw: string | null | undefined): SupplementRule | null {
  const text = raw?.trim().toUpperCase() ?? '';
  const body = text.replace(/^RRULE(;[^:]*)?:/, '');
  if (/[\r\n]/.test(text) || !ruleBodySafe(body)) return null;

  const parts = body.split(';').map((part) => /^([^=]*)=(.*)$/.exec(part) ?? []);
  const values = (key: string) =>
    parts.flatMap(([, name, value = '']) => (name?.trim() === key ? [value.trim()] : []));
  const tokens = (key: string) => values(key).flatMap((value) => value.split(','));
  const lastPositive = (key: string) =>
    values(key)
      .map(leadingInteger)
      .findLast((number) => number > 0);

  const frequencies = values('FREQ').map((value) => FREQUENCIES.find((known) => known === value));
  const freq = frequencies.at(-1);
  if (!freq || frequencies.includes(undefined)) return null;
  return {
    freq,
    interval: lastPositive('INTERVAL') ?? 1,
    byDay: tokens('BYDAY').flatMap(readDay),
    byMonthDay: tokens('BYMONTHDAY')
      .map(leadingInteger)
      .filter((day) => day !== 0 && Math.abs(day) <= 31),
    byMonth: tokens('BYMONTH')
      .map(leadingInteger)
      .filter((month) => month >= 1 && month <= 12),
    until: values('UNTIL').flatMap(readUntil).at(-1) ?? null,
    count: lastPositive('COUNT') ?? null,
  };
}
