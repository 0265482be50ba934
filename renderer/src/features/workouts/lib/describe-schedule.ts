import type { TFunction } from 'i18next';
import { describeRRuleStateI18n, isReadableRule, parseRRuleString } from '@/lib/rrule/rrule-utils';

/** A rule that can't be read is shown as it is. */
export const describeSchedule = (rule: string, t: TFunction, firstDay?: string | null): string =>
  isReadableRule(rule) ? describeRRuleStateI18n(parseRRuleString(rule), t, firstDay) : rule;
