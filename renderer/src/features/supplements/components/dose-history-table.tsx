/*
 * Shows the doses it is given as a table of fifty rows per page, with the page navigation below.
 * The paging hook cuts the list to the rows of the current page, and both the cells and the check
 * for a day's first row work on that cut. Names, strengths and states are turned into text in the
 * language of the interface.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useListPage } from '@/hooks/use-list-page';
import { formatWeekdayDate } from '@/lib/format';
import type { DoseHistoryRow } from '../hooks/use-dose-history';
import { doseLanguage, supplementDoseLine } from '../lib/dose-line';

const PAGE_SIZE = 50;
/**
 * The keys are the values an outcome can have; the same value also completes the translation key
 * of the badge, so a new outcome needs an entry here and a text. `as const` keeps the tones as
 * literals for the badge's variant.
 */
const TONES = { taken: 'success', skipped: 'warning', open: 'default' } as const;

export function DoseHistoryTable({ doses }: { doses: readonly DoseHistoryRow[] }) {
  const { t, i18n } = useTranslation();
  const { shown: rows, paging } = useListPage(doses, PAGE_SIZE);
  // Compares by identity with the first row of that day on this page: for rows on Monday, Monday
  // and Tuesday it gives true, false, true. A date that doesn't open its day stays in the markup
  // for screen readers. As only the shown rows are searched, a day that runs over a page break has
  // its date again at the top of the next page.
  const opensDay = (dose: DoseHistoryRow) => rows.find(({ day }) => day === dose.day) === dose;
  return (
    <>
      <FigureTable
        rows={rows}
        rowKey={({ id }) => id}
        empty={t('supplementHistory.empty')}
        columns={({ text, figure }) => [
          {
            ...text('day', t('common.day'), (dose) => (
              <span className={opensDay(dose) ? undefined : 'sr-only'}>
                {formatWeekdayDate(dose.day)}
              </span>
            )),
            className: 'figures w-36',
          },
          {
            ...text('time', t('supplementHistory.time'), ({ time }) => time),
            className: 'figures w-20',
          },
          text('item', t('supplementHistory.item'), ({ item, notes }) => (
            <>
              <span className="font-medium">
                {item?.name ?? t('supplementHistory.unknownItem')}
              </span>
              {notes && <span className="ml-2 text-foreground-muted">{notes}</span>}
            </>
          )),
          {
            ...text(
              'dose',
              t('supplementHistory.dose'),
              ({ item }) => item && supplementDoseLine(item, doseLanguage(i18n.language)).line,
            ),
            title: t('supplementHistory.doseTitle'),
          },
          figure('status', t('supplements.plan.status'), ({ outcome }) => (
            <Badge variant={TONES[outcome]}>{t(`supplementHistory.${outcome}`)}</Badge>
          )),
        ]}
      />
      <PageNavigation paging={paging} />
    </>
  );
}
