import {
  ascending,
  buildRRuleString,
  defaultRRuleState,
  type EndType,
  type FreqOption,
  getUpcomingOccurrences,
  nominalDayKey,
  parseRRuleString,
  type RRulePreset,
  type RRuleState,
} from '@/lib/rrule/rrule-utils';
import { toggled } from '@/lib/toggled';

/** What the controls of the editor make of a rule. */

/** How often a series occurs when somebody gives it an end, until they say otherwise. */
const USUAL_COUNT = 10;

/** A position picks among the days selected: without them it would name a day that never comes. */
const NO_DAYS = {
  byWeekday: [],
  byDayEntries: [],
  byMonthDay: [],
  bySetPos: [],
} satisfies Partial<RRuleState>;

export const changeFrequency = (rule: RRuleState | null, freq: FreqOption): RRuleState => ({
  ...(rule ?? defaultRRuleState()),
  ...NO_DAYS,
  byMonth: [],
  monthlyMode: 'byMonthDay',
  freq,
});

/** The series ends as before. */
export function applyPreset(rule: RRuleState | null, preset: RRulePreset): RRuleState {
  const { freq, interval, byWeekday, byDayEntries } = parseRRuleString(preset.rrule);
  return { ...changeFrequency(rule, freq), interval, byWeekday, byDayEntries };
}

/** The days keep the order in which they were picked. */
export function toggleWeekday(rule: RRuleState, weekday: number): RRuleState {
  const byWeekday = toggled(rule.byWeekday, weekday);
  const others = rule.byDayEntries.filter((entry) => entry.weekday !== weekday);
  const isOn = byWeekday.includes(weekday);
  return { ...rule, byWeekday, byDayEntries: isOn ? [...others, { weekday }] : others };
}

export const toggleMonthDay = (rule: RRuleState, day: number): RRuleState => ({
  ...rule,
  ...NO_DAYS,
  byMonthDay: ascending(toggled(rule.byMonthDay, day)),
  monthlyMode: 'byMonthDay',
});

export const pickNthWeekday = (rule: RRuleState, weekday: number, ordinal: number): RRuleState => ({
  ...rule,
  ...NO_DAYS,
  byDayEntries: [{ weekday, ordinal }],
  monthlyMode: 'byWeekday',
});

export const toggleMonth = (rule: RRuleState, month: number): RRuleState => ({
  ...rule,
  byMonth: ascending(toggled(rule.byMonth, month)),
});

/** An end that was chosen before comes back; a new one is that of a series of usual length. */
export function changeEnd(
  rule: RRuleState,
  endType: EndType,
  anchor: Date,
  today: Date,
): RRuleState {
  if (endType === 'count') {
    return { ...rule, endType, count: rule.count && rule.count > 0 ? rule.count : USUAL_COUNT };
  }
  if (endType === 'never' || rule.until) return { ...rule, endType };
  const endless = buildRRuleString({ ...rule, endType: 'never' });
  const last = getUpcomingOccurrences(endless, anchor, today, USUAL_COUNT).at(-1) ?? today;
  return { ...rule, endType, until: nominalDayKey(last) };
}
