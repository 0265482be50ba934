import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import { useEffect, useState } from 'react';
import { event, request } from '@/lib/ipc/bridge-calls';

const getStatus = request('getUpdateStatus', { status: 'unconfigured', currentVersion: '' });
const onStatus = event('onUpdateStatus');

/** What the updater knows; undefined until it has reported, or when it can't be asked. */
export function useUpdateStatus(): UpdateCheckStatus | undefined {
  const [status, setStatus] = useState<UpdateCheckStatus>();
  useEffect(() => {
    // Its first check may have ended before this page was there to receive it.
    getStatus().then(setStatus, () => {});
    return onStatus(setStatus);
  }, []);
  return status;
}
