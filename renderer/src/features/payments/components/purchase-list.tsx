/*
 * Shows what clients have bought in a sortable table and lets the user refund a paid purchase. A
 * row action only remembers the purchase, which opens the dialog; confirming there starts the
 * refund. Table and dialog share the helpers for buyer and amount, so both name the same person
 * and sum.
 */
import type { CoachingPurchase } from '@shared/bridge/members/payments';
import type { TFunction } from 'i18next';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { ConfirmDialog } from '@/components/ui';
import {
  type AdminColumn,
  AdminDataTable,
  StatusChip,
} from '@/features/admin/components/admin-kit';
import { enumLabel } from '@/lib/enum-label';
import { formatDate, NO_VALUE } from '@/lib/format';
import { usePurchases, useRefundPurchase } from '../hooks/use-payments';
import { formatMoney } from '../lib/offers';

/**
 * `||` also catches an empty name, which `??` would let through as a blank cell.
 */
const buyerOf = (t: TFunction, { buyer_name }: CoachingPurchase) =>
  buyer_name || t('common.unknownPerson');
const amountOf = ({ amount, currency }: CoachingPurchase) => formatMoney(amount, currency);

/**
 * Takes `t` as a parameter because it is no hook. A column's `cell` gives what is shown, while
 * `sortValue` gives the raw value to order by.
 */
const purchaseColumns = (t: TFunction): AdminColumn<CoachingPurchase>[] => [
  {
    id: 'buyer',
    header: t('payments.purchases.buyer'),
    cell: (row) => buyerOf(t, row),
    sortValue: (row) => row.buyer_name,
  },
  {
    id: 'offer',
    header: t('payments.purchases.offer'),
    cell: (row) => row.offer_title || NO_VALUE,
    // Gives way first, so that the amounts stay in view.
    className: 'truncate @max-3xl:w-full @max-3xl:max-w-0',
    sortValue: (row) => row.offer_title,
  },
  {
    id: 'status',
    header: t('common.status'),
    cell: ({ status }) => (
      <StatusChip status={status} label={enumLabel(t, 'purchaseStatus', status)} />
    ),
    // Orders by the stored status, so the order is the same in every language.
    sortValue: (row) => row.status,
  },
  {
    id: 'date',
    header: t('payments.purchases.date'),
    align: 'right',
    cell: (row) => formatDate(row.created_at),
    // The stored time, not the formatted date, whose text need not follow the order of time.
    sortValue: (row) => row.created_at,
  },
  {
    id: 'amount',
    header: t('payments.purchases.amount'),
    align: 'right',
    cell: amountOf,
    // Sorts as a number: 9900 comes before 10,000, while the texts “99,00” and “100,00” would
    // compare the other way round.
    sortValue: (row) => row.amount,
  },
];

export function PurchaseList() {
  const { t } = useTranslation();
  const refund = useRefundPurchase();
  // Holds the whole purchase, not just its id, because the dialog names the amount and buyer.
  // Undefined means that the dialog is closed. Polling may replace the rows meanwhile without
  // changing what is being asked.
  const [asked, setAsked] = useState<CoachingPurchase>();
  // Keeps the column definitions the same between renders and rebuilds them when `t` changes, as
  // it does with the language.
  const columns = useMemo(() => purchaseColumns(t), [t]);
  const label = t('payments.purchases.refund');
  // Only a purchase with the status `succeeded` offers a refund. The dialog closes once the
  // request has settled, whether it worked or not.
  return (
    <div>
      <ReadView read={usePurchases()}>
        {(purchases) => (
          <AdminDataTable
            columns={columns}
            rows={purchases}
            rowKey={({ id }) => id}
            defaultSort={{ columnId: 'date', direction: 'desc' }}
            rowActions={(row) =>
              row.status === 'succeeded'
                ? [{ id: 'refund', label, icon: 'undo', onClick: () => setAsked(row) }]
                : []
            }
            empty={{
              title: t('payments.purchases.emptyTitle'),
              description: t('payments.purchases.emptyBody'),
            }}
          />
        )}
      </ReadView>
      <ConfirmDialog
        open={asked !== undefined}
        title={t('payments.purchases.refundTitle')}
        message={
          asked &&
          t('payments.purchases.refundMessage', {
            amount: amountOf(asked),
            name: buyerOf(t, asked),
          })
        }
        confirmLabel={label}
        loading={refund.isPending}
        onCancel={() => setAsked(undefined)}
        onConfirm={() => asked && refund.mutate(asked.id, { onSettled: () => setAsked(undefined) })}
      />
    </div>
  );
}
