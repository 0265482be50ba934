/*
 * Loses requests and responses between the app and a test server, then checks what the caller is
 * told and how many rows exist afterwards. A typical test sets a fault for the next write, lets
 * the first call fail, makes the lookup route reachable again and calls once more: the second call
 * has to recognise what the first one made, or make it anew if that no longer counts. One session
 * serves the whole file, so counts are compared with a number taken beforehand.
 */
import { staffSession } from '@main/testing/staff-session';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import type { Fault } from '../../../../demo/http/faults';

const staff = staffSession('owner');

/**
 * The route that is cut for contracts and renewals, so that the first call cannot look up whether
 * its write arrived.
 */
const CHAIN = 'GET /api/v1/analytics/staff/clients/:id/engagement-chain';
const PURCHASES = '/api/v1/coaching/purchases';

/**
 * Counts in the server's own database, where a duplicate shows even if the app's lists do not have
 * it yet.
 */
const made = (table: TableName) => staff.app.server.database.find(table).length;

/**
 * `id` is for goals and renewals of this contract, `start` is the input for a further contract of
 * the same client.
 */
const contract = () => {
  const { id, client_id } = staff.contract();
  return { id, start: { client_id, start_date: '2030-01-01' } };
};

const OFFER = {
  title: 'Monatsbetreuung',
  service_kind: 'subscription',
  price_amount: 9900,
  currency: 'EUR',
};
const GOAL = { metric_key: 'weight', title: 'Wettkampfgewicht', target_value: 70 };

/**
 * These are filled in `beforeAll`, but the `it.each` tables are built earlier, while tests are
 * collected. The tables may therefore read them only inside functions; a plain property would hold
 * undefined.
 */
let prepared: unknown;
let survey: unknown;
let taskTemplate: unknown;
let swap: unknown[];
beforeAll(async () => {
  survey = staff.write('surveys', { name: 'Start', is_active: true }).id;
  await staff.data('intake:settings:update', { privacy_url: 'https://a.example' });
  taskTemplate = staff.write('task_templates', { name: 'Neu', title_template: 'Anrufen' }).id;
  // Brings the new template into the app's own copy before a test applies it.
  await (await staff.repository('task_templates')).pullFromServer();
  const [squat, press] = ['Kniebeuge', 'Beinpresse'].map(
    (name) => staff.write('exercises', { name }).id,
  );
  const workout_session_id = staff.write('workout_sessions', {
    user_id: staff.contract().client_id,
  }).id;
  const entry = { workout_session_id, exercise_id: squat };
  // The arguments of the swap channel in their order: session, entry, new exercise. The entry
  // starts with the other exercise, so the first swap is a real change.
  swap = [workout_session_id, staff.write('workout_session_exercises', entry).id, press];
  const person = { email: 'bald@mail.example', first_name: 'Ada', last_name: 'Bald', title: '' };
  const company_id = staff.companyId;
  prepared = (await staff.data('clients:prepare', { company_id, ...person })).user_id;
});

// In each row, `ask` does the write and `count` tells how many results exist. The first route is
// the write itself, the second the one by which the app could find out what became of it.
it.each([
  {
    name: 'an invitation',
    ask: () =>
      staff.ask('invitations:create', {
        invited_email: 'Neu@mail.example',
        invited_role: 'client',
      }),
    routes: ['POST /api/v2/invitations', 'GET /api/v2/invitations'],
    count: () => made('invitation_tokens'),
  },
  {
    name: 'a new contract',
    ask: () => staff.ask('contracts:create', contract().start),
    routes: ['POST /api/v2/staff/contracts', CHAIN],
    count: () => made('client_contracts'),
  },
  {
    name: 'a contract that completes a prepared one',
    ask: () => staff.ask('contracts:create', { client_id: prepared, start_date: '2030-01-01' }),
    routes: ['POST /api/v2/staff/contracts', CHAIN],
    // Completing a prepared contract need not add a row, so this counts the active ones.
    count: () =>
      staff.app.server.database.find('client_contracts', (row) => row.status === 'active').length,
  },
  {
    name: 'a renewal',
    ask: ((id?: unknown) => () => {
      // The id is taken on the first call and kept. Both calls must renew the same contract,
      // whatever `contract()` gives by then, or the second would be a different renewal.
      id ??= contract().id;
      return staff.ask('contracts:renew', id, { start_date: '2031-01-01' });
    })(),
    routes: ['POST /api/v2/staff/contracts/:id/renew', CHAIN],
    count: () => made('client_contracts'),
  },
  {
    name: 'a group',
    ask: () =>
      staff.ask('chat:createGroupConversation', 'Team', [
        staff.app.server.account('trainer').userId,
      ]),
    routes: ['POST /api/v2/chat/conversations', 'GET /api/v2/chat/conversations'],
    count: () => made('chat_conversations'),
  },
  {
    name: 'a recipe',
    // Each call brings a new id, so the second call cannot recognise the lost recipe by its own
    // id.
    ask: () =>
      staff.ask('recipes:company:create', { id: crypto.randomUUID(), name: 'Linsensuppe' }),
    routes: ['POST /api/v2/staff/company-recipes', 'GET /api/v2/staff/company-recipes'],
    count: () => made('company_recipes'),
  },
  {
    name: "a recipe for a client's cookbook",
    ask: () =>
      staff.ask('recipes:client:assign', staff.contract().id, {
        id: crypto.randomUUID(),
        name: 'Linsensuppe',
      }),
    routes: [
      'POST /api/v2/staff/clients/:contractId/recipes',
      'GET /api/v2/staff/sync/personal-recipes',
    ],
    count: () => made('personal_recipes'),
  },
  {
    name: 'a food',
    ask: () => staff.ask('food:create', { name: 'Omas Linsensuppe', energy_kcal: 90 }),
    routes: ['POST /api/v2/food', 'GET /api/v2/food/search'],
    // This count uses the very route that the test cuts, so it works only before the fault is set
    // and after it is lifted.
    count: async () => {
      const { data } = await staff.ask('food:search', 'Omas Linsensuppe');
      // Wrapping and flattening gives the length of a list whose type is unknown. A value that is
      // no list would count as one.
      return [data].flat().length;
    },
  },
  {
    name: 'a contract template',
    ask: () => staff.ask('contracts:templates:create', { name: 'Sommerkurs', duration_days: 30 }),
    routes: ['POST /api/v2/staff/contract-templates', 'GET /api/v2/staff/contract-templates'],
    count: async () => {
      const { templates } = await staff.data('contracts:templates:list');
      return [templates].flat().length;
    },
  },
  {
    name: 'an analytics preset',
    ask: () =>
      staff.ask('analytics:presets:create', { name: 'Schlaf', type: 'correlation', config: {} }),
    routes: ['POST /api/v1/analytics/presets', 'GET /api/v1/analytics/presets'],
    count: async () => [(await staff.ask('analytics:presets')).data].flat().length,
  },
  {
    name: 'a public link of a questionnaire',
    ask: () => staff.ask('intake:links:create', { survey_id: survey, label: 'Plakat' }),
    routes: ['POST /api/v2/staff/survey-public-links', 'GET /api/v2/staff/survey-public-links'],
    count: async () => [(await staff.ask('intake:links:list', survey)).data].flat().length,
  },
  {
    name: 'an offer',
    ask: () => staff.ask('payments:createOffer', OFFER),
    routes: ['POST /api/v1/coaching/offers', 'GET /api/v1/coaching/offers'],
    count: async () => [(await staff.ask('payments:listOffers')).data].flat().length,
  },
  {
    name: 'a goal of a contract',
    // Reads `contract()` anew on each call; the goal's data stay the same, and the retry is
    // recognised although nothing marks it as one.
    ask: () => staff.ask('contracts:attach-goal', contract().id, GOAL),
    routes: ['POST /api/v2/staff/contracts/:id/goals', 'GET /api/v1/sync/:table'],
    count: () => made('client_goals'),
  },
  {
    name: 'a task from a template',
    ask: () => staff.ask('taskTemplates:apply', taskTemplate),
    routes: ['POST /api/v2/staff/task-templates/:id/apply', 'GET /api/v2/staff/sync/tasks'],
    count: () => made('tasks'),
  },
  {
    name: 'a swap of exercises in a session',
    ask: () => staff.ask('workout-session:swap-exercise', ...swap),
    routes: [
      'POST /api/v2/workout-sessions/:sessionId/exercises/:entryId/swap',
      'GET /api/v1/sync/:table',
    ],
    // The entry holds the same exercise after one swap or two; a repetition would show only as a
    // second log row.
    count: () => made('exercise_swap_logs'),
  },
] as const)(
  '$name whose response is lost is made once, and not reported as failed',
  async (write) => {
    const { clock, faults, pulls } = staff.app.server;
    // By so much, the server's time may be known wrongly.
    clock.offsetMs = -3000;
    // As in production, where the feeds hold young rows back.
    pulls.watermarkMs = 1000;
    const before = await write.count();
    const [post, list] = write.routes;
    // The server carries out the write and only its response is lost.
    faults.next(post, { after: 'cut' });
    // Without this second fault the first call could look up its result at once and succeed, and
    // the retry would not be tested.
    const reachable = faults.always(list, { before: 'cut' });
    expect(await write.ask()).toMatchObject({ success: false });
    reachable();
    expect(await write.ask()).toMatchObject({ success: true, data: {} });
    // The one row comes from the first call; the second has to return it instead of adding
    // another.
    expect(await write.count()).toBe(before + 1);
  },
);

// The opposite case: something matching exists, but it was ended in between, so handing it out as
// the result of the retry would be wrong.
it.each([
  {
    name: 'an invitation that was revoked',
    ask: () =>
      staff.data('invitations:create', {
        invited_email: 'noch.einmal@mail.example',
        invited_role: 'client',
      }),
    routes: ['POST /api/v2/invitations', 'GET /api/v2/invitations'],
    table: 'invitation_tokens',
    end: ({ id }: UnknownRecord) => staff.data('invitations:revoke', id),
  },
  {
    name: 'a contract that was terminated',
    // No other test here uses this start date, so a contract from one of them cannot be mistaken
    // for the lost one.
    ask: () => staff.data('contracts:create', { ...contract().start, start_date: '2032-01-01' }),
    routes: ['POST /api/v2/staff/contracts', CHAIN],
    table: 'client_contracts',
    end: (row: UnknownRecord) => staff.write('client_contracts', { ...row, status: 'terminated' }),
  },
] as const)(
  'makes anew what was made without a response and has been ended since: $name',
  async ({ ask, routes: [post, list], table, end }) => {
    const { database, faults } = staff.app.server;
    // The failed call returns no id, so the lost row is found as the one that was not there
    // before.
    const known = new Set(database.find(table).map(({ id }) => id));
    const added = () => database.find(table, ({ id }) => !known.has(id));
    faults.next(post, { after: 'cut' });
    const reachable = faults.always(list, { before: 'cut' });
    await expect(ask()).rejects.toThrow();
    reachable();
    const [lost] = added();
    await end(asRecord(lost));
    await ask();
    // One is the ended row, the other the new one. A length of 1 would mean that the retry had
    // settled for the ended row.
    expect(added()).toHaveLength(2);
  },
);

// The numbers are the milliseconds between the two tries and the tasks that exist after both.
it.each([
  ['no other task for who tries again at once', 0, 1],
  ['another task for who comes back later', 10 * 60_000, 2],
])('makes %s, when the lists show the one that got no response', async (_, waited, expected) => {
  const { database, faults, pulls } = staff.app.server;
  // Nothing is held back for its age, so the pull below already brings the task whose response was
  // lost.
  pulls.watermarkMs = 0;
  const known = made('tasks');
  faults.next('POST /api/v2/staff/task-templates/:id/apply', { after: 'cut' });
  const reachable = faults.always('GET /api/v2/staff/sync/tasks', { before: 'cut' });
  expect(await staff.ask('taskTemplates:apply', taskTemplate)).toMatchObject({ success: false });
  reachable();
  await (await staff.repository('tasks')).pullFromServer();
  // Taken before the spy replaces `Date.now`; otherwise the replacement would call itself without
  // end.
  const now = Date.now.bind(Date);
  // Adds to the real time instead of fixing it, so the clock goes on running during the call.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + waited);
  onTestFinished(() => clock.mockRestore());
  await staff.data('taskTemplates:apply', taskTemplate);
  // At once, the retry takes the lost task for its own: known + 1. After ten minutes the same
  // request counts as a new wish: known + 2.
  expect(database.find('tasks')).toHaveLength(known + expected);
});

it('swaps an exercise again that was swapped back since a swap without a response', async () => {
  const { database, faults } = staff.app.server;
  const [session, entry, press] = swap;
  const present = () => database.get('workout_session_exercises', entry)?.exercise_id;
  const squat = staff.write('exercises', { name: 'Frontkniebeuge' }).id;
  const swapTo = (exercise: unknown) =>
    staff.ask('workout-session:swap-exercise', session, entry, exercise);
  // Moves the entry to a third exercise first, so that the swap whose response gets lost changes
  // something.
  await swapTo(squat);
  faults.next('POST /api/v2/workout-sessions/:sessionId/exercises/:entryId/swap', { after: 'cut' });
  const reachable = faults.always('GET /api/v1/sync/:table', { before: 'cut' });
  expect(await swapTo(press)).toMatchObject({ success: false });
  reachable();
  // After the lost swap the entry holds `press`. Going back to `squat` and then to `press` again
  // must really swap twice, although an earlier swap to `press` was left unanswered.
  for (const exercise of [squat, press]) {
    expect(await swapTo(exercise)).toMatchObject({ success: true });
    // Success alone is not enough, because a swap wrongly taken for done would report it too. The
    // server's row decides.
    expect(present()).toBe(exercise);
  }
});

// The first removal works but goes unanswered, so the second one meets something already gone and
// has to count that as success.
it.each([
  {
    name: 'Deleting a recipe',
    make: () =>
      staff.data('recipes:company:create', { id: crypto.randomUUID(), name: 'Erbsensuppe' }),
    remove: (id: unknown) => staff.ask('recipes:company:delete', id),
    route: 'DELETE /api/v2/staff/company-recipes/:id',
  },
  {
    name: 'Deleting an offer',
    make: () => staff.data('payments:createOffer', { ...OFFER, title: 'Wochenbetreuung' }),
    remove: (id: unknown) => staff.ask('payments:deleteOffer', id),
    route: 'DELETE /api/v1/coaching/offers/:id',
  },
  {
    name: 'Leaving a group',
    make: async () => {
      const trainer = staff.app.server.account('trainer').userId;
      const group = asRecord(await staff.data('chat:createGroupConversation', 'Chor', [trainer]));
      // Leaves the group with an admin once its maker has gone.
      await staff.data('chat:promoteToAdmin', group.id, trainer);
      return group;
    },
    remove: (id: unknown) => staff.ask('chat:leaveGroup', id),
    route: 'DELETE /api/v2/chat/conversations/:id/participants/:userId',
  },
] as const)('$name can be finished after a lost response', async ({ make, remove, route }) => {
  const { id } = asRecord(await make());
  staff.app.server.faults.next(route, { after: 'cut' });
  expect(await remove(id)).toMatchObject({ success: false });
  expect(await remove(id)).toMatchObject({ success: true });
});

it('takes no closed link of a questionnaire for the new one that did not arrive', async () => {
  const link = { survey_id: survey, label: 'Messe' };
  // Same questionnaire and label as the second request below, so only its closed state tells this
  // link from the wanted one.
  const { id } = asRecord(await staff.data('intake:links:create', link));
  await staff.data('intake:links:update', id, { is_active: false });
  staff.app.server.faults.next('POST /api/v2/staff/survey-public-links', { before: 'cut' });
  // Here the request never reaches the server and the list stays reachable: the lookup can see the
  // closed link and still must not report success.
  expect(await staff.ask('intake:links:create', link)).toMatchObject({ success: false });
});

it('asks nobody to check whether a template was applied to a prepared contract: doing so again is safe', async () => {
  const { faults, database, pulls } = staff.app.server;
  const person = { email: 'noch@mail.example', first_name: 'Eva', last_name: 'Noch', title: '' };
  const client = await staff.data('clients:prepare', { company_id: staff.companyId, ...person });
  const client_user_id = client.user_id;
  // By now the feeds have brought the prepared contract.
  pulls.watermarkMs = 0;
  await (await staff.repository('client_contracts')).pullFromServer();
  const template = await staff.data('contracts:templates:create', { name: 'Ein Jahr' });
  const apply = () =>
    staff.ask('contracts:templates:apply', template.id, {
      client_user_id,
      start_date: '2030-01-01',
    });
  faults.next('POST /api/v2/staff/contract-templates/:id/apply', { after: 'cut' });
  const unanswered = await apply();
  expect(unanswered).toMatchObject({ success: false });
  // A plain failure invites another try, while this code would tell the user to check first.
  expect(unanswered).not.toMatchObject({ code: 'OUTCOME_UNKNOWN' });
  expect(await apply()).toMatchObject({ success: true });
  const contracts = database.find('client_contracts', (row) => row.client_id === client_user_id);
  // Lists must match in length too, so this also proves that the client still has a single
  // contract after both calls.
  expect(contracts).toMatchObject([{ title: 'Ein Jahr' }]);
});

it('also finds what a second attempt has made, when the first did not arrive', async () => {
  const { sendOnce } = await import('./send-once');
  const arrived: number[] = [];
  // The id is bound into both the sending and the lookup, so each attempt searches for its own.
  const create = (id: number, arrives: boolean) =>
    sendOnce<number>(
      ['something with an id of its own'],
      async () => {
        if (arrives) arrived.push(id);
        throw new Error('socket hang up');
      },
      async () => arrived.find((known) => known === id),
    );
  // Nothing was made and the lookup finds nothing, so the error of the sending comes through
  // unchanged.
  await expect(create(1, false)).rejects.toThrow('socket hang up');
  // 2 is stored before the error, and the lookup of this attempt finds it. Searching with the
  // first attempt's lookup would look for 1 and miss it.
  expect(await create(2, true)).toBe(2);
});

it('finds a refund at once whose response was lost', async () => {
  const { answers, faults } = staff.app.server;
  const purchase: UnknownRecord = { id: 'p', status: 'succeeded' };
  answers.set(`GET ${PURCHASES}`, () => [purchase]);
  // Changes the same object that the list returns, so a lookup after the lost response sees the
  // refund.
  answers.set(`POST ${PURCHASES}/:id/refund`, () =>
    Object.assign(purchase, { status: 'refunded' }),
  );
  faults.next(`POST ${PURCHASES}/:id/refund`, { after: 'cut' });
  // The list was not cut, so a single call both loses the response and finds the result.
  expect(await staff.ask('payments:refundPurchase', 'p')).toMatchObject({
    data: { status: 'refunded' },
  });
});

// Either the connection breaks after the request or a gateway answers in the server's place;
// neither tells whether the account was made.
it.each<Fault>([
  { after: 'cut' },
  { answer: { status: 504, body: '<html>Gateway Time-out</html>' } },
])('says so when nobody can know whether a write has worked: %o', async (fault) => {
  // Other tests may have caused the same event, so only the increase counts.
  const announced = (await staff.events('payments:changed')).length;
  staff.app.server.faults.next('POST /api/v1/connect/account', fault);
  expect(await staff.ask('payments:createAccount')).toMatchObject({ code: 'OUTCOME_UNKNOWN' });
  // The change is announced in spite of the failure, since it may have taken place.
  expect(await staff.events('payments:changed')).toHaveLength(announced + 1);
});

it('asks nobody to check whether a link was made that they only wanted to open', async () => {
  staff.app.server.faults.next('POST /api/v1/connect/account-link', { after: 'cut' });
  const response = await staff.ask('payments:accountLink');
  expect(response).toMatchObject({ success: false });
  // Unlike the account above, a link that went astray can simply be asked for again, so an
  // ordinary failure is enough.
  expect(response).not.toMatchObject({ code: 'OUTCOME_UNKNOWN' });
});
