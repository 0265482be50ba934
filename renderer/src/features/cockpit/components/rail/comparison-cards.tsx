/*
 * Draws the three comparison cards of the rail from one comparison result, whose parts StatusRail
 * spreads into them. The cards pick fields, choose texts and format; the rates, averages and
 * changes are already in the result. Rows go through TotalRow where the comparison's current value
 * is the figure to show, and through StatRow where the figure comes from elsewhere. The adherence
 * and training cards end with the caption of the compared window, while the nutrition card isn't
 * given the window and has none.
 */
import type { ComparisonRailResult } from '@shared/activity/comparison-rail';
import { useTranslation } from 'react-i18next';
import { Sparkline } from '@/components/ui';
import { NO_VALUE } from '@/lib/format';
import { formatNumber } from '@/lib/period-captions';
import { perDayLine, windowCaption } from '../../lib/comparison-texts';
import {
  AdherenceDelta,
  AdherenceGauge,
  AdherenceSparkline,
  Note,
  StatRow,
  TotalRow,
  UnplannedNote,
} from '../figures';
import { RailCard } from './rail-card';

/**
 * Both the order of the gauges from left to right and the set that must be complete before the
 * card is shown.
 */
const DOMAINS = ['training', 'nutrition', 'supplement'] as const;
/**
 * Shared by the wide sparklines of the training and nutrition cards; each adds its own values and
 * label.
 */
const WIDE_LINE = { width: 200, height: 18, className: 'mt-2 block w-full text-foreground-muted' };

function WindowCaption({ window }: Pick<ComparisonRailResult, 'window'>) {
  const { t, i18n } = useTranslation();
  return <Note className="mt-3">{windowCaption(window, t, i18n.language)}</Note>;
}

export function AdherenceCard({ adherence, window }: ComparisonRailResult) {
  const { t } = useTranslation();
  // The order follows DOMAINS, not the incoming array. A domain without a card yields an empty
  // array, which flatMap drops, so the length afterwards tells whether one is missing.
  const cards = DOMAINS.flatMap((domain) => adherence.find((card) => card.domain === domain) ?? []);
  // All or nothing: with two of the three domains present, the whole card is left out, including
  // its window caption.
  if (cards.length < DOMAINS.length) return null;
  return (
    <RailCard icon="pulse" title={t('clients.cockpit.adherenceTitle')}>
      <div className="grid grid-cols-3 gap-1">
        {cards.map((card) => {
          // A missing previous period and a previous period without a rate both become null, which
          // hides the figure. A previous rate of 0 stays and is shown as "0%".
          const previous = card.previous?.pct ?? null;
          return (
            <AdherenceGauge key={card.domain} card={card}>
              <span className="figures my-1 flex flex-wrap justify-center gap-x-1 text-2xs text-foreground-subtle">
                {previous !== null && <span>{previous}%</span>}
                <AdherenceDelta card={card} />
              </span>
              <AdherenceSparkline card={card} width={52} height={14} />
            </AdherenceGauge>
          );
        })}
      </div>
      {cards.map((card) => (
        <UnplannedNote key={card.domain} card={card} />
      ))}
      <WindowCaption window={window} />
    </RailCard>
  );
}

/**
 * Only the second row names a better direction; the sessions row passes none. The per-day line may
 * be null, in which case StatRow leaves out the subline.
 */
export function TrainingCard({ training, window }: ComparisonRailResult) {
  const { t, i18n } = useTranslation();
  const sessions = t('clients.cockpit.compare.sessions');
  return (
    <RailCard icon="dumbbell" title={t('clients.cockpit.trainingTitle')}>
      <TotalRow
        label={sessions}
        comparison={training.sessions}
        subline={perDayLine(training.sessions, t, i18n.language)}
      />
      <TotalRow
        label={t('clients.cockpit.compare.prs')}
        comparison={training.prCount}
        better="up"
      />
      <Sparkline {...WIDE_LINE} values={training.series} min={0} label={sessions} />
      <WindowCaption window={window} />
    </RailCard>
  );
}

export function NutritionCard({ nutrition }: Pick<ComparisonRailResult, 'nutrition'>) {
  const { t, i18n } = useTranslation();
  const { avgCompared, avgTarget, avgVsTargetPct, hitDays, basisDays } = nutrition.current;
  // Used for the average, the target and the change alike, so that the three read the same.
  const whole = (value: number) => formatNumber(value, i18n.language);
  const frame = { icon: 'cutlery-crossed', title: t('clients.cockpit.nutritionTitle') } as const;
  // The test is for null, so an average of 0 still gets the full card. Only the basis 'no-logs'
  // has its own explanation; every other one falls back to the general text.
  if (avgCompared === null) {
    const reason = nutrition.targetBasis === 'no-logs' ? 'noNutritionLogs' : 'noDataInPeriod';
    return (
      <RailCard {...frame}>
        <Note>{t(`clients.cockpit.compare.${reason}`)}</Note>
      </RailCard>
    );
  }
  // The first row puts the average into the label and leaves the value empty. Its change is that
  // of avgActual, while the figure shown is avgCompared, so TotalRow can't replace it: that would
  // print the current value of avgActual instead. In the second row, hitDays of 0 is a real count,
  // and only null gives the placeholder.
  return (
    <RailCard {...frame}>
      <StatRow
        label={
          <>
            <span className="figures font-semibold text-base text-foreground">
              {whole(avgCompared)}
            </span>{' '}
            {avgTarget === null
              ? t('clients.cockpit.compare.noTarget')
              : t('clients.cockpit.compare.ofTarget', { target: whole(avgTarget) })}
          </>
        }
        comparison={nutrition.avgActual}
        format={whole}
      />
      <StatRow
        label={t('clients.cockpit.compare.hitDays')}
        value={
          hitDays === null
            ? NO_VALUE
            : t('clients.cockpit.compare.hitDaysOf', { done: hitDays, total: basisDays })
        }
        // The share: the running day is in this period, but isn't judged yet.
        comparison={nutrition.hitRatePct}
        format={(points) => `${whole(points)}%`}
        better="up"
      />
      <StatRow
        label={t('clients.cockpit.compare.avgVsTarget')}
        value={avgVsTargetPct === null ? NO_VALUE : `${avgVsTargetPct}%`}
        comparison={nutrition.avgVsTargetPct}
      />
      {nutrition.targetBasis === 'unresolved' && (
        <Note>{t('clients.cockpit.compare.targetUnresolved')}</Note>
      )}
      <Sparkline {...WIDE_LINE} values={nutrition.series} label={t('clients.cockpit.nutrition')} />
    </RailCard>
  );
}
