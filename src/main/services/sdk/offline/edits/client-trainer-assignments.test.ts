/*
 * Hands a client's assignment to another trainer through the running app and expects the server to
 * hold exactly one revocation, for the former trainer and that client.
 */
import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished, vi } from 'vitest';

it('takes a client away from the trainer in whose place another one comes', async () => {
  const app = await runMain(undefined, { size: 'small' });
  onTestFinished(() => app.release());
  await app.signIn('manager');
  const { database } = app.server;
  const staff_user_id = app.server.account('trainer').userId;
  const [care] = database.find('client_trainer_assignments', (r) => r.trainer_id === staff_user_id);
  const client_id = database.get('client_contracts', care?.client_contract_id)?.client_id;
  const trainer_id = app.server.account('owner').userId;
  await app.ask('clientTrainerAssignments:update', care?.id, { trainer_id });
  // The revocation may arrive after the update has been answered, so the expectation is repeated
  // until it holds.
  await vi.waitFor(() =>
    expect(database.find('staff_scope_revocations')).toMatchObject([{ staff_user_id, client_id }]),
  );
});
