/*
 * Runs an owner's company-wide channels against a test server: settings, invitations,
 * notifications, legal receipts, payments and foods. Where the server's reply matters, the tests
 * script it: faults puts a reply in place of the real one, once or until it is lifted, and answers
 * installs a handler for a route. journal then shows what was sent. The tests share staff, so a
 * change to its account has to be undone at the end.
 */
import { randomUUID } from 'node:crypto';
import { staffSession } from '@main/testing/staff-session';
import { expect, it } from 'vitest';

const staff = staffSession('owner');

it('keeps client contacts switched on when another setting is saved', async () => {
  const { companyId } = staff;
  // Switched on directly at the server, so saving cycle tracking has to leave alone a value that
  // it was not given.
  staff.app.server.database.write('companies', { id: companyId, allow_client_contacts: true });
  expect(
    await staff.data('companySettings:setCycleTracking', { companyId, enabled: false }),
  ).toMatchObject({
    allow_client_contacts: true,
    cycle_tracking_enabled: false,
  });
  const setTemplate = (cards: unknown) =>
    staff.ask('companySettings:setDashboardTemplate', { companyId, cards });
  // An empty list is refused, whereas null is a valid template and is stored as such.
  expect(await setTemplate([])).toMatchObject({ code: 'VAL_INVALID_REQUEST' });
  expect(await setTemplate(null)).toMatchObject({ data: { dashboard_cards: null } });
  await setTemplate([{ id: 'sleep' }]);
  expect((await staff.data('clientDashboardSettings:applyToAll')).applied).toBeGreaterThan(1);
  // Cycle tracking, null and the sleep card make three; the refused empty list and applyToAll add
  // none.
  expect(await staff.events('companySettings:changed')).toHaveLength(3);
});

it('leaves empty assignments out of an invitation', async () => {
  // The empty trainer list must not keep the invitation from being created; the id it returns is
  // then used to revoke it.
  const { invitation_id: id } = await staff.data('invitations:create', {
    invited_email: 'neu@mail.example',
    invited_role: 'trainer',
    assigned_trainer_uuids: [],
  });
  expect(await staff.data('invitations:revoke', id)).toEqual({
    updated: { id, status: 'revoked' },
  });
});

it('takes empty company defaults, but no empty patch of switches', async () => {
  await staff.data('staff-notifications:companyDefaults:update', { defaults: {} });
  // Three ways to fail: no switch at all, a number in place of a boolean, and a key of a form that
  // is not allowed.
  for (const patch of [{}, { chat_messages: 1 }, { 'Chat!': true }]) {
    expect(await staff.ask('staff-notifications:prefs:update', patch)).toMatchObject({
      error: 'Invalid request',
    });
  }
});

// The 500 comes with an empty body, so a message can only draw on the status. food:search adds an
// empty list to its error, while the last two channels answer with default data.
it.each([
  ['invitations:list', [], 'GET /api/v2/invitations', { error: 'Server error 500' }],
  ['gdpr:exportMyData', [], 'GET /api/v2/users/me/export', { error: 'Server returned 500' }],
  ['food:search', ['Ei'], 'GET /api/v2/food/search', { error: 'HTTP 500', data: [] }],
  ['users:emailExists', ['a@b.c'], 'GET /api/v2/users/email-exists', { data: { exists: false } }],
  [
    'food:clientMarket',
    ['c'],
    'GET /api/v2/staff/clients/:id/food-market',
    { data: { source: 'unset' } },
  ],
] as const)('%s has its own message for a server error', async (channel, args, route, response) => {
  staff.app.server.faults.next(route, { answer: { status: 500, body: '' } });
  expect(await staff.ask(channel, ...args)).toMatchObject(response);
});

it.each([
  ['invitations:list', 'GET /api/v2/invitations'],
  ['staff-notifications:prefs:get', 'GET /api/v2/staff/notification-preferences'],
  ['staff-notifications:companyDefaults:get', 'GET /api/v2/staff/notification-defaults'],
] as const)('%s fails without its list, which is not an empty one', async (channel, route) => {
  // The status is 200, so the failure has to come from looking at the body.
  staff.app.server.faults.next(route, { answer: { status: 200, body: {} } });
  expect(await staff.ask(channel)).toMatchObject({ success: false });
});

it('sends a failed withdrawal again, under its id, before the next status', async () => {
  const { answers, faults, journal } = staff.app.server;
  const { userId } = staff;
  const WITHDRAW = 'POST /api/v2/legal/acceptances/:id/withdraw';
  const receipt = { id: randomUUID(), actor_id: userId, kind: 'health_consent', scope: 'body' };
  answers.set('GET /api/v2/legal/acceptances', () => ({ items: [receipt] }));
  answers.set(WITHDRAW, () => ({ ...receipt, withdrawn_at: new Date().toISOString() }));
  const status = () => staff.data('legal:status', { audience: 'b2c', locale: 'de' }, userId);
  // The last argument is the user the request is meant for; an id other than the signed-in user's
  // is refused.
  expect(await staff.ask('legal:history', {}, randomUUID())).toMatchObject({
    code: 'VAL_INVALID_REQUEST',
  });
  await staff.data('legal:history', {}, userId);

  const requestId = randomUUID();
  // Stays in force until recover is called, so the first status below cannot pass the withdrawal
  // on either and still lists body as local.
  const recover = faults.always(WITHDRAW, { answer: { status: 503, body: { code: 'busy' } } });
  expect(await staff.ask('legal:withdraw', receipt.id, requestId, userId)).toMatchObject({
    error: 'Withdrawal failed: Legal request failed',
    code: 'busy',
    details: { is_pending: true },
  });
  expect((await status()).local_withdrawals).toEqual(['body']);
  recover();
  // This status call finds the server working again and sends the withdrawal first, so nothing is
  // left in the local list.
  expect((await status()).local_withdrawals).toEqual([]);
  // The repeat carries the request id of the first try, not a new one.
  expect(journal.of(WITHDRAW).at(-1)?.body).toContain(requestId);
});

it('announces nothing when the account changes during a write', async () => {
  const { mainSdkService } = await import('../../sdk/main-sdk-service');
  const release = staff.app.server.answers.set('POST /api/v1/connect/account', () => {
    // Runs while the request is under way, so the company has changed by the time the answer
    // arrives.
    mainSdkService.setCompanyId(randomUUID());
    return {};
  });
  const response = await staff.ask('payments:createAccount');
  release();
  // Put back before the expectations, so the tests that follow run under the right company even if
  // one of these fails.
  mainSdkService.setCompanyId(staff.companyId);
  expect(response).toMatchObject({ success: false, error: 'Identity changed' });
  expect(await staff.events('payments:changed')).toEqual([]);
});

it('finds a created food, and refuses one without a name', async () => {
  const food = await staff.data('food:create', { name: 'Omas Quittenbrot', energy_kcal: 280 });
  // The search in lower case finds the capitalised name, and the new food is the one hit.
  expect(await staff.ask('food:search', 'quittenbrot')).toEqual({ success: true, data: [food] });
  expect(await staff.ask('food:create', { name: ' ' })).toMatchObject({ success: false });
});

it('tells whether the server has deleted an offer', async () => {
  const route = 'DELETE /api/v1/coaching/offers/:id';
  for (const deleted of [true, false]) {
    // Both answers have status 200, so the result has to come from the body.
    staff.app.server.faults.next(route, { answer: { status: 200, body: { deleted } } });
    expect(await staff.data('payments:deleteOffer', randomUUID())).toEqual({ deleted });
  }
});
