/*
 * Checks the trainer reports on a small company in the mirror store: the minutes estimated from
 * chat, the actions with the clients left alone, and the time report with and without the server's
 * figures. The server's activity comes in as a function that rejects unless a test passes another,
 * so a time report computed with the default has to rely on local rows.
 */
import { randomUUID } from 'node:crypto';
import type { StaffActivityResult } from '@shared/analytics/staff-reports';
import { expect, it } from 'vitest';
import { daysAgo, eachCompany, minutesAgo } from '../testing/each-company';
import { estimateChatMinutes } from './time-report';
import { TrainerActivityService } from './trainer-activity-service';

const company = eachCompany();
const { companyId, add, addClient, addConversation } = company;
const me = randomUUID();

const service = (
  screenTime: () => Promise<StaffActivityResult> = () => Promise.reject(new Error('403')),
) => new TrainerActivityService(company.reader(), company.premises, screenTime);

// The third case is out of order and still spans 2 minutes, which needs the sort. The last two
// differ by a millisecond: a gap of exactly five minutes is one sitting of 5, a longer one makes
// two sittings of 1 each.
it.each([
  [[], 0],
  [[0, 30_000], 1],
  [[120_000, 0, 60_000], 2],
  [[0, 300_000], 5],
  [[0, 300_001], 2],
])('messages at %j take %i minutes', (sentAt, minutes) =>
  expect(estimateChatMinutes(sentAt)).toBe(minutes),
);

it('counts what the trainer did, and marks the active clients who were left alone', async () => {
  // Ben is added before Anna, yet the report must list Anna first, by name.
  const [ben, anna] = [addClient('Ben', me), addClient('Anna', me)];
  // Cem stays in `perClient`, but his terminated contract keeps him out of the neglected clients
  // although nothing was ever done for him.
  addClient('Cem', me, { status: 'terminated' });
  // Nobody has closed the contract, though its last day has passed.
  addClient('Dora', me, { start_date: '2025-01-01', end_date: '2025-12-31' });
  // Nobody can have been left alone for longer than they have been here.
  addClient('Emil', me, { start_date: daysAgo(5).slice(0, 10) });
  // Nor for longer than the trainer has had them, or while they take a break.
  const fay = addClient('Fay', randomUUID());
  const taken = { trainer_id: me, client_contract_id: fay.contractId };
  add('client_trainer_assignments', { ...taken, created_at: daysAgo(1) });
  addClient('Gus', me, { status: 'paused' });
  // The plan has no `user_id`, so it reaches Anna only through her contract. At 40 days it counts
  // in `totalActions` but not in the last 30 days.
  add('workout_plans', {
    client_contract_id: anna.contractId,
    created_by: me,
    created_at: daysAgo(40),
  });
  add('client_notes', { user_id: ben.id, created_by: me, created_at: daysAgo(15) });
  // Ben created this session himself. If it counted, his last action would be 1 day ago and not
  // 15, and he would no longer be neglected.
  add('workout_sessions', { user_id: ben.id, created_by: ben.id, created_at: daysAgo(1) });
  const write = addConversation(me, anna.id);
  write(me, daysAgo(2));
  // Anna's own message is no action of the trainer, so her last one remains 2 days ago.
  write(anna.id, daysAgo(1));
  // What is written to a group is attention to nobody.
  addConversation(me, ben.id, anna.id)(me, daysAgo(1));
  const report = await service().computeTrainerActions(me, companyId);
  // The 2 recent actions are Ben's note and the direct message to Anna.
  expect(report).toMatchObject({
    totalActions30d: 2,
    perClient: [
      { clientName: 'Anna', totalActions: 2, totalActions30d: 1, daysSinceLastAction: 2 },
      { clientName: 'Ben', totalActions: 1, daysSinceLastAction: 15 },
      { clientName: 'Cem', daysSinceLastAction: null },
      { clientName: 'Dora', daysSinceLastAction: null },
      { clientName: 'Emil', daysSinceLastAction: null },
      { clientName: 'Fay', daysSinceLastAction: null },
      { clientName: 'Gus', daysSinceLastAction: null },
    ],
    neglectedClients: [{ clientName: 'Ben' }],
  });
  // These counts have no time limit, so the plan from 40 days ago is among the three ones, beside
  // the note and the message.
  expect(report.byType.map(({ count }) => count)).toEqual([0, 1, 0, 0, 0, 1, 1, 0]);
});

it("reports the server's screen time by area and client", async () => {
  // The report works in minutes but the server sends seconds, hence the factor of 60.
  const row = (feature_area: string, minutes: number, client_id?: string, days = 1) => ({
    feature_area,
    total_seconds: minutes * 60,
    client_id,
    bucket: daysAgo(days),
  });
  // Only the first two rows may count: the third is half a day too old and `games` isn't an area
  // of the report. That leaves 10 + 30 = 40 minutes, of which communication is 75 percent.
  const rows = [
    row('admin', 10),
    row('communication', 30, 'anna'),
    row('communication', 99, 'anna', 30.5),
    row('games', 99, 'anna'),
  ];
  // The admin time names no client, so Anna's 30 minutes are all in one area and make 100 percent
  // of her breakdown.
  expect(await service(async () => ({ rows })).computeTrainerTime(me, companyId)).toMatchObject({
    totalMinutes: 40,
    totalMinutes30d: 40,
    trackedMinutes: 40,
    communicationMinutes: 30,
    byArea: [{ area: 'communication', percentOfTotal: 75 }, { area: 'admin' }],
    perClient: [{ clientId: 'anna', totalMinutes30d: 30, breakdown: [{ percentOfTotal: 100 }] }],
  });
});

it('estimates from sessions and chat when the server refuses', async () => {
  const [anna, ben] = [addClient('Anna', me).id, addClient('Ben', me).id];
  const session = { user_id: ben, created_by: me, started_at: daysAgo(3), duration_minutes: 60 };
  add('workout_sessions', session);
  // The cancelled copy must not count, or the sessions would come to 120 minutes.
  add('workout_sessions', { ...session, status: 'cancelled' });
  const write = addConversation(me, anna, ben);
  // Two messages 4 minutes apart are one sitting of 4 minutes, shared equally by the two clients
  // in the group. Ben gets 60 + 2 = 62 and Anna 2. Each call reads the clock anew, and rounding
  // absorbs the few milliseconds between them.
  write(me, minutesAgo(14));
  write(me, minutesAgo(10));
  expect(await service().computeTrainerTime(me, companyId)).toMatchObject({
    sessionDeliveryMinutes: 60,
    communicationMinutes: 4,
    trackedMinutes: null,
    perClient: [
      { clientId: ben, totalMinutes: 62 },
      { clientId: anna, totalMinutes: 2 },
    ],
  });
});
