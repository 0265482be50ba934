import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ok } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toProgressionRuleView } from '../../lib/progression-rules';
import { RuleList } from './rule-list';

signedIn();
beforeAll(() => showLanguage('en'));

it('takes and shows the weight step in the pounds of the plan beside it', () => {
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]);
  const onAdd = vi.fn();
  const config = { weightIncrementKg: 2.26796185 };
  const rule = toProgressionRuleView({ id: 'rule', name: 'Five pounds', type: 'linear', config });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items: [], total: 0 }) }),
  });
  render(
    <RuleList
      rules={[rule]}
      exerciseId={undefined}
      exerciseName={undefined}
      help=""
      onAdd={onAdd}
      onToggle={vi.fn()}
      onDelete={vi.fn()}
    />,
    withCache(),
  );
  screen.getByText('+5lb');

  fireEvent.click(screen.getByRole('button', { name: 'Add rule' }));
  const step = screen.getByRole('spinbutton', { name: 'Weight step' });
  expect(step).toHaveValue(5.5);
  fireEvent.change(step, { target: { value: '5' } });
  fireEvent.click(screen.getByRole('button', { name: 'Save rule' }));
  expect(onAdd.mock.lastCall?.[0].config.weightIncrementKg).toBeCloseTo(2.268, 4);
});
