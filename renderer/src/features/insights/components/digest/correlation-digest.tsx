/*
 * Lists the correlations between a client's daily metrics that are fit to show, each as a sentence
 * with badges and two bars. CorrelationDigest filters the rows once and either renders an entry
 * for each or hands its props on to NoCorrelations, which explains the empty list. The thresholds
 * in the explanations come from the shared constants, so the text follows when a constant changes.
 * Lag and sign of the coefficient together choose the wording of an entry.
 */
import {
  CORRELATION_MIN_ABS_RHO,
  CORRELATION_MIN_OVERLAP_DAYS,
  CORRELATION_WINDOW_DAYS,
  type CorrelationRow,
} from '@shared/insights/correlations';
import { Badge } from '@/components/ui';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useTranslate } from '../../hooks/use-translate';
import { type ServableRow, servableRows, waitingState } from '../../lib/correlation-rows';
import { signed } from '../../lib/pack-format';
import { codeName } from '../../lib/translate';
import { BarList, Caption, Card, ConsentNotice } from '../insights-chrome';

interface CorrelationDigestProps {
  /**
   * Unfiltered: rows that are not fit to show are still needed to tell “not enough days yet” from
   * “nothing found”.
   */
  rows: readonly CorrelationRow[];
  contractStart: string | null;
  /** Some correlations need data that the client has not shared. */
  withheld: boolean;
}

/** Coefficients are written with a decimal point in both languages. */
const RULE = {
  window: CORRELATION_WINDOW_DAYS,
  overlap: CORRELATION_MIN_OVERLAP_DAYS,
  rho: String(CORRELATION_MIN_ABS_RHO),
};

/** By the lag in days. */
const WORDINGS = ['sameDay', 'nextDay', 'twoDays'] as const;

/**
 * The bars format their values with this. A German “0,42” turns into “0.42”, which agrees with the
 * threshold in RULE, where String() writes a point in either language. Replacing the first comma
 * is enough, as a coefficient lies between -1 and 1 and has no thousands separator.
 */
const coefficient = (rho: number | null): string => signed(rho, 2).replace(',', '.');

/**
 * The remark that a connection is no cause goes with the entries and is left out when there are
 * none.
 */
export function CorrelationDigest(props: CorrelationDigestProps) {
  const t = useTranslate();
  const served = servableRows(props.rows);
  return (
    <Card
      title={t('correlations.title')}
      source="rollup"
      hint={served.length > 0 && t('correlations.noCause')}
    >
      {served.length === 0 ? (
        <NoCorrelations {...props} />
      ) : (
        <>
          <ul className="divide-y divide-hairline">
            {served.map((row) => (
              <CorrelationEntry key={row.id} row={row} />
            ))}
          </ul>
          <Caption>{t('correlations.method', RULE)}</Caption>
        </>
      )}
    </Card>
  );
}

/**
 * The order of the checks matters. Waiting comes first, because with too little data neither of
 * the other statements can be made yet; missing consent comes second; and the plain “none” is left
 * for when both are ruled out.
 */
function NoCorrelations({ rows, contractStart, withheld }: CorrelationDigestProps) {
  const t = useTranslate();
  if (waitingState(rows, contractStart, Date.now()) !== 'none')
    return <p className="text-foreground-muted">{t('correlations.waiting', RULE)}</p>;
  // "Nothing found" would be a claim about data that the coach may not see.
  if (withheld)
    return (
      <ConsentNotice title={t('consent.vitalsTitle')} description={t('correlations.withheld')} />
    );
  return (
    <div>
      <p>{t('correlations.none')}</p>
      <Caption>{t('correlations.rule', RULE)}</Caption>
    </div>
  );
}

function CorrelationEntry({ row }: { row: ServableRow }) {
  // Turns one row into a sentence. With a coefficient of -0.42 and a lag of 1 the key is
  // correlations.lower.nextDay; a coefficient of exactly 0 would count as “higher”. The leading
  // metric fills {{a}} and the following one {{b}}, so swapping them would reverse the direction
  // in time.
  const t = useTranslate();
  const label = useMetricLabel();
  // A metric without a label of its own appears under its raw key, so the sentence has no gap.
  const nameOf = (key: string) => label({ key, fallback: key });
  // A missing lag counts as the same day. The number is also the index into WORDINGS, which covers
  // 0, 1 and 2.
  const lag = row.lagMagnitude ?? 0;
  // Facts that do not apply come out as false or null and are removed by the flatMap, so no blank
  // badge is drawn. A row with a lag of 0, for example, has no badge for the lag. The text of a
  // badge is also its React key, so the facts of one row must read differently.
  const facts = [
    row.windowDays !== null && t('days', { count: row.windowDays }),
    t('correlations.sharedDays', { count: row.sharedDays }),
    lag > 0 && t('correlations.lag', { count: lag }),
    row.confidence && codeName(t, 'correlations.confidence', row.confidence),
    row.stability && codeName(t, 'correlations.stability', row.stability),
  ].flatMap((fact) => fact || []);
  return (
    <li className="flex flex-col gap-2 py-3 first:pt-0 last:pb-0">
      <p>
        {t(`correlations.${row.rho < 0 ? 'lower' : 'higher'}.${WORDINGS[lag]}`, {
          a: nameOf(row.leadingKey),
          b: nameOf(row.followingKey),
        })}
      </p>
      <div className="flex flex-wrap gap-1">
        {facts.map((fact) => (
          <Badge key={fact} variant="secondary">
            {fact}
          </Badge>
        ))}
      </div>
      <BarList
        bars={[
          { id: 'current', label: t('correlations.current'), value: row.rho },
          { id: 'previous', label: t('correlations.previous'), value: row.previousRho },
        ]}
        max={1}
        format={coefficient}
      />
    </li>
  );
}
