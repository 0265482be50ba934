import type { IntakeAdoptInput, IntakeAdoptResult } from '@shared/surveys/intake';
import { fetchRecord } from '../sdk/call-endpoint';
import type { CapturedIdentity } from '../sdk/identity-guard';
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

/** Makes the prospect a client, who is in the roster by the time this resolves. */
export async function adoptSubmission(
  account: CapturedIdentity,
  id: string,
  input: IntakeAdoptInput,
): Promise<IntakeAdoptResult> {
  const result = await fetchRecord<IntakeAdoptResult>(
    'POST /api/v2/staff/intake-submissions/:id/adopt',
    { params: { id }, body: input },
  );
  account.assertSame();
  await applySyncRowsOrPull(result, WRITTEN_TABLES);
  return result;
}
