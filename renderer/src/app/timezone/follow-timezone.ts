import { followMachineZone } from '@shared/text/format-date';
import type { QueryClient } from '@tanstack/react-query';
import { i18n } from '@/i18n';
import { dlog } from '@/lib/data-logger';
import { onNewTimezone } from '@/lib/day-change';
import { ipc } from '@/lib/ipc';
import { refreshReads } from '@/lib/query/refresh-reads';
import { datedReads } from '@/lib/query/table-reads';
import { detectTimezone } from '@/lib/timezones';

/** After a trip, shows all times in the machine's new zone. */
export const followTimezone = (cache: QueryClient): (() => void) =>
  onNewTimezone(() => {
    followMachineZone();
    // A time is a text like any other: all are written anew, as in another language.
    i18n.emit('languageChanged', i18n.language);
    ipc.win
      .setTimezone(detectTimezone())
      .then(() => refreshReads(cache, datedReads))
      .catch((error: unknown) => dlog.warn('[timezone]', 'not followed', String(error)));
  });
