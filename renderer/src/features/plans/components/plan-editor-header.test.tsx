import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeAll, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import type { TabType } from '@/lib/tabs/tab-types';
import { resetAccount } from '@/stores/account-reset';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { PlanEditorHeader } from './plan-editor-header';

beforeAll(() => showLanguage('en'));
afterEach(() => act(resetAccount));

function open(type: TabType): void {
  useLookupStore.setState({ getDisplayName: (id) => (id === 'anna' ? 'Anna Berg' : undefined) });
  openTab({ id: 'tab', type, params: {}, title: 'Opened' });
  render(
    <EditorTabContext value="tab">
      <PlanEditorHeader
        mode="plan"
        name=" Cut "
        clientId="anna"
        plan={{ id: 'cut', name: 'Cut', active: true, endDate: '2020-01-31' }}
        nameField={<input aria-label="name" />}
        metadata={<input aria-label="notes" />}
        metadataLabel="Details"
      />
    </EditorTabContext>,
  );
}

it.each([
  ['nutrition-plan', 'Anna Berg · Cut', true],
  ['client-detail', 'Opened', false],
] as const)(
  'in a %s tab leaves the title "%s"; names plan, client and status: %s',
  (type, title, shows) => {
    open(type);
    expect(useLayoutStore.getState().tabs.tab?.title).toBe(title);
    expect(screen.queryByRole('textbox', { name: 'name' }) !== null).toBe(shows);
    expect(screen.queryByText('Anna Berg') !== null).toBe(shows);
    expect(screen.queryByText('Past') !== null).toBe(shows);
  },
);

it('keeps what was typed into the folded fields', async () => {
  open('nutrition-plan');
  const toggle = () => userEvent.click(screen.getByRole('button', { name: /Details$/ }));
  await toggle();
  await userEvent.type(screen.getByLabelText('notes'), 'half');
  await toggle();
  await toggle();
  expect(screen.getByLabelText('notes')).toHaveValue('half');
});
