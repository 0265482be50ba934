/*
 * Translates between rule text and `RRuleState`, in both directions. For reading, the text is cut
 * into a map of keys and values, and `parseRRuleString` hands each value to a small reader that
 * drops what it can't use. `isReadableRule` goes through the same map and the same frequency
 * reader, so it and the parser agree on which frequencies are known. For writing,
 * `buildRRuleString` puts the parts in a fixed order and leaves out the empty ones.
 */
import {
  ascending,
  type ByDayEntry,
  DAY_MAP,
  DAY_NAMES,
  type DayName,
  defaultRRuleState,
  FREQ_OPTIONS,
  type FreqOption,
  type RRuleState,
} from './rule-state';

/** The rule among the lines of a calendar text, without its prefix; zones are ignored. */
function ruleLine(text: string): string {
  const lines = text.split(/[\r\n]+/).map((line) => line.trim());
  // With no line that looks like a rule, the whole text is tried, and parts without a key fall
  // away later.
  const line = lines.find((candidate) => /^(RRULE[:;]|FREQ=)/.test(candidate)) ?? text;
  return line.startsWith('RRULE') ? line.slice(line.indexOf(':') + 1) : line;
}

/**
 * Keys are raised to upper case but values keep theirs; a key that occurs twice keeps its last
 * value.
 */
function readParts(text: string): ReadonlyMap<string, string> {
  return new Map(
    ruleLine(text.trim())
      .split(';')
      .map((part) => [part, part.indexOf('=')] as const)
      .filter(([, equals]) => equals > 0)
      .map(([part, equals]) => [part.slice(0, equals).toUpperCase(), part.slice(equals + 1)]),
  );
}

const readFreq = (value = ''): FreqOption | undefined =>
  FREQ_OPTIONS.find((option) => option.value === value.toLowerCase())?.value;

const readNumber = (value = ''): number => Number.parseInt(value, 10);

const readNumbers = (value = ''): number[] =>
  value
    .split(',')
    .map((piece) => readNumber(piece))
    .filter((number) => !Number.isNaN(number));

const isDayName = (token: string): token is DayName => Object.hasOwn(DAY_MAP, token);

function readDays(value = ''): ByDayEntry[] {
  return value.split(',').flatMap((token) => {
    const name = token.slice(-2);
    const ordinal = token.slice(0, -2);
    // `-1FR` gives weekday 4 with ordinal -1. A plain `FR` or `0FR` gets no ordinal, since
    // `Number` makes 0 of both, and an unknown name is dropped without losing its neighbours.
    if (!isDayName(name) || !/^([+-]?\d+)?$/.test(ordinal)) return [];
    const weekday = DAY_MAP[name];
    return Number(ordinal) ? { weekday, ordinal: Number(ordinal) } : { weekday };
  });
}

function readEnd(
  until: string | undefined,
  count: string | undefined,
): Pick<RRuleState, 'endType' | 'until' | 'count'> {
  // `UNTIL` wins if both ends are given. Only the day survives: `20250131T120000Z` becomes
  // `2025-01-31`, and `writeEnd` later puts the end of that day.
  if (until) {
    const digits = until.replace(/[TZ]/g, '');
    const day = [digits.slice(0, 4), digits.slice(4, 6), digits.slice(6, 8)].join('-');
    return { endType: 'until', until: day, count: null };
  }
  if (count) return { endType: 'count', until: null, count: readNumbers(count)[0] ?? null };
  return { endType: 'never', until: null, count: null };
}

/** Reads as much of a rule as can be read; what can't is as in the daily default. */
export function parseRRuleString(text: string | null | undefined): RRuleState {
  if (!text?.trim()) return defaultRRuleState();
  const parts = readParts(text);
  // `monthlyMode` below depends on the frequency and the weekdays, so both are read before the
  // state is put together.
  const freq = readFreq(parts.get('FREQ')) ?? 'daily';
  const byDayEntries = readDays(parts.get('BYDAY'));
  const weekStart = parts.get('WKST') ?? '';
  return {
    freq,
    interval: readNumber(parts.get('INTERVAL')) || 1,
    byWeekday: byDayEntries.filter((entry) => !entry.ordinal).map((entry) => entry.weekday),
    byDayEntries,
    byMonthDay: readNumbers(parts.get('BYMONTHDAY')),
    byMonth: readNumbers(parts.get('BYMONTH')),
    bySetPos: readNumbers(parts.get('BYSETPOS')),
    monthlyMode:
      freq === 'monthly' && byDayEntries.some((entry) => entry.ordinal)
        ? 'byWeekday'
        : 'byMonthDay',
    byHour: readNumbers(parts.get('BYHOUR')),
    byMinute: readNumbers(parts.get('BYMINUTE')),
    wkst: isDayName(weekStart) ? DAY_MAP[weekStart] : null,
    ...readEnd(parts.get('UNTIL'), parts.get('COUNT')),
  };
}

/**
 * Whether a text names a rule that this application knows. Reading never fails but falls back to
 * every day, so a caller that must not show a plan for an unknown rule checks this first.
 */
export const isReadableRule = (text: string | null | undefined): boolean =>
  !!text && readFreq(readParts(text).get('FREQ')) !== undefined;

const dayName = (weekday: number): DayName => DAY_NAMES[weekday] ?? 'MO';

function writeEnd({ endType, until, count }: RRuleState): string {
  // An end without a usable value is written as no end at all, so the text reads back as `never`.
  if (endType === 'until' && until) return `UNTIL=${until.replaceAll('-', '')}T235959Z`;
  return endType === 'count' && count && count > 0 ? `COUNT=${count}` : '';
}

/** The one form in which rules are stored. */
export function buildRRuleString(state: RRuleState): string {
  const { freq, interval, byWeekday, byDayEntries, wkst } = state;
  // `byWeekday` counts only while `byDayEntries` is empty, so a change of weekdays must reach the
  // entries too.
  const days = byDayEntries.length
    ? byDayEntries.map((entry) => `${entry.ordinal || ''}${dayName(entry.weekday)}`)
    : ascending(byWeekday).map(dayName);
  const list = (key: string, values: readonly (string | number)[]) =>
    values.length ? `${key}=${values.join(',')}` : '';
  // Monday as week start is 0 and thus left out, which `createRRuleInstance` takes for Monday
  // again.
  return [
    `FREQ=${freq.toUpperCase()}`,
    interval > 1 ? `INTERVAL=${interval}` : '',
    list('BYDAY', days),
    list('BYMONTH', ascending(state.byMonth)),
    list('BYMONTHDAY', ascending(state.byMonthDay)),
    list('BYSETPOS', state.bySetPos),
    list('BYHOUR', state.byHour),
    list('BYMINUTE', state.byMinute),
    wkst ? `WKST=${dayName(wkst)}` : '',
    writeEnd(state),
  ]
    .filter(Boolean)
    .join(';');
}
