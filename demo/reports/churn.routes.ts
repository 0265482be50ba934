/*
 * Rates how likely each client with a contract today is to leave, for the owner of the company.
 * The rows of the team are first turned into one History per client, in which dates have become
 * ages in days. From that, predict measures the risk factors, turns them into points by their
 * tiers, and adds the points up to a capped score that selects the risk level. Clients with too
 * short a tenure get no score, only the level for insufficient data.
 */
import type { ChurnFactorCode, ChurnPrediction } from '@shared/analytics/churn-predictions';
import { groupBy } from '@shared/core/group-by';
import { clamp, sum } from '@shared/core/numbers';
import { dateOnly, daysBetween } from '@shared/days/civil-day';
import {
  CHURN_FACTOR_KEYS,
  CHURN_FACTORS,
  CHURN_LEVEL_INSUFFICIENT_DATA,
  CHURN_LEVELS,
  CHURN_MIN_DATA,
  CHURN_SCORE_CAP,
  type ChurnFactorKey,
} from '@shared/sdk/schema/churn';
import { forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { Team } from './team';

/** Sessions in 30 days that count as full engagement. */
const FULL_MONTH = 12;
/** From so many days on the history adds no more confidence. */
const FULL_HISTORY = 180;

/** What is known of one client. Lists of numbers are ages in days. */
interface History {
  readonly tenure: number;
  /**
   * Null when the latest contract has no known end.
   */
  readonly daysLeft: number | null;
  readonly contracts: number;
  readonly sessions: readonly number[];
  readonly ownMessages: readonly number[];
  readonly contacts: readonly number[];
  readonly overdueGoals: number;
  readonly goalsReached: readonly number[];
  readonly hasPlan: boolean;
}

/**
 * The limit itself is outside: for 30 days, an age of 29 counts and an age of 30 doesn't.
 */
const within = (ages: readonly number[], days: number) => ages.filter((age) => age < days).length;

/** Null where a factor can't be measured. */
function measure(history: History): Record<ChurnFactorKey, number | null> {
  // The tenure bounds both idle times. Somebody who joined 40 days ago and never trained or wrote
  // is idle for 40 days, whereas the minimum of empty lists alone would be Infinity.
  const { tenure, sessions } = history;
  const now = within(sessions, 30);
  // Sessions aged 30 to 59 days. With 10 of them and 4 since, the drop is 60 percent; with none
  // there is nothing to compare, hence null.
  const before = within(sessions, 60) - now;
  return {
    no_activity_days: Math.min(tenure, ...sessions, ...history.ownMessages),
    session_drop: before > 0 ? (100 * (before - now)) / before : null,
    contract_days_left: history.daysLeft,
    no_contact_days: Math.min(tenure, ...history.contacts),
    overdue_goals: history.overdueGoals,
    no_active_plan: history.hasPlan ? 0 : 1,
  };
}

/**
 * Returns a list of one or none, so that flatMap leaves out factors that don't apply. The last
 * tier reached wins, which requires the tiers to be ordered from the mildest to the most severe.
 */
function fired(code: ChurnFactorKey, value: number | null): ChurnFactorCode[] {
  const { tiers, direction, unit } = CHURN_FACTORS[code];
  if (value === null) return [];
  const tier = tiers.findLast(({ at }) => (direction === 'above' ? value >= at : value <= at));
  return tier ? [{ code, unit, value, threshold: tier.at, points: tier.points }] : [];
}

/**
 * Code, description and condition of each reason to stay.
 */
const PROTECTIVE: readonly (readonly [string, string, (history: History) => boolean])[] = [
  ['regular_training', 'Trains regularly', ({ sessions }) => within(sessions, 30) >= 8],
  ['goal_reached', 'Reached a goal recently', ({ goalsReached }) => within(goalsReached, 60) > 0],
  ['recent_contact', 'In contact this week', ({ contacts }) => within(contacts, 7) > 0],
  ['long_tenure', 'Client for over six months', ({ tenure }) => tenure > FULL_HISTORY],
  ['renewed', 'Has renewed before', ({ contracts }) => contracts > 1],
];

function predict(history: History): Omit<ChurnPrediction, 'clientId'> {
  const isScored = history.tenure >= CHURN_MIN_DATA.count;
  const values = measure(history);
  const codes = isScored ? CHURN_FACTOR_KEYS.flatMap((key) => fired(key, values[key])) : [];
  const score = Math.min(CHURN_SCORE_CAP, sum(codes.map(({ points }) => points)));
  // Takes the first level whose minimum is reached, so the levels have to be listed from the
  // highest minimum down.
  const level = isScored ? CHURN_LEVELS.find(({ minScore }) => score >= minScore) : undefined;
  // A tenure of 90 days gives a confidence of 50, and 6 sessions in the last 30 days an engagement
  // of 50. Engagement is reported even for clients who aren't scored.
  return {
    riskLevel: level?.key ?? CHURN_LEVEL_INSUFFICIENT_DATA,
    probability: score,
    confidence: isScored ? clamp((100 * history.tenure) / FULL_HISTORY, 0, 100) : 0,
    engagementScore: clamp((100 * within(history.sessions, 30)) / FULL_MONTH, 0, 100),
    riskFactorCodes: codes,
    riskFactors: codes.map(({ code }) => ({ type: code, description: code.replaceAll('_', ' ') })),
    protectiveFactors: PROTECTIVE.filter(([, , holds]) => isScored && holds(history)).map(
      ([type, description]) => ({ type, description }),
    ),
  };
}

function predictions(team: Team): ChurnPrediction[] {
  const { today } = team;
  // Rows without a readable date are dropped. A date ahead of today gives a negative age, which is
  // why only deadlines with an age above 0 are overdue, and one that falls today is not.
  const ages = (rows: readonly Row[] = [], column = 'created_at') =>
    rows.flatMap((row) => dateOnly(row[column]) ?? []).map((day) => daysBetween(day, today));
  const byClient = (rows: Row[]) => groupBy(rows, ({ user_id }) => user_id);
  const sessions = team.sessionDays();
  const notes = byClient(team.rows('client_notes'));
  const goals = byClient(team.rows('client_goals'));
  const plans = byClient(team.currentWorkoutPlans());
  const chats = byClient(team.rows('chat_conversation_participants'));
  const messages = groupBy(team.rows('chat_messages'), (message) => message.conversation_id);

  return [...team.clients].flatMap(([id, contracts]) => {
    if (!team.hasContractOn(today, contracts)) return [];
    // Relies on the team listing a client's contracts from the oldest to the newest.
    const latest = contracts.at(-1);
    const end = (latest && team.termOf(latest)?.to) ?? null;
    const chat = (chats.get(id) ?? []).flatMap((seat) => messages.get(seat.conversation_id) ?? []);
    const ofStatus = (status: string) => goals.get(id)?.filter((goal) => goal.status === status);
    const prediction = predict({
      tenure: daysBetween(team.joinedOn(contracts) ?? today, today),
      daysLeft: end === null ? null : daysBetween(today, end),
      contracts: contracts.length,
      sessions: (sessions.get(id) ?? []).map((day) => daysBetween(day, today)),
      ownMessages: ages(chat.filter(({ sender_id }) => sender_id === id)),
      contacts: [...ages(notes.get(id)), ...ages(chat.filter(({ sender_id }) => sender_id !== id))],
      overdueGoals: ages(ofStatus('active'), 'deadline').filter((age) => age > 0).length,
      goalsReached: ages(ofStatus('completed'), 'completed_at'),
      hasPlan: plans.has(id),
    });
    return { clientId: id, clientName: team.nameOf(id), ...prediction };
  });
}

export const routes: RouteFamily = ({ database }) => [
  route('GET /api/v1/predictions/churn/company/:id', ({ params, caller }) => {
    if (!caller.roles.includes('owner') || params.id !== caller.companyId)
      throw forbidden("Churn predictions are for the company's owner");
    return json({ predictions: predictions(new Team(database, caller)) });
  }),
];
