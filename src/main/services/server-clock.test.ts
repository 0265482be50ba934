import { randomUUID } from 'node:crypto';
import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished, vi } from 'vitest';

it('shows banners although this machine’s clock is an hour ahead', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  onTestFinished(() => void vi.useRealTimers());
  const HOUR_MS = 3_600_000;
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR_MS, shouldAdvanceTime: true });
  const { account, broker, clock, companyId, database } = app.server;
  clock.offsetMs = -HOUR_MS;
  await app.signIn('trainer');
  await vi.waitFor(
    () => expect(app.log.lines()).toContain('[Login] SDK realtime service initialized'),
    10_000,
  );

  const trainer = account('trainer').userId;
  const news = () => ({ id: randomUUID(), created_at: new Date(clock.now()).toISOString() });
  const notice = { recipient_id: trainer, is_read: false, title: 'Neu', company_id: companyId };
  database.write('notifications', { ...news(), ...notice });
  // Of messages that piled up, only a chat's last gets a banner.
  for (const content of ['Hallo?', 'Bist du da?']) {
    const message = {
      ...news(),
      content,
      conversation_id: 'chat',
      sender_id: account('client').userId,
    };
    broker.publish(trainer, 'chat', { op: 'created', data: message });
  }
  await vi.waitFor(() => expect(app.desktop.notifications.shown).toHaveLength(3), {
    timeout: 5000,
  });
});
