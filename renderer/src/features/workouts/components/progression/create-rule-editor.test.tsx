import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CreateRuleEditor } from './create-rule-editor';

signedIn();
beforeAll(() => showLanguage('en'));

it.each([
  ['kilograms', 'kg', false, 2.5],
  ['levels', 'level', false, 1],
  ['levels, but for all exercises', 'level', true, 2.5],
])('proposes a step for a machine with %s', async (_, loadUnit, isForAll, weightIncrementKg) => {
  stubBridge();
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const onSave = vi.fn(async () => {});
  const onClose = vi.fn();
  render(<CreateRuleEditor {...{ loadUnit, onSave, onClose }} />, withCache());
  if (isForAll) fireEvent.click(screen.getByRole('checkbox', { name: 'For all exercises' }));
  expect(screen.getByRole('spinbutton', { name: /Weight step/ })).toHaveValue(weightIncrementKg);
  fireEvent.click(screen.getByRole('button', { name: 'Save rule' }));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSave.mock.calls).toMatchObject([[{ config: { weightIncrementKg, repTarget: 10 } }]]);
});
