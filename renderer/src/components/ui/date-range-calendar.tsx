/*
 * Lets a range of days be chosen in a month grid or typed in fields above it. The range belongs to
 * the parent: a click computes the next range from `value` and reports it, and the new `value`
 * colours the days. Only the month shown and the day under the pointer or focus are kept here.
 * That day serves as a provisional end while the range has just its start.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { todayLocalKey } from '@/lib/format';
import { monthCaption } from './calendar-names';
import {
  type DayPosition,
  type DayRange,
  dayPosition,
  initialAnchor,
  nextRangeSelection,
} from './date-range-calendar-logic';
import { isInMonth } from './day-picker-logic';
import { MonthArrow } from './month-arrow';
import { MonthGrid } from './month-grid';
import { TypedRange } from './typed-range';

export interface DateRangeCalendarProps {
  value: DayRange;
  onChange: (next: DayRange) => void;
  /** Of the names of months and weekdays. */
  locale?: string;
  /** The first and the last day that can be chosen. */
  min?: string;
  max?: string;
  className?: string;
}

/**
 * Only the outer side of each end is rounded, so the range looks like one band.
 */
const POSITIONS: Readonly<Record<DayPosition, string>> = {
  start: 'rounded-l-control bg-accent font-bold text-on-accent',
  ende: 'rounded-r-control bg-accent font-bold text-on-accent',
  innen: 'bg-accent-surface',
  außerhalb: 'rounded-control hover:bg-highlight hover:text-foreground',
};

/** One month in which two clicks choose a range of days, which can also be typed. */
export function DateRangeCalendar({
  value,
  onChange,
  locale,
  min,
  max,
  className,
}: DateRangeCalendarProps) {
  const { t } = useTranslation();
  const [today] = useState(() => todayLocalKey());
  // Read once on mounting: a later change of `value` does not turn the page.
  const [month, setMonth] = useState(() => initialAnchor(value, today));
  const [hovered, setHovered] = useState<string | null>(null);
  // With May 4 chosen and the pointer on May 1, the band runs from May 1 to May 4, just as a click
  // there would set it.
  const preview = value.from && !value.to ? hovered : null;
  // A start without an end or preview counts as one day too. That day gets the position 'start',
  // so it needs the rounding on its right side as well.
  const isOneDay = (value.to ?? preview ?? value.from) === value.from;
  // Plain string comparison works as the keys are `YYYY-MM-DD`; `min` and `max` themselves can be
  // chosen.
  const isDisabled = (day: string) => (!!min && day < min) || (!!max && day > max);
  const steps = { month, onMonthChange: setMonth };

  return (
    <div className={className}>
      <TypedRange value={value} today={today} onChange={onChange} min={min} max={max} />
      <div className="flex items-center justify-between">
        <MonthArrow {...steps} step={-1} label={t('common.previousMonth')} />
        <span aria-live="polite" className="font-semibold">
          {monthCaption(month, locale)}
        </span>
        <MonthArrow {...steps} step={1} label={t('common.nextMonth')} />
      </div>
      <div onPointerLeave={() => setHovered(null)}>
        <MonthGrid
          month={month}
          onMonthChange={setMonth}
          locale={locale}
          entryDays={[value.to, value.from, today]}
          isDisabled={isDisabled}
        >
          {(day, attributes) => {
            const key = attributes['data-day'];
            const position = dayPosition(key, value, preview);
            const isOutside = position === 'außerhalb';
            return (
              <button
                {...attributes}
                key={key}
                type="button"
                disabled={isDisabled(key)}
                aria-pressed={!isOutside}
                onPointerEnter={() => setHovered(key)}
                onFocus={() => setHovered(key)}
                onBlur={() => setHovered(null)}
                onClick={() => onChange(nextRangeSelection(value, key))}
                className={cn(
                  // The focus ring overlaps the days beside it.
                  'figures h-7 focus-visible:z-1 disabled:pointer-events-none disabled:opacity-50',
                  !isInMonth(day, month) && 'text-foreground-subtle',
                  POSITIONS[position],
                  isOneDay && 'rounded-control',
                  isOutside && key === today && 'ring-1 ring-edge ring-inset',
                )}
              >
                {day.getUTCDate()}
              </button>
            );
          }}
        </MonthGrid>
      </div>
    </div>
  );
}
