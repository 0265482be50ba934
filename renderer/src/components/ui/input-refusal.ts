import { isOneOf } from '@shared/core/guards';
import { i18n } from '@/i18n';
import { hasUnfinishedYear } from '@/lib/editors/unreadable-entry';
import { formatCalendarDate } from '@/lib/format/dates';
import { formatUpTo } from '@/lib/format/numbers';

const KINDS = ['email', 'url', 'number', 'date'] as const;

/** Why a form won't take this entry: the browser says so in its own language and look. */
export function refusalOf(field: HTMLInputElement): string {
  const { validity, type, min, max, step } = field;
  const isDate = type === 'date';
  const limit = (bound: string) => ({
    limit: isDate ? formatCalendarDate(bound) : formatUpTo(Number(bound), 2),
  });
  // Half a date is missing to the browser, too.
  if (validity.valueMissing && !validity.badInput) return i18n.t('refusal.missing');
  if (hasUnfinishedYear(field)) return i18n.t('refusal.date');
  if (validity.rangeUnderflow)
    return i18n.t(isDate ? 'refusal.tooEarly' : 'refusal.tooLow', limit(min));
  if (validity.rangeOverflow)
    return i18n.t(isDate ? 'refusal.tooLate' : 'refusal.tooHigh', limit(max));
  if (validity.stepMismatch) return i18n.t(step ? 'refusal.other' : 'refusal.wholeNumber');
  return i18n.t(`refusal.${isOneOf(KINDS, type) ? type : 'other'}`);
}

export const firstRefused = (form: HTMLFormElement | null): Element | undefined =>
  [...(form?.elements ?? [])].find(
    (field) => field instanceof HTMLInputElement && !field.validity.valid,
  );
