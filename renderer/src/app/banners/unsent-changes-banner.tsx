/*
 * Keeps a warning strip on screen while there are unsent changes, and opens a dialog that lists
 * them. The query supplies the list, and an event from the bridge makes it stale, so the rows
 * follow changes made elsewhere too. The rows refresh the same query key after their own actions;
 * once the list is empty, strip and dialog disappear together.
 */
import type { UnsentChangeSummary } from '@shared/bridge/members/sync';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Dialog } from '@/components/ui/dialog';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { BannerStrip } from './banner-strip';
import { UnsentChangeRow } from './unsent-change-row';

/** Changes that the server has not accepted, until the user has resent or discarded each. */
export function UnsentChangesBanner() {
  const cache = useQueryClient();
  const { data: changes } = useIpcQuery(queryKeys.sync.unsent(), () => ipc.sync.listUnsent(), {
    meta: { background: true },
  });
  // The subscription's return value is handed to React as the cleanup, so the listener ends with
  // the component or when the cache is replaced.
  useEffect(
    () => ipc.sync.onUnsentChanged(() => void refreshReads(cache, [queryKeys.sync.unsent()])),
    [cache],
  );
  // A component of its own, so that the dialog is closed again when the next change is parked.
  return changes?.length ? <UnsentChanges changes={changes} /> : null;
}

function UnsentChanges({ changes }: { changes: readonly UnsentChangeSummary[] }) {
  const { t } = useTranslation();
  // Lives only as long as the list has entries. Settling the last change unmounts this component,
  // and a later one starts with the dialog closed.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <BannerStrip
        icon="alert-triangle"
        tone="warning"
        action={
          <Button variant="secondary" size="sm" onClick={() => setOpen(true)}>
            {t('sync.unsent.review')}
          </Button>
        }
      >
        {t('sync.unsent.banner')}
      </BannerStrip>
      <Dialog
        open={isOpen}
        onClose={() => setOpen(false)}
        size="wide"
        title={t('sync.unsent.title')}
        description={t('sync.unsent.description')}
      >
        <ul className="divide-y divide-hairline">
          {changes.map((change) => (
            <UnsentChangeRow key={change.id} change={change} />
          ))}
        </ul>
      </Dialog>
    </>
  );
}
