import { membersByName } from '@shared/bridge/member-names';
import { expect, it, onTestFinished, vi } from 'vitest';
import { StandInRequests } from '../../platform/testing/stand-in-requests';
import { runMain } from '../../testing/running-main';

// That a served member has a typed result is checked by the compiler, in `RequestTable`.
it('serves every request and hears every message of the bridge', async () => {
  // The spy must be in place before the start, or listeners added during it would go uncounted.
  const onMessage = vi.spyOn(StandInRequests.prototype, 'onMessage');
  const app = await runMain();
  onTestFinished(app.release);
  await app.signIn('trainer');

  const requests = new Set(app.desktop.requests.channels);
  const messages = new Set(onMessage.mock.calls.map(([channel]) => channel));
  const unserved = [...membersByName].filter(
    ([, { kind, channel }]) =>
      (kind === 'request' && !requests.has(channel)) ||
      (kind === 'message' && !messages.has(channel)),
  );
  // Comparing names instead of a count makes a failure show which members are unserved.
  expect(unserved.map(([name]) => name)).toEqual([]);
});
