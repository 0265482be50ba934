import { addDays, dateOnly, earlierDay } from '../days/civil-day';
import type { Zone } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';
import { lastHabitDay } from './habit-days';
import { isHabitPauseActive, pauseAfter } from './habit-pause';

type HabitColumns = Partial<TableRow<'habits'>>;

const isOn = ({ is_active, archived_at }: HabitColumns) => is_active !== false && !archived_at;

const heldUntil = (habit: HabitColumns, zone: Zone) =>
  lastHabitDay(
    {
      endDate: habit.end_date ?? null,
      archivedAt: habit.archived_at ?? null,
      isActive: habit.is_active !== false,
      updatedAt: habit.updated_at ?? null,
    },
    zone,
  );

/** The days for which it was off become a pause: nobody asked for the habit, so none was missed. */
function pauseWhileOff(stored: HabitColumns, lastDay: string, today: string): HabitColumns {
  const [paused_from, paused_until] = [addDays(lastDay, 1), addDays(today, -1)];
  if (paused_from > paused_until) return {};
  const began = dateOnly(stored.paused_from);
  return began && isHabitPauseActive(stored.paused_until, { pausedFrom: began, today })
    ? { paused_from: earlierDay(began, paused_from) }
    : pauseAfter(stored, { paused_from, paused_until }, today);
}

function onAgain(stored: HabitColumns, lastDay: string, today: string): HabitColumns {
  const hasEnded = (dateOnly(stored.end_date) ?? '9') <= today;
  return { ...pauseWhileOff(stored, lastDay, today), ...(hasEnded && { end_date: null }) };
}

/** An edit of a habit, with what it has to store besides so that it changes no day before today. */
export function habitChanges(
  stored: HabitColumns,
  changes: HabitColumns,
  today: string,
  zone: Zone,
): HabitColumns {
  const kept =
    'paused_from' in changes ? { ...changes, ...pauseAfter(stored, changes, today) } : changes;
  const edited = { ...stored, ...kept };
  const lastDay = isOn(stored) ? today : (heldUntil(stored, zone) ?? today);
  // One that was switched off before it began never held.
  if (lastDay < (dateOnly(edited.start_date) ?? '')) return kept;
  if (isOn(edited)) return isOn(stored) ? kept : { ...onAgain(stored, lastDay, today), ...kept };
  // Archiving tells the day by itself, and who sets the end means it.
  const end = dateOnly(edited.end_date);
  const isKnown = (isOn(stored) && edited.archived_at) || changes.end_date;
  return isKnown || (end && end <= lastDay) ? kept : { ...kept, end_date: lastDay };
}
