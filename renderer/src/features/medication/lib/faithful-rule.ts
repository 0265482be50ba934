import { isDayKey } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { honouredRule, untilDay } from '@shared/supplements/honoured-rule';
import { MedicationError } from './medication-error';

/**
 * A rule for the schedule engine, or null when the engine would ignore one of its restrictions and
 * so invent doses. An exact end becomes the client's day in the rule, and the instant `limit`.
 */
export function faithfulRule(
  raw: string | null | undefined,
  timezone: string,
): { readonly text: string; readonly limit: number } | null {
  if (!raw?.trim()) return { text: '', limit: Infinity };
  const rule = honouredRule(raw);
  if (!rule?.until?.endsWith('Z')) return rule && { text: rule.text, limit: Infinity };
  const { text, until } = rule;
  const limit = Date.parse(untilDay(until) + until.replace(/^\d{8}T(\d\d)(\d\d)/, 'T$1:$2:'));
  const lastDay = dayKeyInZone(limit, timezone);
  if (!isDayKey(lastDay)) throw new MedicationError('medication.invalidWindow');
  return { text: text.replace(until, lastDay.replaceAll('-', '')), limit };
}
