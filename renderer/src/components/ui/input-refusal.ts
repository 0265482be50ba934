/*
 * Puts the browser's reason for refusing an input into a translatable sentence, and finds the
 * first refused input of a form. `Input` uses both in its invalid handler. The reason is returned
 * as a function of `t`, so the words are looked up only when it is rendered.
 */
import { isOneOf } from '@shared/core/guards';
import type { Sentence } from '@/hooks/use-sentence';
import { hasUnfinishedYear } from '@/lib/editors/unreadable-entry';
import { formatCalendarDate } from '@/lib/format/dates';
import { formatUpTo } from '@/lib/format/numbers';

const KINDS = ['email', 'url', 'number', 'date'] as const;

/** Why a form won't take this entry: the browser says so in its own language and look. */
export function refusalOf(field: HTMLInputElement): Sentence {
  const { validity, type, min, max, step } = field;
  const isDate = type === 'date';
  const limit = (bound: string) => ({
    limit: isDate ? formatCalendarDate(bound) : formatUpTo(Number(bound), 2),
  });
  // Half a date is missing to the browser, too.
  if (validity.valueMissing && !validity.badInput) return (t) => t('refusal.missing');
  // Asked before the range, because a date such as 0026 also lies below the `min` that `Input`
  // sets by default and would read as too early.
  if (hasUnfinishedYear(field)) return (t) => t('refusal.date');
  if (validity.rangeUnderflow)
    return (t) => t(isDate ? 'refusal.tooEarly' : 'refusal.tooLow', limit(min));
  if (validity.rangeOverflow)
    return (t) => t(isDate ? 'refusal.tooLate' : 'refusal.tooHigh', limit(max));
  // A number field without a `step` attribute steps by 1, so 2.5 is refused for want of a whole
  // number.
  if (validity.stepMismatch) return (t) => t(step ? 'refusal.other' : 'refusal.wholeNumber');
  return (t) => t(`refusal.${isOneOf(KINDS, type) ? type : 'other'}`);
}

/**
 * Goes by the order of the form's elements and passes over buttons, selects and textareas; without
 * a form the result is undefined.
 */
export const firstRefused = (form: HTMLFormElement | null): Element | undefined =>
  [...(form?.elements ?? [])].find(
    (field) => field instanceof HTMLInputElement && !field.validity.valid,
  );
