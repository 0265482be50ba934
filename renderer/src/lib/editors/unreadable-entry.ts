import { isDayKey } from '@shared/days/civil-day';

/** Earlier ones have a year that is still being typed. */
export const FIRST_WHOLE_DATE = '1000-01-01';

/** For forms that check their values themselves. */
export const isWholeDay = (day: string): boolean => isDayKey(day) && day >= FIRST_WHOLE_DATE;

/** The browser takes "271226" for a date of the year 26. */
export const hasUnfinishedYear = ({ type, value }: HTMLInputElement): boolean =>
  type.startsWith('date') && value !== '' && value < FIRST_WHOLE_DATE;

/**
 * Whether the browser can't read an entry, such as "80-82" for a number or half a date. Its value is
 * empty, and would erase what is stored.
 */
export const isUnreadable = (field: HTMLInputElement): boolean =>
  field.validity.badInput || hasUnfinishedYear(field);

/** Each such field is told to say so. */
export const hasUnreadableEntry = (form: Element | null | undefined): boolean =>
  [...(form?.querySelectorAll('input') ?? [])].some(
    (field) => isUnreadable(field) && !field.checkValidity(),
  );
