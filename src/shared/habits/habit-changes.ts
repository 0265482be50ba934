import { addDays, dateOnly, earlierDay } from '../days/civil-day';
import type { Zone } from '../days/client-day';
import { type DayTerm, joined, overlap } from '../days/day-term';
import { dayAfterPast, isPastRow, pastRowId } from '../days/past-rows';
import type { TableRow } from '../sdk/table-row';
import { lastHabitDay } from './habit-days';

type Habit = TableRow<'habits'>;
type HabitColumns = Partial<Habit>;

const SCHEDULE = [
  'schedule_kind',
  'weekdays',
  'weekly_target_count',
  'rrule_string',
  'scheduled_times',
] as const;

/** Lists travel as lists or as text in braces. */
const plain = (value: unknown) => String(value ?? '').replace(/[[\]{}"\s]/g, '');

const isRescheduled = (stored: HabitColumns, changes: HabitColumns): boolean =>
  SCHEDULE.some((column) => column in changes && plain(changes[column]) !== plain(stored[column]));

const isOn = ({ is_active, archived_at }: HabitColumns) => is_active !== false && !archived_at;

const lastDayOf = (habit: HabitColumns, zone: Zone, isActive = habit.is_active !== false) =>
  lastHabitDay(
    {
      endDate: habit.end_date ?? null,
      archivedAt: habit.archived_at ?? null,
      isActive,
      updatedAt: habit.updated_at ?? null,
    },
    zone,
  );

const pauseOf = ({ paused_from, paused_until }: HabitColumns): DayTerm | null => {
  const from = dateOnly(paused_from);
  return from && overlap({ from, to: null }, { from: null, to: dateOnly(paused_until) });
};

/** The times for which a habit asks for nothing, as its row tells them. */
function silencesOf(habit: HabitColumns, zone: Zone): DayTerm[] {
  const last = lastDayOf(habit, zone);
  return joined([pauseOf(habit), last ? { from: addDays(last, 1), to: null } : null]);
}

/** The days for which it was off, or will be, unless the row tells them by its end or its archiving. */
function whileOff(stored: HabitColumns, edited: HabitColumns, today: string, zone: Zone) {
  const held = earlierDay(lastDayOf(stored, zone) ?? today, today);
  const isTold = (lastDayOf(edited, zone, true) ?? '9') <= held;
  const off = { from: addDays(held, 1), to: null };
  const until = isOn(edited) ? addDays(today, -1) : null;
  return isTold ? null : overlap(off, { from: null, to: until });
}

/**
 * An edit of a habit, with what it has to store besides so that it changes no day before today. The
 * time for which a habit was off is a pause: nobody asked for it, so none was missed.
 */
export function habitChanges(
  stored: HabitColumns,
  changes: HabitColumns,
  today: string,
  zone: Zone,
): HabitColumns {
  const isOnAgain = !isOn(stored) && isOn({ ...stored, ...changes });
  const hasEnded = isOnAgain && (dateOnly(stored.end_date) ?? today) < today;
  const kept = { ...(hasEnded && { end_date: null }), ...changes };
  const edited = { ...stored, ...kept };

  const isPauseNew = 'paused_from' in changes || 'paused_until' in changes;
  // An archived habit keeps its pause.
  const endsPause = isPauseNew || (isOnAgain && !stored.archived_at);
  const past = { from: null, to: addDays(today, -1) };
  const silences = joined([
    endsPause ? overlap(pauseOf(stored), past) : pauseOf(stored),
    isPauseNew ? pauseOf(edited) : null,
    whileOff(stored, edited, today, zone),
  ]);
  // The row has room for one. With a second, or another schedule, its past gets a row of its own.
  const hasRoom = silences.length < 2 && !isRescheduled(stored, changes);
  const pause = hasRoom ? silences[0] : silences.find(({ to }) => (to ?? today) >= today);
  const asEdited = pauseOf(edited);
  return pause?.from === asEdited?.from && pause?.to === asEdited?.to
    ? kept
    : { ...kept, paused_from: pause?.from ?? null, paused_until: pause?.to ?? null };
}

/**
 * The row that keeps what a habit asked for before today, to be stored when the edited one no longer
 * tells it; else null. `siblings` are all habits of the client.
 */
export function pastHabitToKeep(
  stored: Habit,
  changes: HabitColumns,
  siblings: readonly Habit[],
  { now, today, zone }: { readonly now: string; readonly today: string; readonly zone: Zone },
): Habit | null {
  const yesterday = addDays(today, -1);
  const edited = { ...stored, ...changes, updated_at: now };
  const begin = dayAfterPast(stored, siblings) ?? dateOnly(stored.start_date);
  // The dates that a trainer types are meant for the past as well.
  const typed = { from: dateOnly(edited.start_date), to: dateOnly(edited.end_date) };
  const known =
    begin && overlap(overlap({ from: begin, to: null }, { from: null, to: yesterday }), typed);
  if (isPastRow(stored) || !known) return null;
  const silent = (habit: HabitColumns) =>
    JSON.stringify(silencesOf(habit, zone).flatMap((each) => overlap(each, known) ?? []));
  if (!isRescheduled(stored, changes) && silent(stored) === silent(edited)) return null;
  return {
    ...stored,
    id: pastRowId(stored.id, yesterday),
    end_date: earlierDay(lastDayOf(stored, zone) ?? yesterday, yesterday),
    is_active: false,
    archived_at: now,
    phase_id: null,
    is_system: false,
    system_slug: null,
  };
}
