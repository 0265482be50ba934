/*
 * Draws one month as a grid of buttons and reports the day that is clicked. The chosen day belongs
 * to the parent, while the month on show is the picker's own state, changed by the header's arrows
 * and by the grid. From that month come the caption, the rows and the marks, which are worked out
 * once and then looked up for each cell by its `dayCode`. All dates are read in UTC.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { todayDtstart } from '@/lib/rrule/rrule-utils';
import { monthCaption } from './calendar-names';
import {
  buildMonthIndicators,
  type DayEventInfo,
  type DayPickerRRuleEvent,
  dayCode,
  type EventCompletionStatus,
  type EventStatusMap,
  type EventType,
  isInMonth,
  isSameDay,
  ymdUtc,
} from './day-picker-logic';
import { MonthArrow } from './month-arrow';
import { type DayAttributes, MonthGrid } from './month-grid';

export type { DayEventInfo, DayPickerRRuleEvent, EventCompletionStatus, EventType };

/** Each kind of event has a corner of its own beside the number. */
const CORNERS: Readonly<Record<EventType, string>> = {
  workout: 'top-0 left-0',
  supplement: 'top-0 right-0',
  meal: 'bottom-0 left-0',
  habit: 'right-0 bottom-0',
};

/**
 * A skipped event is a hollow ring, the other two are filled dots.
 */
const MARKS: Readonly<Record<EventCompletionStatus, string>> = {
  pending: 'bg-foreground-subtle',
  completed: 'bg-success',
  skipped: 'border border-foreground-subtle',
};

/**
 * Beside its own props a cell takes the attributes that the grid hands out, which must reach the
 * button itself.
 */
interface DayCellProps extends Partial<DayAttributes> {
  day: Date;
  selected: boolean;
  inMonth: boolean;
  today: boolean;
  indicators: readonly DayEventInfo[];
  onClick: () => void;
}

/**
 * A day has at most one mark for each kind of event, so the kind can serve as the key and no two
 * marks share a corner. The marks are hidden from screen readers.
 */
function DayCell({
  day,
  selected,
  inMonth,
  today,
  indicators,
  onClick,
  ...attributes
}: DayCellProps) {
  // The grid's attributes come first, so the cell's own type, state and click handler win over
  // them.
  return (
    <button
      {...attributes}
      type="button"
      aria-pressed={selected}
      aria-current={today ? 'date' : undefined}
      onClick={onClick}
      className={cn(
        'figures relative grid h-10 place-items-center rounded-control hover:bg-surface-2',
        !inMonth && 'text-foreground-subtle',
        today && 'text-[color-mix(in_srgb,var(--color-accent-ink)_70%,var(--color-foreground))]',
        selected && 'font-semibold text-accent-ink',
      )}
    >
      <span className={cn(selected && 'scale-108')}>{day.getUTCDate()}</span>
      <span aria-hidden className="absolute h-[22px] w-[30px]">
        {indicators.map(({ type, status }) => (
          <span
            key={type}
            className={cn('absolute size-1 rounded-full', CORNERS[type], MARKS[status])}
          />
        ))}
      </span>
      {selected && <span aria-hidden className="absolute bottom-0 h-0.5 w-3 bg-accent" />}
    </button>
  );
}

interface MonthHeaderProps {
  month: Date;
  onMonthChange: (month: Date) => void;
}

/**
 * The caption is a polite live region, so a new month is read out when an arrow is pressed.
 */
function MonthHeader({ month, onMonthChange }: MonthHeaderProps) {
  const { i18n } = useTranslation();
  const steps = { month, onMonthChange };
  return (
    <div className="flex h-8 items-center">
      <span aria-live="polite" className="mr-auto font-semibold">
        {monthCaption(month, i18n.language)}
      </span>
      <MonthArrow {...steps} step={-1} label="Previous month" />
      <MonthArrow {...steps} step={1} label="Next month" />
    </div>
  );
}

export interface DayPickerProps {
  /** Midnight in UTC. */
  value: Date;
  /**
   * Gets the date of the clicked cell, which can belong to the month before or after the one on
   * show.
   */
  onChange: (day: Date) => void;
  events?: readonly DayPickerRRuleEvent[];
  /** What is recorded of the events, by day. */
  eventStatus?: EventStatusMap;
  className?: string;
}

/** A month of days with marks for what is planned on them and what came of it. */
export function DayPicker({ value, onChange, events, eventStatus, className }: DayPickerProps) {
  const { i18n } = useTranslation();
  // The value only sets the month to begin with; a later value moves the selection but not the
  // page. Any day of a month will do here, as the grid and the marks go by its year and month.
  const [month, setMonth] = useState(value);
  const today = todayDtstart();
  // Expanding the rules is the costly part, so it is kept until an input changes. A parent that
  // builds a new `events` array on each render undoes this. The marks cover the shown month only,
  // so cells of its neighbours stay without any.
  const indicators = useMemo(
    () => buildMonthIndicators(events, month, eventStatus),
    [events, month, eventStatus],
  );
  return (
    <div className={className}>
      <MonthHeader month={month} onMonthChange={setMonth} />
      <MonthGrid
        month={month}
        onMonthChange={setMonth}
        locale={i18n.language}
        entryDays={[ymdUtc(value), ymdUtc(today)]}
      >
        {(day, attributes) => (
          <DayCell
            {...attributes}
            key={attributes['data-day']}
            day={day}
            selected={isSameDay(day, value)}
            inMonth={isInMonth(day, month)}
            today={isSameDay(day, today)}
            indicators={indicators.get(dayCode(day)) ?? []}
            onClick={() => onChange(day)}
          />
        )}
      </MonthGrid>
    </div>
  );
}
