/*
 * Renders a single score card, for a strain or for a night's sleep, from one server entry. The
 * `sleep` flag picks the heading, the scale and the notes on sleep; the entry's own fields decide
 * which other notes appear.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { isFiniteNumber } from '@shared/core/guards';
import type { WearableEntry } from '@shared/insights/recovery';
import { useTranslation } from 'react-i18next';
import { formatNumber } from '@/lib/period-captions';
import { reasonSentence, STRAIN_SCALE } from '../../lib/wearable-pillar';

interface WearableScoreProps {
  data: WearableEntry;
  /**
   * Has no effect with `sleep`, whose heading comes from the catalogue.
   */
  title?: string;
  /** A night's score out of 100 instead of a strain. */
  sleep?: boolean;
}

/** One score of the server with all that qualifies it, or the reason why there is none. */
export function WearableScore({ data, title, sleep = false }: WearableScoreProps) {
  const { t, i18n } = useTranslation();
  const { score, coverage } = data;
  // Shared by the score and the coverage. Coverage arrives as a fraction and is multiplied first:
  // 0.85 is written as 85 before the percent sign.
  const write = (value: number) => formatNumber(value, i18n.language, 1);
  // A score of 0 is finite and shows as a figure; only a missing or non-finite one gives way to
  // the reason. The partial-day note needs a score, since it qualifies that figure, while coverage
  // and the provisional note can also stand beside a reason.
  return (
    <section className="flex flex-col gap-1 rounded-card border border-hairline p-3 text-2xs text-foreground-muted">
      <h4 className="font-semibold text-foreground text-xs">
        {sleep ? t('wearable.sleepScore') : title}
      </h4>
      {isFiniteNumber(score) ? (
        <p className="figures font-semibold text-foreground text-lg">
          {write(score)} / {sleep ? 100 : STRAIN_SCALE}
        </p>
      ) : (
        <p>{reasonSentence(data.reason, Boolean(data.day), t)}</p>
      )}
      {isFiniteNumber(score) && data.partial && (
        <p>
          <strong>{t('wearable.partial')}</strong> {t('wearable.partialNote')}
        </p>
      )}
      {isFiniteNumber(coverage) && (
        <p>
          {t('wearable.coverage')}: {write(coverage * 100)} %
        </p>
      )}
      {data.provisional && <p>{t('wearable.provisional')}</p>}
      <p className="text-foreground-subtle">
        {t('wearable.estimate', { product: BRAND_CONFIG.appName })}
      </p>
      {sleep && <p>{t('wearable.sleepBasis')}</p>}
      {sleep && data.estimated_in_bed && <p>{t('wearable.estimatedInBed')}</p>}
      {data.extrapolated && <p>{t('wearable.extrapolated')}</p>}
    </section>
  );
}
