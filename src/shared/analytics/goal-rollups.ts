/** The server's figures of goals, by manager, trainer and client. */
import { z } from 'zod';
import { countOrZero as count, serverList, textOrEmpty } from '../core/lenient';

/**
 * Accepts a missing field but not null.
 */
const optionalText = z.string().optional();

/**
 * Strict, so a misspelt filter is rejected instead of being dropped and widening the query
 * unnoticed.
 */
export const goalFiltersSchema = z.strictObject({
  all_time: z.boolean().optional(),
  from: optionalText,
  to: optionalText,
  category: optionalText,
});
export type GoalQueryFilters = z.infer<typeof goalFiltersSchema>;

/**
 * Each id may be left out, and an empty object is valid too. As with the filters, an unknown key
 * is an error.
 */
export const goalScopeSchema = z.strictObject({
  managerId: optionalText,
  trainerId: optionalText,
  clientId: optionalText,
});
export type GoalScope = z.infer<typeof goalScopeSchema>;

/**
 * Loose, in contrast to the filters: fields that the schema doesn't know stay in the parsed rows.
 */
const figures = z.looseObject({
  total_goals: count,
  active_goals: count,
  completed_goals: count,
  period_completed: count,
  /** From 0 to 1. */
  completion_rate: count,
  at_risk_goals: count,
});

/**
 * Adds the id and name of one kind of person to the shared figures, so that the three rollups
 * differ in those two fields only.
 */
const rollup = <Person extends z.ZodRawShape>(person: Person) =>
  z.looseObject({ rows: serverList(figures.extend(person)) });

/**
 * The two ids and the time of completion must be text. The fields marked nullish may be null or
 * absent, so a reader has to handle both.
 */
const completionEvent = z.looseObject({
  event_id: z.string(),
  client_id: z.string(),
  client_name: textOrEmpty,
  trainer_name: z.string().nullish(),
  goal_title: textOrEmpty,
  goal_category: z.string().nullish(),
  completed_at: z.string(),
  actor_name: z.string().nullish(),
  actor_role: z.string().nullish(),
});
export type GoalCompletionEvent = z.infer<typeof completionEvent>;

/**
 * The canonical name may be null or absent, while `category` itself is required.
 */
const category = z.looseObject({
  category: z.string(),
  category_canonical: z.string().nullish(),
  total_goals: count,
});

/**
 * The keys `manager`, `trainer` and `client` are also the type argument of `GoalRollupResponse`,
 * so they must be renamed together. Completions arrive under `events`, the others under `rows`.
 */
export const goalResponses = {
  manager: rollup({ manager_id: z.string(), manager_name: textOrEmpty }),
  trainer: rollup({ trainer_id: z.string(), trainer_name: textOrEmpty }),
  client: rollup({ client_id: z.string(), client_name: textOrEmpty }),
  categories: z.looseObject({ rows: serverList(category) }),
  events: z.looseObject({ events: serverList(completionEvent) }),
};

export type GoalRollupResponse<By extends 'manager' | 'trainer' | 'client'> = z.infer<
  (typeof goalResponses)[By]
>;
export type GoalCategoriesResponse = z.infer<typeof goalResponses.categories>;
export type GoalCompletionEventsResponse = z.infer<typeof goalResponses.events>;

/**
 * The rollup by client as it crosses the bridge. It can have thousands of rows, and the names of
 * their fields would be two thirds of the message.
 */
export const packClientRollup = ({ rows }: GoalRollupResponse<'client'>) =>
  rows.map(
    (row) =>
      [
        row.client_id,
        row.client_name,
        row.total_goals,
        row.active_goals,
        row.completed_goals,
        row.period_completed,
        row.completion_rate,
        row.at_risk_goals,
      ] as const,
  );

/**
 * Derived from the packing function, so a changed column type reaches the unpacking side. Two
 * swapped number columns would still compile.
 */
export type PackedClientRollup = ReturnType<typeof packClientRollup>;

/**
 * Reads by position, so the order must stay that of `packClientRollup`. For example, `['c1', 'A',
 * 10, 4, 6, 2, 0.6, 1]` becomes 10 goals in all, 4 active, 6 completed, 2 of them in the period, a
 * rate of 0.6 and 1 at risk. Extra fields that the loose schema let through are not restored.
 */
export const unpackClientRollup = (packed: PackedClientRollup): GoalRollupResponse<'client'> => ({
  rows: packed.map(([id, name, total, active, completed, inPeriod, rate, atRisk]) => ({
    client_id: id,
    client_name: name,
    total_goals: total,
    active_goals: active,
    completed_goals: completed,
    period_completed: inPeriod,
    completion_rate: rate,
    at_risk_goals: atRisk,
  })),
});
