/*
 * Tests the page against a small server that keeps a single rule in a variable. Reads return the
 * rule as it stands, whereas a save hangs until the test releases it, which leaves time to type on
 * or to look at what was sent.
 */
import type { AlertRule } from '@shared/analytics/alert-rule';
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AlertRulesPage } from './alert-rules-page';

// Signs in a trainer; the tests that save switch to a manager before they call open.
signedIn();

/** The page over a server whose saves wait for `finishSave`. */
async function open() {
  let rule: AlertRule = {
    rule_kind: 'focus_missing_entry',
    enabled: true,
    thresholds: { days: 5 },
  };
  // Does nothing until a save is waiting, which then puts its own resolve here.
  let finish = () => {};
  const updateAlertRule = vi.fn(async (_kind: string, body: object) => {
    await new Promise<void>((resolve) => {
      finish = resolve;
    });
    // Merged only after the release. The spread is shallow, so the thresholds that were sent
    // replace the old ones whole.
    rule = { ...rule, ...body };
    return { success: true, data: rule };
  });
  const listAlertRules = async () => ({ success: true, data: { rules: [rule] } });
  stubBridge({ listAlertRules, updateAlertRule });
  render(<AlertRulesPage />, withCache());
  const days = await screen.findByRole('spinbutton');
  return {
    days,
    updateAlertRule,
    finishSave: () => act(async () => finish()),
    // Changes the server alone; the page still holds the rule as it read it.
    switchOffElsewhere: () => {
      rule = { ...rule, enabled: false };
    },
  };
}

it('lets a trainer read only', async () => {
  expect((await open()).days).toBeDisabled();
  expect(screen.queryByRole('button', { name: 'Speichern' })).toBeNull();
});

// Typing 1 sends 2, the lower limit. With nothing typed after that, the field takes over the saved
// 2; with a 2 typed during the save it reads 12, and the answer must not overwrite it.
it.each([
  ['', 2],
  ['2', 12],
])('clamps what it sends; with "%s" typed meanwhile the field ends as %i', async (more, shown) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'manager' });
  const { days, updateAlertRule, finishSave } = await open();
  await userEvent.clear(days);
  await userEvent.type(days, `1{Enter}${more}`);
  expect(updateAlertRule.mock.lastCall?.[1]).toEqual({ enabled: true, thresholds: { days: 2 } });
  await finishSave();
  await vi.waitFor(() => expect(days).toHaveValue(shown));
});

it('leaves a rule off that a colleague has switched off since the page was read', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'manager' });
  const { days, updateAlertRule, switchOffElsewhere } = await open();
  switchOffElsewhere();
  await userEvent.clear(days);
  await userEvent.type(days, '7{Enter}');
  // The page had read true, so the false shows that the save goes by the current rule on the
  // server and not by the page's copy.
  expect(updateAlertRule.mock.lastCall?.[1]).toEqual({ enabled: false, thresholds: { days: 7 } });
});

it('asks for the number that is missing, which the server would refuse without saying why', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'manager' });
  const { days, updateAlertRule } = await open();
  await userEvent.clear(days);
  await userEvent.type(days, '{Enter}');
  expect(updateAlertRule).not.toHaveBeenCalled();
  expect(days).toHaveAccessibleDescription('Fülle dieses Feld aus');
});
