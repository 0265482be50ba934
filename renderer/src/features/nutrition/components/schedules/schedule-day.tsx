/*
 * Lays out one day of the meal schedule: heading, override editor, then a row for each meal. It
 * keeps no state and hands the caller's callbacks on to the heading and rows.
 */
import type { ReactNode } from 'react';
import type { DayOverrideView } from '@/features/day-overrides/lib/day-override-view';
import { cn } from '@/lib/cn';
import {
  completionKey,
  type MealOccurrence,
  type MealScheduleCompletionItem,
} from '../../lib/meal-schedules';
import { MealScheduleRow } from './meal-schedule-row';
import { ScheduleDayHeading } from './schedule-day-heading';

interface ScheduleDayProps {
  day: string;
  meals: readonly MealOccurrence[];
  today: string;
  /**
   * Keyed by completionKey, which joins schedule and day: a recurring schedule has one id for all
   * its days, so the id alone couldn't tell them apart.
   */
  completions: ReadonlyMap<string, MealScheduleCompletionItem>;
  override: DayOverrideView | null;
  isEdited: boolean;
  onToggleEditor: () => void;
  onDelete: ((scheduleId: string) => void) | undefined;
  /** The editor of its override. */
  children: ReactNode;
}

/**
 * A skipped day still lists and counts its meals, only dimmed. Rows are keyed by schedule id, so a
 * schedule may occur at most once in a day's meals.
 */
export const ScheduleDay = ({
  day,
  meals,
  today,
  completions,
  override,
  isEdited,
  onToggleEditor,
  onDelete,
  children,
}: ScheduleDayProps) => (
  <section>
    <ScheduleDayHeading
      day={day}
      today={today}
      count={meals.length}
      override={override}
      isEdited={isEdited}
      onToggle={onToggleEditor}
    />
    {children}
    <ul className={cn(override?.mode === 'skip' && 'opacity-60')}>
      {meals.map(({ item, anchorDay }) => (
        <MealScheduleRow
          key={item.id}
          item={item}
          anchorDay={anchorDay}
          completion={completions.get(completionKey(item.id, day))}
          onDelete={onDelete}
        />
      ))}
    </ul>
  </section>
);
