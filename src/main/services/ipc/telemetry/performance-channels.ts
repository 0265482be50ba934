/*
 * Connects pages to the desktop performance measurements: one channel says whether measuring is
 * on, the other takes in batches and ties them to the page's id until that page is destroyed.
 */
import { memberNamed } from '@shared/bridge/member-names';
import { desktop } from '../../../platform/current';
import {
  forgetDesktopPerformanceRenderer,
  ingestRendererPerformance,
  isDesktopPerformanceEnabled,
} from '../../performance/desktop-performance';
import { MAX_WINDOWS } from '../../performance/window-table';
import { isTrustedSender } from '../trusted-sender';

/** Not timed like other requests: the telemetry would measure itself. */
export function registerPerformanceChannels(): void {
  const { requests } = desktop();
  const watched = new Set<number>();
  requests.handle(
    memberNamed('desktopPerformanceGetEnabled').channel,
    (sender) => isTrustedSender(sender) && isDesktopPerformanceEnabled(),
  );
  requests.onMessage(memberNamed('desktopPerformanceSignal').channel, (sender, batch) => {
    if (!isTrustedSender(sender)) return;
    const { id } = sender.page;
    // A page gets one destroyed listener however many batches it sends. Beyond MAX_WINDOWS it is
    // not watched, though its batch is still passed on.
    if (!watched.has(id) && watched.size < MAX_WINDOWS) {
      watched.add(id);
      sender.page.on('destroyed', () => {
        watched.delete(id);
        forgetDesktopPerformanceRenderer(id);
      });
    }
    ingestRendererPerformance(batch, id);
  });
}
