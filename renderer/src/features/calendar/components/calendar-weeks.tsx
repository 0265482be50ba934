import {
  DndContext,
  type DragEndEvent,
  PointerSensor,
  pointerWithin,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { isoWeekday } from '@shared/days/civil-day';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { weekdayNames } from '@/components/ui/calendar-names';
import { useSpokenDrag } from '@/components/ui/use-spoken-drag';
import { formatLongWeekdayDate } from '@/lib/format';

/** A shorter move is a click. */
const DRAG = { activationConstraint: { distance: 6 } };

interface CalendarWeeksProps {
  weeks: readonly { readonly monday: string; readonly days: readonly string[] }[];
  cellOf: (day: string) => ReactNode;
  /** Rendered below each week. */
  summaryOf: (monday: string) => ReactNode;
  onDragStart: () => void;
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
  const sensors = useSensors(useSensor(PointerSensor, DRAG));
  const spoken = useSpokenDrag((day) => formatLongWeekdayDate(String(day)));

  function drop({ active, over }: DragEndEvent): void {
    const { sessionId, dayKey } = active.data.current ?? {};
    if (over && over.id !== dayKey) onMove(sessionId, String(over.id));
  }

  return (
    <>
      <div className="flex pb-1 font-medium text-2xs text-foreground-subtle uppercase">
        {weeks[0]?.days.map((day) => (
          <span key={day} className="flex-1 px-2.5">
            {weekdays[isoWeekday(day) - 1]}
          </span>
        ))}
      </div>
      <DndContext
        sensors={sensors}
        collisionDetection={pointerWithin}
        accessibility={spoken}
        onDragStart={onDragStart}
        onDragEnd={drop}
      >
        {weeks.map(({ monday, days }) => (
          <div key={monday}>
            <div className="flex divide-x divide-hairline border-hairline border-t">
              {days.map(cellOf)}
            </div>
            {summaryOf(monday)}
          </div>
        ))}
      </DndContext>
    </>
  );
}
