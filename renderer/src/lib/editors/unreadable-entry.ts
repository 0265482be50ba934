/**
 * Whether the browser can't read an entry, such as "80-82" for a number or half a date. Its value is
 * empty, and would erase what is stored. The field is told to say so.
 */
export const hasUnreadableEntry = (form: Element | null | undefined): boolean =>
  [...(form?.querySelectorAll('input') ?? [])].some(
    (field) => field.validity.badInput && !field.checkValidity(),
  );
