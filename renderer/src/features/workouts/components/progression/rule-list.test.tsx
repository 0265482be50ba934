/*
 * Renders the rule list over a stubbed bridge, works its editor by clicks and typed values, and
 * checks what reaches `onAdd`. Two tests follow the weight step between the unit on screen and the
 * stored number, in pounds and in machine levels. The last follows the rule's name through a
 * change of template. `open` does the rendering, so a test that needs imperial units sets the
 * profile before it calls `open`.
 */
import { fireEvent, render, screen, within } from '@testing-library/react';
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

type Rules = Parameters<typeof toProgressionRuleView>[0][];

function open(
  rules: Rules,
  saved: object[],
  onAdd: () => void,
  machine: Partial<Parameters<typeof RuleList>[0]> = {},
): void {
  // Answers with `saved` whatever entity is asked for. These are the saved templates that the
  // editor offers.
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items: saved, total: saved.length }) }),
  });
  render(
    <RuleList
      rules={rules.map((rule) => toProgressionRuleView(rule))}
      exerciseId={undefined}
      exerciseName={undefined}
      help=""
      onAdd={onAdd}
      onToggle={vi.fn()}
      onDelete={vi.fn()}
      {...machine}
    />,
    withCache(),
  );
}

it('takes and shows the weight step in the pounds of the plan beside it', () => {
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]);
  const onAdd = vi.fn();
  // Exactly 5 lb, as 5 × 0.45359237 = 2.26796185.
  const config = { weightIncrementKg: 2.26796185 };
  open([{ id: 'rule', name: 'Five pounds', type: 'linear', config }], [], onAdd);
  screen.getByText('+5lb');

  fireEvent.click(screen.getByRole('button', { name: 'Add rule' }));
  const step = screen.getByRole('spinbutton', { name: 'Weight step' });
  expect(step).toHaveValue(5.5);
  fireEvent.change(step, { target: { value: '5' } });
  fireEvent.click(screen.getByRole('button', { name: 'Save rule' }));
  // Four digits allow a difference below 0.00005. The exact conversion, 2.26796185, is about
  // 0.00004 away from 2.268 and passes.
  expect(onAdd.mock.lastCall?.[2].weightIncrementKg).toBeCloseTo(2.268, 4);
});

it('takes and shows the step of a machine in its levels, and that for all exercises in pounds', () => {
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]);
  const onAdd = vi.fn();
  const rule = { name: '', type: 'linear', config: { weightIncrementKg: 1 } };
  const press = { exerciseId: 'press', exerciseName: 'Leg press', loadUnit: 'level' };
  open(
    [
      { ...rule, id: 'own', exercise_id: 'press' },
      { ...rule, id: 'all' },
    ],
    [],
    onAdd,
    press,
  );
  // The same stored 1 is read in two ways: as one level for the rule bound to the press, and as 1
  // kg, about 2.2 lb, for the rule without an exercise.
  screen.getByText('+1');
  screen.getByText('+2,2lb');

  fireEvent.click(screen.getByRole('button', { name: 'Add rule' }));
  // Looks the field up anew each time. The unit is part of the input's key, so ticking the
  // checkbox mounts another element and a reference from before would be stale.
  const step = () => screen.getByRole('spinbutton', { name: 'Weight step' });
  fireEvent.change(step(), { target: { value: '2' } });
  fireEvent.click(screen.getByLabelText('For all exercises'));
  // The draft still holds 2, but it now counts as kilograms: about 4.41 lb, shown as 4.4.
  // Unticking the box below brings the 2 levels back unchanged.
  expect(step()).toHaveValue(4.4);
  fireEvent.click(screen.getByLabelText('For all exercises'));
  expect(step()).toHaveValue(2);
  fireEvent.click(screen.getByRole('button', { name: 'Save rule' }));
  // Nothing was typed as a name, so the label of the type stands in for it.
  expect(onAdd.mock.lastCall).toMatchObject([
    'Linear',
    'linear',
    { weightIncrementKg: 2 },
    'press',
    'Leg press',
  ]);
});

// An empty name has to follow the template chosen last, not the one clicked before it, and a typed
// name has to outlast both clicks.
it.each([
  ['', 'Double progression'],
  ['Mine', 'Mine'],
])('calls a rule named "%s" %s, whatever template was tried before', async (typed, name) => {
  const onAdd = vi.fn();
  open([], [{ id: 'house', name: 'House rule', type: 'linear' }], onAdd);
  fireEvent.click(screen.getByRole('button', { name: 'Add rule' }));
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: typed } });
  // Saved templates arrive asynchronously, so this waits for the text to appear.
  fireEvent.click(await screen.findByText('House rule'));
  // Searches the template group alone, since the same words are also the label of a rule type.
  const templates = within(screen.getByRole('group', { name: 'Start from' }));
  fireEvent.click(templates.getByText('Double progression'));
  fireEvent.click(screen.getByRole('button', { name: 'Save rule' }));
  expect(onAdd.mock.lastCall?.slice(0, 2)).toEqual([name, 'double_progressive']);
});
