import { isDayKey } from '@shared/days/civil-day';
import { clock, formatTimeOfDay, parseScheduledTime } from '@shared/days/time-of-day';
import { twoDigits } from '@shared/text/clock-text';
import { enterValue } from './enter-value';

/** In the order in which the fields show it, in both languages. */
const WRITTEN_DATE = /^(\d{1,2})[.,/-]+(\d{1,2})[.,/-]+(\d{4})$/;

const isDated = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && (target.type === 'date' || target.type === 'time');

/** "5:30 pm", "530pm" or "5 p", and "12:30 am"; empty for anything else. */
function inHalfOfDay(written: string): string {
  const [, hours, minutes = '00', half] =
    /^(\d{1,2})[^\dap]*(\d\d)?[^\dap]*([ap])[.m]*$/i.exec(written) ?? [];
  const time = half ? parseScheduledTime(`${hours}:${minutes}`) : null;
  const noon = half?.toLowerCase() === 'p' ? 12 : 0;
  return time ? formatTimeOfDay({ ...time, hour: (time.hour % 12) + noon }) : '';
}

/** The field's value for "1.12.2026", "2026-12-01", "1:30", "1:30 pm" or "24:00"; empty for anything else. */
function fieldValue(type: string, written: string): string {
  if (type === 'time')
    return inHalfOfDay(written) || clock(written.replace(/[.,]/, ':').replace(/^24:/, '0:'));
  if (isDayKey(written)) return written;
  const [, day, month, year] = WRITTEN_DATE.exec(written) ?? [];
  const date = `${year}-${twoDigits(Number(month))}-${twoDigits(Number(day))}`;
  return isDayKey(date) ? date : '';
}

/** "1.12" keeps the year that was there, "1.12.26" and "011226" are of 2026, and "1.12.85" of 1985. */
function withWholeYear(written: string, shownYear: string): string {
  const [, day, month, short] = /^(\d\d|\d+\D+)(\d\d|\d+\D+)(\d\d)$/.exec(written) ?? [];
  if (!short) return `${written}.${shownYear}`;
  const year = 2000 + Number(short);
  return `${day}.${month}.${year > new Date().getFullYear() + 10 ? year - 100 : year}`;
}

/** Tab leads from a typed date to the next field, where people type on. Space opens the calendar. */
function leaveByTab(isWhole: boolean): void {
  const { dataset } = document.documentElement;
  dataset.tabbing = isWhole ? 'whole' : '';
  setTimeout(() => delete dataset.tabbing);
}

/**
 * The browser passes over the marks of a date or time: it takes "1.12.2026" for 11 February, and
 * "1:30" for 13:00. So what is written with marks is read as a whole.
 */
export function readTypedDates(): void {
  let typed = '';
  let shownYear = '';
  let isTimeWhole = false;
  function enter({ target }: Pick<Event, 'target'>, written: string): boolean {
    if (!isDated(target)) return false;
    const value = fieldValue(target.type, written);
    if (value && value !== target.value) enterValue(target, value);
    return value !== '';
  }
  function finish(event: Pick<Event, 'target'>): boolean {
    const isWhole = enter(event, withWholeYear(typed, shownYear));
    typed = '';
    isTimeWhole = false;
    return isWhole;
  }
  function type(event: KeyboardEvent): void {
    const { key, target } = event;
    if (key === 'Tab') leaveByTab(finish(event));
    // Alt or Meta begins a look into another window.
    if (/^(Shift|Alt|Meta)$/.test(key) || !isDated(target)) return;
    // The field has 24 hours, and its browser would open a list of them at the blank of "5:30 pm".
    const isCommand = event.ctrlKey || event.altKey || event.metaKey;
    const isTime = isTimeWhole || (target.type === 'time' && typed !== '' && key !== ' ');
    if (isTime && !isCommand && /^[ ap]$/i.test(key)) {
      event.preventDefault();
      enter(event, `${typed || target.value}${key}`);
      typed = '';
      isTimeWhole = true;
      return;
    }
    isTimeWhole = false;
    if (key === 'Backspace') {
      // The browser empties a whole part.
      typed = typed.replace(/\d*\D*$/, '');
      return;
    }
    const mark = key === ' ' && typed ? '.' : key;
    if (!/^[\d.,:/-]$/.test(mark)) {
      finish(event);
      return;
    }
    // Within "5. 1. 2027", the browser would open its calendar.
    if (mark !== key) event.preventDefault();
    // Without a year, the right day is refused as unfinished.
    if (!typed) shownYear = target.value.slice(0, 4) || '0001';
    typed += mark;
    if (!enter(event, typed)) return;
    // By the last digit, the browser has come to the last part, from where Tab leaves the field.
    event.preventDefault();
    typed = '';
    isTimeWhole = target.type === 'time';
  }
  // Before any component, which may save on the same event.
  document.addEventListener('keydown', type, true);
  // A look into another window, such as a calendar, is no end.
  document.addEventListener(
    'focusout',
    (event) => event.target !== document.activeElement && finish(event),
    true,
  );
  // A day from the calendar would give way to one that was half typed. And as its earliest day changes,
  // a period's end loses the focus that a click there has just given it.
  document.addEventListener('pointerdown', () => finish({ target: document.activeElement }), true);
  // The browser itself pastes nothing into such a field.
  document.addEventListener(
    'paste',
    (event) => enter(event, event.clipboardData?.getData('text').trim() ?? ''),
    true,
  );
}
