/*
 * Follows invited clients from the invitation to recent training and finds the stage where the
 * largest share is lost. Each invitation is matched to a client by email and reduced to the number
 * of stages reached. These numbers are then counted for all the people together and for each
 * trainer.
 */
import {
  type DropOffAnalysis,
  FUNNEL_STAGES,
  type FunnelResult,
  type FunnelStages,
} from '@shared/analytics/company-jobs';
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { addDays, dateOnly } from '@shared/days/civil-day';
import type { Team } from './team';

/** Each number is how many stages one invited person has reached. */
function stagesOf(people: readonly { readonly reached: number }[]): FunnelStages {
  // Whoever reached a later stage counts in the earlier ones too, so the numbers can only fall
  // from stage to stage.
  const count = (stage: number) => people.filter(({ reached }) => reached >= stage).length;
  return {
    invitationsSent: count(1),
    invitationsAccepted: count(2),
    contractsCreated: count(3),
    firstSession: count(4),
    active30d: count(5),
    overallConversion: people.length > 0 ? count(5) / people.length : 0,
  };
}

function largestDrop(stages: FunnelStages): DropOffAnalysis | null {
  const drops = FUNNEL_STAGES.flatMap(({ key, field }, index) => {
    const before = FUNNEL_STAGES[index - 1];
    // The first stage has none before it, and 0 entered means no drop. With 10 invited and 5
    // accepted, the second stage has a rate of 0.5.
    const entered = before ? stages[before.field] : 0;
    return entered > stages[field] ? { key, rate: 1 - stages[field] / entered } : [];
  });
  const [worst] = drops.sort((a, b) => b.rate - a.rate);
  if (!worst) return null;
  const recommendation = `The largest share is lost before the stage "${worst.key}".`;
  return { biggestDropStage: worst.key, dropRate: worst.rate, recommendation };
}

/** How far the clients who were invited between two days have come. */
export function funnelResult(team: Team, from: string, to: string): FunnelResult {
  // Also those whom another team has taken over: they have come as far, and don't count here.
  const byEmail = new Map(
    team.rows('client_contracts').map(({ client_id: id }) => [team.emailOf(id), id]),
  );
  const sessions = team.sessionDays();
  const people = team
    .rows('invitation_tokens')
    .filter(({ invited_role, status, created_at }) => {
      const day = dateOnly(created_at) ?? '';
      // One that was taken back, as after a typing error, was nobody's to accept.
      return invited_role === 'client' && status !== 'revoked' && from <= day && day <= to;
    })
    .map(({ invited_email, status, assigned_trainer_ids: assigned }) => {
      const client = byEmail.get(String(invited_email));
      const last = sessions.get(client)?.at(-1);
      // In the order of the stages, since the first missing step decides. Accepted and with a
      // contract but no session, the miss is at index 2 and the person has reached 3. With nothing
      // missing it is 1 + 4 = 5.
      const steps = [status === 'accepted', client, last, last && last > addDays(team.today, -30)];
      const missed = steps.findIndex((step) => !step);
      // Somebody without a trainer of their own counts for the first one named in the invitation.
      const invitedTo = Array.isArray(assigned) ? textOrNull(assigned[0]) : null;
      return {
        trainer: team.trainerOf(client) ?? invitedTo ?? undefined,
        reached: 1 + (missed < 0 ? steps.length : missed),
      };
    })
    .filter(({ trainer }) => team.covers(trainer));

  const stages = stagesOf(people);
  return {
    stages,
    dropOff: largestDrop(stages),
    byTrainer: [...groupBy(people, ({ trainer }) => trainer)].flatMap(([trainerId, own]) =>
      trainerId ? { trainerId, trainerName: team.nameOf(trainerId), ...stagesOf(own) } : [],
    ),
  };
}
