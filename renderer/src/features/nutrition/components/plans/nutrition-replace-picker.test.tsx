import type { UnknownRecord } from '@shared/core/guards';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { nutritionReplacePicker } from './nutrition-replace-picker';

signedIn();
beforeEach(() => i18n.changeLanguage('en'));

const TRAINING_DAY = {
  id: 't',
  name: 'Training day',
  calories: 2500,
  protein: 160,
  carbs: 280,
  fat: 80,
};
const PLANS = [
  { id: 'cut', name: 'Cut', data: { day_templates: [TRAINING_DAY] } },
  { id: 'copy', name: 'Copy of cut', data: { day_templates: [TRAINING_DAY] } },
];

const changes = vi.fn();

function Host() {
  const [payload, setPayload] = useState<UnknownRecord | null>(null);
  return nutritionReplacePicker('contract')(payload, (next) => {
    changes(next);
    setPayload(next);
  });
}

it('replaces the plan of a day, its targets, or both', async () => {
  const getPageAdvanced = async () => ({ success: true, data: { items: PLANS, total: 2 } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<Host />, withCache());
  const choose = async (select: string, option: string) => {
    await userEvent.click(screen.getByRole('combobox', { name: select }));
    await userEvent.click(await screen.findByRole('option', { name: option }));
  };

  await screen.findByRole('combobox', { name: 'Day template' });
  await vi.waitFor(() =>
    expect(screen.getByRole('combobox', { name: 'Day template' })).toBeEnabled(),
  );
  await choose('Day template', 'Training day');
  await choose('Plan', 'Copy of cut');
  await choose('Day template', 'The plan’s own targets');
  await choose('Plan', 'The day’s own plan');
  expect(changes.mock.calls).toEqual([
    [{ day_template: TRAINING_DAY }],
    [{ nutrition_plan_id: 'copy', day_template: TRAINING_DAY }],
    [{ nutrition_plan_id: 'copy' }],
    [null],
  ]);
});

it('leaves adjusted targets to the field that can show them', () => {
  expect(nutritionReplacePicker('contract')({ adjust: { calories: -300 } }, vi.fn())).toBeNull();
});
