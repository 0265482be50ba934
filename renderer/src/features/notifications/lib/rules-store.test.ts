import { expect, it } from 'vitest';
import { accountStorage } from '@/stores/account-storage';
import { otherWindowWriting } from '@/test/other-window';
import { signedIn } from '@/test/signed-in';
import { type NewRule, useNotificationRulesStore } from './rules-store';

const NAME = 'quorvandel-notification-rules';
const stored = () => accountStorage.getItem(NAME);
const state = () => useNotificationRulesStore.getState();
const listed = () =>
  state().rules.map(({ name, enabled, triggerCount }) => [name, enabled, triggerCount]);

const ruleNamed = (name: string): NewRule => ({
  name,
  enabled: true,
  trigger: { type: 'new_contract', params: {} },
  action: { type: 'notify', params: {} },
});

signedIn();

const hear = otherWindowWriting(NAME);

it.each<[string, () => void, unknown]>([
  [
    'a new rule',
    () => state().addRule(ruleNamed('new')),
    [
      ['a', true, 1],
      ['new', true, 0],
    ],
  ],
  ['a switched-off rule', () => state().toggleRule('a'), [['a', false, 1]]],
  ['a deletion', () => state().deleteRule('a'), []],
])('keeps %s while another window counts a run', (_, edit, expected) => {
  const count = () => state().recordTrigger('a');
  const rule = { ...ruleNamed('a'), id: 'a', createdAt: 1, triggerCount: 0 };
  for (const [here, there] of [
    [edit, count],
    [count, edit],
  ] as const) {
    useNotificationRulesStore.setState({ rules: [rule], deleted: [] });
    const before = state();
    there();
    const written = stored();
    useNotificationRulesStore.setState(before, true);
    here();
    hear(written);
    expect(listed()).toEqual(expected);

    // What was joined is what the next window reads, and what the other one agrees with.
    const joined = stored();
    useNotificationRulesStore.setState({ rules: [], deleted: [] });
    hear(joined);
    expect([listed(), stored()]).toEqual([expected, joined]);
  }
});

it('keeps what is switched off after the clock was set back', () => {
  const tomorrow = Date.now() + 24 * 3_600_000;
  const rule = { ...ruleNamed('a'), id: 'a', createdAt: 1, editedAt: tomorrow, triggerCount: 0 };
  useNotificationRulesStore.setState({ rules: [rule], deleted: [] });
  const written = stored();
  state().toggleRule('a');
  hear(written);
  expect(listed()).toEqual([['a', false, 0]]);
});
