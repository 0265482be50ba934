/*
 * Lists the receipts of past acceptances, page by page, and saves one as a file on request. Each
 * page is a component with its own query, and asking for more mounts the next page beneath it, so
 * earlier pages stay in place. The user and company of the scope are part of the query key, which
 * keeps the histories of different scopes apart.
 */
import type { LegalReceipt } from '@shared/legal/legal';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { SettingsRow } from '@/components/settings-group';
import { Button } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { formatDateTime } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { saveFile } from '@/lib/save-file';
import { dataOf } from '../hooks/use-legal-decisions';
import { legalLabel } from '../lib/legal-label';
import type { LegalScope } from '../lib/legal-rules';

/**
 * With 45 receipts the requests start at 0, 20 and 40 and return 21, 21 and 5 rows. The first two
 * pages show 20 and a button; the last shows 5 and none.
 */
const PAGE_SIZE = 20;

/** The receipts from `offset` on. Each page appends the next when asked. */
export function LegalHistory({ scope, offset = 0 }: { scope: LegalScope; offset?: number }) {
  const { t } = useTranslation();
  const { userId, companyId } = scope;
  const [showsMore, setShowsMore] = useState(false);
  // One more than is shown tells whether there is another page.
  const page = useIpcQuery(
    queryKeys.legal.history(userId, companyId, offset),
    () => ipc.legal.history({ offset, limit: PAGE_SIZE + 1, company_id: companyId }, userId),
    { staleTime: 0, meta: { background: true } },
  );
  // The sum is 0 only for an empty first page, so a later page that turns out empty does not claim
  // that there is no history. The extra row is cut off here and shown by the next page, which
  // starts with it.
  return (
    <ReadView read={page}>
      {({ items }) => (
        <>
          {offset + items.length === 0 && (
            <p className="text-foreground-muted">{t('legal.noHistory')}</p>
          )}
          {items.slice(0, PAGE_SIZE).map((receipt) => (
            <Receipt key={receipt.id} receipt={receipt} userId={userId} />
          ))}
          {showsMore && <LegalHistory scope={scope} offset={offset + PAGE_SIZE} />}
          {!showsMore && items.length > PAGE_SIZE && (
            <Button size="sm" variant="ghost" onClick={() => setShowsMore(true)}>
              {t('legal.showMore')}
            </Button>
          )}
        </>
      )}
    </ReadView>
  );
}

function Receipt({ receipt, userId }: { receipt: LegalReceipt; userId: string }) {
  const { t } = useTranslation();
  const saving = useAction();
  const { id, accepted_at, withdrawn_at, actor_name } = receipt;
  // A missing name or withdrawal date leaves a falsy entry, which is filtered out before joining,
  // so no stray separator appears.
  const facts = [
    t('legal.acceptedAt', { date: formatDateTime(accepted_at) }),
    actor_name,
    withdrawn_at && t('legal.withdrawnAt', { date: formatDateTime(withdrawn_at) }),
  ];

  async function save(): Promise<void> {
    // Throws when the request fails or brings no data, so no file is written in that case. The
    // error goes to the action that runs this function.
    const record = dataOf(await ipc.legal.download(id, userId));
    await saveFile(`acceptance-${id}.json`, JSON.stringify(record, null, 2));
  }

  return (
    <SettingsRow label={legalLabel(t, receipt)} description={facts.filter(Boolean).join(' · ')}>
      <Button size="sm" variant="ghost" loading={saving.isBusy} onClick={() => saving.run(save)}>
        {t('legal.download')}
      </Button>
    </SettingsRow>
  );
}
