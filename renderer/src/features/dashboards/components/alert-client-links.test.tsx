/*
 * Tests the client links below an alert and the short list with its toggle, by rendering them and
 * reading the text of the buttons. The links need a signed-in account and a query cache, and
 * English texts are set up front because the expectations quote them. The small helpers work on
 * whatever is currently on the screen, so each test renders first and then clicks its way on.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AlertClientLinks } from './alert-client-links';
import { ShortList } from './short-list';

signedIn();
beforeAll(() => showLanguage('en'));

/**
 * Ids counted up as strings: `numbers(3)` gives '0', '1', '2'.
 */
const numbers = (count: number) => Array.from({ length: count }, (_, n) => String(n));
const buttons = () => screen.queryAllByRole('button').map(({ textContent }) => textContent);
const click = (text: string) => fireEvent.click(screen.getByText(text));
const search = () => screen.queryByPlaceholderText(/search/i);

/**
 * `count` may exceed the clients handed over, which stands for an alert that arrived with a
 * shortened list. Names exist for the ids 0 to 29, so any other id has to fall back.
 */
function showLinks(clients: readonly string[], count = clients.length) {
  const names = new Map(numbers(30).map((id) => [id, `Kim ${id}`]));
  const alert = { key: 'lowEngagement', clients, count } as const;
  render(<AlertClientLinks alert={alert} clientNames={names} />, withCache());
}

// The empty id and the second '1' both vanish, and the nameless client is labelled with the first
// eight characters of its id.
it('lists a client once, and one without a name by the start of the id', () => {
  showLinks(['1', '', '1', 'abcdefgh-ijkl']);
  expect(buttons()).toEqual(['Kim 1', 'Client abcdefgh']);
});

it('offers no search for 20 clients', () => {
  showLinks(numbers(20));
  click('and 15 more');
  expect(search()).toBeNull();
});

// Twenty-one is the first number beyond the search limit. Trimmed and without regard to case, '
// KIM 2 ' matches Kim 2 and Kim 20 among Kim 0 to Kim 20.
it('searches 21 clients, and starts over after a toggle or with another account', () => {
  showLinks(numbers(21));
  click('and 16 more');
  fireEvent.change(search() ?? document.body, { target: { value: ' KIM 2 ' } });
  expect(buttons().filter((text) => text?.startsWith('Kim'))).toEqual(['Kim 2', 'Kim 20']);
  screen.getByText('2 clients');
  click('Show less');
  click('and 16 more');
  expect(screen.getAllByText(/^Kim/)).toHaveLength(21);
  // Another company changes the actor scope, which remounts the links: the open list of 21 falls
  // back to the first five.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, companyId: 'another' }));
  expect(screen.getAllByText(/^Kim/)).toHaveLength(5);
});

it('fetches the clients that the page came without, and names them only while they are wanted', async () => {
  // Reversed on purpose: if the fetched order leaked into the collapsed list, the last expectation
  // would find Kim 7 first instead of Kim 0.
  const alerts = [{ key: 'lowEngagement', clients: numbers(8).toReversed() }];
  const computePortfolioMetrics = vi.fn(async () => ({ success: true, data: { alerts } }));
  stubBridge({
    computePortfolioMetrics,
    getKnownPortfolio: async () => ({ success: true, data: null }),
  });
  showLinks(numbers(5), 8);
  // Knowing that three clients are missing is not enough to start the computation; expanding is.
  expect(computePortfolioMetrics).not.toHaveBeenCalled();
  click('and 3 more');
  await screen.findByText('Kim 7');
  click('Show less');
  expect(buttons()).toEqual([...numbers(5).map((id) => `Kim ${id}`), 'and 3 more']);
});

it('gives a short list its toggle only beyond the limit', () => {
  const list = (count: number) => (
    <ShortList items={numbers(count)} limit={2}>
      {(shown) => <p>{shown.join()}</p>}
    </ShortList>
  );
  // The same list is rendered again with a third item, so the toggle has to follow the new length.
  const { rerender } = render(list(2));
  expect(buttons()).toEqual([]);
  rerender(list(3));
  screen.getByText('0,1');
  click('Show all 3');
  screen.getByText('0,1,2');
});
