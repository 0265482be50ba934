import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, StatTable } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { formatWeekdayDate } from '@/lib/format';
import type { DoseHistoryRow } from '../hooks/use-dose-history';
import { doseLanguage, supplementDoseLine } from '../lib/dose-line';

const PAGE_SIZE = 50;
const TONES = { taken: 'success', skipped: 'warning', open: 'default' } as const;

export function DoseHistoryTable({ doses }: { doses: readonly DoseHistoryRow[] }) {
  const { t, i18n } = useTranslation();
  const [wanted, setPageIndex] = useState(0);
  const lastPage = Math.ceil(doses.length / PAGE_SIZE) - 1;
  const pageIndex = Math.min(wanted, lastPage);
  const rows = doses.slice(pageIndex * PAGE_SIZE, (pageIndex + 1) * PAGE_SIZE);
  const opensDay = (dose: DoseHistoryRow) => rows.find(({ day }) => day === dose.day) === dose;
  return (
    <>
      <StatTable
        rows={rows}
        rowKey={({ id }) => id}
        empty={t('supplementHistory.empty')}
        columns={[
          {
            id: 'day',
            header: t('supplementHistory.day'),
            className: 'figures w-36',
            cell: (dose) => (
              <span className={opensDay(dose) ? undefined : 'sr-only'}>
                {formatWeekdayDate(dose.day)}
              </span>
            ),
          },
          {
            id: 'time',
            header: t('supplementHistory.time'),
            className: 'figures w-20',
            cell: ({ time }) => time,
          },
          {
            id: 'item',
            header: t('supplementHistory.item'),
            cell: ({ item, notes }) => (
              <>
                <span className="font-medium">
                  {item?.name ?? t('supplementHistory.unknownItem')}
                </span>
                {notes && <span className="ml-2 text-foreground-muted">{notes}</span>}
              </>
            ),
          },
          {
            id: 'dose',
            header: t('supplementHistory.dose'),
            title: t('supplementHistory.doseTitle'),
            cell: ({ item }) => item && supplementDoseLine(item, doseLanguage(i18n.language)).line,
          },
          {
            id: 'status',
            header: t('supplements.plan.status'),
            align: 'right',
            cell: ({ outcome }) => (
              <Badge variant={TONES[outcome]}>{t(`supplementHistory.${outcome}`)}</Badge>
            ),
          },
        ]}
      />
      <PageNavigation
        paging={{
          pageIndex,
          pageSize: PAGE_SIZE,
          total: doses.length,
          canPrevious: pageIndex > 0,
          canNext: pageIndex < lastPage,
          isFetching: false,
          setPageIndex,
        }}
      />
    </>
  );
}
