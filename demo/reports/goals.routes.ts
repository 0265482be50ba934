/*
 * Serves goal figures and goal completions as JSON or CSV, for whichever staff the caller's Team
 * covers. Each request builds a new Team, and goalsOf then ties every goal to one client, one
 * trainer and that trainer's manager before the query's filters apply. The rollups group those
 * entries by one of the three dimensions. Completions come from the audit log instead of the goals
 * themselves, so who completed a goal and when can be told; rollups and events both match them to
 * goals by id.
 */
import { groupBy } from '@shared/core/group-by';
import { asRecord, textOrNull } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { normalizeGoalCategory } from '@shared/goals/goal-category';
import { goalProximity, goalTimeProgress, isGoalAtRisk } from '@shared/goals/progress';
import { csv } from '../http/csv';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { Team } from './team';

const BASE = 'GET /api/v1/analytics/staff/goals';
const DIMENSIONS = ['manager', 'trainer', 'client'] as const;
type Dimension = (typeof DIMENSIONS)[number];

const FIGURES = [
  'total_goals',
  'active_goals',
  'completed_goals',
  'period_completed',
  'completion_rate',
  'at_risk_goals',
];
const EVENT_COLUMNS = [
  'event_id',
  'completed_at',
  'client_id',
  'client_name',
  'trainer_name',
  'goal_title',
  'goal_category',
  'actor_name',
  'actor_role',
];

/**
 * Only an active goal can be at risk: its progress towards the target is weighed against the share
 * of its time that has passed. The clock starts at the entry date, or at the creation date when
 * there is none.
 */
const isAtRisk = (goal: Row, now: string): boolean =>
  goal.status === 'active' &&
  isGoalAtRisk(
    goalProximity(goal.start_value, goal.current_value, goal.target_value),
    goalTimeProgress({
      start: dateOnly(goal.entry_date) ?? dateOnly(goal.created_at),
      deadline: dateOnly(goal.deadline),
      now,
    }),
  );

/**
 * Both ends are inclusive, and a bound that is absent falls back to the day itself, so its
 * comparison holds. With from=2024-03-01 and no end, 2024-03-05 passes and 2024-02-29 does not. A
 * value without a day is never in the period.
 */
function isInPeriod(query: URLSearchParams, instant: unknown): boolean {
  const day = dateOnly(instant);
  return day !== null && day >= (query.get('from') ?? day) && day <= (query.get('to') ?? day);
}

/** The team's goals that pass the query's filters, each with the people it counts for. */
function goalsOf(team: Team, query = new URLSearchParams()) {
  // A filter that is absent lets everything through, while one that is present must match exactly.
  const fits = (name: string, value: unknown) => !query.has(name) || query.get(name) === value;
  return team
    .rows('client_goals')
    .map((goal) => {
      // Team picks a single trainer even for a client who has several, which keeps a goal from
      // being counted twice in a rollup.
      const trainer = team.trainerOf(goal.user_id);
      return { goal, client: String(goal.user_id), trainer, manager: team.managerOf(trainer) };
    })
    .filter(({ goal, trainer }) => team.covers(trainer) && fits('category', goal.category))
    .filter((entry) => DIMENSIONS.every((by) => fits(`${by}_id`, entry[by])));
}

/** Newest first. */
const completionsOf = (team: Team) =>
  team
    .rows('audit_log')
    .filter((entry) => entry.table_name === 'client_goals')
    .filter((entry) => asRecord(entry.row_new).status === 'completed')
    .sort((a, b) => String(b.changed_at).localeCompare(String(a.changed_at)));

function rollup(team: Team, query: URLSearchParams, by: Dimension) {
  // The completions arrive newest first, so the first entry of a goal's group is its latest
  // completion. A completed goal without an audit entry falls back to its own dates.
  const recorded = groupBy(completionsOf(team), (entry) => asRecord(entry.primary_key).id);
  const completedAt = (goal: Row) =>
    recorded.get(goal.id)?.[0]?.changed_at ?? goal.completed_at ?? goal.updated_at;
  return [...groupBy(goalsOf(team, query), (entry) => entry[by])].flatMap(([id, entries]) => {
    // A client may have no trainer and a trainer no manager. Such goals have no row to go to and
    // are left out of this dimension.
    if (id === undefined) return [];
    const goals = entries.map(({ goal }) => goal);
    const completed = goals.filter(({ status }) => status === 'completed');
    // A group exists only because a goal fell into it, so the rate never divides by zero: one
    // completed goal out of four gives 0.25.
    return {
      [`${by}_id`]: id,
      [`${by}_name`]: team.nameOf(id),
      total_goals: goals.length,
      active_goals: goals.filter(({ status }) => status === 'active').length,
      completed_goals: completed.length,
      period_completed: completed.filter((goal) => isInPeriod(query, completedAt(goal))).length,
      completion_rate: completed.length / goals.length,
      at_risk_goals: goals.filter((goal) => isAtRisk(goal, team.today)).length,
    };
  });
}

function events(team: Team, query: URLSearchParams) {
  // The map holds just the goals that pass the filters, so looking up an audit entry here also
  // applies the caller's scope to it.
  const goals = new Map(goalsOf(team, query).map((entry) => [entry.goal.id, entry]));
  const roles = new Map(team.rows('user_company_roles').map((row) => [row.user_id, row.role]));
  return completionsOf(team).flatMap(({ id, primary_key, changed_at, changed_by }) => {
    const entry = goals.get(asRecord(primary_key).id);
    // The audit entry's own time decides, so a goal completed twice can yield two events, of which
    // one may lie outside the period.
    if (!entry || !isInPeriod(query, changed_at)) return [];
    return {
      event_id: id,
      completed_at: changed_at,
      client_id: entry.client,
      client_name: team.nameOf(entry.client),
      trainer_name: team.nameOf(entry.trainer),
      goal_title: entry.goal.title ?? '',
      goal_category: entry.goal.category,
      actor_name: team.nameOf(changed_by),
      actor_role: roles.get(changed_by) ?? (changed_by === entry.client ? 'client' : null),
    };
  });
}

export const routes: RouteFamily = ({ database }) => {
  // Building a Team throws for a caller who is no owner, admin or manager, so that check runs
  // before any figure is computed.
  const read = ({ caller, request }: Call) => [new Team(database, caller), request.query] as const;
  return [
    ...DIMENSIONS.flatMap((by) => [
      route(`${BASE}/by-${by}`, (call) => json({ rows: rollup(...read(call), by) })),
      route(`${BASE}/by-${by}.csv`, (call) =>
        csv([`${by}_id`, `${by}_name`, ...FIGURES], rollup(...read(call), by)),
      ),
    ]),

    route(`${BASE}/categories`, ({ caller }) => {
      // No query is passed on, so the categories cover all goals within the caller's scope
      // whatever filters the request carries.
      const goals = goalsOf(new Team(database, caller));
      const rows = [...groupBy(goals, ({ goal }) => textOrNull(goal.category))]
        .filter(([category]) => category)
        .map(([category, { length }]) => ({
          category,
          category_canonical: normalizeGoalCategory(category),
          total_goals: length,
        }));
      return json({ rows: rows.sort((a, b) => b.total_goals - a.total_goals) });
    }),

    route(`${BASE}/completion-events`, (call) => {
      // A limit that is missing, zero or not a number becomes 50. The CSV route below applies no
      // limit.
      const limit = Number(call.request.query.get('limit')) || 50;
      return json({ events: events(...read(call)).slice(0, limit) });
    }),
    route(`${BASE}/completion-events.csv`, (call) => csv(EVENT_COLUMNS, events(...read(call)))),
  ];
};
