/*
 * Draws a row of key figure tiles for the names it is given, in their order. Icon, value and
 * change of each tile come from its `KEY_FIGURES` entry, which is applied to the portfolio.
 */
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { TileRow } from '@/components/report/report-layout';
import { DeltaIndicator } from '@/components/ui/delta';
import { KpiTile } from '@/components/ui/kpi-tile';
import { NO_VALUE } from '@/lib/format/numbers';
import { KEY_FIGURES, type KeyFigureName } from '../lib/key-figures';

interface KeyFiguresProps {
  /** Absent while it is being computed. */
  portfolio: PortfolioMetrics | undefined;
  names: readonly KeyFigureName[];
  accents?: readonly KeyFigureName[];
  /** A line below some of the values. */
  subs?: Partial<Record<KeyFigureName, string>>;
}

/**
 * Eight tiles fill each of these grids evenly: four rows of two, two rows of four or one row of
 * eight. Any other number of names keeps the default layout of `TileRow`.
 */
const EIGHT_TILES = 'grid-cols-2 @min-[640px]:grid-cols-4 @min-[1440px]:grid-cols-8';

const PendingFigure = () => (
  <span className="inline-block h-4 w-14 animate-pulse rounded-inner bg-surface-2" />
);

export function KeyFigures({ portfolio, names, accents = [], subs = {} }: KeyFiguresProps) {
  const { t } = useTranslation();
  return (
    <TileRow className={names.length === 8 ? EIGHT_TILES : undefined}>
      {names.map((name) => {
        const { icon, value, hasBasis, change } = KEY_FIGURES[name];
        // Without a portfolio or a `change` function the pair is empty, and no indicator is drawn.
        // A pair of 12 and 10 compares the two; a previous value of 0 still counts, as only
        // undefined is left out.
        const [current = 0, previous] = (portfolio && change?.(portfolio)) ?? [];
        // Separates three cases: no portfolio shows the pulsing placeholder, a `hasBasis` of false
        // shows `NO_VALUE`, and anything else shows the value. A figure without `hasBasis` counts
        // as known, because undefined is not false.
        const isKnown = portfolio && hasBasis?.(portfolio) !== false;
        return (
          <KpiTile
            key={name}
            label={t(`analytics.trainerDashboard.stat.${name}`)}
            icon={icon}
            value={isKnown ? value(portfolio) : portfolio ? NO_VALUE : <PendingFigure />}
            sub={subs[name]}
            tone={accents.includes(name) ? 'accent' : 'default'}
            title={
              name === 'churn30d' || name === 'prs30d'
                ? t(`analytics.portfolio.kpi.${name}Hint`)
                : undefined
            }
            trailing={
              previous !== undefined && <DeltaIndicator current={current} previous={previous} />
            }
          />
        );
      })}
    </TileRow>
  );
}
