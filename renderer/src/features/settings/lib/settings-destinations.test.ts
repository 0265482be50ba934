/*
 * Pins down which console groups a role sees, what a search in the settings finds and which
 * destinations open. The cases without a role of their own run as the trainer that signedIn
 * provides.
 */
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { visibleAdminNav } from '@/lib/admin-nav';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { useLayoutStore } from '@/stores/layout-store';
import { signedIn } from '@/test/signed-in';
import { matchingSettingsDestinations, openSettingsDestination } from './settings-destinations';

signedIn();

// Only the owner gains a group from the marketplace, namely business. The empty string for admin
// stands for an empty list.
it.each([
  ['owner', true, 'people coaching business company system'],
  ['owner', false, 'people coaching company system'],
  ['manager', true, 'people coaching company system'],
  ['trainer', true, 'people'],
  ['admin', true, ''],
])('shows %s (marketplace %s) the console groups "%s"', (role, marketplace, groups) => {
  expect(
    visibleAdminNav(role, { marketplace })
      .map(({ id }) => id)
      .join(' '),
  ).toBe(groups);
});

// The words of a query may stand in any order, case and spacing. "einladen" occurs in the
// description of admin-invitations, which a trainer does not see, so nothing is found.
it.each([
  [' LB  sprache ', ['settings-language']],
  ['Firma rollen', ['admin-members']],
  ['Email ändern', ['settings-profile']],
  ['einladen', []],
])('finds for a trainer\'s "%s" only %j', (query, ids) => {
  expect(matchingSettingsDestinations(query, i18n.t).map(({ id }) => id)).toEqual(ids);
});

// One id for each outcome: open, hidden from a trainer, dimmed without AI, unknown. The sync tab
// must still be the active one after the three refusals.
it('opens nothing that the sidebar hides or dims', () => {
  const ids = ['settings-sync', 'admin-privacy', 'settings-ai', 'gone'];
  expect(ids.map(openSettingsDestination)).toEqual([true, false, false, false]);
  expect(activeTabOf(useLayoutStore.getState())).toMatchObject({
    id: 'settings-sync',
    params: { section: 'sync' },
  });
});
