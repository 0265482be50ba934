import type { StudioInstanceRecord } from '@shared/programs/studio-protocol';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { newStudioSource } from '../lib/studio-structure';
import { ProgramInstancesPanel } from './program-instances-panel';

signedIn();

const instance = (name: string): StudioInstanceRecord => ({
  id: name,
  template_id: 'template',
  client_contract_id: null,
  revision: 1,
  status: 'draft',
  published_revision: null,
  start_date: '2026-12-28',
  source: { ...newStudioSource(), name },
  reference_values: {},
  updated_at: '2026-12-28T08:00:00Z',
});

function renderPanel() {
  const { cache, wrapper } = withCache();
  render(
    <ProgramInstancesPanel
      scope="personal"
      context={{ instanceId: 'Strength' }}
      onShowTemplates={() => {}}
    />,
    { wrapper },
  );
  return { cache };
}

it('stays in the chosen week of a program that is saved, and begins another in its first', async () => {
  let instances = [instance('Strength'), instance('Speed')];
  stubBridge({
    programStudioInstances: async () => ok({ instances }),
    programStudioLocalInstanceDraft: async () => ok(null),
    programStudioDecisions: async () => ok([]),
    programStudioPending: async () => ok([]),
  });
  const { cache } = renderPanel();
  const week = (number: number) => ({ name: i18n.t('programStudio.week', { number }) });
  fireEvent.click(await screen.findByRole('button', week(3)));
  instances = instances.map((each) => ({ ...each, revision: 2 }));
  await act(() => cache.invalidateQueries());
  await screen.findByRole('heading', week(3));

  const programs = i18n.t('programStudio.assignedPrograms');
  fireEvent.click(screen.getByRole('combobox', { name: programs }));
  fireEvent.click(screen.getByRole('option', { name: /^Speed/ }));
  await screen.findByDisplayValue('Speed');
  expect(screen.getByRole('heading', week(1))).toBeVisible();
});

/** A program that was saved elsewhere after an edit of it was begun here. */
function openSavedSince(edit: { is_unsaved: boolean }): void {
  const [draft, since] = [100, 120].map((max) => ({
    source: sampleSource('program'),
    reference_values: { max },
  }));
  const proposal = { id: 'proposal', reference_key: 'max', from: 120, to: 125, status: 'open' };
  stubBridge({
    programStudioInstances: async () =>
      ok({ instances: [{ ...instance('Strength'), ...since, revision: 2 }] }),
    programStudioLocalInstanceDraft: async () =>
      ok({ contract_id: null, revision: 1, draft, ...edit }),
    programStudioDecisions: async () => ok([proposal]),
    programStudioPending: async () => ok([]),
  });
  renderPanel();
}

it('opens what was saved since an edit that was taken back', async () => {
  openSavedSince({ is_unsaved: false });
  expect(await screen.findByLabelText('1RM (kg)')).toHaveValue(120);
});

it('replaces what was saved since an edit by nothing but saving: answering a proposal waits', async () => {
  openSavedSince({ is_unsaved: true });
  const answer = { name: i18n.t('programStudio.verdict.dismissed') };
  expect(await screen.findByRole('button', answer)).toBeDisabled();
  expect(screen.getByRole('button', { name: i18n.t('common.save') })).toBeEnabled();
});
