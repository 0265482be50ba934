/*
 * Holds the ready-made rules and finds which of them a given rule text amounts to. `matchPreset`
 * parses the text, turns away whatever a preset can't express, and compares the rest by frequency,
 * interval and weekdays, so the spelling of the text doesn't matter.
 */
import type { RRuleState } from '@shared/rrule/rule-state';
import { parseRRuleString } from '@shared/rrule/rule-text';

export type PresetId = 'daily' | 'weekdays' | 'mwf' | 'tth' | 'weekly' | 'biweekly' | 'monthly';

export interface RRulePreset {
  id: PresetId;
  label: string;
  rrule: string;
  description: string;
}

const preset = (id: PresetId, label: string, rrule: string, description: string): RRulePreset => ({
  id,
  label,
  rrule,
  description,
});

/**
 * A rule here must stay free of times, month days and an end, since `matchPreset` returns null for
 * these before it compares.
 */
export const PRESETS: readonly RRulePreset[] = [
  preset('daily', 'Daily', 'FREQ=DAILY', 'Every day'),
  preset('weekdays', 'Weekdays', 'FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR', 'Monday to Friday'),
  preset('mwf', 'MWF', 'FREQ=WEEKLY;BYDAY=MO,WE,FR', 'Monday, Wednesday and Friday'),
  preset('tth', 'T/Th', 'FREQ=WEEKLY;BYDAY=TU,TH', 'Tuesday and Thursday'),
  preset('weekly', 'Weekly', 'FREQ=WEEKLY', 'Once a week'),
  preset('biweekly', 'Bi-weekly', 'FREQ=WEEKLY;INTERVAL=2', 'Every other week'),
  preset('monthly', 'Monthly', 'FREQ=MONTHLY', 'Once a month'),
];

/**
 * Sorting makes the order of weekdays irrelevant: `BYDAY=FR,MO,WE` still matches `mwf`.
 */
const rhythm = ({ freq, interval, byWeekday }: RRuleState): string =>
  [freq, interval, ...byWeekday.toSorted()].join();

/** The preset that a rule is; an nth weekday of the month counts as monthly. */
export function matchPreset(text: string | null | undefined): PresetId | null {
  if (!text?.trim()) return null;
  const state = parseRRuleString(text);
  const { byMonthDay, byMonth, bySetPos, byHour, byMinute } = state;
  const isFiner = [byMonthDay, byMonth, bySetPos, byHour, byMinute].some((list) => list.length);
  if (isFiner || state.endType !== 'never') return null;
  return PRESETS.find(({ rrule }) => rhythm(parseRRuleString(rrule)) === rhythm(state))?.id ?? null;
}
