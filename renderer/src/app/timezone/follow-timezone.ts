import { followMachineZone } from '@shared/text/format-date';
import type { QueryClient } from '@tanstack/react-query';
import { i18n } from '@/i18n';
import { dlog } from '@/lib/data-logger';
import { onNewTimezone } from '@/lib/day-change';
import { ipc } from '@/lib/ipc';
import { refreshReads } from '@/lib/query/refresh-reads';
import { datedReads } from '@/lib/query/table-reads';
import { detectTimezone } from '@/lib/timezones';

const tellMainProcess = () => ipc.win.setTimezone(detectTimezone());

const reportFailure = (error: unknown) => dlog.warn('[timezone]', 'not followed', String(error));

/** After a trip, shows all times in the machine's new zone. */
export function followTimezone(cache: QueryClient): () => void {
  // A page that was loaded on the trip sees no change any more.
  tellMainProcess().catch(reportFailure);
  return onNewTimezone(() => {
    followMachineZone();
    // A time is a text like any other: all are written anew, as in another language.
    i18n.emit('languageChanged', i18n.language);
    tellMainProcess()
      .then(() => refreshReads(cache, datedReads))
      .catch(reportFailure);
  });
}
