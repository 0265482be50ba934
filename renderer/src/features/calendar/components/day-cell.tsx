/*
 * Draws one day of the calendar grid: a header with the day's number and tone, as many chips as
 * the view has room for, and a button for the rest. The cell is also a drop target, identified by
 * its day, onto which the draggable chips of logged sessions can be moved. A button that fills the
 * cell selects the day. The chips and the overflow button are positioned and come later in the
 * markup, so they lie above it and receive their own presses. Selection and the open overflow are
 * kept by the caller and only reflected here.
 */
import { useDroppable } from '@dnd-kit/core';
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatWeekdayDayMonth } from '@/lib/format';
import { formatDayShort } from '@/lib/period-captions';
import { isLoggedSession } from '../lib/calendar-event';
import { chipLimitFor, type ViewMode } from '../lib/calendar-grid';
import type { CalendarDay } from '../lib/compose-calendar';
import { type ChipActions, DraggableChip, EventChip } from './event-chip';

/**
 * Bar, ink and icon for each tone a day can have. `as const` keeps the icon names as literals,
 * which a plain string type would lose.
 */
export const DAY_TONES = {
  good: { bar: 'bg-success', ink: 'text-success-ink', icon: 'checkmark' },
  partial: { bar: 'bg-warning', ink: 'text-warning-ink', icon: 'minus-circle' },
  missed: { bar: 'bg-danger', ink: 'text-danger-ink', icon: 'close' },
  excused: { bar: 'bg-info', ink: 'text-info-ink', icon: 'minus' },
} as const;

interface DayCellProps {
  day: string;
  /**
   * Undefined while the day has no composed content; the cell then shows no chips and no tone, but
   * can still be selected and dropped on.
   */
  content: CalendarDay | undefined;
  mode: ViewMode;
  isToday: boolean;
  isSelected: boolean;
  isOutsideMonth: boolean;
  inTimeframe: boolean;
  isOverflowOpen: boolean;
  actions: ChipActions;
  onSelect: () => void;
  /**
   * Receives the pressed button itself, so the caller knows which element the overflow belongs to.
   */
  onShowMore: (button: HTMLElement) => void;
}

/** Apart from the cell's content: every target renders again whenever any target or drag changes. */
function DropTarget({ day, className, ...cell }: ComponentProps<'div'> & { day: string }) {
  // The id is the day key, so whatever handles the end of a drag can read the target day straight
  // from the drop target's id.
  const { setNodeRef, isOver } = useDroppable({ id: day });
  return (
    <div
      {...cell}
      ref={setNodeRef}
      data-day={day}
      className={cn(className, isOver && 'bg-surface-2')}
    />
  );
}

export function DayCell({ day, content, mode, actions, ...cell }: DayCellProps) {
  const { t, i18n } = useTranslation();
  const { events = [], tone } = content ?? {};
  // With a limit of 3, five events give three chips and a `count` of 2. If the limit is not
  // reached, `slice` returns all events, `count` is 0 and the overflow button is not drawn.
  const shown = events.slice(0, chipLimitFor(mode));
  const count = events.length - shown.length;
  const date = formatWeekdayDayMonth(day);
  const toneLabel = tone ? t(`clients.calendar.dayTone.${tone}`) : undefined;
  const moreLabel = t('clients.calendar.moreEventsAria', { count, date });
  // The number in the header is cut from the day key: for '2026-08-03' `slice(8)` gives '03', and
  // `Number` turns it into 3. The first of a month shows a short date instead, which marks where
  // the month changes. `inTimeframe || undefined` removes the attribute when false, as a selector
  // on its mere presence would also match "false".
  return (
    <DropTarget
      day={day}
      data-in-timeframe={cell.inTimeframe || undefined}
      title={toneLabel}
      className={cn('relative min-w-0 flex-1', mode === 'week' ? 'min-h-70' : 'min-h-27.5')}
    >
      {/* Covers the cell, so that a press beside the chips selects the day. */}
      <button
        type="button"
        aria-label={date}
        aria-pressed={cell.isSelected}
        onClick={cell.onSelect}
        className="absolute inset-0 ring-edge ring-inset -outline-offset-2 aria-pressed:ring-1"
      />
      <div
        className={cn(
          'flex h-6 items-center justify-between px-1 text-2xs',
          cell.inTimeframe && 'bg-surface-2',
        )}
      >
        <span
          aria-current={cell.isToday ? 'date' : undefined}
          className={cn(
            'figures rounded-full px-1.5 font-medium',
            cell.isOutsideMonth && 'font-normal text-foreground-subtle',
            cell.isToday && 'bg-accent text-on-accent',
          )}
        >
          {day.endsWith('-01') ? formatDayShort(day, i18n.language) : Number(day.slice(8))}
        </span>
        {tone && (
          <UIcon
            name={DAY_TONES[tone].icon}
            size={12}
            label={toneLabel}
            className={DAY_TONES[tone].ink}
          />
        )}
      </div>
      {tone && <span className={cn('absolute inset-x-0 top-0 h-0.5', DAY_TONES[tone].bar)} />}
      <div className="space-y-0.5 p-1">
        {shown.map((event) => {
          // Only logged sessions can be dragged. Both components take the same props, so the
          // choice changes nothing else about the chip.
          const Chip = isLoggedSession(event) ? DraggableChip : EventChip;
          return (
            <Chip key={event.id} event={event} actions={actions} showTime={mode !== 'month'} />
          );
        })}
        {count > 0 && (
          <button
            type="button"
            title={moreLabel}
            aria-label={moreLabel}
            aria-haspopup="dialog"
            aria-expanded={cell.isOverflowOpen}
            onClick={({ currentTarget }) => cell.onShowMore(currentTarget)}
            className="relative block rounded-inner pr-1 pl-5 text-2xs text-foreground-muted hover:text-foreground"
          >
            {t('clients.calendar.moreEvents', { count })}
          </button>
        )}
      </div>
    </DropTarget>
  );
}
