import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { DAY_MS, dtstartFromDay } from '@/lib/rrule/rrule-utils';
import { weekdayNames } from './calendar-names';
import { buildMonthRows, isInMonth, ymdUtc } from './day-picker-logic';

const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

/** What the button of a day carries, so that the keys find it. */
export interface DayAttributes {
  'data-day': string;
  tabIndex: number;
}

interface MonthGridProps {
  month: Date;
  /** The keys moved into another month. */
  onMonthChange: (month: Date) => void;
  locale?: string | undefined;
  /** Where the Tab key enters, the first of them that is in view. */
  entryDays: readonly (string | null | undefined)[];
  isDisabled?: (day: string) => boolean;
  /** Draws the button of a day. */
  children: (day: Date, attributes: DayAttributes) => ReactNode;
}

const dayOf = (target: EventTarget): string | undefined =>
  target instanceof HTMLElement ? target.dataset.day : undefined;

/** The days of a month under their weekdays: one tab stop, navigated with the arrow keys. */
export function MonthGrid({
  month,
  onMonthChange,
  locale,
  entryDays,
  isDisabled = () => false,
  children,
}: MonthGridProps) {
  const gridRef = useRef<HTMLDivElement>(null);
  const walked = useRef(false);
  const [current, setCurrent] = useState<string>();

  useLayoutEffect(() => {
    if (!walked.current) return;
    walked.current = false;
    gridRef.current?.querySelector<HTMLElement>(`[data-day="${current}"]`)?.focus();
  }, [current]);

  const days = buildMonthRows(month).flat();
  const keys = days.map(ymdUtc);
  const entries = [
    current,
    ...entryDays,
    ...keys.filter((_, at) => isInMonth(days[at] ?? month, month)),
  ];
  const entry = entries.find((key) => key && keys.includes(key) && !isDisabled(key));

  const walk = (event: KeyboardEvent) => {
    const from = dayOf(event.target);
    const step = STEPS[event.key];
    if (!from || !step) return;
    event.preventDefault();
    const day = new Date(dtstartFromDay(from).getTime() + step * DAY_MS);
    if (isDisabled(ymdUtc(day))) return;
    walked.current = true;
    setCurrent(ymdUtc(day));
    if (!isInMonth(day, month)) onMonthChange(day);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the days' own buttons
    <div
      ref={gridRef}
      onKeyDown={walk}
      onFocus={(event: FocusEvent) => setCurrent(dayOf(event.target))}
      className="grid grid-cols-7 text-center"
    >
      {weekdayNames(locale).map((name) => (
        <span key={name} className="text-2xs text-foreground-subtle leading-7">
          {name}
        </span>
      ))}
      {days.map((day, at) => {
        const key = keys[at] ?? '';
        return children(day, { 'data-day': key, tabIndex: key === entry ? 0 : -1 });
      })}
    </div>
  );
}
