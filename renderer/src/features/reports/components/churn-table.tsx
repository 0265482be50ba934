/*
 * Renders churn predictions as a report table with one row per client. Whether a row has a score
 * shapes most cells: those wrapped in ifScored fall back to a dash, the level is muted, and the
 * risk factors give way to a note. Factors come either as codes, which firedFactorText words, or
 * as free texts, which pass through enumLabel. Opening a row opens the client.
 */
import type { ChurnFactor, ChurnFactorCode } from '@shared/analytics/churn-predictions';
import { hasScore } from '@shared/analytics/churn-report';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { ProgressBar } from '@/components/ui/progress-bar';
import { openClient } from '@/features/dashboards/lib/open-client';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { type ChurnPredictionRow, churnLevelLabel, firedFactorText } from '../lib/churn';
import { ChurnInsufficientDataNote } from './churn-why-button';

const MUTED = 'text-foreground-muted';
const FACTORS = `text-2xs ${MUTED}`;

/** A client without a score gets a dash, never a reassuring zero. */
const ifScored = (cell: (row: ChurnPredictionRow) => ReactNode) => (row: ChurnPredictionRow) =>
  hasScore(row) ? cell(row) : <span className="text-foreground-subtle">{NO_VALUE}</span>;

export function ChurnTable({
  rows,
  onEnd,
}: {
  rows: readonly ChurnPredictionRow[];
  /**
   * Not optional, so that a caller has to state it when there is nothing to do at the end.
   */
  onEnd: (() => void) | undefined;
}) {
  const { t } = useTranslation();
  const probability = t('analytics.churn.probability');
  const columns: ReportColumn<ChurnPredictionRow>[] = [
    { header: t('common.client'), cell: (row) => row.clientName },
    {
      header: t('analytics.churn.level'),
      align: 'left',
      // Not wrapped in ifScored, because the level has a label even without a score and is merely
      // muted then.
      cell: (row) => (
        <span className={cn(!hasScore(row) && MUTED)}>{churnLevelLabel(row.riskLevel, t)}</span>
      ),
    },
    {
      header: probability,
      cell: ifScored((row) => (
        <div className="flex items-center justify-end gap-2">
          <ProgressBar percent={row.probability} aria-label={probability} className="w-12" />
          <span className="w-9">{formatPercent(row.probability)}</span>
        </div>
      )),
    },
    {
      header: t('analytics.churn.confidence'),
      className: MUTED,
      cell: ifScored((row) => formatPercent(row.confidence)),
    },
    {
      header: t('analytics.churn.engagement'),
      cell: ifScored((row) => Math.round(row.engagementScore)),
    },
    {
      header: t('analytics.churn.riskFactors'),
      align: 'left',
      className: FACTORS,
      // RiskFactors deals with a missing score itself and shows a note where the other columns
      // have a dash.
      cell: (row) => <RiskFactors row={row} />,
    },
    {
      header: t('analytics.churn.protectiveFactors'),
      align: 'left',
      className: FACTORS,
      cell: ifScored((row) => <FreeTexts factors={row.protectiveFactors} />),
    },
  ];
  // The client id is the row key, so rows may contain a client only once.
  return (
    <ReportTable
      columns={columns}
      rows={rows}
      batch={10}
      onEnd={onEnd}
      rowKey={(row) => row.clientId}
      onOpen={(row) => openClient(row.clientId, row.clientName)}
    />
  );
}

function RiskFactors({ row }: { row: ChurnPredictionRow }) {
  // Has to come first: with empty lists, a client without a score would otherwise read as having
  // no risk factors detected, although nothing was scored.
  if (!hasScore(row)) return <ChurnInsufficientDataNote />;
  // Codes take precedence when a row has both. Free texts stand in for a row without codes, and if
  // they are empty too, the cell says that none were detected.
  return row.riskFactorCodes.length > 0 ? (
    <ChurnFactorCodes codes={row.riskFactorCodes} />
  ) : (
    <FreeTexts factors={row.riskFactors} />
  );
}

function ChurnFactorCodes({ codes }: { codes: readonly ChurnFactorCode[] }) {
  const { t, i18n } = useTranslation();
  // The code serves as the key, so it may occur once per row.
  return (
    <ul className="figures">
      {codes.map((fired) => (
        <li key={fired.code}>{firedFactorText(fired, t, i18n.language)}</li>
      ))}
    </ul>
  );
}

function FreeTexts({ factors }: { factors: readonly ChurnFactor[] }) {
  const { t } = useTranslation();
  if (factors.length === 0) return t('analytics.churn.noneDetected');
  // Type and description form the key together, so two factors of one type stay apart as long as
  // their descriptions differ. A factor without a value loses the dot as well.
  return (
    <ul>
      {factors.map(({ type, description, value }) => (
        <li key={`${type}/${description}`}>
          {enumLabel(t, 'churnProtection', type, description)}
          {value && <span className="text-foreground-subtle"> · {value}</span>}
        </li>
      ))}
    </ul>
  );
}
