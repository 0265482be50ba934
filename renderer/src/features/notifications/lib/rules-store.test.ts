/*
 * Checks that a change to a rule builds on what another window has stored, so that counting a run
 * here doesn't switch the rule on again.
 */
import { expect, it } from 'vitest';
import { accountStorage } from '@/stores/account-storage';
import { otherWindowWriting } from '@/test/other-window';
import { signedIn } from '@/test/signed-in';
import { useNotificationRulesStore } from './rules-store';

const NAME = 'quorvandel-notification-rules';
const state = () => useNotificationRulesStore.getState();

signedIn();

const hear = otherWindowWriting(NAME);

it('keeps a rule off that was switched off in another window, whatever this one stores next', () => {
  state().addRule({
    name: 'a',
    enabled: true,
    trigger: { type: 'new_contract', params: {} },
    action: { type: 'notify', params: {} },
  });
  const before = state();
  const id = String(before.rules[0]?.id);
  before.toggleRule(id);
  const written = accountStorage.getItem(NAME);
  // Returns this window to the state in which the rule is still on. The text with the switched-off
  // rule was read before, since this call stores the old state again.
  useNotificationRulesStore.setState(before, true);
  hear(written);
  state().recordTrigger(id);
  // The count comes from this window and the switch from the other one, so neither change has
  // overwritten the other.
  expect(state().rules).toMatchObject([{ enabled: false, triggerCount: 1 }]);
});
