/*
 * Rejects an intake submission or turns it into a client through the staff API. Both writes go
 * through sendOnce under a key that holds the submission id, along with a callback that reads the
 * submission back and gives a result only if the server already shows the outcome. An adoption
 * then brings its rows into the mirror before the caller gets the result.
 */
import type { IntakeAdoptInput, IntakeAdoptResult, IntakeSubmission } from '@shared/surveys/intake';
import { fetchRecord } from '../sdk/call-endpoint';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { sendOnce } from '../sdk/send-once';
import { applySyncRowsOrPull } from '../sync/server-commands';

const WRITTEN_TABLES = [
  'profiles',
  'client_contracts',
  'client_trainer_assignments',
  'custom_field_values',
  'client_goals',
  'surveys',
  'survey_responses',
  'survey_completions',
] as const;

const SUBMISSION = '/api/v2/staff/intake-submissions/:id';

const readSubmission = (id: string) =>
  fetchRecord<IntakeSubmission>(`GET ${SUBMISSION}`, { params: { id } });

export const rejectSubmission = (id: string): Promise<IntakeSubmission> =>
  sendOnce(
    ['rejection', id],
    () => fetchRecord(`POST ${SUBMISSION}/reject`, { params: { id } }),
    async () => {
      const submission = await readSubmission(id);
      return submission.status === 'rejected' ? submission : undefined;
    },
  );

/** Makes the prospect a client, who is in the roster by the time this resolves. */
export async function adoptSubmission(
  account: CapturedIdentity,
  id: string,
  input: IntakeAdoptInput,
): Promise<IntakeAdoptResult> {
  const result = await sendOnce<IntakeAdoptResult>(
    ['adoption', id],
    () => fetchRecord(`POST ${SUBMISSION}/adopt`, { params: { id }, body: input }),
    async () => {
      const { adopted, invitation } = await readSubmission(id);
      // An adoption by another account gives undefined, so somebody else's work is not reported as
      // the result of this request.
      if (adopted?.by !== account.userId) return undefined;
      const { client_id, contract_id } = adopted;
      const invitation_id = invitation?.id ?? null;
      // The last two values are fixed, not read from the submission, so a result rebuilt here says
      // nothing about how many metrics the adoption wrote.
      return { client_id, contract_id, invitation_id, metrics_written: 0, conversation_id: null };
    },
  );
  await applySyncRowsOrPull(result, WRITTEN_TABLES);
  return result;
}
