/*
 * Tests how a plan is assigned from a template or copied from another plan, using the real
 * creation function over a stubbed entity. One helper serves all cases: it answers the read with
 * the given row and records what would be created.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { assignNutritionPlan } from './assign-plan';
import { createNutritionPlan } from './create-plan';

signedIn();
beforeAll(() => showLanguage('en'));

function assign(mode: 'template' | 'copy', row: object | null) {
  // The unused parameter gives the mock a typed argument, which the assertions read.
  const create = vi.fn(async (_: object) => ({ success: true, data: { id: 'new' } }));
  vi.stubGlobal('api', {
    entity: () => ({ get: async () => ({ success: true, data: row }), create }),
  });
  const source = { mode, id: 'source', name: 'Cut', description: null, language: 'de' } as const;
  const assignment = {
    contractId: 'contract',
    source,
    today: '2026-10-06',
    startDate: '',
    endDate: '',
  };
  // The promise is handed out unawaited, so a test can also expect it to fail.
  return {
    create,
    result: assignNutritionPlan(createNutritionPlan, assignment),
  };
}

it('starts a plan from an older template on the client’s today', async () => {
  // The older shape keeps calories inside `macros` and names no type.
  const meals = [{ id: 'm', name: 'Lunch', macros: { calories: 520 } }];
  const { create, result } = assign('template', {
    data: { macros: { calories: 1900 }, meals, day_templates: [] },
  });
  await result;
  // The empty start date became the client's today, and the calories moved up out of `macros`.
  expect(create.mock.lastCall?.[0]).toMatchObject({
    is_active: true,
    start_date: '2026-10-06',
    data: {
      type: 'single-day',
      calories: 1900,
      meals: [{ id: 'm', calories: 520 }],
      day_templates: [],
    },
  });
});

it.each(['template', 'copy'] as const)(
  'creates nothing when the source of a %s is gone',
  async (mode) => {
    const { create, result } = assign(mode, null);
    // A missing row must reject before the create is reached.
    await expect(result).rejects.toMatchObject({ status: 404 });
    expect(create).not.toHaveBeenCalled();
  },
);

it('copies a plan inactive and named in the client’s language, with all its days and what it adds for activity', async () => {
  // Different calories show that both days arrive in their order. The percentage of 0 must also
  // survive, which a check for truthiness would lose.
  const data = { type: 'weekly-pattern', days: [{ calories: 1 }, { calories: 2 }] };
  const allowance = { activity_allowance_mode: 'add_active', activity_allowance_percent: 0 };
  const { create, result } = assign('copy', { name: 'Week', data, ...allowance });
  await result;
  // The app runs in English, yet the suffix is German like the source's language, and the name
  // comes from the row and not from the source's "Cut".
  expect(create.mock.calls).toMatchObject([
    [{ name: 'Week (Kopie)', is_active: false, data, ...allowance }],
  ]);
});
