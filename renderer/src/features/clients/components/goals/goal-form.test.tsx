import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { goalCategoryLabel } from '@/lib/goal-category';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { goalColumns, goalValues } from '../../lib/goal-form';
import { GoalForm } from './goal-form';

signedIn();

it('names the category that a goal gets while none is chosen', () => {
  stubBridge({ getClientContracts: async () => ok([]) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<GoalForm clientId="client" onSave={vi.fn()} onClose={vi.fn()} />, withCache());
  const { category } = goalColumns(goalValues());
  expect(
    screen.getByRole('combobox', { name: i18n.t('clients.goals.form.category') }),
  ).toHaveTextContent(goalCategoryLabel(category, i18n.language));
});
