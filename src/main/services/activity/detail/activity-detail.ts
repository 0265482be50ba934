/*
 * Builds what an expanded row of the activity list shows, from the mirror and for one client.
 * buildActivityDetail picks the reader by the type of the row and passes on its key, which is a
 * session id, a day or a metric's key depending on that type. Meals and metrics are plain queries,
 * and sessions are left to sessionDetail. A supplement day takes more: the client's answers are
 * matched with the doses that the schedule asks for, and the unanswered ones are added.
 */
import type {
  ActivityDetail,
  ActivityDetailArgs,
  Dose,
  MealItem,
  MetricHistoryEntry,
} from '@shared/activity/activity-detail';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { END_OF_DAY, formOnDay } from '@shared/days/past-rows';
import { clock } from '@shared/days/time-of-day';
import { NEWEST_ENTRY_FIRST } from '@shared/metrics/newest-entry';
import {
  confirmationsOf,
  latestConfirmations,
  prescribedAs,
  supplementDaySlotResolver,
} from '@shared/supplements/dose-slots';
import { type Language, languageOf } from '@shared/text/language';
import { type ClientFrame, duringDays } from '../client-frame';
import { metricValueText } from '../feed/texts';
import { measurementsOf } from '../measurements';
import { dayOverrides, supplementCompletionsInRange, supplementSchedule } from '../schedule-reads';
import { punctuality } from './punctuality';
import { sessionDetail } from './session-detail';

/**
 * Counts entries, not days: several measurements of one day use up several places.
 */
const HISTORY_LENGTH = 7;

/**
 * An entry without a meal is compared as the same text that buildActivityDetail uses when no slot
 * is given, so the two defaults have to stay equal.
 */
const mealDetail = ({ reader, userId }: ClientFrame, day: string, slot: string): MealItem[] =>
  reader
    .rows('nutrition_entries', {
      where: { user_id: userId, entry_date: day },
      orderBy: { entry_time: 'asc' },
    })
    // As text, like the feed's: older rows may hold the meal's position as a number.
    .filter((entry) => String(entry.meal_type ?? '') === slot)
    .map((entry) => ({
      id: entry.id,
      food_name: entry.food_name ?? '',
      portion_size: textOrNull(entry.portion_size) ?? finiteOrNull(entry.portion_size),
      calories: finiteOrNull(entry.calories),
    }));

/** By name at last: the mirror's order is another on each computer. */
const inOrder = ({ scheduled_time, name }: Dose) => `${scheduled_time ?? ''} ${name}`;

/** The doses of which the client said something, and those that the day's count calls missed. */
function supplementDayDetail(client: ClientFrame, day: string): Dose[] {
  const { clockZone, today } = client;
  // Reduced to the latest answer per dose before anything else, since the slots, the matching and
  // the list below all build on it. A dose that was skipped and then completed would otherwise
  // appear twice.
  const confirmed = latestConfirmations(supplementCompletionsInRange(client, day, day));
  const overrides = dayOverrides(client, 'supplement', day, day);
  const schedule = { ...supplementSchedule(client), completions: confirmed, overrides, today };
  const slots = supplementDaySlotResolver(schedule)(day);
  const said = confirmationsOf(slots, confirmed);
  // These doses have no row of their own, so the id is made of item and time, which tells apart
  // several doses of one item. Days compare as text, and today itself still counts as pending.
  const unconfirmed = slots
    .filter((slot) => !said.has(slot))
    .map(({ itemId, time }) => ({
      id: `${itemId} ${time}`,
      plan_item_id: itemId,
      scheduled_time: time,
      status: day < today ? 'missed' : 'pending',
      completed_at: null,
      // As the client's phone asks for it by the end of the day.
      item: formOnDay(schedule.items, itemId, `${day} ${END_OF_DAY}`),
    }));
  // Built from the answers and not from the slots, so an answer that fits no slot of the schedule
  // is still listed.
  const taken = confirmed.map((row) => ({ ...row, item: prescribedAs(schedule.items, row) }));
  return [...taken, ...unconfirmed]
    .map((dose) => ({
      id: dose.id,
      name: dose.item?.name ?? '',
      scheduled_time: clock(dose.scheduled_time) || null,
      status: dose.status ?? '',
      completed_at: dose.completed_at ?? null,
      on_time: punctuality(dose.scheduled_time, dose.completed_at, clockZone, day),
    }))
    .sort((a, b) => inOrder(a).localeCompare(inOrder(b)));
}

/** The metric's latest entries, however old the expanded row is. */
const metricHistory = (
  client: ClientFrame,
  key: string,
  language: Language,
): MetricHistoryEntry[] =>
  client.reader
    .rows('metric_entries', {
      where: {
        ...measurementsOf(client.userId, [key]),
        measured_at: duringDays(client, null, client.today),
      },
      orderBy: NEWEST_ENTRY_FIRST,
      limit: HISTORY_LENGTH,
    })
    .map((entry) => ({
      measured_at: entry.measured_at ?? null,
      value_number: entry.value_number ?? null,
      value: metricValueText(entry, language),
    }));

export function buildActivityDetail(
  client: ClientFrame,
  { type, key, slot = '', language = '' }: Omit<ActivityDetailArgs, 'clientUserId'>,
): ActivityDetail {
  // The language goes to sessionDetail as it came, but through languageOf for metrics. A type
  // without a detail of its own yields "none" instead of an error.
  switch (type) {
    case 'workout_session':
      return sessionDetail(client.reader, key, language);
    case 'nutrition_meal':
      return { kind: type, items: mealDetail(client, key, slot) };
    case 'supplement_day':
      return { kind: type, doses: supplementDayDetail(client, key) };
    case 'body_metric':
      return { kind: type, history: metricHistory(client, key, languageOf(language)) };
    default:
      return { kind: 'none' };
  }
}
