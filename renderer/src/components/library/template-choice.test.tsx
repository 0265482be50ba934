/*
 * Checks that the chosen template remains visible and checked when the current search results do
 * not contain it.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TemplateChoice } from './template-choice';

signedIn();

const paging = {
  pageIndex: 0,
  pageSize: 20,
  total: 1,
  isFetching: false,
  canPrevious: false,
  canNext: false,
  setPageIndex() {},
};

it('still shows what is chosen once a search has found something else', async () => {
  stubBridge();
  // The stub answers any id with the name 'Legs'. As 'a' is missing from `items`, that row can
  // only come from the separate lookup of the selection.
  vi.stubGlobal('api', { entity: () => ({ get: async (id: string) => ok({ id, name: 'Legs' }) }) });
  render(
    <TemplateChoice
      table="workoutTemplates"
      icon="clipboard"
      items={[{ id: 'b', name: 'Back', description: null }]}
      selectedId="a"
      onSelect={() => {}}
      query={{ paging, isLoading: false, isFetching: false, error: null, refetch() {} }}
      search="back"
      onSearch={() => {}}
    />,
    withCache(),
  );
  // The lookup is asynchronous, so this waits for the row; the next check can then run at once.
  expect(await screen.findByRole('radio', { name: 'Legs' })).toBeChecked();
  expect(screen.getByRole('radio', { name: 'Back' })).not.toBeChecked();
});
