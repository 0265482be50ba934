/*
 * Lays out the training tab by handing each card its own slice of the payload. Nothing is fetched
 * or calculated here. The cards render whether or not the hint above them appears, so each card
 * has to cope with its own slice being empty.
 */
import type { InsightsTrainingPayload } from '@shared/insights/training';
import { useTranslate } from '../../hooks/use-translate';
import { CardGrid } from '../insights-chrome';
import { DensityCard, PrescriptionCard, RestCard, RpeCard } from './execution-cards';
import { E1rmCard, MuscleVolumeCard, PrFeedCard } from './progress-cards';
import { SkipsCard } from './skips-card';

export function InsightsTrainingDomain({ pack }: { pack: InsightsTrainingPayload }) {
  const t = useTranslate();
  // A missing count reads as 0, which hides the hint. A count of 1 shows the singular sentence, 2
  // the plural.
  const { needs_sessions: count = 0 } = pack;
  return (
    <>
      {count > 0 && <p className="mb-4 text-foreground-muted">{t('needsSessions', { count })}</p>}
      <CardGrid>
        <PrescriptionCard prescription={pack.prescription} />
        <RestCard rest={pack.rest} />
        <RpeCard rpe={pack.rpe} />
        <E1rmCard trends={pack.e1rm} filter={pack.e1rm_filter} />
        <DensityCard density={pack.density} />
        <SkipsCard skips={pack.skips} />
        <MuscleVolumeCard rows={pack.muscle_volume} />
        <PrFeedCard records={pack.pr_feed} />
      </CardGrid>
    </>
  );
}
