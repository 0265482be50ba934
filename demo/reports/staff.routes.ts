/*
 * Computes performance figures for the trainers and managers whom the caller's Team covers.
 * Trainer figures come first, from recent messages, notes and sessions and from the clients'
 * contracts; manager figures sum or average them over the trainers each one leads. Client counts
 * are the exception and are worked out anew for a manager, since trainers can share a client. The
 * routes for one person compute the whole list and pick from it.
 */
import type { ManagerKPI, TrainerKPI } from '@shared/analytics/staff-reports';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, mean, sum } from '@shared/core/numbers';
import { addDays, dateOnly, HOUR_MS } from '@shared/days/civil-day';
import { overlap } from '@shared/days/day-term';
import { notFound } from '../http/refusal';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { Team } from './team';

const BASE = 'GET /api/v1/analytics/staff';

/** By sender, the hours from a client's first unanswered message to each reply. */
function replyHours(team: Team, messages: readonly Row[]) {
  const replies: { sender: unknown; hours: number }[] = [];
  for (const chat of groupBy(messages, (message) => message.conversation_id).values()) {
    let asked: number | null = null;
    // Waiting times make sense only in order of time, and the rows come in no promised order.
    chat.sort((a, b) => String(a.created_at).localeCompare(String(b.created_at)));
    for (const { sender_id: sender, created_at } of chat) {
      const at = Date.parse(String(created_at));
      if (team.clients.has(String(sender))) {
        // Only the first unanswered message starts the clock. If a client writes at 9:00 and 10:00
        // and the reply comes at 12:00, that is three hours, not two.
        asked ??= at;
      } else if (asked !== null) {
        replies.push({ sender, hours: (at - asked) / HOUR_MS });
        // The next staff message is no reply until the client has written again, so follow-ups
        // don't count.
        asked = null;
      }
    }
  }
  return groupBy(replies, ({ sender }) => sender);
}

/** Whoever of these people has a client counts them, as on their own screens. */
function clientFigures(team: Team, staff: readonly string[], since: string) {
  // A client is taken once however many of these people look after them, which is what lets a
  // manager's count differ from the sum of the trainers'.
  const own = [...team.clients].flatMap(([id, contracts]) =>
    team.trainersOf(id).some((trainer) => staff.includes(trainer)) ? [contracts] : [],
  );
  const activeOn = (day: string) => own.filter((contracts) => team.hasContractOn(day, contracts));
  // Retention looks only at those who were clients on the first day; people who joined later can't
  // raise it.
  const earlier = activeOn(since);
  // As on the dashboards, a follow-up contract that hasn't begun yet keeps the client.
  const kept = earlier.filter((contracts) =>
    contracts.some((contract) => overlap(team.termOf(contract), { from: team.today, to: null })),
  );
  // Without clients on that first day there is no rate, and null keeps that apart from having lost
  // them all, which is 0.
  return {
    totalClients: own.length,
    activeClients: activeOn(team.today).length,
    clientRetentionRate: earlier.length > 0 ? kept.length / earlier.length : null,
  };
}

function trainerFigures(team: Team, days: number) {
  const since = addDays(team.today, -days);
  // The first day itself is excluded: 30 days back from 2024-03-31 is 2024-03-01, so rows count
  // from 2024-03-02 on, which makes 30 days with today. A row without a date becomes an empty text
  // and drops out.
  const recent = (rows: Row[], column = 'created_at') =>
    rows.filter((row) => (dateOnly(row[column]) ?? '') > since);
  const messages = recent(team.rows('chat_messages'));
  const sent = groupBy(messages, (message) => message.sender_id);
  const replies = replyHours(team, messages);
  const notes = groupBy(recent(team.rows('client_notes')), (note) => note.created_by);
  // Sessions go to whoever had the client when they were completed, so a later change of trainer
  // doesn't move them.
  const sessions = groupBy(
    recent(team.rows('workout_sessions'), 'completed_at').filter((s) => s.status === 'completed'),
    (s) => team.trainerAt(s.completed_at, s.user_id, s.client_contract_id),
  );

  // Going by the team's trainers, not by the groups, gives those without any activity a row too,
  // with zeros for the counts.
  return team.trainers.map((trainerId) => {
    const delivered = sessions.get(trainerId) ?? [];
    return {
      trainerId,
      ...clientFigures(team, [trainerId], since),
      sessionsDelivered: delivered.length,
      avgSessionRating: mean(delivered.flatMap((s) => finiteOrNull(s.overall_rating) ?? [])),
      messagesSent: sent.get(trainerId)?.length ?? 0,
      notesWritten: notes.get(trainerId)?.length ?? 0,
      avgResponseHours: mean(replies.get(trainerId)?.map(({ hours }) => hours) ?? []),
    } satisfies TrainerKPI;
  });
}

/**
 * Trainers without a rate are left out instead of counting as 0, so 0.8, null and 0.6 average 0.7.
 */
const meanRetention = (trainers: readonly TrainerKPI[]) =>
  mean(trainers.flatMap((trainer) => trainer.clientRetentionRate ?? []));

function managerFigures(team: Team, days: number): ManagerKPI[] {
  const led = groupBy(trainerFigures(team, days), ({ trainerId }) => team.managerOf(trainerId));
  return team.managers.map((managerId) => {
    const trainers = led.get(managerId) ?? [];
    const staff = trainers.map(({ trainerId }) => trainerId);
    // Only the two counts are used here, so the day from which retention would be measured doesn't
    // matter.
    const { totalClients, activeClients } = clientFigures(team, staff, team.today);
    return {
      managerId,
      trainerCount: trainers.length,
      totalClients,
      activeClients,
      totalSessions: sum(trainers.map((trainer) => trainer.sessionsDelivered)),
      avgTrainerRetention: meanRetention(trainers),
      totalMessages: sum(trainers.map((trainer) => trainer.messagesSent)),
    };
  });
}

export const routes: RouteFamily = ({ database }) => {
  // A missing, zero or unreadable number of days becomes 30.
  const read = ({ caller, request }: Call) =>
    [new Team(database, caller), Number(request.query.get('days')) || 30] as const;
  // Someone outside the caller's team is absent from the list, so they get the same answer as an
  // id that doesn't exist.
  const one = (member: object | undefined) => {
    if (!member) throw notFound('Staff member');
    return json(member);
  };
  return [
    route(`${BASE}/trainers`, (call) => json({ trainers: trainerFigures(...read(call)) })),
    route(`${BASE}/trainers/compare`, (call) => {
      const trainers = trainerFigures(...read(call));
      return json({ trainers, benchmarks: { avgRetention: meanRetention(trainers) } });
    }),
    route(`${BASE}/trainers/:id`, (call) =>
      one(trainerFigures(...read(call)).find(({ trainerId }) => trainerId === call.params.id)),
    ),
    route(`${BASE}/managers`, (call) => json({ managers: managerFigures(...read(call)) })),
    route(`${BASE}/managers/:id`, (call) =>
      one(managerFigures(...read(call)).find(({ managerId }) => managerId === call.params.id)),
    ),
  ];
};
