/*
 * Gathers one client's status summary: adherence over a week, the plans in force, the latest
 * metrics and what is still open. buildStatusRail is the way in; it fixes the week, loads the
 * adherence bundle for it and passes the same client frame to a helper for each remaining section.
 * The sections don't share one end date: plans, surveys and goals are compared with the frame's
 * today, the adherence week and the metric trends end on lastKnownDay, and tasks are judged in the
 * reader's zone.
 */
import type {
  CurrentPlanItem,
  LatestMetric,
  OpenItems,
  StatusRailResult,
} from '@shared/activity/status-rail';
import { addDays, dateOnly } from '@shared/days/civil-day';
import type { Zone } from '@shared/days/client-day';
import { CLOSED_GOAL_STATUSES } from '@shared/goals/progress';
import { wholeDaysOf } from '@shared/metrics/whole-days';
import { standingPlans } from '@shared/nutrition/nutrition-day';
import { clientSurveyRates } from '@shared/surveys/client-surveys';
import { isTaskOverdue } from '@shared/tasks/task-list';
import type { ClientFrame } from '../client-frame';
import { dayValuesOf, metricContext, weekTrend } from '../measurements';
import { dayOverrides } from '../schedule-reads';
import { loadAdherenceBundle, nutritionPlansOf, workoutPlans } from './adherence-bundle';
import { latestMetricKeys } from './metric-cards';

const LATEST_METRICS = 3;
const LATEST_METRICS_DAYS = 30;
/** As far back as the cockpit's longest fixed window. */
const UNANSWERED_DAYS = 90;

/**
 * What the four kinds of rows have in common for items(). The optional fields let a kind that
 * lacks such a column go through the same mapping.
 */
interface Plan {
  readonly id: string;
  readonly name?: string | null;
  readonly phase_id?: string | null;
  readonly start_date?: string | null;
  readonly end_date?: string | null;
}

function currentPlans(client: ClientFrame): CurrentPlanItem[] {
  const { reader, userId, today } = client;
  const phases = reader.rows('phases', {
    where: {
      user_id: userId,
      is_template: { not: true },
      start_date: { lte: today },
      anyOf: [{ end_date: null }, { end_date: { gte: today } }],
    },
    orderBy: { start_date: 'desc' },
  });
  // Only an explicit false switches a plan off; a null is_active still counts as active.
  const workout = workoutPlans(client).filter(
    (plan) => !plan.archived_at && plan.is_active !== false,
  );
  const nutrition = standingPlans(nutritionPlansOf(client), client.contracts, today);
  // The template's name is put in as name, because items() reads that field for each kind.
  const supplement = reader
    .rows('supplement_plans', {
      where: { user_id: userId, status: 'active', archived_at: null },
      orderBy: { start_date: 'desc' },
    })
    .map((plan) => ({ ...plan, name: plan.source_template_name }));

  // A start is given only while it lies ahead. With today at 2026-08-10, a start on 2026-08-12 is
  // returned, but one on 2026-08-01 becomes null.
  const startOf = ({ start_date }: Plan) => {
    const start = dateOnly(start_date);
    return start && start > today ? start : null;
  };
  // A plan without an end falls back to today and so passes the filter, and one that ends today is
  // still kept. Phase names are looked up among the current phases alone, so a plan tied to a
  // finished phase gets null.
  const items = (kind: CurrentPlanItem['kind'], plans: readonly Plan[]) =>
    plans
      .filter((plan) => (dateOnly(plan.end_date) ?? today) >= today)
      .map((plan) => ({
        kind,
        id: plan.id,
        name: plan.name ?? '',
        phase: phases.find(({ id }) => id === plan.phase_id)?.name ?? null,
        startDate: startOf(plan),
        endDate: dateOnly(plan.end_date),
      }));
  return [
    ...items('phase', phases),
    ...items('workout', workout),
    ...items('nutrition', nutrition),
    ...items('supplement', supplement),
  ];
}

function latestMetrics(client: ClientFrame): LatestMetric[] {
  const { today, lastKnownDay, timeZone } = client;
  // Both ends count, hence the 1: with lastKnownDay at 2026-08-30 the 30 days start on 2026-08-01.
  // Reads still run up to today, which may be later than lastKnownDay.
  const from = addDays(lastKnownDay, 1 - LATEST_METRICS_DAYS);
  const keys = latestMetricKeys(client, from, today, LATEST_METRICS);
  const entriesOf = metricContext(client, keys, from, today);
  return keys.map((metric_key) => {
    const entries = entriesOf(metric_key);
    // The first entry supplies the value shown, so this depends on entries coming newest first.
    // Without entries all three fields are null.
    const { value_number = null, value_text = null, measured_at = null } = entries[0] ?? {};
    const byDay = wholeDaysOf(metric_key, dayValuesOf(metric_key, entries, timeZone), today);
    // The trend is split off from the means so that it can be dropped below when the latest entry
    // holds no number.
    const { trend, ...means } = weekTrend(byDay, lastKnownDay);
    return {
      metric_key,
      value_number,
      value_text,
      measured_at,
      ...means,
      trend: value_number === null ? null : trend,
    };
  });
}

/** By their schedules, since a check-in that the client never opened has no row. */
function unansweredSurveys(client: ClientFrame): OpenItems['unansweredSurveys'] {
  const { reader, userId, today, timeZone, contracts } = client;
  // Ends yesterday, since today's check-in can still be answered. For 2026-08-31 the range is
  // 2026-06-03 to 2026-08-30, which is 89 days plus today.
  const [start, end] = [addDays(today, 1 - UNANSWERED_DAYS), addDays(today, -1)];
  const rates = clientSurveyRates(
    {
      companyId: contracts[0]?.company_id ?? '',
      timezone: timeZone,
      today,
      surveys: reader.rows('surveys', {
        where: { client_contract_id: { in: contracts.map(({ id }) => id) } },
        withPast: true,
      }),
      completions: reader.rows('survey_completions', {
        where: { user_id: userId, scheduled_date: { gte: start } },
      }),
      overrides: dayOverrides(client, 'survey', start, end),
    },
    start,
    end,
  );
  // Gives one item for each open day, so a survey can appear several times. Open days of inactive
  // surveys are dropped, and the newest day comes first.
  return rates
    .flatMap(({ surveyId, isActive, openDays }) =>
      isActive ? openDays.map((day) => ({ survey_id: surveyId, scheduled_date: day })) : [],
    )
    .sort((a, b) => b.scheduled_date.localeCompare(a.scheduled_date));
}

/** Whatever is due today isn't overdue yet. */
function openItems(client: ClientFrame, readerZone: Zone): OpenItems {
  const { reader, userId, today, now } = client;
  // Judged like the staff's own lists of tasks, on the calendar of whoever has to do them.
  const tasks = reader
    .rows('tasks', {
      where: { client_id: userId, completed_at: null, due_date: { not: null } },
      orderBy: { due_date: 'asc' },
    })
    .filter((task) => isTaskOverdue(task, now, readerZone));
  // Unlike tasks, goals are compared with the client's own today, and the strict comparison leaves
  // out a deadline that falls on it.
  const goals = reader.rows('client_goals', {
    where: {
      user_id: userId,
      completed_at: null,
      status: { notIn: CLOSED_GOAL_STATUSES },
      deadline: { lt: today },
    },
    orderBy: { deadline: 'asc' },
  });
  return {
    unansweredSurveys: unansweredSurveys(client),
    overdueTasks: tasks.map(({ id, title, due_date }) => ({
      id,
      title: title ?? '',
      due_date: dateOnly(due_date),
    })),
    overdueGoals: goals.map(({ id, title, deadline }) => ({
      id,
      title: title ?? '',
      deadline: dateOnly(deadline),
    })),
  };
}

export function buildStatusRail(client: ClientFrame, readerZone?: Zone): StatusRailResult {
  const { today, lastKnownDay } = client;
  // Seven days with both ends included: 2026-08-14 to 2026-08-20 when lastKnownDay is the 20th.
  const window = { start: addDays(lastKnownDay, -6), end: lastKnownDay };
  const bundle = loadAdherenceBundle(client, window);
  return {
    today,
    weekAdherence: { window, ...bundle.adherenceForRange(window, lastKnownDay) },
    currentPlans: currentPlans(client),
    latestMetrics: latestMetrics(client),
    openItems: openItems(client, readerZone),
  };
}
