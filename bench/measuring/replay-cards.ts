import type { DemoServer } from '../../demo/server';
import { TestClient } from '../../demo/testing/client';

const REPORTS = '/api/v1/analytics/staff';
/** What the dashboard requests of the server. */
const CARDS = [
  `${REPORTS}/goals/by-manager`,
  `${REPORTS}/goals/by-client`,
  `${REPORTS}/goals/categories`,
  `${REPORTS}/contracts/renewals`,
] as const;
const NOTIFICATIONS = '/api/v2/staff/notification-preferences';

/**
 * Makes the server reply with reports that are computed ahead, since the demo's time is not the
 * application's. The owner has also chosen his notifications, or a notice to new users would push
 * the cards down while they load.
 */
export async function replayCards(server: DemoServer): Promise<void> {
  const owner = await TestClient.signIn(server, server.account('owner'));
  await owner.send('PATCH', NOTIFICATIONS, { chat_messages: true });
  for (const path of CARDS) {
    const { body } = await owner.get(path);
    server.answers.set(`GET ${path}`, () => body);
  }
}
