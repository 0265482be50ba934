/*
 * Covers what the roster does to chosen clients: changing their trainer, finding the templates
 * they currently have and assigning a new one. Each test stubs the `api` global, and the contract
 * call where one is needed, then looks at the captured writes, the returned map or the error.
 * Several stubs answer alike for different entities, so their rows carry fields of more than one.
 */
import { addDays } from '@shared/days/civil-day';
import { expect, it, vi } from 'vitest';
import { clientDay } from '@/hooks/use-client-day';
import { friendlyError } from '@/lib/friendly-error';
import { createQueryClient } from '@/lib/query/query-client';
import { stubBridge, stubWrites } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { assignTemplate } from './assign-template';
import { changeTrainer } from './bulk-actions';
import { CURRENT_TEMPLATES } from './current-templates';

signedIn();

const ok = (data: unknown = null) => ({ success: true, data });
const refused = { success: false, error: 'Refused' };

it('removes no trainer unless the new one is assigned', async () => {
  const remove = vi.fn(async () => ok());
  const items = [
    { id: 'a', trainer_id: 'ann' },
    { id: 'b', trainer_id: 'ben' },
  ];
  const getPageAdvanced = async () => ok({ items, total: 2 });
  // The client's id doubles as the contract's status, so `archived` has no open contract and
  // `active` has one.
  stubBridge({ getClientContracts: async (id: string) => ok([{ id: 'c', status: id }]) });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced, create: async () => refused, delete: remove }),
  });
  // Fails for want of a contract, before any assignment is read.
  await expect(changeTrainer('archived', 'cem')).rejects.toThrow(/aktiv/);
  // `cem` is not assigned yet, so a create is tried. Its refusal has to end the call before the
  // first delete.
  await expect(changeTrainer('active', 'cem')).rejects.toThrow('Refused');
  expect(remove).not.toHaveBeenCalled();

  // `ben` is there already, so nothing is created, and of the two rows only `a`, which belongs to
  // `ann`, is removed.
  await changeTrainer('active', 'ben');
  expect(remove.mock.calls).toEqual([['a']]);
});

it('makes somebody the only trainer, also beside a second contract', async () => {
  // Two contracts are open. The terminated one added below must get no trainer.
  const contracts = ['training', 'nutrition'].map((id) => ({ id, status: 'active' }));
  const create = vi.fn(async () => ok());
  stubBridge({
    getClientContracts: async () => ok([...contracts, { id: 'old', status: 'terminated' }]),
  });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items: [], total: 0 }), create }),
  });
  await changeTrainer('mia', 'ben');
  // Extra fields such as `assigned_at` may differ, but the number of calls has to match: one for
  // each open contract.
  expect(create.mock.calls).toMatchObject(
    contracts.map(({ id }) => [{ client_contract_id: id, trainer_id: 'ben' }]),
  );
});

it('finds the current plan of a client that names its author instead', async () => {
  // The plan's `user_id` is `ann`, so the way to `mia` leads through the contract row and its
  // `client_id`.
  const rows: Readonly<Record<string, object>> = {
    clientContracts: { id: 'contract', client_id: 'mia' },
    nutritionPlans: {
      ...{ id: 'plan', user_id: 'ann', client_contract_id: 'contract' },
      ...{ is_active: true, source_template_id: 'deficit' },
    },
  };
  const getPageAdvanced = (name: string) => async () => ok({ items: [rows[name]], total: 1 });
  vi.stubGlobal('api', {
    entity: (name: string) => ({ getPageAdvanced: getPageAdvanced(name) }),
  });
  expect(await CURRENT_TEMPLATES.nutrition(['mia'])).toEqual(new Map([['mia', ['deficit']]]));
});

it('gives a client what they have only in a hidden or an empty plan', async () => {
  // `plan` lacks `published_at`, which makes it hidden; `seen` has it.
  const plan = { user_id: 'mia', created_at: '2026-01-01' };
  const seen = { ...plan, published_at: '2026-01-01' };
  // `hidden` has a workout but is unpublished, `empty` is published without workouts, and `whole`
  // passes on both counts. Among the supplement plans only `whole` has an item.
  const rows: Readonly<Record<string, readonly object[]>> = {
    workoutPlans: [
      { ...plan, id: 'hidden', template_id: 'push' },
      { ...seen, id: 'empty', template_id: 'legs' },
      { ...seen, id: 'whole', template_id: 'pull' },
    ],
    workouts: ['hidden', 'whole'].map((id) => ({ id, workout_plan_id: id })),
    supplementPlans: ['empty', 'whole'].map((id) => ({
      ...{ id, user_id: 'mia', status: 'active', source_template_id: id },
    })),
    supplementPlanItems: [{ id: 'zinc', plan_id: 'whole' }],
  };
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      getPageAdvanced: async () => ok({ items: rows[name] ?? [], total: rows[name]?.length ?? 0 }),
    }),
  });
  expect(await CURRENT_TEMPLATES.workout(['mia'])).toEqual(new Map([['mia', ['pull']]]));
  expect(await CURRENT_TEMPLATES.supplement(['mia'])).toEqual(new Map([['mia', ['whole']]]));
});

it('gives nobody a template twice whose plan with it is still to begin', async () => {
  // `next` lies far ahead and still counts, while `over` has ended and doesn't. Each row also
  // names itself as its workout's and its item's plan, so neither plan looks empty.
  const items = [
    { id: 'next', start_date: '2999-01-01' },
    { id: 'over', end_date: '2026-01-02' },
  ].map((plan) => ({
    ...{ ...plan, user_id: 'mia', status: 'active', published_at: '2026-01-01' },
    ...{ template_id: plan.id, source_template_id: plan.id },
    ...{ workout_plan_id: plan.id, plan_id: plan.id },
  }));
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: 2 }) }),
  });
  const next = new Map([['mia', ['next']]]);
  expect(await CURRENT_TEMPLATES.workout(['mia'])).toEqual(next);
  expect(await CURRENT_TEMPLATES.supplement(['mia'])).toEqual(next);
});

it('asks nobody for the workouts of two plans on the day on which one of them ends', async () => {
  const { today } = clientDay('mia');
  // Where others name their client, this plan names its author.
  const old = { id: 'old', user_id: 'ann', client_contract_id: 'c', end_date: today };
  // Only a query that names contract `c` finds the old plan. One by client alone gets an empty
  // page, and the plan's end would go unnoticed.
  const getPageAdvanced = async (query: object) => {
    const items = JSON.stringify(query).includes('["c"]') ? [old] : [];
    return ok({ items, total: items.length });
  };
  const writes = stubWrites({
    getClientContracts: async () => ok([{ id: 'c', status: 'active' }]),
  });
  // One workout is enough for the template to be assigned; the test below has one without any.
  const get = async () => ok({ data: { workouts: [{}] } });
  vi.stubGlobal('api', { entity: () => ({ get, getPageAdvanced }) });
  const template = { kind: 'workout', id: 'next', name: 'Next', description: null } as const;
  await assignTemplate(createQueryClient(), template, 'mia');
  // The old plan still covers today, so the new one begins a day later and no day belongs to both.
  expect(writes[0]?.fields).toMatchObject({ start_date: addDays(today, 1) });
});

it('says of a template without workouts that these are missing', async () => {
  // The template's row exists but has no workouts, and no page holds any either.
  const [row, page] = [async () => ok({ id: 'new' }), async () => ok({ items: [], total: 0 })];
  stubBridge({ getClientContracts: async () => ok([{ id: 'c', status: 'active' }]) });
  vi.stubGlobal('api', {
    entity: () => ({ get: row, getPageAdvanced: page }),
  });
  const template = { kind: 'workout', id: 'empty', name: 'Leer', description: null } as const;
  // Turned into the text the user reads. Had the call succeeded, `failure` would be undefined and
  // the match would fail.
  const failure = await assignTemplate(createQueryClient(), template, 'mia').catch(friendlyError);
  expect(failure).toMatch(/^Diese Vorlage hat noch keine Trainings/);
});
