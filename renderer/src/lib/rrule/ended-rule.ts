import { endedBefore } from '@shared/rrule/rule-days';
import { i18n } from '@/i18n';
import { formatCalendarDate } from '../format/dates';
import { WordedError } from '../friendly-error';

interface Repeated {
  readonly name: string | null | undefined;
  readonly rule: string | null | undefined;
}

/** Refuses to assign from a template what would never come, since its rule ends before it begins. */
export function refuseEnded({ name, rule }: Repeated, start: string): void {
  const last = endedBefore(rule, start);
  if (last) throw new WordedError(i18n.t('rrule.ended', { name, date: formatCalendarDate(last) }));
}
