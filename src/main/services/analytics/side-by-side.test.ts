/*
 * Checks that computing clients together gives the same figures as computing each alone, with less
 * than half as many queries. The busy clients get rows in many tables, at different intervals and
 * in two time zones, next to an idle client, so that rows credited to the wrong client would
 * change a result. The test computes each client in turn, notes the number of queries, then sends
 * the same clients through `sideBySide` on the same job and compares both.
 */
import { randomUUID } from 'node:crypto';
import { addDays, eachDay } from '@shared/days/civil-day';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AnalyticsService } from './analytics-service';
import { computeClientOutline } from './client/client-bundle';
import { readSubject } from './client/consistency-rows';
import { computeSurveyMetrics } from './client/survey-metrics';
import type { JobReads } from './job-reads';
import { readExerciseSummaries } from './portfolio/exercise-tally';
import { sideBySide } from './side-by-side';
import { eachCompany } from './testing/each-company';

const company = eachCompany();
const { companyId, add, addClient, addConversation } = company;
const [today, trainer] = ['2026-10-14', randomUUID()];

// Without fake timers this replaces only the date, so real timers still fire. At 18:00 UTC it is
// still 14 October in Berlin but already the 15th in Auckland, so the clients don't share the same
// local today.
beforeEach(() => void vi.setSystemTime(`${today}T18:00:00Z`));
afterEach(() => void vi.useRealTimers());

/** Every `nth` client does everything every so many days, under two contracts. */
function addBusyClient(nth: number, timezone: string): string {
  const { id: user_id, contractId } = addClient(`Client ${nth}`);
  add('profiles', { id: user_id, full_name: `Client ${nth}`, timezone });
  const later = add('client_contracts', { client_id: user_id, status: 'active', end_date: today });
  const metric_id = add('progress_metrics', { name: 'Mood', metric_key: 'mood' });
  const exercise_id = add('exercises', { name: `Lift ${nth}` });
  const write = addConversation(user_id, trainer);
  // One plan hangs on each contract, so figures have to be gathered over both.
  const plans = [contractId, later].map((client_contract_id) =>
    add('workout_plans', { client_contract_id, start_date: '2026-08-01', published_at: today }),
  );
  for (const workout_plan_id of plans)
    add('workouts', { workout_plan_id, rrule: 'FREQ=WEEKLY;BYDAY=MO,TH' });
  const supplements = add('supplement_plans', { user_id, start_date: '2026-08-01' });
  const plan_item_id = add('supplement_plan_items', { plan_id: supplements, name: 'Zinc' });
  // Clients 3 and 5 have a completed goal and client 2 an active one.
  const goal_id = add('client_goals', { user_id, status: nth % 2 ? 'completed' : 'active' });
  add('goal_milestones', { goal_id, completed: true });
  add('surveys', { name: 'Check-in', client_contract_id: later, rrule: 'FREQ=WEEKLY' });
  // Index 0 is the day 100 days back, so every busy client has rows on it; client 2 goes on with
  // indexes 2, 4, 6 and client 5 with 5, 10, 15.
  for (const day of eachDay(addDays(today, -100), today).filter((_, n) => n % nth === 0)) {
    // `nth` must be a single digit, as 10 would give the invalid hour `010`.
    const at = `${day}T0${nth}:30:00Z`;
    // Three entries share one instant: one from a survey with a metric, one from a device, and one
    // without a source.
    add('metric_entries', { user_id, metric_id, source_type: 'survey', measured_at: at });
    add('metric_entries', { user_id, measured_at: at, source_type: 'device' });
    add('metric_entries', { user_id, measured_at: at });
    add('nutrition_entries', { user_id, entry_date: day });
    add('client_notes', { user_id, created_at: at });
    add('supplement_completions', { user_id, plan_item_id, scheduled_date: day, status: 'TAKEN' });
    write(user_id, at);
    // The trainer writes after the client on the same day; for client 2 that is from 02:30 to
    // 12:00, nine and a half hours later.
    write(trainer, `${day}T12:00:00Z`);
    const session = { user_id, status: 'completed', started_at: at, scheduled_date: day };
    const workout_session_id = add('workout_sessions', session);
    const workout_session_exercise_id = add('workout_session_exercises', {
      workout_session_id,
      exercise_id,
    });
    // The weight depends on the client (52, 53 or 55 kg), so sets that end up with another client
    // show in the comparison.
    const set = { actual_weight_kg: 50 + nth, actual_reps: 5, status: 'completed' };
    add('workout_session_sets', { workout_session_exercise_id, ...set });
  }
  return user_id;
}

it('computes of each client what is computed of it alone, in far fewer queries', async () => {
  add('user_company_roles', { user_id: trainer, role: 'trainer' });
  const clientIds = [
    addBusyClient(2, 'Europe/Berlin'),
    addClient('Idle').id,
    addBusyClient(3, 'Europe/Berlin'),
    addBusyClient(5, 'Pacific/Auckland'),
  ];
  const reader = company.reader();
  // Queries that take long on a busy machine would ask for fewer clients at a time.
  vi.spyOn(performance, 'now').mockReturnValue(0);
  const service = new AnalyticsService({
    reader,
    premises: company.premises,
    catalogRevision: () => company.mirror.store.getAnalyticsCatalogRevision(),
    sessionCompanyId: () => companyId,
    publish: async () => {},
  });
  // Takes its reads as an argument, so that exactly the same work runs on the plain job and on the
  // merged reads.
  const compute = async (reads: JobReads, clientId: string) => {
    const subject = await readSubject(reads, clientId, companyId);
    return {
      outline: await computeClientOutline(reads, subject),
      exercises: await readExerciseSummaries(reads, subject),
      surveys: await computeSurveyMetrics(reads, clientId, companyId, 30),
    };
  };
  const job = service.reads(service.scope());
  // The spies sit on the reader that the service was given, and they still call the real methods.
  const queries = ['rows', 'fields', 'aggregate'].map((name) =>
    vi.spyOn(reader, name as 'rows' | 'fields' | 'aggregate'),
  );
  const countQueries = () => queries.reduce((sum, spy) => sum + spy.mock.calls.length, 0);

  const alone = [];
  // Awaited one after the other, so that no two clients are in progress at once and the count is
  // that of separate work.
  for (const clientId of clientIds) alone.push(await compute(job, clientId));
  const queriesAlone = countQueries();
  const together = await sideBySide(job, clientIds, compute);
  expect(together).toEqual(alone);
  // Equality alone would also hold if both runs came out empty, so the first client's figures are
  // pinned down.
  expect(alone[0]).toMatchObject({
    outline: { workout: { summary: { totalSessions: 45 } }, engagement: { hasData: true } },
    exercises: [{ name: 'Lift 2' }],
  });
  // The spies keep counting, so the difference is what the joint run took. Had the clients alone
  // taken 100 queries, at most 49 would pass.
  expect(countQueries() - queriesAlone).toBeLessThan(queriesAlone / 2);
});
