/*
 * Shows the three pillar tiles of one client side by side, fed by two independent reads. The
 * recovery read fills two tiles and the consistency read one. Each read is replaced by a spinner
 * or an error of its own until it has data. Data is tested before the error, so a read that holds
 * both keeps showing its tiles.
 */
import { ErrorState, Spinner } from '@/components/ui';
import { cn } from '@/lib/cn';
import type { ReadState } from '@/lib/query/read-state';
import { isForbidden } from '../../hooks/use-pack-domain';
import { useErholung, usePillars } from '../../hooks/use-pack-reads';
import { useTranslate } from '../../hooks/use-translate';
import { ErholungTile } from './erholung-tile';
import { RiverezuTile } from './riverezu-tile';
import { StrainTile } from './strain-tile';

/** Recovery and strain come from the server, consistency from the mirror; each fails alone. */
export function InsightsPillarRow({ clientId }: { clientId: string }) {
  const t = useTranslate();
  const recovery = useErholung(clientId);
  const pillars = usePillars(clientId);
  return (
    <section aria-label={t('pillar.row')} className="grid min-h-36 grid-cols-3 items-start gap-4">
      {recovery.data ? (
        <>
          <ErholungTile pack={recovery.data} />
          <StrainTile label={t('tab.belastung')} erholung={recovery.data} />
        </>
      ) : (
        <MissingTiles query={recovery} title={t('pillar.recoveryFailed')} className="col-span-2" />
      )}
      {pillars.data ? (
        <RiverezuTile pack={pillars.data.riverezu} />
      ) : (
        <MissingTiles query={pillars} title={t('pillar.consistencyFailed')} />
      )}
    </section>
  );
}

/**
 * Stands in for the tiles of one read. The recovery read passes a span of two columns, which keeps
 * the consistency tile in the third.
 */
function MissingTiles({
  query,
  title,
  className,
}: {
  query: ReadState;
  title: string;
  className?: string;
}) {
  const t = useTranslate();
  const { error } = query;
  // A forbidden read gets an explanation instead of a retry button, since asking again wouldn't
  // grant access.
  const remedy = isForbidden(error) ? { message: t('forbiddenDesc') } : { onRetry: query.refetch };
  return (
    <div className={cn('flex justify-center self-center', className)}>
      {error ? (
        <ErrorState title={title} error={error} className="py-0" {...remedy} />
      ) : (
        <Spinner size="sm" />
      )}
    </div>
  );
}
