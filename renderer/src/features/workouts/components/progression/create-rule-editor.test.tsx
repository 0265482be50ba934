/*
 * Tries out the rule editor as a user would: which weight step it proposes, what it saves after a
 * template is applied, and where the focus is when it opens. The stubbed API returns the
 * templates, and onSave shows what would be stored.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CreateRuleEditor } from './create-rule-editor';

signedIn();
beforeAll(() => showLanguage('en'));

// A machine counted in levels gets a step of 1 instead of 2.5. Once the rule is for all exercises,
// the unit of this one no longer counts and the proposal goes back to 2.5.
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
  // Comparing the whole list of calls also proves that there was just one. The proposed numbers
  // are saved although nobody typed them.
  expect(onSave.mock.calls).toMatchObject([[{ config: { weightIncrementKg, repTarget: 10 } }]]);
});

it("takes a colleague's step of five pounds as it is", async () => {
  stubBridge();
  // Five pounds are 5 × 0.45359237 = 2.26796185 kg. The field shows 2.27, but the exact number has
  // to be saved, since 2.27 kg would come back as slightly more than five pounds.
  const config = { weightIncrementKg: 2.26796185 };
  const items = [{ id: 'house', name: 'House rule', type: 'linear', config }];
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: 1 }) }),
  });
  const onSave = vi.fn(async () => {});
  render(<CreateRuleEditor loadUnit={null} onSave={onSave} onClose={vi.fn()} />, withCache());
  // The template appears only after the stubbed read has finished, so it has to be waited for.
  fireEvent.click(await screen.findByText('House rule'));
  expect(screen.getByRole('spinbutton', { name: /Weight step/ })).toHaveValue(2.27);
  fireEvent.click(screen.getByRole('button', { name: 'Save rule' }));
  expect(onSave.mock.lastCall).toMatchObject([{ config }]);
});

it('takes the focus itself when it opens: in a field, one more Enter would save a rule that nobody has looked at', () => {
  stubBridge();
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<CreateRuleEditor loadUnit="kg" onSave={vi.fn()} onClose={vi.fn()} />, withCache());
  expect(screen.getByRole('form')).toHaveFocus();
});
