/*
 * Draws the weeks as rows of day cells and lets a session be dragged between them by pointer or
 * keyboard. A drop reports the move through "onMove" and remembers the chip. After a later render
 * has removed that chip, a layout effect puts the focus on its successor.
 */
import {
  type CollisionDetection,
  type DragEndEvent,
  type KeyboardCoordinateGetter,
  KeyboardSensor,
  PointerSensor,
  pointerWithin,
  rectIntersection,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { addDays, isoWeekday } from '@shared/days/civil-day';
import { Fragment, type ReactNode, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { weekdayNames } from '@/components/ui/calendar-names';
import { DragArea, placesNow } from '@/components/ui/drag-area';
import { useSpokenDrag } from '@/components/ui/use-spoken-drag';
import { formatLongWeekdayDate } from '@/lib/format';
import { isFocusFree } from '@/lib/input/focus-place';
import { DAY_STEPS, useDayKeys } from '../hooks/use-day-keys';

/** A shorter move is a click. */
const DRAG = { activationConstraint: { distance: 6 } };

/** Into the cell of the day before or after, or of the same weekday one week off. */
const besideDay: KeyboardCoordinateGetter = (event, { context }) => {
  const { active, over, droppableContainers } = context;
  const step = DAY_STEPS.get(event.code);
  // Steps start from the cell the session is over, or from its own day while it is over none. From
  // the 8th, a step of 7 looks for the cell of the 15th.
  const day = String(over?.id ?? active?.data.current?.dayKey);
  const cell = step && placesNow(droppableContainers.getEnabled()).get(addDays(day, step));
  // Other keys and days outside the grid end here, with the key's usual effect left alone.
  if (!cell) return undefined;
  event.preventDefault();
  return { x: cell.left, y: cell.top };
};

/** Enter opens the session, so only Space picks it up. */
const KEYBOARD = {
  coordinateGetter: besideDay,
  keyboardCodes: { start: ['Space'], end: ['Space', 'Enter'], cancel: ['Escape'] },
};

/**
 * A keyboard drag has no pointer coordinates, so there the overlap of the rectangles decides.
 */
const cellUnder: CollisionDetection = (drag) =>
  drag.pointerCoordinates ? pointerWithin(drag) : rectIntersection(drag);

/**
 * Relies on the cells carrying "data-day" and the chips "data-session".
 */
const chipOf = (grid: Element | null, day: string, sessionId: string) =>
  grid?.querySelector(`[data-day="${day}"] [data-session="${sessionId}"]`) ?? undefined;

interface CalendarWeeksProps {
  weeks: readonly { readonly monday: string; readonly days: readonly string[] }[];
  cellOf: (day: string) => ReactNode;
  /** Rendered below each week. */
  summaryOf: (monday: string) => ReactNode;
  onDragStart: () => void;
  /**
   * Called only for a day other than the session's own.
   */
  onMove: (sessionId: string, day: string) => void;
}

/** The grid of days, on which a session can be dragged to another day. */
export function CalendarWeeks({
  weeks,
  cellOf,
  summaryOf,
  onDragStart,
  onMove,
}: CalendarWeeksProps) {
  const weekdays = weekdayNames(useTranslation().i18n.language);
  const sensors = useSensors(useSensor(PointerSensor, DRAG), useSensor(KeyboardSensor, KEYBOARD));
  const spoken = useSpokenDrag((day) => formatLongWeekdayDate(String(day)));

  const { gridRef, gridProps } = useDayKeys();
  const moved = useRef<{ chip: Element; sessionId: string; day: string }>(undefined);

  function drop({ active, over }: DragEndEvent): void {
    const { sessionId, dayKey } = active.data.current ?? {};
    // The session may have gone while it was held.
    if (!over || !sessionId || over.id === dayKey) return;
    const day = String(over.id);
    // Looked up before "onMove", while the chip is still in its old cell.
    const chip = chipOf(gridRef.current, dayKey, sessionId);
    moved.current = chip && { chip, sessionId, day };
    onMove(sessionId, day);
  }

  // Its chip appears anew in the other cell, where it may be among those that don't fit.
  useLayoutEffect(() => {
    // Runs after each render and waits until the old chip has left the document, since the move
    // may take several renders to show.
    if (!moved.current || moved.current.chip.isConnected) return;
    const { sessionId, day } = moved.current;
    moved.current = undefined;
    const grid = gridRef.current;
    // If the chip isn't drawn in the new cell, the first button there takes the focus.
    const place = chipOf(grid, day, sessionId) ?? grid?.querySelector(`[data-day="${day}"] button`);
    if (isFocusFree() && place instanceof HTMLElement) place.focus();
  });

  // The first week supplies the column heads. ISO weekdays count from 1 for Monday, hence the
  // subtraction: Wednesday is 3 and reads index 2.
  return (
    <>
      <div className="flex pb-1 font-medium text-2xs text-foreground-subtle uppercase">
        {weeks[0]?.days.map((day) => (
          <span key={day} className="flex-1 px-2.5">
            {weekdays[isoWeekday(day) - 1]}
          </span>
        ))}
      </div>
      <DragArea
        sensors={sensors}
        collisionDetection={cellUnder}
        accessibility={spoken}
        onDragStart={onDragStart}
        onDragEnd={drop}
      >
        <div ref={gridRef} {...gridProps}>
          {weeks.map(({ monday, days }) => (
            <Fragment key={monday}>
              <div className="flex divide-x divide-hairline border-hairline border-t">
                {days.map(cellOf)}
              </div>
              {summaryOf(monday)}
            </Fragment>
          ))}
        </div>
      </DragArea>
    </>
  );
}
