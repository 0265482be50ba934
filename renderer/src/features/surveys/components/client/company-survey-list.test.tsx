/*
 * Checks the search of the company survey list against a stubbed page read: typing must drop the
 * present choice, and clearing the field must not remove it.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CompanySurveyList } from './company-survey-list';

signedIn();

it('drops the choice that a search may hide, and keeps the field when it is cleared', async () => {
  // Six names, one more than the five up to which the list shows no search field.
  const names = ['a', 'b', 'c', 'd', 'e', 'f'];
  // Matches whole names, which is enough here: "f" leaves one item, fewer than the field needs to
  // appear by itself.
  const getPageAdvanced = async ({ filters = [] }: PageQuery) => {
    const search = filters.find(({ op }) => op === 'contains');
    const items = names.filter((name) => !search || name === search.value);
    return {
      success: true,
      data: { items: items.map((name) => ({ id: name, name })), total: items.length },
    };
  };
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const onChoose = vi.fn();
  render(<CompanySurveyList chosenId="a" onChoose={onChoose} />, withCache());
  const field = await screen.findByPlaceholderText('Fragebögen suchen');
  fireEvent.change(field, { target: { value: 'f' } });
  expect(onChoose).toHaveBeenLastCalledWith(undefined);
  await waitFor(() => expect(screen.queryByTitle('a')).toBeNull());
  fireEvent.change(field, { target: { value: '' } });
  expect(field.isConnected).toBe(true);
});
