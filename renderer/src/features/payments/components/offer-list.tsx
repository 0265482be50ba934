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
          <ul>
            {offers.map((offer) => (
              <OfferRow key={offer.id} offer={offer} writes={writes} />
            ))}
          </ul>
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
  const [isAsking, setAsking] = useState(false);
  const { id, title, service_kind, status = 'draft' } = offer;
  const isPublished = status === 'published';
  const copyLink: AdminAction = {
    id: 'copy',
    label: t('payments.offers.copyLink'),
    icon: 'link',
    onClick: () =>
      navigator.clipboard
        .writeText(shareLink(BRAND_CONFIG.storefrontUrl, id))
        .then(() => showSuccessToast(t('payments.offers.linkCopied')), showErrorToast),
  };
  const actions: AdminAction[] = [
    {
      id: 'status',
      label: t(isPublished ? 'payments.offers.unpublish' : 'payments.offers.publish'),
      onClick: () => writes.update({ ...offer, status: isPublished ? 'archived' : 'published' }),
    },
    {
      id: 'delete',
      label: t('payments.offers.delete'),
      icon: 'trash',
      tone: 'danger',
      destructive: true,
      onClick: () => setAsking(true),
    },
  ];

  return (
    <li className="grid min-h-9 grid-cols-[minmax(0,3fr)_minmax(0,3fr)_7rem_minmax(max-content,4fr)] items-center gap-4 border-hairline border-b">
      <span title={title} className="truncate font-medium">
        {title}
      </span>
      <span className="figures truncate text-foreground-muted">
        {enumLabel(t, 'serviceKind', service_kind, service_kind)} · {priceLabel(t, offer)}
      </span>
      <span>
        <StatusChip status={status} label={enumLabel(t, 'offerStatus', status, status)} />
      </span>
      <div className="-mr-2 flex items-center justify-end gap-1">
        {isPublished && !isAsking && <AdminActionGroup actions={[copyLink]} />}
        <fieldset disabled={writes.isBusy} className="flex items-center gap-2">
          {isAsking ? (
            <>
              {t('payments.offers.deletePrompt')}
              <Button variant="danger" size="sm" onClick={() => writes.remove(id)}>
                {t('payments.offers.confirm')}
              </Button>
              <Button variant="ghost" size="sm" autoFocus onClick={() => setAsking(false)}>
                {t('payments.offers.cancel')}
              </Button>
            </>
          ) : (
            <AdminActionGroup actions={actions} />
          )}
        </fieldset>
      </div>
    </li>
  );
}
