/*
 * Checks the palette store together with the real ranking: scores, order of results, recent
 * commands, registering again and the bond to an identity. The cases share one store, which is put
 * back to its initial state before each of them, and read the result through `listed`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { fuzzyScore } from '@/lib/command-ranking';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useAuthStore } from './auth-store';
import { type PaletteCommand, useCommandPaletteStore } from './command-palette-store';

signedIn();
beforeEach(() => useCommandPaletteStore.setState(useCommandPaletteStore.getInitialState()));

/**
 * Called anew for each look, since a state object taken earlier doesn't show later changes.
 */
const palette = useCommandPaletteStore.getState;
const command = (label: string, more?: Partial<PaletteCommand>): PaletteCommand => ({
  id: label,
  label,
  category: '',
  handler() {},
  ...more,
});

/**
 * Leaves its query in the store. Without an argument it clears the query, which gives the list
 * with recent commands first.
 */
function listed(query = ''): string[] {
  palette().setQuery(query);
  return palette()
    .getFilteredCommands()
    .map(({ id }) => id);
}

// Letters must occur in the order of the query: no `g` follows an `s` in the last target, hence
// -1.
it.each([
  ['Close Other Tabs', 'cot', 4],
  ['Close Other Tabs', 'clot', 3.5],
  ['Go to Tasks', 'gtt', 3],
  ['Go to Tasks', 'sg', -1],
])('scores "%s" for "%s" with %d', (target, query, score) => {
  expect(fuzzyScore(target.toLowerCase(), query)).toBe(score);
});

it('ranks labels before categories and keywords, and those before fuzzy matches', () => {
  palette().registerCommands([
    command('fuzzy keyword', { keywords: ['t-a-b'] }),
    command('t-a-b'),
    command('keyword', { keywords: ['tab'] }),
    command('category', { category: 'Tabs' }),
    command('Close Tab'),
    command('other'),
  ]);
  // Spaces around the query and its capitals don't matter, and `other` is left out for lack of a
  // match.
  expect(listed(' TAB ')).toEqual(['Close Tab', 'keyword', 'category', 't-a-b', 'fuzzy keyword']);
});

it('lists the last ten commands first, skipping withdrawn ones', () => {
  const ids = [...'abcdefghijkl'];
  palette().registerCommands(ids.map((id) => command(id)));
  for (const id of [...ids, 'e']) palette().executeCommand(id);
  palette().unregisterCommand('k');
  // Running `a` to `l` keeps `l` back to `c`; running `e` again moves it to the front. Without `k`
  // that leaves `eljihgfdc`, and then `a` and `b` follow in the order of registration.
  expect(listed().join('')).toBe('eljihgfdcab');
});

it('moves a command that is registered again alone, and keeps one of a list in place', () => {
  palette().registerCommands([command('a'), command('b'), command('c')]);
  palette().registerCommand(command('a'));
  palette().registerCommands([command('b')]);
  expect(listed()).toEqual(['b', 'c', 'a']);
});

it('closes before it runs a command', () => {
  palette().registerCommand(command('reopen', { handler: palette().open }));
  palette().open();
  palette().executeCommand('reopen');
  expect(palette().isOpen).toBe(true);
});

it('neither lists nor runs the command of another identity', () => {
  const handler = vi.fn();
  palette().registerCommand(command('a', { handler }));
  palette().open();
  // The identity changes without an account reset, so the command is still registered and only its
  // scope holds it back.
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  palette().executeCommand('a');
  expect(handler).not.toHaveBeenCalled();
  // A refused command returns before any state is set: the palette stays open and nothing counts
  // as recent.
  expect(palette()).toMatchObject({ isOpen: true, recent: [] });
  expect(listed()).toEqual([]);
});
