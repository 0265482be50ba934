/*
 * Tests the feed as a user meets it: the text of an empty list, movement by keyboard, and the
 * hiding of cycle rows. Each test stubs the bridge with one page of rows, renders the feed inside
 * a cache wrapper and looks elements up by role or text. The props in FEED are shared; tests that
 * expect rows add groups that cover the days of those rows.
 */
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ActivityFeed } from './activity-feed';

signedIn();

/**
 * Newest first, the order in which the keyboard test expects to walk through them.
 */
const DAYS = ['2026-08-04', '2026-08-03'];
/**
 * Figures that a group must have but that no test here looks at.
 */
const NO_FIGURES = { sessionsPlanned: null, avgKcal: null, supplementPct: null };

/**
 * Paging is paused, so the sentinel would set up no observer. The read of the groups counts as
 * finished and free of errors, which leaves the stubbed bridge to decide what the feed shows.
 */
const FEED = {
  clientId: 'c',
  contractId: 'k',
  scope: { from: '2026-08-03', to: '2026-08-04', key: '7d' },
  groups: [],
  groupsRead: { isLoading: false, error: null, refetch: () => {} },
  pauseAutoPaging: true,
  onOpenPanel: () => {},
} as const;

it('suggests no longer period for what the client keeps back, which the diary never is', async () => {
  // The one category listed is nutrition, and it is revoked. The nutrition filter must still end
  // in the ordinary empty text, so the last step fails if that filter starts to heed consent.
  const data = { items: [{ category: 'nutrition', revoked_at: '2026-08-01' }], total: 1 };
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: async () => ok(data) }) });
  stubBridge({ clientActivityList: async () => ok({ rows: [], nextCursor: null }) });
  render(<ActivityFeed {...FEED} />, withCache());
  await screen.findByText(i18n.t('clients.cockpit.feed.emptyBody'));
  // Finds the chip by its translated label, so the test does not depend on the wording or the
  // language.
  const choose = (filter: 'activity' | 'nutrition') =>
    userEvent.click(
      screen.getByRole('button', { name: i18n.t(`clients.cockpit.filter.${filter}`) }),
    );
  await choose('activity');
  await screen.findByText(i18n.t('health.consent.notSharedBody'));
  // Comes after the activity filter on purpose: the text about sharing must give way again, not
  // merely be absent from the start.
  await choose('nutrition');
  await screen.findByText(i18n.t('clients.cockpit.feed.emptyBody'));
});

it('is one stop of the Tab key, with arrows from row to row through all days', async () => {
  // Gives four rows in order: evening and morning of the 4th, then evening and morning of the 3rd.
  // The title has a space between day and time, and it is the title that the lookups below use.
  const rows = DAYS.flatMap((day) =>
    ['evening', 'morning'].map((time) => ({ event_id: day + time, day, title: `${day} ${time}` })),
  );
  stubBridge({ clientActivityList: async () => ok({ rows, nextCursor: null }) });
  // One group per day, so that the arrows have a section border to cross.
  const groups = DAYS.map(
    (day) => ({ ...NO_FIGURES, key: day, start: day, end: day }) as FeedPeriodGroup,
  );
  render(
    <>
      <ActivityFeed {...FEED} groups={groups} />
      <button type="button">Notes</button>
    </>,
    withCache(),
  );
  const row = (name: string) => screen.findByRole('button', { name });
  (await row('2026-08-04 evening')).focus();
  // The first press reaches the morning of the 4th; the second has to cross into the next day's
  // section.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect(await row('2026-08-03 evening')).toHaveFocus();
  // One Tab must leave the feed altogether, although a further row follows the focused one.
  await userEvent.tab();
  expect(await row('Notes')).toHaveFocus();
  // Going back must land on the row that was left, not on the first row of the feed.
  await userEvent.tab({ shift: true });
  expect(await row('2026-08-03 evening')).toHaveFocus();
});

it('tells nothing of the cycle in a company that has switched its tracking off', async () => {
  const [day = ''] = DAYS;
  // The notes row is the control: it shares the day and the group with the cycle row and differs
  // only in its panel.
  const rows = (['cycleTracking', 'notes'] as const).map((panel) => ({
    event_id: panel,
    day,
    title: panel,
    deeplink: { panel },
  }));
  stubBridge({
    clientActivityList: async () => ok({ rows, nextCursor: null }),
    getCompanySettings: async () => ok({ cycle_tracking_effective: false }),
  });
  const groups = [{ ...NO_FIGURES, key: day, start: day, end: day } as FeedPeriodGroup];
  render(<ActivityFeed {...FEED} groups={groups} />, withCache());
  // Waits for the control row first. Without this, the absence checked next would also hold for a
  // feed that has not loaded yet.
  await screen.findByRole('button', { name: 'notes' });
  // Tried repeatedly, because the company setting is a read of its own and may answer after the
  // rows do.
  await vi.waitFor(() =>
    expect(screen.queryByRole('button', { name: 'cycleTracking' })).toBeNull(),
  );
});
