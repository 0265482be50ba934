/*
 * Puts account, offers and purchases on one page, provided the brand has a marketplace. The
 * feature flag is checked before any part that reads from the server is mounted. Beyond that, the
 * page only holds whether the form for a new offer is open.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NoticeState } from '@/components/ui';
import { AdminPageShell } from '@/features/admin/components/admin-kit';
import { AccountStatus } from '../components/account-status';
import { OfferForm } from '../components/offer-form';
import { OfferList } from '../components/offer-list';
import { PurchaseList } from '../components/purchase-list';

/** A saved layout can restore this tab in a flavour whose server has none of its routes. */
export function PaymentsPage() {
  const { t } = useTranslation();
  // `Marketplace` is a component of its own so that its children, and with them their queries,
  // never mount when the flag is off.
  if (BRAND_CONFIG.features.marketplace) return <Marketplace />;
  return (
    <NoticeState icon="money-bag-dollar" title={t('payments.unavailable')} className="py-12" />
  );
}

function Marketplace() {
  const { t } = useTranslation();
  // While the form is open, the button for a new offer is gone. Closing unmounts the form, so the
  // next one starts blank.
  const [isCreating, setCreating] = useState(false);
  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-payments')}
      subtitle={t('payments.subtitle')}
      icon="money-bag-dollar"
      primaryAction={
        isCreating
          ? undefined
          : { label: t('payments.offers.new'), icon: 'plus', onClick: () => setCreating(true) }
      }
    >
      <h2 className="pt-6 pb-2 font-semibold">{t('payments.account.title')}</h2>
      <AccountStatus />
      <h2 className="pt-8 pb-2 font-semibold">{t('payments.offers.title')}</h2>
      {isCreating && <OfferForm onClose={() => setCreating(false)} />}
      <OfferList />
      <h2 className="pt-8 font-semibold">{t('payments.purchases.title')}</h2>
      <PurchaseList />
    </AdminPageShell>
  );
}
