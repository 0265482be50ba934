/*
 * Lists the coaching offers with their price and status, and lets the user publish, withdraw,
 * share or delete each one. `OfferList` reads the offers and creates one set of writes that all
 * rows share, so a running write locks the others too. Each row keeps only whether it is asking
 * for confirmation. The rows change once the list is read again, not by local edits.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { CoachingOffer } from '@shared/bridge/members/payments';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, NoticeState } from '@/components/ui';
import {
  type AdminAction,
  AdminActionGroup,
  StatusChip,
} from '@/features/admin/components/admin-kit';
import { enumLabel } from '@/lib/enum-label';
import { showErrorToast, showSuccessToast } from '@/lib/feedback';
import { useOffers, useOfferWrites } from '../hooks/use-payments';
import { priceLabel, shareLink } from '../lib/offers';

/**
 * The list defines four columns, and `subgrid` lets each row reuse them, so prices and statuses
 * line up across rows. The delete prompt relies on the same count: name plus a span of three.
 */
const ROW = 'col-span-full grid min-h-9 grid-cols-subgrid items-center border-hairline border-b';

export function OfferList() {
  const { t } = useTranslation();
  const writes = useOfferWrites();
  return (
    <ReadView read={useOffers()}>
      {(offers) =>
        offers.length === 0 ? (
          <NoticeState
            title={t('payments.offers.emptyTitle')}
            description={t('payments.offers.emptyBody')}
          />
        ) : (
          <div className="@container">
            <ul className="grid grid-cols-[minmax(6rem,1fr)_repeat(3,max-content)] gap-x-4">
              {offers.map((offer) => (
                <OfferRow key={offer.id} offer={offer} writes={writes} />
              ))}
            </ul>
          </div>
        )
      }
    </ReadView>
  );
}

function OfferRow({
  offer,
  writes,
}: {
  offer: CoachingOffer;
  writes: ReturnType<typeof useOfferWrites>;
}) {
  const { t } = useTranslation();
  // Belongs to one row, and the list keys rows by offer id, so a refreshed list does not move an
  // open prompt to another offer.
  const [isAsking, setAsking] = useState(false);
  // An offer without a status is treated as a draft, and so gets the publish action but no link to
  // copy.
  const { id, title, service_kind, status = 'draft' } = offer;
  const isPublished = status === 'published';
  const copyLink: AdminAction = {
    id: 'copy',
    label: t('payments.offers.copyLink'),
    icon: 'link',
    // The error handler is the second argument of `then`, so it answers a refused clipboard write
    // and nothing that the success toast might throw.
    onClick: () =>
      navigator.clipboard
        .writeText(shareLink(BRAND_CONFIG.storefrontUrl, id))
        .then(() => showSuccessToast(t('payments.offers.linkCopied')), showErrorToast),
  };
  const actions: AdminAction[] = [
    {
      id: 'status',
      label: t(isPublished ? 'payments.offers.unpublish' : 'payments.offers.publish'),
      // A published offer goes to `archived`, and any other goes to `published`. Nothing here
      // leads back to `draft`.
      onClick: () => writes.setStatus({ id, status: isPublished ? 'archived' : 'published' }),
    },
    {
      id: 'delete',
      label: t('payments.offers.delete'),
      icon: 'trash',
      tone: 'danger',
      destructive: true,
      // Only swaps the row for the prompt; the deletion waits for the second button.
      onClick: () => setAsking(true),
    },
  ];

  const name = (
    <span title={title} className="truncate font-medium">
      {title}
    </span>
  );
  // Cancel takes the focus, so a stray Enter deletes nothing. The prompt is not closed after a
  // confirmed deletion: the row goes with the refreshed list, and after a failure the question
  // stays for another try.
  if (isAsking) {
    return (
      <li className={ROW}>
        {name}
        <fieldset
          disabled={writes.isBusy}
          className="col-span-3 flex items-center justify-end gap-2"
        >
          {t('payments.offers.deletePrompt')}
          <Button variant="danger" size="sm" onClick={() => writes.remove(id)}>
            {t('payments.offers.confirm')}
          </Button>
          <Button variant="ghost" size="sm" autoFocus onClick={() => setAsking(false)}>
            {t('payments.offers.cancel')}
          </Button>
        </fieldset>
      </li>
    );
  }
  // Copying sits outside the disabled `fieldset`, because it writes nothing to the server and can
  // go on during a write.
  return (
    <li className={ROW}>
      {name}
      <span className="figures text-foreground-muted">
        {enumLabel(t, 'serviceKind', service_kind, service_kind)} · {priceLabel(t, offer)}
      </span>
      <span>
        <StatusChip status={status} label={enumLabel(t, 'offerStatus', status, status)} />
      </span>
      <div className="-mr-2 flex items-center justify-end gap-1">
        {isPublished && <AdminActionGroup actions={[copyLink]} />}
        <fieldset disabled={writes.isBusy}>
          <AdminActionGroup actions={actions} />
        </fieldset>
      </div>
    </li>
  );
}
